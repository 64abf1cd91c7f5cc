#pragma once

#include "veltramond/platform/controls/scroll_area.h"
#include "veltramond/platform/controls/virtualizing_panel.h"

namespace veltramond::platform {

/// Shows the items of a list below each other. Only the rows in view exist, and it scrolls by whole rows.
class RowsPanel : public VirtualizingPanel, public IScrollArea {
    CLASS(RowsPanel, VirtualizingPanel)
public:
    double ScrollExtent() const override { return ItemCount(); }
    double ScrollViewport() const override { return fullRows; }
    void SetScrollOffset(double offset) override;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnItemsChanged() override;

private:
    double MeasureRow(int index, double width);

    double offset = 0;
    int first = 0;
    int last = -1;
    int fullRows = 0;
    double widest = 0;  // of all rows seen so far: the width does not jump while scrolling
};

}  // namespace veltramond::platform
