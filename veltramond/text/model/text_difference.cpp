/*
 * Finds what separates two texts, first by lines, then by characters within changed lines. The
 * common start and end are cut off, and the lines in between become hash keys, so that the search
 * for the shortest way from one list to the other works on numbers. Where that takes too long,
 * lines that are there once in each text cut the task into smaller ones. What lies between equal
 * lines is matched again without blanks and tabs, then trimmed to the characters that differ.
 * Pieces must be added from top to bottom, since a new one is compared with the last.
 */
#include "veltramond/text/model/text_difference.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <optional>
#include <span>
#include <utility>

namespace veltramond::text {

namespace {

/// How many characters two ranges have in common at their starts.
int32_t CommonStart(const StringTree& left, const TextRange& leftRange, const StringTree& right,
                    const TextRange& rightRange) {
    // The shorter range sets the bound, so an empty one gives 0 and no run is asked for. The two
    // texts may be split into runs at different places, so each round compares only as far as both
    // runs reach.
    int32_t length = std::min(leftRange.Length(), rightRange.Length());
    int32_t common = 0;
    while (common < length) {
        TextRun leftRun = left.RunAt(leftRange.startOffset + common);
        TextRun rightRun = right.RunAt(rightRange.startOffset + common);
        auto leftPart = leftRun.characters.substr(leftRange.startOffset + common - leftRun.start, length - common);
        auto rightPart = rightRun.characters.substr(rightRange.startOffset + common - rightRun.start, length - common);
        size_t count = std::min(leftPart.size(), rightPart.size());
        auto end = std::mismatch(leftPart.begin(), leftPart.begin() + count, rightPart.begin()).first;
        common += static_cast<int32_t>(end - leftPart.begin());
        // A mismatch ends the search; without this the loop would stay at the same place for ever.
        if (end != leftPart.begin() + count) break;
    }
    return common;
}

/// The same at their ends.
int32_t CommonEnd(const StringTree& left, const TextRange& leftRange, const StringTree& right, const TextRange& rightRange) {
    int32_t length = std::min(leftRange.Length(), rightRange.Length());
    int32_t common = 0;
    while (common < length) {
        // The run is looked up by the last character not yet compared, hence the 1: the end offset
        // itself is outside the range.
        TextRun leftRun = left.RunAt(leftRange.endOffset - common - 1);
        TextRun rightRun = right.RunAt(rightRange.endOffset - common - 1);
        auto leftPart = leftRun.characters.substr(0, leftRange.endOffset - common - leftRun.start);
        auto rightPart = rightRun.characters.substr(0, rightRange.endOffset - common - rightRun.start);
        // A run may begin before its range does, so the rest of the length limits the count too.
        // Otherwise characters in front of the range would be counted.
        size_t count = std::min({leftPart.size(), rightPart.size(), size_t(length - common)});
        auto end = std::mismatch(leftPart.rbegin(), leftPart.rbegin() + count, rightPart.rbegin()).first;
        common += static_cast<int32_t>(end - leftPart.rbegin());
        if (end != leftPart.rbegin() + count) break;
    }
    return common;
}

enum class Likeness {
    Exact,
    /// But for blanks and tabs: a line that was indented is still the same.
    Letters,
};

/// The lines of a part of a text, each known by a number that equal lines share.
struct Lines {
    /// One more than there are lines.
    std::vector<int32_t> starts;
    // Equal lines have equal keys, but a key is a hash, so equal keys do not prove equal lines.
    // AddEach compares the text of matched lines for that reason.
    std::vector<uint64_t> keys;

    Lines(const StringTree& text, const TextRange& range, Likeness likeness) {
        constexpr uint64_t Start = 0xcbf29ce484222325, Factor = 0x9e3779b97f4a7c15;
        // The first start is there even for an empty range, which has one start and no keys. For
        // "a\nb" the starts are 0, 2 and 3, with two keys.
        starts.push_back(range.startOffset);
        uint64_t key = Start;
        // The inner loop moves the offset on; the outer one only fetches the next run. The key
        // lives on across runs, so a line split between two of them gets the same key as one in a
        // single run.
        for (int32_t offset = range.startOffset; offset < range.endOffset;) {
            TextRun run = text.RunAt(offset);
            for (char16_t character : run.characters.substr(offset - run.start, range.endOffset - offset)) {
                ++offset;
                bool counts = likeness == Likeness::Exact || (character != u' ' && character != u'\t');
                // Blanks and tabs are left out wherever they stand, not only in front: with
                // Letters, "  x = 1" and "x=1" share a key.
                if (counts) key = (key ^ (key >> 29) ^ character) * Factor;
                if (character != u'\n') continue;
                keys.push_back(std::exchange(key, Start));
                starts.push_back(offset);
            }
        }
        // After a final line feed there is no further line. Otherwise the rest is a line whose key
        // lacks the line feed, so a last "b" does not match "b\n".
        if (starts.back() == range.endOffset) return;
        keys.push_back(key);
        starts.push_back(range.endOffset);
    }
};

/// Neighbouring lines that are in both texts.
struct Match {
    int32_t oldLine;
    int32_t newLine;
    int32_t count;
};

/// Looks for the shortest way from one list of lines to another. Each step deletes a line or inserts one; lines that are the
/// same cost nothing.
class ShortestWay {
public:
    ShortestWay(std::span<const uint64_t> oldKeys, std::span<const uint64_t> newKeys) : oldKeys(oldKeys), newKeys(newKeys) {}

