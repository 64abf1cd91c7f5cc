#pragma once

#include <cstdint>
#include <string_view>

namespace veltramond::text {
class ITextBufferReader;
}

/// Reads C# token by token. Texts with code in them, documentation and directives are left to the lexer.
namespace veltramond::languages::csharp {

/// The id of the token at the reader, which moves behind it; TokenIdProviderBase::Invalid for a character that begins none,
/// and the reader moves behind that. Words with a meaning in some places only always have the id of that meaning.
int32_t ReadToken(text::ITextBufferReader& reader);

/// The id of a word, or Identifier.
int32_t FindKeyword(std::u16string_view word);

/// Whether a text or a character in quotes, as the lexer has read it, has its closing quote.
bool IsClosed(std::u16string_view literal);

}  // namespace veltramond::languages::csharp
