/*
 * Shows a control in a popup as large as the current window and keeps keys from what lies behind
 * it. Open makes the popup and the subscriptions, Dismiss undoes them, and the weak reference to
 * the popup tells whether the dialog is shown. Derived classes hear of keys in OnAnswerKey, and of
 * an Escape when the popup closes by other means. Dismiss gives true once for each Open, which
 * lets them end their task exactly once.
 */
#include "platform/controls/modal_dialog.h"

#include "platform/automation/framework_element_automation_peer.h"
#include "platform/markup/visual_state.h"
#include "platform/windows/popup.h"
#include "platform/windows/view_context.h"
#include "platform/windows/window.h"

#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(ModalDialog, Title, {})
DEFINE_PROPERTY(ModalDialog, Content, {})

ModalDialog::ModalDialog(std::u16string content, std::u16string title)
    : initialContent(std::move(content)), initialTitle(std::move(title)) {}

void ModalDialog::OnConstructed() {
    Control::OnConstructed();
    SetContent(std::move(initialContent));
    SetTitle(std::move(initialTitle));
}

void ModalDialog::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // Chosen when the template is applied; setting Title later does not choose the state again.
    VisualStateManager::GoToState(*this, Title().empty() ? u"WithoutTitle" : u"WithTitle", false);
}

/// Whether the key, as it is pressed now, writes something into a text box.
static bool IsTyping(VirtualKey key, const CoreWindow& keys) {
    bool isCommand = Has(keys.KeyModifiers(), VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
    // Windows reports AltGr as Control with Alt, yet it writes characters: AltGr+E gives a euro
    // sign on many keyboards. It must not pass for a command.
    bool isAltGr = keys.GetKeyState(VirtualKey::RightMenu) == CoreVirtualKeyStates::Down;
    if (isCommand && !isAltGr) return false;
    return key == VirtualKey::None || key == VirtualKey::Space || (key >= VirtualKey::Number0 && key <= VirtualKey::Z) ||
           (key >= VirtualKey::NumberPad0 && key <= VirtualKey::Divide) || key >= VirtualKey::Semicolon;
}

void ModalDialog::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    // May close the dialog, so whether it is open is read only afterwards. The key that closed it
    // then counts as handled.
    OnAnswerKey(arguments.Key());
    // Nothing behind the dialog hears of any key, but a handled one writes nothing into the boxes of the dialog either.
    bool isOpen = !popup.expired() && View();
    bool isForBox = isOpen && (arguments.Key() == VirtualKey::Tab || IsTyping(arguments.Key(), View()->CoreWindow()));
    arguments.SetHandled(!isForBox);
}

void ModalDialog::Open() {
    auto* window = Window::Current();
    if (!window) throw base::InvalidOperationException(u"A dialog needs a window to be shown in.");
    // Both checks come before anything is changed, so a second Open leaves the shown dialog as it
    // is.
    if (!popup.expired()) throw base::InvalidOperationException(u"The dialog is being shown already.");

    auto fillWindow = [this, window] {
        SetWidth(window->Bounds().width);
        SetHeight(window->Bounds().height);
    };
    fillWindow();
    windowResized = window->SizeChanged().Subscribe([fillWindow](auto&, auto&) { fillWindow(); });
    auto opening = Make<Popup>();
    opening->SetChild(RefTo(this));
    popup = opening;
    // Whoever waits for an answer gets one, also when the window goes.
    popupClosed = opening->Closed().Subscribe([this](auto&, auto) {
        // Dismiss resets popup before it closes anything, so only a closing from elsewhere counts
        // as Escape.
        if (!popup.expired()) OnAnswerKey(VirtualKey::Escape);
    });
    opening->OpenFor(As<FrameworkElement>(window->Content().get()));
    Focus(FocusState::Keyboard);
}

bool ModalDialog::Dismiss() {
    auto closing = popup.lock();
    if (!closing) return false;
    // Reset before the popup closes, so that a further call in the meantime gives false. The local
    // reference keeps the popup alive until the end.
    popup.reset();
    windowResized.End();
    popupClosed = {};
    closing->SetIsOpen(false);
    // May release the last reference to the dialog: nothing of it is touched after this, and
    // Answer and Close hold a reference of their own.
    closing->SetChild(nullptr);
    return true;
}

Ref<AutomationPeer> ModalDialog::OnCreateAutomationPeer() {
    return Make<FrameworkElementAutomationPeer>(*this, AutomationControlType::Window);
}

}  // namespace veltramond::platform
