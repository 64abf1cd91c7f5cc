/*
 * Builds a window whose content is a root control around a themed page, then shows an element on
 * that page and runs the desktop's event loop. The parse dispatcher is ambient, so the constructor
 * sets it and the destructor takes it away.
 */
#include "veltramond/platform/native/main_window.h"

#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include <utility>

namespace veltramond::platform {

using text::parsing::AmbientParseRequestDispatcherProvider;

// Members are initialized in the order of the class: the scope of the window's view has to exist
// before root and page are built from markup.
MainWindow::MainWindow(std::u16string title, Size clientSize)
    : window(Desktop::MakeWindow(clientSize)),
      scope(window->View()),
      root(Markup::Build<ContentControl>("<ContentControl xmlns='platform' Foreground='{ThemeResource TextBrush}' "
                                         "HorizontalContentAlignment='Stretch' VerticalContentAlignment='Stretch'/>")),
      page(Markup::Build<Border>("<Border xmlns='platform' Background='{ThemeResource PageBrush}'/>")) {
    AmbientParseRequestDispatcherProvider::SetDispatcher(base::Make<text::parsing::ParseRequestDispatcher>());
    root->SetContent(page);
    window->SetTitle(std::move(title));
    window->SetContent(root);
}

MainWindow::~MainWindow() {
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
}

int MainWindow::Run(const base::Ref<UIElement>& content) {
    page->SetChild(content);
    // Focus waits for loading, and an element that already has it keeps it. The member holds the
    // subscription, since the handler uses this object.
    loaded = root->Loaded().Subscribe([this](auto&, auto) {
        if (window->View().Focus().FocusedElement()) return;
        if (auto first = FocusManager::FindFirstFocusableElement(*root)) first->Focus(FocusState::Programmatic);
    });
    window->Activate();
    return Desktop::Run();
}

void MainWindow::SetTheme(ElementTheme value) {
    root->SetRequestedTheme(value);
}

}  // namespace veltramond::platform
