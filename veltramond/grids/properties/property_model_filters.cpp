/*
 * Decides which entries of a property list pass a text search or a yes-or-no test. Each filter
 * casts the item to PropertyModelBase, picks one fact about it according to Source, and gives that
 * fact to the matching helper, whose answer ResultFor turns into a filter result. An item that is
 * no property is left to its descendants. The context argument plays no part.
 */
#include "veltramond/grids/properties/property_model_filters.h"

#include "veltramond/grids/properties/property_model.h"

namespace veltramond::grids {

DEFINE_PROPERTY(PropertyModelStringFilter, Source, PropertyModelStringFilterSource::DisplayName)
DEFINE_PROPERTY(PropertyModelBooleanFilter, Source, PropertyModelBooleanFilterSource::IsReadOnly)

ui::DataFilterResult PropertyModelStringFilter::Filter(const base::Value& item, const base::Value&) const {
    using Source = PropertyModelStringFilterSource;
    // With Source as Name and a property named Width, the text compared is Width, whatever its
    // display name. The local alias hides the member Source, hence this->Source() below.
    auto property = base::As<PropertyModelBase>(item.Object());
    if (!property) return ui::DataFilterResult::IncludedByDescendants;
    auto text = [&]() -> std::u16string {
        switch (this->Source()) {
            case Source::Category:
                return property->Category();
            case Source::Description:
                return property->Description();
            case Source::Name:
                return property->Name();
            case Source::ValueType:
                return std::u16string(property->ValueType().Name());
            default:
                return property->DisplayName();
        }
    }();
    auto test = Value();
    return ResultFor(FilterByString(text, test));
}

ui::DataFilterResult PropertyModelBooleanFilter::Filter(const base::Value& item, const base::Value&) const {
    using Source = PropertyModelBooleanFilterSource;
    auto property = base::As<PropertyModelBase>(item.Object());
    if (!property) return ui::DataFilterResult::IncludedByDescendants;
    // IsReadOnly is the default branch, so a value outside the enumeration is also treated as
    // IsReadOnly.
    bool flag = [&] {
        switch (this->Source()) {
            case Source::CanResetValue:
                return property->CanResetValue();
            case Source::HasStandardValues:
                return property->HasStandardValues();
            case Source::IsLimitedToStandardValues:
                return property->IsLimitedToStandardValues();
            case Source::IsMergeable:
                return property->IsMergeable();
            case Source::IsModified:
                return property->IsModified();
            default:
                return property->IsReadOnly();
        }
    }();
    return ResultFor(FilterByBoolean(flag));
}

}  // namespace veltramond::grids
