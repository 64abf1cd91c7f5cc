#pragma once

#include "veltramond/editor/view/lines/text_view_line_manager.h"

namespace veltramond::editor {

/// One layout of what a view shows: finds the lines and their places. Nothing changes for the view before it is published.
class LayoutPass {
public:
    LayoutPass(TextViewLineManager& manager, const TextViewScrollState& scrollState);

    void Run();
    /// What the scroll state should have been to lead here at once.
    TextViewScrollState CoercedScrollState() const;
    /// Puts the lines in the place of those that were in view.
    void Publish();

private:
    using Lines = TextViewLineCollection::Lines;

    void PlaceAnchor();
    double StartOf(const TextViewLine& line) const;
    /// Whether the text area is so far from the anchor that nobody wants to lay out what lies between them.
    bool IsFar(double y) const;
    void PlaceFarFrom(const TextViewLine& anchor, double y);
    void FillAbove();
    void FillBelow();
    void CoerceFirstLine();
    bool CoerceLastLine();
    void MoveAll(double distance);
    void RemoveOutOfView();

    TextViewLineManager& manager;
    TextView& view;
    const TextViewScrollState scrollState;
    const platform::Thickness padding;
    const Size area;
    Lines lines;
};

}  // namespace veltramond::editor
