#pragma once

#include "veltramond/editor/editing/text_exporter_base.h"

namespace veltramond::editor {

/// Rich text, as word processors read it.
class RtfTextExporter final : public TextExporterBase {
public:
    explicit RtfTextExporter(Ref<HighlightingStyleRegistry> registry = nullptr) : TextExporterBase(std::move(registry)) {}

    /// Empty leaves the font to the reader.
    const std::u16string& FontFamily() const { return fontFamily; }
    void SetFontFamily(std::u16string value) { fontFamily = std::move(value); }
    /// 0 leaves the size to the reader.
    double FontSizeInPoints() const { return fontSizeInPoints; }
    void SetFontSizeInPoints(double value) { fontSizeInPoints = value; }

    std::u16string DataFormat() const override;
    std::u16string Export(const Ref<text::TextSnapshot>& snapshot, std::span<const text::TextRange> textRanges) override;

private:
    std::u16string fontFamily;
    double fontSizeInPoints = 0;
};

}  // namespace veltramond::editor
