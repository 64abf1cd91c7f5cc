/*
 * Builds cultures from fixed tables or ICU data and keeps them for the life of the program. Get
 * brings a tag into one form and looks it up under a lock, calling Read on the first request. The
 * user's culture is put together once from the environment, but one set by a CultureScope goes
 * before it in Current and CurrentUI. Letter case is left to ICU, which gets the culture's name as
 * its locale.
 */
#include "veltramond/base/culture.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/icu_culture.h"
#include "veltramond/base/unicode.h"

#include <atomic>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>
#include <unicode/ustring.h>

namespace veltramond::base {
namespace {

DateTimeFormat InvariantDates() {
    DateTimeFormat dates;
    dates.shortestDayNames = {u"Su", u"Mo", u"Tu", u"We", u"Th", u"Fr", u"Sa"};
    dates.abbreviatedDayNames = {u"Sun", u"Mon", u"Tue", u"Wed", u"Thu", u"Fri", u"Sat"};
    dates.dayNames = {u"Sunday", u"Monday", u"Tuesday", u"Wednesday", u"Thursday", u"Friday", u"Saturday"};
    dates.abbreviatedMonthNames = {u"Jan", u"Feb", u"Mar", u"Apr", u"May", u"Jun",
                                   u"Jul", u"Aug", u"Sep", u"Oct", u"Nov", u"Dec"};
    dates.monthNames = {u"January", u"February", u"March",     u"April",   u"May",      u"June",
                        u"July",    u"August",   u"September", u"October", u"November", u"December"};
    dates.monthNamesInDates = dates.monthNames;
    dates.amDesignator = u"AM";
    dates.pmDesignator = u"PM";
    dates.eraName = u"AD";
    dates.dateSeparator = u"/";
    dates.timeSeparator = u":";
    dates.shortDatePattern = u"MM/dd/yyyy";
    dates.longDatePattern = u"dddd, dd MMMM yyyy";
    dates.shortTimePattern = u"HH:mm";
    dates.longTimePattern = u"HH:mm:ss";
    dates.monthDayPattern = u"MMMM dd";
    dates.yearMonthPattern = u"yyyy MMMM";
    return dates;
}

/// A fixed table too, so that the most common texts don't change with the system's data.
Culture English(std::u16string name) {
    NumberFormat numbers;
    numbers.currencySymbol = u"$";
    numbers.infinitySymbol = u"\u221E";
    DateTimeFormat dates = InvariantDates();
    dates.shortDatePattern = u"M/d/yyyy";
    dates.longDatePattern = u"dddd, MMMM d, yyyy";
    dates.shortTimePattern = u"h:mm tt";
    dates.longTimePattern = u"h:mm:ss tt";
    dates.monthDayPattern = u"MMMM d";
    dates.yearMonthPattern = u"MMMM yyyy";
    return {std::move(name), std::move(numbers), std::move(dates)};
}

// A tag without ICU data still gives a culture: it keeps its name, but has the default numbers and
// the invariant dates.
Culture Read(const std::u16string& name) {
    if (name == u"en-US" || name == u"en") return English(name);
    auto data = ReadIcuCulture(ToUtf8(name));
    if (!data) return {name, {}, InvariantDates()};
    return {name, std::move(data->numbers), std::move(data->dates)};
}

/// "sr_RS@latin" is "sr_Latn_RS". What else stands behind the sign says nothing about letters.
std::string WithScript(std::string locale, std::string_view modifier) {
    constexpr std::pair<std::string_view, std::string_view> Scripts[] = {
        {"latin", "_Latn"}, {"cyrillic", "_Cyrl"}, {"devanagari", "_Deva"}, {"iqtelif", "_Latn"}};
    for (const auto& [name, script] : Scripts)
        if (modifier == name) locale.insert(std::min(locale.find('_'), locale.size()), script);
    return locale;
}

/// The tag of the locale that the environment names for one kind of things: "de_DE.UTF-8" is "de-DE".
std::u16string TagFromEnvironment(const char* category) {
    // The first variable that is set and not empty wins, unless its locale has no tag; then the
    // next one is asked.
    for (const char* variable : {"LC_ALL", category, "LANG"}) {
        const char* value = std::getenv(variable);
        if (!value || !*value) continue;
        std::string_view whole(value);
        std::string locale(whole.substr(0, whole.find_first_of(".@")));
        // Ends the search instead of going on, so LC_ALL=C gives "en-US" even if LANG names
        // another language. "C.UTF-8" has been cut to "C" by now.
        if (locale == "C" || locale == "POSIX") break;
        // Looked for in the whole value, because the locale was cut at the point:
        // "sr_RS.UTF-8@latin" still yields "latin".
        size_t sign = whole.find('@');
        if (auto tag = IcuTagOf(WithScript(locale, sign == whole.npos ? "" : whole.substr(sign + 1)))) return *tag;
    }
    return u"en-US";
}

// Reads the environment on the first call only; later changes to it have no effect here. The name,
// and with it letter case, follows LC_COLLATE.
const Culture& UserCulture() {
    // Many have their programs in one language, and numbers and dates as their country writes them.
    static const Culture culture(TagFromEnvironment("LC_COLLATE"), Culture::Get(TagFromEnvironment("LC_NUMERIC")).Numbers(),
                                 Culture::Get(TagFromEnvironment("LC_TIME")).Dates());
    return culture;
}

// Null as long as the user's own culture counts. It is shared by all threads and owns nothing, so
// a culture put here must outlive its scope.
std::atomic<const Culture*> inPlace = nullptr;

using CaseMapper = decltype(&u_strToUpper);

std::u16string MapCase(std::u16string_view text, const Culture& culture, CaseMapper map) {
    std::string locale = ToUtf8(culture.Name());
    std::u16string mapped(text.size(), u'\0');
    for (;;) {
        // Fresh in each round, because ICU does nothing when it is handed a status that already
        // tells of a failure.
        UErrorCode status = U_ZERO_ERROR;
        int length = map(mapped.data(), int32_t(mapped.size()), text.data(), int32_t(text.size()), locale.c_str(), &status);
        // ICU returns the length it needs even if the buffer is too short. Upper case of "ß" needs
        // 2 units where 1 was given, so the buffer grows to 2 and the second round fits.
        bool fits = length <= static_cast<int>(mapped.size());
        mapped.resize(length);
        if (fits) return mapped;
    }
}

}  // namespace

Culture::Culture(std::u16string name, NumberFormat numbers, DateTimeFormat dates)
    : name(std::move(name)), numbers(std::move(numbers)), dates(std::move(dates)) {}

const Culture& Culture::Invariant() {
    static const Culture culture(u"", {}, InvariantDates());
    return culture;
}

const Culture& Culture::Current() {
    const Culture* other = inPlace;
    return other ? *other : UserCulture();
}

const Culture& Culture::CurrentUI() {
    const Culture* other = inPlace;
    return other ? *other : Get(TagFromEnvironment("LC_MESSAGES"));
}

const Culture& Culture::Get(std::u16string_view tag) {
    if (tag.empty()) return Invariant();
    auto name = IcuTagOf(ToUtf8(tag));
    if (!name) throw ArgumentException(u"tag", u"\"" + std::u16string(tag) + u"\" names no culture.");

    static std::mutex lock;
    static std::map<std::u16string, std::unique_ptr<const Culture>> known;
    std::lock_guard guard(lock);
    // The lock is held while a culture is built, so no tag is read twice at once. If Read throws,
    // the entry stays null and the next call tries again. Entries are never removed, which keeps
    // the returned references valid.
    auto& culture = known[*name];
    if (!culture) culture = std::make_unique<const Culture>(Read(*name));
    return *culture;
}

std::u16string Culture::ToUpper(std::u16string_view text) const {
    return MapCase(text, *this, &u_strToUpper);
}

std::u16string Culture::ToLower(std::u16string_view text) const {
    return MapCase(text, *this, &u_strToLower);
}

CultureScope::CultureScope(const Culture& culture) : former(inPlace.exchange(&culture)) {}

CultureScope::~CultureScope() {
    // Puts back what the constructor found, so nested scopes must end in the reverse order of
    // their start.
    inPlace = former;
}

}  // namespace veltramond::base
