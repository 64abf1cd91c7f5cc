#pragma once

#include "veltramond/base/culture.h"

#include <optional>
#include <string>

namespace veltramond::base {

struct IcuCulture {
    NumberFormat numbers;
    DateTimeFormat dates;
};

/// What ICU knows about a culture, in our own letters and with the plain blanks and signs that people type. None when it has
/// no data.
std::optional<IcuCulture> ReadIcuCulture(const std::string& tag);
/// The usual form of a tag or of a locale's name: "de_de" is "de-DE". None for a text that is neither.
std::optional<std::u16string> IcuTagOf(const std::string& name);

}  // namespace veltramond::base
