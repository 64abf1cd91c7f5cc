/*
 * Holds the signatures of a call and shows one of them in a popup, together with the control that
 * tells which one it is. A new selection or a newly marked parameter goes through Refresh, which
 * rebuilds the content and then updates the control. The control refers back to the session
 * weakly, and its two commands move the session's selection. Keys, pointer presses and caret moves
 * reach the session through the services that it registers for itself when constructed.
 */
#include "veltramond/editor/popups/parameter_info_session.h"

#include "veltramond/base/number_text.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/automation/part_automation_peer.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/input_event_args.h"
#include "veltramond/ui/input/keyboard.h"

#include <utility>

namespace veltramond::editor {

using platform::VirtualKey;

// The session

void ParameterInfoSession::OnConstructed() {
    TipSessionBase::OnConstructed();
    auto self = RefTo(this);
    RegisterService<IEditorViewKeyInputEventSink>(self);
    RegisterService<IEditorViewPointerInputEventSink>(self);
    RegisterService<IEditorViewSelectionChangeEventSink>(self);
}

Ref<platform::ContentControl> ParameterInfoSession::CreatePopupContent() {
    return Make<VessimarParameterInfo>(RefTo(this));
}

void ParameterInfoSession::OnOpened() {
    // Assigned directly and not with SetSelection: falling back to the first signature is no
    // choice of the user, and raises no event.
    if (!items->Contains(selection)) selection = items->Count() > 0 ? (*items)[0] : nullptr;
    // A selection set before the tip opened does not count as the user's either.
    hasSelectionChanged = false;
    UpdateContent();
    if (IsOpen()) TipSessionBase::OnOpened();
    if (auto view = View()) view->Corvanta().Vessimar().CloseSessions(VessimarSessionTypes::QuickInfo);
}

void ParameterInfoSession::SelectNeighbour(int distance) {
    int count = items->Count();
    if (count == 0) return;
    int index = items->IndexOf(selection);
    // Of three signatures, the next after index 2 is 0, and the one before 0 is 2. When the
    // selection is not in the list, the index is negative: forward leads to the first, backward to
    // the last.
    bool isLast = distance > 0 ? index < 0 || index == count - 1 : index <= 0;
    SetSelection((*items)[!isLast ? index + distance : distance > 0 ? 0 : count - 1]);
}

void ParameterInfoSession::SetSelection(Ref<SignatureItem> value) {
    if (selection == value) return;
    selection = std::move(value);
    // From here on, CaretParameterInfoProvider no longer replaces the tip when a comma is typed.
    hasSelectionChanged = true;
    // Comes before the notifications, so that listeners find the new content in place.
    Refresh();
    OnPropertyChanged(u"DisplaySelectedIndex");
    OnSelectionChanged();
}

void ParameterInfoSession::UpdateContent() {
    auto provider = selection ? selection->ContentProvider() : nullptr;
    // Without a selection or a provider the content is emptied, so no earlier signature stays
    // visible.
    SetContent(provider ? Value(provider->GetContent()) : Value());
}

void ParameterInfoSession::MarkParameters(const std::function<std::optional<int>(const SignatureItem&)>& findIndex) {
    bool hasChanged = false;
    for (const auto& item : *items) {
        auto provider = base::As<IParameterizedContentProvider>(item->ContentProvider());
        if (!provider) continue;
        auto index = findIndex(*item);
        // Collected over all items, since each must get its index even after a change was found.
        // The content is then rebuilt at most once, and not at all while the caret stays within
        // one argument.
        hasChanged |= index != provider->ParameterIndex();
        provider->SetParameterIndex(index);
    }
    if (hasChanged) Refresh();
}

void ParameterInfoSession::Refresh() {
    UpdateContent();
    // The cast gives null when a subclass has created another kind of popup content; then only the
    // session's content changes.
    if (auto* control = base::As<VessimarParameterInfo>(PopupContent().get())) control->UpdateSelection();
}

void ParameterInfoSession::NotifyKeyDown(EditorView&, platform::KeyRoutedEventArgs& arguments) {
    // Combinations such as Shift+Down pass through unhandled.
    if (!IsOpen() || ui::Keyboard::ModifierKeys() != platform::VirtualKeyModifiers::None) return;
    VirtualKey key = arguments.Key();
    if (key == VirtualKey::Escape) {
        Close(true);
        return arguments.SetHandled(true);
    }
    bool isArrow = key == VirtualKey::Up || key == VirtualKey::Down;
    // A single signature counts as another one only if it is not the selected one. With nothing
    // else to select, the arrow keys are left unhandled.
    bool hasOthers = items->Count() > 1 || (items->Count() == 1 && (*items)[0] != selection);
    if (!isArrow || !isArrowKeySelectionEnabled || !hasOthers) return;
    SelectNeighbour(key == VirtualKey::Down ? 1 : -1);
    arguments.SetHandled(true);
}

void ParameterInfoSession::NotifyPointerPressed(EditorView&, const ui::InputPointerButtonEventArgs& arguments) {
    if (!arguments.Handled()) Close(true);
}

void ParameterInfoSession::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    // The tip stays at the line of the caret, and the list of completions clear of it.
    if (IsOpen() && View().get() == &view) view.Corvanta().Vessimar().RepositionAll();
}

// The control

DEFINE_READ_ONLY_PROPERTY(VessimarParameterInfo, SelectionText, u"")
DEFINE_READ_ONLY_PROPERTY(VessimarParameterInfo, IsSelectionPanelVisible, false)
DEFINE_READ_ONLY_PROPERTY(VessimarParameterInfo, SelectNextCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(VessimarParameterInfo, SelectPreviousCommand, nullptr)

Ref<platform::AutomationPeer> VessimarParameterInfo::OnCreateAutomationPeer() {
    return Make<PartAutomationPeer>(*this, platform::AutomationControlType::Pane, u"vessimar parameter info");
}

void VessimarParameterInfo::OnConstructed() {
    ContentControl::OnConstructed();
    // The commands look the session up when they run, and do nothing once it is gone.
    auto select = [this](void (ParameterInfoSession::*function)()) -> Ref<platform::ICommand> {
        return Make<ui::DelegateCommand>(RefTo(this), [this, function](auto&) {
            if (auto shown = session.lock()) (shown.get()->*function)();
        });
    };
    SetValue(SelectNextCommandProperty(), select(&ParameterInfoSession::SelectNext));
    SetValue(SelectPreviousCommandProperty(), select(&ParameterInfoSession::SelectPrevious));
    UpdateSelection();
}

void VessimarParameterInfo::UpdateSelection() {
    auto shown = session.lock();
    // A control made without a session keeps the default values of its properties.
    if (!shown) return;
    std::u16string index = base::ToText(shown->DisplaySelectedIndex());
    std::u16string count = base::ToText(shown->Items().Count());
    SetValue(SelectionTextProperty(), SR::GetString(SRName::UIVessimarParameterInfoSelectionText, {index, count}));
    // For the second of three signatures, the text gets "2" and "3" and the panel shows. For a
    // single one the text is set too, but the panel stays hidden.
    SetValue(IsSelectionPanelVisibleProperty(), shown->Items().Count() > 1);
}

}  // namespace veltramond::editor
