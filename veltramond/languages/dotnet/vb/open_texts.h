#pragma once

#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <cstdint>

/// Texts in quotes and XML may run over lines. While somebody types one, its end is missing: then the lines below tell how
/// far it reaches, so that neither its own words count as code nor the code behind it as text.
namespace veltramond::languages::vb {

struct TextEnd {
    int32_t offset;
    bool isClosed;
};

/// Where a text ends, from behind its first quote on. Texts with code in them have it in braces. The reader comes back.
TextEnd FindTextEnd(text::ITextBufferReader& reader, bool hasCode);

/// Finds texts that have no end yet. What looks like code not far below may be meant to belong to them.
class OpenTexts {
public:
    explicit OpenTexts(base::Ref<text::TextSnapshot> snapshot) : reader(std::move(snapshot), 0) {}
    /// Ask from top to bottom: what stands above is read once.
    bool IsBehindOne(int32_t offset);

private:
    text::TextSnapshotReader reader;
    int32_t formerId = VBTokenId::Invalid;
    std::optional<int32_t> last;  // where it begins
};

/// Whether a statement or a declaration seems to begin on the line before which the reader stands. It comes back.
bool IsCodeLine(text::ITextBufferReader& reader);
/// Whether the line ends a block with `End` and a second word.
bool IsEndOfBlock(text::ITextBufferReader& reader);

}  // namespace veltramond::languages::vb
