/*
 * Draws three kinds of mark in a text view: boxes behind delimiters, wavy lines and indentation
 * guides. For the first two, AddAdornment gives the layer a callback that asks for brush or style
 * anew at each drawing, and GetBounds turns the stored place into one in the drawing context. The
 * guides share a single adornment: OnTextAreaLayout fills indentAmounts from the visible lines,
 * and Draw reads that map later. A line that no layout has entered there gets no guides.
 */
#include "veltramond/editor/marks/mark_adornment_managers.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

// Width and height are rounded on their own, not from the far edges, so a mark keeps its size
// whatever part of a pixel it is moved by. A place of 10.4 and a width of 5.4 give 10 and 5.
static Rect Round(const Rect& rect) {
    using base::RoundHalfAwayFromZero;
    return {RoundHalfAwayFromZero(rect.x), RoundHalfAwayFromZero(rect.y), RoundHalfAwayFromZero(rect.width),
            RoundHalfAwayFromZero(rect.height)};
}

/// Where an adornment is drawn while its view is scrolled to the side. Lines move by parts of a pixel, and marks stay sharp.
static Rect GetBounds(const TextViewDrawContext& context, const Adornment& adornment) {
    const Rect& area = context.TextAreaBounds();
    Point place = adornment.Location();
    Size size = adornment.Size();
    // Moved first and rounded last: with the area at 40, a place of 100.25 and a scroll of 30.5,
    // the sum is 109.75 and x becomes 110.
    return Round(
        {area.x + place.x - context.View().ScrollState().horizontalAmount, area.y + place.y, size.width, size.height});
}

// Delimiters

void DelimiterHighlightAdornmentManager::AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                                                      const text::TagSnapshotRange<IDelimiterHighlightTag>& tagRange,
                                                      const TextBounds& bounds) {
    auto draw = [](TextViewDrawContext& context, const Adornment& adornment) {
        const auto& brush = context.GetBrush(DisplayBrush::DelimiterMatchingBackground);
        if (brush) context.FillRectangle(GetBounds(context, adornment), brush);
    };
    AdornmentLayer()->AddAdornment(reason, draw, bounds.rect,
                                   {.tag = tagRange.tag, .viewLine = viewLine, .snapshotRange = tagRange.snapshotRange});
}

// Mistakes

void SquiggleAdornmentManager::AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                                            const text::TagSnapshotRange<ISquiggleTag>& tagRange, const TextBounds& bounds) {
    AdornmentLayer()->AddAdornment(
        reason, [this](TextViewDrawContext& context, const Adornment& adornment) { Draw(context, adornment); }, bounds.rect,
        {.tag = tagRange.tag, .viewLine = viewLine, .snapshotRange = tagRange.snapshotRange});
}

void SquiggleAdornmentManager::Draw(TextViewDrawContext& context, const Adornment& adornment) const {
    Rect bounds = GetBounds(context, adornment);
    if (bounds.Intersect(context.ClipBounds()).IsEmpty()) return;
    // Red stays unless registry, tag, classification type, style and foreground are all there.
    Color color = Color::FromArgb(0xFFFF0000);
    auto tag = adornment.Anchor().tag.As<Ref<ISquiggleTag>>();
    auto registry = View().HighlightingStyleRegistry();
    if (registry && tag && tag->ClassificationType()) {
        auto style = registry->GetHighlightingStyle(*tag->ClassificationType());
        if (style && style->Foreground()) color = *style->Foreground();
    }
    context.DrawSquiggleLine(bounds, color);
}

// Indentation guides

void IndentationGuideAdornmentManager::OnConstructed() {
    AdornmentManagerBase::OnConstructed();
    // One adornment serves all lines. Its rectangle is empty, since Draw takes the places from the
    // lines and not from the adornment.
    guides = AdornmentLayer()->AddAdornment(
        AdornmentChangeReason::Other, [this](TextViewDrawContext& context, auto&) { Draw(context); }, Rect());
    layout = View().TextAreaLayout().Subscribe([this](auto&, const auto& arguments) { OnTextAreaLayout(arguments); });
}

void IndentationGuideAdornmentManager::OnClosed() {
    layout = {};
    AdornmentLayer()->RemoveAdornment(AdornmentChangeReason::ManagerClosed, guides);
}

