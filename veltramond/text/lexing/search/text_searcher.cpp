/*
 * Turns search options into a single pattern, runs it over a text snapshot and, for the replacing
 * methods, turns the matches into one text change. Plain find text takes the same way as regular
 * expressions, since a pattern provider rewrites it before it is parsed. The matcher, its reader
 * and the groups of the latest match live together in one helper, and each successful find
 * overwrites those groups. Replacing works on finished results: it expands the replacement for
 * each, applies the change once and records the new ranges only if the change went through.
 * Cancellation ends a find with an empty result, while other exceptions reach the caller.
 */
#include "veltramond/text/lexing/search/text_searcher.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_parser.h"
#include "veltramond/text/lexing/regex/replacement_pattern.h"
#include "veltramond/text/lexing/search/search_pattern_provider.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"
#include "veltramond/text/model/stored_text.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::text {
namespace {

// Some seconds of fruitless work; patterns that do their job need far less.
constexpr int64_t StepsPerSearch = 100'000'000;
// The budget grows with the text, so that a long one is not mistaken for a runaway pattern: 10
// million characters add 40 million steps to the basic 100 million.
constexpr int64_t StepsPerCharacter = 4;

// A null provider stands for the normal one. The result is a bare reference, so callers keep their
// own Ref to the provider while they use it.
const ISearchPatternProvider& ProviderOf(const base::Ref<ISearchPatternProvider>& provider) {
    return provider ? *provider : *SearchPatternProviders::Normal();
}

/// The find text as a pattern.
RegexNode PatternOf(const ISearchOptions& options) {
    // Empty text has to stop here: the code for whole words reads the first and last character,
    // and size() - 1 would wrap around.
    if (options.FindText().empty()) throw base::ArgumentException(u"options", SR::GetString(SRName::ExNoFindText));
    const std::u16string findText = ToStoredText(options.FindText()).ToString();
    base::Ref<ISearchPatternProvider> chosen = options.PatternProvider();
    const ISearchPatternProvider& provider = ProviderOf(chosen);
    // Either side can demand case sensitivity; neither can lift what the other demands.
    bool isSensitive = options.MatchCase() || provider.RequiresCaseSensitivity();
    RegexNode pattern = RegexParser::ParseSearch(provider.GetFindPattern(findText),
                                                 isSensitive ? CaseSensitivity::Sensitive : CaseSensitivity::Insensitive);
    if (!options.MatchWholeWord()) return pattern;

    // Plain text that begins with something else than a word begins no word.
    bool isPlain = &provider == SearchPatternProviders::Normal().get();
    const CharClass word = CharClass::WholeWord();
    // Next to a character that is no part of a word, a boundary would demand a word on the other
    // side: plain "(x" would be found in "a(x" but not in " (x". Such an edge gets an empty node
    // instead. Patterns of other providers get both boundaries, because the first character of
    // their source says little about what they match.
    auto boundary = [&](bool isWordEdge) {
        return RegexNode(isWordEdge || !isPlain ? RegexNode::Kind::WordBoundary : RegexNode::Kind::Empty);
    };
    // A surrogate pair is looked up as one code point, as half of it says nothing about the
    // character.
    auto isWord = [&](size_t index) {
        bool isPair = index + 1 < findText.size() && base::IsHighSurrogate(findText[index]);
        return isPair ? word.ContainsPair(base::CodePointOf(findText[index], findText[index + 1]))
                      : word.Contains(findText[index]);
    };
    // For a letter followed by a surrogate pair the size is 3, and last goes from 2 back to 1,
    // where isWord sees the whole pair.
    size_t last = findText.size() - 1;
    if (last > 0 && base::IsLowSurrogate(findText[last])) --last;
    return RegexNode::Concatenation({boundary(isWord(0)), std::move(pattern), boundary(isWord(last))});
}

/// One pattern, to be looked for in one snapshot.
class Search {
public:
    // Members are initialised in the order of their declaration, so text must stay declared before
    // matcher, which is built on it.
    Search(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options, std::stop_token cancellation)
        : length(snapshot->Length()), code(PatternOf(options)), text(snapshot->GetBufferReader()), matcher(text) {
        matcher.SetCancellation(std::move(cancellation));
        matcher.SetStepLimit(StepsPerSearch + StepsPerCharacter * length);
        // Entry 0 is the whole match and entry n is group n, so a pattern with two groups needs
        // three entries.
        found.resize(code.CaptureCount() + 1);
    }

    int32_t GroupCount() const { return code.CaptureCount(); }
    /// The match found last, then its groups.
    std::span<const TextRange> Found() const { return found; }

