/*
 * Splits time spans into days, hours, minutes, seconds and a rest in ticks of 100 nanoseconds, and
 * works on those numbers to write, read and step spans. A format letter is first resolved to a
 * pattern, which GenerateParts turns into a list of parts; writing and reading both go by that
 * list. Reading finds the numbers in a text, settles which unit each one means, and lays them over
 * the known span so that hidden units survive. Callers resolve a format before they pass it on.
 * The current culture supplies the negative sign.
 */
#include "veltramond/editboxes/values/time_span_helper.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/values/date_time_helper.h"
#include "veltramond/editboxes/values/format_scanner.h"

#include <algorithm>
#include <climits>

namespace veltramond::editboxes {

using base::TimeSpan;
using enum TimeSpanField;

// Lengths in ticks, in the order of TimeSpanField, so that a field serves as an index. The last
// entry is one tick and not a millisecond, because the fifth number holds all that is below a
// second.
static constexpr std::array<int64_t, 5> Units{864'000'000'000, 36'000'000'000, 600'000'000, 10'000'000, 1};
static constexpr int64_t TicksPerMillisecond = 10'000;
// A second has 10,000,000 ticks, so seven digits write the rest exactly.
static constexpr size_t FractionDigits = 7;

// One span carries a step for each field, and Get picks it out. 1001 milliseconds are 1 second and
// 1 millisecond, so the step is 1 everywhere.
const TimeSpan TimeSpanHelper::DefaultSmallChange =
    std::chrono::days(1) + std::chrono::hours(1) + std::chrono::minutes(1) + std::chrono::milliseconds(1001);
// 5050 milliseconds split into steps of 5 seconds and 50 milliseconds.
const TimeSpan TimeSpanHelper::DefaultLargeChange =
    std::chrono::days(7) + std::chrono::hours(3) + std::chrono::minutes(5) + std::chrono::milliseconds(5050);

// --- Fields

TimeSpanFields::TimeSpanFields(TimeSpan value) : isNegative(value < TimeSpan(0)) {
    // The shortest span has no counterpart among the signed numbers.
    uint64_t rest = isNegative ? 0 - static_cast<uint64_t>(value.count()) : static_cast<uint64_t>(value.count());
    // From the largest unit down, each takes what it can and leaves the remainder to the next.
    // Minus 90 minutes become 0, 1, 30, 0, 0 with isNegative set; the numbers themselves have no
    // sign.
    for (size_t i = 0; i < Units.size(); ++i) {
        numbers[i] = static_cast<int64_t>(rest / static_cast<uint64_t>(Units[i]));
        rest %= static_cast<uint64_t>(Units[i]);
    }
}

// Days end at the whole days of the longest span. That many days with some hours can still be too
// long, which ToTimeSpan finds out.
int64_t TimeSpanFields::HighestOf(TimeSpanField field) {
    static constexpr std::array<int64_t, 5> Highest{TimeSpan::max().count() / Units[0], 23, 59, 59, 999};
    return Highest[static_cast<size_t>(field)];
}

// The last number counts ticks, so 1,234,567 there reads as 123 milliseconds.
int64_t TimeSpanFields::Get(TimeSpanField field) const {
    return field == Milliseconds ? numbers.back() / TicksPerMillisecond : numbers[static_cast<size_t>(field)];
}

// Setting 5 milliseconds over 1,234,567 ticks gives 54,567. The number is not checked here;
// callers keep it between 0 and HighestOf.
void TimeSpanFields::Set(TimeSpanField field, int64_t number) {
    if (field == Milliseconds) number = number * TicksPerMillisecond + numbers.back() % TicksPerMillisecond;
    numbers[static_cast<size_t>(field)] = number;
}

std::optional<TimeSpan> TimeSpanFields::ToTimeSpan() const {
    // Has to come before the sum, as more days than this would overflow the signed product.
    if (numbers[0] > HighestOf(Days)) return std::nullopt;
    uint64_t sum = 0;
    for (size_t i = 0; i < Units.size(); ++i) sum += static_cast<uint64_t>(numbers[i] * Units[i]);
    // The negative side reaches one tick further. The sum is therefore built and negated without a
    // sign, where wrapping around is well defined.
    uint64_t longest = static_cast<uint64_t>(TimeSpan::max().count()) + (isNegative ? 1 : 0);
    if (sum > longest) return std::nullopt;
    return TimeSpan(static_cast<int64_t>(isNegative ? 0 - sum : sum));
}

// --- Formats

std::u16string TimeSpanHelper::GetResolvedFormat(std::u16string_view format) {
    auto trimmed = base::Trim(format);
    if (trimmed.empty()) trimmed = DefaultFormat;
    // Longer text passes as a pattern without a check. A lone unit needs a second character, as in
    // "%h", since "h" by itself is an alias.
    if (trimmed.size() > 1) return std::u16string(trimmed);
    switch (trimmed[0]) {
        case u'c':
        case u't':
        case u'T':
            return u"+[d.]hh:mm:ss[.fffffff]";
        case u'g':
            return u"+[d:]h:mm:ss[.FFFFFFF]";
        case u'G':
            return u"+d:hh:mm:ss[.fffffff]";
        case u'h':
            return u"+h:m:s[.FFFFFFF]";
        case u'H':
            return u"+hh:mm:ss[.fffffff]";
        case u'm':
            return u"+m:s[.FFFFFFF]";
        case u'M':
            return u"+mm:ss[.fffffff]";
        case u's':
            return u"+s[.FFFFFFF]";
        case u'S':
            return u"+ss[.fffffff]";
        default:
            throw base::FormatException(u"Invalid format alias character specified");
    }
}

/// How long the bracket at the start is, if it holds days or a fraction: "[d.]", "[.FFF]".
static size_t FindOptionalPart(std::u16string_view format, bool isFraction) {
    size_t end = format.find(u']');
    if (!format.starts_with(u'[') || end == format.npos || end < 3) return 0;
    auto token = isFraction ? format.substr(2, end - 2) : format.substr(1, end - 2);
    bool isToken = token.find_first_not_of(isFraction ? u"fF%" : u"d%") == token.npos;
    return isToken ? end + 1 : 0;
}

bool TimeSpanHelper::IsFormat(const Value& format) {
    try {
        GetResolvedFormat(format.As<std::u16string>());
        return true;
    } catch (const base::FormatException&) {
        return false;
    }
}

// Brackets are tried before single letters, because the letters inside them would otherwise become
// parts that are not optional. Parts keep the order of the pattern, and ConvertToString relies on
// it when it looks at neighbours.
PartList TimeSpanHelper::GenerateParts(std::u16string_view resolvedFormat) {
    PartList parts;
    auto add = [&](TimeSpanField field, std::u16string_view token, bool isOptional) {
        parts.push_back(std::make_unique<TimeSpanPart>(field, token, isOptional));
    };
    auto addDelimiter = [&](char16_t delimiter) {
        parts.push_back(std::make_unique<DelimiterLiteralPart>(std::u16string(1, delimiter)));
    };
    FormatScanner scanner(resolvedFormat);
    while (scanner.Next()) {
        auto rest = scanner.Rest();
        if (size_t length = FindOptionalPart(rest, false)) {
            // For "[d.]" the length is 4, the token is "d" and the separator stands at index 2.
            add(Days, rest.substr(1, length - 3), true);
            addDelimiter(rest[length - 2]);
            scanner.Skip(length);
        } else if (size_t fractionLength = FindOptionalPart(rest, true)) {
            addDelimiter(rest[1]);
            add(Milliseconds, rest.substr(2, fractionLength - 3), true);
            scanner.Skip(fractionLength);
        } else if (scanner.IsToken(u"+-")) {
            scanner.TakeToken(1);
            parts.push_back(std::make_unique<TimeSpanSignPart>());
        } else if (scanner.IsToken(u"dhmsfF")) {
            size_t field = std::u16string_view(u"dhmsf").find(scanner.Letter());
            // The place in "dhmsf" equals the value of the field. "F" is not found, and that
            // result is above 4, so it means the fraction too.
            add(field > 4 ? Milliseconds : static_cast<TimeSpanField>(field), scanner.TakeToken(INT_MAX), false);
        } else {
            AppendLiteral(parts, scanner.Literal());
        }
    }
    return parts;
}

/// Nobody writes a sign before zero, even if there is something that the format hides.
static bool IsShownAsZero(const TimeSpanFields& fields, const PartList& parts) {
    return std::ranges::none_of(parts, [&](const auto& part) {
        const auto* unit = dynamic_cast<const TimeSpanPart*>(part.get());
        return unit && unit->Format(fields).find_first_not_of(u'0') != std::u16string::npos;
    });
}

// Under "+[d.]hh:mm:ss[.fffffff]", 90 minutes have no days and an empty fraction. Both disappear
// with their points, and "01:30:00" is left.
std::u16string TimeSpanHelper::ConvertToString(TimeSpan value, std::u16string_view resolvedFormat) {
    TimeSpanFields fields(value);
    auto parts = GenerateParts(resolvedFormat);
    bool isZero = IsShownAsZero(fields, parts);
    std::u16string text;
    for (size_t i = 0; i < parts.size(); ++i) {
        auto isLeftOut = [&](size_t index) {
            const auto* part = index < parts.size() ? dynamic_cast<const TimeSpanPart*>(parts[index].get()) : nullptr;
            // Days are judged by their number, because without any their text is "0" and not
            // empty.
            bool isEmpty = part && (part->Field() == Days ? fields.numbers[0] == 0 : part->Format(fields).empty());
            return part && part->IsOptional() && isEmpty;
        };
        if (const auto* part = dynamic_cast<const TimeSpanPart*>(parts[i].get())) {
            if (!isLeftOut(i)) text += part->Format(fields);
        } else if (const auto* literal = dynamic_cast<const LiteralPart*>(parts[i].get())) {
            bool isAlone = literal->IsDelimiter() && (isLeftOut(i + 1) || (i > 0 && isLeftOut(i - 1)));
            if (!isAlone) text += literal->Text();
        } else if (fields.isNegative && !isZero) {
            // A positive span writes nothing in place of the sign. Minus 5 seconds under "+h:mm"
            // are "0:00", also without one.
            text += base::Culture::Current().Numbers().negativeSign;
        }
    }
    return text;
}

// --- Reading

namespace {

bool IsDigit(char16_t unit) {
    return unit >= u'0' && unit <= u'9';
}

std::optional<int64_t> ParseDigits(std::u16string_view text) {
    return base::ParseInteger<int64_t>(text, base::NumberStyles::None, base::Culture::Invariant());
}

// The fraction is left out because FindNumbers recognizes it by itself. The pointers still belong
// to the list, which must outlive them.
std::vector<const TimeSpanPart*> UnitPartsOf(const PartList& parts) {
    std::vector<const TimeSpanPart*> units;
    for (const auto& part : parts) {
        const auto* unit = dynamic_cast<const TimeSpanPart*>(part.get());
        if (unit && unit->Field() != Milliseconds) units.push_back(unit);
    }
    return units;
}

/// In "h.mm" a point stands before minutes, not before a fraction or behind days.
bool IsBefore(const TimeSpanPart* unit, char16_t sign, const PartList& parts) {
    const LiteralPart* before = nullptr;
    for (const auto& part : parts) {
        if (part.get() == unit) return before && before->Text().find(sign) != std::u16string::npos;
        // Any other kind of part makes this null, so just the direct neighbour of the unit counts.
        before = dynamic_cast<const LiteralPart*>(part.get());
    }
    return false;
}

/// The numbers of a text. They stand between signs, blanks or words; a fraction follows a point or comma.
struct NumberTexts {
    std::optional<bool> isNegative;  // as far as there is a sign
    std::vector<std::u16string_view> units;
    std::vector<std::u16string_view> words;  // behind each unit
    bool hasDays = false;                    // "5.03:00"
    std::u16string_view fraction;
};

/// None when there is anything else in the text, or no number.
std::optional<NumberTexts> FindNumbers(std::u16string_view text, const PartList& parts) {
    // What is found are views into the caller's text or into literals, so the text must outlive
    // the result.
    text = base::Trim(text);
    const std::u16string& minus = base::Culture::Current().Numbers().negativeSign;
    NumberTexts result;
    for (std::u16string_view sign : {std::u16string_view(minus), std::u16string_view(u"-"), std::u16string_view(u"+")}) {
        if (!result.isNegative && !sign.empty() && text.starts_with(sign)) {
            result.isNegative = sign != u"+";
            text.remove_prefix(sign.size());
        }
    }

    auto isKnown = [&](char16_t unit) {
        if (std::u16string_view(u" :.,").find(unit) != std::u16string_view::npos) return true;
        return std::ranges::any_of(parts, [&](const auto& part) {
            const auto* literal = dynamic_cast<const LiteralPart*>(part.get());
            return literal && literal->Text().find(unit) != std::u16string::npos;
        });
    };
    auto unitParts = UnitPartsOf(parts);
    std::u16string signs;
    char16_t before = 0;
    // Keeps units, words and signs at the same length, one entry for each number.
    auto add = [&](std::u16string_view digits) {
        result.units.push_back(digits);
        result.words.emplace_back();
        signs += before;
    };
    // Somebody has taken away what stood there.
    if (text.starts_with(u':')) add(u"0");
    while (!text.empty()) {
        auto end = std::ranges::find_if_not(text, IsDigit);
        size_t length = end - text.begin();
        if (length > 0) {
            // A fraction ends the text and follows a unit: in "1:30.5" it is "5", while "03" in
            // "5.03:00" is a unit.
            bool isFraction = !result.units.empty() && length == text.size() && (before == u'.' || before == u',');
            if (isFraction && !unitParts.empty() && IsBefore(unitParts.back(), before, parts)) {
                // Under "h.mm", the text "1.30" has one of two units before the point, so 30 means
                // minutes. In "1.30.5" both are there, and 5 is the fraction.
                isFraction = result.units.size() >= unitParts.size();
            }
            if (isFraction) {
                result.fraction = text.substr(0, length);
            } else {
                add(text.substr(0, length));
            }
            before = 0;
        } else if (!isKnown(text[0])) {
            return std::nullopt;
        } else {
            // "1::30" is read as 1, 0 and 30.
            if (before == u':' && text[0] == u':') add(u"0");
            before = text[0];
            length = 1;
            if (base::IsLetter(before)) {
                // Just the first letter has been checked against the format. The word is taken
                // whole, and FieldsOf decides whether it names a unit.
                length = std::ranges::find_if_not(text, base::IsLetter) - text.begin();
                bool isFirst = !result.words.empty() && result.words.back().empty();
                if (isFirst && result.fraction.empty()) result.words.back() = text.substr(0, length);
            }
        }
        text.remove_prefix(length);
    }
    // A colon at the end announces another number if the format has room: "1:" is 1 and 0.
    if (before == u':' && result.units.size() < unitParts.size()) add(u"0");
    if (result.units.empty()) return std::nullopt;
    // A format like "h.mm:ss" uses the point itself, so there "5.03:00" begins with hours and not
    // with days.
    bool isHour = unitParts.size() > 1 && unitParts[0]->Field() != Days && IsBefore(unitParts[1], u'.', parts);
    result.hasDays = signs.substr(1).starts_with(u".:") && !isHour;
    return result;
}

/// Whether a word stands behind a unit in the format.
bool IsNamed(const TimeSpanPart* unit, std::u16string_view word, const PartList& parts) {
    // The search stops at the next unit, so a word names the number before it; a fraction in
    // between is passed over.
    auto place = std::ranges::find(parts, unit, [](const auto& part) { return part.get(); });
    while (++place != parts.end()) {
        const auto* other = dynamic_cast<const TimeSpanPart*>(place->get());
        if (other && other->Field() != Milliseconds) return false;
        const auto* literal = dynamic_cast<const LiteralPart*>(place->get());
        if (literal && base::FindText(literal->Text(), word, base::StringComparison::OrdinalIgnoreCase)) return true;
    }
    return false;
}

/// What each number means: the next unit, or the one that a word behind it names.
std::optional<std::vector<TimeSpanField>> FieldsOf(const NumberTexts& texts, const PartList& parts) {
    // FindNumbers gives at least one number. A format without units therefore enters the first
    // branch, and units[0] exists wherever it is read.
    auto units = UnitPartsOf(parts);
    size_t count = texts.units.size();
    if (count > units.size() || (texts.hasDays && units[0]->Field() != Days)) {
        // More than the format has: a usual form
        if (count == 4 || (count == 3 && texts.hasDays)) return std::vector{Days, Hours, Minutes, Seconds};
        return count == 3 ? std::optional(std::vector{Hours, Minutes, Seconds}) : std::nullopt;
    }
    std::vector<TimeSpanField> fields;
    // Under "[d:]h:mm:ss", a single "5" means days, while "1:30" skips them and gives hours and
    // minutes.
    bool hasDays = count == 1 || count == units.size() || texts.hasDays || !texts.words[0].empty();
    auto next = units.begin() + (units[0]->Field() == Days && !hasDays ? 1 : 0);
    for (auto word : texts.words) {
        while (next != units.end() && !word.empty() && !IsNamed(*next, word, parts)) ++next;
        // The search moves forward without going back, so named numbers must keep the order of the
        // format. A word that fits no remaining unit makes the text invalid.
        if (next == units.end()) return std::nullopt;
        fields.push_back((*next++)->Field());
    }
    return fields;
}

/// A negative span of hours shows as zero where there are only minutes.
bool IsSignHidden(const TimeSpanFields& known, const PartList& parts) {
    bool hasSign = std::ranges::any_of(
        parts, [](const auto& part) { return dynamic_cast<const TimeSpanSignPart*>(part.get()) != nullptr; });
    if (!hasSign) return true;
    auto units = UnitPartsOf(parts);
    auto isZero = [](int64_t number) { return number == 0; };
    auto largest = std::ranges::min_element(units, {}, [](const auto* unit) { return unit->Field(); });
    // Looks at the units above the largest one shown. Minus 2 hours under "+m:ss" have hours there
    // and show "0:00", so the sign is hidden. Minus 5 milliseconds have nothing there, so their
    // sign does not count as hidden.
    auto end = known.numbers.begin() + (largest == units.end() ? 4 : static_cast<int>((*largest)->Field()));
    return !std::all_of(known.numbers.begin(), end, isZero) && IsShownAsZero(known, parts);
}

}  // namespace

// Under "h:mm", the text "3:20" over a known 2:15:40 gives 3:20:40, as the format does not show
// seconds. Without a known span, hidden units are zero.
std::optional<TimeSpan> TimeSpanHelper::TryConvertFromString(std::u16string_view text, std::u16string_view resolvedFormat,
                                                             const std::optional<TimeSpan>& known) {
    auto parts = GenerateParts(resolvedFormat);
    auto texts = FindNumbers(text, parts);
    if (!texts) return std::nullopt;
    TimeSpanFields fields(known.value_or(TimeSpan(0)));
    // Where the sign could have been seen, a text without one means a positive span. This must run
    // before the units are cleared, because IsSignHidden needs the known numbers.
    if (texts->isNegative || !IsSignHidden(fields, parts)) fields.isNegative = texts->isNegative.value_or(false);

    for (const auto* unit : UnitPartsOf(parts)) fields.Set(unit->Field(), 0);
    auto named = FieldsOf(*texts, parts);
    // Only seconds have a fraction.
    if (!named || (!texts->fraction.empty() && (*named)[texts->units.size() - 1] != Seconds)) return std::nullopt;
    for (size_t i = 0; i < texts->units.size(); ++i) {
        auto number = ParseDigits(texts->units[i]);
        // Nothing is carried into the next unit: "1:75" as hours and minutes is refused.
        if (!number || *number > TimeSpanFields::HighestOf((*named)[i])) return std::nullopt;
        fields.Set((*named)[i], *number);
    }

    // Digits that nobody has changed may stand for more than they show.
    auto fraction = std::ranges::find_if(parts, [](const auto& part) {
        const auto* unit = dynamic_cast<const TimeSpanPart*>(part.get());
        return unit && unit->Field() == Milliseconds;
    });
    // With 1,234,567 ticks under "fff", the text "123" is what was shown, and all ticks stay;
    // "124" gives 1,240,000. A format without a fraction compares with empty text, so hidden ticks
    // stay too.
    auto shown = fraction == parts.end() ? u"" : static_cast<const TimeSpanPart&>(**fraction).Format(fields);
    if (shown != texts->fraction) {
        // Zeros go behind the digits, as ".5" is 5,000,000 ticks. Digits after the seventh are cut
        // off.
        std::u16string digits(texts->fraction.substr(0, FractionDigits));
        digits.resize(FractionDigits, u'0');
        fields.numbers.back() = ParseDigits(digits).value_or(0);
    }
    return fields.ToTimeSpan();
}

// --- Parts

std::optional<int> TimeSpanSignPart::TryParseText(const PartList&, std::u16string_view text, int startOffset,
                                                  const base::Culture& culture) const {
    for (std::u16string_view sign :
         {std::u16string_view(culture.Numbers().negativeSign), std::u16string_view(u"-"), std::u16string_view(u"+")}) {
        // An empty sign would match anywhere and take nothing.
        bool isHere = !sign.empty() && text.substr(startOffset).starts_with(sign);
        if (isHere) return startOffset + static_cast<int>(sign.size());
    }
    return std::nullopt;
}

// The length of the token is capped, so "fffffff" shows three digits like "fff". A token with "%"
// asks for one digit.
TimeSpanPart::TimeSpanPart(TimeSpanField field, std::u16string_view token, bool isOptional)
    : field(field),
      digitCount(token.starts_with(u'%') ? 1 : std::min<size_t>(token.size(), field == Milliseconds ? 3 : 2)),
      isTrimmed(token.ends_with(u'F')),
      isOptional(isOptional) {}

std::u16string TimeSpanPart::Format(const TimeSpanFields& value) const {
    std::u16string text = base::ToText(value.numbers[static_cast<size_t>(field)]);
    if (field == Days) return text;
    // Zeros in front give each digit its place: 50 milliseconds are 500,000 ticks, hence
    // "0500000". Three digits of it are "050", and "FFF" shortens that to "05". The cut does not
    // round.
    size_t width = field == Milliseconds ? FractionDigits : digitCount;
    if (text.size() < width) text.insert(0, width - text.size(), u'0');
    if (field != Milliseconds) return text;
    text.resize(digitCount);
    bool isZero = text.find_first_not_of(u'0') == text.npos;
    if (isZero && isOptional) return {};
    if (isTrimmed) text.resize(isZero ? 1 : text.find_last_not_of(u'0') + 1);
    return text;
}

std::optional<int> TimeSpanPart::TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                              const base::Culture&) const {
    if (field == Days && isOptional) {
        // Whether the digits are days depends on the whole text. Under "[d:]h:mm:ss", "1:02:03"
        // has three of four numbers, so its 1 is left to the hours.
        auto texts = FindNumbers(text, parts);
        if (!texts || (!texts->hasDays && texts->units.size() < UnitPartsOf(parts).size())) return std::nullopt;
    }
    return DateTimePart::FindDigits(text, startOffset, 1, INT_MAX);
}