    /// Answers nothing when that takes too long.
    std::optional<std::vector<Match>> Find() {
        // Patience pays 1 for each place tried and 1 for each equal line passed, and is looked at
        // between rounds. With 1,000 lines in all it starts at 108,000; the places of 500 rounds
        // alone cost 125,250, so there it ends before the steps do.
        constexpr size_t MaxSteps = 500;
        int64_t patience = 100'000 + 8 * static_cast<int64_t>(oldKeys.size() + newKeys.size());
        while (reached.size() <= MaxSteps && patience > 0) {
            auto steps = static_cast<int32_t>(reached.size());
            auto& lines = reached.emplace_back(steps + 1);
            // All ways with this many steps are extended before another step is allowed, so the
            // first one to reach the end is a shortest one.
            for (int32_t deletions = 0; deletions <= steps; ++deletions) {
                Place place = Start(steps, deletions);
                int32_t first = place.oldLine;
                while (IsSame(place)) ++place.oldLine, ++place.newLine;
                patience -= place.oldLine - first + 1;
                lines[deletions] = place.oldLine;
                if (IsEnd(place)) return GoBack(steps, deletions);
            }
        }
        return std::nullopt;
    }

private:
    struct Place {
        int32_t oldLine;
        int32_t newLine;
    };

    bool IsSame(const Place& place) const {
        // A step may lead past the end of a list, so the bounds are checked before the keys are
        // read.
        return static_cast<size_t>(place.oldLine) < oldKeys.size() && static_cast<size_t>(place.newLine) < newKeys.size() &&
               oldKeys[place.oldLine] == newKeys[place.newLine];
    }
    bool IsEnd(const Place& place) const {
        return static_cast<size_t>(place.oldLine) == oldKeys.size() && static_cast<size_t>(place.newLine) == newKeys.size();
    }

    /// Whether the last step has come further by deleting a line than by inserting one.
    bool IsDeletion(int32_t steps, int32_t deletions) const {
        // The row before has only the entries 0 to steps - 1. Ways without deletions, or with
        // nothing else, have just one way to come from, and asking for the other would read
        // outside the row.
        if (deletions == 0 || deletions == steps) return deletions > 0;
        // Both ways end with the same distance between old and new line, so the higher old line is
        // further along. On a tie the insertion wins.
        return reached[steps - 1][deletions - 1] + 1 > reached[steps - 1][deletions];
    }
    /// Where the last of some steps leads, before the lines that are the same.
    Place Start(int32_t steps, int32_t deletions) const {
        int32_t oldLine = 0;
        if (steps > 0) {
            bool isDeletion = IsDeletion(steps, deletions);
            oldLine = reached[steps - 1][deletions - isDeletion] + isDeletion;
        }
        // An insertion puts the new line one ahead, a deletion one behind: with 3 steps, 1 of them
        // a deletion, the new line is the old one plus 3 - 2 = 1.
        return {oldLine, oldLine + steps - 2 * deletions};
    }

    // Walks back through the stored rows. Start tells where a step led and the row where the equal
    // lines after it ended, so the distance between them is the length of a match.
    std::vector<Match> GoBack(int32_t steps, int32_t deletions) const {
        std::vector<Match> matches;
        for (;; --steps) {
            Place start = Start(steps, deletions);
            int32_t count = reached[steps][deletions] - start.oldLine;
            if (count > 0) matches.push_back({start.oldLine, start.newLine, count});
            if (steps == 0) break;
            // This asks about the present step, so it must come before the loop takes one off.
            deletions -= IsDeletion(steps, deletions);
        }
        std::reverse(matches.begin(), matches.end());
        return matches;
    }

