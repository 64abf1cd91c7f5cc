#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/structure/text_exporter.h"

#include <functional>
#include <string>
#include <string_view>

namespace veltramond::editor {

/// What the formats for highlighted text have in common.
class TextExporterBase : public text::ITextExporter {
public:
    text::LineTerminator LineTerminator() const override { return lineTerminator; }
    void SetLineTerminator(text::LineTerminator value) override { lineTerminator = value; }

protected:
    /// Text in one style, with line feeds. Plain text has none.
    struct Run {
        std::u16string_view text;
        Ref<HighlightingStyle> style;
        Ref<text::IClassificationType> classificationType;
    };

    /// Without a registry, the styles are those of the ambient one.
    explicit TextExporterBase(Ref<HighlightingStyleRegistry> registry);

    /// Goes through the ranges from the first to the last, with a line feed between two of them.
    void ForEachRun(const Ref<text::TextSnapshot>& snapshot, std::span<const text::TextRange> textRanges,
                    const std::function<void(const Run&)>& function) const;
    /// Gives a text its final line ends. Until then they are "\r\n".
    std::u16string WithLineTerminator(std::u16string text) const;

private:
    Ref<HighlightingStyleRegistry> registry;
    text::LineTerminator lineTerminator = text::LineTerminator::CarriageReturnNewline;
};

}  // namespace veltramond::editor
