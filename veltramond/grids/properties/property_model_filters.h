#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/ui/data/string_filter.h"

namespace veltramond::grids {

enum class PropertyModelStringFilterSource { Category = 0, Description = 1, DisplayName = 2, Name = 3, ValueType = 4 };
enum class PropertyModelBooleanFilterSource {
    CanResetValue = 0,
    HasStandardValues = 1,
    IsLimitedToStandardValues = 2,
    IsMergeable = 3,
    IsModified = 4,
    IsReadOnly = 5,
};

/// Finds properties by a text, as for a search box above a property grid. Categories stay for what is in them.
class PropertyModelStringFilter : public ui::StringFilterBase {
    CLASS(PropertyModelStringFilter, ui::StringFilterBase)
public:
    PROPERTY(PropertyModelStringFilterSource, Source)
    ui::DataFilterResult Filter(const base::Value& item, const base::Value& context) const override;
};

/// Finds properties by what can be done with them: all that are modified, for instance.
class PropertyModelBooleanFilter : public ui::BooleanFilterBase {
    CLASS(PropertyModelBooleanFilter, ui::BooleanFilterBase)
public:
    PROPERTY(PropertyModelBooleanFilterSource, Source)
    ui::DataFilterResult Filter(const base::Value& item, const base::Value& context) const override;
};

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::PropertyModelStringFilterSource, u"PropertyModelStringFilterSource", {u"Category", 0},
            {u"Description", 1}, {u"DisplayName", 2}, {u"Name", 3}, {u"ValueType", 4})
ENUMERATION(veltramond::grids::PropertyModelBooleanFilterSource, u"PropertyModelBooleanFilterSource", {u"CanResetValue", 0},
            {u"HasStandardValues", 1}, {u"IsLimitedToStandardValues", 2}, {u"IsMergeable", 3}, {u"IsModified", 4},
            {u"IsReadOnly", 5})
