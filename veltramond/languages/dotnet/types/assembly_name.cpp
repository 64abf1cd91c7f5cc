/*
 * Reads assembly names and versions from text and writes them back. ParseFullName cuts out the
 * name, hands the text of the version to AssemblyVersion::Parse and turns its empty answer into an
 * exception. FullName writes a form that ParseFullName can read again.
 */
#include "veltramond/languages/dotnet/types/assembly_name.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

namespace veltramond::languages::dotnet {

std::optional<AssemblyVersion> AssemblyVersion::Parse(std::u16string_view text) {
    AssemblyVersion version;
    version.parts.fill(-1);
    size_t count = 0;
    for (bool isLast = false; !isLast; ++count) {
        size_t dot = text.find(u'.');
        isLast = dot == text.npos;
        std::u16string_view digits = base::Trim(text.substr(0, dot));
        // A fifth part has no place in the array. Nine digits at most keep the number within
        // int32_t: 999999999 fits, while ten digits could overflow.
        if (count == version.parts.size() || digits.empty() || digits.size() > 9) return std::nullopt;
        int32_t number = 0;
        for (char16_t digit : digits) {
            if (digit < u'0' || digit > u'9') return std::nullopt;
            number = number * 10 + (digit - u'0');
        }
        version.parts[count] = number;
        if (!isLast) text.remove_prefix(dot + 1);
    }
    // Here count is the number of parts: "4" gives 1 and is refused, "4.0" gives 2 and leaves the
    // last two parts at -1.
    return count < 2 ? std::nullopt : std::optional(version);
}

std::u16string AssemblyVersion::ToText() const {
    std::string text;
    for (int32_t part : parts)
        if (part >= 0) text += (text.empty() ? "" : ".") + std::to_string(part);
    return base::FromUtf8(text);
}

AssemblyName AssemblyName::ParseFullName(std::u16string_view fullName) {
    constexpr std::u16string_view Label = u"Version=";
    size_t comma = fullName.find(u',');
    AssemblyName parsed{std::u16string(base::Trim(fullName.substr(0, comma))), std::nullopt};
    if (parsed.name.empty()) throw base::ArgumentException(u"fullName");
    if (comma == fullName.npos) return parsed;
    std::u16string_view rest = base::Trim(fullName.substr(comma + 1));
    // A version counts only right after the name: "Orders, Culture=neutral" yields the name alone,
    // without an exception.
    if (!base::EqualsIgnoreCase(rest.substr(0, Label.size()), Label)) return parsed;
    rest.remove_prefix(Label.size());
    parsed.version = AssemblyVersion::Parse(rest.substr(0, rest.find(u',')));
    if (!parsed.version) throw base::FormatException(u"No version: " + std::u16string(rest));
    return parsed;
}

std::u16string AssemblyName::FullName() const {
    return version ? name + u", Version=" + version->ToText() : name;
}

}  // namespace veltramond::languages::dotnet
