/*
 * Finds the nearest syntax node that strictly encloses a range. The range is first carried over to
 * the snapshot that was parsed, then the search goes down to the innermost node at its start and
 * climbs the parents until one fits. The answer is a range of the parsed snapshot, which may be
 * older than the one asked about.
 */
#include "veltramond/text/parsing/code_block_finder.h"

#include "veltramond/text/model/code_document.h"
#include "veltramond/text/parsing/ast_node.h"
#include "veltramond/text/parsing/llparser/ll_parse_data.h"

namespace veltramond::text {

TextSnapshotRange LLParseDataCodeBlockFinder::FindContaining(const TextSnapshotRange& snapshotRange) const {
    if (snapshotRange.IsDeleted()) return {};
    auto document = base::As<CodeDocument>(snapshotRange.Snapshot()->Document());
    auto parseData = document ? document->ParseData() : nullptr;
    auto tree = base::As<parsing::ILLParseData>(parseData);
    if (!tree || !tree->Ast()) return {};

    // The tree may be that of an older text.
    auto errorProvider = base::As<parsing::IParseErrorProvider>(parseData);
    auto parsedSnapshot = errorProvider ? errorProvider->Snapshot() : nullptr;
    if (!parsedSnapshot) parsedSnapshot = snapshotRange.Snapshot();
    if (!parsedSnapshot->Version()->IsOfSameDocument(*snapshotRange.Snapshot()->Version())) return {};
    auto range = snapshotRange.TranslateTo(parsedSnapshot, TextRangeTrackingModes::Default).TextRange();

    // Only the start of the range guides the way down, so this node may end too early; the climb
    // makes up for that. When no descendant holds the start, the root itself is tried.
    const parsing::IAstNode* node = tree->Ast()->FindDescendantNode(range.startOffset);
    for (node = node ? node : tree->Ast(); node; node = node->Parent()) {
        if (!node->StartOffset() || !node->EndOffset()) continue;
        TextRange nodeRange(*node->StartOffset(), *node->EndOffset());
        // An equal range does not count, or a growing selection would stop: for 5 to 8, a node at
        // 5 to 8 is passed over and its parent at 0 to 20 is taken.
        if (nodeRange.Contains(range) && nodeRange != range && (!filter || filter(*node)))
            return GetSnapshotRange(snapshotRange, *node, {parsedSnapshot, nodeRange});
    }
    return {};
}

TextSnapshotRange LLParseDataCodeBlockFinder::GetSnapshotRange(const TextSnapshotRange&, const parsing::IAstNode&,
                                                               const TextSnapshotRange& nodeRange) const {
    return nodeRange;
}

}  // namespace veltramond::text
