/*
 * Turns colours and brushes into text and back, splits the text of a colour into parts that can be
 * stepped, and converts a channel to percent and back for markup. The brush functions hand single
 * colours on to ColorHelper. A spin request reaches a ColorPart, which steps its own channel
 * through ColorHelper::Increment and stores the new colour in the request.
 */
#include "veltramond/editboxes/values/color_helper.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/string_resources.h"
#include "veltramond/editboxes/values/numeric_helper.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editboxes {

std::optional<Color> ColorHelper::TryConvertFromString(std::u16string_view text, bool isAlphaEnabled) {
    auto color = ui::UIColor::TryFromWebColor(base::Trim(text));
    if (!color) return std::nullopt;
    // Without alpha, a transparent colour in the text is not refused but made opaque.
    return isAlphaEnabled ? color->ToColor() : color->ToColor().WithAlpha(255);
}

std::u16string ColorHelper::ConvertToString(Color value, bool isAlphaEnabled) {
    return ui::UIColor(value).ToWebColor(isAlphaEnabled);
}

Color ColorHelper::Increment(Color value, ColorChannel channel, int amount, SpinWrapping wrapping) {
    // The order must match ColorChannel, whose number is the index. The pointers lead into the
    // local copy, so the caller's colour stays as it is.
    uint8_t* channels[] = {&value.a, &value.r, &value.g, &value.b};
    uint8_t& number = *channels[static_cast<int>(channel)];
    // The bounds 0 and 255 keep the result within what the cast to a byte can hold.
    number = static_cast<uint8_t>(Int32Helper::Increment(number, amount, 0, 255, wrapping));
    return value;
}

PartList ColorHelper::GenerateParts(bool isAlphaEnabled) {
    using enum ColorChannel;
    PartList parts;
    parts.push_back(std::make_unique<LiteralPart>(u"#"));
    if (isAlphaEnabled) parts.push_back(std::make_unique<ColorPart>(Alpha));
    for (auto channel : {Red, Green, Blue}) parts.push_back(std::make_unique<ColorPart>(channel));
    return parts;
}

std::optional<int> ColorPart::TryParseText(const PartList&, std::u16string_view text, int startOffset,
                                           const base::Culture&) const {
    // Gives the end of the part without looking at the characters. In "#0F6" red covers offsets 1
    // to 3 and green only 3 to 4, because the text ends there.
    return std::min(startOffset + 2, static_cast<int>(text.size()));
}

bool ColorPart::ApplyIncrementalChange(IncrementalChangeRequest<std::optional<Color>>& request) const {
    if (!request.value || request.kind == IncrementalChangeRequestKind::None) return false;
    // 16 is one step of the first hex digit: 0F becomes 1F.
    int step = IsMultiple(request.kind) ? 16 : 1;
    Color former = *request.value;
    request.value = ColorHelper::Increment(former, channel, IsIncrease(request.kind) ? step : -step, request.spinWrapping);
    return *request.value != former;
}

// Callers share one brush, made at the first call; changing it would change it for all of them.
const Ref<platform::Brush>& BrushHelper::DefaultBrush() {
    static const Ref<platform::Brush> brush = Make<platform::SolidColorBrush>(ColorHelper::DefaultColor);
    return brush;
}

Ref<platform::Brush> BrushHelper::TryConvertFromString(std::u16string_view text, bool isAlphaEnabled) {
    // Text that is no colour gives a null brush, which callers have to expect.
    auto color = ColorHelper::TryConvertFromString(text, isAlphaEnabled);
    return color ? Make<platform::SolidColorBrush>(*color) : nullptr;
}

std::u16string BrushHelper::ConvertToString(const Ref<platform::Brush>& brush, bool isAlphaEnabled) {
    if (!brush) return {};
    if (auto solid = base::As<platform::SolidColorBrush>(brush)) {
        return ColorHelper::ConvertToString(solid->Color(), isAlphaEnabled);
    }
    bool isGradient = base::As<platform::GradientBrush>(brush) != nullptr;
    return isGradient ? SR::GetString(SRName::UIGradientBrushText) : std::u16string(brush->GetType().Name());
}

PartList BrushHelper::GenerateParts() {
    PartList parts;
    parts.push_back(std::make_unique<BrushPart>());
    return parts;
}

// --- In markup

Value ColorComponentToPercentConverter::ToTarget(const Value& value, const Context&) const {
    const auto* channel = value.TryGet<int>();
    if (!channel) throw base::ArgumentException(u"value", u"value must be of type Int32.");
    return std::round(std::clamp(*channel / 255.0 * 100, 0.0, 100.0));
}

Value ColorComponentToPercentConverter::ToSource(const Value& value, const Context&) const {
    const auto* percent = value.TryGet<double>();
    if (!percent) throw base::ArgumentException(u"value", u"value must be of type Double.");
    // Whole percents are coarser than channels, so a round trip can shift a value: 127 gives 50
    // percent, and that gives 128.
    return static_cast<int>(std::clamp(std::round(*percent * 255 / 100), 0.0, 255.0));
}

}  // namespace veltramond::editboxes
