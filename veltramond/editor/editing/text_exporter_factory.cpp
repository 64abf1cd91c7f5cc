#include "veltramond/editor/editing/text_exporter_factory.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/editing/html_text_exporter.h"
#include "veltramond/editor/editing/rtf_text_exporter.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"

namespace veltramond::editor {

TextExporterFactory::TextExporterFactory(Ref<HighlightingStyleRegistry> registry)
    : registry(registry ? std::move(registry) : AmbientHighlightingStyleRegistry::Instance()) {}

std::unique_ptr<text::ITextExporter> TextExporterFactory::CreateHtmlClipboard() const {
    return std::make_unique<HtmlTextExporter>(HtmlTextExportKind::Clipboard, registry);
}

std::unique_ptr<text::ITextExporter> TextExporterFactory::CreateRtf() const {
    constexpr double PointsPerPixel = 0.75;
    auto exporter = std::make_unique<RtfTextExporter>(registry);
    if (auto plainText = registry->GetHighlightingStyle(*DisplayItemClassificationTypes::PlainText())) {
        exporter->SetFontFamily(plainText->FontFamilyName().value_or(std::u16string()));
        exporter->SetFontSizeInPoints(base::RoundHalfToEven(plainText->FontSize() * PointsPerPixel * 10) / 10);
    }
    return exporter;
}

}  // namespace veltramond::editor
