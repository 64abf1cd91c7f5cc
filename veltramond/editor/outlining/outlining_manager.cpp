/*
 * Keeps a tree of foldable regions for one snapshot of a document and lets callers fold, query and
 * edit them. Public methods that touch the tree open a Batch, which holds the recursive lock;
 * ToTree moves places from other versions of the text to the tree's snapshot, then a walker finds
 * the nodes there. The tree gathers its changes until the outermost Batch ends, which releases the
 * lock and raises the events. A change of mode goes through SetMode, which drops the regions and
 * asks for new ones.
 */
#include "veltramond/editor/outlining/outlining_manager.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/invariant.h"
#include "veltramond/base/log.h"
#include "veltramond/editor/outlining/collapsed_region_tagger.h"
#include "veltramond/editor/view/corvanta.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

using text::TextRange;
using text::TextRangeTrackingModes;
using text::TextSnapshotOffset;
using text::TextSnapshotRange;

OutliningManager::OutliningManager(const Ref<EditorDocument>& document) : document(document) {
    if (!document) throw base::ArgumentNullException(u"document");
    Reset(document->CurrentSnapshot());
}

void OutliningManager::OnConstructed() {
    ObservableObject::OnConstructed();
    auto source = Document();
    documentEvents.push_back(
        source->TextChanged().Subscribe([this](auto&, const auto& arguments) { OnTextChanged(arguments); }));
    documentEvents.push_back(source->ParseDataChanged().Subscribe([this](auto&, auto&) { OnParseDataChanged(); }));
    documentEvents.push_back(source->LanguageChanged().Subscribe([this](auto&, auto&) { OnLanguageChanged(); }));
    FollowServices();
    // The outliner has to be known before the mode, as SetMode turns Default into Automatic or
    // Manual by it. Since activeMode starts as Automatic, a document that ends up with that mode
    // leaves SetMode early, without Reset or UpdateAll.
    FindOutliner();
    UpdateActiveMode();
}

// Whoever looks at the regions or changes them

/// Regions lie within the one around them, in order and without overlaps. Behind an open one there is nothing.
static void CheckRegions(const OutliningTree& tree) {
    struct Place {
        const OutliningTreeNode* node;
        int32_t start, end;
    };
    std::vector<Place> places{{tree.Root().get(), 0, tree.Length()}};
    while (!places.empty()) {
        auto [node, start, end] = places.back();
        places.pop_back();
        int32_t last = start;
        for (const auto& child : node->children) {
            // Offsets count from the start of the parent. In a parent at 10 to 50, a child from 5
            // to 20 lies at 15 to 30, and an open one from 5 at 15 to 50.
            int32_t childStart = start + child->start, childEnd = child->IsOpen() ? end : start + child->end;
            INVARIANT(child->parent == node);
            INVARIANT(last <= childStart && childStart < childEnd && childEnd <= end);
            INVARIANT(!child->IsOpen() || child == node->children.back());
            last = childEnd;
            places.push_back({child.get(), childStart, childEnd});
        }
    }
}

OutliningManager::Batch::Batch(OutliningManager& manager) : manager(manager) {
    // The lock guards batchLevel, so it comes first. It is recursive: a Batch within another on
    // the same thread only raises the level.
    manager.lock.lock();
    ++manager.batchLevel;
}

// An inner Batch leaves the changes in the tree for the outermost one, so a whole operation gives
// one round of notices. Handlers run after the unlock and do not hold up other threads.
OutliningManager::Batch::~Batch() {
    bool isLast = --manager.batchLevel == 0;
    if constexpr (base::ChecksInvariants) {
        if (isLast) CheckRegions(*manager.tree);
    }
    auto changes = isLast ? manager.tree->TakeChanges() : OutliningTree::Changes();
    // Taken under the lock, as another thread may replace manager.snapshot once that is free.
    Ref<text::TextSnapshot> snapshot = changes.hasOtherRegions ? manager.snapshot : nullptr;
    manager.lock.unlock();
    if (!changes.hasOtherRegions) return;
    // An exception that left a destructor would end the program.
    try {
        if (!changes.collapsedText.IsDeleted())
            manager.tagsChanged.RaiseToAll(manager, {TextSnapshotRange(snapshot, changes.collapsedText)});
        manager.regionsChanged.RaiseToAll(manager, {});
    } catch (...) {
        base::Log(u"A handler of changed folds", std::current_exception());
    }
}

