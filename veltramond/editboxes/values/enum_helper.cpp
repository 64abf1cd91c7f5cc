/*
 * Turns members of enumerations into the texts that people see, and typed texts back into members.
 * A table for the whole program, keyed by type and number, holds display names and hidden marks;
 * SetDisplayName and Hide fill it, and the other methods look there before they fall back on the
 * names of the type. Flags travel as names joined by commas, which are split, looked up one by one
 * and joined again with a bitwise or. A display name or mark takes effect from the moment it is
 * registered, so registration belongs before the first use.
 */
#include "veltramond/editboxes/values/enum_helper.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <map>
#include <utility>

namespace veltramond::editboxes {

namespace {

constexpr char16_t Separator = u',';

struct MemberDescription {
    std::u16string displayName;
    bool isHidden = false;
};

using MemberDescriptions = std::map<std::pair<const Type*, int64_t>, MemberDescription>;
// Built at the first call, so code that registers members during static initialization finds the
// table ready.
MemberDescriptions& Descriptions() {
    static MemberDescriptions descriptions;
    return descriptions;
}

// Looks up with find rather than [], so that asking about a member adds no entry. The reference
// stays good while others are registered, because a map does not move its entries.
const MemberDescription& DescriptionOf(const Type& type, int64_t number) {
    static const MemberDescription plain;
    auto place = Descriptions().find({&type, number});
    return place == Descriptions().end() ? plain : place->second;
}

// A value without an integer counts as 0.
int64_t NumberOf(const Value& value) {
    return value.ToInteger().value_or(0);
}

bool IsSameName(std::u16string_view left, std::u16string_view right) {
    return base::EqualsText(left, right, base::StringComparison::CurrentCultureIgnoreCase);
}

// The names are views into the given text, which has to outlive them. Empty places are kept:
// "a,,b" gives "a", "" and "b", so that a caller can reject them.
std::vector<std::u16string_view> SplitNames(std::u16string_view text) {
    std::vector<std::u16string_view> names;
    // The start may equal the size, so "a," still yields an empty second name and an empty text
    // yields one empty name.
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find(Separator, start), text.size());
        names.push_back(base::Trim(text.substr(start, end - start)));
        start = end + 1;
    }
    return names;
}

}  // namespace

// --- Order

const Ref<EnumValueNameSortComparer>& EnumValueNameSortComparer::Instance() {
    static const auto instance = Make<EnumValueNameSortComparer>();
    return instance;
}

// Null has no type to ask for a name, so it ties with whatever it is compared to.
int EnumValueNameSortComparer::Compare(const Value& left, const Value& right) const {
    if (left.IsNull() || right.IsNull()) return 0;
    auto name = [](const Value& value) { return value.Type()->FormatMember(NumberOf(value)); };
    return base::CompareText(name(left), name(right), base::StringComparison::OrdinalIgnoreCase);
}

// --- Members

void EnumHelper::SetDisplayName(const Value& member, std::u16string name) {
    // Creates the entry if needed, so this and Hide may come in either order. Members of one type
    // with the same number share an entry.
    Descriptions()[{member.Type(), NumberOf(member)}].displayName = std::move(name);
}

void EnumHelper::Hide(const Value& member) {
    Descriptions()[{member.Type(), NumberOf(member)}].isHidden = true;
}

std::vector<Value> EnumHelper::GetBrowsableValues(const Type& type) {
    std::vector<uint64_t> numbers;
    for (const auto& member : type.Members()) {
        if (!DescriptionOf(type, member.value).isHidden) numbers.push_back(static_cast<uint64_t>(member.value));
    }
    // Duplicates must be neighbours for unique to find them, hence the sort first. Without sign,
    // -1 is the largest number: 2, -1, 0, 2 becomes 0, 2, -1.
    std::ranges::sort(numbers);
    numbers.erase(std::unique(numbers.begin(), numbers.end()), numbers.end());
    std::vector<Value> values;
    for (uint64_t number : numbers) values.push_back(type.MakeMember(static_cast<int64_t>(number)));
    return values;
}

Value EnumHelper::GetValue(const Type& type, std::u16string_view name) {
    for (const auto& member : type.Members()) {
        const auto& displayName = DescriptionOf(type, member.value).displayName;
        // Without the check for an empty display name, an empty text would match the first member
        // that has none.
        bool isShown = !displayName.empty() && IsSameName(displayName, name);
        if (isShown || IsSameName(member.name, name)) return type.MakeMember(member.value);
    }
    return nullptr;
}

// Looks for exactly this number. A combination of flags has a display name only if one was
// registered for the combined number.
std::u16string EnumHelper::GetDisplayAttributeName(const Type& type, const Value& value) {
    return value.IsNull() ? std::u16string() : DescriptionOf(type, NumberOf(value)).displayName;
}

std::u16string EnumHelper::GetDisplayAttributeName(const Type& type, std::u16string_view memberName) {
    for (const auto& member : type.Members()) {
        if (!IsSameName(member.name, memberName)) continue;
        const auto& displayName = DescriptionOf(type, member.value).displayName;
        // Without a display name the caller's own spelling comes back, not that of the type.
        return displayName.empty() ? std::u16string(memberName) : displayName;
    }
    return {};
}

