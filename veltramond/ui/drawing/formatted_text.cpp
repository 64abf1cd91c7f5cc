/*
 * Measures text by letting a platform text block lay it out without limits and reading its desired
 * size. The baseline is found with a sample block for each font family; that ratio is kept and
 * multiplied by the height of the text at hand.
 */
#include "veltramond/ui/drawing/formatted_text.h"

#include "veltramond/base/rounding.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/text_block.h"

#include <unordered_map>

namespace veltramond::ui {

double TypefaceEx::BaselinePercentage() const {
    static std::unordered_map<std::u16string, double> known;
    // The family alone is the key, so style, weight and stretch do not change the ratio.
    auto [entry, isNew] = known.try_emplace(fontFamily.source);
    if (isNew) {
        auto sample = Make<platform::TextBlock>(u"Gg");
        sample->SetFontFamily(fontFamily);
        sample->Measure({platform::Infinity, platform::Infinity});
        // Rounded to hundredths: a baseline of 14.63 in a height of 20 gives 73.15, then 73, then
        // 0.73.
        entry->second = base::RoundHalfToEven(sample->BaselineOffset() / sample->DesiredSize().height * 100) / 100;
    }
    return entry->second;
}

FormattedText::FormattedText(std::u16string textToFormat, const TypefaceEx& typeface, double fontSize,
                             Ref<platform::Brush> foreground)
    : typeface(typeface), textBlock(Make<platform::TextBlock>(std::move(textToFormat))) {
    textBlock->SetFontFamily(typeface.fontFamily);
    textBlock->SetFontSize(fontSize);
    textBlock->SetFontStretch(typeface.stretch);
    textBlock->SetFontStyle(typeface.style);
    textBlock->SetFontWeight(typeface.weight);
    textBlock->SetForeground(std::move(foreground));
    // Height and width are read from this result, so it has to follow the setters.
    textBlock->Measure({platform::Infinity, platform::Infinity});
}

std::u16string FormattedText::Text() const {
    return textBlock->Text();
}

double FormattedText::Height() const {
    return textBlock->DesiredSize().height;
}

double FormattedText::WidthIncludingTrailingWhitespace() const {
    return textBlock->DesiredSize().width;
}

}  // namespace veltramond::ui
