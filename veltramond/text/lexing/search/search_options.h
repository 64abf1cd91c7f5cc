#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <cstdint>
#include <string>

namespace veltramond::text {

class ISearchPatternProvider;

/// What is to be found, and how. The range to search is given to each search.
class ISearchOptions {
    INTERFACE(ISearchOptions)
public:
    virtual ~ISearchOptions() = default;

    virtual const std::u16string& FindText() const = 0;
    virtual const std::u16string& ReplaceText() const = 0;
    virtual bool MatchCase() const = 0;
    /// A match begins and ends where words do.
    virtual bool MatchWholeWord() const = 0;
    /// Finding the next match goes towards the start of the text.
    virtual bool SearchUp() const = 0;
    /// The most matches that finding all gives for one range; below 1 for no limit.
    virtual int32_t MaximumResultCount() const = 0;
    /// How the two texts are read; null for plain text.
    virtual base::Ref<ISearchPatternProvider> PatternProvider() const = 0;

    /// Results keep a copy of the options that they were found with.
    virtual base::Ref<const ISearchOptions> Clone() const = 0;
};

}  // namespace veltramond::text
