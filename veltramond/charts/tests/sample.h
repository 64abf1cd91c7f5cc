/*
 * Gives the chart tests an item with a category and an amount, and a helper that turns pairs into
 * an observable list. Register has to run before paths such as "Category" can find the properties
 * by name.
 */
#pragma once

#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/charts/names.h"

#include <utility>
#include <vector>

namespace veltramond::charts {

/// An item as a page would plot it.
class Sample : public Object {
    CLASS(Sample, Object)
public:
    Sample(Value category, Value amount) : category(std::move(category)), amount(std::move(amount)) {}

    Value Category() const { return category; }
    Value Amount() const { return amount; }

    static void Register() {
        base::Describe<Sample>(u"charts_tests")
            .Property(u"Category", &Sample::Category)
            .Property(u"Amount", &Sample::Amount);
    }

private:
    Value category;
    Value amount;
};

using SampleList = base::ObservableCollection<Ref<Sample>>;

inline Ref<SampleList> Samples(const std::vector<std::pair<Value, Value>>& pairs) {
    auto list = Make<SampleList>();
    // Each pair gets its own Sample, so equal pairs remain separate items.
    for (const auto& [category, amount] : pairs) list->Add(Make<Sample>(category, amount));
    return list;
}

}  // namespace veltramond::charts
