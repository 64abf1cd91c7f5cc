#pragma once

#include "veltramond/languages/dotnet/csharp/token_ids.h"

#include <functional>
#include <string>
#include <string_view>

namespace veltramond::text {
class ITextBufferReader;
}

/// What stands beside a word or around it, and tells its meaning. Only the text is looked at, and not much of it, so that
/// colours follow while somebody types.
namespace veltramond::languages::csharp {

/// The token beside a word: a sign, or a word with what it would mean. Words that are too long to be keywords are cut.
struct Neighbor {
    char16_t sign = u'\0';
    std::u16string word;
    int32_t id = CSharpTokenId::Invalid;

    bool IsWord() const { return !word.empty(); }
    bool IsOneOf(std::u16string_view signs) const { return sign && signs.find(sign) != signs.npos; }
};

/// Goes to the next token that is no comment.
void SkipBlanks(text::ITextBufferReader& reader);
/// The one behind the reader, which stays.
Neighbor Next(text::ITextBufferReader& reader);
/// The one before the reader on its line, which moves before it. Without a sign, the line begins there.
Neighbor Previous(text::ITextBufferReader& reader);

struct CodeToken {
    int32_t id;
    int32_t startOffset;
    int32_t endOffset;
};

/// Answers false to end the walk.
using TokenVisitor = std::function<bool(const CodeToken& token)>;
/// Calls the function with the tokens before the reader, the nearest first. Answers whether it gave up: those far away do
/// not count.
bool VisitTokensBefore(text::ITextBufferReader& reader, const TokenVisitor& visit);

/// Goes to the bracket that is open at the reader, and answers which one that is. "<" may be one.
int32_t GoToOpening(text::ITextBufferReader& reader);
/// Goes behind a pair of brackets, if one begins there. Where a statement ends first, "<" compares.
bool SkipPair(text::ITextBufferReader& reader, char16_t opening, char16_t closing);

}  // namespace veltramond::languages::csharp
