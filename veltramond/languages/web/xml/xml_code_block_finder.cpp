/*
 * Narrows the block of an element to its name or to the span of its attributes while that is still
 * larger than the selection, and otherwise gives back the range of the node.
 */
#include "veltramond/languages/web/xml/xml_code_block_finder.h"

#include "veltramond/languages/web/xml/syntax_tree.h"

namespace veltramond::languages::xml {

text::TextSnapshotRange XmlCodeBlockFinder::GetSnapshotRange(const text::TextSnapshotRange& snapshotRange,
                                                             const IAstNode& node,
                                                             const text::TextSnapshotRange& nodeRange) const {
    const auto* element = dynamic_cast<const Element*>(&node);
    if (!element) return nodeRange;
    // The selection may come from another snapshot than the tree, so its offsets are translated
    // before they are compared.
    auto selection = snapshotRange.TranslateTo(nodeRange.Snapshot(), text::TextRangeTrackingModes::Default).TextRange();
    // An equal range would stop the growth: once "a" in "<a b='1'>" is selected, the next step has
    // to be the element.
    auto isNext = [&](const text::TextRange& range) { return range.Contains(selection) && range != selection; };
    if (isNext(element->NameRange())) return {nodeRange.Snapshot(), element->NameRange()};
    if (element->attributes.empty()) return nodeRange;
    text::TextRange attributes(element->attributes.front()->StartOffset().value_or(0),
                               element->attributes.back()->EndOffset().value_or(0));
    return isNext(attributes) ? text::TextSnapshotRange(nodeRange.Snapshot(), attributes) : nodeRange;
}

}  // namespace veltramond::languages::xml