TextRange OutliningManager::ToTree(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes) const {
    if (snapshotRange.IsDeleted()) return TextRange::Deleted;
    // The tracking modes do not apply here: an empty range stays empty even with
    // DeleteWhenZeroLength, so callers that want none test for it themselves.
    if (snapshotRange.Snapshot() == snapshot) return snapshotRange.TextRange();
    const text::TextVersion& version = *snapshotRange.Snapshot()->Version();
    if (!version.IsOfSameDocument(*snapshot->Version())) return TextRange::Deleted;
    return TextRange::Translate(version, *snapshot->Version(), snapshotRange.TextRange(), trackingModes);
}

int32_t OutliningManager::ToTree(const TextSnapshotOffset& snapshotOffset) const {
    return ToTree(TextSnapshotRange(snapshotOffset)).startOffset;
}

void OutliningManager::Reset(Ref<text::TextSnapshot> newSnapshot) {
    bool hadRegions = tree && !tree->IsEmpty();
    snapshot = std::move(newSnapshot);
    tree = std::make_unique<OutliningTree>(snapshot->Length());
    // The new tree knows nothing of the old one; without this note the Batch would not learn that
    // regions have gone.
    if (hadRegions) tree->NoteReplacement();
    pending = {};
    requiresDefinitionsOnly = false;
    resetVersion = snapshot->Version()->Number();
    ++request;
}

// Modes

OutliningMode OutliningManager::ActiveMode() const {
    std::lock_guard guard(lock);
    return activeMode;
}

void OutliningManager::SetActiveMode(OutliningMode value) {
    if (value != ActiveMode()) SetMode(value);
}

void OutliningManager::UpdateActiveMode() {
    SetMode(std::nullopt);
}

// The inner scope ends the Batch before OnPropertyChanged, so those handlers run after the Batch
// has given up its lock and its notices. If the mode stays the same, the return keeps the regions
// and tells nobody.
void OutliningManager::SetMode(std::optional<OutliningMode> requestedMode) {
    {
        Batch batch(*this);
        auto source = Document();
        OutliningMode ofDocument = source ? source->OutliningMode() : OutliningMode::None;
        OutliningMode mode = requestedMode.value_or(ofDocument);
        if (mode == OutliningMode::Default) mode = outliner ? OutliningMode::Automatic : OutliningMode::Manual;
        // None can be asked for against the document, other modes cannot: where the document says
        // Manual, a request for Automatic ends as Manual, one for None as None. A document that is
        // gone counts as None.
        if (mode != OutliningMode::None && ofDocument != OutliningMode::Default) mode = ofDocument;
        if (mode == activeMode) return;
        activeMode = mode;
        // Folds noted under the old mode must not come back on regions of the new one.
        lostFolds.clear();
        Reset(snapshot);
        UpdateAll();
    }
    OnPropertyChanged(u"ActiveMode");
}

// Folding

void OutliningManager::SetCollapsedNodes(const std::function<std::optional<bool>(const OutliningTreeNode&)>& isCollapsed,
                                         bool skipsCollapsedChildren) {
    // A node without an opinion stays as it is. The walker moves on after the change, so with
    // skipsCollapsedChildren it also passes over the inside of a node that this loop has just
    // folded.
    OutliningTreeWalker walker(*tree);
    while (walker.AdvanceToNextNode(skipsCollapsedChildren)) {
        auto value = isCollapsed(walker.Node());
        if (value) tree->SetIsCollapsed(walker.Node(), *value, walker.Range());
    }
}

// Each node gets a definite answer, so folds that the defaults do not ask for are opened. Regions
// still to come are left to requiresDefaultCollapse.
void OutliningManager::ApplyDefaultOutliningExpansion() {
    Batch batch(*this);
    lostFolds.clear();
    SetCollapsedNodes([](const auto& node) { return node.definition->IsDefaultCollapsed(); });
    if (!pending.IsNothing()) requiresDefaultCollapse = true;
}

void OutliningManager::CollapseToDefinitions() {
    Batch batch(*this);
    FoldImplementations();
    // Cleared too when nothing is pending. lostFolds stays as it is, since nothing has been
    // unfolded.
    requiresDefinitionsOnly = !pending.IsNothing();
}

void OutliningManager::FoldImplementations() {
    SetCollapsedNodes(
        [](const auto& node) { return node.definition->IsImplementation() ? std::optional(true) : std::nullopt; }, true);
}

