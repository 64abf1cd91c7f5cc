/*
 * Turns typed search text into patterns of the regular-expression engine, in five ways that share
 * one class. A provider holds two plain functions, one for the text to find and one for its
 * replacement, and differs from the others in these, its names and its case rule. Plain text is
 * quoted, wildcards are translated character by character, and the two forms of abbreviation join
 * their characters with the pieces that Gap builds. Each provider is made when it is first asked
 * for and shared from then on.
 */
#include "veltramond/text/lexing/search/search_pattern_provider.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/char_class.h"
#include "veltramond/text/lexing/regex/regex_parser.h"
#include "veltramond/text/lexing/search/expression_reader.h"
#include "veltramond/text/model/ordering.h"
#include "veltramond/text/model/string_resources.h"

namespace veltramond::text {
namespace {

std::u16string Quote(std::u16string_view text) {
    // The quotes keep the blanks of the text, which the engine would skip outside them.
    return u"\"" + RegexHelper::Escape(text) + u"\"";
}

/// A character other than a letter, so that neither brackets nor ranges see anything else in it.
std::u16string Literal(char16_t unit) {
    return {u'\\', unit};
}

std::u16string WildcardToRegexPattern(std::u16string_view text) {
    std::u16string pattern;
    for (size_t index = 0; index < text.size(); ++index) {
        switch (char16_t unit = text[index]) {
            case u'\t':
            case u'\n':
            case u' ':
                // The outer blanks only separate the pieces, as the engine ignores them. Each
                // blank, tab or line feed that was typed asks for exactly one white-space
                // character.
                pattern += u" \\s ";
                break;
            case u'*':
                pattern += u" .* ";
                break;
            case u'?':
                pattern += u" . ";
                break;
            case u'#':
                pattern += u" \\d ";
                break;
            case u'[': {
                bool isNegated = text.substr(index + 1).starts_with(u'!');
                // In x[!a-c]y the index is 1 and the start 3, the closing bracket is found at 6,
                // and the result is [^a\-c]. The minus is escaped, so a set lists characters and
                // knows no ranges. Without a closing bracket the index becomes the size, which
                // ends the outer loop too.
                size_t start = index + (isNegated ? 2 : 1);
                // A set that is not closed goes to the end.
                index = std::min(text.find(u']', start), text.size());
                pattern += isNegated ? u"[^" : u"[";
                for (char16_t member : text.substr(start, index - start)) {
                    if (RegexHelper::IsPatternSpecialChar(member) || member == u'-') pattern += u'\\';
                    pattern += member;
                }
                pattern += u']';
                break;
            }
            default:
                pattern += RegexHelper::Escape({&unit, 1});
        }
    }
    return pattern;
}

/// Between two characters of an abbreviation lies whatever is neither excluded nor the second one itself.
std::u16string Gap(std::u16string_view excluded, char16_t next) {
    // Leaving out the next character makes the gap stop where that character first occurs, instead
    // of running on and coming back. White space gets no entry of its own, as both callers already
    // exclude \p{Z}, \r and \n.
    std::u16string pattern = u"[^" + std::u16string(excluded);
    if (base::IsLetter(next)) {
        pattern += next;
    } else if (!base::IsWhiteSpace(next)) {
        pattern += Literal(next);
    }
    return pattern + u"]*";
}

// tx becomes t[^\p{Z}\r\nx]*x, which finds Tex in Text when case does not count. No gap crosses a
// blank, so the letters must lie in one word unless a blank was typed between them.
std::u16string ShorthandToRegexPattern(std::u16string_view text) {
    std::u16string pattern;
    for (size_t index = 0; index < text.size(); ++index) {
        char16_t unit = text[index];
        if (index > 0) pattern += Gap(u"\\p{Z}\\r\\n", unit);
        if (base::IsLetter(unit)) {
            pattern += unit;
        } else if (base::IsWhiteSpace(unit)) {
            // A blank at the start matches one character, a later one a whole run.
            pattern += index > 0 ? u"([\\p{Z}\\r\\n]+)" : u"([\\p{Z}\\r\\n])";
        } else {
            pattern += u"(" + Quote({&unit, 1}) + u")";
        }
    }
    return pattern;
}

// All characters are raised to upper case, and only the first letter may also match in lower case:
// tsr asks for [tT], S and R with gaps between them. Gaps exclude \p{Lu}, so no capital can be
// skipped and tr does not find TextSnapshotRange. They exclude \p{Pc} as well, so an underscore
// has to be typed: m_f finds my_F in my_File.
std::u16string AcronymToRegexPattern(std::u16string_view text) {
    std::u16string pattern = u"\\b";
    for (size_t index = 0; index < text.size(); ++index) {
        char16_t unit = base::ToUpper(text[index]);
        if (index > 0) pattern += Gap(u"\\p{Lu}\\p{Pc}\\p{Z}\\r\\n", unit);
        if (base::IsLetter(unit)) {
            pattern +=
                index > 0 ? std::u16string(1, unit) : std::u16string{u'(', u'[', base::ToLower(unit), unit, u']', u')'};
        } else if (base::IsWhiteSpace(unit)) {
            pattern += index > 0 ? u"([\\p{Z}\\r\\n]+)" : u"([\\p{Z}\\r\\n])";
        } else {
            pattern += u"(" + Literal(unit) + u")";
        }
    }
    return pattern;
}

class SearchPatternProvider final : public base::Object, public ISearchPatternProvider, public IKeyedObject {
    CLASS(SearchPatternProvider, base::Object)
public:
    using Translation = std::u16string (*)(std::u16string_view text);

