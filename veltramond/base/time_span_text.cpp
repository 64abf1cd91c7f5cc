/*
 * Writes time spans as text and reads them back, in the form
 * [-][days.]hours:minutes[:seconds[.fraction]]. Formatting splits the ticks into parts and takes
 * the decimal sign from the culture. Parsing eats the text from the front with Take and
 * TakeNumber, reads a point as the decimal sign, and answers nothing if any text is left over.
 */
#include "veltramond/base/time_span_text.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <chrono>
#include <limits>

namespace veltramond::base {
namespace {

// Formatting pads the fraction to this width and parsing scales to it, so it has to fit
// TimeSpan::period::den.
constexpr size_t FractionDigits = 7;

std::u16string Padded(uint64_t number, size_t width) {
    std::u16string text = ToText(static_cast<int64_t>(number));
    // The minimum keeps the unsigned difference from wrapping when the number is already wider
    // than asked.
    text.insert(0, width - std::min(text.size(), width), u'0');
    return text;
}

/// The digits that stand at the start of a text, at most so many, taken from it.
std::optional<int64_t> TakeNumber(std::u16string_view& text, size_t most = 9) {
    size_t count = 0;
    int64_t number = 0;
    for (; count < text.size() && text[count] >= u'0' && text[count] <= u'9'; ++count)
        number = number * 10 + (text[count] - u'0');
    // On failure the text stays as it was.
    if (count == 0 || count > most) return std::nullopt;
    text.remove_prefix(count);
    return number;
}

bool Take(std::u16string_view& text, char16_t sign) {
    if (!text.starts_with(sign)) return false;
    text.remove_prefix(1);
    return true;
}

}  // namespace

std::u16string FormatTimeSpan(TimeSpan time, const Culture& culture) {
    // The smallest one has no counterpart.
    uint64_t ticks = time.count() < 0 ? -static_cast<uint64_t>(time.count()) : static_cast<uint64_t>(time.count());
    uint64_t fraction = ticks % TimeSpan::period::den;
    uint64_t seconds = ticks / TimeSpan::period::den;
    std::u16string text = time.count() < 0 ? u"-" : u"";
    // One day and 7384.5 seconds give "1.02:03:04.5"; without a whole day the first part is left
    // out.
    if (uint64_t days = seconds / 86'400) text += Padded(days, 1) + u".";
    text += Padded(seconds / 3600 % 24, 2) + u":" + Padded(seconds / 60 % 60, 2) + u":" + Padded(seconds % 60, 2);
    if (fraction == 0) return text;
    text += culture.Numbers().decimalSeparator + Padded(fraction, FractionDigits);
    // The fraction is not zero here, so a digit remains and the separator is never cut off.
    text.resize(text.find_last_not_of(u'0') + 1);
    return text;
}

std::optional<TimeSpan> ParseTimeSpan(std::u16string_view text) {
    text = Trim(text);
    bool isNegative = Take(text, u'-');
    auto hours = TakeNumber(text);
    int64_t days = 0;
    // Only the point tells that the first number meant days: "1.02:03" is one day, two hours and
    // three minutes.
    if (hours && Take(text, u'.')) {
        days = *hours;
        hours = TakeNumber(text);
    }
    if (!hours || !Take(text, u':')) return std::nullopt;
    auto minutes = TakeNumber(text);
    // Seconds may be missing: "1:30" is an hour and a half.
    std::optional<int64_t> seconds = 0;
    int64_t fraction = 0;
    if (Take(text, u':')) {
        seconds = TakeNumber(text);
        if (Take(text, u'.')) {
            size_t length = text.size();
            // Finer than a tick is nothing.
            auto digits = text.substr(0, FractionDigits);
            auto read = TakeNumber(digits);
            // Looks at the whole rest, since the digits after the seventh are dropped but must
            // still be digits.
            if (!read || text.find_first_not_of(u"0123456789") != text.npos) return std::nullopt;
            fraction = *read;
            // "5" has one digit and is multiplied by ten six times, which makes 5'000'000 ticks.
            for (size_t digit = length; digit < FractionDigits; ++digit) fraction *= 10;
            text = {};
        }
    }
    if (!minutes || !seconds || !text.empty()) return std::nullopt;
    // Each part has at most nine digits, so this cannot overflow. The parts may exceed their usual
    // range: "0:90" is 90 minutes.
    int64_t total = ((days * 24 + *hours) * 60 + *minutes) * 60 + *seconds;
    constexpr int64_t Longest = std::numeric_limits<int64_t>::max();
    constexpr int64_t TicksPerSecond = TimeSpan::period::den;
    // Compared before multiplying, since the product itself could overflow. In the last second
    // that fits, the fraction decides.
    if (total > Longest / TicksPerSecond || (total == Longest / TicksPerSecond && fraction > Longest % TicksPerSecond))
        return std::nullopt;
    TimeSpan time(total * TicksPerSecond + fraction);
    return isNegative ? -time : time;
}

}  // namespace veltramond::base
