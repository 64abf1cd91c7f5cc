/*
 * Keeps what searches found as bare ranges and turns them into results, texts and a readable
 * report on demand. A collection is a list of parts, one for each search, with its own snapshot
 * and number of ranges per result. Add and SetReplaced work on the last part, Prepend puts those
 * of another collection in front, and reading by index finds the part and lets it build the
 * result.
 */
#include "veltramond/text/lexing/search/search_result.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_snapshot.h"

#include <optional>

namespace veltramond::text {

using base::ToText;

namespace {

std::u16string FirstLineOf(std::u16string_view text) {
    // Without a line break find_first_of gives npos, and the whole text is taken.
    return std::u16string(text.substr(0, text.find_first_of(u"\r\n")));
}

std::optional<SRName> NameOf(SearchOperationType operationType) {
    switch (operationType) {
        case SearchOperationType::FindNext:
            return SRName::UISearchOperationTypeFindNext;
        case SearchOperationType::ReplaceNext:
            return SRName::UISearchOperationTypeReplaceNext;
        case SearchOperationType::FindAll:
            return SRName::UISearchOperationTypeFindAll;
        case SearchOperationType::ReplaceAll:
            return SRName::UISearchOperationTypeReplaceAll;
        // FindNextIncremental ends here, and its report begins with the quoted text.
        default:
            return std::nullopt;
    }
}

}  // namespace

std::vector<SearchCapture> SearchResult::Captures() const {
    std::vector<SearchCapture> captures = {{u"&", findSnapshotRange.TextRange(), GetGroupText(0)}};
    for (size_t index = 0; index < groups.size(); ++index) {
        // A group that took no part is left out, but the others keep their numbers: if the second
        // of three is deleted, the keys are &, 1 and 3.
        auto group = static_cast<int32_t>(index) + 1;
        if (!groups[index].IsDeleted()) captures.push_back({ToText(group), groups[index], GetGroupText(group)});
    }
    return captures;
}

std::u16string SearchResult::GetGroupText(int32_t group) const {
    if (group == 0) return findSnapshotRange.GetText(LineTerminator::Newline);
    if (group > static_cast<int32_t>(groups.size()) || groups[group - 1].IsDeleted()) return {};
    return findSnapshotRange.Snapshot()->GetSubstring(groups[group - 1], LineTerminator::Newline);
}

SearchResultCollection::SearchResultCollection(base::Ref<TextSnapshot> snapshot, int32_t groupCount) {
    // The extra range is the match itself. With two groups a result takes 3 ranges, and Add must
    // get just as many each time, or all later results shift.
    parts.push_back({std::move(snapshot), static_cast<size_t>(groupCount) + 1});
}

int32_t SearchResultCollection::Count() const {
    int32_t count = 0;
    for (const Part& part : parts) count += part.Count();
    return count;
}

SearchResult SearchResultCollection::operator[](int32_t index) const {
    // Each part that is passed over takes its count off the index: with parts of 3 and 2 results,
    // index 4 becomes 1 in the second. A negative index fits no part and reaches the throw.
    for (const Part& part : parts) {
        if (index >= 0 && index < part.Count()) return part.ResultAt(index);
        index -= part.Count();
    }
    throw base::ArgumentOutOfRangeException(u"index");
}

SearchResult SearchResultCollection::Part::ResultAt(int32_t index) const {
    // With 3 ranges per result, result 1 begins at range 3, and its groups are ranges 4 and 5.
    // Once there is a new snapshot, newRanges needs an entry for every result of the part.
    auto match = ranges.begin() + index * rangesPerResult;
    TextSnapshotRange replaced;
    if (newSnapshot) replaced = {newSnapshot, newRanges[index]};
    return {{snapshot, *match}, std::move(replaced), {match + 1, match + rangesPerResult}};
}

void SearchResultCollection::Add(std::span<const TextRange> matchAndGroups) {
    std::vector<TextRange>& ranges = parts.back().ranges;
    ranges.insert(ranges.end(), matchAndGroups.begin(), matchAndGroups.end());
}

void SearchResultCollection::SetReplaced(base::Ref<TextSnapshot> newSnapshot, std::vector<TextRange> ranges) {
    parts.back().newSnapshot = std::move(newSnapshot);
    parts.back().newRanges = std::move(ranges);
}

void SearchResultCollection::Prepend(const SearchResultCollection& other) {
    // Inserting at the front leaves this search's own part last, where Add and SetReplaced expect
    // it. The other collection must be a different object, as a vector cannot insert a range of
    // itself.
    parts.insert(parts.begin(), other.parts.begin(), other.parts.end());
}

std::u16string SearchResultSet::ToString() const {
    std::u16string result;
    if (auto name = NameOf(operationType)) result += SR::GetString(*name) + u" ";
    result += u"\"" + FirstLineOf(options->FindText());
    if (operationType == SearchOperationType::ReplaceNext || operationType == SearchOperationType::ReplaceAll)
        result += u"\", \"" + FirstLineOf(options->ReplaceText());
    result += u"\"";
    if (wrapped) result += u" " + SR::GetString(SRName::UISearchResultWrapped);
    result += u"\r\n";
    for (const SearchResult& each : results) {
        // After a replacement, the position and the line come from the new snapshot, so the report
        // shows the changed text.
        const TextSnapshotRange& range =
            each.ReplaceSnapshotRange().IsDeleted() ? each.FindSnapshotRange() : each.ReplaceSnapshotRange();
        TextPosition start = range.StartPosition();
        result += u"(" + ToText(start.DisplayLine()) + u"," + ToText(start.DisplayCharacter()) + u"): " +
                  range.StartLine().Text() + u"\r\n";
    }
    return result;
}

}  // namespace veltramond::text
