#pragma once

#include <cstdint>

namespace veltramond::text {
class ITextBufferReader;
class TextSnapshotOffset;
}  // namespace veltramond::text

/// Texts in quotes and XML may run over lines. While somebody types one, its end is missing: then the lines below tell how
/// far it reaches, so that neither its own words count as code nor the code behind it as text.
namespace veltramond::languages::vb {

struct TextEnd {
    int32_t offset;
    bool isClosed;
};

/// Where a text ends, from behind its first quote on. Texts with code in them have it in braces. The reader comes back.
TextEnd FindTextEnd(text::ITextBufferReader& reader, bool hasCode);

/// Whether a text not far above has no end yet. What looks like code here may be meant to belong to it. None is known to
/// reach as far as the first offset.
bool IsBehindOpenText(const text::TextSnapshotOffset& place, int32_t first = 0);

/// Whether a statement or a declaration seems to begin on the line before which the reader stands. It comes back.
bool IsCodeLine(text::ITextBufferReader& reader);
/// Whether the line ends a block with `End` and a second word.
bool IsEndOfBlock(text::ITextBufferReader& reader);

}  // namespace veltramond::languages::vb
