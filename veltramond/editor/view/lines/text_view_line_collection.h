#pragma once

#include "veltramond/editor/view/lines/text_view_line.h"

#include <memory>
#include <vector>

namespace veltramond::editor {

/// The lines that a view shows, from top to bottom, as one layout pass left them. It never changes: whoever goes through it
/// may edit the text meanwhile.
class TextViewLineCollection {
public:
    using Lines = std::vector<Ref<TextViewLine>>;

    TextViewLineCollection();
    TextViewLineCollection(Lines lines, Size textAreaSize, double defaultLineHeight);

    int Count() const { return static_cast<int>(lines->size()); }
    bool IsEmpty() const { return lines->empty(); }
    Ref<TextViewLine> operator[](int index) const { return (*lines)[static_cast<size_t>(index)]; }
    Lines::const_iterator begin() const { return lines->begin(); }
    Lines::const_iterator end() const { return lines->end(); }
    /// -1 for a line that is not among them.
    int IndexOf(const ITextViewLine& line) const;

    /// Of the widest line.
    double MaxWidth() const { return maxWidth; }
    /// How many lines a page has: those that are wholly in view, and as many as would fit below the last one.
    int FullyVisibleCount() const;
    text::TextPosition FirstVisiblePosition() const;
    /// Deleted when there are no lines.
    text::TextSnapshotRange SnapshotRange() const;

private:
    std::shared_ptr<const Lines> lines;
    Size textAreaSize;
    double defaultLineHeight = 0;
    double maxWidth = 0;
};

/// Tells listeners of a view what a layout pass has done.
struct TextViewTextAreaLayoutEventArgs {
    TextView& view;
    TextViewLineCollection::Lines addedOrUpdatedViewLines;
    /// Moved up or down by their TranslationY.
    TextViewLineCollection::Lines translatedViewLines;
    TextViewLineCollection::Lines removedViewLines;
    /// Whether the text is another one than at the last layout.
    bool hadSnapshotChange = false;
};

}  // namespace veltramond::editor
