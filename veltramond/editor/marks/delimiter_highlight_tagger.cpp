#include "veltramond/editor/marks/delimiter_highlight_tagger.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <algorithm>

namespace veltramond::editor {

using text::StructureMatchEdges;
using text::TextRange;

DelimiterHighlightTagger::DelimiterHighlightTagger(EditorView& view)
    : CollectionTagger(u"DelimiterHighlight", {}, view.Corvanta().Document(), false),
      view(view),
      timer([this] { MarkDelimiters().Forget(); }) {}

Ref<ITextViewTaggerProvider> DelimiterHighlightTagger::CreateProvider() {
    using Provider = TextViewTaggerProvider<DelimiterHighlightTagger>;
    return Make<Provider>(&base::TypeOf<DelimiterHighlightTagger>(), [](TextView& view) {
        auto* editorView = base::As<EditorView>(&view);
        return editorView ? Make<DelimiterHighlightTagger>(*editorView) : nullptr;
    });
}

void DelimiterHighlightTagger::OnConstructed() {
    CollectionTagger::OnConstructed();
    Corvanta& corvanta = view.Corvanta();
    events.push_back(view.HasFocusChanged().Subscribe([this](auto&, auto&) { Reset(); }));
    events.push_back(view.SelectionChanged().Subscribe([this](auto&, auto&) { OnSelectionChanged(); }));
    events.push_back(corvanta.DocumentTextChanged().Subscribe([this](auto&, auto&) { Reset(); }));
    events.push_back(corvanta.DocumentChanged().Subscribe([this](Corvanta& sender, auto&) {
        ChangeDocument(sender.Document());
        Reset();
    }));
    events.push_back(view.Closed().Subscribe([this](auto&, auto&) { Close(); }));
    Reset();
}

void DelimiterHighlightTagger::OnClosed() {
    timer.Stop();
    cancellation.request_stop();
    events.clear();
}

bool DelimiterHighlightTagger::IsActive() const {
    return view.HasFocus() && view.Corvanta().IsDelimiterHighlightingEnabled();
}

void DelimiterHighlightTagger::Reset() {
    cancellation.request_stop();
    if (Count() > 0) Clear();
    IsActive() ? timer.Start(DelayMilliseconds) : timer.Stop();
}

/// While the caret stays at one of the delimiters, they stay marked.
void DelimiterHighlightTagger::OnSelectionChanged() {
    if (!IsActive() || Count() == 0 || !IsAtMark(view.Selection().EndOffset())) Reset();
}

bool DelimiterHighlightTagger::IsAtMark(int32_t offset) {
    const auto& snapshot = view.CurrentSnapshot();
    auto ranges = TagRanges();
    return std::ranges::any_of(ranges, [&](auto& tagRange) {
        TextRange range = tagRange.versionRange.Translate(snapshot).TextRange();
        if (range.IsDeleted()) return false;
        auto has = [edges = tagRange.tag->MatchEdges()](StructureMatchEdges edge) {
            return (static_cast<int>(edges) & static_cast<int>(edge)) != 0;
        };
        return (offset == range.startOffset && has(StructureMatchEdges::Start)) ||
               (offset == range.endOffset && has(StructureMatchEdges::End)) ||
               (offset > range.startOffset && offset < range.endOffset);
    });
}

base::Task<> DelimiterHighlightTagger::MarkDelimiters() {
    auto matcher = view.Corvanta().Document()->Language()->GetService<text::IStructureMatcher>();
    if (!IsActive() || !matcher) co_return;
    auto keepControl = platform::RefOf(view.Corvanta());
    auto keepView = platform::RefOf(view);
    auto keep = RefTo(this);
    cancellation = {};
    std::stop_token token = cancellation.get_token();
    text::TextSnapshotOffset caret(view.CurrentSnapshot(), view.Selection().EndOffset());
    auto search = base::RunOnThreadPool([matcher, caret, token] { return matcher->Match(caret, false, token); });
    Matches matches = co_await search;
    if (!token.stop_requested()) UpdateTags(matches);
}

void DelimiterHighlightTagger::UpdateTags(const Matches& matches) {
    auto batch = CreateBatch();
    Clear();
    bool isOutdated = matches.size() < 2 || matches.front().snapshotRange.Snapshot() != view.CurrentSnapshot();
    if (isOutdated || !IsActive()) return;
    for (const text::StructureMatchResult& match : matches) {
        auto hidden = view.CollapsedRegionManager()->GetCollapsedRange(match.snapshotRange.StartOffset());
        if (hidden.Contains(match.snapshotRange.TextRange()) && !hidden.IsDeleted()) return;
        Add(match.snapshotRange, Make<DelimiterHighlightTag>(match.matchEdges));
    }
}

}  // namespace veltramond::editor
