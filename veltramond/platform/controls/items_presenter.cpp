/*
 * Holds at most one child, the panel of the items control around it. ShowPanel asks that control
 * for the panel, Show puts it in place, and measure and arrange pass the whole space on to it.
 */
#include "veltramond/platform/controls/items_presenter.h"

#include "veltramond/platform/controls/items_control.h"

namespace veltramond::platform {

void ItemsPresenter::ShowPanel() {
    if (!VisualChildren().empty()) return;
    if (auto* owner = ItemsControl::FindAround(*this)) owner->ShowPanelIn(*this);
}

// The former panel goes first, so there are never two; null just empties the presenter.
void ItemsPresenter::Show(const Ref<UIElement>& panel) {
    if (!VisualChildren().empty()) RemoveVisualChild(0);
    if (panel) InsertVisualChild(0, panel);
}

Size ItemsPresenter::MeasureOverride(Size available) {
    if (VisualChildren().empty()) return {};
    const auto& panel = VisualChildren().front();
    panel->Measure(available);
    return panel->DesiredSize();
}

Size ItemsPresenter::ArrangeOverride(Size finalSize) {
    if (!VisualChildren().empty()) VisualChildren().front()->Arrange(Rect({}, finalSize));
    return finalSize;
}

}  // namespace veltramond::platform
