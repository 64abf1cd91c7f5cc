#pragma once

#include "veltramond/base/object.h"
#include "veltramond/microcharts/names.h"

namespace veltramond::microcharts {

class MicroXYSeriesBase;

/// Chooses what the elements of a series look like: a chart asks it with the style that the series itself has, perhaps null.
/// This one leaves everything as it is.
class MicroSeriesStyleSelector : public Object {
    CLASS(MicroSeriesStyleSelector, Object)
public:
    using Style = Ref<const platform::Style>;

    virtual Style SelectAreaHighStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectAreaLowStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectAreaNegativeStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectAreaStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectLegendMarkerStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectLineNegativeStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectLineStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerFirstStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerHighStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerLastStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerLowStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerNegativeStyle(const MicroXYSeriesBase&, const Style& style) { return style; }
    virtual Style SelectMarkerStyle(const MicroXYSeriesBase&, const Style& style) { return style; }

    /// It would choose something else now.
    Event<MicroSeriesStyleSelector&, const base::EventArgs&>& Changed() { return changed; }

private:
    Event<MicroSeriesStyleSelector&, const base::EventArgs&> changed;
};

}  // namespace veltramond::microcharts
