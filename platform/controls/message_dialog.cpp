#include "platform/controls/message_dialog.h"

#include "platform/automation/framework_element_automation_peer.h"
#include "platform/controls/button.h"
#include "platform/markup/visual_state.h"
#include "platform/windows/popup.h"
#include "platform/windows/window.h"

namespace veltramond::platform {

DEFINE_PROPERTY(MessageDialog, Title, {})
DEFINE_PROPERTY(MessageDialog, Content, {})

MessageDialog::MessageDialog(std::u16string content, std::u16string title)
    : initialContent(std::move(content)), initialTitle(std::move(title)) {}

void MessageDialog::OnConstructed() {
    Control::OnConstructed();
    SetContent(std::move(initialContent));
    SetTitle(std::move(initialTitle));
}

void MessageDialog::OnApplyTemplate() {
    Control::OnApplyTemplate();
    auto button = GetTemplateChild<Button>(u"Button");
    if (button) buttonClicked = button->Click().Subscribe([this](auto&, auto) { Close(); });
    VisualStateManager::GoToState(*this, Title().empty() ? u"WithoutTitle" : u"WithTitle", false);
}

base::Task<> MessageDialog::ShowAsync() {
    auto* window = Window::Current();
    if (!window) throw base::InvalidOperationException(u"A message needs a window to be shown in.");
    if (!popup.expired()) throw base::InvalidOperationException(u"The message is being shown already.");

    auto fillWindow = [this, window] {
        SetWidth(window->Bounds().width);
        SetHeight(window->Bounds().height);
    };
    fillWindow();
    windowResized = window->SizeChanged().Subscribe([fillWindow](auto&, auto&) { fillWindow(); });
    auto opening = Make<Popup>();
    if (auto page = As<FrameworkElement>(window->Content())) opening->SetRequestedTheme(page->ActualTheme());
    opening->SetChild(RefTo(this));
    popup = opening;
    closed = {};
    opening->SetIsOpen(true);
    Focus(FocusState::Keyboard);
    return closed.Result();
}

void MessageDialog::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    // Nothing behind the message hears of any key.
    arguments.SetHandled(arguments.Key() != VirtualKey::Tab);
    bool isAnswer =
        arguments.Key() == VirtualKey::Enter || arguments.Key() == VirtualKey::Escape || arguments.Key() == VirtualKey::O;
    if (isAnswer) Close();
}

void MessageDialog::Close() {
    auto keep = RefTo(this);
    auto closing = popup.lock();
    if (!closing) return;
    popup.reset();
    windowResized.End();
    closing->SetIsOpen(false);
    closing->SetChild(nullptr);
    closed.SetResult();
}

Ref<AutomationPeer> MessageDialog::OnCreateAutomationPeer() {
    return Make<FrameworkElementAutomationPeer>(*this, AutomationControlType::Window);
}

}  // namespace veltramond::platform
