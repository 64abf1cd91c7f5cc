#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {

/// The signs of written numbers. In the patterns "n" stands for the digits, "%" and "$" for the symbols.
struct NumberFormat {
    std::u16string decimalSeparator = u".";
    std::u16string groupSeparator = u",";
    /// How many digits stand between separators, from the right; the last number repeats.
    std::vector<int> groupSizes = {3};
    std::u16string negativeSign = u"-";
    std::u16string positiveSign = u"+";
    std::u16string percentSymbol = u"%";
    std::u16string perMilleSymbol = u"\u2030";
    std::u16string currencySymbol = u"\u00A4";
    std::u16string nanSymbol = u"NaN";
    std::u16string infinitySymbol = u"Infinity";
    std::u16string percentPattern = u"n%";
    std::u16string currencyPattern = u"$n";
    int currencyDecimalDigits = 2;
};

/// Names of days and months, and the usual forms of dates in the letters that FormatDate takes (base/date_text.h).
struct DateTimeFormat {
    // From Sunday.
    std::array<std::u16string, 7> shortestDayNames;
    std::array<std::u16string, 7> abbreviatedDayNames;
    std::array<std::u16string, 7> dayNames;
    std::array<std::u16string, 12> abbreviatedMonthNames;
    std::array<std::u16string, 12> monthNames;
    /// As they stand next to a day: the same in most languages.
    std::array<std::u16string, 12> monthNamesInDates;
    std::u16string amDesignator;
    std::u16string pmDesignator;
    std::u16string eraName;
    std::u16string dateSeparator;
    std::u16string timeSeparator;

    std::u16string shortDatePattern;
    std::u16string longDatePattern;
    std::u16string shortTimePattern;
    std::u16string longTimePattern;
    std::u16string monthDayPattern;
    std::u16string yearMonthPattern;
};

/// How people of one language and region write numbers, dates and letters. Never changes, and lives as long as the program.
/// What a person reads or types follows Current(); everything stored or exchanged is Invariant().
class Culture {
public:
    static const Culture& Invariant();
    /// That of the user, as the desktop says. Ask anew each time: a test may have put another one in place.
    static const Culture& Current();
    /// That of the program's own texts.
    static const Culture& CurrentUI();
    /// By its tag, such as "de-DE". One that nobody knows writes like the invariant culture; a text that is no tag is an
    /// ArgumentException.
    static const Culture& Get(std::u16string_view tag);

    /// The tag; empty for the invariant culture.
    const std::u16string& Name() const { return name; }
    const NumberFormat& Numbers() const { return numbers; }
    const DateTimeFormat& Dates() const { return dates; }

    /// Letter case as the language has it. The length may change.
    std::u16string ToUpper(std::u16string_view text) const;
    std::u16string ToLower(std::u16string_view text) const;

    Culture(std::u16string name, NumberFormat numbers, DateTimeFormat dates);

private:
    std::u16string name;
    NumberFormat numbers;
    DateTimeFormat dates;
};

/// Puts another culture in the user's place, as long as it lives. For tests.
class CultureScope {
public:
    explicit CultureScope(std::u16string_view tag) : CultureScope(Culture::Get(tag)) {}
    explicit CultureScope(const Culture& culture);
    ~CultureScope();
    CultureScope(const CultureScope&) = delete;

private:
    const Culture* former;
};

}  // namespace veltramond::base
