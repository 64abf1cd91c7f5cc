#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/ui/data/value_converters.h"

namespace veltramond::grids {

/// For templates of values that may be anything: what a brush or an enumeration cannot be bound to becomes null there.
class PropertyValueConverter : public ui::ValueConverter {
    CLASS(PropertyValueConverter, ui::ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context&) const override { return value; }
};

}  // namespace veltramond::grids
