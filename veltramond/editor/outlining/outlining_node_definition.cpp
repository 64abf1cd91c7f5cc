/*
 * Implements a kind of region: its required key and its default text when folded, which subclasses
 * may override.
 */
#include "veltramond/editor/outlining/outlining_node_definition.h"

#include "veltramond/base/errors.h"

namespace veltramond::editor {

OutliningNodeDefinition::OutliningNodeDefinition(std::u16string key) : key(std::move(key)) {
    // The parameter has been moved from, so the member is tested.
    if (this->key.empty()) throw base::ArgumentNullException(u"key");
}

std::u16string OutliningNodeDefinition::GetCollapsedContent(const OutliningNode&) const {
    return defaultCollapsedContent;
}

std::u16string OutliningNodeDefinition::ToString() const {
    return u"OutliningNodeDefinition[Key=" + key + u"]";
}

}  // namespace veltramond::editor
