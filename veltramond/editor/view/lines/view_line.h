#pragma once

#include "veltramond/editor/view/lines/spacer_tags.h"
#include "veltramond/editor/view/lines/text_bounds.h"
#include "veltramond/text/lexing/tagging/tag_range.h"
#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_range.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace veltramond::editor {

class TextView;

/// What has become of a line, as listeners of the view's layout were last told.
enum class TextViewLineChange { None = 0, AddedOrUpdated = 1, Translated = 2, Removed = 3 };
enum class TextViewLineVisibility { Hidden = 0, FullyVisible = 1, PartiallyVisible = 2 };

/// How a place becomes a position.
enum class LocationToPositionAlgorithm {
    /// The nearest edge between characters; beyond the text, its end.
    BestFit = 0,
    /// The character below the place; beyond the text, its end.
    Block = 1,
    /// The character below the place, or none.
    Absolute = 2,
};

/// One row of text on the screen: a document line, a part of one that is wrapped, or several joined by collapsed regions.
///
/// Offsets and positions count the document's characters. Character indices count what the row shows, from 0 at its start:
/// hidden text has none, and each gap that a spacer opens has one. From CharacterCount on they lie in virtual space, where
/// each is as wide as a blank. Places are in text-area coordinates: unzoomed, with x from the start of the lines and y from
/// the top of what is in view. Whatever lies outside a line is moved to its nearest end.
///
/// Any number may hold a line, but only as long as its view lives. The line follows the document as long as the view knows
/// it.
class ITextViewLine {
public:
    virtual ~ITextViewLine() = default;

    virtual TextView& View() const = 0;
    virtual const Ref<text::TextSnapshot>& Snapshot() const = 0;

    // The text
    virtual int32_t StartOffset() const = 0;
    virtual int32_t EndOffset() const = 0;
    virtual int32_t EndOffsetIncludingLineTerminator() const = 0;
    text::TextRange TextRange() const { return {StartOffset(), EndOffset()}; }
    text::TextRange TextRangeIncludingLineTerminator() const { return {StartOffset(), EndOffsetIncludingLineTerminator()}; }
    text::TextSnapshotRange SnapshotRange() const { return {Snapshot(), TextRange()}; }
    text::TextSnapshotRange SnapshotRangeIncludingLineTerminator() const {
        return {Snapshot(), TextRangeIncludingLineTerminator()};
    }
    /// The parts that no collapsed region hides.
    virtual std::vector<text::TextSnapshotRange> VisibleSnapshotRanges() const = 0;

    virtual text::TextPosition StartPosition() const = 0;
    virtual text::TextPosition EndPosition() const = 0;
    text::TextPosition EndPositionIncludingLineTerminator() const;
    text::TextPositionRange PositionRange() const { return {StartPosition(), EndPosition()}; }
    /// The last position that a caret can have here: the end of a wrapped row, else as far as virtual space reaches.
    text::TextPosition MaxPosition() const;
    /// Behind the collapsed region that the line starts in, if there is one.
    virtual text::TextPosition VisibleStartPosition() const { return StartPosition(); }

    // What kind of line it is
    virtual bool HasHardLineBreak() const = 0;
    bool IsFirstLine() const { return StartOffset() == 0 && !IsVirtualLine(); }
    /// Whether the document ends here.
    bool IsLastLine() const;
    /// Whether it continues the document line of the row above.
    virtual bool IsWrapped() const { return false; }
    /// A line below the end of the document, without text.
    virtual bool IsVirtualLine() const { return false; }

    // Its place
    /// With the gaps above and below the text.
    virtual Rect Bounds() const = 0;
    virtual Rect TextBounds() const = 0;
    /// From the top of the text.
    virtual double Baseline() const = 0;
    virtual TextViewLineVisibility Visibility() const = 0;
    virtual TextViewLineChange Change() const = 0;
    /// How far it moved down then.
    virtual double TranslationY() const = 0;

    // Characters
    /// Without the line break.
    virtual int CharacterCount() const = 0;
    virtual int OffsetToCharacterIndex(int32_t offset) const = 0;
    virtual int32_t CharacterIndexToOffset(int characterIndex) const = 0;
    virtual int PositionToCharacterIndex(const text::TextPosition& position) const = 0;
    virtual text::TextPosition CharacterIndexToPosition(int characterIndex) const = 0;
    /// Whether there is no text. The line break is text unless it counts as virtual.
    virtual bool IsVirtualCharacter(int characterIndex, bool isLineTerminatorVirtual) const = 0;

    // From text to places
    virtual editor::TextBounds GetCharacterBounds(int32_t offset) const = 0;
    virtual editor::TextBounds GetCharacterBounds(const text::TextPosition& position) const = 0;
    /// The column in blanks, tabs expanded.
    virtual int GetCharacterColumn(int32_t offset) const = 0;
    virtual int GetCharacterColumn(const text::TextPosition& position) const = 0;
    /// What to paint for a range, one box for each run of one direction. A line break in it shows as one blank.
    virtual std::vector<editor::TextBounds> GetTextBounds(const text::TextRange& textRange) const = 0;
    /// The same for a range that may reach into virtual space.
    virtual std::vector<editor::TextBounds> GetTextBounds(const text::TextPositionRange& positionRange) const = 0;

    // From places to text
    /// -1 for none.
    virtual int LocationToCharacterIndex(double x, LocationToPositionAlgorithm algorithm) const = 0;
    /// Empty for none. Virtual space counts when the control's settings say so, or when it is forced.
    virtual text::TextPosition LocationToPosition(double x, LocationToPositionAlgorithm algorithm,
                                                  bool forceVirtualSpace = false) const = 0;

    // Gaps
    using IntraTextSpacer = text::TagSnapshotRange<IIntraTextSpacerTag>;
    using IntraLineSpacer = text::TagSnapshotRange<IIntraLineSpacerTag>;
    virtual std::vector<IntraTextSpacer> IntraTextSpacers() const { return {}; }
    virtual std::vector<IntraLineSpacer> IntraLineSpacers() const { return {}; }
    /// The gap that has this character index; without a tag when there is none.
    virtual IntraTextSpacer GetIntraTextSpacerTag(int /*characterIndex*/) const { return {}; }
    /// Empty when the line has no gap with that key.
    virtual editor::TextBounds GetIntraTextSpacerBounds(const Value& /*tagKey*/) const { return {}; }

    // Indentation
    virtual int FirstNonWhitespaceCharacterIndex() const = 0;
    int32_t FirstNonWhitespaceOffset() const { return CharacterIndexToOffset(FirstNonWhitespaceCharacterIndex()); }
    bool IsPureWhitespace() const { return FirstNonWhitespaceCharacterIndex() >= CharacterCount(); }
    /// In blanks, tabs expanded.
    int IndentAmount() const { return GetCharacterColumn(FirstNonWhitespaceOffset()); }
    int TabStopLevel() const;

    // Editing. Each is one change of the document, and does nothing to a line without text.
    void SetText(std::u16string_view value) const;
    /// Gives the line the tabs or spaces that the document indents with.
    void SetTabStopLevel(int value) const;

    // Its neighbours, wherever they are. At the ends of the document, the line itself.
    Ref<ITextViewLine> PreviousLine() const;
    Ref<ITextViewLine> NextLine() const;

private:
    void Replace(const text::TextChangeType& type, const text::TextRange& textRange, std::u16string_view newText,
                 bool retainsSelection) const;
};

}  // namespace veltramond::editor
