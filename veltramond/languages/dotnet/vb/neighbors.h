#pragma once

#include "veltramond/languages/dotnet/vb/token_ids.h"

#include <string_view>

namespace veltramond::text {
class ITextBufferReader;
}

/// What stands beside a word or a sign and tells its meaning. Only the text is looked at, and not much of it, so that
/// colours follow while somebody types.
namespace veltramond::languages::vb {

/// The token beside a word: a sign, or a word with what it would mean. Without either, the line begins or ends there; one
/// that ends with "_" goes on below.
struct Neighbor {
    char16_t sign = u'\0';
    int32_t id = VBTokenId::Invalid;
    bool isWord = false;
    /// Whether the sign has a blank before it, and none behind it: the way to write what belongs to the value behind it.
    bool isPrefix = false;

    bool IsOneOf(std::u16string_view signs) const { return !isWord && sign && signs.find(sign) != signs.npos; }
};

/// The one behind the reader on its line. The reader stays.
Neighbor Next(text::ITextBufferReader& reader);
/// The one before the reader on its line. The reader moves before it.
Neighbor Previous(text::ITextBufferReader& reader);
/// Goes from the start of a line to the end of the code on the line before it. Answers false where there is none.
bool GoToLineBefore(text::ITextBufferReader& reader);

/// Whether a value may be complete behind this token.
bool IsEnded(const Neighbor& previous);

}  // namespace veltramond::languages::vb
