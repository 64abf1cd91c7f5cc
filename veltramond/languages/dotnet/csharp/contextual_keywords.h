#pragma once

#include <cstdint>

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::languages::csharp {

/// Whether a word means what its id says, or is a name like any other. It starts at the offset, and the reader stands behind
/// it. Only the text close by counts, so that a lexer may ask from any line on.
bool IsKeywordHere(text::ITextBufferReader& reader, int32_t startOffset, int32_t tokenId);

}  // namespace veltramond::languages::csharp
