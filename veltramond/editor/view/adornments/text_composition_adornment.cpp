/*
 * Shows the text an input method is composing inside the editor's own lines. Show lays the text
 * out once and adds a tag for each selection range; all of these tags share that one layout and
 * reserve its width in the line. The adornment manager later paints from the tag alone, so the two
 * classes never call each other. Each Show first drops the former tags, and an empty composition
 * therefore ends the display.
 */
#include "veltramond/editor/view/adornments/text_composition_adornment.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/text_layout.h"

namespace veltramond::editor {

// Which text

TextCompositionTagger::TextCompositionTagger(EditorView& view)
    : CollectionTagger(u"TextComposition", {}, view.Corvanta().Document(), false), view(view) {}

void TextCompositionTagger::OnConstructed() {
    CollectionTagger::OnConstructed();
    // The tagger is built for one document, so it has to move along when the control gets another
    // one.
    subscriptions.push_back(view.Corvanta().DocumentChanged().Subscribe(
        [this](Corvanta& corvanta, auto&) { ChangeDocument(corvanta.Document()); }));
    subscriptions.push_back(view.Closed().Subscribe([this](auto&, auto&) { Close(); }));
}

void TextCompositionTagger::Show(const platform::TextComposition& composition) {
    if (composition.text.empty() && Count() == 0) return;
    // The batch lives until the function returns, so it covers Clear as well as every Add below.
    auto batch = CreateBatch();
    Clear();
    widthBehindCaret = 0;
    if (composition.text.empty() || view.Corvanta().Document()->IsReadOnly()) return;

    int length = static_cast<int>(composition.text.size());
    std::shared_ptr<ui::TextLayout> layout =
        view.Canvas()->CreateTextLayout(composition.text, 0, view.DefaultFont(), view.DefaultForegroundColor());
    layout->SetUnderline(0, length, true);
    const auto& line = layout->Lines().front();
    if (composition.caret < length) {
        widthBehindCaret = line.Width() - line.GetCharacterBounds(composition.caret, false).rect.x;
    }
    // Signs from another font do not make the line higher.
    auto metrics = platform::MeasureFont(view.DefaultFont());
    auto plain = view.Canvas()->CreateTextLayout(u"x", 0, view.DefaultFont(), view.DefaultForegroundColor());
    // Brings both baselines together. With 12 for plain text and 15 for a layout that uses a
    // taller font, the drop is -3 and the layout is drawn 3 higher.
    double drop = base::RoundHalfAwayFromZero(plain->Lines().front().Baseline() - line.Baseline());
    const auto& snapshot = view.CurrentSnapshot();
    const auto& ranges = view.Selection().Ranges();
    for (int32_t i = 0; i < ranges.Count(); ++i) {
        int32_t end = view.PositionToOffset(ranges[i].endPosition);
        // An empty selection or one over several lines gives an empty range at its end, so no
        // selected text is hidden. A selection from 9 back to 4 is put in order as 4 to 9 on
        // adding.
        text::TextRange replaced(CanReplace(ranges[i]) ? view.PositionToOffset(ranges[i].startPosition) : end, end);
        auto tag = Make<TextCompositionTag>(u"TextComposition" + base::ToText(i), composition, layout,
                                            platform::Size(line.Width(), metrics.height), metrics.baseline, drop);
        Add({snapshot, replaced.NormalizedTextRange()}, tag, text::TextRangeTrackingModes::Default);
    }
}

// Looks

void TextCompositionAdornmentManager::AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                                                   const text::TagSnapshotRange<TextCompositionTag>& tagRange,
                                                   const TextBounds& bounds) {
    // The closure holds its own reference to the tag, so the layout stays alive for drawing even
    // after Show has cleared the tags.
    auto draw = [tag = tagRange.tag](TextViewDrawContext& context, const Adornment& adornment) {
        const Rect& area = context.TextAreaBounds();
        const auto& line = tag->Layout().Lines().front();
        Point place(area.x + adornment.Location().x - context.View().ScrollState().horizontalAmount,
                    area.y + adornment.Location().y + tag->Drop());
        const auto& composition = tag->Composition();
        // The active clause is filled before the text is drawn, or the brush would cover the
        // characters. It can give several rectangles.
        if (const auto& brush = context.GetBrush(DisplayBrush::SelectedTextBackground); brush && composition.activeLength) {
            for (const auto& clause : line.GetTextBounds(composition.activeStart, composition.activeLength, false)) {
                context.FillRectangle(clause.rect.Offset(place), brush);
            }
        }
        context.DrawText(line, place);
    };
    AdornmentLayer()->AddAdornment(reason, draw, bounds.rect, {.tag = tagRange.tag->Key(), .viewLine = viewLine});
}

}  // namespace veltramond::editor
