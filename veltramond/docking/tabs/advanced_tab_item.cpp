#include "veltramond/docking/tabs/advanced_tab_item.h"

#include "veltramond/docking/logic/animation_helper.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/tab_automation_peers.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"

#include <utility>

namespace veltramond::docking {

using platform::Affects;
using platform::Brush;
using Item = AdvancedTabItem;

DEFINE_PROPERTY(AdvancedTabItem, IsSelected, false, Affects::Nothing, &Item::OnIsSelectedChanged)
DEFINE_PROPERTY(AdvancedTabItem, LayoutKind, TabLayoutKind::Normal, Affects::Nothing, &Item::OnLayoutKindChanged)
DEFINE_PROPERTY(AdvancedTabItem, IsReadOnly, false, Affects::Nothing, [](Item& item) { item.UpdateVisualState(true); })
DEFINE_PROPERTY(AdvancedTabItem, ImageSource, nullptr, Affects::Nothing, &Item::UpdateIsImageVisible)
DEFINE_PROPERTY(AdvancedTabItem, TabStripPlacement, Side::Top)
DEFINE_PROPERTY(AdvancedTabItem, IsContentHorizontal, true)
DEFINE_PROPERTY(AdvancedTabItem, ContextContent, nullptr)
// Without a template, the text of the data would stand beside the title.
DEFINE_PROPERTY(AdvancedTabItem, ContextContentTemplate, Make<platform::DataTemplate>())
DEFINE_PROPERTY(AdvancedTabItem, ReadOnlyContextContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabItem, CanClose, false, Affects::Nothing, &Item::UpdateButtons)
DEFINE_PROPERTY(AdvancedTabItem, CanPin, false, Affects::Nothing, &Item::UpdateButtons)
DEFINE_PROPERTY(AdvancedTabItem, CanPromote, true, Affects::Nothing, &Item::UpdateButtons)
DEFINE_PROPERTY(AdvancedTabItem, AreEmbeddedButtonsAlwaysVisible, false, Affects::Nothing, &Item::UpdateButtons)
DEFINE_PROPERTY(AdvancedTabItem, EmbeddedButtonStyle, nullptr)
DEFINE_PROPERTY(AdvancedTabItem, CloseButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabItem, PinButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabItem, PromoteButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabItem, UnpinButtonContentTemplate, nullptr)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, HasCloseButton, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, HasToggleLayoutKindButton, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, IsCloseButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, IsToggleLayoutKindButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, AreEmbeddedButtonsVisible, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, IsImageVisible, false)
DEFINE_PROPERTY(AdvancedTabItem, TintColor, platform::Colors::Transparent)
DEFINE_PROPERTY(AdvancedTabItem, FlashColor, Color::FromArgb(0x80FFA000))
DEFINE_PROPERTY(AdvancedTabItem, FlashMode, TabFlashMode::None)
DEFINE_PROPERTY(AdvancedTabItem, CanHighlightOnPointerOverWhenInactive, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, HighlightKind, TabHighlightKind::None, Affects::Nothing,
                          &Item::OnHighlightKindChanged)
#define DEFINE_BRUSH(Name) DEFINE_PROPERTY(AdvancedTabItem, Name, nullptr, Affects::Nothing, &Item::UpdateBrushes)
TAB_STATE_BRUSHES(DEFINE_BRUSH)
#undef DEFINE_BRUSH
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, CurrentBackground, nullptr)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, CurrentBorderBrush, nullptr)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabItem, CurrentForeground, nullptr)

void Item::OnConstructed() {
    HeaderedContentControl::OnConstructed();
    closeCommand = Make<ui::DelegateCommand>(RefOf(this), [this](auto&) { RequestClose(); });
    toggleLayoutKindCommand = Make<ui::DelegateCommand>(RefOf(this), [this](auto&) { ToggleLayoutKind(); });

    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    auto over = [this](auto&, const auto&) { OnPointerOver(true); };
    subscriptions.push_back(adapter->PointerEntered().Subscribe(over));
    subscriptions.push_back(adapter->PointerMoved().Subscribe(over));
    subscriptions.push_back(adapter->PointerExited().Subscribe([this](auto&, const auto&) { OnPointerOver(false); }));
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this](auto&, const auto& press) { OnPressed(press); }));
    using enum ui::InputAdapterEventKinds;
    adapter->SetAttachedEventKinds(PointerEntered | PointerExited | PointerMoved | PointerPressed);
    subscriptions.push_back(Loaded().Subscribe([this](auto&, auto) { OnLoaded(); }));
}

