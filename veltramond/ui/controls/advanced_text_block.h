#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/data/string_filter.h"
#include "veltramond/ui/names.h"

#include <string>
#include <vector>

namespace veltramond::ui {

/// A text in which parts can be marked, such as those that a filter found. When there is no room for all of it, it stands
/// whole in a tool tip.
class AdvancedTextBlock : public platform::Control {
    CLASS(AdvancedTextBlock, platform::Control)
public:
    AdvancedTextBlock();

    PROPERTY(std::u16string, Text)
    /// Those that overlap an earlier one, or reach past the end, are left out.
    PROPERTY(std::vector<StringFilterCapture>, Captures)
    PROPERTY(platform::FontWeight, HighlightFontWeight)
    PROPERTY(Ref<platform::Brush>, HighlightForeground)
    PROPERTY(platform::TextLineBounds, TextLineBounds)
    PROPERTY(platform::TextTrimming, TextTrimming)

    PROPERTY(bool, HasToolTipOnOverflow)
    READ_ONLY_PROPERTY(bool, IsOverflowed)

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void OnContentChanged();
    void OnTextChanged();
    void UpdateInlines();
    void UpdateOverflow(double width);
    void UpdateToolTip();
    /// The brush for marks: on text that is as dark as the mark is light, a weaker shade of the text's own colour.
    Ref<platform::Brush> HighlightBrush() const;

    Ref<platform::TextBlock> textBlock;
};

}  // namespace veltramond::ui
