/*
 * Ties an edit box to the parts of its template, its popup and its visual states. OnApplyTemplate
 * fetches the parts and subscribes to their events; from then on property callbacks and focus
 * events lead to the Update methods, which work out the looks anew from the present properties.
 * Buttons and states share isFocused and IsPopupOpen, so UpdateStates refreshes both together.
 * IsPopupOpen governs the popup: setting it opens or closes, and a popup that closes by itself
 * writes back to it.
 */
#include "veltramond/editboxes/boxes/part_edit_box_base.h"

#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/editboxes/boxes/popup_placement.h"
#include "veltramond/editboxes/string_resources.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/weak_reference.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;
using platform::Visibility;

DEFINE_READ_ONLY_PROPERTY(PartEditBoxBase, IntermediateValue, nullptr, Affects::Nothing,
                          &PartEditBoxBase::IntermediateValueHasChanged)
DEFINE_PROPERTY(PartEditBoxBase, PickedValue, nullptr, Affects::Nothing, &PartEditBoxBase::OnPickedValueChanged)
DEFINE_PROPERTY(PartEditBoxBase, IsNullAllowed, false, Affects::Nothing, &PartEditBoxBase::IsNullAllowedHasChanged)
DEFINE_PROPERTY(PartEditBoxBase, CommitTriggers, PartEditBoxCommitTriggers::Default)
DEFINE_READ_ONLY_PROPERTY(PartEditBoxBase, ActivePartIndex, 0, Affects::Nothing, &PartEditBoxBase::RaiseSpinCommandsChanged)
DEFINE_PROPERTY(PartEditBoxBase, IsArrowKeyPartNavigationEnabled, true)
DEFINE_PROPERTY(PartEditBoxBase, SpinWrapping, SpinWrapping::NoWrap)
DEFINE_PROPERTY(PartEditBoxBase, IsReadOnly, false, Affects::Nothing, &PartEditBoxBase::UpdateEditing)
DEFINE_PROPERTY(PartEditBoxBase, IsEditable, true, Affects::Nothing, [](PartEditBoxBase& box) {
    // Tab reaches either the box or its text: UpdateEditing gives the text box the opposite
    // setting.
    box.SetIsTabStop(!box.IsEditable());
    box.UpdateEditing();
})
DEFINE_PROPERTY(PartEditBoxBase, HasClearButton, true, Affects::Nothing, &PartEditBoxBase::UpdateButtons)
DEFINE_PROPERTY(PartEditBoxBase, HasSpinner, true, Affects::Nothing, &PartEditBoxBase::UpdateButtons)
DEFINE_PROPERTY(PartEditBoxBase, HasPopup, true, Affects::Nothing, &PartEditBoxBase::UpdateButtons)
DEFINE_PROPERTY(PartEditBoxBase, IsPopupOpen, false, Affects::Nothing, &PartEditBoxBase::OnIsPopupOpenChanged)
DEFINE_PROPERTY(PartEditBoxBase, Header, nullptr, Affects::Nothing, &PartEditBoxBase::UpdateHeader)
DEFINE_PROPERTY(PartEditBoxBase, HeaderTemplate, nullptr, Affects::Nothing, &PartEditBoxBase::UpdateHeader)
DEFINE_PROPERTY(PartEditBoxBase, Inlines, nullptr, Affects::Nothing, &PartEditBoxBase::UpdateInlines)
DEFINE_PROPERTY(PartEditBoxBase, PlaceholderText, SR::GetString(SRName::UIPartEditBoxPlaceholderText))
DEFINE_PROPERTY(PartEditBoxBase, TextAlignment, platform::TextAlignment::Left)
DEFINE_PROPERTY(PartEditBoxBase, InputScopeNameValue, InputScopeNameValue::Default)
DEFINE_PROPERTY(PartEditBoxBase, PopupBackground, nullptr)
DEFINE_PROPERTY(PartEditBoxBase, PopupBorderBrush, nullptr)
DEFINE_PROPERTY(PartEditBoxBase, PopupPickerStyle, nullptr)
DEFINE_PROPERTY(PartEditBoxBase, PopupContentTemplate, nullptr)
DEFINE_PROPERTY(PartEditBoxBase, PopupButtonData, nullptr)
DEFINE_READ_ONLY_PROPERTY(PartEditBoxBase, IsClearButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(PartEditBoxBase, IsPopupButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(PartEditBoxBase, IsSpinnerVisible, false)
DEFINE_READ_ONLY_PROPERTY(PartEditBoxBase, IsPickerEnabled, true)

PartEditBoxBase::~PartEditBoxBase() = default;

void PartEditBoxBase::OnConstructed() {
    Interactive::OnConstructed();
    auto canSpin = [this](const Value&) {
        // A spin command needs an active part that can step this type of value. ActivePartIndex
        // has RaiseSpinCommandsChanged as its callback, because the answer can differ from part to
        // part.
        auto* part = ActivePart();
        return part && IsSpinnable(*part);
    };
    resetCommand = Make<ui::DelegateCommand>(RefTo(this), [this](const Value&) {
        // A value that stays the same would send nothing to the bound source. Bound to two objects
        // with 3 and 7, the box holds null; a reset to null changes nothing here, so the source is
        // updated explicitly to hear of it.
        Value former = CurrentValue();
        ResetValue();
        // Several objects that differ look empty, too.
        auto binding = former == CurrentValue() ? GetBindingExpression(ValueKey()) : nullptr;
        if (binding) binding->UpdateSource(true);
    });
    incrementCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](const Value&) { SpinByCommand(true); }, canSpin);
    decrementCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](const Value&) { SpinByCommand(false); }, canSpin);
}

