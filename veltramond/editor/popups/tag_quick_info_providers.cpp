/*
 * Finds what a tip could be about at a text offset or under the pointer, and opens the tip for it.
 * Each provider works in two steps: GetContext returns a tag with its range, or an empty Value
 * when there is nothing to show, and Open later turns that context into a QuickInfoSession. The
 * context is also stored in the session, so that it can be compared with what is found next.
 * Because the text may change between the two steps, Open translates the tag's range to the view's
 * current snapshot before placing the tip. Tips on wavy lines and folded regions stand beside
 * their text, those on signs beside the margin.
 */
#include "veltramond/editor/popups/tag_quick_info_providers.h"

#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/platform/elements/text_block.h"

#include <algorithm>

namespace veltramond::editor {

/// Opens a tip on the text that a tag is on.
static bool OpenOver(EditorView& view, const Value& context, const text::TextSnapshotRange& range,
                     const Ref<platform::FrameworkElement>& content) {
    // Without content no session is made, and the caller learns that nothing was opened.
    if (!content) return false;
    auto session = Make<QuickInfoSession>();
    session->SetContext(context);
    session->SetContent(Value(content));
    session->Open(view, range.TranslateTo(view.CurrentSnapshot(), text::TextRangeTrackingModes::Default).TextRange());
    // A session can close itself while opening, for instance when its text is out of view, so the
    // result is asked for afterwards.
    return session->IsOpen();
}

// Wavy lines

Value SquiggleTagQuickInfoProvider::GetContext(EditorView& view, int32_t offset) {
    // The first tag that has a content provider and covers the offset wins. An empty range counts
    // only at the very end: in a text of length 10, a tag from 10 to 10 is found at offset 10.
    const auto& snapshot = view.CurrentSnapshot();
    auto tags = view.CreateTagAggregator<ISquiggleTag>();
    for (const auto& tagRange : tags->GetTags({snapshot, offset})) {
        const auto& range = tagRange.snapshotRange.TextRange();
        // An end that is missing is marked behind the last character.
        bool isMissingEnd = range.IsZeroLength() && offset == snapshot->Length() && range.startOffset == offset;
        if (tagRange.tag->ContentProvider() && (range.Contains(offset) || isMissingEnd)) return SquiggleTagContext{tagRange};
    }
    return {};
}

bool SquiggleTagQuickInfoProvider::Open(EditorView& view, const SquiggleTagContext& context) {
    const auto& [range, tag] = context.tagRange;
    return OpenOver(view, context, range, tag->ContentProvider()->GetContent());
}

// Signs beside lines

Value IndicatorQuickInfoProvider::GetContext(const HitTestResult& hitTestResult) {
    auto margin = hitTestResult.ViewMargin();
    // Only a hit on the indicator margin counts; elsewhere the line stays null and the result is
    // empty.
    auto line = margin && margin->Key() == EditorViewMarginKeys::Indicator ? hitTestResult.ViewLine() : nullptr;
    if (!line || !hitTestResult.View()) return {};
    // The last one lies on top.
    Value context;
    auto tags = hitTestResult.View()->CreateTagAggregator<IIndicatorTag>();
    for (const auto& tagRange : tags->GetTags(line->SnapshotRange())) {
        // Each match replaces the one before it, so the loop runs to the end. A tag without a
        // content provider never hides one below it that has something to say.
        bool isHere = tagRange.snapshotRange.TextRange().IntersectsWith(line->TextRange());
        if (isHere && tagRange.tag->ContentProvider()) context = IndicatorTagContext{tagRange};
    }
    return context;
}

bool IndicatorQuickInfoProvider::Open(EditorView& view, const IndicatorTagContext& context) {
    const auto& [range, tag] = context.tagRange;
    auto margin =
        std::ranges::find(view.Margins(), EditorViewMarginKeys::Indicator, [](const auto& each) { return each->Key(); });
    // The tip belongs to the line on which the tag starts now, however many lines the tag covers.
    auto start = range.TranslateTo(view.CurrentSnapshot(), text::TextRangeTrackingModes::Default).StartOffset();
    auto line = view.GetViewLine(start);
    auto content = tag->ContentProvider()->GetContent();
    if (margin == view.Margins().end() || !line || !content) return false;

    // The rectangle spans the margin's width from the view's left edge, with 2 units added above
    // and below: a line at 40 with height 16 gives 38 and height 20. Since it is placed against
    // the view and not against text, the session gets a deleted text range.
    Rect place = view.TransformFromTextArea(line->Bounds());
    auto session = Make<QuickInfoSession>();
    session->SetContext(context);
    session->SetContent(Value(content));
    session->Open(view, platform::PlacementMode::Bottom, RefOf(view),
                  {0, place.y - 2, (*margin)->ActualWidth(), place.height + 4});
    return session->IsOpen();
}

// Folded regions

CollapsedRegionQuickInfoProvider::CollapsedRegionQuickInfoProvider(std::u16string key)
    : QuickInfoProvider(std::move(key), {text::Ordering(u"SquiggleTag", text::OrderPlacement::After)}) {}

Value CollapsedRegionQuickInfoProvider::GetContext(const HitTestResult& hitTestResult) {
    if (hitTestResult.Type() != HitTestResultType::ViewTextAreaOverIntraTextSpacer) return {};
    const auto& tagRange = hitTestResult.IntraTextSpacerTag();
    // Other tags can reserve space within a line too, so the tag must be that of a collapsed
    // region, and an empty range would have nothing to show.
    bool isRegion = base::As<ICollapsedRegionTag>(tagRange.tag) && !tagRange.snapshotRange.IsZeroLength();
    return isRegion ? Value(CollapsedRegionContext{tagRange}) : Value();
}

Ref<platform::FrameworkElement> CollapsedRegionQuickInfoProvider::GetContent(EditorView& view,
                                                                             const text::TextSnapshotRange& snapshotRange) {
    // Both kinds of content get the same limits, so a huge region does not become a huge tip.
    constexpr int32_t MaxLines = 25;
    constexpr int32_t MaxLength = 1000;
    auto registry = view.ReadableStyles();
    auto content = isSyntaxHighlightingEnabled
                       ? HtmlContentProvider::FromSnapshotRange(registry, snapshotRange, MaxLines, MaxLength)->GetContent()
                       : PlainTextContentProvider::FromSnapshotRange(snapshotRange, MaxLines, MaxLength)->GetContent();
    // Code is read as it stands in the editor.
    if (auto text = base::As<platform::TextBlock>(content)) text->SetFontFamily(view.Corvanta().FontFamily());
    return content;
}

bool CollapsedRegionQuickInfoProvider::Open(EditorView& view, const CollapsedRegionContext& context) {
    const auto& range = context.tagRange.snapshotRange;
    // GetContent receives the range as it was tagged; only the place of the tip is translated to
    // the current snapshot.
    return OpenOver(view, context, range, GetContent(view, range));
}

}  // namespace veltramond::editor
