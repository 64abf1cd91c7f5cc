#pragma once

#include "veltramond/base/type.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/model/text_change_types.h"
#include "veltramond/text/model/text_snapshot_line.h"
#include "veltramond/text/model/text_snapshot_range.h"
#include "veltramond/text/model/text_version.h"

#include <memory>
#include <optional>
#include <string>

namespace veltramond::text {

class ITextPositionRangeCollection;
class TextChange;
class TextSnapshotReader;
struct TextChangeOptions;
struct TextStatistics;

/// The text of a document at one version. It never changes, and any thread may read it as long as it likes, also when the
/// document is gone. Lines end at line feeds alone; other line ends are made on the way out.
class TextSnapshot final : public base::Object {
    CLASS(TextSnapshot, base::Object)
public:
    /// Made by documents. Header and footer are hidden texts around the document's own, for its parser.
    TextSnapshot(base::Ref<TextVersion> version, StringTree textData, std::optional<std::u16string> headerText = {},
                 std::optional<std::u16string> footerText = {});

    /// Null when the document is gone.
    base::Ref<TextDocument> Document() const { return version->Document(); }
    const base::Ref<TextVersion>& Version() const { return version; }
    /// The document's, or the one it had last.
    int32_t TabSize() const { return version->TabSize(); }
    const std::optional<std::u16string>& HeaderText() const { return headerText; }
    const std::optional<std::u16string>& FooterText() const { return footerText; }

    // The text.
    int32_t Length() const { return textData.Length(); }
    bool HasContent() const { return Length() > 0; }
    /// The null character behind the end.
    char16_t operator[](int32_t index) const { return index >= Length() ? u'\0' : textData[index]; }
    std::u16string Text() const { return GetText(LineTerminator::CarriageReturnNewline); }
    std::u16string GetText(LineTerminator lineTerminator) const;
    std::u16string GetSubstring(const text::TextRange& textRange,
                                LineTerminator lineTerminator = LineTerminator::CarriageReturnNewline) const;
    std::u16string GetSubstring(int32_t offset, int32_t length,
                                LineTerminator lineTerminator = LineTerminator::CarriageReturnNewline) const {
        return GetSubstring({offset, offset + length}, lineTerminator);
    }
    /// The text itself, shared.
    const StringTree& TextData() const { return textData; }

    // Lines and positions. TextPosition::Empty stands for the offset -1.
    TextSnapshotLineCollection Lines() const;
    TextPosition OffsetToPosition(int32_t offset) const;
    /// Lines and characters beyond the end are clamped.
    int32_t PositionToOffset(const TextPosition& position) const;
    TextPositionRange TextRangeToPositionRange(const text::TextRange& textRange) const;
    text::TextRange PositionRangeToTextRange(const TextPositionRange& positionRange) const;
    /// The place in this text of what is selected in another version of it. The range keeps its direction, and an end in
    /// virtual space stays as far beyond the text.
    TextPositionRange TranslatePositionRange(const TextPositionRange& positionRange, const TextSnapshot& fromSnapshot,
                                             TextRangeTrackingModes trackingModes) const;
    base::Ref<ITextPositionRangeCollection> TranslatePositionRanges(const ITextPositionRangeCollection& positionRanges,
                                                                    const TextSnapshot& fromSnapshot,
                                                                    TextRangeTrackingModes trackingModes) const;

    text::TextRange TextRange() const { return {0, Length()}; }
    TextSnapshotRange SnapshotRange() const;

    // Reading. Offsets are clamped to the text.
    /// The plain cursor, for lexers and whatever else reads many characters.
    StringTreeWalker GetBufferReader(int32_t offset = 0) const;
    /// Knows words, lines and tokens as well.
    TextSnapshotReader GetReader(int32_t offset) const;
    /// Header, text and footer as one text.
    std::unique_ptr<ITextBufferReader> GetMergedBufferReader() const;

    /// What a reader takes for one character, a letter with its accents or a whole emoji, around an offset within it. Empty
    /// where the offset stands between two.
    text::TextRange GetCharacterTextRange(int32_t offset) const;
    /// The word at an offset, as the document's language sees it.
    text::TextRange GetWordTextRange(int32_t offset) const;
    std::u16string GetWordText(int32_t offset) const { return GetSubstring(GetWordTextRange(offset)); }
    TextStatistics GetTextStatistics() const;

    /// An empty change, to be filled and applied.
    base::Ref<TextChange> CreateTextChange(const TextChangeType& type) const;
    base::Ref<TextChange> CreateTextChange(const TextChangeType& type, const TextChangeOptions& options) const;

private:
    base::Ref<TextSnapshot> Self() const;

    base::Ref<TextVersion> version;
    StringTree textData;
    std::optional<std::u16string> headerText;
    std::optional<std::u16string> footerText;
};

}  // namespace veltramond::text
