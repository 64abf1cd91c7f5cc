/*
 * Shows a box in place of folded text, in one of two ways. For a page, the manager gives its layer
 * DrawPrintedBox, which paints frame and text and takes no input. For other views it makes a
 * CollapsedRegionAdornment, an element that handles presses and has a peer to describe it to
 * automation clients. A press finds its view through the visual parents, then works on that view's
 * outlining and selection. Both kinds take their colour from the style for collapsed text.
 */
#include "veltramond/editor/outlining/collapsed_region_adornment.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/drawing/text_layout.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"

#include <cmath>

namespace veltramond::editor {

namespace {

class CollapsedRegionAdornmentAutomationPeer final : public platform::FrameworkElementAutomationPeer {
    CLASS(CollapsedRegionAdornmentAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    using FrameworkElementAutomationPeer::FrameworkElementAutomationPeer;

protected:
    std::u16string GetNameCore() const override { return Region()->Text(); }
    std::u16string GetLocalizedControlTypeCore() const override { return u"collapsed region"; }
    /// "3,5-9,2": where the hidden text starts and ends.
    std::u16string GetItemStatusCore() const override {
        const auto& range = Region()->SnapshotRange();
        return Describe(range.StartPosition(), u",") + u"-" + Describe(range.EndPosition(), u",");
    }
    std::u16string GetAutomationIdCore() const override {
        // Tells boxes apart by where their text starts, with an ending such as -L3-C5.
        return FrameworkElementAutomationPeer::GetAutomationIdCore() + u"-L" +
               Describe(Region()->SnapshotRange().StartPosition(), u"-C");
    }

private:
    Ref<CollapsedRegionAdornment> Region() const { return base::As<CollapsedRegionAdornment>(Owner()); }
    static std::u16string Describe(const text::TextPosition& position, std::u16string_view separator) {
        return base::ToText(position.line + 1) + std::u16string(separator) + base::ToText(position.character + 1);
    }
};

}  // namespace

CollapsedRegionAdornment::CollapsedRegionAdornment(TagRange tagRange) : tagRange(std::move(tagRange)) {}

void CollapsedRegionAdornment::OnConstructed() {
    ContentControl::OnConstructed();
    SetContent(Value(Text()));
    ui::CursorBehavior::SetCursor(*this, ui::Cursors::Arrow());
    input = std::make_unique<ui::InputAdapter>(RefTo(this));
    pressed = input->PointerPressed().Subscribe([this](auto&, const auto& arguments) { OnPressed(arguments); });
    // Comes last, so that the handler is in place before presses are reported.
    input->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed);
}

Ref<platform::AutomationPeer> CollapsedRegionAdornment::OnCreateAutomationPeer() {
    return Make<CollapsedRegionAdornmentAutomationPeer>(*this);
}

// Starts at the parent and goes up to the nearest EditorView. Null when there is none, and
// OnPressed then leaves the press unhandled.
static Ref<EditorView> FindView(const platform::UIElement& element) {
    auto* each = element.VisualParent();
    while (each && !base::As<EditorView>(each)) each = each->VisualParent();
    return each ? base::As<EditorView>(platform::RefOf(*each)) : nullptr;
}

void CollapsedRegionAdornment::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    // Counted before the method can return, so that presses it leaves to others count too.
    bool isDoubleTap = presses.Add(arguments.WrappedEventArgs(), this) > 1;
    auto view = FindView(*this);
    if (arguments.Handled() || !arguments.IsPrimaryButton() || !view) return;
    arguments.SetHandled(true);

    const auto& outlining = view->Corvanta().Document()->OutliningManager();
    // The box keeps the range it was made with, while outlining and selection need offsets in the
    // current text. When an edit has removed the hidden text, the range is deleted and no node is
    // looked for.
    auto range = SnapshotRange().TranslateTo(view->CurrentSnapshot(), text::TextRangeTrackingModes::DeleteWhenZeroLength);
    auto node = range.IsDeleted() ? std::nullopt : outlining->RootNode().FindNodeRecursive(range.StartOffset());
    // The innermost region that starts there may lie in the one that is folded.
    while (node && !node->IsRoot() && !node->IsCollapsed()) node = node->ParentNode();
    // The press stays handled, though no folded region was found to act on.
    if (!node || node->IsRoot()) return;

