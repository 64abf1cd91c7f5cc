#pragma once

#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/editor/outlining/outlining_tree.h"

#include <vector>

namespace veltramond::editor {

/// Where the regions of a piece of text start and end: a source's answers, collected without holding anybody up.
struct OutliningActions {
    struct Action {
        int32_t offset;
        OutliningAnswer answer;
    };
    std::vector<Action> actions;
    /// The text that was gone through.
    text::TextRange textRange;

    /// At most so much of it.
    static OutliningActions Collect(IOutliningSource& source, const text::TextRange& textRange, size_t maximumCount);
};

/// A part of the text that a tree has to be compared with, and what is known at its start.
struct OutliningRest {
    /// A region around the start, as it was before anything was compared.
    struct FormerRegion {
        Ref<const OutliningNodeDefinition> definition;
        int32_t end;
    };

    /// Nothing when it is Deleted.
    text::TextRange textRange = text::TextRange::Deleted;
    /// Whether the text before the start was compared, so that the lists below are right.
    bool isContinued = false;
    std::vector<FormerRegion> formerRegions;  // the outermost first
    /// The regions around the start that lie too deep for the tree.
    std::vector<Ref<const OutliningNodeDefinition>> deepRegions;

    bool IsNothing() const { return textRange.IsDeleted(); }
};

/// Makes a tree agree with what a source says. Regions that start where they did, and are of the same kind, stay, folded or
/// not. The scan goes on behind the changed text until the same regions are open as before, with the same ends: then all
/// that follows is right already.
///
/// A start or an end without a definition is an InvalidOperationException.
class OutliningScan {
public:
    /// Goes as far as the actions do, and answers what is left.
    static OutliningRest Run(OutliningTree& tree, const OutliningActions& actions, OutliningRest changedText);
    /// Where to begin for a change at an offset: in regions that lie too deep for the tree, they are counted from the start.
    static int32_t FindStart(OutliningTree& tree, int32_t offset);

private:
    OutliningScan(OutliningTree& tree, OutliningRest changedText);

    void FollowFormerRegions(int32_t offset);
    /// The walker comes to a region that was there before.
    void NoteFormerRegion();
    /// How far the regions around the offset, or what is inside them, may still be wrong.
    int32_t FindUnsettledEnd(int32_t offset) const;

    void Visit(int32_t offset, const OutliningAnswer& answer);
    void Start(int32_t offset, const Ref<const OutliningNodeDefinition>& definition);
    void End(int32_t offset, const OutliningAnswer& answer);
    /// Answers whether the end belongs to a region that is not in the tree.
    bool EndDeepRegion(const OutliningNodeDefinition& definition);
    void OpenNodesThatEnd(int32_t offset);

    OutliningTree& tree;
    OutliningTreeWalker walker;
    std::vector<OutliningRest::FormerRegion> formerRegions;  // around the present place
    std::vector<Ref<const OutliningNodeDefinition>> deepRegions;
};

}  // namespace veltramond::editor