void Item::OnApplyTemplate() {
    HeaderedContentControl::OnApplyTemplate();
    UpdateHighlightKind();
    UpdateBrushes();
    UpdateButtons();
    UpdateVisualState(false);
}

Ref<platform::AutomationPeer> Item::OnCreateAutomationPeer() {
    return Make<AdvancedTabItemAutomationPeer>(*this);
}

AdvancedTabControl* Item::OwnerTabControl() const {
    return dynamic_cast<AdvancedTabControl*>(platform::ItemsControl::ItemsControlFromItemContainer(*this));
}

// --- Looks

void Item::UpdateHighlightKind() {
    using enum TabHighlightKind;
    bool isPreview = LayoutKind() == TabLayoutKind::Preview;
    auto* owner = OwnerTabControl();
    bool isActive = !owner || owner->IsActive();
    auto kind = InactiveSelected;
    if (IsSelected() && isActive) {
        kind = isPreview ? PreviewActiveSelected : ActiveSelected;
    } else if (isPointerOver && (!IsSelected() || CanHighlightOnPointerOverWhenInactive())) {
        kind = isPreview ? PreviewPointerOver : PointerOver;
    } else if (!IsSelected()) {
        kind = isPreview ? Preview : None;
    }
    SetValue(HighlightKindProperty(), kind);
}

void Item::OnHighlightKindChanged() {
    UpdateBrushes();
    UpdateButtons();
    UpdateVisualState(true);
}

void Item::UpdateVisualState(bool useTransitions) {
    static constexpr std::u16string_view highlights[] = {u"None",
                                                         u"Preview",
                                                         u"PointerOver",
                                                         u"PreviewPointerOver",
                                                         u"ActiveSelected",
                                                         u"PreviewActiveSelected",
                                                         u"InactiveSelected"};
    static constexpr std::u16string_view layouts[] = {u"NormalLayout", u"PinnedLayout", u"PreviewLayout"};
    auto go = [&](std::u16string_view state) { platform::VisualStateManager::GoToState(*this, state, useTransitions); };
    go(highlights[static_cast<int>(HighlightKind())]);
    go(layouts[static_cast<int>(LayoutKind())]);
    go(IsReadOnly() ? u"ReadOnly" : u"Editable");
    go(isFocused ? u"Focused" : u"Unfocused");
    go(IsEnabled() ? u"Enabled" : u"Disabled");
}

void Item::UpdateBrushes() {
    struct Brushes {
        Ref<Brush> background;
        Ref<Brush> borderBrush;
        Ref<Brush> foreground;
    };
    Brushes current;
    auto take = [&current](Brushes next) {
        if (!current.background) current.background = std::move(next.background);
        if (!current.borderBrush) current.borderBrush = std::move(next.borderBrush);
        if (!current.foreground) current.foreground = std::move(next.foreground);
    };
#define BRUSHES(State) Brushes(Background##State(), BorderBrush##State(), Foreground##State())
    using enum TabHighlightKind;
    switch (HighlightKind()) {
        case PreviewActiveSelected:
            take(BRUSHES(PreviewActiveSelected));
            [[fallthrough]];
        case ActiveSelected:
            take(BRUSHES(ActiveSelected));
            break;
        case InactiveSelected:
            take(BRUSHES(InactiveSelected));
            break;
        case PreviewPointerOver:
            take(BRUSHES(PreviewPointerOver));
            [[fallthrough]];
        case PointerOver:
            take(BRUSHES(PointerOver));
            break;
        case Preview:
            take(BRUSHES(Preview));
            break;
        case None:
            break;
    }
    take(BRUSHES());
#undef BRUSHES
    SetValue(CurrentBackgroundProperty(), current.background);
    SetValue(CurrentBorderBrushProperty(), current.borderBrush);
    SetValue(CurrentForegroundProperty(), current.foreground);
}

void Item::OnPropertyChanged(const platform::PropertyChange& change) {
    HeaderedContentControl::OnPropertyChanged(change);
    if (&change.property == &BackgroundProperty() || &change.property == &BorderBrushProperty() ||
        &change.property == &ForegroundProperty()) {
        UpdateBrushes();
    }
    if (change.property == IsEnabledProperty()) UpdateVisualState(true);
}

