#pragma once

#include "veltramond/base/task.h"
#include "veltramond/editor/view/text_view_tagging.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"

#include <memory>
#include <stop_token>
#include <vector>

namespace veltramond::editor {

class EditorView;

/// Marks one of two delimiters that belong together.
class IDelimiterHighlightTag {
    INTERFACE(IDelimiterHighlightTag)
public:
    virtual ~IDelimiterHighlightTag() = default;
    /// Where a caret has to stand to be at the delimiter.
    virtual text::StructureMatchEdges MatchEdges() const = 0;
};

class DelimiterHighlightTag final : public Object, public IDelimiterHighlightTag {
    CLASS(DelimiterHighlightTag, Object)
public:
    explicit DelimiterHighlightTag(text::StructureMatchEdges matchEdges) : matchEdges(matchEdges) {}
    text::StructureMatchEdges MatchEdges() const override { return matchEdges; }

private:
    text::StructureMatchEdges matchEdges;
};

/// Finds the delimiter at the caret and its partner, as the language's IStructureMatcher sees them, once the caret rests.
/// The search runs in the background, however far away the partner is. Each view with the focus has its own marks; a
/// language that wants them registers the provider.
class DelimiterHighlightTagger final : public text::CollectionTagger<IDelimiterHighlightTag> {
    CLASS(DelimiterHighlightTagger, text::CollectionTagger<IDelimiterHighlightTag>)
public:
    explicit DelimiterHighlightTagger(EditorView& view);
    static Ref<ITextViewTaggerProvider> CreateProvider();

protected:
    void OnConstructed() override;
    void OnClosed() override;

private:
    static constexpr int DelayMilliseconds = 100;
    using Matches = std::vector<text::StructureMatchResult>;

    bool IsActive() const;
    void OnSelectionChanged();
    bool IsAtMark(int32_t offset);
    /// Marks nothing, and looks anew when the caret rests.
    void Reset();
    base::Task<> MarkDelimiters();
    void UpdateTags(const Matches& matches);

    EditorView& view;
    Timer timer;
    std::stop_source cancellation;  // of the search that runs
    std::vector<Subscription> events;
};

}  // namespace veltramond::editor
