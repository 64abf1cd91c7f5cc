/*
 * Opens the top and bottom bars of the nearest page around it on a tap, and marks the tap as
 * handled once a bar is found.
 */
#include "veltramond/ui/controls/app_bar_hint.h"

#include "veltramond/platform/controls/page.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::ui {

void AppBarHint::OnTapped(platform::TappedRoutedEventArgs& arguments) {
    Interactive::OnTapped(arguments);
    // A tap that is already handled opens nothing.
    auto* page = arguments.Handled() ? nullptr : platform::VisualTreeHelper::GetAncestor<platform::Page>(*this);
    if (!page) return;
    for (const auto& bar : {page->TopAppBar(), page->BottomAppBar()}) {
        if (!bar) continue;
        arguments.SetHandled(true);
        bar->ChangeValue(platform::AppBar::IsOpenProperty(), true);
    }
}

}  // namespace veltramond::ui
