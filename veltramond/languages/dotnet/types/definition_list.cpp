/*
 * Defines the one order by which lists of names are sorted and searched, with case only as the
 * last criterion.
 */
#include "veltramond/languages/dotnet/types/definition_list.h"

#include "veltramond/base/unicode.h"

namespace veltramond::languages::dotnet {
namespace {

char16_t Fold(char16_t unit) {
    if (unit < 128) return unit >= u'a' && unit <= u'z' ? char16_t(unit - 32) : unit;
    return base::ToUpper(unit);
}

}  // namespace

int CompareWithoutCase(std::u16string_view left, std::u16string_view right) {
    size_t shared = std::min(left.size(), right.size());
    for (size_t i = 0; i < shared; ++i) {
        if (left[i] == right[i]) continue;
        int difference = Fold(left[i]) - Fold(right[i]);
        // Units that differ only in case give zero, and the loop goes on.
        if (difference != 0) return difference;
    }
    return left.size() < right.size() ? -1 : left.size() > right.size();
}

bool ComesBefore(std::u16string_view left, std::u16string_view right) {
    int difference = CompareWithoutCase(left, right);
    // The exact comparison only breaks ties, so spellings like "ab" and "AB" stay neighbours.
    return difference != 0 ? difference < 0 : left < right;
}

}  // namespace veltramond::languages::dotnet
