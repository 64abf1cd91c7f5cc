#pragma once

#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

#include <functional>
#include <vector>

namespace veltramond::ui {

/// What a filter says about one item of a list or tree.
enum class DataFilterResult {
    Included = 0,
    IncludedWithDescendants = 1,
    IncludedByDescendants = 2,  // shown only if something below it is
    Excluded = 3,
};

/// Decides which items a control shows. The control filters again when the filter tells of a change.
class IDataFilter {
    INTERFACE(IDataFilter)
public:
    virtual ~IDataFilter() = default;
    virtual bool IsEnabled() const = 0;
    virtual void SetIsEnabled(bool value) = 0;
    /// The context is what the control adds, such as a text that somebody types.
    virtual DataFilterResult Filter(const Value& item, const Value& context) const = 0;
    virtual Event<Object&, std::nullptr_t>& FilterChanged() = 0;
};

/// The usual way to be one: any change of a property of an enabled filter counts.
class DataFilterBase : public platform::DependencyObject, public IDataFilter {
    CLASS(DataFilterBase, platform::DependencyObject)
public:
    PROPERTY(bool, IsEnabled, override)
    /// The answer for items that pass.
    PROPERTY(DataFilterResult, IncludedFilterResult)

    Event<Object&, std::nullptr_t>& FilterChanged() override { return filterChanged; }

protected:
    /// The answer for all others.
    virtual DataFilterResult FallbackFilterResult() const { return DataFilterResult::IncludedByDescendants; }
    DataFilterResult ResultFor(bool passes) const { return passes ? IncludedFilterResult() : FallbackFilterResult(); }
    /// Does nothing while the filter is disabled.
    void RaiseFilterChangedEvent();
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    Event<Object&, std::nullptr_t> filterChanged;
};

enum class DataFilterGroupOperation { And = 0, Or = 1 };

/// Several filters as one. Disabled ones don't count.
class DataFilterGroup : public DataFilterBase {
    CLASS(DataFilterGroup, DataFilterBase)
public:
    PROPERTY(DataFilterGroupOperation, Operation)
    platform::OwnedCollection<IDataFilter>& Children() { return children; }

    DataFilterResult Filter(const Value& item, const Value& context) const override;

private:
    void OnChildrenChanged();

    platform::OwnedCollection<IDataFilter> children{[this] { OnChildrenChanged(); }};
    std::vector<Subscription> childrenChanged;
};

/// A function that chooses items, as a value: a resource or the source of a binding.
class Predicate : public Object {
    CLASS(Predicate, Object)
public:
    using Function = std::function<bool(const Value& item)>;
    explicit Predicate(Function function) : function(std::move(function)) {}

    bool operator()(const Value& item) const { return function(item); }

private:
    Function function;
};

/// Asks a function. Without one, every item passes.
class PredicateFilter : public DataFilterBase {
    CLASS(PredicateFilter, DataFilterBase)
public:
    PredicateFilter() = default;
    explicit PredicateFilter(ui::Predicate::Function predicate) : given(std::move(predicate)) {}

    PROPERTY(Ref<const ui::Predicate>, Predicate)

    DataFilterResult Filter(const Value& item, const Value& context) const override;

protected:
    void OnConstructed() override;

private:
    ui::Predicate::Function given;
};

enum class BooleanFilterOperation { Equals = 0, NotEquals = 1, And = 2, Or = 3, Xor = 4 };

/// For filters that look at a truth value of their items.
class BooleanFilterBase : public DataFilterBase {
    CLASS(BooleanFilterBase, DataFilterBase)
public:
    PROPERTY(BooleanFilterOperation, Operation)
    PROPERTY(bool, Value)
    using DependencyObject::SetValue;

protected:
    virtual bool FilterByBoolean(bool source) const;
};

/// Lets markup make the filters.
void DescribeDataFilters();

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::DataFilterResult, u"DataFilterResult", {u"Included", 0}, {u"IncludedWithDescendants", 1},
            {u"IncludedByDescendants", 2}, {u"Excluded", 3})
ENUMERATION(veltramond::ui::DataFilterGroupOperation, u"DataFilterGroupOperation", {u"And", 0}, {u"Or", 1})
ENUMERATION(veltramond::ui::BooleanFilterOperation, u"BooleanFilterOperation", {u"Equals", 0}, {u"NotEquals", 1},
            {u"And", 2}, {u"Or", 3}, {u"Xor", 4})