void OutliningManager::ExpandAllOutlining() {
    Batch batch(*this);
    // Otherwise regions that come back later would be folded again.
    lostFolds.clear();
    SetCollapsedNodes([](const auto&) { return false; });
}

void OutliningManager::ToggleAllOutliningExpansion() {
    Batch batch(*this);
    bool isAnyCollapsed = false;
    // The outermost folds are enough: a fold hidden inside another means that the other is folded.
    for (OutliningTreeWalker walker(*tree); !isAnyCollapsed && walker.AdvanceToNextNode(true);) {
        isAnyCollapsed = walker.Node().isCollapsed;
    }
    lostFolds.clear();
    SetCollapsedNodes([isAnyCollapsed](const auto&) { return !isAnyCollapsed; });
}

void OutliningManager::ToggleOutliningExpansion(const ITextViewLine& viewLine) {
    Batch batch(*this);
    // The terminator gives an empty line some length; GetStartingNodes finds nothing in an empty
    // range.
    auto nodes = GetStartingNodes(viewLine.SnapshotRangeIncludingLineTerminator());
    auto collapsed = std::ranges::find_if(nodes, &OutliningNode::IsCollapsed);
    if (collapsed != nodes.end()) return collapsed->SetIsCollapsed(false);
    for (const OutliningNode& node : nodes) CollapseNodesStartingOnLine(node);
    if (nodes.empty()) ToggleOutliningExpansion(TextSnapshotOffset(viewLine.Snapshot(), viewLine.StartOffset()));
}

void OutliningManager::CollapseNodesStartingOnLine(const OutliningNode& node) {
    Batch batch(*this);
    auto lineOf = [](const OutliningNode& each) { return each.SnapshotRange().StartPosition().line; };
    // From the outermost region to the innermost one that opens on the line.
    std::vector<OutliningNode> nodes{node};
    // The list grows while it is read, so the loop counts by index and copies the node: push_back
    // may move the elements.
    for (size_t i = 0; i < nodes.size(); ++i) {
        OutliningNode around = nodes[i];
        for (int index = 0; index < around.Count(); ++index) {
            auto child = around[index];
            // Children come in order of their start, so once one begins on a later line, the rest
            // do too.
            if (child->IsCollapsed() || lineOf(*child) != lineOf(around)) break;
            nodes.push_back(*child);
        }
    }
    for (auto each = nodes.rbegin(); each != nodes.rend(); ++each) each->SetIsCollapsed(true);
}

// Looks on both sides of the caret and prefers the region that starts later, thus the inner one.
// With a region at 4 to 10 and the caret at 10, only the look at 9 finds it. Between regions at 0
// to 5 and 5 to 10, a caret at 5 gets the second. Callers hold a Batch while they use the pointer.
OutliningTreeNode* OutliningManager::FindNodeAtCaret(const TextSnapshotOffset& snapshotOffset) {
    int32_t offset = ToTree(snapshotOffset);
    if (offset < 0) return nullptr;
    OutliningTreeWalker at(*tree);
    at.MoveTo(offset);
    if (offset > 0) {
        OutliningTreeWalker before(*tree);
        before.MoveTo(offset - 1);
        if (!before.IsAtRoot() && (at.IsAtRoot() || at.StartOffset() < before.StartOffset())) at = before;
    }
    return at.IsAtRoot() ? nullptr : &at.Node();
}

void OutliningManager::ToggleOutliningExpansion(const TextSnapshotOffset& snapshotOffset) {
    Batch batch(*this);
    if (auto* node = FindNodeAtCaret(snapshotOffset)) tree->SetIsCollapsed(*node, !node->isCollapsed);
}

void OutliningManager::EnsureExpanded(const TextSnapshotOffset& snapshotOffset) {
    Batch batch(*this);
    int32_t offset = ToTree(snapshotOffset);
    if (offset < 0) return;
    OutliningTreeWalker walker(*tree);
    for (walker.MoveTo(offset); !walker.IsAtRoot(); walker.Pop()) tree->SetIsCollapsed(walker.Node(), false);
}

