#pragma once

#include "veltramond/base/description.h"
#include "veltramond/microcharts/names.h"

#include <optional>

namespace veltramond::microcharts {

/// An item as a page would plot it. Either value may be missing.
class Reading : public Object {
    CLASS(Reading, Object)
public:
    Reading(Value x, std::optional<double> y) : x(std::move(x)), y(y) {}

    Value X() const { return x; }
    std::optional<double> Y() const { return y; }

    static void Register() {
        base::Describe<Reading>(u"microcharts_tests").Property(u"X", &Reading::X).Property(u"Y", &Reading::Y);
    }

private:
    Value x;
    std::optional<double> y;
};

}  // namespace veltramond::microcharts
