/*
 * Gives access to one version of a text: substrings, positions, readers and new changes. The tree
 * has a single line feed for each line end, and other line terminators appear only in the strings
 * handed out, so offsets don't depend on them. Offsets and positions beyond the text are clamped,
 * while -1 and the empty position stand for each other.
 */
#include "text/model/text_snapshot.h"

#include "text/model/text_change.h"

namespace veltramond::text {

TextSnapshot::TextSnapshot(base::Ref<TextVersion> version, StringTree textData, std::optional<std::u16string> headerText,
                           std::optional<std::u16string> footerText)
    : version(std::move(version)),
      textData(std::move(textData)),
      headerText(std::move(headerText)),
      footerText(std::move(footerText)) {}

base::Ref<TextSnapshot> TextSnapshot::Self() const {
    // The methods here are const, yet what they hand out holds a counted reference to this
    // snapshot.
    return RefTo(const_cast<TextSnapshot*>(this));
}

std::u16string TextSnapshot::GetText(LineTerminator lineTerminator) const {
    return GetSubstring(TextRange(), lineTerminator);
}

std::u16string TextSnapshot::GetSubstring(const text::TextRange& textRange, LineTerminator lineTerminator) const {
    std::u16string text = textData.ToString(textRange.FirstOffset(), textRange.LastOffset());
    if (lineTerminator == LineTerminator::Newline) return text;
    if (lineTerminator == LineTerminator::CarriageReturn) {
        std::replace(text.begin(), text.end(), u'\n', u'\r');
        return text;
    }
    // Widened in place, from the end on.
    size_t from = text.size();
    // "a\nb" grows from 3 to 4 characters: b moves to 3, the line feed to 2, and a carriage return
    // goes to 1. There both indexes meet, and the rest is already in place.
    text.resize(text.size() + std::count(text.begin(), text.end(), u'\n'));
    for (size_t to = text.size(); to > from;) {
        text[--to] = text[--from];
        if (text[to] == u'\n') text[--to] = u'\r';
    }
    return text;
}

TextSnapshotLineCollection TextSnapshot::Lines() const {
    return TextSnapshotLineCollection(Self());
}

TextPosition TextSnapshot::OffsetToPosition(int32_t offset) const {
    // Must come before the clamping, which would turn -1 into the start of the text.
    if (offset == -1) return TextPosition::Empty;
    offset = std::clamp(offset, 0, Length());
    int32_t line = textData.GetLineIndex(offset);
    return {line, offset - textData.GetLineTextRange(line).startOffset};
}

int32_t TextSnapshot::PositionToOffset(const TextPosition& position) const {
    if (position.IsEmpty()) return -1;
    // The number of line feeds is also the index of the last line, so a line too far down becomes
    // the last one. In a line of 4 characters, character 9 becomes 4.
    auto line = textData.GetLineTextRange(std::min(position.line, textData.LineFeedCount()));
    return line.startOffset + std::min(position.character, line.Length());
}

TextPositionRange TextSnapshot::TextRangeToPositionRange(const text::TextRange& textRange) const {
    // Each end is converted by itself, so a range that runs backwards keeps its direction.
    return {OffsetToPosition(textRange.startOffset), OffsetToPosition(textRange.endOffset)};
}

TextRange TextSnapshot::PositionRangeToTextRange(const TextPositionRange& positionRange) const {
    return {PositionToOffset(positionRange.startPosition), PositionToOffset(positionRange.endPosition)};
}

TextSnapshotRange TextSnapshot::SnapshotRange() const {
    return {Self(), TextRange()};
}

StringTreeWalker TextSnapshot::GetBufferReader(int32_t offset) const {
    // Here -1 means the start of the text, as the offset is clamped before it is converted.
    offset = std::clamp(offset, 0, Length());
    return {textData, OffsetToPosition(offset), offset};
}

std::unique_ptr<ITextBufferReader> TextSnapshot::GetMergedBufferReader() const {
    auto reader = std::make_unique<StringTreeWalker>(textData);
    std::u16string header = headerText.value_or(u"");
    std::u16string footer = footerText.value_or(u"");
    // An empty header or footer counts as none, and without both the plain reader will do.
    if (header.empty() && footer.empty()) return reader;
    return std::make_unique<WrappedTextBufferReader>(std::move(reader), std::move(header), std::move(footer));
}

base::Ref<TextChange> TextSnapshot::CreateTextChange(const TextChangeType& type) const {
    return CreateTextChange(type, {});
}

base::Ref<TextChange> TextSnapshot::CreateTextChange(const TextChangeType& type, const TextChangeOptions& options) const {
    return base::Make<TextChange>(Self(), type, options);
}

}  // namespace veltramond::text