bool OutliningManager::ShowBehindFirstFolding(const TextSnapshotOffset& snapshotOffset) {
    Batch batch(*this);
    int32_t offset = ToTree(snapshotOffset);
    if (offset < 0) return false;
    bool isAnyFolded = false;
    OutliningTreeWalker walker(*tree);
    for (walker.MoveTo(offset); !walker.IsAtRoot(); walker.Pop()) {
        // A fold that starts right at the offset stays: with one at 10 to 40, offset 10 does not
        // open it, 11 does.
        if (!walker.Node().isFoldedByDefault || walker.StartOffset() == offset) continue;
        tree->SetIsCollapsed(walker.Node(), false);
        isAnyFolded = true;
    }
    return isAnyFolded;
}

// Regions that the user makes

void OutliningManager::AddManualNode(const TextSnapshotRange& snapshotRange, Ref<const OutliningNodeDefinition> definition) {
    static const Ref<const OutliningNodeDefinition> UserDefined = [] {
        auto made = Make<OutliningNodeDefinition>(u"UserDefined");
        made->SetIsDefaultCollapsed(true);
        return made;
    }();
    Batch batch(*this);
    TextRange range = ToTree(snapshotRange, TextRangeTrackingModes::DeleteWhenZeroLength);
    if (activeMode != OutliningMode::Manual || range.IsDeleted() || range.IsZeroLength()) return;
    if (!definition) definition = UserDefined;
    // Read before the definition is moved away. After AddNode, the walker stands on the new
    // region.
    bool isCollapsed = definition->IsDefaultCollapsed();
    OutliningTreeWalker walker(*tree);
    walker.AddNode(std::move(definition), range);
    tree->SetIsCollapsed(walker.Node(), isCollapsed);
}

void OutliningManager::RemoveManualNode(const TextSnapshotOffset& snapshotOffset) {
    Batch batch(*this);
    auto* node = activeMode == OutliningMode::Manual ? FindNodeAtCaret(snapshotOffset) : nullptr;
    if (node) OutliningTreeWalker(*tree, *node).RemoveNode(true);
}

void OutliningManager::RemoveAllManualNodes() {
    Batch batch(*this);
    if (activeMode == OutliningMode::Manual) Reset(snapshot);
}

// Regions

OutliningNode OutliningManager::RootNode() {
    Batch batch(*this);
    return {RefTo(this), tree->Root()};
}

std::vector<OutliningNode> OutliningManager::GetStartingNodes(const TextSnapshotRange& snapshotRange) {
    Batch batch(*this);
    std::vector<OutliningNode> nodes;
    TextRange range = ToTree(snapshotRange, TextRangeTrackingModes::DeleteWhenZeroLength);
    if (range.IsDeleted() || range.IsZeroLength()) return nodes;
    OutliningTreeWalker walker(*tree);
    walker.MoveTo(range.startOffset);
    do {
        // In a do loop, continue goes to the condition, so the walker still moves on from the
        // root.
        if (walker.IsAtRoot()) continue;
        int32_t start = walker.StartOffset();
        if (start >= range.endOffset) break;
        if (start >= range.startOffset && walker.Node().definition->IsCollapsible())
            nodes.emplace_back(RefTo(this), OutliningTreeNode::RefOf(walker.Node()));
    } while (walker.AdvanceToNextNode(true));
    return nodes;
}