void Item::UpdateButtons() {
    auto* owner = OwnerTabControl();
    bool isAtRest = HighlightKind() == TabHighlightKind::None || HighlightKind() == TabHighlightKind::Preview;
    bool isHighlighted = !isAtRest || AreEmbeddedButtonsAlwaysVisible();
    bool hasClose = CanClose() && owner && owner->HasTabCloseButtons();
    bool isPinned = LayoutKind() == TabLayoutKind::Pinned;
    bool hasToggle = isPinned || (LayoutKind() == TabLayoutKind::Preview ? CanPromote() : CanPin());
    bool isToggleVisible = hasToggle && (isHighlighted || isPinned);
    SetValue(HasCloseButtonProperty(), hasClose);
    SetValue(IsCloseButtonVisibleProperty(), hasClose && isHighlighted);
    SetValue(HasToggleLayoutKindButtonProperty(), hasToggle);
    SetValue(IsToggleLayoutKindButtonVisibleProperty(), isToggleVisible);
    SetValue(AreEmbeddedButtonsVisibleProperty(), isToggleVisible || (hasClose && isHighlighted));
}

void Item::UpdateIsImageVisible() {
    auto* owner = OwnerTabControl();
    SetValue(IsImageVisibleProperty(), ImageSource() && owner && owner->HasTabImages());
}

void Item::OnLayoutKindChanged() {
    UpdateHighlightKind();
    UpdateButtons();
    UpdateVisualState(true);
    auto* owner = OwnerTabControl();
    if (!owner) return;
    owner->UpdateHighlightBrushes();
    owner->InvalidateTabPanel();
}

void Item::ToggleLayoutKind() {
    ChangeValue(LayoutKindProperty(), LayoutKind() == TabLayoutKind::Normal ? TabLayoutKind::Pinned : TabLayoutKind::Normal);
}

// --- Selection and input

void Item::OnIsSelectedChanged() {
    if (auto* owner = OwnerTabControl()) owner->OnIsSelectedChanged(*this);
    UpdateHighlightKind();
}

void Item::OnPointerOver(bool value) {
    isPointerOver = value;
    UpdateHighlightKind();
}

void Item::OnGotFocus(platform::RoutedEventArgs& arguments) {
    HeaderedContentControl::OnGotFocus(arguments);
    isFocused = true;
    UpdateVisualState(true);
}

void Item::OnLostFocus(platform::RoutedEventArgs& arguments) {
    HeaderedContentControl::OnLostFocus(arguments);
    isFocused = false;
    UpdateVisualState(true);
}

void Item::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    if (arguments.Handled() || !arguments.IsPositionOver(this)) return;
    arguments.SetHandled(true);
    auto* owner = OwnerTabControl();
    bool isMiddle = arguments.ButtonKind() == ui::InputPointerButtonKind::Middle;
    if (isMiddle && CanClose() && owner && owner->CanTabsCloseOnMiddleClick()) return RequestClose();
    ChangeValue(IsSelectedProperty(), true);
    if (!owner) return;
    DragMove(arguments);
    owner->FocusSelectedContent();
}

void Item::OnRightTapped(platform::TappedRoutedEventArgs& arguments) {
    HeaderedContentControl::OnRightTapped(arguments);
    auto* owner = OwnerTabControl();
    if (arguments.Handled() || !owner) return;
    arguments.SetHandled(true);
    owner->NotifyTabMenuRequested(RefOf(this), arguments.GetPosition(this));
}

void Item::DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs) {
    auto* owner = OwnerTabControl();
    if (owner && sourceEventArgs.IsPrimaryButton()) owner->StartPossibleTabDrag(RefOf(this), sourceEventArgs);
}

/// Closes the tab unless somebody prevents it.
void Item::RequestClose() {
    auto* owner = OwnerTabControl();
    if (owner && !owner->RaiseTabClosingEvent(RefOf(this))) Close();
}

void Item::Close() {
    if (auto* owner = OwnerTabControl()) owner->RemoveTab(*this);
}

void Item::OnLoaded() {
    auto* owner = OwnerTabControl();
    if (!std::exchange(isNew, false) || !owner) return;
    SetRenderTransform(Make<platform::ScaleTransform>());
    bool isHorizontal = owner->TabStripOrientation() == platform::Orientation::Horizontal;
    AnimationHelper::Animate(RefOf(this), AdvancedTabControl::AnimationSeconds,
                             {{u"Opacity", 0.5, 1},
                              {isHorizontal ? u"(UIElement.RenderTransform).(ScaleTransform.ScaleX)"
                                            : u"(UIElement.RenderTransform).(ScaleTransform.ScaleY)",
                               0.5, 1}});
}

}  // namespace veltramond::docking
