/*
 * Reads an unchanging text through its string tree, and carries selections over from other
 * versions of it. Offsets and positions are converted into each other by the tree's line index. A
 * selection is translated by way of offsets: positions become a text range, TextRange::Translate
 * moves it, and the result becomes positions again. What offsets can't express, such as virtual
 * space, is taken from the old positions and put back at the end.
 */
#include "veltramond/text/model/text_snapshot.h"

#include "veltramond/base/character_boundaries.h"
#include "veltramond/base/invariant.h"
#include "veltramond/text/model/text_change.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

TextSnapshot::TextSnapshot(base::Ref<TextVersion> version, StringTree textData, std::optional<std::u16string> headerText,
                           std::optional<std::u16string> footerText)
    : version(std::move(version)),
      textData(std::move(textData)),
      headerText(std::move(headerText)),
      footerText(std::move(footerText)) {
    // The parameters have the names of the fields and are moved from by now, so the check has to
    // go through this.
    INVARIANT(this->version->Length() == this->textData.Length());
}

base::Ref<TextSnapshot> TextSnapshot::Self() const {
    // The methods that hand out references to this snapshot are const, but a Ref<TextSnapshot>
    // takes a pointer that is not.
    return RefTo(const_cast<TextSnapshot*>(this));
}

std::u16string TextSnapshot::GetText(LineTerminator lineTerminator) const {
    return GetSubstring(TextRange(), lineTerminator);
}

// Within the class, TextRange is the method that gives the whole text, so the type needs its
// namespace. A backward range yields its text in reading order.
std::u16string TextSnapshot::GetSubstring(const text::TextRange& textRange, LineTerminator lineTerminator) const {
    std::u16string text = textData.ToString(textRange.FirstOffset(), textRange.LastOffset());
    if (lineTerminator == LineTerminator::Newline) return text;
    if (lineTerminator == LineTerminator::CarriageReturn) {
        std::replace(text.begin(), text.end(), u'\n', u'\r');
        return text;
    }
    // Widened in place, from the end on.
    size_t from = text.size();
    text.resize(text.size() + std::count(text.begin(), text.end(), u'\n'));
    // The gap between the two indexes is the number of carriage returns still to be written, so no
    // unread character is overwritten. For "a\nb" they begin at 4 and 3, and meet at 1, where the
    // rest is already in place.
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
    // Tested before the clamping, which would make it the position of offset 0.
    if (offset == -1) return TextPosition::Empty;
    offset = std::clamp(offset, 0, Length());
    int32_t line = textData.GetLineIndex(offset);
    return {line, offset - textData.GetLineTextRange(line).startOffset};
}

int32_t TextSnapshot::PositionToOffset(const TextPosition& position) const {
    if (position.IsEmpty()) return -1;
    auto line = textData.GetLineTextRange(std::min(position.line, textData.LineFeedCount()));
    return line.startOffset + std::min(position.character, line.Length());
}

TextPositionRange TextSnapshot::TextRangeToPositionRange(const text::TextRange& textRange) const {
    return {OffsetToPosition(textRange.startOffset), OffsetToPosition(textRange.endOffset)};
}

TextRange TextSnapshot::PositionRangeToTextRange(const TextPositionRange& positionRange) const {
    return {PositionToOffset(positionRange.startPosition), PositionToOffset(positionRange.endPosition)};
}

namespace {

/// How far a position lies beyond the text: lines below the last one, or characters behind the end of its line.
struct VirtualSpace {
    int32_t lines = 0;
    int32_t characters = 0;

    VirtualSpace(const StringTree& text, const TextPosition& position) {
        lines = std::max(0, position.line - text.LineFeedCount());
        // Below the last line there are no characters to be beyond of.
        int32_t length = lines > 0 ? 0 : text.GetLineTextRange(position.line).Length();
        characters = std::max(0, position.character - length);
    }

    TextPosition Beyond(const TextPosition& position) const {
        if (lines > 0) return {position.line + lines, characters};
        return {position.line, position.character + characters};
    }
};

}  // namespace

TextPositionRange TextSnapshot::TranslatePositionRange(const TextPositionRange& positionRange,
                                                       const TextSnapshot& fromSnapshot,
                                                       TextRangeTrackingModes trackingModes) const {
    auto toOffset = [&](const TextPosition& position) {
        // PositionToOffset would put such a position somewhere in the last line, by its column. It
        // has to follow the end of the text.
        bool isBelowText = position.line > fromSnapshot.textData.LineFeedCount();
        return isBelowText ? fromSnapshot.Length() : fromSnapshot.PositionToOffset(position);
    };
    text::TextRange textRange(toOffset(positionRange.startPosition), toOffset(positionRange.endPosition));
    TextPositionRange moved =
        TextRangeToPositionRange(text::TextRange::Translate(*fromSnapshot.version, *version, textRange, trackingModes));
    // Translate gives a normalized range, so a backward selection is turned round again. This has
    // to precede the calls of finish, which pair each old end with its new one.
    if (!textRange.IsNormalized()) std::swap(moved.startPosition, moved.endPosition);
    auto finish = [&](const TextPosition& former, TextPosition& position) {
        position = VirtualSpace(fromSnapshot.textData, former).Beyond(position);
        position.hasFarAffinity = former.hasFarAffinity;
    };
    finish(positionRange.startPosition, moved.startPosition);
    finish(positionRange.endPosition, moved.endPosition);
    return moved;
}

base::Ref<ITextPositionRangeCollection> TextSnapshot::TranslatePositionRanges(
    const ITextPositionRangeCollection& positionRanges, const TextSnapshot& fromSnapshot,
    TextRangeTrackingModes trackingModes) const {
    std::vector<TextPositionRange> moved;
    for (int32_t index = 0; index < positionRanges.Count(); ++index)
        moved.push_back(TranslatePositionRange(positionRanges[index], fromSnapshot, trackingModes));
    // One result for each range in the same order, even where two have become equal, so the
    // primary index still fits.
    return base::Make<TextPositionRangeSnapshot>(std::move(moved), positionRanges.PrimaryIndex(), positionRanges.IsBlock());
}

TextSnapshotRange TextSnapshot::SnapshotRange() const {
    return {Self(), TextRange()};
}

TextRange TextSnapshot::GetCharacterTextRange(int32_t offset) const {
    constexpr int32_t LongestCharacter = 64;
    // Most offsets are settled by this one character, without copying any text. The order of the
    // tests matters: the tree is read only at offsets within the text.
    if (offset <= 0 || offset >= Length() || !base::MayContinueCharacter(textData[offset])) return text::TextRange(offset);
    int32_t first = std::max(0, offset - LongestCharacter);
    std::u16string around = textData.ToString(first, std::min(Length(), offset + LongestCharacter));
    int32_t start = first + base::CharacterStart(around, offset - first);
    if (start == offset) return text::TextRange(offset);
    // Indexes into the copied window become offsets by adding its start. At offset 100 the window
    // begins at 36, so a character that starts at its index 62 starts at 98.
    return {start, first + base::NextCharacter(around, offset - first)};
}

StringTreeWalker TextSnapshot::GetBufferReader(int32_t offset) const {
    offset = std::clamp(offset, 0, Length());
    return {textData, OffsetToPosition(offset), offset};
}

std::unique_ptr<ITextBufferReader> TextSnapshot::GetMergedBufferReader() const {
    auto reader = std::make_unique<StringTreeWalker>(textData);
    std::u16string header = headerText.value_or(u"");
    std::u16string footer = footerText.value_or(u"");
    // An absent header or footer counts the same as an empty one.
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
