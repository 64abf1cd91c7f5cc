/*
 * Checks the lists of countries, currencies and their mappings, and the combo boxes that select
 * from them by code. The counts and the entries at the ends pin the data and its order.
 */
#include "veltramond/editboxes/countries/country.h"

#include "veltramond/editboxes/tests/edit_box_test.h"

namespace veltramond::editboxes {
namespace {

class CountryTest : public EditBoxTest {
protected:
    // Names and sorting are compared in English, whatever the machine is set to.
    base::CultureScope english{u"en-US"};
};

TEST_F(CountryTest, ListsAreSortedAndCanBeHadAnew) {
    auto countries = Country::Countries();
    ASSERT_EQ(countries->Count(), 249);
    EXPECT_EQ((*countries)[0]->Code(), u"AF");
    // The order is that of the language: by character code, Å would come after Z.
    EXPECT_EQ((*countries)[1]->Name(), u"Åland Islands");
    EXPECT_EQ((*countries)[248]->Alpha3Code(), u"ZWE");

    auto currencies = Currency::Currencies();
    ASSERT_EQ(currencies->Count(), 171);
    EXPECT_EQ((*currencies)[0]->Description(), u"AED Dirham");
    EXPECT_EQ((*currencies)[1]->Description(), u"AFN Afghani (؋)");
    // Each call hands out a list of its own, so clearing one leaves the next complete.
    currencies->Clear();
    EXPECT_EQ(Currency::Currencies()->Count(), 171);
    EXPECT_NE(Currency::Currencies(), currencies);

    auto mappings = CountryCurrencyMapping::Mappings();
    ASSERT_EQ(mappings->Count(), 263);
    std::u16string swiss;
    // A country may have several currencies, and Switzerland has three entries.
    for (const auto& mapping : *mappings) {
        if (mapping->CountryCode() == u"CH") swiss += mapping->CurrencyCode();
    }
    EXPECT_EQ(swiss, u"CHECHFCHW");
}

TEST_F(CountryTest, BoxesSelectByCode) {
    auto currency = Add<CurrencyComboBox>();
    currency->SetSelectedValue(u"EUR");
    EXPECT_EQ(currency->SelectedItem().As<Ref<Currency>>()->Description(), u"EUR Euro (€)");
    auto country = Add<CountryComboBox>();
    country->SetSelectedIndex(0);
    EXPECT_EQ(country->SelectedValue(), Value(u"AF"));
}

}  // namespace
}  // namespace veltramond::editboxes
