#pragma once

#include "veltramond/platform/elements/grid_length.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::platform {

class ColumnDefinition : public OwnedPart {
    CLASS(ColumnDefinition, OwnedPart)
public:
    PROPERTY(GridLength, Width)
    PROPERTY(double, MinWidth)
    PROPERTY(double, MaxWidth)
    /// As the last layout made it.
    double ActualWidth() const { return actualWidth; }

private:
    friend class Grid;
    double actualWidth = 0;
};

class RowDefinition : public OwnedPart {
    CLASS(RowDefinition, OwnedPart)
public:
    PROPERTY(GridLength, Height)
    PROPERTY(double, MinHeight)
    PROPERTY(double, MaxHeight)
    double ActualHeight() const { return actualHeight; }

private:
    friend class Grid;
    double actualHeight = 0;
};

/// Divides its room into rows and columns: fixed, as large as their content, or a share of the rest. Without definitions it
/// is one cell that all children fill.
class Grid : public Panel {
    CLASS(Grid, Panel)
public:
    Grid();
    ~Grid() override;

    ATTACHED_PROPERTY(int, Row)
    ATTACHED_PROPERTY(int, Column)
    ATTACHED_PROPERTY(int, RowSpan)
    ATTACHED_PROPERTY(int, ColumnSpan)

    OwnedCollection<platform::RowDefinition>& RowDefinitions() { return rows; }
    OwnedCollection<platform::ColumnDefinition>& ColumnDefinitions() { return columns; }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    struct Layout;
    template <class Filter>
    void MeasureCells(Filter filter);

    OwnedCollection<platform::RowDefinition> rows{[this] { InvalidateMeasure(); }};
    OwnedCollection<platform::ColumnDefinition> columns{[this] { InvalidateMeasure(); }};
    std::unique_ptr<Layout> layout;  // as the last measure left it
};

}  // namespace veltramond::platform