Ref<platform::ICommand> PartEditBoxBase::ResetValueCommand() const {
    return resetCommand;
}
Ref<platform::ICommand> PartEditBoxBase::SmallIncrementValueCommand() const {
    return incrementCommand;
}
Ref<platform::ICommand> PartEditBoxBase::SmallDecrementValueCommand() const {
    return decrementCommand;
}

Ref<platform::AutomationPeer> PartEditBoxBase::OnCreateAutomationPeer() {
    return Make<PartEditBoxBaseAutomationPeer>(*this);
}

// --- Template

void PartEditBoxBase::OnApplyTemplate() {
    headerPresenter = GetTemplateChild<platform::ContentPresenter>(u"PART_HeaderContentPresenter");
    SetInlinePanel(GetTemplateChild<PartEditBoxInlinePanel>(u"PART_InlinePanel"));
    SetPopup(GetTemplateChild<platform::Popup>(u"PART_Popup"));
    SetTextBox(GetTemplateChild<ui::EmbeddedTextBox>(u"PART_TextBox"));
    popupContent = GetTemplateChild<platform::ContentPresenter>(u"PopupContent");
    EnsureNonNullValueInitializedIfAppropriate();
    UpdateHeader();
    UpdateEditing();
    // Comes after SetTextBox and after the value has been initialized, so that a new text box gets
    // the right text. An edit not yet committed is dropped by it.
    UpdateIntermediateValueAndTextFromValue();
    Interactive::OnApplyTemplate();
}

void PartEditBoxBase::SetInlinePanel(Ref<PartEditBoxInlinePanel> value) {
    if (value == inlinePanel) return;
    // The old panel must still be in place here: RemoveInlines takes the presenters out of
    // inlinePanel, and after the assignment would look for them in the wrong one.
    RemoveInlines();
    inlinePanel = std::move(value);
    UpdateInlines();
}

void PartEditBoxBase::SetPopup(Ref<platform::Popup> value) {
    popupEvents.clear();
    popup = std::move(value);
    if (!popup) return;
    // A popup that closes by itself brings the property back in step. When the box has closed it,
    // IsPopupOpen is already false and the circle ends here.
    popupEvents.push_back(popup->Closed().Subscribe([this](auto&, auto) { ChangeValue(IsPopupOpenProperty(), false); }));
    popupEvents.push_back(popup->Opened().Subscribe([this](auto&, auto) { ProcessPopupOpened(); }));
    // A picker may show more when another kind of value is chosen.
    if (auto content = base::As<platform::FrameworkElement>(popup->Child())) {
        popupEvents.push_back(content->SizeChanged().Subscribe([this](auto&, auto&) {
            if (IsPopupOpen()) PlacePopup();
        }));
    }
}

