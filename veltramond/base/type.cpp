/*
 * Answers whether one type can stand for another, and turns enumeration numbers into names and
 * back. FormatMember and ParseMember search the same member list from front to back, and
 * MakeMember boxes through a function that only enumerations carry.
 */
#include "veltramond/base/type.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/value.h"

#include <algorithm>

namespace veltramond::base {

bool Type::IsAssignableFrom(const Type& other) const {
    for (const Type* type = &other; type; type = type->baseType) {
        if (type == this) return true;
    }
    // Value can hold anything, so its type accepts types outside its own chain too.
    return *this == TypeOf<Value>();
}

std::u16string Type::FormatMember(int64_t number) const {
    auto exact = std::ranges::find(members, number, &EnumerationMember::value);
    if (exact != members.end()) return std::u16string(exact->name);
    if (!isFlags || number == 0) return ToText(number);

    std::u16string text;
    int64_t rest = number;
    for (const auto& member : members) {
        if (member.value == 0 || (rest & member.value) != member.value) continue;
        if (!text.empty()) text += u", ";
        text += member.name;
        // Bits once named are cleared, so overlapping members are not named again: with A = 1, B =
        // 2, AB = 3 and C = 4, the number 7 gives "A, B, C". A bit left over at the end gives
        // digits for the whole number.
        rest &= ~member.value;
    }
    return rest == 0 ? text : ToText(number);
}

std::optional<int64_t> Type::ParseMember(std::u16string_view text, bool ignoreCase) const {
    int64_t number = 0;
    for (bool more = true; more;) {
        size_t comma = isFlags ? text.find(u',') : text.npos;
        auto name = Trim(text.substr(0, comma));
        auto member = std::ranges::find_if(members, [&](const EnumerationMember& candidate) {
            return ignoreCase ? EqualsIgnoreCase(candidate.name, name) : candidate.name == name;
        });
        // One name without a match fails the whole text, however many matched before it.
        if (member == members.end()) return std::nullopt;
        number |= member->value;
        more = comma != text.npos;
        if (more) text.remove_prefix(comma + 1);
    }
    return number;
}

Value Type::MakeMember(int64_t number) const {
    if (!box) throw InvalidOperationException(std::u16string(name) + u" is no enumeration.");
    return box(number);
}

}  // namespace veltramond::base