    std::span<const uint64_t> oldKeys;
    std::span<const uint64_t> newKeys;
    /// For each number of steps, and of deletions among them, the old line that is reached. The new one follows from that.
    std::vector<std::vector<int32_t>> reached;
};

/// The indices of lines that are there once, in the order of their keys.
std::vector<std::pair<uint64_t, int32_t>> FindSingleLines(std::span<const uint64_t> keys) {
    std::vector<std::pair<uint64_t, int32_t>> lines;
    lines.reserve(keys.size());
    for (uint64_t key : keys) lines.emplace_back(key, static_cast<int32_t>(lines.size()));
    // Sorting brings equal keys together, and a group of one is a line that is there once.
    // FindLandmarks depends on the order of keys for its merge.
    std::sort(lines.begin(), lines.end());
    auto kept = lines.begin();
    for (auto line = lines.begin(); line != lines.end();) {
        auto next = std::find_if(line, lines.end(), [&](const auto& other) { return other.first != line->first; });
        if (next - line == 1) *kept++ = *line;
        line = next;
    }
    lines.erase(kept, lines.end());
    return lines;
}

/// The longest list of lines that are there once in each text, and in the same order.
std::vector<Match> FindLandmarks(std::span<const uint64_t> oldKeys, std::span<const uint64_t> newKeys) {
    auto oldLines = FindSingleLines(oldKeys);
    auto newLines = FindSingleLines(newKeys);
    std::vector<Match> common;
    auto other = newLines.begin();
    for (const auto& [key, line] : oldLines) {
        while (other != newLines.end() && other->first < key) ++other;
        if (other != newLines.end() && other->first == key) common.push_back({line, other->second, 1});
    }
    std::sort(common.begin(), common.end(), [](const Match& a, const Match& b) { return a.oldLine < b.oldLine; });

    // Of all lists of a length, the one whose last new line comes first; each line knows the one before it.
    std::vector<int32_t> lasts;
    std::vector<int32_t> previous(common.size(), -1);
    for (int32_t index = 0; index < static_cast<int32_t>(common.size()); ++index) {
        auto place = std::lower_bound(lasts.begin(), lasts.end(), common[index].newLine,
                                      [&](int32_t last, int32_t newLine) { return common[last].newLine < newLine; });
        if (place != lasts.begin()) previous[index] = *(place - 1);
        if (place == lasts.end()) {
            lasts.push_back(index);
        } else {
            *place = index;
        }
    }
    std::vector<Match> landmarks;
    // The links lead backwards from the end of the longest list. With nothing in common there is
    // no list, and the loop does not run.
    for (int32_t index = lasts.empty() ? -1 : lasts.back(); index >= 0; index = previous[index]) {
        landmarks.push_back(common[index]);
    }
    std::reverse(landmarks.begin(), landmarks.end());
    return landmarks;
}

std::vector<Match> FindMatches(std::span<const uint64_t> oldKeys, std::span<const uint64_t> newKeys) {
    if (auto matches = ShortestWay(oldKeys, newKeys).Find()) return *matches;
    std::vector<Match> landmarks = FindLandmarks(oldKeys, newKeys);
    // An end mark without lines, so that the loop also searches what follows the last landmark.
    landmarks.push_back({static_cast<int32_t>(oldKeys.size()), static_cast<int32_t>(newKeys.size()), 0});
    std::vector<Match> matches;
    int32_t oldLine = 0;
    int32_t newLine = 0;
    for (const Match& landmark : landmarks) {
        ShortestWay between(oldKeys.subspan(oldLine, landmark.oldLine - oldLine),
                            newKeys.subspan(newLine, landmark.newLine - newLine));
        // Matches count from the start of the gap and are shifted to the whole list. A gap that
        // takes too long as well gives none, and all its lines count as different.
        for (const Match& match : between.Find().value_or(std::vector<Match>())) {
            matches.push_back({oldLine + match.oldLine, newLine + match.newLine, match.count});
        }
        matches.push_back(landmark);
        oldLine = landmark.oldLine + 1;
        newLine = landmark.newLine + 1;
    }
    return matches;
}

class Comparison {
public:
    Comparison(const StringTree& oldText, const StringTree& newText) : oldText(oldText), newText(newText) {}

