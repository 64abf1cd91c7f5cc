#pragma once

#include "veltramond/text/lexing/regex/char_class.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace veltramond::text {

/// The character classes that the patterns of a lexer are made of, each once.
class CharClassTable {
public:
    /// The index of the class.
    int Add(const CharClass& characters);
    int AddCharacter(char16_t unit, bool ignoreCase);
    const std::vector<CharClass>& Classes() const { return classes; }

private:
    std::vector<CharClass> classes;
    std::map<std::pair<char16_t, bool>, int> characters;
};

/// Sorts all UTF-16 units into kinds: units of one kind belong to the same classes of a table. Whatever is decided once for
/// a kind is decided for all its units.
class CharPartition {
public:
    explicit CharPartition(const CharClassTable& table);

    int KindCount() const { return static_cast<int>(members.size()); }
    int KindOf(char16_t unit) const { return kinds[unit]; }
    bool Contains(int classIndex, int kind) const { return members[kind][classIndex]; }

private:
    using Membership = std::vector<bool>;

    std::unique_ptr<uint16_t[]> kinds;
    std::vector<Membership> members;
};

}  // namespace veltramond::text