void PartEditBoxBase::SetTextBox(Ref<ui::EmbeddedTextBox> value) {
    if (value == textBox) return;
    textBoxEvents.clear();
    textBox = std::move(value);
    if (!textBox) return;
    textBoxEvents.push_back(textBox->GotFocus().Subscribe([this](auto&, auto&) {
        originalText = CurrentText();
        // Tab goes to a part, a click to a place.
        bool isByTab = textBox->FocusState() == platform::FocusState::Keyboard;
        if (isByTab && CurrentSelectionLength() == 0) SelectEditablePart(ActivePartIndex(), true);
    }));
    textBoxEvents.push_back(textBox->LostFocus().Subscribe([this](auto&, auto&) { OnTextLostFocus(); }));
    textBoxEvents.push_back(textBox->PreviewKeyDown().Subscribe([this](auto&, auto& key) { ProcessTextKey(key); }));
    textBoxEvents.push_back(textBox->SelectionChanged().Subscribe([this](auto&, auto) { OnSelectionChanged(); }));
    textBoxEvents.push_back(textBox->TextChanged().Subscribe([this](auto&, auto) { OnTextChanged(); }));
}

void PartEditBoxBase::RemoveInlines() {
    if (inlinePanel) {
        for (const auto& shownInline : shownInlines) inlinePanel->Children().Remove(*shownInline);
    }
    shownInlines.clear();
}

void PartEditBoxBase::UpdateInlines() {
    RemoveInlines();
    auto inlines = Inlines();
    if (!inlinePanel || !inlines) return;
    auto children = inlinePanel->Children();
    auto isToggle = [](const auto& child) { return base::As<platform::ToggleButton>(child) != nullptr; };
    // The first toggle button marks where inlines behind the text go; without one, index is the
    // number of children and they go to the end. It is counted after RemoveInlines, so former
    // inlines do not shift it.
    int index = static_cast<int>(std::find_if(children.begin(), children.end(), isToggle) - children.begin());
    int indexBeforeText = 0;
    for (const auto& item : *inlines) {
        if (!item->ContentTemplate()) continue;
        auto presenter = Make<platform::ContentPresenter>();
        presenter->SetContentTemplate(item->ContentTemplate());
        // Weak, because the box holds the presenter: a strong reference back would close a cycle
        // that keeps both alive.
        presenter->SetContent(Make<platform::WeakReference>(RefTo(this)));
        shownInlines.push_back(presenter);
        children.Insert(item->IsBeforeText() ? indexBeforeText++ : index, presenter);
        // Inlines of both kinds push the toggle button on by one. With text and toggle at 0 and 1,
        // one before the text goes to 0 and index becomes 2; one behind goes to 2, a second before
        // to 1, a second behind to 4.
        index++;
    }
}

void PartEditBoxBase::UpdateHeader() {
    if (!headerPresenter) return;
    // This copy has to outlive text, which points into it.
    Value header = Header();
    const auto* text = header.TryGet<std::u16string>();
    bool isVisible = HeaderTemplate() || (!header.IsNull() && !(text && text->empty()));
    headerPresenter->SetVisibility(isVisible ? Visibility::Visible : Visibility::Collapsed);
}

void PartEditBoxBase::UpdateEditing() {
    if (textBox) {
        // A read-only text can still be reached by Tab and pointer. Only a box that is not
        // editable takes both away from it, so that presses get to the box itself.
        textBox->SetIsReadOnly(IsReadOnly() || !IsEditable());
        textBox->SetIsTabStop(IsEditable());
        textBox->SetIsHitTestVisible(IsEditable());
    }
    UpdateButtons();
}

void PartEditBoxBase::UpdateButtons() {
    bool canEdit = IsEditable() && !IsReadOnly();
    // IsNullAllowed is false by default, so no clear button shows until null is allowed, although
    // HasClearButton is true.
    SetValue(IsClearButtonVisibleProperty(), HasClearButton() && IsNullAllowed() && isFocused && !IsPopupOpen() && canEdit);
    SetValue(IsPickerEnabledProperty(), !IsReadOnly() || HasReadOnlyPicker());
    bool hasPopup = HasPopup() && popup;
    // Has to be set before the spinner's, which reads it back below.
    SetValue(IsPopupButtonVisibleProperty(), hasPopup && (!IsReadOnly() || HasPopupButtonWhenReadOnly()));
    // Where the popup has no button, this one stands there all the time.
    bool isSpinnerWanted = IsPointerOver() || isFocused || !IsPopupButtonVisible();
    SetValue(IsSpinnerVisibleProperty(), HasSpinner() && canEdit && IsEnabled() && isSpinnerWanted);
}

