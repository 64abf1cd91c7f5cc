/*
 * Splits a text in braces into a name, one leading argument and named pairs, without judging what
 * they mean. Inner braces stay together as text.
 */
#include "veltramond/platform/markup/markup_extension.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

namespace veltramond::platform {

using base::Trim;

namespace {

/// Takes what stands before the next comma outside inner braces.
std::u16string_view TakeArgument(std::u16string_view& rest) {
    size_t end = 0;
    for (int depth = 0; end < rest.size() && (depth > 0 || rest[end] != u','); ++end) {
        depth += rest[end] == u'{' ? 1 : rest[end] == u'}' ? -1 : 0;
    }
    auto argument = Trim(rest.substr(0, end));
    // The last argument has no comma behind it, and remove_prefix must not go past the end.
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return argument;
}

}  // namespace

std::optional<MarkupExtension> MarkupExtension::Parse(std::u16string_view text) {
    // A leading {} marks plain text that may itself begin with a brace; it is not removed here.
    if (!text.starts_with(u'{') || text.starts_with(u"{}")) return std::nullopt;
    if (!text.ends_with(u'}'))
        throw base::FormatException(u"\"}\" was expected at the end of \"" + std::u16string(text) + u"\".");
    text = Trim(text.substr(1, text.size() - 2));

    MarkupExtension extension;
    // Without a space, as in {Binding}, the whole text is the name.
    size_t nameEnd = std::min(text.find(u' '), text.size());
    extension.name = text.substr(0, nameEnd);
    for (auto rest = Trim(text.substr(nameEnd)); !rest.empty();) {
        auto argument = TakeArgument(rest);
        size_t equals = argument.find(u'=');
        // An equals sign in an argument that begins with a brace belongs to the inner extension.
        if (equals != argument.npos && !argument.starts_with(u'{')) {
            extension.named.push_back(
                {std::u16string(Trim(argument.substr(0, equals))), std::u16string(Trim(argument.substr(equals + 1)))});
        } else if (!extension.named.empty()) {
            // A piece without an equals sign continues the value before it: ConverterParameter=a,
            // b is split at the comma and joined again as a,b.
            extension.named.back().second += u"," + std::u16string(argument);
        } else if (extension.argument.empty()) {
            extension.argument = argument;
        } else {
            throw base::FormatException(u"\"=\" was expected after \"" + std::u16string(argument) + u"\".");
        }
    }
    return extension;
}

}  // namespace veltramond::platform
