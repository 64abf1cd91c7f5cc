#pragma once

#include "veltramond/languages/python/syntax/python_version.h"

#include <cstdint>
#include <string_view>

namespace veltramond::text {
class ITextBufferReader;
}

/// Reads Python token by token. Texts with code in them are left to the lexer: here, their prefix is a name.
namespace veltramond::languages::python {

/// The id of the token at the reader, which moves behind it; TokenIdProviderBase::Invalid for a character that begins none,
/// and the reader moves behind that. Words with a meaning in some places only always have the id of that meaning.
int32_t ReadToken(text::ITextBufferReader& reader, PythonVersion version);

/// Reads a text in quotes from its prefix on. Answers whether the closing quotes are there.
bool ReadString(text::ITextBufferReader& reader);

bool IsIdentifierStartCharacter(char16_t character);
bool IsIdentifierPartCharacter(char16_t character);
/// Whether a text can be a name, or would be one if it were no keyword.
bool IsValidIdentifier(std::u16string_view text);

}  // namespace veltramond::languages::python
