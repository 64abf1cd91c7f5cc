/*
 * Answers what assistive programs ask about a piece of a view's text, using a range tied to the
 * snapshot it was made in. Reading and searching work on that stored snapshot, while rectangles,
 * selection and scrolling first bring the range to the view's current snapshot through
 * CurrentRange. Comparisons bring two ranges into one snapshot through Align. The view is held
 * weakly, and View turns a lost or closed one into an exception, so whatever passes through it can
 * throw.
 */
#include "veltramond/editor/view/automation/text_range_provider.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/lexing/search/text_searcher.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace veltramond::editor {

using platform::ITextRangeProvider;
using platform::TextPatternRangeEndpoint;

// The range must be given in offsets of the view's current snapshot, because it is bound to that
// one here. The view must already be held by a shared pointer, or shared_from_this throws.
TextRangeProvider::TextRangeProvider(EditorView& view, const text::TextRange& range)
    : view(std::static_pointer_cast<EditorView>(view.shared_from_this())), snapshotRange(view.CurrentSnapshot(), range) {}

Ref<EditorView> TextRangeProvider::View() const {
    auto shown = view.lock();
    // Somebody else may still hold a view that has been closed, so a successful lock is not
    // enough.
    if (!shown || shown->IsClosed()) throw base::InvalidOperationException(u"The view is gone.");
    return shown;
}

text::TextRange TextRangeProvider::CurrentRange() const {
    // The stored range is never moved; each call translates it afresh from its own snapshot. The
    // text may have been deleted since then, so callers that act on the result test IsDeleted
    // first.
    return snapshotRange.TranslateTo(View()->CurrentSnapshot(), text::TextRangeTrackingModes::Default).TextRange();
}

Ref<ITextRangeProvider> TextRangeProvider::Clone() const {
    // The copy is bound to the current snapshot, not to the one of this range. After an edit the
    // two may therefore give different texts, since GetText reads the stored snapshot.
    return Make<TextRangeProvider>(*View(), CurrentRange());
}

// Comparing

static const TextRangeProvider& Check(const Ref<ITextRangeProvider>& range, std::u16string_view parameterName) {
    if (!range) throw base::ArgumentNullException(parameterName);
    // Only this class has a snapshot range to align with, so another implementation of the
    // interface is refused.
    if (auto* own = dynamic_cast<const TextRangeProvider*>(range.get())) return *own;
    throw base::ArgumentException(parameterName, u"Range being compared does not come from the same text provider.");
}

/// Both in the newer of their two texts. None for different documents.
static std::optional<std::pair<text::TextRange, text::TextRange>> Align(const text::TextSnapshotRange& left,
                                                                        const text::TextSnapshotRange& right) {
    if (left.IsDeleted() || right.IsDeleted()) return std::nullopt;
    auto document = left.Snapshot()->Document();
    if (!document || document != right.Snapshot()->Document()) return std::nullopt;
    // Translation only goes forward: with versions 3 and 5, both ranges end up in version 5 and
    // their offsets can be compared.
    bool isLeftNewer = left.Snapshot()->Version()->Number() >= right.Snapshot()->Version()->Number();
    const auto& newer = (isLeftNewer ? left : right).Snapshot();
    auto translate = [&](const text::TextSnapshotRange& range) {
        return range.TranslateTo(newer, text::TextRangeTrackingModes::Default).TextRange();
    };
    return std::pair(translate(left), translate(right));
}

bool TextRangeProvider::Compare(const Ref<ITextRangeProvider>& range) const {
    auto both = Align(snapshotRange, Check(range, u"range").snapshotRange);
    // Deleted ranges and ranges of different documents simply count as unequal here, whereas
    // CompareEndpoints throws for them.
    return both && both->first == both->second;
}

