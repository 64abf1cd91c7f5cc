#pragma once

#include "veltramond/base/notify.h"
#include "veltramond/editor/outlining/outlining_mode.h"
#include "veltramond/editor/outlining/outlining_node.h"
#include "veltramond/editor/outlining/outlining_scan.h"
#include "veltramond/editor/view/text_view_tagging.h"
#include "veltramond/text/model/text_snapshot_event_args.h"

#include <functional>
#include <mutex>
#include <vector>

namespace veltramond::text {
template <class T>
class TagAggregator;
class ITokenTag;
}  // namespace veltramond::text

namespace veltramond::editor {

class EditorDocument;
class ITextViewLine;

/// What a margin shows beside a line.
enum class OutliningState {
    None = 0,
    /// The line lies in no region.
    IsTopLevel = 1,
    HasCollapsedNode = 2,
    HasExpandedNodeStart = 4,
    HasExpandedNodeEnd = 8,
    /// A region goes on below the line.
    IsOpen = 16,
};
constexpr OutliningState operator|(OutliningState left, OutliningState right) {
    return static_cast<OutliningState>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(OutliningState set, OutliningState any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// The regions of a document that can be folded, and those that are. It follows the text and asks the language's IOutliner:
/// short stretches at once, long ones in the background. Views ask it for tags on the folded text.
///
/// The document owns it; it refers back weakly. Any thread may use it. Its lock is held for short steps only and never while
/// foreign code runs, apart from definitions and sources.
class OutliningManager final : public base::ObservableObject, public ITextViewTaggerProvider {
    CLASS(OutliningManager, base::ObservableObject)
public:
    using TagsChangedEvent = base::Event<OutliningManager&, const text::TagsChangedEventArgs&>;
    using PlainEvent = base::Event<OutliningManager&, const base::EventArgs&>;

    /// A missing document is an ArgumentNullException.
    explicit OutliningManager(const Ref<EditorDocument>& document);

    /// Null when it is gone.
    Ref<EditorDocument> Document() const { return document.lock(); }
    /// Never Default. The document's own mode wins, unless that is Default. All regions go when the mode changes.
    OutliningMode ActiveMode() const;
    void SetActiveMode(OutliningMode value);
    /// The document has another mode or language.
    void UpdateActiveMode();

    // Folding. Places may be told in any version of the text; those in other documents are ignored.
    void ApplyDefaultOutliningExpansion();
    /// Folds whatever implements a definition.
    void CollapseToDefinitions();
    void ExpandAllOutlining();
    /// Unfolds all if anything is folded, else folds all.
    void ToggleAllOutliningExpansion();
    /// Unfolds the first folded region that starts on the line. If there is none, folds those that start there, else the one
    /// that the line lies in.
    void ToggleOutliningExpansion(const ITextViewLine& viewLine);
    void ToggleOutliningExpansion(const text::TextSnapshotOffset& snapshotOffset);
    /// Unfolds whatever hides a character.
    void EnsureExpanded(const text::TextSnapshotOffset& snapshotOffset);
    /// Unfolds what the first folding alone has folded around a character: somebody may have been there before. Answers
    /// whether there was any.
    bool ShowBehindFirstFolding(const text::TextSnapshotOffset& snapshotOffset);
    /// Folds a region, and with it those that open on its first line.
    void CollapseNodesStartingOnLine(const OutliningNode& node);

    // Regions that the user makes. They need the manual mode.
    /// Without a definition, the text is hidden at once.
    void AddManualNode(const text::TextSnapshotRange& snapshotRange,
                       Ref<const OutliningNodeDefinition> definition = nullptr);
    void RemoveManualNode(const text::TextSnapshotOffset& snapshotOffset);
    void RemoveAllManualNodes();

    // Regions
    OutliningNode RootNode();
    /// What can be folded and starts in a range, without what is folded already.
    std::vector<OutliningNode> GetStartingNodes(const text::TextSnapshotRange& snapshotRange);
    OutliningState GetOutliningState(const text::TextSnapshotRange& lineRange);
    /// What is shown in place of a folded region.
    static std::u16string GetCollapsedNodeContent(const OutliningNode& node);

    /// The folded regions on some ranges, the outermost ones only, each in the text of its range.
    struct CollapsedNode {
        text::TextSnapshotRange snapshotRange;
        OutliningNode node;
        /// The same as long as the region exists.
        Value key;
    };
    void VisitCollapsedNodes(const text::NormalizedTextSnapshotRangeCollection& snapshotRanges,
                             const std::function<bool(const CollapsedNode&)>& visit);

    std::vector<const Type*> TagTypes() const override;
    Ref<text::Tagger> GetTagger(const Type& tagType, TextView& view) const override;

    /// Text was folded or unfolded. Raised on any thread.
    TagsChangedEvent& TagsChanged() { return tagsChanged; }
    /// Regions have come, gone or changed, folded or not. Raised on any thread.
    PlainEvent& RegionsChanged() { return regionsChanged; }

    /// While it lives, the regions belong to this thread, and notices wait.
    class Batch {
    public:
        explicit Batch(OutliningManager& manager);
        ~Batch();
        Batch(const Batch&) = delete;

        OutliningTree& Tree() const { return *manager.tree; }
        /// The text that the tree describes.
        const Ref<text::TextSnapshot>& Snapshot() const { return manager.snapshot; }

    private:
        OutliningManager& manager;
    };

protected:
    void OnConstructed() override;

private:
    struct MovedRegion {
        text::TextRange textRange;
        Ref<const OutliningNodeDefinition> definition;
        bool isCollapsed;
    };

    void FoldImplementations();
    /// Without regions.
    void Reset(Ref<text::TextSnapshot> newSnapshot);
    void SetMode(std::optional<OutliningMode> requestedMode);
    /// Folds or unfolds each node that the function has an opinion about.
    void SetCollapsedNodes(const std::function<std::optional<bool>(const OutliningTreeNode&)>& isCollapsed,
                           bool skipsCollapsedChildren = false);
    /// The node at a caret, which may stand right behind it. Null for none.
    OutliningTreeNode* FindNodeAtCaret(const text::TextSnapshotOffset& snapshotOffset);
    text::TextRange ToTree(const text::TextSnapshotRange& snapshotRange,
                           text::TextRangeTrackingModes trackingModes = text::TextRangeTrackingModes::Default) const;
    int32_t ToTree(const text::TextSnapshotOffset& snapshotOffset) const;

    // What the language says (outlining_updates.cpp)
    void OnTextChanged(const text::TextSnapshotChangedEventArgs& arguments);
    void OnParseDataChanged();
    void OnLanguageChanged();
    /// An outliner may come late.
    void FollowServices();
    void OnOutlinerChanged();
    void OnTokensChanged(const text::TextSnapshotRange& snapshotRange);
    void FindOutliner();
    bool IsUpdatedBy(AutomaticOutliningUpdateTrigger trigger) const;
    /// Asks the language about some text: at once as far as that is quickly done, else in the background.
    void Update(std::vector<text::TextRange> changedRanges);
    void UpdateAll();
    /// Answers what was not quickly done.
    OutliningRest UpdateNow(IOutliningSource& source, const text::TextRange& changedRange, int32_t& budget);
    OutliningRest Compare(const OutliningActions& actions, OutliningRest changedText);
    void UpdateLater(OutliningRest rest);
    /// Goes on with what waits. Answers whether that is done, or in somebody else's hands.
    bool UpdatePieces(int maximumCount);
    /// Answers whether there is more.
    bool UpdateNextPiece(Ref<IOutliningSource>& source, int& sourceRequest);
    void OnUpdated();
    /// Whether the parser has read the text since all regions went.
    bool IsParsed() const;
    void FollowFolds(const text::TextChangeRangedOperation& operation);
    /// The regions inside text that is about to move, where they will be.
    std::vector<MovedRegion> FindRegions(const text::MovedText& moved);
    /// Brings them back there: those of the user as they were, and of the language's what is folded.
    void RestoreRegions(std::vector<MovedRegion> regions);
    /// Notes what is folded, by its first character: the rest of its text may change.
    void RememberFolds();
    /// The same when the regions go with the text around them.
    void RememberFolds(const text::TextSnapshotChangedEventArgs& arguments);
    /// Folds the regions that are there again. Those whose end is still missing may have to wait.
    void RestoreFolds(bool includesOpenNodes);

    WeakRef<EditorDocument> document;
    mutable std::recursive_mutex lock;
    int batchLevel = 0;
    std::unique_ptr<OutliningTree> tree;
    Ref<text::TextSnapshot> snapshot;
    OutliningMode activeMode = OutliningMode::Automatic;

    Ref<IOutliner> outliner;  // of the language, or null
    /// What that has not been asked about yet.
    OutliningRest pending;
    bool isUpdating = false;
    /// Counts whatever makes a source outdated.
    int request = 0;
    /// The parser was faster than the notice of the text that it has parsed.
    bool hasParseDataToCome = false;
    /// Regions that are folded as soon as they are there again: a comment that is still open, or a parser that is late, may
    /// hide them for some time.
    std::vector<LostFold> lostFolds;
    /// Of the text when all regions went.
    int32_t resetVersion = 0;
    /// The next regions are folded as their definitions say.
    bool requiresDefaultCollapse = true;
    /// Somebody wanted to see definitions only, when not all regions were there.
    bool requiresDefinitionsOnly = false;
    Ref<text::TagAggregator<text::ITokenTag>> tokenTags;

    TagsChangedEvent tagsChanged;
    PlainEvent regionsChanged;
    std::vector<Subscription> documentEvents;
    Subscription tokensChanged;
    Subscription serviceAdded;
    Subscription serviceRemoved;
};

}  // namespace veltramond::editor
