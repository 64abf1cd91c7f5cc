#pragma once

#include <string>

namespace veltramond::text {

/// All units that equal this one when case is ignored, that is, whose upper-case forms are the same.
std::u16string CaseVariants(char16_t unit);

}  // namespace veltramond::text