    view->Focus(platform::FocusState::Pointer);
    auto& selection = view->Selection();
    if (isDoubleTap) {
        if (!node->Definition().IsCollapsible()) return;
        node->SetIsCollapsed(false);
        selection.SetCaretOffset(range.StartOffset());
    } else if (selection.TextRange().NormalizedTextRange() == range.TextRange() && view->Corvanta().AllowDrag()) {
        // The selected text may be dragged from here.
        arguments.SetHandled(false);
    } else {
        // Say 120 to 180 is hidden. The first press selects that range; a later single press finds
        // it selected and, where dragging is allowed, is left unhandled instead.
        selection.SelectRange(range.TextRange(), SelectionModes::ContinuousStream);
    }
}

/// On paper, nobody presses it.
static void DrawPrintedBox(TextViewDrawContext& context, const Adornment& adornment) {
    TextView& view = context.View();
    // The place is relative to the text area, so the area's origin is added and the horizontal
    // scroll taken off.
    Rect box({context.TextAreaBounds().x + adornment.Location().x - view.ScrollState().horizontalAmount,
              context.TextAreaBounds().y + adornment.Location().y},
             adornment.Size());
    if (box.Intersect(context.ClipBounds()).IsEmpty()) return;
    auto registry = view.HighlightingStyleRegistry();
    auto style = registry ? registry->GetHighlightingStyle(*DisplayItemClassificationTypes::CollapsedText()) : nullptr;
    Color color = style && style->Foreground() ? *style->Foreground() : Color::FromArgb(0xFF808080);
    context.DrawRoundedRectangle(box, 2, color, ui::LineKind::Solid, 1);

    auto tag = adornment.Anchor().tag.As<Ref<CollapsedRegionTag>>();
    if (!tag || tag->Text().empty()) return;
    auto layout = view.Canvas()->CreateTextLayout(tag->Text(), 0, view.DefaultFont(), color);
    const auto& line = layout->Lines().front();
    // A sign from another font can have its baseline elsewhere, so a plain x gives the one to
    // keep. With 12 for the x and 14 for the text, drop is -2, and the text's baseline comes to
    // lie 12 below the top of the box.
    auto plain = view.Canvas()->CreateTextLayout(u"x", 0, view.DefaultFont(), color);
    double drop = base::RoundHalfAwayFromZero(plain->Lines().front().Baseline() - line.Baseline());
    // Centred without half pixels: a text 17 wide in a box 30 wide starts 6 from its left edge,
    // not 6.5.
    context.DrawText(line, {box.x + std::trunc((box.width - line.Width()) / 2), box.y + drop});
}

void CollapsedRegionAdornmentManager::AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                                                   const text::TagSnapshotRange<CollapsedRegionTag>& tagRange,
                                                   const TextBounds& bounds) {
    using base::RoundHalfToEven;
    if (base::As<PrinterView>(&View())) {
        Rect box(RoundHalfToEven(bounds.rect.x), RoundHalfToEven(bounds.rect.y), RoundHalfToEven(bounds.rect.width),
                 RoundHalfToEven(bounds.rect.height));
        // DrawPrintedBox reads the text from the tag, so the anchor holds the tag itself and not
        // its key.
        AdornmentLayer()->AddAdornment(reason, DrawPrintedBox, box,
                                       {.tag = tagRange.tag, .viewLine = viewLine, .snapshotRange = tagRange.snapshotRange});
        return;
    }
    auto box = Make<CollapsedRegionAdornment>(tagRange);
    box->SetWidth(RoundHalfToEven(bounds.rect.width));
    box->SetHeight(RoundHalfToEven(bounds.rect.height));
    // The tagger measured the text in the view's default font, so the box must use the same one
    // for the text to fit.
    box->SetFontSize(View().DefaultFont().size);
    box->SetFontFamily(View().DefaultFont().family);
    auto registry = View().HighlightingStyleRegistry();
    auto style = registry ? registry->GetHighlightingStyle(*DisplayItemClassificationTypes::CollapsedText()) : nullptr;
    if (style && style->Foreground()) {
        // One brush serves frame and text. Without a colour in the style, the element keeps the
        // brushes it has.
        auto brush = Make<platform::SolidColorBrush>(*style->Foreground());
        box->SetBorderBrush(brush);
        box->SetForeground(brush);
    }
    // The tagger makes a new tag for each node it reports, so a tag cannot stand for the region
    // over time. The key can.
    AdornmentLayer()->AddAdornment(reason, box, {RoundHalfToEven(bounds.rect.x), RoundHalfToEven(bounds.rect.y)},
                                   {.tag = tagRange.tag->Key()});
}

void CollapsedRegionAdornmentManager::OnClosed() {
    AdornmentLayer()->RemoveAllAdornments(AdornmentChangeReason::ManagerClosed);
    IntraTextAdornmentManagerBase::OnClosed();
}

}  // namespace veltramond::editor