// Starts from what lies around the start of the line, then adds flags for regions that start, end
// or go on there. For a line at 20 to 30 and a sole unfolded region at 20 to 40, that is
// IsTopLevel, HasExpandedNodeStart and IsOpen: 1 + 4 + 16 = 21.
OutliningState OutliningManager::GetOutliningState(const TextSnapshotRange& lineRange) {
    using State = OutliningState;
    Batch batch(*this);
    TextRange line = ToTree(lineRange, TextRangeTrackingModes::DeleteWhenZeroLength);
    // The last line may be empty.
    if (line.IsDeleted() && lineRange.IsZeroLength()) line = ToTree(lineRange);
    if (line.IsDeleted()) return State::None;
    const int32_t end = line.endOffset;

    OutliningTreeWalker walker(*tree);
    walker.MoveTo(line.startOffset);
    State state = walker.IsAtRoot() ? State::IsTopLevel : State::None;
    if (!walker.IsAtRoot()) {
        bool startsHere = walker.StartOffset() == line.startOffset;
        // Climbs through the regions around the first one. A collapsible one means that the line
        // is not at top level; if it also ends behind the line, IsOpen is settled and the climb
        // stops.
        for (OutliningTreeWalker around = walker;;) {
            around.Pop();
            if (around.IsAtRoot()) {
                if (startsHere) state = State::IsTopLevel;
                break;
            }
            if (!around.Node().definition->IsCollapsible()) continue;
            startsHere = false;
            if (around.EndOffset() > end) {
                state = State::IsOpen;
                break;
            }
        }
    }

    // Whether a region that ends with the text has come to an end there.
    auto isEndShown = [&] {
        // A closed region on the way up has its end in the text, so the open ones inside it have
        // ended as well. An open one that needs an end delimiter is still waiting for it.
        for (OutliningTreeWalker around = walker; !around.IsAtRoot(); around.Pop()) {
            if (!around.Node().IsOpen()) return true;
            if (around.Node().definition->HasEndDelimiter()) return false;
        }
        return false;
    };
    do {
        if (walker.IsAtRoot()) continue;
        int32_t start = walker.StartOffset();
        if (start >= end) break;
        const OutliningTreeNode& node = walker.Node();
        if (!node.definition->IsCollapsible()) continue;
        if (start >= line.startOffset && start < end)
            state = state | (node.isCollapsed ? State::HasCollapsedNode : State::HasExpandedNodeStart);
        // Only regions that start on the line can still add a flag, so the end is not looked up,
        // but the loop goes on.
        if (Has(state, State::HasExpandedNodeEnd) && Has(state, State::IsOpen)) continue;
        // On a line at 20 to 30, a region that ends at 30 has ended. If it is open and the text
        // ends there too, isEndShown decides between an end and IsOpen.
        int32_t nodeEnd = walker.EndOffset();
        if (nodeEnd > end) {
            state = state | State::IsOpen;
        } else if (!node.IsOpen() || end < tree->Length() || isEndShown()) {
            if (!node.isCollapsed) state = state | State::HasExpandedNodeEnd;
        } else {
            state = state | State::IsOpen;
        }
    } while (walker.AdvanceToNextNode(true));
    return state;
}

std::u16string OutliningManager::GetCollapsedNodeContent(const OutliningNode& node) {
    std::u16string content = node.Definition().GetCollapsedContent(node);
    return content.empty() ? u"..." : content;
}

// Tags

void OutliningManager::VisitCollapsedNodes(const text::NormalizedTextSnapshotRangeCollection& snapshotRanges,
                                           const std::function<bool(const CollapsedNode&)>& visit) {
    // The lock is held while visit runs, and the walker is under way, so visit must not change the
    // tree.
    Batch batch(*this);
    OutliningTreeWalker walker(*tree);
    for (const TextSnapshotRange& snapshotRange : snapshotRanges) {
        TextRange range = ToTree(snapshotRange);
        if (range.IsDeleted()) continue;
        // A fold across two ranges is visited for each, with the same key: one at 3 to 10 for both
        // 0 to 5 and 8 to 12.
        walker.MoveTo(range.startOffset);
        walker.MoveToOutermostCollapsedNode();
        do {
            if (walker.IsAtRoot()) continue;
            // An empty range counts as one character: for 7 to 7 the limit is 8, so a fold that
            // starts at 7 is found.
            if (walker.StartOffset() >= std::max(range.endOffset, range.startOffset + 1)) break;
            if (!walker.Node().isCollapsed) continue;
            TextRange found = walker.Range();
            // The answer is given in the version that was asked about; a fold whose text is not
            // there is left out.
            if (snapshotRange.Snapshot() != snapshot) {
                found = TextRange::Translate(*snapshot->Version(), *snapshotRange.Snapshot()->Version(), found,
                                             TextRangeTrackingModes::DeleteWhenZeroLength);
                if (found.IsDeleted()) continue;
            }
            auto node = OutliningTreeNode::RefOf(walker.Node());
            CollapsedNode collapsed{{snapshotRange.Snapshot(), found}, OutliningNode(RefTo(this), node), Value(node)};
            if (!visit(collapsed)) return;
        } while (walker.AdvanceToNextNode(true));
    }
}

std::vector<const Type*> OutliningManager::TagTypes() const {
    return CollapsedRegionTagger::TagTypes::Types();
}

Ref<text::Tagger> OutliningManager::GetTagger(const Type&, TextView& view) const {
    // Batch and VisitCollapsedNodes need a manager that is not const, though this method is.
    return Make<CollapsedRegionTagger>(view, RefTo(const_cast<OutliningManager*>(this)));
}

}  // namespace veltramond::editor
