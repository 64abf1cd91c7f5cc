/*
 * Collects what is to replace the white space between tokens and applies it as one change. Ranges
 * and edits refer to the snapshot as it was at the start, and both are walked in ascending order:
 * CanEditBefore only moves forward, while MoveWithLine and QueueJoined rely on the order in which
 * Replace was called. Edits hold views, either of the caller's text or of the strings kept in
 * newLines.
 */
#include "veltramond/languages/shared/white_space_edits.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>

namespace veltramond::languages {
namespace {

using text::TextRange;

// With four columns a level, all levels from 100 on stand at column 400.
constexpr int32_t WidestIndentation = 400;
/// Up to so many, edits stay apart. More are joined, until each covers that much of the text.
constexpr size_t MostEdits = 20'000;
constexpr int32_t JoinedEditLength = 4'000;

// Catches null before the reader is asked for. The member snapshot is declared before characters,
// so it is already set when this runs.
const text::TextSnapshot& Checked(const base::Ref<text::TextSnapshot>& snapshot) {
    if (!snapshot) throw base::ArgumentNullException(u"snapshot");
    return *snapshot;
}

}  // namespace

WhiteSpaceEdits::WhiteSpaceEdits(base::Ref<text::TextSnapshot> textSnapshot,
                                 const text::ITextPositionRangeCollection& selection, text::TextFormatMode mode)
    : snapshot(std::move(textSnapshot)), characters(Checked(snapshot).GetBufferReader()) {
    auto document = snapshot->Document();
    tabSize = snapshot->TabSize();
    convertsTabs = document && document->AutoConvertTabsToSpaces();
    if (mode == text::TextFormatMode::All) {
        ranges.push_back(snapshot->TextRange());
        return;
    }
    for (int32_t i = 0; i < selection.Count(); ++i) {
        TextRange range = snapshot->PositionRangeToTextRange(selection[i]);
        ranges.emplace_back(range.FirstOffset(), range.LastOffset());
    }
    // CanEditBefore passes each range once, so they must ascend.
    std::ranges::sort(ranges, {}, &TextRange::startOffset);
}

// Both ends count as inside. With ranges 5 to 9 and 20 to 30, offset 9 is accepted; 12 drops the
// first range for good and is refused.
bool WhiteSpaceEdits::CanEditBefore(int32_t offset) {
    while (!IsDone() && ranges[nextRange].endOffset < offset) ++nextRange;
    return !IsDone() && ranges[nextRange].startOffset <= offset;
}

std::u16string_view WhiteSpaceEdits::NewLineAt(int32_t indentAmount, int32_t emptyLineCount) {
    indentAmount = std::clamp(indentAmount, 0, WidestIndentation);
    // Elements of a map stay where they are when others are added, so views handed out earlier
    // remain valid. A text holds at least one line break, hence an empty one is new.
    std::u16string& text = newLines[{indentAmount, emptyLineCount}];
    if (text.empty()) {
        text.assign(static_cast<size_t>(emptyLineCount) + 1, u'\n');
        text += text::StringHelper::GetIndentText(convertsTabs, tabSize, indentAmount);
    }
    return text;
}

void WhiteSpaceEdits::Replace(const TextRange& whiteSpace, std::u16string_view text) {
    characters.SetOffset(whiteSpace.startOffset);
    bool isThere = whiteSpace.Length() == std::ssize(text) &&
                   std::ranges::all_of(text, [&](char16_t character) { return characters.Read() == character; });
    if (!isThere) edits.push_back({whiteSpace, text});
}

void WhiteSpaceEdits::MoveLines(const TextRange& range, int32_t distance) {
    if (distance == 0) return;
    characters.SetOffset(range.startOffset);
    while (characters.ReadThrough(u'\n', range.endOffset)) {
        // The range to replace starts at the line break itself, because NewLineAt supplies one
        // too. A tab goes to the next stop: with a tab size of 4, a blank and a tab make column 4.
        int32_t start = characters.Offset() - 1, column = 0;
        while (characters.Peek() == u' ' || characters.Peek() == u'\t')
            column += characters.Read() == u'\t' ? tabSize - column % tabSize : 1;
        int32_t end = characters.Offset();
        if (characters.Peek() != u'\n') Replace({start, end}, NewLineAt(column + distance));
        // Replace moves the same reader, back to the line break if the lengths differ. Reading on
        // from there would find this line again without end.
        characters.SetOffset(end);
    }
}

void WhiteSpaceEdits::MoveWithLine(const TextRange& range) {
    auto lines = snapshot->Lines();
    int32_t index = lines.IndexOf(range.startOffset);
    if (lines.IndexOf(range.endOffset) == index) return;
    auto line = lines[index];
    int32_t formerIndent = line.IndentAmount(), indent = formerIndent;
    for (auto edit = edits.rbegin(); edit != edits.rend() && edit->range.endOffset >= line.StartOffset(); ++edit) {
        size_t lineBreak = edit->text.rfind(u'\n');
        // An edit with a line break, or one at the start of the text, decides the indentation by
        // what follows its last break. Without a break, npos + 1 is 0 and the whole text counts.
        // If a line goes from 4 columns to 2, the range moves by -2.
        if (lineBreak != edit->text.npos || edit->range.startOffset == 0) {
            indent = text::StringHelper::GetIndentAmount(edit->text.substr(lineBreak + 1), tabSize);
            break;
        }
        if (edit->range.startOffset >= line.StartOffset()) continue;
        // The line has been joined with the one before.
        line = lines[lines.IndexOf(edit->range.startOffset)];
        indent = line.IndentAmount();
    }
    MoveLines(range, indent - formerIndent);
}

void WhiteSpaceEdits::Apply() {
    if (edits.empty()) return;
    auto change = snapshot->CreateTextChange(
        text::TextChangeTypes::AutoFormat,
        {.checkReadOnly = true, .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly, .retainSelection = true});
    if (edits.size() > MostEdits) {
        QueueJoined(*change);
    } else {
        for (const auto& edit : edits) change->ReplaceText(edit.range, edit.text);
    }
    change->Apply();
}

void WhiteSpaceEdits::QueueJoined(text::TextChange& change) const {
    for (size_t i = 0; i < edits.size();) {
        TextRange joined = edits[i].range;
        std::u16string text(edits[i].text);
        // An edit from 10 to 12 takes in one that ends at 3001, but one that ends at 4012 begins
        // the next group. The text in between is copied unchanged.
        for (++i; i < edits.size() && edits[i].range.endOffset - joined.startOffset <= JoinedEditLength; ++i) {
            text += snapshot->GetSubstring({joined.endOffset, edits[i].range.startOffset}, text::LineTerminator::Newline);
            text += edits[i].text;
            joined.endOffset = edits[i].range.endOffset;
        }
        change.ReplaceText(joined, text);
    }
}

}  // namespace veltramond::languages
