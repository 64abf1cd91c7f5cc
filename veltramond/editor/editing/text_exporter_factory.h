#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/structure/text_exporter.h"

#include <memory>

namespace veltramond::editor {

/// Makes the exporters whose results other programs take from the clipboard.
class TextExporterFactory {
public:
    /// Without a registry, the styles are those of the ambient one.
    explicit TextExporterFactory(Ref<HighlightingStyleRegistry> registry = nullptr);

    std::unique_ptr<text::ITextExporter> CreateHtmlClipboard() const;
    /// In the font of plain text.
    std::unique_ptr<text::ITextExporter> CreateRtf() const;

private:
    Ref<HighlightingStyleRegistry> registry;
};

}  // namespace veltramond::editor
