#pragma once

#include "veltramond/editor/view/margins/editor_view_margin.h"
#include "veltramond/editor/view/splitters.h"
#include "veltramond/platform/elements/panel.h"

#include <array>

namespace veltramond::editor {

class EditorView;
class EditorViewSelectionGripper;

/// Shares out a rectangle to margins on its four sides, from the outer edge inwards. Places and pictures of margins both
/// come from here, so that they match.
class MarginArrangement {
public:
    explicit MarginArrangement(const Rect& bounds) : bounds(bounds) {}

    /// The room for the next margin. Collapsed ones have an empty one.
    Rect Take(const EditorViewMargin& margin);
    /// What the margins left over.
    Rect Rest() const;

private:
    Rect bounds;
    platform::Thickness taken;
};

/// Holds all of a view: its canvas, the part that zooms, the margins that do not, and the scroll bars on top. Part of its
/// view.
class EditorViewFixedContentHost final : public platform::Panel {
    CLASS(EditorViewFixedContentHost, platform::Panel)
public:
    explicit EditorViewFixedContentHost(EditorView& view);

    void InitializeMargins();
    void RemoveMargins();
    /// Reads anew from the control's settings which scroll bars there may be.
    void UpdateScrollBarVisibility();

    const Rect& ScrollableContentHostBounds() const { return scrollableContentHostBounds; }
    double VerticalScrollColumnWidth() const;
    EditorViewSelectionGripper& SelectionStartGripper() { return *selectionStartGripper; }
    EditorViewSelectionGripper& SelectionEndGripper() { return *selectionEndGripper; }
    bool IsHorizontalSplitterVisible() const;
    void SetIsHorizontalSplitterVisible(bool value);

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    double DesiredVerticalScrollColumnWidth() const;
    double DesiredHorizontalScrollRowHeight() const;
    double TrayRowHeight() const;
    void ArrangeScrollBars(const Rect& content);

    EditorView& view;
    Ref<platform::ScrollBar> horizontalScrollBar;
    Ref<platform::ScrollBar> verticalScrollBar;
    Ref<ScrollBarSplitter> horizontalSplitter;
    Ref<ScrollBarBlock> scrollBarBlock;
    enum Side { Left, Top, Right, Bottom };
    std::array<Ref<ScrollBarTray>, 4> scrollBarTrays;
    Ref<EditorViewSelectionGripper> selectionStartGripper;
    Ref<EditorViewSelectionGripper> selectionEndGripper;
    Rect scrollableContentHostBounds;
};

/// Holds what zooms with the text: the text area, and the margins beside it. Lays them out in unzoomed units. Part of its
/// view.
class EditorViewScrollableContentHost final : public platform::Panel {
    CLASS(EditorViewScrollableContentHost, platform::Panel)
public:
    explicit EditorViewScrollableContentHost(EditorView& view) : view(view) {}

    /// Takes over the view's text area and margins.
    void RefreshChildren();
    void InvalidateTextAreaArrange();

    Size TextAreaSize() const { return textAreaSize; }
    /// Zoomed, in the host's coordinates.
    const Rect& TextAreaViewportBounds() const { return textAreaViewportBounds; }

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    EditorView& view;
    Size textAreaSize;
    Rect textAreaViewportBounds;
};

}  // namespace veltramond::editor
