#pragma once

#include <cstdint>

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::languages::vb {

/// Whether a word is the keyword that its letters say, and not a name. The reader stands behind it, and comes back.
bool IsKeywordHere(text::ITextBufferReader& reader, int32_t startOffset, int32_t tokenId);

}  // namespace veltramond::languages::vb
