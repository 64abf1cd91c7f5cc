/*
 * Reads a date from typed text by trying stricter and looser readings until one fits. Parse starts
 * with the box's own format, goes on to bare digits and the culture's usual patterns, and ends
 * with the general date parser. Each attempt yields DateFields, in which a field that was not read
 * stays empty. The result must contain something that the format shows; then AddHidden fills what
 * the format cannot show from the known value, before MakeDate builds the date. The letters
 * gathered in the constructor decide what counts as shown, so they steer the digit reading, the
 * order of day, month and year, and the filling.
 */
#include "veltramond/editboxes/values/date_time_parser.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/values/date_time_helper.h"
#include "veltramond/editboxes/values/format_scanner.h"
#include "veltramond/ui/data/text_extensions.h"

#include <algorithm>
#include <climits>

namespace veltramond::editboxes {

using base::DateFields;
using base::DateParser;
using base::DateTime;
using base::TimeSpan;

DateTimeParser::DateTimeParser(std::u16string_view resolvedFormat, const std::optional<DateTime>& known)
    : format(resolvedFormat), known(known) {
    // Collects the letters of the format in their order, as often as they occur: "dd.MM.yyyy"
    // gives "ddMMyyyy" and "%d" gives "d". AddHidden later counts the fraction letters among them.
    FormatScanner scanner(format);
    while (scanner.Next()) {
        if (!scanner.IsToken(u"yMdhHmsfFt")) continue;
        char16_t letter = scanner.Letter();
        auto token = scanner.TakeToken(INT_MAX);
        // The name of a day offers no place for a day number, so it is left out.
        bool isDayOfWeek = letter == u'd' && token.size() > 2;
        if (!isDayOfWeek) shown.append(token.starts_with(u'%') ? 1 : token.size(), letter);
    }
}

// --- In the order of a format

namespace {

enum class Exactness {
    Written,  // just as the format writes it
    Typed     // zeros may be missing, names be long or short, and the signs between be others
};

/// Goes through a text as a format has it.
class OrderedReader {
public:
    // Keeps references to the parser and the known value and a view of the text, so a reader must
    // not outlive them. Parse uses each one within a single expression.
    OrderedReader(const DateParser& parser, std::u16string_view format, const std::optional<DateTime>& known,
                  std::u16string_view text, Exactness exactness)
        : parser(parser), parts(DateTimeHelper::GenerateParts(format)), known(known), text(text), exactness(exactness) {}

    std::optional<DateFields> Read() {
        for (size_t i = 0; i < parts.size(); ++i) {
            bool isRead = FieldAt(i) ? ReadField(i) : SkipLiteral(i);
            if (!isRead) return std::nullopt;
        }
        // A text that goes on after the last part does not fit, even if all parts were found.
        return IsAtEnd() && !text.empty() ? std::optional(fields) : std::nullopt;
    }

private:
    bool IsAtEnd() const { return offset == static_cast<int>(text.size()); }

    std::optional<DateTimeField> FieldAt(size_t index) const {
        // No value means a literal, or an index behind the last part; SkipLiteral and FindEnd rely
        // on that when they look one part ahead.
        const auto* part = index < parts.size() ? dynamic_cast<const DateTimePart*>(parts[index].get()) : nullptr;
        return part ? std::optional(part->Field()) : std::nullopt;
    }

    static bool IsTime(const std::optional<DateTimeField>& field) {
        return field == DateTimeField::Hour || field == DateTimeField::Minute || field == DateTimeField::Second;
    }
    static bool IsNumber(const std::optional<DateTimeField>& field) {
        return IsTime(field) || field == DateTimeField::Year || field == DateTimeField::Month || field == DateTimeField::Day;
    }

    void SkipBlanks() {
        while (!IsAtEnd() && base::IsWhiteSpace(text[offset])) ++offset;
    }

