#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/lexing/search/search_options.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

enum class SearchOperationType { FindNext = 0, ReplaceNext = 1, FindAll = 2, ReplaceAll = 3, FindNextIncremental = 4 };

/// What one group of a pattern matched.
struct SearchCapture {
    /// "&" for the whole match, else the number of the group.
    std::u16string key;
    /// In the text that was searched.
    text::TextRange textRange;
    std::u16string text;
};

/// One match, and what has replaced it.
class SearchResult {
public:
    /// The groups are those of the pattern, in order; one that took no part is deleted.
    SearchResult(TextSnapshotRange findSnapshotRange, TextSnapshotRange replaceSnapshotRange, std::vector<TextRange> groups)
        : findSnapshotRange(std::move(findSnapshotRange)),
          replaceSnapshotRange(std::move(replaceSnapshotRange)),
          groups(std::move(groups)) {}

    const TextSnapshotRange& FindSnapshotRange() const { return findSnapshotRange; }
    /// The new text in the snapshot that the replacement led to; deleted when nothing was replaced.
    const TextSnapshotRange& ReplaceSnapshotRange() const { return replaceSnapshotRange; }

    /// The match and the groups that took part. Their texts are read from the snapshot now.
    std::vector<SearchCapture> Captures() const;
    /// What a group matched; 0 is the whole match. Empty for a group that took no part or does not exist.
    std::u16string GetGroupText(int32_t group) const;

private:
    TextSnapshotRange findSnapshotRange;
    TextSnapshotRange replaceSnapshotRange;
    std::vector<TextRange> groups;
};

/// The results of a search, in the order in which they were found. A long text can hold millions, so it keeps their ranges
/// only and makes each result when it is read.
class SearchResultCollection {
public:
    class Iterator {
    public:
        Iterator(const SearchResultCollection& results, int32_t index) : results(&results), index(index) {}
        SearchResult operator*() const { return (*results)[index]; }
        Iterator& operator++() {
            ++index;
            return *this;
        }
        friend bool operator==(const Iterator&, const Iterator&) = default;

    private:
        const SearchResultCollection* results;
        int32_t index;
    };

    /// For the results of a search in a snapshot, with a pattern that has so many groups.
    SearchResultCollection(base::Ref<TextSnapshot> snapshot, int32_t groupCount);

    int32_t Count() const;
    bool IsEmpty() const { return Count() == 0; }
    SearchResult operator[](int32_t index) const;
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, Count()}; }

    /// Adds a result: the range of the match, then those of its groups.
    void Add(std::span<const TextRange> matchAndGroups);
    /// Tells what has replaced each result, and in which snapshot.
    void SetReplaced(base::Ref<TextSnapshot> newSnapshot, std::vector<TextRange> ranges);
    /// Puts the results of another search before these.
    void Prepend(const SearchResultCollection& other);

private:
    /// The results of one search.
    struct Part {
        base::Ref<TextSnapshot> snapshot;
        /// For each result the match, then its groups.
        size_t rangesPerResult = 1;
        std::vector<TextRange> ranges;
        base::Ref<TextSnapshot> newSnapshot;
        std::vector<TextRange> newRanges;

        int32_t Count() const { return static_cast<int32_t>(ranges.size() / rangesPerResult); }
        SearchResult ResultAt(int32_t index) const;
    };

    std::vector<Part> parts;
};

/// What came of a search.
struct SearchResultSet {
    SearchOperationType operationType;
    /// A copy of the options as they were.
    base::Ref<const ISearchOptions> options;
    SearchResultCollection results;
    /// Nothing was found between the start offset and the end of the range, so that the search began anew at its other end,
    /// if it was allowed to.
    bool wrapped = false;

    /// A report for people: what was done, and the line of each result.
    std::u16string ToString() const;
};

}  // namespace veltramond::text

ENUMERATION(veltramond::text::SearchOperationType, u"SearchOperationType", {u"FindNext", 0}, {u"ReplaceNext", 1},
            {u"FindAll", 2}, {u"ReplaceAll", 3}, {u"FindNextIncremental", 4})