bool TimeSpanPart::ApplyIncrementalChange(IncrementalChangeRequest<std::optional<TimeSpan>>& request) const {
    if (!request.value || request.kind == IncrementalChangeRequestKind::None) return false;
    auto change = IsMultiple(request.kind) ? request.largeChange.value_or(TimeSpanHelper::DefaultLargeChange)
                                           : request.smallChange.value_or(TimeSpanHelper::DefaultSmallChange);
    // Takes just this field's share of the change, and without its sign: the direction comes from
    // the kind of request alone.
    int64_t amount = TimeSpanFields(change).Get(field);
    TimeSpan former = *request.value;
    request.value = TimeSpanHelper::Increment(former, field, IsIncrease(request.kind) ? amount : -amount,
                                              request.minimum.value_or(TimeSpan::min()),
                                              request.maximum.value_or(TimeSpan::max()), request.spinWrapping);
    // False at a bound that stops the step, although the request has been written to.
    return *request.value != former;
}

// --- Steps

TimeSpan TimeSpanHelper::Range(TimeSpan value, TimeSpan minimum, TimeSpan maximum) {
    return std::max(minimum, std::min(value, maximum));
}

TimeSpan TimeSpanHelper::Increment(TimeSpan value, TimeSpanField field, int64_t amount, TimeSpan minimum, TimeSpan maximum,
                                   SpinWrapping wrapping) {
    TimeSpanFields fields(value);
    // The numbers hold a size, so an hour added to minus 1:30 lowers the hours from 1 to 0 and
    // gives minus 0:30.
    int64_t outward = fields.isNegative ? -amount : amount;
    int64_t current = fields.Get(field);
    int64_t last = TimeSpanFields::HighestOf(field);
    int64_t next = current + outward;
    std::optional<TimeSpan> result;
    if (wrapping == SpinWrapping::Wrap && (next < 0 || next > last)) {
        // A step past either end of the field is made on the whole span: 23:30 and an hour become
        // a day and 0:30, and 0:30 less an hour is minus 0:30.
        int64_t unit = field == Milliseconds ? TicksPerMillisecond : Units[static_cast<size_t>(field)];
        int64_t ticks = 0;
        if (!__builtin_add_overflow(value.count(), amount * unit, &ticks)) result = TimeSpan(ticks);
    } else {
        // The jump needs a field that is already at its end: minutes go from 58 by 5 to 59, and
        // with the next step to 0. The other units stay as they are.
        if (wrapping == SpinWrapping::SimpleWrap && current == (outward >= 0 ? last : 0)) next = outward >= 0 ? 0 : last;
        fields.Set(field, std::clamp<int64_t>(next, 0, last));
        result = fields.ToTimeSpan();
    }
    // Without a result the span would be too long to hold, and the bound in the direction of the
    // amount takes its place.
    return Range(result.value_or(amount > 0 ? maximum : minimum), minimum, maximum);
}

}  // namespace veltramond::editboxes