    bool SkipLiteral(size_t index) {
        // Compared at the end to see whether anything was passed. In a typed text the literal may
        // be missing altogether, as in "5mar" for "d MMM", but not between two digits, where
        // nobody could tell where one number ends.
        int start = offset;
        SkipBlanks();
        auto before = index > 0 ? FieldAt(index - 1) : std::nullopt;
        auto after = FieldAt(index + 1);
        // The signs that may replace the literal depend on its neighbours: a point or comma before
        // a fraction, a colon within a time, and the usual date signs elsewhere.
        std::u16string_view signs = after == DateTimeField::Milliseconds ? u".,"
                                    : IsTime(before) && IsTime(after)    ? u":"
                                                                         : u"/-.,";
        // Parts that are not date parts are literals, and Read sends just those here, so the cast
        // holds.
        auto literal = base::Trim(static_cast<const LiteralPart&>(*parts[index]).Text());
        if (!literal.empty() &&
            ui::StringExtensions::IsSubstringAt(text, literal, offset, base::StringComparison::OrdinalIgnoreCase)) {
            offset += static_cast<int>(literal.size());
        } else if (exactness == Exactness::Written) {
            // In a written text a literal of nothing but blanks may be missing; any other has to
            // be there.
            return literal.empty();
        } else if (!IsAtEnd() && signs.find(text[offset]) != signs.npos) {
            ++offset;
        }
        SkipBlanks();
        // Two numbers need something between them.
        return offset > start || IsAtEnd() || offset == 0 || !base::IsDigit(text[offset - 1]) ||
               !base::IsDigit(text[offset]);
    }

    bool ReadField(size_t index) {
        auto field = *FieldAt(index);
        int start = offset;
        auto end = FindEnd(index, field);
        if (!end && exactness == Exactness::Written) return false;
        // A typed field that was not found becomes an empty one at the same place.
        offset = end.value_or(start);
        auto found = text.substr(start, offset - start);
        // Designators, names of days, fractions and the like may be missing, but year, month, day,
        // hour, minute and second may not.
        if (found.empty()) return !IsNumber(field);
        Take(field, found);
        // Letters can stand where a month belongs without naming one.
        return field != DateTimeField::Month || fields.month;
    }

    std::optional<int> FindEnd(size_t index, DateTimeField field) const {
        const auto& culture = base::Culture::Current();
        // What the format itself would accept; a typed text can stretch this below, but not
        // shorten it.
        auto end = parts[index]->TryParseText(parts, text, offset, culture);
        if (exactness == Exactness::Written) return end;
        if (field == DateTimeField::Month || field == DateTimeField::Designator) {
            int word = offset;
            while (word < static_cast<int>(text.size()) && base::IsLetter(text[word])) ++word;
            // Looks at the whole word, so that a longer form fits a short format. For "March" and
            // "MMM" the part ends after "Mar", and the known word moves the end from 3 to 5.
            auto name = text.substr(offset, word - offset);
            bool isName = field == DateTimeField::Month ? parser.ParseMonth(name).has_value()
                                                        : parser.ParseIsAfternoon(name).has_value();
            if (isName) end = std::max(end.value_or(0), word);
        }
        // Digits end where the next ones begin only if nothing stands between them.
        if (!IsNumber(field) || IsNumber(FieldAt(index + 1))) return end;
        // For "dd/MM/yy" this accepts the single digit in "5/3/2021" and all four digits of the
        // year. In "ddMMyyyy" the next number follows directly, so the lengths of the format have
        // to stay in force.
        auto digits = DateTimePart::FindDigits(text, offset, 1, field == DateTimeField::Year ? 5 : 2);
        return digits ? std::max(end.value_or(0), *digits) : end;
    }

    void Take(DateTimeField field, std::u16string_view found) {
        auto number = DateParser::ParseNumber(found);
        switch (field) {
            case DateTimeField::Year:
                fields.year = DateParser::ParseYear(found);
                // The century of a year that is written as it was
                if (known && found.size() <= 2 && known->Year() % 100 == number) fields.year = known->Year();
                break;
            case DateTimeField::Month:
                // A name gives no number and is looked up instead.
                fields.month = number ? number : parser.ParseMonth(found);
                break;
            case DateTimeField::Day:
                fields.day = number;
                break;
            case DateTimeField::Hour:
                fields.hour = number;
                break;
            case DateTimeField::Minute:
                fields.minute = number;
                break;
            case DateTimeField::Second:
                fields.second = number;
                break;
            case DateTimeField::Milliseconds:
                fields.fraction = DateParser::ParseFraction(found);
                break;
            case DateTimeField::Designator:
                fields.isAfternoon = parser.ParseIsAfternoon(found);
                break;
            // Names of days, eras and time zones are passed over, and their content has no
            // influence on the date.
            default:
                break;
        }
    }

