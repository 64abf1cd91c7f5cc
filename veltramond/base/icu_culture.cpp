/*
 * Turns ICU's locale data into a NumberFormat and a DateTimeFormat. ReadIcuCulture first asks
 * HasData, then builds one locale id that ReadDates and ReadNumbers share. Symbols, names and
 * patterns pass through Read, which cleans them; number patterns are then reduced to n, $ and the
 * signs around them, and date patterns are rewritten run by run in Translate. A symbol or pattern
 * that fails becomes an empty text, while date data that cannot be opened means no culture at all.
 * IcuTagOf stands apart and only normalizes names.
 */
#include "veltramond/base/icu_culture.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <unicode/ucurr.h>
#include <unicode/udat.h>
#include <unicode/udatpg.h>
#include <unicode/uloc.h>
#include <unicode/unum.h>

namespace veltramond::base {
namespace {

using Numbers = icu::LocalUNumberFormatPointer;
using Dates = icu::LocalUDateFormatPointer;
using PatternGenerator = icu::LocalUDateTimePatternGeneratorPointer;

/// Calls an ICU function that fills a buffer, and takes out what nobody types: no-break blanks, the long minus, marks of
/// direction.
template <class Fill>
std::u16string Read(const Fill& fill) {
    char16_t buffer[256];
    UErrorCode status = U_ZERO_ERROR;
    int32_t length = fill(buffer, int32_t(std::size(buffer)), &status);
    // A text longer than the buffer is an error too, so it comes back empty and not cut. One that
    // just fills it lacks the closing zero, which is only a warning; hence the length is used
    // below.
    if (U_FAILURE(status)) return {};
    std::u16string text;
    for (char16_t unit : std::u16string_view(buffer, length)) {
        // A group separator such as U+202F has to become a plain blank here, because NumberReader
        // tests for exactly that before it accepts any other blank.
        if (unit == u'\u00A0' || unit == u'\u202F') {
            text += u' ';
        } else if (unit == u'\u2212') {
            text += u'-';
        } else if (unit != u'\u200E' && unit != u'\u200F' && unit != u'\u061C') {
            text += unit;
        }
    }
    return text;
}

// --- Numbers

Numbers OpenNumbers(UNumberFormatStyle style, const std::string& locale) {
    UErrorCode status = U_ZERO_ERROR;
    return Numbers(unum_open(style, nullptr, 0, locale.c_str(), nullptr, &status));
}

std::u16string ReadSymbol(const Numbers& numbers, UNumberFormatSymbol symbol) {
    return Read([&](char16_t* buffer, int32_t size, UErrorCode* status) {
        return unum_getSymbol(numbers.getAlias(), symbol, buffer, size, status);
    });
}

/// "#,##0.00 ¤" becomes "n $".
std::u16string ReadPattern(const Numbers& numbers) {
    auto pattern = Read([&](char16_t* buffer, int32_t size, UErrorCode* status) {
        return unum_toPattern(numbers.getAlias(), false, buffer, size, status);
    });
    // Behind a semicolon stands ICU's pattern for negative numbers, which is dropped. Without one,
    // find gives npos and the minimum keeps the whole text.
    pattern.resize(std::min(pattern.find(u';'), pattern.size()));
    std::u16string ours;
    for (char16_t unit : pattern) {
        bool isDigit = std::u16string_view(u"#0,.").find(unit) != std::u16string_view::npos;
        // In "¤#,##0.00" the first # adds the n and the seven units behind it are skipped, which
        // gives "$n".
        if (isDigit && ours.ends_with(u'n')) continue;
        ours += isDigit ? u'n' : unit == u'\u00A4' ? u'$' : unit;
    }
    return ours;
}

NumberFormat ReadNumbers(const std::string& locale) {
    auto numbers = OpenNumbers(UNUM_DECIMAL, locale);
    NumberFormat format;
    // Without a formatter the defaults of NumberFormat stand.
    if (numbers.isNull()) return format;
    format.decimalSeparator = ReadSymbol(numbers, UNUM_DECIMAL_SEPARATOR_SYMBOL);
    format.groupSeparator = ReadSymbol(numbers, UNUM_GROUPING_SEPARATOR_SYMBOL);
    format.groupSizes = {unum_getAttribute(numbers.getAlias(), UNUM_GROUPING_SIZE)};
    // Hindi has groups of 3 and then 2, so {3, 2} writes 12,34,567. Without a second size there is
    // one entry, which IsGroupEnd repeats.
    int secondSize = unum_getAttribute(numbers.getAlias(), UNUM_SECONDARY_GROUPING_SIZE);
    if (secondSize > 0) format.groupSizes.push_back(secondSize);
    format.negativeSign = ReadSymbol(numbers, UNUM_MINUS_SIGN_SYMBOL);
    format.positiveSign = ReadSymbol(numbers, UNUM_PLUS_SIGN_SYMBOL);
    format.percentSymbol = ReadSymbol(numbers, UNUM_PERCENT_SYMBOL);
    format.perMilleSymbol = ReadSymbol(numbers, UNUM_PERMILL_SYMBOL);
    format.nanSymbol = ReadSymbol(numbers, UNUM_NAN_SYMBOL);
    format.infinitySymbol = ReadSymbol(numbers, UNUM_INFINITY_SYMBOL);
    if (auto percents = OpenNumbers(UNUM_PERCENT, locale); percents.isValid()) format.percentPattern = ReadPattern(percents);
    if (auto currencies = OpenNumbers(UNUM_CURRENCY, locale); currencies.isValid()) {
        format.currencyPattern = ReadPattern(currencies);
        format.currencySymbol = ReadSymbol(currencies, UNUM_CURRENCY_SYMBOL);
        // Follows the currency of the locale: 2 for the euro, 0 for the yen.
        format.currencyDecimalDigits = unum_getAttribute(currencies.getAlias(), UNUM_FRACTION_DIGITS);
    }
    return format;
}

// --- Dates

template <size_t Count>
std::array<std::u16string, Count> ReadNames(const Dates& dates, UDateFormatSymbolType type, int first = 0) {
    std::array<std::u16string, Count> names;
    for (size_t i = 0; i < Count; ++i) {
        names[i] = Read([&](char16_t* buffer, int32_t size, UErrorCode* status) {
            return udat_getSymbols(dates.getAlias(), type, int32_t(first + i), buffer, size, status);
        });
    }
    return names;
}

/// One field of a date in our letters.
std::u16string Translate(char16_t letter, size_t count) {
    // The count of y and u is ignored, so a short year "yy" also comes out with four digits.
    switch (letter) {
        case u'y':
        case u'u':
            return u"yyyy";
        case u'L':
            return std::u16string(count, u'M');
        case u'E':
        case u'c':
        case u'e':
            // E, EE and EEE all mean the short name in ICU.
            return count < 4 ? u"ddd" : u"dddd";
        case u'a':
        case u'b':
        case u'B':
            return u"tt";
        case u'G':
            return u"g";
        case u'K':
            return std::u16string(count, u'h');
        case u'k':
            return std::u16string(count, u'H');
        default:
            return std::u16string(count, letter);
    }
}

// Works on runs of the same unit, because the length of a run decides its meaning: "EEEE, d. MMMM
// y" becomes "dddd, d. MMMM yyyy". Quoted words are copied, so the d in 'de' is not taken for a
// day.
std::u16string Translate(std::u16string_view pattern) {
    std::u16string ours;
    bool isQuoted = false;
    for (size_t i = 0; i < pattern.size();) {
        char16_t unit = pattern[i];
        size_t end = std::min(pattern.find_first_not_of(unit, i), pattern.size());
        bool isField = !isQuoted && ((unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z'));
        // Two quotes together are an apostrophe in ICU, inside quoted text and outside, and must
        // not change isQuoted.
        if (unit == u'\'' && end - i == 2) {
            ours += u"\\'";
        } else if (unit == u'\'') {
            isQuoted = !isQuoted;
            ours += unit;
            // Only one quote is used up, so that in a run of three the other two are seen next, as
            // an apostrophe.
            end = i + 1;
        } else if (isField) {
            ours += Translate(unit, end - i);
        } else {
            ours += pattern.substr(i, end - i);
        }
        i = end;
    }
    return ours;
}

// UDAT_NONE leaves out the half that is not wanted. Empty when ICU cannot open the format.
std::u16string ReadPattern(const std::string& locale, UDateFormatStyle time, UDateFormatStyle date) {
    UErrorCode status = U_ZERO_ERROR;
    Dates dates(udat_open(time, date, locale.c_str(), nullptr, 0, nullptr, 0, &status));
    if (dates.isNull()) return {};
    return Translate(Read([&](char16_t* buffer, int32_t size, UErrorCode* status) {
        return udat_toPattern(dates.getAlias(), false, buffer, size, status);
    }));
}

// The fields say only what to show; ICU picks their order and what stands between them. "MMMMd"
// gives "MMMM d" in American English and "d. MMMM" in German.
std::u16string FindPattern(const PatternGenerator& generator, std::u16string_view fields) {
    return Translate(Read([&](char16_t* buffer, int32_t size, UErrorCode* status) {
        return udatpg_getBestPattern(generator.getAlias(), fields.data(), int32_t(fields.size()), buffer, size, status);
    }));
}

/// What stands behind the first part of a pattern.
std::u16string FindSeparator(std::u16string_view pattern) {
    auto isLetter = [](char16_t unit) { return IsLetter(unit); };
    // Skips the first run of letters and takes all up to the next letter: "dd.MM.yyyy" gives ".".
    auto begin = std::find_if_not(pattern.begin(), pattern.end(), isLetter);
    return {begin, std::find_if(begin, pattern.end(), isLetter)};
}

std::optional<DateTimeFormat> ReadDates(const std::string& locale) {
    UErrorCode status = U_ZERO_ERROR;
    Dates dates(udat_open(UDAT_SHORT, UDAT_SHORT, locale.c_str(), nullptr, 0, nullptr, 0, &status));
    PatternGenerator generator(udatpg_open(locale.c_str(), &status));
    // One check covers both calls, since ICU functions do nothing when the status they get already
    // holds an error.
    if (U_FAILURE(status)) return std::nullopt;

    DateTimeFormat format;
    // ICU counts weekdays from 1, Sunday first, with an empty entry at 0. Months start at 0.
    format.shortestDayNames = ReadNames<7>(dates, UDAT_STANDALONE_SHORTER_WEEKDAYS, 1);
    format.abbreviatedDayNames = ReadNames<7>(dates, UDAT_STANDALONE_SHORT_WEEKDAYS, 1);
    format.dayNames = ReadNames<7>(dates, UDAT_STANDALONE_WEEKDAYS, 1);
    format.abbreviatedMonthNames = ReadNames<12>(dates, UDAT_STANDALONE_SHORT_MONTHS);
    format.monthNames = ReadNames<12>(dates, UDAT_STANDALONE_MONTHS);
    format.monthNamesInDates = ReadNames<12>(dates, UDAT_MONTHS);
    format.amDesignator = ReadNames<1>(dates, UDAT_AM_PMS)[0];
    format.pmDesignator = ReadNames<1>(dates, UDAT_AM_PMS, 1)[0];
    // Era 0 is the one before Christ, so 1 is the current one.
    format.eraName = ReadNames<1>(dates, UDAT_ERAS, 1)[0];
    format.shortDatePattern = ReadPattern(locale, UDAT_NONE, UDAT_SHORT);
    format.longDatePattern = ReadPattern(locale, UDAT_NONE, UDAT_FULL);
    format.shortTimePattern = ReadPattern(locale, UDAT_SHORT, UDAT_NONE);
    format.longTimePattern = ReadPattern(locale, UDAT_MEDIUM, UDAT_NONE);
    format.monthDayPattern = FindPattern(generator, u"MMMMd");
    format.yearMonthPattern = FindPattern(generator, u"yMMMM");
    format.dateSeparator = FindSeparator(format.shortDatePattern);
    // Some languages have the half of the day in front.
    size_t hour = format.shortTimePattern.find_first_of(u"hH");
    // From the hour on, "tt h:mm" gives ":"; from the front it would give the blank behind tt.
    format.timeSeparator =
        FindSeparator(std::u16string_view(format.shortTimePattern).substr(hour == std::u16string::npos ? 0 : hour));
    return format;
}

std::string LanguageOf(const char* locale) {
    char language[ULOC_LANG_CAPACITY];
    UErrorCode status = U_ZERO_ERROR;
    return {language, static_cast<size_t>(uloc_getLanguage(locale, language, sizeof language, &status))};
}

/// Where ICU has none, it would answer with those of the program's locale.
bool HasData(const std::string& tag) {
    // Only languages are compared, so a region that ICU does not list still passes when some
    // locale of its language is there.
    std::string language = LanguageOf(tag.c_str());
    for (int32_t i = 0; i < uloc_countAvailable(); ++i) {
        if (LanguageOf(uloc_getAvailable(i)) == language) return true;
    }
    return false;
}

}  // namespace

std::optional<IcuCulture> ReadIcuCulture(const std::string& tag) {
    if (!HasData(tag)) return std::nullopt;
    // Dates are Gregorian everywhere, and digits are ours.
    std::string locale = tag + "@calendar=gregorian;numbers=latn";
    // Without these keywords Thai would bring the Buddhist calendar, and some Arabic locales
    // digits that NumberReader does not take, as it knows only 0 to 9.
    auto dates = ReadDates(locale);
    if (!dates) return std::nullopt;
    return IcuCulture{ReadNumbers(locale), std::move(*dates)};
}

std::optional<std::u16string> IcuTagOf(const std::string& name) {
    std::string tag = name;
    std::replace(tag.begin(), tag.end(), '_', '-');
    char locale[ULOC_FULLNAME_CAPACITY];
    char usual[ULOC_FULLNAME_CAPACITY];
    int32_t parsed = 0;
    UErrorCode status = U_ZERO_ERROR;
    uloc_forLanguageTag(tag.c_str(), locale, sizeof locale, &parsed, &status);
    // ICU stops at the first part it cannot read and still reports success, so the parsed length
    // has to cover the whole tag.
    if (U_FAILURE(status) || parsed != static_cast<int32_t>(tag.size())) return std::nullopt;
    int32_t length = uloc_toLanguageTag(locale, usual, sizeof usual, true, &status);
    if (U_FAILURE(status)) return std::nullopt;
    return FromUtf8({usual, static_cast<size_t>(length)});
}

}  // namespace veltramond::base