bool EnumHelper::IsValidValue(const Type* type, const Value& value) {
    if (!type || !type->IsEnumeration() || value.IsNull()) return false;
    int64_t number = NumberOf(value);
    if (!type->IsFlags()) {
        return std::ranges::any_of(type->Members(), [&](const auto& member) { return member.value == number; });
    }
    // Strikes out the bits of each member; what is left belongs to none. With members 1 and 4, 5
    // leaves 0 and is valid, while 8 stays 8. Zero is therefore valid for flags even without a
    // member for it.
    for (const auto& member : type->Members()) number &= ~member.value;
    return number == 0;
}

Value EnumHelper::GetDefaultValue(const Type* type) {
    if (!type || type->Members().empty()) return nullptr;
    // Compared without sign, as in GetBrowsableValues: of -1 and 0, the lowest is 0.
    auto unsignedValue = [](const base::EnumerationMember& member) { return static_cast<uint64_t>(member.value); };
    return type->MakeMember(std::ranges::min_element(type->Members(), {}, unsignedValue)->value);
}

// --- Text

std::u16string EnumHelper::ConvertToString(const Value& value, bool useDisplayAttributes) {
    if (value.IsNull()) return {};
    const Type& type = *value.Type();
    auto text = type.FormatMember(NumberOf(value));
    if (!useDisplayAttributes) return text;
    // A display name for the whole number goes before the names of its parts.
    auto displayName = GetDisplayAttributeName(type, value);
    if (!displayName.empty()) return displayName;
    std::u16string joined;
    for (auto name : SplitNames(text)) {
        if (!joined.empty()) joined += u", ";
        auto shown = GetDisplayAttributeName(type, name);
        // A piece that matches no member, or one without a display name, stays as it was
        // formatted.
        joined += shown.empty() ? std::u16string(name) : shown;
    }
    return joined;
}

std::optional<Value> EnumHelper::TryConvertFromString(const Type* type, std::u16string_view text,
                                                      bool useDisplayAttributes) {
    text = base::Trim(text);
    if (!type) return std::nullopt;
    if (text.empty()) return Value();
    auto names = SplitNames(text);
    // Only flags can be combined. For other types the comma belongs to the name, so a display name
    // such as "Red, dark" can still be found.
    if (names.size() > 1 && !type->IsFlags()) names = {text};
    int64_t number = 0;
    for (auto name : names) {
        std::optional<int64_t> part;
        // Testing for an empty name first keeps name[0] within the text. Without display names,
        // such pieces leave the part unset and so reject the whole text, which keeps "3" from
        // passing as a member.
        bool isNumber = name.empty() || name[0] == u'-' || name[0] == u'+' || (name[0] >= u'0' && name[0] <= u'9');
        if (useDisplayAttributes) {
            part = GetValue(*type, name).ToInteger();
        } else if (!isNumber) {
            part = type->ParseMember(name, true);
        }
        if (!part) return std::nullopt;
        // 1 and 4 give 5; a name that is repeated changes nothing.
        number |= *part;
    }
    return type->MakeMember(number);
}

PartList EnumHelper::GenerateParts() {
    PartList parts;
    parts.push_back(std::make_unique<EnumPart>());
    return parts;
}

// --- Part

std::optional<int> EnumPart::TryParseText(const PartList&, std::u16string_view text, int startOffset,
                                          const base::Culture&) const {
    // Takes everything from the offset to the end; with nothing left there is no match.
    int end = static_cast<int>(text.size());
    return end > startOffset ? std::optional(end) : std::nullopt;
}

bool EnumPart::ApplyIncrementalChange(IncrementalChangeRequest<Value>& request) const {
    if (request.value.IsNull() || request.kind == IncrementalChangeRequestKind::None) return false;
    bool isUp = IsIncrease(request.kind);
    // The limits of the request serve as the next member in each direction. Only when the value
    // already equals the one ahead does wrapping jump to the other.
    const Value& near = isUp ? request.maximum : request.minimum;
    const Value& far = isUp ? request.minimum : request.maximum;
    bool wraps = request.value == near && request.spinWrapping != SpinWrapping::NoWrap && !far.IsNull();
    Value next = wraps ? far : near;
    // No neighbour in this direction: the request is left as it was.
    if (next.IsNull()) return false;
    request.value = next;
    return true;
}

// --- Converter

Value EnumValueToStringConverter::Convert(const Value& value, const Type&, const Value&, std::u16string_view) {
    return value.IsNull() ? Value() : Value(EnumHelper::ConvertToString(value, false));
}

Value EnumValueToStringConverter::ConvertBack(const Value&, const Type&, const Value&, std::u16string_view) {
    // The conversion goes one way, so a binding that writes back through it ends in this
    // exception.
    throw base::NotSupportedException(u"Texts are not turned back into members.");
}

}  // namespace veltramond::editboxes