    std::vector<TextDifference> Run() {
        TextRange oldRange(0, oldText.Length());
        TextRange newRange(0, newText.Length());
        // Most of a text stays, so only the lines between the first and the last change are looked at one by one.
        int32_t start = CommonStart(oldText, oldRange, newText, newRange);
        // Both ends must be reached: when one text is only the start of the other, there is still
        // a rest to report.
        if (start == oldRange.endOffset && start == newRange.endOffset) return {};
        // Whole lines are compared, so the start goes back to that of its line. All before it is
        // the same in both texts, so one offset serves both.
        start = oldText.GetLineTextRange(oldText.GetLineIndex(start)).startOffset;
        oldRange.startOffset = newRange.startOffset = start;
        int32_t end = oldRange.endOffset - CommonEnd(oldText, oldRange, newText, newRange);
        // Takes in the rest of the line and its line feed, if there is one. For "a\nbc\nd" and
        // "a\nbX\nd", 2 characters are common at the end: the end moves from 4 to 5, and both
        // ranges become 2 to 5.
        end = std::min(oldRange.endOffset, oldText.GetLineTextRange(oldText.GetLineIndex(end)).endOffset + 1);
        newRange.endOffset -= oldRange.endOffset - end;
        oldRange.endOffset = end;
        CompareLines(oldRange, newRange, Likeness::Exact);

        // Each piece costs memory and time of its own for everybody who follows the text: some take in their neighbours.
        constexpr size_t MaxCount = 22'000;
        const size_t count = differences.size();
        if (count <= MaxCount) return std::move(differences);
        std::vector<TextDifference> joined;
        for (size_t piece = 0; piece < MaxCount; ++piece) {
            // Of 33,000 pieces, the first joined one takes piece 0, the next pieces 1 and 2, and
            // so on. No group is empty, as there are more than MaxCount. The text between joined
            // pieces is the same on both sides, so the ranges still fit each other.
            const auto& first = differences[piece * count / MaxCount];
            const auto& last = differences[(piece + 1) * count / MaxCount - 1];
            joined.push_back({{first.oldRange.startOffset, last.oldRange.endOffset},
                              {first.newRange.startOffset, last.newRange.endOffset}});
        }
        return joined;
    }

private:
    void CompareLines(const TextRange& oldRange, const TextRange& newRange, Likeness likeness) {
        if (oldRange.IsZeroLength() || newRange.IsZeroLength()) return Add(oldRange, newRange);
        Lines oldLines(oldText, oldRange, likeness);
        Lines newLines(newText, newRange, likeness);
        auto matches = FindMatches(oldLines.keys, newLines.keys);
        matches.push_back({static_cast<int32_t>(oldLines.keys.size()), static_cast<int32_t>(newLines.keys.size()), 0});
        int32_t oldLine = 0;
        int32_t newLine = 0;
        for (const Match& match : matches) {
            TextRange oldPiece(oldLines.starts[oldLine], oldLines.starts[match.oldLine]);
            TextRange newPiece(newLines.starts[newLine], newLines.starts[match.newLine]);
            // Only a gap between exact matches is searched again, and then by Letters, so the
            // recursion goes one level deep at most.
            bool mayHoldIndentedLines = likeness == Likeness::Exact && (match.oldLine > oldLine || match.newLine > newLine);
            if (mayHoldIndentedLines) {
                CompareLines(oldPiece, newPiece, Likeness::Letters);
            } else if (match.oldLine - oldLine == match.newLine - newLine) {
                // With as many lines on both sides they are compared in pairs, so that equal parts
                // of each line stay out of the result.
                AddEach(oldLines, oldLine, newLines, newLine, match.oldLine - oldLine);
            } else {
                Add(oldPiece, newPiece);
            }
            // Different lines may have the same key.
            AddEach(oldLines, match.oldLine, newLines, match.newLine, match.count);
            oldLine = match.oldLine + match.count;
            newLine = match.newLine + match.count;
        }
    }

    void AddEach(const Lines& oldLines, int32_t oldLine, const Lines& newLines, int32_t newLine, int32_t count) {
        TextRange oldPiece(oldLines.starts[oldLine], oldLines.starts[oldLine + count]);
        TextRange newPiece(newLines.starts[newLine], newLines.starts[newLine + count]);
        bool isSame =
            oldPiece.Length() == newPiece.Length() && CommonStart(oldText, oldPiece, newText, newPiece) == oldPiece.Length();
        if (isSame) return;
        for (int32_t index = 0; index < count; ++index) {
            Add({oldLines.starts[oldLine + index], oldLines.starts[oldLine + index + 1]},
                {newLines.starts[newLine + index], newLines.starts[newLine + index + 1]});
        }
    }

