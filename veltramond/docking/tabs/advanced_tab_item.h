#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/docking/tabs/tab_brushes.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/ui/controls/headered_content_control.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/input_adapter.h"

namespace veltramond::docking {

/// How a tab stands out at the moment.
enum class TabHighlightKind {
    None = 0,
    Preview = 1,
    PointerOver = 2,
    PreviewPointerOver = 3,
    ActiveSelected = 4,
    PreviewActiveSelected = 5,
    InactiveSelected = 6,
};

/// One tab: a header with an image, and buttons that come with the pointer. Its content is a window, or whatever else it
/// stands for; the tab control shows that, and the tab's template must not.
///
/// Visual states: those of TabHighlightKind; "NormalLayout", "PinnedLayout", "PreviewLayout"; "Editable", "ReadOnly";
/// "Focused", "Unfocused".
class AdvancedTabItem : public ui::HeaderedContentControl {
    CLASS(AdvancedTabItem, ui::HeaderedContentControl)
public:
    PROPERTY(bool, IsSelected)
    PROPERTY(TabLayoutKind, LayoutKind)
    PROPERTY(bool, IsReadOnly)
    PROPERTY(Ref<platform::ImageSource>, ImageSource)
    PROPERTY(Side, TabStripPlacement)
    PROPERTY(bool, IsContentHorizontal)
    PROPERTY(Value, ContextContent)
    PROPERTY(Ref<platform::DataTemplate>, ContextContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ReadOnlyContextContentTemplate)

    // Buttons. A pinned tab can be unpinned by one, a preview can be kept open, any other can be pinned.
    PROPERTY(bool, CanClose)
    PROPERTY(bool, CanPin)
    PROPERTY(bool, CanPromote)
    PROPERTY(bool, AreEmbeddedButtonsAlwaysVisible)
    PROPERTY(Ref<const platform::Style>, EmbeddedButtonStyle)
    PROPERTY(Ref<platform::DataTemplate>, CloseButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, PinButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, PromoteButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, UnpinButtonContentTemplate)
    READ_ONLY_PROPERTY(bool, HasCloseButton)
    READ_ONLY_PROPERTY(bool, HasToggleLayoutKindButton)
    READ_ONLY_PROPERTY(bool, IsCloseButtonVisible)
    READ_ONLY_PROPERTY(bool, IsToggleLayoutKindButtonVisible)
    /// Either of them.
    READ_ONLY_PROPERTY(bool, AreEmbeddedButtonsVisible)
    READ_ONLY_PROPERTY(bool, IsImageVisible)

    // Colours
    PROPERTY(Color, TintColor)
    PROPERTY(Color, FlashColor)
    PROPERTY(TabFlashMode, FlashMode)
    PROPERTY(bool, CanHighlightOnPointerOverWhenInactive)
    READ_ONLY_PROPERTY(TabHighlightKind, HighlightKind)
    // Those of the state that the tab is in.
    READ_ONLY_PROPERTY(Ref<platform::Brush>, CurrentBackground)
    READ_ONLY_PROPERTY(Ref<platform::Brush>, CurrentBorderBrush)
    READ_ONLY_PROPERTY(Ref<platform::Brush>, CurrentForeground)

    const Ref<ui::DelegateCommand>& CloseCommand() const { return closeCommand; }
    const Ref<ui::DelegateCommand>& ToggleLayoutKindCommand() const { return toggleLayoutKindCommand; }
    /// Takes the item out of the tab control's list.
    void Close();
    void ToggleLayoutKind();
    /// Starts to drag what the tab shows.
    void DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs);

    // For the rest of the library
    /// Null when the tab stands elsewhere.
    AdvancedTabControl* OwnerTabControl() const;
    void UpdateHighlightKind();
    void UpdateButtons();
    void UpdateIsImageVisible();
    void NotifyDropped() { isPointerOver = false; }
    /// Lets the tab grow and fade in when it is shown for the first time.
    void AnimateWhenLoaded() { isNew = true; }

    /// Where the panel has put the tab.
    struct PanelPlace {
        double extent = 0;      // along the strip
        int dragSortOrder = 0;  // among the tabs of its layout kind
        Rect from;              // where a slide begins
        Rect target;            // empty as long as the tab has no place
    };
    PanelPlace& Place() { return place; }

    // Colours of tabs in each of their states
#define DECLARE_BRUSH(Name) PROPERTY(Ref<platform::Brush>, Name)
    TAB_STATE_BRUSHES(DECLARE_BRUSH)
#undef DECLARE_BRUSH

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnRightTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    void OnIsSelectedChanged();
    void OnLayoutKindChanged();
    void OnHighlightKindChanged();
    void UpdateVisualState(bool useTransitions);
    void UpdateBrushes();
    void OnPointerOver(bool value);
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);
    void RequestClose();
    void OnLoaded();

    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
    Ref<ui::DelegateCommand> closeCommand;
    Ref<ui::DelegateCommand> toggleLayoutKindCommand;
    PanelPlace place;
    bool isPointerOver = false;
    bool isFocused = false;
    bool isNew = false;
};

}  // namespace veltramond::docking

ENUMERATION(veltramond::docking::TabHighlightKind, u"TabHighlightKind", {u"None", 0}, {u"Preview", 1}, {u"PointerOver", 2},
            {u"PreviewPointerOver", 3}, {u"ActiveSelected", 4}, {u"PreviewActiveSelected", 5}, {u"InactiveSelected", 6})