    /// Looks for a match that starts from one offset up to another and ends inside the range. At the very end of the text
    /// there is nothing to find, not even an empty match.
    bool FindForward(int32_t first, int32_t last, const TextRange& range) {
        return first < length && Keep(matcher.FindNext(code, first, last, range.endOffset));
    }
    /// Where to look for the match that follows one.
    int32_t PlaceBehind(const TextRange& match) {
        // After a match that holds text, the next may begin right at its end. An empty match would
        // be found there again, so the search moves on by one character, or by two code units for
        // a surrogate pair: an empty match at 5 in front of a pair leads to 7. At the end of the
        // text the answer is length + 1, which FindForward turns down.
        if (!match.IsZeroLength() || match.endOffset == length) return std::max(match.endOffset, match.startOffset + 1);
        text.SetOffset(match.startOffset);
        bool isPair = base::IsHighSurrogate(text.Read()) && base::IsLowSurrogate(text.Peek());
        return text.Offset() + isPair;
    }
    // The end is exclusive, unlike the last offset of FindForward: with 0 and 10, a match may
    // start at 0 to 9. It may still reach past 10, up to the end of the range.
    bool FindBackward(int32_t first, int32_t end, const TextRange& range) {
        return Keep(matcher.FindPrevious(code, first, end - 1, range.endOffset));
    }

private:
    // A failed search leaves the former ranges in place, so Found() is meaningful only after a
    // find that has answered true.
    bool Keep(const RegexMatch& match) {
        if (!match) return false;
        found[0] = {match.start, match.end};
        for (int group = 1; group <= code.CaptureCount(); ++group) {
            RegexMatch capture = matcher.Capture(group);
            found[group] = {capture.start, capture.end};
        }
        return true;
    }

    int32_t length;
    RegexCode code;
    StringTreeWalker text;
    RegexMatcher matcher;
    std::vector<TextRange> found;
};

/// The range in ascending order and inside the text.
TextRange Clamp(const TextRange& range, const TextSnapshot& snapshot) {
    // In a text of length 10, a range that runs from 12 back to 4 becomes 4 to 10.
    return {std::clamp(range.FirstOffset(), 0, snapshot.Length()), std::clamp(range.LastOffset(), 0, snapshot.Length())};
}

/// The last place where a match may start. Whoever selects whole lines doesn't mean the empty place in front of the next;
/// the whole text has its last line, too, when that is empty.
int32_t LastStartIn(const TextRange& range, const TextSnapshot& snapshot) {
    // In "ab\ncd" the range 0 to 3 ends where the second line starts, so the last start is 2 and
    // an empty match at 3 does not count. An empty range keeps its end, or its last start would
    // lie before its first.
    if (range.IsZeroLength() || range == snapshot.TextRange()) return range.endOffset;
    return range.endOffset - (snapshot.OffsetToPosition(range.endOffset).character == 0);
}

// The range's end limits where a match ends, and last limits only where it starts. A maximum below
// 1 means no limit.
void FindAllInRange(Search& search, const TextSnapshotRange& snapshotRange, int32_t maximumCount,
                    SearchResultCollection& results) {
    TextRange range = snapshotRange.TextRange();
    int32_t start = range.startOffset;
    int32_t last = LastStartIn(range, *snapshotRange.Snapshot());
    for (int32_t count = 0; maximumCount < 1 || count < maximumCount; ++count) {
        if (!search.FindForward(start, last, range)) return;
        results.Add(search.Found());
        start = search.PlaceBehind(search.Found().front());
    }
}

/// Applies the change. Answers the text that it led to, which a listener may have changed again by now; null when the
/// document has refused it.
base::Ref<TextSnapshot> Apply(TextChange& change) {
    base::Ref<TextSnapshot> newSnapshot;
    // The handler writes to a local variable, so it must not outlive this call.
    auto changed = change.Snapshot()->Document()->AddTextChangedEventHandler(
        [&](auto&, const TextSnapshotChangedEventArgs& arguments) {
            // A listener may make further changes while this one is being applied; the comparison
            // keeps their snapshots out.
            if (arguments.textChange.get() == &change) newSnapshot = arguments.newSnapshot;
        },
        EventHandlerPriority::Immediate);
    change.Apply();
    return newSnapshot;
}

/// Replaces the results in one change.
void Replace(TextChange& change, const ISearchOptions& options, SearchResultCollection& results) {
    // With nothing found, the change is dropped without being applied.
    if (results.IsEmpty()) return;
    base::Ref<ISearchPatternProvider> provider = options.PatternProvider();
    ReplacementPattern replacement(ProviderOf(provider).GetReplacePattern(options.ReplaceText()));
    for (const SearchResult& result : results) {
        // These offsets all refer to the searched text and are not shifted here for the
        // replacements before them. The text is expanded anew for each result, because it may
        // refer to that match's groups.
        change.ReplaceText(result.FindSnapshotRange().TextRange(),
                           replacement.Expand([&](int32_t group) { return result.GetGroupText(group); }));
    }
    auto newSnapshot = Apply(change);
    // After a refusal the matches stay in the results, but without replaced ranges.
    if (!newSnapshot) return;
    // The ranges cover the inserted text: five characters inserted at 10 give 10 to 15.
    std::vector<TextRange> replaced;
    replaced.reserve(change.Operations().size());
    for (const TextChangeOperation& operation : change.Operations())
        replaced.push_back({operation.StartOffset(), operation.InsertionEndOffset()});
    results.SetReplaced(std::move(newSnapshot), std::move(replaced));
}

}  // namespace

