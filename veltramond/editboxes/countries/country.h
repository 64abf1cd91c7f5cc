#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

#include <optional>
#include <string>

namespace veltramond::editboxes {

class Country;
class Currency;
class CountryCurrencyMapping;
using CountryCollection = ui::DeferrableObservableCollection<Ref<Country>>;
using CurrencyCollection = ui::DeferrableObservableCollection<Ref<Currency>>;
using CountryCurrencyMappingCollection = ui::DeferrableObservableCollection<Ref<CountryCurrencyMapping>>;

/// A country by its ISO 3166 codes.
class Country : public Object {
    CLASS(Country, Object)
public:
    Country(std::u16string name, std::u16string alpha2Code, std::optional<std::u16string> alpha3Code = std::nullopt)
        : name(std::move(name)), alpha2Code(std::move(alpha2Code)), alpha3Code(std::move(alpha3Code)) {}

    const std::u16string& Name() const { return name; }
    void SetName(std::u16string value) { name = std::move(value); }
    const std::u16string& Alpha2Code() const { return alpha2Code; }
    const std::optional<std::u16string>& Alpha3Code() const { return alpha3Code; }
    /// The same as Alpha2Code.
    const std::u16string& Code() const { return alpha2Code; }

    /// All of them by name, shared by everybody. Who wants the usual ones back clears the list and asks again.
    static const Ref<CountryCollection>& Countries();

private:
    std::u16string name, alpha2Code;
    std::optional<std::u16string> alpha3Code;
};

/// A currency by its ISO 4217 code.
class Currency : public Object {
    CLASS(Currency, Object)
public:
    Currency(std::u16string code, std::u16string name, std::u16string symbol)
        : code(std::move(code)), name(std::move(name)), symbol(std::move(symbol)) {}

    const std::u16string& Code() const { return code; }
    const std::u16string& Name() const { return name; }
    void SetName(std::u16string value) { name = std::move(value); }
    /// May be empty.
    const std::u16string& Symbol() const { return symbol; }
    void SetSymbol(std::u16string value) { symbol = std::move(value); }
    /// "EUR Euro (€)"
    std::u16string Description() const;

    /// All of them by code, shared like the countries.
    static const Ref<CurrencyCollection>& Currencies();

private:
    std::u16string code, name, symbol;
};

/// Says that people in a country pay with a currency.
class CountryCurrencyMapping : public Object {
    CLASS(CountryCurrencyMapping, Object)
public:
    CountryCurrencyMapping(std::u16string countryCode, std::u16string currencyCode)
        : countryCode(std::move(countryCode)), currencyCode(std::move(currencyCode)) {}

    const std::u16string& CountryCode() const { return countryCode; }
    const std::u16string& CurrencyCode() const { return currencyCode; }

    /// All of them by country, shared like the countries.
    static const Ref<CountryCurrencyMappingCollection>& Mappings();

private:
    std::u16string countryCode, currencyCode;
};

/// Its selected value is the country's two letters.
class CountryComboBox : public platform::ComboBox {
    CLASS(CountryComboBox, platform::ComboBox)
protected:
    void OnConstructed() override;
};

/// Its selected value is the currency's code.
class CurrencyComboBox : public platform::ComboBox {
    CLASS(CurrencyComboBox, platform::ComboBox)
protected:
    void OnConstructed() override;
};

}  // namespace veltramond::editboxes
