#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/elements/control.h"

#include <string>

namespace veltramond::charts {

/// A piece of a ring. Draws itself; a template may do so with PathData.
class PieSlice : public platform::Control {
    CLASS(PieSlice, platform::Control)
public:
    READ_ONLY_PROPERTY(std::u16string, Title)
    /// From 0 to 1.
    READ_ONLY_PROPERTY(double, Percentage)
    READ_ONLY_PROPERTY(Ref<platform::Geometry>, PathData)

    void Show(const std::u16string& title, double percentage, Ref<platform::Geometry> outline);

protected:
    void OnRender(platform::DrawingSession& session) override;
    bool HitsOwnContent(Point point) const override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
};

}  // namespace veltramond::charts
