#pragma once

#include "veltramond/languages/dotnet/editing/indent_provider.h"

namespace veltramond::text {
class TextSnapshotReader;
}

namespace veltramond::languages::csharp {

extern const dotnet::IndentRules IndentRules;

/// Whether a statement depends on the word and what stands in parentheses behind it.
bool IsHeader(int32_t tokenId);

/// Whether the text with code in it that the reader stands in, or before the end of, is one like `$@"…"`. The reader moves.
bool IsInVerbatimText(text::TextSnapshotReader& reader);

}  // namespace veltramond::languages::csharp
