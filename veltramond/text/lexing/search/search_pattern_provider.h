#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

/// A way to read what somebody typed into a search box: it turns the text into a pattern of the regular-expression engine.
class ISearchPatternProvider {
    INTERFACE(ISearchPatternProvider)
public:
    virtual ~ISearchPatternProvider() = default;

    virtual const std::u16string& Key() const = 0;
    /// What people choose it by.
    virtual const std::u16string& Description() const = 0;
    virtual std::u16string GetFindPattern(std::u16string_view findText) const = 0;
    virtual std::u16string GetReplacePattern(std::u16string_view replaceText) const = 0;
    /// Whether letter case counts whatever the search options say.
    virtual bool RequiresCaseSensitivity() const = 0;
};

/// The providers of the system. There is one object of each, and they are compared by it.
class SearchPatternProviders {
public:
    using Provider = base::Ref<ISearchPatternProvider>;

    /// The text as it is.
    static const Provider& Normal();
    static const Provider& RegularExpression();
    /// As in file names: * is any run of characters, ? one character, # a digit, [abc] one of these and [!abc] none of them.
    static const Provider& Wildcard();
    /// The first letters of the parts of a compound word: "tsr" finds "TextSnapshotRange".
    static const Provider& Acronym();
    /// Some letters of a word, in order: "txsnp" finds "TextSnapshot".
    static const Provider& Shorthand();
};

/// Chooses what a search box offers.
class ISearchPatternProviderFactory {
    INTERFACE(ISearchPatternProviderFactory)
public:
    virtual ~ISearchPatternProviderFactory() = default;
    virtual std::vector<base::Ref<ISearchPatternProvider>> CreateProviders() const = 0;
};

/// Offers all providers of the system.
class DefaultSearchPatternProviderFactory final : public base::Object, public ISearchPatternProviderFactory {
    CLASS(DefaultSearchPatternProviderFactory, base::Object)
public:
    std::vector<base::Ref<ISearchPatternProvider>> CreateProviders() const override;
};

}  // namespace veltramond::text
