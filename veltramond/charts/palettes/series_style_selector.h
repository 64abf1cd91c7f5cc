#pragma once

#include "veltramond/charts/names.h"

namespace veltramond::charts {

class XYSeriesBase;

/// Has the last word on the styles of a chart's series. This one leaves them as they are; a null style stays null.
class SeriesStyleSelector : public Object {
    CLASS(SeriesStyleSelector, Object)
public:
    using Style = Ref<const platform::Style>;

    virtual Style SelectAreaStyle(const XYSeriesBase&, const Style& style) { return style; }
    /// For one of `count` bars.
    virtual Style SelectBarStyle(const XYSeriesBase&, int /*index*/, int /*count*/, const Style& style) { return style; }
    virtual Style SelectLegendMarkerStyle(const XYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectLineStyle(const XYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerStyle(const XYSeriesBase&, const Style& style) { return style; }

    /// It would answer otherwise now.
    Event<SeriesStyleSelector&, const base::EventArgs&>& Changed() { return changed; }

private:
    Event<SeriesStyleSelector&, const base::EventArgs&> changed;
};

}  // namespace veltramond::charts
