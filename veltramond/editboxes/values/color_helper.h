#pragma once

#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/editboxes/parts/part.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/data/value_converters.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editboxes {

enum class ColorChannel { Alpha, Red, Green, Blue };

/// Colours in boxes: "#0F6CBD", with two more digits in front where they may be transparent.
class ColorHelper {
public:
    static constexpr Color DefaultColor = Color::FromRgb(0xFF0000);

    /// Also reads short forms, "rgb(15, 108, 189)" and names.
    static std::optional<Color> TryConvertFromString(std::u16string_view text, bool isAlphaEnabled);
    static std::u16string ConvertToString(Color value, bool isAlphaEnabled);
    static Color Increment(Color value, ColorChannel channel, int amount, SpinWrapping wrapping);
    static PartList GenerateParts(bool isAlphaEnabled);
};

/// Two digits of a colour. Large steps change the first of them.
class ColorPart : public PartBase, public ISpinnablePart<std::optional<Color>> {
public:
    explicit ColorPart(ColorChannel channel) : channel(channel) {}
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
    bool ApplyIncrementalChange(IncrementalChangeRequest<std::optional<Color>>& request) const override;

private:
    ColorChannel channel;
};

/// A channel from 0 to 255 in whole percent.
class ColorComponentToPercentConverter final : public ui::ValueConverter {
    CLASS(ColorComponentToPercentConverter, ui::ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context&) const override;
    Value ToSource(const Value& value, const Context&) const override;
};

/// Brushes in boxes: a single colour as such, all others by a word.
class BrushHelper {
public:
    static const Ref<platform::Brush>& DefaultBrush();
    static Ref<platform::Brush> TryConvertFromString(std::u16string_view text, bool isAlphaEnabled);
    static std::u16string ConvertToString(const Ref<platform::Brush>& brush, bool isAlphaEnabled);
    static PartList GenerateParts();
};

/// The whole text of a brush.
class BrushPart : public PartBase {
public:
    std::optional<int> TryParseText(const PartList&, std::u16string_view text, int, const base::Culture&) const override {
        return static_cast<int>(text.size());
    }
};

}  // namespace veltramond::editboxes
