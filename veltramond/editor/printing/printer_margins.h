/*
 * Declares the margins that a printed page can have, each tied to one side of the page by its
 * constructor. Title and page number supply a text and a visibility to a common base, which
 * measures and draws for them. Line numbers and wrap glyphs draw themselves, line by line, beside
 * the text.
 */
#pragma once

#include "veltramond/editor/printing/printer_view_margin.h"
#include "veltramond/editor/view/margins/editor_line_number_margin.h"

#include <memory>

namespace veltramond::ui {
class TextLayout;
}

namespace veltramond::editor {

/// A centred text above or below the page's own, with a line between the two: the border towards the text.
class PrinterTextMargin : public PrinterViewMargin {
    CLASS(PrinterTextMargin, PrinterViewMargin)
public:
    void Draw(TextViewDrawContext& context) override;

protected:
    using PrinterViewMargin::PrinterViewMargin;
    // Asks for the full width on offer, and for the height of all lines with padding and border,
    // but at least MinHeight.
    Size MeasureOverride(Size available) override;

    // Asked for at measuring and again at drawing. It should not change in between, or the
    // measured height no longer fits.
    virtual std::u16string Text() const = 0;
    /// Whether a text that is too long goes on in further lines.
    virtual bool CanWrap() const { return false; }

private:
    // The width is what remains inside the padding.
    std::unique_ptr<ui::TextLayout> LayOut(double width) const;
};

class PrinterDocumentTitleMargin final : public PrinterTextMargin {
    CLASS(PrinterDocumentTitleMargin, PrinterTextMargin)
public:
    explicit PrinterDocumentTitleMargin(PrinterView& view)
        : PrinterTextMargin(view, PrinterViewMarginKeys::DocumentTitle, PrinterViewMarginPlacement::Top) {}

    // Empty when the control has no print settings.
    std::u16string DocumentTitle() const;
    void UpdateVisibility() override;

protected:
    std::u16string Text() const override { return DocumentTitle(); }
    // A long title makes the margin higher, and leaves less of the page to the text.
    bool CanWrap() const override { return true; }
};

class PrinterPageNumberMargin final : public PrinterTextMargin {
    CLASS(PrinterPageNumberMargin, PrinterTextMargin)
public:
    explicit PrinterPageNumberMargin(PrinterView& view)
        : PrinterTextMargin(view, PrinterViewMarginKeys::PageNumber, PrinterViewMarginPlacement::Bottom) {}

    std::u16string PageNumberText() const;
    void UpdateVisibility() override;

protected:
    std::u16string Text() const override { return PageNumberText(); }
};

class PrinterLineNumberMargin final : public PrinterViewMargin {
    CLASS(PrinterLineNumberMargin, PrinterViewMargin)
public:
    explicit PrinterLineNumberMargin(PrinterView& view)
        : PrinterViewMargin(view, PrinterViewMarginKeys::LineNumber, PrinterViewMarginPlacement::Left) {}

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;

protected:
    Size MeasureOverride(Size available) override;

private:
    // Serves both measuring and drawing, so that the width fits the font.
    LineNumbers GetLineNumbers() const;
};

// Does not measure itself: its width is up to the base class and the properties set on it.
class PrinterWordWrapGlyphMargin final : public PrinterViewMargin {
    CLASS(PrinterWordWrapGlyphMargin, PrinterViewMargin)
public:
    explicit PrinterWordWrapGlyphMargin(PrinterView& view)
        : PrinterViewMargin(view, PrinterViewMarginKeys::WordWrapGlyph, PrinterViewMarginPlacement::Right) {}

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;
};

}  // namespace veltramond::editor
