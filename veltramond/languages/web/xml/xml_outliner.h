#pragma once

#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/text/parsing/ast_node.h"

namespace veltramond::languages::xml {

/// Elements that hold others can be folded: `<name...>` is what remains to be seen.
void AddRegion(editor::RangeOutliningSourceBase& regions, const text::parsing::IAstNode& node);

}  // namespace veltramond::languages::xml
