/*
 * Ties one native window to the view that runs its code. Size and state changes come in from the
 * native side, activation and close requests through the view, and handlers learn of each by an
 * event. Content, size and state changes put the view in force first. A close takes two steps:
 * Close only queues an input, and OnCloseInput does the work later.
 */
#include "veltramond/platform/windows/window.h"

#include "veltramond/platform/windows/application.h"

#include <utility>

namespace veltramond::platform {

// Reads the size through the member, since the argument is empty once moved from.
Window::Window(std::unique_ptr<NativeWindow> given)
    : native(std::move(given)), view(std::make_unique<ViewContext>(*this)), clientSize(native->ClientSize()) {}

Window::~Window() = default;

Window* Window::Current() {
    auto* current = ViewContext::Current();
    return current ? &current->Window() : nullptr;
}

void Window::SetContent(Ref<UIElement> value) {
    ViewContext::Scope scope(*view);
    view->SetContent(std::move(value));
}

Rect Window::Bounds() const {
    return Rect({}, clientSize);
}

void Window::SetTitle(std::u16string value) {
    title = std::move(value);
    native->SetTitle(title);
}

void Window::Activate() {
    isClosed = false;
    native->Show();
    native->Activate();
}

void Window::Close() {
    view->Post(CloseInput());
}

void Window::OnActivated(bool isActive) {
    if (!isActive) CoreWindow().ReleaseAllKeys();
    view->Focus().OnActivated(isActive);
    activated.Raise(*this, isActive);
}

void Window::OnClientSizeChanged() {
    Size former = std::exchange(clientSize, native->ClientSize());
    if (former == clientSize) return;
    ViewContext::Scope scope(*view);
    if (Content()) Content()->InvalidateMeasure();
    view->OnRenderDirty(Bounds());
    view->Wake();
    Application::Current().Guard(u"Window", [&] { sizeChanged.Raise(*this, {former, clientSize}); });
}

void Window::OnStateChanged() {
    ViewContext::Scope scope(*view);
    Application::Current().Guard(u"Window", [&] { stateChanged.Raise(*this, nullptr); });
}

void Window::OnCloseInput() {
    // Ends further close inputs after a successful one, until Activate clears the flag.
    if (isClosed) return;
    Application::Current().Guard(u"Window", [&] { view->Focus().EndEdits(); });
    WindowClosingEventArgs arguments;
    Application::Current().Guard(u"Window", [&] { closing.Raise(*this, arguments); });
    if (arguments.cancel) return;
    // Set before the event, so that a close input taken while its handlers run does not raise it
    // again.
    isClosed = true;
    Application::Current().Guard(u"Window", [&] { closed.Raise(*this, nullptr); });
    native->Close();
}

}  // namespace veltramond::platform
