#include "veltramond/platform/controls/modal_dialog.h"

#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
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
    VisualStateManager::GoToState(*this, Title().empty() ? u"WithoutTitle" : u"WithTitle", false);
}

/// Left and right go between buttons that stand side by side.
static bool GoToNextButton(const KeyRoutedEventArgs& arguments) {
    int step = arguments.Key() == VirtualKey::Right ? 1 : arguments.Key() == VirtualKey::Left ? -1 : 0;
    auto button = As<Button>(arguments.OriginalSource());
    if (step == 0 || !button || !button->VisualParent()) return false;
    const auto& row = button->VisualParent()->VisualChildren();
    auto place = std::ranges::find(row, button) - row.begin();
    for (place += step; place >= 0 && place < std::ssize(row); place += step) {
        if (As<Button>(row[place]) && row[place]->Focus(FocusState::Keyboard)) break;
    }
    return true;
}

void ModalDialog::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    if (GoToNextButton(arguments)) {
        arguments.SetHandled(true);
        return;
    }
    OnAnswerKey(arguments.Key());
    // The letter that answers is not typed into what has the focus now. All others may be meant for a box in the dialog.
    if (popup.expired()) arguments.SetHandled(true);
}

void ModalDialog::OnLostFocus(RoutedEventArgs& arguments) {
    Control::OnLostFocus(arguments);
    auto next = View() ? View()->Focus().FocusedElement() : nullptr;
    auto former = As<Control>(arguments.OriginalSource());
    if (popup.expired() || !former) return;
    if (!next) {
        // Unless the window is left, something else in here takes the keys: none may reach what lies behind.
        return RunLater([this, former] {
            bool mayReturn = former->IsEnabled() && VisualTreeHelper::IsVisible(*former);
            if (View() && !View()->Focus().FocusedElement() && !mayReturn) TakeKeys();
        });
    }
    if (Popup::Around(*next)) return;
    // A document that was loaded meanwhile takes the keys when the dialog is answered.
    focusedNext = next;
    // The frame shows where the answer's keys go. A box would also select all that was typed into it.
    bool isBox = As<TextBox>(former) != nullptr;
    former->Focus(isBox ? FocusState::Programmatic : FocusState::Keyboard);
}

void ModalDialog::Open() {
    auto* window = Window::Current();
    if (!window) throw base::InvalidOperationException(u"A dialog needs a window to be shown in.");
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
        if (!popup.expired()) OnAnswerKey(VirtualKey::Escape);
    });
    // Not for the page: that may be another one before anybody answers.
    if (auto* page = As<FrameworkElement>(window->Content().get())) opening->FollowSurroundingsOf(*page);
    opening->SetIsOpen(true);
    TakeKeys();
}

void ModalDialog::TakeKeys() {
    if (Focus(FocusState::Keyboard)) return;
    SetIsTabStop(true);  // with nothing inside that can
    Focus(FocusState::Keyboard);
}

bool ModalDialog::Dismiss() {
    auto closing = popup.lock();
    if (!closing) return false;
    popup.reset();
    windowResized.End();
    popupClosed = {};
    closing->SetIsOpen(false);
    closing->SetChild(nullptr);
    if (auto next = std::exchange(focusedNext, {}).lock()) next->Focus(FocusState::Programmatic);
    return true;
}

namespace {

class ModalDialogAutomationPeer final : public FrameworkElementAutomationPeer {
    CLASS(ModalDialogAutomationPeer, FrameworkElementAutomationPeer)
public:
    explicit ModalDialogAutomationPeer(ModalDialog& owner)
        : FrameworkElementAutomationPeer(owner, AutomationControlType::Window) {}

protected:
    std::u16string GetNameCore() const override {
        auto name = FrameworkElementAutomationPeer::GetNameCore();
        return name.empty() ? static_cast<ModalDialog&>(*Owner()).Title() : name;
    }
};

}  // namespace

Ref<AutomationPeer> ModalDialog::OnCreateAutomationPeer() {
    return Make<ModalDialogAutomationPeer>(*this);
}

}  // namespace veltramond::platform