// --- States

std::u16string PartEditBoxBase::CommonState() const {
    // The order is the ranking: a disabled box is never shown as open, and an open one counts as
    // open wherever the focus is. The states of the base come last.
    if (!IsEnabled()) return u"Disabled";
    if (IsPopupOpen()) return u"FocusedPopup";
    if (isFocused) return IsEditable() ? u"Focused" : u"FocusedNonEditable";
    return Interactive::CommonState();
}

void PartEditBoxBase::UpdateStates(bool useTransitions) {
    UpdateButtons();
    // Without a border, as in the cell of a grid, it does not look like a button either.
    bool isFlat = IsEditable() || BorderThickness() == platform::Thickness(0);
    platform::VisualStateManager::GoToState(*this, isFlat ? u"Editable" : u"NotEditable", useTransitions);
    Interactive::UpdateStates(useTransitions);
}

void PartEditBoxBase::OnPropertyChanged(const platform::PropertyChange& change) {
    Interactive::OnPropertyChanged(change);
    // The property's own callback sees to the text box and Tab; the states are refreshed here, as
    // both the flat look and the focused state depend on IsEditable.
    if (change.property == IsEditableProperty()) UpdateStates(true);
}

void PartEditBoxBase::OnGotFocus(platform::RoutedEventArgs& arguments) {
    // Set before the base runs, so that whatever it does already sees the new focus in
    // CommonState.
    isFocused = true;
    Interactive::OnGotFocus(arguments);
}

void PartEditBoxBase::OnLostFocus(platform::RoutedEventArgs& arguments) {
    isFocused = false;
    // A popup that holds nothing to go to leaves the focus in the text. When that moves on to another box, both are left.
    auto focused = platform::FocusManager::GetFocusedElement();
    if (focused && IsPopupOpen()) {
        // Each route leads from its element up to a root. The popup closes when the box is not on
        // the way up from the new focus and both have the same root: box, panel, window against
        // button, panel, window. With another root, or with no focused element at all, it stays
        // open.
        auto way = platform::EventRoute::OfKeys(*focused).Elements();
        auto own = platform::EventRoute::OfKeys(*this).Elements();
        bool isInside = std::ranges::find(way, own.front()) != way.end();
        if (!isInside && way.back() == own.back()) ChangeValue(IsPopupOpenProperty(), false);
    }
    Interactive::OnLostFocus(arguments);
}

// --- Popup

void PartEditBoxBase::OnIsPopupOpenChanged() {
    if (popup && IsPopupOpen()) {
        // The box takes the focus first; if the picker has no tab stop, it stays here.
        ui::FrameworkElementExtensions::Focus(*this);
        if (!popup->IsOpen()) {
            // Most popups are never opened.
            if (popupContent && popupContent->ContentTemplate() != PickerTemplate()) {
                // Runs only when the template differs from the one in place, so a picker that is
                // opened again is kept, while a changed PickerKind brings in the other one.
                popupContent->SetContent(Make<platform::WeakReference>(RefTo(this)));
                popupContent->SetContentTemplate(PickerTemplate());
            }
            // Placed before it opens, so that it does not appear elsewhere first; boxMoved then
            // keeps it at the box until it closes.
            PlacePopup();
            popup->SetIsOpen(true);
            boxMoved = FollowPlace(*this, [this] { PlacePopup(); });
        }
    } else if (popup) {
        boxMoved = {};
        popup->SetIsOpen(false);
    }
    UpdateStates(true);
}

void PartEditBoxBase::ProcessPopupOpened() {
    if (!popup->Child()) return;
    if (auto first = ui::VisualTreeHelperExtended::GetFirstTabStopDescendant(*popup->Child())) {
        // Happens before OnPopupOpened, so a derived box can still move the focus elsewhere.
        ui::FrameworkElementExtensions::Focus(*first);
    }
    OnPopupOpened();
}

// Expects popup to be set. Runs before an opening and again when the box moves or the content
// changes its size.
void PartEditBoxBase::PlacePopup() {
    constexpr double Gap = 3;
    PlaceEditBoxPopup(*popup, *this, Gap);
}

}  // namespace veltramond::editboxes
