#pragma once

#include "veltramond/base/type.h"

namespace veltramond::text {

/// How a pattern treats letter case. AutoCorrect ignores it, too, and tells when the text differed from the pattern, so that
/// it can be corrected.
enum class CaseSensitivity { Sensitive = 0, Insensitive = 1, AutoCorrect = 2 };

/// What came of trying a pattern. A loose match is one whose letter case is to be corrected.
enum class MatchType { NoMatch = 0, ExactMatch = 1, LooseMatch = 2 };

}  // namespace veltramond::text

ENUMERATION(veltramond::text::CaseSensitivity, u"CaseSensitivity", {u"Sensitive", 0}, {u"Insensitive", 1},
            {u"AutoCorrect", 2})