// Splits the range at the start offset and tries the part in the search direction first. From 20
// in a range of 0 to 100, searching down tries starts from 20 on, then 0 to 20; searching up tries
// 0 to 19, then 20 to 99.
SearchResultSet TextSearcher::FindNext(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options,
                                       int32_t startOffset, bool canWrap, const TextRange& searchRange,
                                       std::stop_token cancellation) {
    if (!searchRange.IntersectsWith(startOffset))
        throw base::ArgumentOutOfRangeException(u"startOffset", SR::GetString(SRName::ExStartOffsetNotInSearchRange));
    Search search(snapshot, options, std::move(cancellation));
    SearchResultSet set{SearchOperationType::FindNext, options.Clone(), {snapshot, search.GroupCount()}};
    TextRange range = Clamp(searchRange, *snapshot);
    // The check above used the range as it was given. The clamped one may be smaller, so the start
    // has to be moved into it as well.
    int32_t start = std::clamp(startOffset, range.startOffset, range.endOffset);
    int32_t last = LastStartIn(range, *snapshot);
    // Towards the end that the search goes to, then from the other one.
    auto findAhead = [&] {
        return options.SearchUp() ? search.FindBackward(range.startOffset, start, range)
                                  : search.FindForward(start, last, range);
    };
    // When the search starts at the end of a range that stops at a line start, start is greater
    // than last; the minimum keeps the second search within the limit, too.
    auto findBehind = [&] {
        return options.SearchUp() ? search.FindBackward(start, range.endOffset, range)
                                  : search.FindForward(range.startOffset, std::min(start, last), range);
    };
    bool isAhead = false;
    bool isBehind = false;
    // The second search runs only if the first found nothing, so a cancellation in either leaves
    // both flags false and the set empty.
    try {
        isAhead = findAhead();
        isBehind = !isAhead && canWrap && findBehind();
    } catch (const base::OperationCanceledException&) {
        // Whoever cancels wants no result.
    }
    if (isAhead || isBehind) set.results.Add(search.Found());
    set.wrapped = !isAhead;
    return set;
}

SearchResultSet TextSearcher::FindAll(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options,
                                      const TextRange& searchRange, std::stop_token cancellation) {
    return FindAll(snapshot, options, std::span(&searchRange, 1), std::move(cancellation));
}

SearchResultSet TextSearcher::FindAll(const base::Ref<TextSnapshot>& snapshot, const ISearchOptions& options,
                                      std::span<const TextRange> searchRanges, std::stop_token cancellation) {
    std::vector<TextSnapshotRange> ranges;
    for (const TextRange& range : searchRanges) ranges.emplace_back(snapshot, Clamp(range, *snapshot));
    Search search(snapshot, options, std::move(cancellation));
    SearchResultSet set{SearchOperationType::FindAll, options.Clone(), {snapshot, search.GroupCount()}};
    try {
        for (const TextSnapshotRange& range : NormalizedTextSnapshotRangeCollection(std::move(ranges)))
            FindAllInRange(search, range, options.MaximumResultCount(), set.results);
    } catch (const base::OperationCanceledException&) {
        // Matches found before the cancellation are dropped, so that nobody takes a part of them
        // for the whole.
        set.results = {snapshot, search.GroupCount()};
    }
    return set;
}

SearchResultSet TextSearcher::ReplaceNext(TextDocument& document, const base::Value& source, const ISearchOptions& options,
                                          int32_t startOffset, bool canWrap, const TextRange& searchRange) {
    // The change is created before the search, which then runs on the change's own snapshot, so
    // that the offsets found fit the text being changed.
    base::Ref<TextChange> change = document.CreateTextChange(
        TextChangeTypes::Replace,
        {.checkReadOnly = true, .offsetDelta = TextChangeOffsetDelta::SequentialOnly, .source = source});
    SearchResultSet set = FindNext(change->Snapshot(), options, startOffset, canWrap, searchRange);
    set.operationType = SearchOperationType::ReplaceNext;
    Replace(*change, options, set.results);
    return set;
}

SearchResultSet TextSearcher::ReplaceAll(TextDocument& document, const base::Value& source, const ISearchOptions& options,
                                         std::span<const TextRange> searchRanges) {
    base::Ref<TextSnapshot> snapshot = document.CurrentSnapshot();
    SearchResultSet set =
        searchRanges.empty() ? FindAll(snapshot, options, snapshot->TextRange()) : FindAll(snapshot, options, searchRanges);
    ReplaceFound(document, source, set);
    return set;
}

void TextSearcher::ReplaceFound(TextDocument& document, const base::Value& source, SearchResultSet& found) {
    base::Ref<TextChange> change =
        document.CreateTextChange(TextChangeTypes::ReplaceAll, {.checkReadOnly = true,
                                                                .offsetDelta = TextChangeOffsetDelta::SequentialOnly,
                                                                .retainSelection = true,
                                                                .source = source});
    // Set before Replace, which may return early, so the set names this operation even when
    // nothing was replaced.
    found.operationType = SearchOperationType::ReplaceAll;
    // The options are the clone that was stored with the results, so the replacement text and
    // provider belong to the search that found them.
    Replace(*change, *found.options, found.results);
}

}  // namespace veltramond::text