int TextRangeProvider::CompareEndpoints(TextPatternRangeEndpoint endpoint, const Ref<ITextRangeProvider>& targetRange,
                                        TextPatternRangeEndpoint targetEndpoint) const {
    auto both = Align(snapshotRange, Check(targetRange, u"targetRange").snapshotRange);
    if (!both) {
        throw base::ArgumentException(u"targetRange", u"Range being compared does not come from the same document.");
    }
    auto offsetOf = [](const text::TextRange& range, TextPatternRangeEndpoint end) {
        return end == TextPatternRangeEndpoint::Start ? range.startOffset : range.endOffset;
    };
    int32_t own = offsetOf(both->first, endpoint), other = offsetOf(both->second, targetEndpoint);
    // Gives the sign of the difference: for offsets 3 and 7 it is 0 - 1 = -1, and for equal
    // offsets 0.
    return (own > other) - (own < other);
}

// The text

std::u16string TextRangeProvider::GetText(int maxLength) const {
    // A length of -1 asks for the whole text, and 0 for none of it.
    if (maxLength < -1) throw base::ArgumentOutOfRangeException(u"maxLength");
    if (snapshotRange.IsDeleted()) return {};
    auto range = snapshotRange.TextRange().NormalizedTextRange();
    int32_t length = range.AbsoluteLength();
    // For a range from 10 to 25 and a limit of 5, the length drops from 15 to 5 and offsets 10 to
    // 15 are read.
    if (maxLength >= 0) length = std::min(length, maxLength);
    return snapshotRange.Snapshot()->GetSubstring({range.startOffset, range.startOffset + length});
}

std::vector<Rect> TextRangeProvider::GetBoundingRectangles() const {
    auto shown = View();
    auto range = CurrentRange();
    std::vector<Rect> places;
    if (range.IsDeleted()) return places;
    range = range.NormalizedTextRange();
    for (const auto& line : shown->VisibleViewLines()) {
        auto all = line->TextRangeIncludingLineTerminator();
        // Cuts the range down to this line. For a range from 5 to 12, a line from 0 to 8 gives 5
        // to 8, while a line from 12 to 20 gives an empty part and is skipped. An empty range thus
        // has no rectangles.
        text::TextRange part(std::max(range.startOffset, all.startOffset), std::min(range.endOffset, all.endOffset));
        if (part.startOffset >= part.endOffset) continue;
        for (const auto& bounds : line->GetTextBounds(part)) places.push_back(shown->TransformFromTextArea(bounds.rect));
    }
    return places;
}

Ref<ITextRangeProvider> TextRangeProvider::FindText(std::u16string_view text, bool isBackward, bool ignoreCase) const {
    if (snapshotRange.IsDeleted()) return nullptr;
    // The search gets options of its own, so those that the user edits in the control stay
    // untouched.
    EditorSearchOptions options;
    options.SetFindText(std::u16string(text));
    options.SetMatchCase(!ignoreCase);
    options.SetSearchUp(isBackward);
    auto range = snapshotRange.TextRange().NormalizedTextRange();
    // The search runs in the stored snapshot, because the offsets of the range are only valid
    // there.
    auto found = text::TextSearcher::FindNext(snapshotRange.Snapshot(), options, range.startOffset, true, range);
    if (found.results.IsEmpty()) return nullptr;
    auto shown = View();
    // The constructor binds its range to the current snapshot, so the match has to be translated
    // there first.
    auto match =
        found.results[0].FindSnapshotRange().TranslateTo(shown->CurrentSnapshot(), text::TextRangeTrackingModes::Default);
    return Make<TextRangeProvider>(*shown, match.TextRange());
}

Ref<ITextRangeProvider> TextRangeProvider::FindAttribute(int, const Value&, bool) const {
    throw base::NotImplementedException(u"The text has no attributes.");
}

// The view

void TextRangeProvider::Select() {
    auto range = CurrentRange();
    if (!range.IsDeleted()) View()->Selection().SelectRange(range);
}

void TextRangeProvider::ScrollIntoView(bool alignToTop) {
    auto shown = View();
    auto range = CurrentRange();
    if (range.IsDeleted()) return;
    // The flag picks which end of the range is handed to the scroller.
    shown->Scroller().EnsureVisible(shown->OffsetToPosition(alignToTop ? range.FirstOffset() : range.LastOffset()));
}

void TextRangeProvider::AddToSelection() {
    throw base::InvalidOperationException(u"Only one range can be selected.");
}

void TextRangeProvider::RemoveFromSelection() {
    throw base::InvalidOperationException(u"Only one range can be selected.");
}

}  // namespace veltramond::editor
