/*
 * Splits a replacement once into literal runs, each with the group that follows it, so that
 * expanding it for many matches needs no more parsing. The constructor fills the list and is where
 * bad substitutions are refused; Expand walks it in order and asks the caller for the group texts.
 */
#include "veltramond/text/lexing/regex/replacement_pattern.h"

#include "veltramond/text/lexing/regex/pattern_reader.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>

namespace veltramond::text {
namespace {

// More groups than any pattern has.
constexpr int32_t HighestGroup = 1'000'000;

int32_t ReadGroup(PatternReader& reader) {
    if (reader.Accept(u'&') || reader.Accept(u'0')) return 0;
    int32_t group = 0;
    // Takes all digits from 1 to 9 that follow, so $12 is group 12. The cap applies after each
    // digit, so a long number cannot overflow.
    while (reader.Peek() >= u'1' && reader.Peek() <= u'9')
        group = std::min(group * 10 + (reader.Pop() - u'0'), HighestGroup);
    if (group == 0) throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexParserInvalidSubstitutionGroupNumber));
    return group;
}

}  // namespace

ReplacementPattern::ReplacementPattern(std::u16string_view pattern) {
    PatternReader reader(pattern);
    std::u16string text;
    while (!reader.IsAtEnd()) {
        PatternReader::Character character = reader.Read();
        if (!character.IsPlain(u'$') || reader.Accept(u'$')) {
            text += character.unit;
            continue;
        }
        parts.push_back({std::move(text), ReadGroup(reader)});
        // A string that was moved from has no certain content.
        text.clear();
    }
    if (!text.empty()) parts.push_back({std::move(text), NoGroup});
}

std::u16string ReplacementPattern::Expand(const std::function<std::u16string(int32_t group)>& textOfGroup) const {
    std::u16string result;
    for (const Part& part : parts) {
        result += part.text;
        if (part.group != NoGroup) result += textOfGroup(part.group);
    }
    return result;
}

}  // namespace veltramond::text
