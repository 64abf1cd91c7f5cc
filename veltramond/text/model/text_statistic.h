#pragma once

#include "veltramond/base/value.h"

#include <string>

namespace veltramond::text {

/// One figure about a text, as a list for people shows it.
struct TextStatistic {
    std::u16string key;
    std::u16string description;
    base::Value value;

    /// The value as people read it: fractions have two decimals.
    std::u16string StringValue() const;
};

}  // namespace veltramond::text
