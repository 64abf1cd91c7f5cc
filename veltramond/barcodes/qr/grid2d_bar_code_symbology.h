#pragma once

#include "veltramond/barcodes/bar_code_symbology.h"
#include "veltramond/barcodes/qr/module_grid.h"

namespace veltramond::barcodes {

/// A symbol of dark and light squares. All lengths are those of zoom 1.
class Grid2DBarCodeSymbology : public BarCodeSymbology {
    CLASS(Grid2DBarCodeSymbology, BarCodeSymbology)
public:
    /// The side of one square.
    PROPERTY(int, CellSize)
    PROPERTY(platform::Thickness, QuietZoneThickness)

    /// None as long as there is no symbol.
    const std::optional<ModuleGrid>& GridData() const { return gridData; }

protected:
    void SetGridData(std::optional<ModuleGrid> value);
    Size MeasureDesiredSize(Size available) const override;
    void Render(platform::Canvas& canvas, const Rect& bounds) const override;

private:
    /// No square is smaller than one unit.
    double Cell() const { return CellSize() > 1 ? CellSize() : 1; }

    std::optional<ModuleGrid> gridData;
};

}  // namespace veltramond::barcodes
