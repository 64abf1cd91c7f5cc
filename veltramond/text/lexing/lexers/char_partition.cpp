/*
 * Collects the character classes used by patterns and divides the 65,536 UTF-16 units into kinds
 * by the classes they belong to. A CharClassTable is filled first; the partition is computed from
 * it once, in the constructor, and classes added later don't reach it. Class indexes from the
 * table are the ones that the partition's Contains expects.
 */
#include "veltramond/text/lexing/lexers/char_partition.h"

#include "veltramond/text/lexing/regex/case_variants.h"

#include <algorithm>
#include <unordered_map>

namespace veltramond::text {
namespace {

constexpr int UnitCount = 0x10000;
constexpr int CategoryCount = 30;

}  // namespace

int CharClassTable::Add(const CharClass& added) {
    // Equal classes share an index. Classes are only ever appended, so an index once given out
    // stays valid.
    auto place = std::find(classes.begin(), classes.end(), added);
    if (place != classes.end()) return static_cast<int>(place - classes.begin());
    classes.push_back(added);
    return static_cast<int>(classes.size()) - 1;
}

int CharClassTable::AddCharacter(char16_t unit, bool ignoreCase) {
    auto [place, isNew] = characters.try_emplace({unit, ignoreCase}, 0);
    // The zero put in above is only a placeholder, replaced here before anyone reads it.
    if (isNew) place->second = Add(ignoreCase ? CharClass(CaseVariants(unit)) : CharClass(unit));
    return place->second;
}

CharPartition::CharPartition(const CharClassTable& table) : kinds(std::make_unique<uint16_t[]>(UnitCount)) {
    const auto& classes = table.Classes();
    if (classes.empty()) {
        // Lexers written in code have no patterns. All units are of one kind.
        members.emplace_back();
        // The array starts out as zeros, so each unit already has kind 0, the single entry just
        // added.
        return;
    }
    std::unordered_map<Membership, uint16_t> known;
    auto kindOf = [&](char16_t unit) {
        Membership membership(classes.size());
        for (size_t index = 0; index < classes.size(); ++index) membership[index] = classes[index].Contains(unit);
        // The list of yes and no for all classes identifies a kind. With the classes [a-z] and
        // [a], "a" gives yes-yes, "b" yes-no and "0" no-no: three kinds, numbered in order of
        // appearance.
        auto [place, isNew] = known.try_emplace(std::move(membership), static_cast<uint16_t>(members.size()));
        if (isNew) members.push_back(place->first);
        return place->second;
    };

    constexpr int asciiEnd = 0x80;
    for (int unit = 0; unit < asciiEnd; ++unit) kinds[unit] = kindOf(static_cast<char16_t>(unit));

    // Beyond ASCII, between two ends of intervals, only the category of a unit decides.
    std::vector<int> cuts = {asciiEnd, UnitCount};
    for (const CharClass& characters : classes) {
        for (const CharInterval& interval : characters.Intervals()) {
            cuts.push_back(std::max<int>(interval.start, asciiEnd));
            // The end belongs to the interval, so the cut comes one after it: 0x400 to 0x4FF cuts
            // at 0x400 and 0x500. Ends within ASCII are moved to 0x80, where the duplicates
            // disappear.
            cuts.push_back(std::max<int>(interval.end + 1, asciiEnd));
        }
    }
    std::sort(cuts.begin(), cuts.end());
    cuts.erase(std::unique(cuts.begin(), cuts.end()), cuts.end());
    for (size_t cut = 0; cut + 1 < cuts.size(); ++cut) {
        int32_t byCategory[CategoryCount];
        // Starts anew for each section, because the same category can be of another kind beyond a
        // cut. Classes are thus tested at most once per category and section, not for each unit.
        std::fill(std::begin(byCategory), std::end(byCategory), -1);
        for (int unit = cuts[cut]; unit < cuts[cut + 1]; ++unit) {
            int32_t& kind = byCategory[static_cast<int>(base::CategoryOf(static_cast<char16_t>(unit)))];
            if (kind < 0) kind = kindOf(static_cast<char16_t>(unit));
            kinds[unit] = static_cast<uint16_t>(kind);
        }
    }
}

}  // namespace veltramond::text
