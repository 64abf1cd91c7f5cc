#pragma once

#include "veltramond/editor/view/lines/spacer_tags.h"
#include "veltramond/text/lexing/tagging/tag_range.h"

#include <string>
#include <vector>

namespace veltramond::ui {
struct TextSpacer;
}

namespace veltramond::editor {

/// The characters that a stretch of a document shows: without hidden text, and with one for each gap. It knows which
/// character stands for which offset, and follows the document when text before it changes.
class LayoutText {
public:
    using Spacer = text::TagSnapshotRange<IIntraTextSpacerTag>;

    /// A spacer on exactly a hidden range stands in its place. The others lie in front of their range, if that is visible.
    LayoutText(const text::TextSnapshotRange& snapshotRange, std::vector<text::TextRange> hiddenRanges,
               std::vector<Spacer> spacers);

    const Ref<text::TextSnapshot>& Snapshot() const { return snapshot; }
    const text::TextRange& TextRange() const { return textRange; }
    /// In characters.
    int Length() const { return length; }

    /// Both take places outside the text as its ends. Hidden text is where its spacer starts, or would.
    int ToCharacterIndex(int32_t offset) const;
    int32_t ToOffset(int characterIndex) const;

    /// The text of some characters, and the gaps in it by their places there.
    std::u16string GetText(int characterIndex, int characterCount, std::vector<ui::TextSpacer>& gaps) const;
    /// What of the document can be seen between two characters.
    std::vector<text::TextRange> GetVisibleRanges(int characterIndex, int characterCount) const;

    struct Gap {
        int characterIndex;
        Spacer spacer;
    };
    /// In their order.
    std::vector<Gap> GetGaps(int characterIndex, int characterCount) const;
    /// Where the visible text starts; behind hidden text for which nothing is shown.
    int32_t VisibleStartOffset() const;

    /// Text in front of this one has become longer by so much.
    void MoveTo(const Ref<text::TextSnapshot>& newSnapshot, int32_t offsetDelta);

private:
    /// Text that is shown, or one gap.
    struct Part {
        int32_t offset;
        /// Of a gap, what it stands for.
        int32_t textLength;
        int characterIndex;
        /// -1 for text.
        int spacerIndex;

        bool IsText() const { return spacerIndex < 0; }
        int CharacterCount() const { return IsText() ? textLength : 1; }
        int EndIndex() const { return characterIndex + CharacterCount(); }
    };

    void AddText(int32_t start, int32_t end);
    void AddGap(int32_t offset, int32_t hiddenLength, int spacerIndex);
    std::vector<Part>::const_iterator FindPart(int characterIndex) const;
    template <class Function>
    void ForEachPart(int characterIndex, int characterCount, const Function& function) const;

    Ref<text::TextSnapshot> snapshot;
    text::TextRange textRange;
    int length = 0;
    std::vector<Spacer> spacers;
    std::vector<Part> parts;
};

}  // namespace veltramond::editor
