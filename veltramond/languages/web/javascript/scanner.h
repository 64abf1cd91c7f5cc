#pragma once

#include <cstdint>

namespace veltramond::text {
class ITextBufferReader;
}

/// Reads JavaScript token by token. What a sign means may depend on what stands before it, and that is left to the callers:
/// a slash is a division here, a closing brace is one, and of a text in back quotes only the quote is read.
namespace veltramond::languages::javascript {

/// The id of the token at the reader, which moves behind it; TokenIdProviderBase::Invalid for a character that begins none,
/// and the reader moves behind that. Words with a meaning in some places only always have the id of that meaning.
int32_t ReadToken(text::ITextBufferReader& reader);

/// Reads on behind the first slash.
int32_t ReadRegularExpression(text::ITextBufferReader& reader);

/// Inside back quotes: the closing quote, the start of code, or the text up to them.
int32_t ReadTemplatePart(text::ITextBufferReader& reader);

bool IsIdentifierStartCharacter(char16_t character);
bool IsIdentifierPartCharacter(char16_t character);

}  // namespace veltramond::languages::javascript