    // By default the replacement is escaped, so a typed $1 is inserted as these two characters;
    // only the regular-expression provider passes its own translation. The description is looked
    // up once, here, and does not change later.
    SearchPatternProvider(std::u16string key, SRName description, Translation findPattern,
                          Translation replacePattern = RegexHelper::EscapeReplacement, bool requiresCaseSensitivity = false)
        : key(std::move(key)),
          description(SR::GetString(description)),
          findPattern(findPattern),
          replacePattern(replacePattern),
          requiresCaseSensitivity(requiresCaseSensitivity) {}

    const std::u16string& Key() const override { return key; }
    const std::u16string& Description() const override { return description; }
    std::u16string GetFindPattern(std::u16string_view text) const override { return findPattern(text); }
    std::u16string GetReplacePattern(std::u16string_view text) const override { return replacePattern(text); }
    bool RequiresCaseSensitivity() const override { return requiresCaseSensitivity; }

private:
    std::u16string key;
    std::u16string description;
    Translation findPattern;
    Translation replacePattern;
    bool requiresCaseSensitivity;
};

}  // namespace

const SearchPatternProviders::Provider& SearchPatternProviders::Normal() {
    // The language lets one thread initialise a local static while others wait, so there cannot be
    // two objects of a provider.
    static const Provider provider =
        base::Make<SearchPatternProvider>(u"Normal", SRName::UISearchPatternProviderNormal, Quote);
    return provider;
}

const SearchPatternProviders::Provider& SearchPatternProviders::RegularExpression() {
    static const Provider provider =
        base::Make<SearchPatternProvider>(u"RegularExpression", SRName::UISearchPatternProviderRegularExpression,
                                          ExpressionReader::ToPattern, ExpressionReader::ToReplacementPattern);
    return provider;
}

const SearchPatternProviders::Provider& SearchPatternProviders::Wildcard() {
    static const Provider provider =
        base::Make<SearchPatternProvider>(u"Wildcard", SRName::UISearchPatternProviderWildcard, WildcardToRegexPattern);
    return provider;
}

const SearchPatternProviders::Provider& SearchPatternProviders::Acronym() {
    // The last argument makes case count. Without it S would also match a small s, and capitals
    // would no longer mark the parts of a word.
    static const Provider provider = base::Make<SearchPatternProvider>(
        u"Acronym", SRName::UISearchPatternProviderAcronym, AcronymToRegexPattern, RegexHelper::EscapeReplacement, true);
    return provider;
}

const SearchPatternProviders::Provider& SearchPatternProviders::Shorthand() {
    static const Provider provider =
        base::Make<SearchPatternProvider>(u"Shorthand", SRName::UISearchPatternProviderShorthand, ShorthandToRegexPattern);
    return provider;
}

std::vector<base::Ref<ISearchPatternProvider>> DefaultSearchPatternProviderFactory::CreateProviders() const {
    using Providers = SearchPatternProviders;
    // These are the shared objects, so an entry of the list can still be compared with Normal()
    // and the others.
    return {Providers::Normal(), Providers::RegularExpression(), Providers::Wildcard(), Providers::Acronym(),
            Providers::Shorthand()};
}

}  // namespace veltramond::text
