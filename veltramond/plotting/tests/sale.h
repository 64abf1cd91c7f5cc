/*
 * Provides items for the tests, with text, an optional number, a decimal, a date and a further
 * item as properties, so that paths can lead through several types. Register describes them by
 * name and has to run before a path such as Former.Amount is read.
 */
#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/plotting/names.h"

#include <optional>

namespace veltramond::plotting {

/// An item as a page would plot it.
class Sale : public Object {
    CLASS(Sale, Object)
public:
    Sale(std::u16string region, std::optional<double> amount, base::DateTime day = {}, Ref<Sale> former = nullptr)
        : region(std::move(region)), amount(amount), day(day), former(std::move(former)) {}

    std::u16string Region() const { return region; }
    std::optional<double> Amount() const { return amount; }
    // 199 becomes a Decimal before the division, which therefore keeps its fraction: 1.99.
    base::Decimal Price() const { return base::Decimal(199) / 100; }
    base::DateTime Day() const { return day; }
    Ref<Sale> Former() const { return former; }

    static void Register() {
        base::Describe<Sale>(u"plotting_tests")
            .Property(u"Region", &Sale::Region)
            .Property(u"Amount", &Sale::Amount)
            .Property(u"Price", &Sale::Price)
            .Property(u"Day", &Sale::Day)
            .Property(u"Former", &Sale::Former);
    }

private:
    std::u16string region;
    std::optional<double> amount;
    base::DateTime day;
    Ref<Sale> former;
};

// Describes no properties of its own, so a path has to find those of Sale through the base class.
class OnlineSale : public Sale {
    CLASS(OnlineSale, Sale)
public:
    using Sale::Sale;
};

using SaleList = base::ObservableCollection<Ref<Sale>>;

}  // namespace veltramond::plotting
