#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/charts/names.h"
#include "veltramond/platform/elements/control.h"

#include <string>

namespace veltramond::charts {

struct PieSliceInfo;

/// A piece of a ring. Draws itself; a template may do so with PathData. Whoever hears of a click on it finds its items here.
class PieSlice : public platform::Control {
    CLASS(PieSlice, platform::Control)
public:
    READ_ONLY_PROPERTY(std::u16string, Title)
    /// From 0 to 1.
    READ_ONLY_PROPERTY(double, Percentage)
    // Of the item that it shows, or of all that share it
    using ValueList = base::ObservableCollection<Value>;
    READ_ONLY_PROPERTY(Ref<ValueList>, OriginalItems)
    READ_ONLY_PROPERTY(Ref<ValueList>, Values)
    READ_ONLY_PROPERTY(Ref<platform::Geometry>, PathData)

    void Show(const PieSliceInfo& slice, Ref<platform::Geometry> outline);

protected:
    void OnRender(platform::DrawingSession& session) override;
    bool HitsOwnContent(Point point) const override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
};

}  // namespace veltramond::charts
