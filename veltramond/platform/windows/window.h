#pragma once

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/windows/native_window.h"
#include "veltramond/platform/windows/view_context.h"

#include <memory>
#include <string>

namespace veltramond::platform {

struct WindowClosingEventArgs {
    /// Keeps the window open.
    bool cancel = false;
};

/// One window of the program, with the element tree that fills it.
class Window : public Object {
    CLASS(Window, Object)
public:
    explicit Window(std::unique_ptr<NativeWindow> native);
    ~Window() override;

    /// The one whose code is running; null on a worker thread.
    static Window* Current();

    const Ref<UIElement>& Content() const { return view->Content(); }
    void SetContent(Ref<UIElement> value);
    /// The client area, from (0, 0).
    Rect Bounds() const;
    const std::u16string& Title() const { return title; }
    void SetTitle(std::u16string value);

    void Activate();
    /// Closes the window as soon as all input before this has been taken, unless somebody keeps it open.
    void Close();

    ViewContext& View() { return *view; }
    CoreDispatcher& Dispatcher() { return view->Dispatcher(); }
    platform::CoreWindow& CoreWindow() { return view->CoreWindow(); }
    NativeWindow& Native() { return *native; }

    Event<Window&, bool>& Activated() { return activated; }
    Event<Window&, const SizeChangedEventArgs&>& SizeChanged() { return sizeChanged; }
    /// The window was maximized, minimized or restored.
    Event<Window&, std::nullptr_t>& StateChanged() { return stateChanged; }
    /// Before the window closes, whoever closes it.
    Event<Window&, WindowClosingEventArgs&>& Closing() { return closing; }
    Event<Window&, std::nullptr_t>& Closed() { return closed; }

    // For the native window, which sends all else to View().Post.
    void OnClientSizeChanged();
    void OnStateChanged();
    // For the view.
    void OnActivated(bool isActive);
    void OnCloseInput();

private:
    std::unique_ptr<NativeWindow> native;
    std::unique_ptr<ViewContext> view;
    std::u16string title;
    Size clientSize;
    bool isClosed = false;
    Event<Window&, bool> activated;
    Event<Window&, const SizeChangedEventArgs&> sizeChanged;
    Event<Window&, std::nullptr_t> stateChanged;
    Event<Window&, WindowClosingEventArgs&> closing;
    Event<Window&, std::nullptr_t> closed;
};

}  // namespace veltramond::platform
