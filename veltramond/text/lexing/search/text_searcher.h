#pragma once

#include "veltramond/base/value.h"
#include "veltramond/text/lexing/search/search_result.h"

#include <cstdint>
#include <span>
#include <stop_token>

namespace veltramond::text {

class TextDocument;
class TextSnapshot;

/// Finds and replaces text. Finding works on any thread. A pattern that cannot be read, or that would keep the search busy
/// for ever, is an InvalidRegexPatternException whose message is for the user.
class TextSearcher {
public:
    /// The first match from the start offset towards the end of the range, or towards its start when searching up. If there
    /// is none, and the search may wrap, the rest of the range is searched as well. A search that is cancelled finds
    /// nothing.
    static SearchResultSet FindNext(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options,
                                    int32_t startOffset, bool canWrap, const TextRange& searchRange,
                                    std::stop_token cancellation = {});
    /// All matches in the range, from its start on; they do not overlap.
    static SearchResultSet FindAll(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options,
                                   const TextRange& searchRange, std::stop_token cancellation = {});
    /// The same in several ranges.
    static SearchResultSet FindAll(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options,
                                   std::span<const TextRange> searchRanges, std::stop_token cancellation = {});

    /// Replaces the match that FindNext would find. The source is whoever makes the change, such as a view. When the
    /// document refuses the change, as it does for read-only text, the results say that nothing was replaced.
    static SearchResultSet ReplaceNext(TextDocument& document, const base::Value& source, const ISearchOptions& options,
                                       int32_t startOffset, bool canWrap, const TextRange& searchRange);
    /// Replaces all matches in the ranges, or in the whole text when there are none, as one change.
    static SearchResultSet ReplaceAll(TextDocument& document, const base::Value& source, const ISearchOptions& options,
                                      std::span<const TextRange> searchRanges = {});
    /// Replaces what FindAll has found in the document's present text, as one change.
    static void ReplaceFound(TextDocument& document, const base::Value& source, SearchResultSet& found);
};

}  // namespace veltramond::text
