/*
 * Brings a tree of regions into line with what a source answers about a changed piece of text.
 * Collect questions the source and touches no tree; Run then goes through the answers and the tree
 * together, offset by offset, and lets Visit keep, add, close, open or remove nodes. One walker
 * moves along, while formerRegions remembers what was around the present place before, and
 * deepRegions what the depth limit keeps out of the tree. When the answers run out too early, Run
 * hands both lists back in an OutliningRest, with which a later call can carry on.
 */
#include "veltramond/editor/outlining/outlining_scan.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/string_resources.h"

#include <algorithm>

namespace veltramond::editor {

OutliningActions OutliningActions::Collect(IOutliningSource& source, const text::TextRange& textRange, size_t maximumCount) {
    OutliningActions found{{}, textRange};
    for (int32_t offset = textRange.startOffset; offset < textRange.endOffset;) {
        if (found.actions.size() == maximumCount) {
            // The range shrinks to what was really asked, so that Run does not take the silence
            // behind it for missing regions.
            found.textRange.endOffset = offset;
            break;
        }
        OutliningAnswer answer = source.GetNodeAction(offset);
        // A hint that does not lead forward counts as one character, so the loop cannot stand
        // still.
        int32_t next = std::max(offset + 1, answer.nextOffset);
        // Without any hint, a range source has nothing more to say, and a token source has no tokens.
        if (answer.action != OutliningNodeAction::None) found.actions.push_back({offset, std::move(answer)});
        offset = next;
    }
    return found;
}

OutliningScan::OutliningScan(OutliningTree& tree, OutliningRest changedText)
    : tree(tree),
      walker(tree),
      formerRegions(std::move(changedText.formerRegions)),
      deepRegions(std::move(changedText.deepRegions)) {
    int32_t start = changedText.textRange.startOffset;
    walker.MoveTo(start);
    if (changedText.isContinued) return;
    OutliningTreeWalker around = walker;
    // A region that starts right here is left out, because Run notes it when it visits this
    // offset.
    if (around.StartsAt(start)) around.Pop();
    for (; !around.IsAtRoot(); around.Pop()) formerRegions.push_back({around.Node().definition, around.EndOffset()});
    std::ranges::reverse(formerRegions);
}

OutliningRest OutliningScan::Run(OutliningTree& tree, const OutliningActions& actions, OutliningRest changedText) {
    static const OutliningAnswer Nothing;
    auto [offset, changedEnd] = changedText.textRange;
    OutliningScan scan(tree, std::move(changedText));
    for (auto next = actions.actions.begin(); offset < tree.Length();) {
        int32_t boundary = scan.walker.AdvanceTo(offset);
        scan.FollowFormerRegions(offset);
        bool isAtEnd = offset >= actions.textRange.endOffset;
        if (isAtEnd || offset >= changedEnd) {
            // An end at or before the offset means that the regions around agree with the former
            // ones, so the tree behind can stay as it is. Otherwise the scan goes on, or hands
            // over the rest when the answers are used up.
            int32_t end = std::max(scan.FindUnsettledEnd(offset), changedEnd);
            if (end <= offset) return {};
            if (isAtEnd) return {{offset, end}, true, std::move(scan.formerRegions), std::move(scan.deepRegions)};
        }
        // Has to come before Visit, which may remove the node or change its end.
        if (scan.walker.StartsAt(offset)) scan.NoteFormerRegion();

        while (next != actions.actions.end() && next->offset < offset) ++next;
        bool hasAction = next != actions.actions.end() && next->offset == offset;
        auto following = hasAction ? next + 1 : next;
        int32_t nextAction = following != actions.actions.end() ? following->offset : actions.textRange.endOffset;
        if (!hasAction && scan.walker.StartsAt(offset)) {
            // Where the source says nothing any more, there may be very many.
            int32_t end = scan.walker.RemoveNodesBefore(std::min(nextAction, changedEnd));
            // Nothing goes when the node is open or reaches beyond the limit. Visit then removes
            // that one alone and keeps its children.
            if (end > offset) {
                offset = end;
                continue;
            }
        }
        scan.Visit(offset, hasAction ? next->answer : Nothing);
        next = following;
        // A node from 10 to 20 without children has its boundary at 19, since its last character
        // must be looked at too. With the next action at 15, the scan steps from 10 to 15.
        offset = std::max(offset + 1, std::min(nextAction, boundary));
    }
    return {};
}

int32_t OutliningScan::FindStart(OutliningTree& tree, int32_t offset) {
    OutliningTreeWalker walker(tree);
    walker.MoveTo(offset);
    return walker.NestingDepth() < OutliningTree::MaximumDepth ? offset : walker.StartOffset();
}

void OutliningScan::FollowFormerRegions(int32_t offset) {
    while (!formerRegions.empty() && formerRegions.back().end <= offset) formerRegions.pop_back();
}

void OutliningScan::NoteFormerRegion() {
    // An open one ended with the one around it, wherever it is now.
    int32_t endOfParent = formerRegions.empty() ? tree.Length() : formerRegions.back().end;
    formerRegions.push_back({walker.Node().definition, walker.Node().IsOpen() ? endOfParent : walker.EndOffset()});
}

int32_t OutliningScan::FindUnsettledEnd(int32_t offset) const {
    // What lies too deep is not in the tree, so nobody knows what it was before.
    if (walker.NestingDepth() >= OutliningTree::MaximumDepth) return walker.EndOffset();
    OutliningTreeWalker around = walker;
    if (around.StartsAt(offset)) around.Pop();
    int32_t end = 0;
    // Compares both nestings from the inside out; a region that is missing on one side counts as
    // ending at 0. With former ends 100 and 50 and present ends 100 and 60, depth 2 gives 60, and
    // depth 1 adds nothing if the kind is the same.
    for (size_t depth = std::max(around.NestingDepth(), formerRegions.size()); depth > 0; --depth) {
        bool wasOpen = depth <= formerRegions.size();
        bool isOpen = depth == around.NestingDepth();
        int32_t formerEnd = wasOpen ? formerRegions[depth - 1].end : 0;
        int32_t currentEnd = isOpen ? around.EndOffset() : 0;
        bool isSame = formerEnd == currentEnd && wasOpen && isOpen &&
                      formerRegions[depth - 1].definition->Key() == around.Node().definition->Key();
        if (!isSame) end = std::max({end, formerEnd, currentEnd});
        if (isOpen) around.Pop();
    }
    return end;
}

void OutliningScan::Visit(int32_t offset, const OutliningAnswer& answer) {
    if (answer.action != OutliningNodeAction::None && !answer.definition)
        throw base::InvalidOperationException(SR::GetString(SRName::ExNoOutliningSourceDefinitionReturned));
    switch (answer.action) {
        case OutliningNodeAction::Start:
            return Start(offset, answer.definition);
        case OutliningNodeAction::End:
            return End(offset, answer);
        default:
            if (walker.StartsAt(offset)) {
                walker.RemoveNode(true);
            } else {
                // Silence speaks against an end as well: a node that ended here stays open until
                // another end turns up.
                OpenNodesThatEnd(offset);
            }
    }
}

void OutliningScan::Start(int32_t offset, const Ref<const OutliningNodeDefinition>& definition) {
    if (walker.StartsAt(offset)) {
        // An edit may have put the region into others.
        bool isTooDeep = walker.NestingDepth() > OutliningTree::MaximumDepth;
        // The node keeps its fold and, for now, its end, which is checked when the scan gets
        // there.
        if (!isTooDeep && walker.Node().definition->Key() == definition->Key()) return;
        walker.RemoveNode(true);
    } else {
        OpenNodesThatEnd(offset);
    }
    if (walker.NestingDepth() < OutliningTree::MaximumDepth) {
        walker.AddOpenNode(definition, offset);
    } else {
        deepRegions.push_back(definition);
    }
}

bool OutliningScan::EndDeepRegion(const OutliningNodeDefinition& definition) {
    auto region = std::find_if(deepRegions.rbegin(), deepRegions.rend(),
                               [&](const auto& each) { return each->Key() == definition.Key(); });
    if (region == deepRegions.rend()) return false;
    // Drops the region and all that were opened inside it: with A, B, A, C in the list, an end of
    // B leaves only the first A.
    deepRegions.resize(static_cast<size_t>(deepRegions.rend() - region) - 1);
    return true;
}

void OutliningScan::End(int32_t offset, const OutliningAnswer& answer) {
    if (walker.StartsAt(offset)) walker.RemoveNode(true);
    // Regions that are too deep lie inside those of the tree, so they have the first claim to an
    // end.
    if (EndDeepRegion(*answer.definition)) return OpenNodesThatEnd(offset);

    // A copy climbs, so that the walker keeps its place when no region matches.
    OutliningTreeWalker ending = walker;
    auto isEnding = [&] {
        return answer.startOffset >= 0 ? ending.StartOffset() == answer.startOffset
                                       : ending.Node().definition->Key() == answer.definition->Key();
    };
    while (!ending.IsAtRoot() && !isEnding()) ending.Pop();
    if (ending.IsAtRoot()) return OpenNodesThatEnd(offset);
    // The end of a region in the tree also ends whatever was still open inside it.
    deepRegions.clear();
    bool hasThisEnd = !ending.Node().IsOpen() && ending.EndOffset() <= offset + 1;
    if (hasThisEnd) return;
    ending.CloseNode(offset + 1);
    // CloseNode has moved to the parent. If that ended at this same character, it has to be
    // opened, since no two nodes share an end.
    walker = std::move(ending);
    OpenNodesThatEnd(offset);
}

void OutliningScan::OpenNodesThatEnd(int32_t offset) {
    for (OutliningTreeWalker ending = walker; ending.EndsAt(offset); ending.Pop()) ending.OpenNode();
}

}  // namespace veltramond::editor
