/*
 * Splits a text into plain and marked runs inside the template's text block, and keeps the whole
 * text in a tool tip while that block is cut off. Changes of text, captures, highlight or trimming
 * renew the runs and then compare the block's natural width with the width at hand; arranging
 * makes the same comparison with the new width. The result goes into IsOverflowed, whose callback
 * sets or removes the tool tip. Before the template is applied there is no block, so no runs are
 * built and nothing counts as overflowed.
 */
#include "veltramond/ui/controls/advanced_text_block.h"

#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/inlines.h"
#include "veltramond/ui/drawing/ui_color.h"

namespace veltramond::ui {

using platform::Affects;
using platform::SolidColorBrush;
using platform::TextBlock;

DEFINE_PROPERTY(AdvancedTextBlock, Text, u"", Affects::Nothing, &AdvancedTextBlock::OnTextChanged)
DEFINE_PROPERTY(AdvancedTextBlock, Captures, {}, Affects::Nothing, &AdvancedTextBlock::OnContentChanged)
DEFINE_PROPERTY(AdvancedTextBlock, HighlightFontWeight, platform::FontWeight::Bold, Affects::Nothing,
                &AdvancedTextBlock::OnContentChanged)
DEFINE_PROPERTY(AdvancedTextBlock, HighlightForeground, nullptr, Affects::Nothing, &AdvancedTextBlock::OnContentChanged)
DEFINE_PROPERTY(AdvancedTextBlock, TextLineBounds, platform::TextLineBounds::Full)
DEFINE_PROPERTY(AdvancedTextBlock, TextTrimming, platform::TextTrimming::CharacterEllipsis, Affects::Nothing,
                &AdvancedTextBlock::OnContentChanged)
DEFINE_PROPERTY(AdvancedTextBlock, HasToolTipOnOverflow, true)
DEFINE_READ_ONLY_PROPERTY(AdvancedTextBlock, IsOverflowed, false, Affects::Nothing, &AdvancedTextBlock::UpdateToolTip)

AdvancedTextBlock::AdvancedTextBlock() = default;

namespace {

class AdvancedTextBlockAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(AdvancedTextBlockAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit AdvancedTextBlockAutomationPeer(AdvancedTextBlock& owner)
        : FrameworkElementAutomationPeer(owner, platform::AutomationControlType::Text) {}

protected:
    std::u16string GetNameCore() const override { return base::As<AdvancedTextBlock>(Owner())->Text(); }
};

}  // namespace

Ref<platform::AutomationPeer> AdvancedTextBlock::OnCreateAutomationPeer() {
    return Make<AdvancedTextBlockAutomationPeer>(*this);
}

void AdvancedTextBlock::OnApplyTemplate() {
    Control::OnApplyTemplate();
    textBlock = GetTemplateChild<TextBlock>(u"PART_TextBlock");
    UpdateInlines();
}

void AdvancedTextBlock::OnContentChanged() {
    UpdateInlines();
    UpdateOverflow(ActualWidth());
}

void AdvancedTextBlock::OnTextChanged() {
    OnContentChanged();
    // The overflow can be the same for the old and the new text, so the tip is renewed here too;
    // else it could keep the old text.
    UpdateToolTip();
}

// Goes through the captures once, with place as the end of what has been added. For "notebook"
// with captures at 0 of length 4 and at 2 of length 3, "note" is marked, the second is skipped
// because 2 < 4, and "book" follows as a plain run.
void AdvancedTextBlock::UpdateInlines() {
    if (!textBlock) return;
    std::u16string text = Text();
    int length = static_cast<int>(text.size());
    auto brush = HighlightBrush();
    auto& inlines = textBlock->Inlines();
    inlines.Clear();
    int place = 0;
    auto addUpTo = [&](int end) {
        if (end > place) inlines.Add(Make<platform::Run>(text.substr(place, end - place)));
        place = end;
    };
    for (const auto& capture : Captures()) {
        // Comparing with length - capture.index avoids the overflow that index plus length could
        // bring; the first test has already ruled out negative indexes.
        if (capture.index < place || capture.length > length - capture.index || capture.length <= 0) continue;
        addUpTo(capture.index);
        auto mark = Make<platform::Run>(text.substr(capture.index, capture.length));
        if (brush) mark->SetForeground(brush);
        if (HighlightFontWeight() != platform::FontWeight::Normal) mark->SetFontWeight(HighlightFontWeight());
        inlines.Add(mark);
        place += capture.length;
    }
    addUpTo(length);
}

Ref<platform::Brush> AdvancedTextBlock::HighlightBrush() const {
    auto brush = HighlightForeground();
    auto* highlight = base::As<SolidColorBrush>(brush.get());
    auto* foreground = base::As<SolidColorBrush>(Foreground().get());
    // Lightness is compared between two solid colours; with other brushes, or none, the highlight
    // is used as given.
    if (!highlight || !foreground) return brush;
    UIColor color = foreground->Color();
    if (UIColor(highlight->Color()).IsLight() == color.IsLight()) return brush;
    color.SetA(192);
    return Make<SolidColorBrush>(color.ToColor());
}

Size AdvancedTextBlock::ArrangeOverride(Size finalSize) {
    UpdateOverflow(finalSize.width);
    return Control::ArrangeOverride(finalSize);
}

void AdvancedTextBlock::UpdateOverflow(double width) {
    // A width of 0, as before the first layout, says nothing about the room there will be.
    bool isOverflowed = width > 0 && textBlock && textBlock->NaturalWidth() > width;
    SetValue(IsOverflowedProperty(), isOverflowed);
}

void AdvancedTextBlock::UpdateToolTip() {
    if (!HasToolTipOnOverflow() || !IsOverflowed() || Text().empty()) {
        platform::ToolTipService::SetToolTip(*this, nullptr);
        return;
    }
    auto whole = Make<TextBlock>(Text());
    whole->SetFontFamily(FontFamily());
    whole->SetFontSize(FontSize());
    whole->SetFontStyle(FontStyle());
    whole->SetFontWeight(FontWeight());
    platform::ToolTipService::SetToolTip(*this, whole);
}

}  // namespace veltramond::ui
