#pragma once

#include "veltramond/editor/printing/printer_view_margin.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/platform/elements/panel.h"

namespace veltramond::editor {

class PrinterViewFixedContentHost;
class PrinterViewScrollableContentHost;

/// One page: whole lines only, wrapped at the edge of the text area, with margins around it. It stands in no window. Whoever
/// prints makes one for each page, lays it out, draws it and closes it.
class PrinterView final : public TextView {
    CLASS(PrinterView, TextView)
public:
    PrinterView(editor::Corvanta& corvanta, int pageNumber, Ref<editor::HighlightingStyleRegistry> registry);
    ~PrinterView() override;

    PROPERTY(int, PageNumber)
    PROPERTY(int, PageCount)

    /// Those at the sides first, then those above and below.
    const std::vector<Ref<PrinterViewMargin>>& Margins() const { return margins; }
    void DrawMargins(TextViewDrawContext& context) const;

    Size TextAreaSize() const override;
    Rect TextAreaViewportBounds() const override;
    Rect ScrollableContentHostBounds() const override;
    Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistry() const override { return registry; }
    editor::WordWrapMode WordWrapMode() const override { return editor::WordWrapMode::Word; }
    bool IsWhitespaceVisible() const override;
    bool UseCorvantaDisplayItemProperties() const override { return false; }
    bool ArePartiallyVisibleViewLinesAllowed() const override { return false; }

    void Close() override;

protected:
    void OnConstructed() override;
    bool FollowsDocument() const override { return false; }

private:
    void InitializeContent();
    void InitializeMargins();
    void InitializeAdornmentManagers();

    const int initialPageNumber;
    Ref<editor::HighlightingStyleRegistry> registry;
    std::vector<Ref<PrinterViewMargin>> margins;
    Ref<PrinterViewScrollableContentHost> scrollableContentHost;
    Ref<PrinterViewFixedContentHost> fixedContentHost;
};

/// Holds what a page consists of: the canvas with all that is drawn, and the places for it.
class PrinterViewFixedContentHost final : public platform::Panel {
    CLASS(PrinterViewFixedContentHost, platform::Panel)
public:
    explicit PrinterViewFixedContentHost(PrinterView& view) : view(view) {}

    void InitializeChildren(Ref<PrinterViewScrollableContentHost> host);
    const Rect& ScrollableContentHostBounds() const { return scrollableContentHostBounds; }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    PrinterView& view;
    Ref<PrinterViewScrollableContentHost> scrollableContentHost;
    Rect scrollableContentHostBounds;
};

/// Puts the margins around the text area.
class PrinterViewScrollableContentHost final : public platform::Panel {
    CLASS(PrinterViewScrollableContentHost, platform::Panel)
public:
    explicit PrinterViewScrollableContentHost(PrinterView& view) : view(view) {}

    /// Takes over the view's text area and margins.
    void InitializeChildren();
    Size TextAreaSize() const { return textAreaBounds.Size(); }
    // In the host
    const Rect& TextAreaViewportBounds() const { return textAreaBounds; }
    /// One for each margin of the view; empty for those that are not shown.
    const std::vector<Rect>& MarginBounds() const { return marginBounds; }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    PrinterView& view;
    Rect textAreaBounds;
    std::vector<Rect> marginBounds;
};

}  // namespace veltramond::editor