void IndentationGuideAdornmentManager::OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) {
    auto former = std::exchange(indentAmounts, {});
    // Pages have them only when they shall show them.
    SetIsActive(View().Corvanta().AreIndentationGuidesVisible() || base::As<PrinterView>(&View()));
    if (!IsActive()) return;

    int tabSize = View().Corvanta().Document()->TabSize();
    auto add = [&](const ITextViewLine& line) {
        if (!line.IsPureWhitespace()) {
            indentAmounts[&line] = line.IndentAmount();
            return;
        }
        // At the indent itself there is no text, so a guide may stand there.
        int inherited = GetInheritedIndentAmount(line);
        // Draw wants tab stops that are less than the amount. With a tab size of 4, text indented
        // by 8 is entered as 8 and gets a guide at 4 only, while a blank line under it is entered
        // as 9 and gets guides at 4 and 8.
        indentAmounts[&line] = inherited % tabSize == 0 ? inherited + 1 : inherited;
    };
    // Goes from the top down, since a blank line takes its amount from the entries already made
    // for lines above it.
    for (const auto& line : View().ViewLineManager().VisibleViewLines()) add(*line);
    // Blank lines have the guides of the text above them, also when nothing but that has changed.
    for (const auto& line : arguments.addedOrUpdatedViewLines) former.erase(line.get());
    // Compares the lines that stayed and were not laid out anew. When text goes from an indent of
    // 4 to 8 with a tab size of 4, a blank line below it goes from 5 to 9 and has to be drawn
    // again.
    bool isOther = std::ranges::any_of(former, [&](const auto& entry) {
        auto present = indentAmounts.find(entry.first);
        return present != indentAmounts.end() && present->second != entry.second;
    });
    if (isOther) View().InvalidateRender();
}

// Takes the nearest line above that has an entry, blank ones included, as these hand the amount
// on. Without one, it looks in the snapshot for text above the view.
int IndentationGuideAdornmentManager::GetInheritedIndentAmount(const ITextViewLine& viewLine) const {
    constexpr int MostLinesToLookAt = 27;
    const auto& visible = View().ViewLineManager().VisibleViewLines();
    const ITextViewLine* nearest = nullptr;
    for (const auto& line : visible) {
        // Relies on the visible lines being in the order of their offsets.
        if (line->StartOffset() >= viewLine.StartOffset()) break;
        if (indentAmounts.contains(line.get())) nearest = line.get();
    }
    if (nearest) return std::max(0, indentAmounts.at(nearest));
    if (visible.Count() == 0 || visible[0]->IsFirstLine()) return 0;

    const auto& snapshot = *viewLine.Snapshot();
    int first = snapshot.Lines().IndexOf(visible[0]->StartOffset());
    // With 100 as the index of the first visible line, this looks at 99 down to 73, which is 27
    // lines. The limit keeps a long run of blank lines from slowing down the layout; past it the
    // indent counts as 0.
    for (int line = first - 1; line >= std::max(0, first - MostLinesToLookAt); --line) {
        auto text = snapshot.Lines()[line];
        if (text.FirstNonWhitespaceCharacterOffset() < text.EndOffset()) return text.IndentAmount();
    }
    return 0;
}

void IndentationGuideAdornmentManager::Draw(TextViewDrawContext& context) const {
    const auto& brush = context.GetBrush(DisplayBrush::IndentationGuidesBackground);
    if (!IsActive() || !brush) return;
    int tabSize = View().Corvanta().Document()->TabSize();
    double tabWidth = View().DefaultSpaceWidth() * tabSize;
    const Rect& area = context.TextAreaBounds();
    for (const auto& line : context.ViewLines()) {
        auto amount = indentAmounts.find(line.get());
        if (amount == indentAmounts.end()) continue;
        // Left of the text only, and not at the edge.
        Rect bounds = line->Bounds();
        double left = area.x + line->TextBounds().x - View().ScrollState().horizontalAmount;
        for (int i = 1; i * tabSize < amount->second; ++i) {
            Rect guide(left + i * tabWidth, area.y + bounds.y, 1, bounds.height);
            context.FillRectangle(ui::RectExtensions::RoundToPixels(guide), brush);
        }
    }
}

}  // namespace veltramond::editor
