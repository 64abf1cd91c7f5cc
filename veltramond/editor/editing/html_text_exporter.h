#pragma once

#include "veltramond/editor/editing/text_exporter_base.h"

namespace veltramond::editor {

/// What becomes of highlighted text in HTML.
enum class HtmlTextExportKind {
    /// A page whose colours stand in a style sheet, with one class for each kind of text.
    ClassBasedPage,
    /// A page whose colours stand in the text.
    InlinePage,
    /// The text alone, with its colours.
    InlineFragment,
    /// The same, as it travels over a clipboard.
    Clipboard,
};

class HtmlTextExporter final : public TextExporterBase {
public:
    using Kind = HtmlTextExportKind;

    explicit HtmlTextExporter(Kind kind, Ref<HighlightingStyleRegistry> registry = nullptr)
        : TextExporterBase(std::move(registry)), kind(kind) {}

    /// Of a page; empty for none.
    const std::u16string& Title() const { return title; }
    void SetTitle(std::u16string value) { title = std::move(value); }

    std::u16string DataFormat() const override;
    std::u16string Export(const Ref<text::TextSnapshot>& snapshot, std::span<const text::TextRange> textRanges) override;

private:
    std::u16string MakePage(const std::u16string& body, const std::u16string& styleSheet) const;

    Kind kind;
    std::u16string title;
};

}  // namespace veltramond::editor
