/*
 * Strings the EBNF texts of child construction nodes together in list order; an empty list gives
 * an empty text.
 */
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

namespace veltramond::text::parsing {

std::u16string ParentTreeConstructionNodeBase::ChildrenToEbnfString(const TreeConstructionNodes& childNodes) {
    std::u16string text;
    for (const auto* child : childNodes) text += (child == childNodes.front() ? u"" : u", ") + child->ToEbnfString();
    return text;
}

}  // namespace veltramond::text::parsing