    /// Adds what differs between two pieces, if anything does.
    void Add(TextRange oldRange, TextRange newRange) {
        int32_t start = CommonStart(oldText, oldRange, newText, newRange);
        // The common start must not end within a surrogate pair. Two characters that share their
        // first half would otherwise be cut in the middle; the common end gets the same care
        // below.
        if (start > 0 && base::IsHighSurrogate(oldText[oldRange.startOffset + start - 1])) --start;
        oldRange.startOffset += start;
        newRange.startOffset += start;
        int32_t end = CommonEnd(oldText, oldRange, newText, newRange);
        if (end > 0 && base::IsLowSurrogate(oldText[oldRange.endOffset - end])) --end;
        oldRange.endOffset -= end;
        newRange.endOffset -= end;
        if (oldRange.IsZeroLength() && newRange.IsZeroLength()) return;
        if (AddSigns(oldRange, newRange)) return;
        // Who stands at the start of a line stays there when lines come before it: they are inserted behind the line above.
        int32_t offset = oldRange.startOffset;
        // The shift below takes in the character before the piece, so that one must lie behind the
        // former piece, or the two would overlap.
        int32_t formerEnd = differences.empty() ? 0 : differences.back().oldRange.endOffset;
        bool insertsLines = oldRange.IsZeroLength() && offset > formerEnd && offset < oldText.Length() &&
                            oldText[offset - 1] == u'\n' && newText[newRange.endOffset - 1] == u'\n';
        if (insertsLines) {
            // Inserting "x\n" at 2 into "a\nb" becomes inserting "\nx" at 1, which gives the same
            // text.
            oldRange = TextRange(offset - 1);
            newRange = {newRange.startOffset - 1, newRange.endOffset - 1};
        }
        bool continuesFormer = !differences.empty() && formerEnd == oldRange.startOffset &&
                               differences.back().newRange.endOffset == newRange.startOffset;
        if (continuesFormer) {
            differences.back().oldRange.endOffset = oldRange.endOffset;
            differences.back().newRange.endOffset = newRange.endOffset;
        } else {
            differences.push_back({oldRange, newRange});
        }
    }

    /// A line that was formatted has only got or lost some signs: each is a piece, and carets stay with their letters.
    bool AddSigns(const TextRange& oldRange, const TextRange& newRange) {
        constexpr int32_t Most = 1000;
        bool isTooMuch = oldRange.Length() > Most || newRange.Length() > Most || differences.size() > size_t(Most);
        if (oldRange.IsZeroLength() || isTooMuch) return false;
        // Kept apart until the walk is through: when it fails, Add must find the differences as
        // they were and adds one piece instead.
        std::vector<TextDifference> pieces;
        int32_t place = oldRange.startOffset, newPlace = newRange.startOffset;
        while (place < oldRange.endOffset || newPlace < newRange.endOffset) {
            TextDifference piece{TextRange(place), TextRange(newPlace)};
            // Of the old signs only blanks may go, and only where the new text has none at this
            // place.
            while (place < oldRange.endOffset && oldText[place] == u' ' &&
                   (newPlace == newRange.endOffset || newText[newPlace] != u' '))
                ++place;
            // Takes in new signs up to the one that the old text has next. From "+" to " + " that
            // is the blank before the plus; in the next round the old range is at its end, and the
            // last blank follows.
            while (newPlace < newRange.endOffset && (place == oldRange.endOffset || newText[newPlace] != oldText[place])) {
                bool isLineEnd = newText[newPlace] == u'\n' && place < oldRange.endOffset;
                // A line feed may only come in once all old signs are passed, and half a surrogate
                // pair not at all, so that a piece cannot cut a pair.
                if (isLineEnd || (newText[newPlace] & 0xF800) == 0xD800) return false;
                ++newPlace;
            }
            if (newPlace == newRange.endOffset && place < oldRange.endOffset) return false;
            piece.oldRange.endOffset = place;
            piece.newRange.endOffset = newPlace;
            if (!piece.oldRange.IsZeroLength() || !piece.newRange.IsZeroLength()) pieces.push_back(piece);
            // Steps over the sign that both have, so that the next round starts behind it.
            if (place < oldRange.endOffset) ++place, ++newPlace;
        }
        differences.insert(differences.end(), pieces.begin(), pieces.end());
        return true;
    }

    const StringTree& oldText;
    const StringTree& newText;
    std::vector<TextDifference> differences;
};

}  // namespace

std::vector<TextDifference> FindDifferences(const StringTree& oldText, const StringTree& newText) {
    return Comparison(oldText, newText).Run();
}

}  // namespace veltramond::text
