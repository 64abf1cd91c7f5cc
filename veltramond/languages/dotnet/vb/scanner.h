#pragma once

#include <cstdint>
#include <string_view>

namespace veltramond::text {
class ITextBufferReader;
}

/// Reads VB token by token. Texts with code in them, XML, documentation and directives are left to the lexer.
namespace veltramond::languages::vb {

struct ScannedToken {
    int32_t id;
    /// Whether it is a word that the language writes in other letters.
    bool isLoose = false;
};

/// The token at the reader, which moves behind it. TokenIdProviderBase::Invalid for a character that begins none, and the
/// reader moves behind that. Words always have the id of what they mean in some places.
ScannedToken ReadToken(text::ITextBufferReader& reader);

/// Input methods may write signs as wide as their letters: they mean the same.
char16_t Narrow(char16_t sign);

/// The id of a word in any letters, or Identifier.
int32_t FindKeyword(std::u16string_view word);

/// Whether a text in quotes, as the lexer has read it, has its closing quote.
bool IsClosed(std::u16string_view literal);

}  // namespace veltramond::languages::vb
