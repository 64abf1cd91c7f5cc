/*
 * Gives rows their shared behaviour, worked out from the offsets, positions and kind of line end
 * that each subclass reports. Both setters end in Replace, which makes one change on the row's own
 * snapshot and applies it at once. Steps to a neighbour are left to the view.
 */
#include "veltramond/editor/view/lines/view_line.h"

#include "veltramond/editor/view/text_view.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>

namespace veltramond::editor {

text::TextPosition ITextViewLine::EndPositionIncludingLineTerminator() const {
    text::TextPosition position = EndPosition();
    // A line break counts as one character on the same line: an end at character 5 becomes 6, not
    // the start of the next line.
    if (HasHardLineBreak()) ++position.character;
    return position;
}

text::TextPosition ITextViewLine::MaxPosition() const {
    // The end of a wrapped row is also where the next row goes on, so there is no virtual space
    // behind it.
    bool isWrappedAtEnd = !HasHardLineBreak() && !IsLastLine();
    return isWrappedAtEnd ? EndPosition() : text::TextPosition{EndPosition().line, text::TextPosition::MaxCharacter};
}

bool ITextViewLine::IsLastLine() const {
    // A hard break at the very end of the text still opens an empty line below, so the row before
    // it is not the last.
    return !HasHardLineBreak() && EndOffset() == Snapshot()->Length();
}

int ITextViewLine::TabStopLevel() const {
    // Only whole levels count: 7 columns at a tab size of 4 are level 1. The lower bound of 1
    // keeps the division from failing.
    return IndentAmount() / std::max(1, Snapshot()->TabSize());
}

void ITextViewLine::SetText(std::u16string_view value) const {
    Replace(text::TextChangeTypes::TextReplacement, TextRange(), value, false);
}

void ITextViewLine::SetTabStopLevel(int value) const {
    auto document = Snapshot()->Document();
    int tabSize = Snapshot()->TabSize();
    std::u16string indentation = text::StringHelper::GetIndentText(document && document->AutoConvertTabsToSpaces(), tabSize,
                                                                   std::max(0, value) * tabSize);
    // Just the leading whitespace is replaced, so the text behind it stays as it is.
    Replace(text::TextChangeTypes::AutoIndent, {StartOffset(), FirstNonWhitespaceOffset()}, indentation, true);
}

void ITextViewLine::Replace(const text::TextChangeType& type, const text::TextRange& textRange, std::u16string_view newText,
                            bool retainsSelection) const {
    // A virtual line has the offsets of the document's end, so without this check the new text
    // would be appended there.
    if (IsVirtualLine()) return;
    auto view = std::static_pointer_cast<TextView>(View().shared_from_this());
    auto change = Snapshot()->CreateTextChange(type, {.retainSelection = retainsSelection, .source = view});
    change->ReplaceText(textRange, newText);
    change->Apply();
}

Ref<ITextViewLine> ITextViewLine::PreviousLine() const {
    return View().GetViewLine(*this, -1);
}

Ref<ITextViewLine> ITextViewLine::NextLine() const {
    return View().GetViewLine(*this, 1, IsVirtualLine());
}

}  // namespace veltramond::editor
