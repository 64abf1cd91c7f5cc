#include "veltramond/ui/data/data_filter.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/ui/data/string_filter.h"

namespace veltramond::ui {

using platform::PropertyChange;

// --- DataFilterBase

DEFINE_PROPERTY(DataFilterBase, IsEnabled, true)
DEFINE_PROPERTY(DataFilterBase, IncludedFilterResult, DataFilterResult::Included)

void DataFilterBase::RaiseFilterChangedEvent() {
    if (IsEnabled()) filterChanged.Raise(*this, nullptr);
}

void DataFilterBase::OnPropertyChanged(const PropertyChange& change) {
    DependencyObject::OnPropertyChanged(change);
    if (change.property == IsEnabledProperty()) {
        filterChanged.Raise(*this, nullptr);
    } else {
        RaiseFilterChangedEvent();
    }
}

// --- DataFilterGroup

DEFINE_PROPERTY(DataFilterGroup, Operation, DataFilterGroupOperation::And)

void DataFilterGroup::OnChildrenChanged() {
    childrenChanged.clear();
    for (const auto& child : children) {
        childrenChanged.push_back(child->FilterChanged().Subscribe([this](auto&, auto) { RaiseFilterChangedEvent(); }));
    }
    RaiseFilterChangedEvent();
}

DataFilterResult DataFilterGroup::Filter(const Value& item, const Value& context) const {
    // One answer settles it; else a child that leaves it to the descendants does so for the group.
    bool needsAll = Operation() == DataFilterGroupOperation::And;
    bool hasEnabled = false;
    bool dependsOnDescendants = false;
    for (const auto& child : children) {
        if (!child->IsEnabled()) continue;
        hasEnabled = true;
        auto result = child->Filter(item, context);
        if (result == DataFilterResult::IncludedByDescendants) {
            dependsOnDescendants = true;
        } else if (needsAll == (result == DataFilterResult::Excluded)) {
            return needsAll ? DataFilterResult::Excluded : IncludedFilterResult();
        }
    }
    if (!hasEnabled || dependsOnDescendants) return DataFilterResult::IncludedByDescendants;
    return needsAll ? IncludedFilterResult() : DataFilterResult::Excluded;
}

// --- PredicateFilter

DEFINE_PROPERTY(PredicateFilter, Predicate, nullptr)

void PredicateFilter::OnConstructed() {
    DataFilterBase::OnConstructed();
    if (given) SetPredicate(Make<ui::Predicate>(std::move(given)));
}

DataFilterResult PredicateFilter::Filter(const Value& item, const Value&) const {
    auto predicate = Predicate();
    return predicate ? ResultFor((*predicate)(item)) : DataFilterResult::Included;
}

// --- BooleanFilterBase

DEFINE_PROPERTY(BooleanFilterBase, Operation, BooleanFilterOperation::Equals)
DEFINE_PROPERTY(BooleanFilterBase, Value, true)

bool BooleanFilterBase::FilterByBoolean(bool source) const {
    switch (Operation()) {
        case BooleanFilterOperation::Equals:
            return source == Value();
        case BooleanFilterOperation::NotEquals:
        case BooleanFilterOperation::Xor:
            return source != Value();
        case BooleanFilterOperation::And:
            return source && Value();
        case BooleanFilterOperation::Or:
            return source || Value();
    }
    return false;
}

void DescribeDataFilters() {
    base::DescribeAll<DataFilterBase, DataFilterGroup, PredicateFilter, BooleanFilterBase, StringFilterBase>(u"ui");
    platform::DescribeCollection(u"Children", &DataFilterGroup::Children);
    platform::Markup::SetContentProperty<DataFilterGroup>(u"Children");
}

}  // namespace veltramond::ui