    const DateParser& parser;
    PartList parts;
    const std::optional<DateTime>& known;
    std::u16string_view text;
    Exactness exactness;
    // The place reached so far; reading a part moves it forward, and the next part starts there.
    int offset = 0;
    DateFields fields;
};

}  // namespace

// --- In any way

std::optional<DateTime> DateTimeParser::Parse(std::u16string_view text) const {
    text = base::Trim(text);
    auto read = [&](std::u16string_view as, Exactness exactness) {
        return OrderedReader(parser, as, known, text, exactness).Read();
    };
    // The order matters, as the first reading that fits wins. The format comes first and may be
    // typed loosely, so its order of day and month goes before that of the other patterns.
    auto fields = read(format, Exactness::Typed);
    if (!fields) fields = ParseDigits(text);
    for (char16_t alias : std::u16string_view(u"gGfFdDtToMY")) {
        // The usual patterns have to fit as written. Once fields are found, the remaining letters
        // do nothing.
        if (!fields) fields = read(DateTimeHelper::GetResolvedFormat({&alias, 1}), Exactness::Written);
    }
    if (!fields) fields = parser.Parse(text, DateOrder());
    // A time typed into a box that shows only a date is refused here, although the text could be
    // read.
    if (!fields || !IsShown(*fields)) return std::nullopt;
    if (!known) return base::MakeDate(*fields);
    // Needs a known value, so the case without one has to be settled before.
    AddHidden(*fields);
    auto date = base::MakeDate(*fields);
    return date ? std::optional(DateTimeHelper::WithKind(*date, known->Kind())) : std::nullopt;
}

std::optional<DateFields> DateTimeParser::ParseDigits(std::u16string_view text) const {
    DateFields fields;
    auto end = std::ranges::find_if_not(text, [](char16_t unit) { return base::IsDigit(unit); });
    auto digits = text.substr(0, end - text.begin());
    // After the digits there may be a designator, as in "0930 pm", but not where the format shows
    // a date.
    if (auto rest = base::Trim(text.substr(digits.size())); !rest.empty()) {
        fields.isAfternoon = parser.ParseIsAfternoon(rest);
        if (!fields.isAfternoon || Shows(u"yMd")) return std::nullopt;
    }
    size_t start = 0;
    // Hands out the digits from left to right, so the calls must follow the order of the fields.
    auto take = [&](size_t count) {
        start += count;
        return digits.substr(start - count, count);
    };
    if (Shows(u"yMd")) {
        auto all = DateOrder();
        auto own = all;
        std::erase_if(own, [&](char16_t field) { return !Shows({&field, 1}); });
        // First just the fields that the format shows, then all three. For "MM/dd", "0503" fits
        // the first order and "050321" the second.
        for (const auto& order : {own, all}) {
            // What remains when every other field takes two digits. "050321" leaves 6 - 4 = 2 and
            // "05032021" leaves 4, which needs a year in the order. With too few digits the
            // unsigned subtraction wraps to a huge number, which fits neither length.
            size_t yearLength = digits.size() - (order.size() - 1) * 2;
            bool isLong = yearLength == 4 && order.find(u'y') != order.npos;
            if (yearLength != 2 && !isLong) continue;
            for (char16_t field : order) {
                if (field == u'y') fields.year = DateParser::ParseYear(take(yearLength));
                if (field == u'M') fields.month = DateParser::ParseNumber(take(2));
                if (field == u'd') fields.day = DateParser::ParseNumber(take(2));
            }
            return fields;
        }
        return std::nullopt;
    }
    bool hasHour = Shows(u"hH");
    // Pairs of digits: hour and minute with an optional second, or minute and second where the
    // format has no hour. "0930" is thus 9:30 or 9 minutes 30 seconds.
    if (digits.size() % 2 != 0 || digits.size() > (hasHour ? 6 : 4) || digits.size() < 4) return std::nullopt;
    if (hasHour) fields.hour = DateParser::ParseNumber(take(2));
    fields.minute = DateParser::ParseNumber(take(2));
    if (start < digits.size()) fields.second = DateParser::ParseNumber(take(2));
    return fields;
}

std::u16string DateTimeParser::DateOrder() const {
    // Keeps those letters that also occur in the second text, each once, in the order of the
    // first.
    auto ordered = [](std::u16string_view letters, std::u16string_view from) {
        std::u16string order;
        for (char16_t letter : letters) {
            if (from.find(letter) != from.npos && order.find(letter) == order.npos) order += letter;
        }
        return order;
    };
    auto own = ordered(shown, u"yMd");
    for (const auto& order : {parser.OrderOf(format), std::u16string(u"dMy"), std::u16string(u"Mdy")}) {
        // Takes the first full order that agrees with the fields shown. "MM/dd" gives "Md"; "dMy"
        // would turn that into "dM" and is passed over, while "Mdy" fits.
        if (ordered(order, own) == own) return order;
    }
    return u"yMd";
}

bool DateTimeParser::IsShown(const DateFields& fields) const {
    bool hasDay = fields.year || fields.month || fields.day;
    // One field that is both read and shown is enough. A format without any of these letters has
    // nothing to compare, so it accepts what was read.
    return (hasDay && Shows(u"yMd")) || (fields.hour && Shows(u"hHt")) || (fields.minute && Shows(u"m")) ||
           (fields.second && Shows(u"s")) || !Shows(u"yMdhHtms");
}

void DateTimeParser::AddHidden(DateFields& fields) const {
    // A field that the format shows but the text left out stays empty here, and MakeDate has to
    // deal with it.
    if (!fields.year && !Shows(u"y")) fields.year = known->Year();
    if (!fields.month && !Shows(u"M")) fields.month = known->Month();
    if (!fields.day && !Shows(u"d")) {
        // Month and year are checked first, because the length of the month is asked for only if
        // both are valid. With the 31st known and "04.2021" typed into "MM.yyyy", the day becomes
        // 30.
        bool isMonth = fields.year && *fields.year > 0 && *fields.year < 10000 && fields.month && *fields.month > 0 &&
                       *fields.month <= 12;
        fields.day = isMonth ? std::min(known->Day(), DateTimeHelper::GetDaysInMonth(*fields.year, *fields.month)) : 1;
    }

    // A day without its time means midnight where there is a place for the time.
    if (!fields.hour && Shows(u"hH")) return;
    std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(known->TimeOfDay()));
    int hour = static_cast<int>(time.hours().count());
    if (!fields.hour) {
        fields.hour = hour;
    } else if (!fields.isAfternoon && Shows(u"h") && !Shows(u"Ht") && *fields.hour >= 1 && *fields.hour <= 12) {
        fields.isAfternoon = hour >= 12;
    }
    if (!fields.minute && !Shows(u"m")) fields.minute = static_cast<int>(time.minutes().count());
    if (!fields.second && !Shows(u"s")) fields.second = static_cast<int>(time.seconds().count());
    // The smallest unit that the format can show: a second, divided by ten for each fraction
    // letter.
    TimeSpan shortest = std::chrono::seconds(1);
    for (auto digits = std::ranges::count_if(shown, [](char16_t letter) { return (letter | 0x20) == u'f'; }); digits > 0;
         --digits) {
        shortest /= 10;
    }
    // Puts back the digits that were too fine to show. With one fraction letter, 12.3456 seconds
    // appears as 12.3; reading that adds the 0.0456 again. A typed fraction finer than the format
    // keeps its own digits.
    if (fields.fraction % shortest == TimeSpan(0)) fields.fraction += known->TimeOfDay() % shortest;
}

}  // namespace veltramond::editboxes
