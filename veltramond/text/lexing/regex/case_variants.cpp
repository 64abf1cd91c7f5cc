/*
 * Lists the units that share an upper-case form by looking that form up in a sorted table, which
 * the first call builds from all 65536 units.
 */
#include "veltramond/text/lexing/regex/case_variants.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <vector>

namespace veltramond::text {
namespace {

struct Variant {
    char16_t upper;
    char16_t unit;
};

/// The units that have another upper-case form, sorted by it. Never freed: background work reads them to the end.
const std::vector<Variant>& Variants() {
    static const auto& variants = *new std::vector<Variant>([] {
        std::vector<Variant> result;
        // An int can pass 0xFFFF and end the loop, where a char16_t would wrap to 0.
        for (int unit = 0; unit <= 0xFFFF; ++unit) {
            char16_t upper = base::ToUpper(static_cast<char16_t>(unit));
            if (upper != unit) result.push_back({upper, static_cast<char16_t>(unit)});
        }
        // A stable sort keeps units with the same upper-case form in ascending order.
        std::stable_sort(result.begin(), result.end(), [](Variant left, Variant right) { return left.upper < right.upper; });
        return result;
    }());
    return variants;
}

}  // namespace

std::u16string CaseVariants(char16_t unit) {
    char16_t upper = base::ToUpper(unit);
    // The table leaves out units that are their own upper-case form, so this one is put in front:
    // for u'a' the result begins with A, and the loop adds a.
    std::u16string result(1, upper);
    const std::vector<Variant>& variants = Variants();
    auto variant = std::partition_point(variants.begin(), variants.end(), [upper](Variant v) { return v.upper < upper; });
    for (; variant != variants.end() && variant->upper == upper; ++variant) result += variant->unit;
    return result;
}

}  // namespace veltramond::text
