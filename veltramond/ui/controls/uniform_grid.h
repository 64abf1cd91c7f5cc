#pragma once

#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Gives every child a cell of the same size, row by row. Counts that are 0 follow from the number of children.
class UniformGrid : public platform::Panel {
    CLASS(UniformGrid, platform::Panel)
public:
    PROPERTY(int, Columns)
    PROPERTY(int, Rows)
    /// How many cells stay empty before the first child. Counts only with a number of columns.
    PROPERTY(int, FirstColumn)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void UpdateResolvedProperties();

    int resolvedColumns = 1;
    int resolvedRows = 1;
    int resolvedFirstColumn = 0;
};

}  // namespace veltramond::ui
