#pragma once

#include "veltramond/platform/controls/text_boundaries.h"
#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/property_metadata.h"

#include <string>
#include <vector>

namespace veltramond::platform {

class AutomationPeer;

/// What was put in place of a part of a text. Of long texts, the beginning.
struct TextReplacement {
    static constexpr int MaximumLength = 10'000;

    int start = 0;
    std::u16string removed;
    std::u16string inserted;

    bool IsEmpty() const { return removed.empty() && inserted.empty(); }
};

/// Answers questions about places in a text by their offsets, as screen readers ask them, beside ITextProvider and its
/// ranges. A peer derives from it. Nothing is copied but what was asked for.
///
/// Offsets count UTF-16 units, a line break is one of them. Whoever asks keeps them within the text.
class ITextContentProvider {
public:
    virtual ~ITextContentProvider() = default;

    virtual int TextLength() const = 0;
    virtual std::u16string TextIn(TextSpan span) const = 0;
    virtual bool IsMultiLine() const = 0;
    /// What a reader sees as one line around an offset, with its line break.
    virtual TextSpan LineAt(int offset) const = 0;
    /// From one line break to the next, however it is shown.
    virtual TextSpan ParagraphAt(int offset) const = 0;

    virtual int CaretOffset() const = 0;
    /// Without those that hold no text; the one at the caret first.
    virtual std::vector<TextSpan> SelectedSpans() const = 0;
    /// The caret goes to the span's end.
    virtual void SelectSpan(TextSpan span) = 0;

    // In the coordinates of the window
    /// Empty when the character is not in view.
    virtual Rect CharacterArea(int offset) const = 0;
    /// -1 where no text is.
    virtual int OffsetAt(Point windowPosition) const = 0;
    virtual void ShowSpan(TextSpan span) = 0;

    /// Does nothing where the user could not do it either.
    virtual void ReplaceSpan(TextSpan span, const std::u16string& replacement) = 0;

    /// For those who listen to the whole program: a text was changed; with a null, only its caret or its selection. Whoever
    /// raises it looks first whether somebody listens.
    static Event<AutomationPeer&, const TextReplacement*>& ContentChanged();
};

}  // namespace veltramond::platform
