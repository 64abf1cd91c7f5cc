#pragma once

#include "editor/outlining/outlining_source.h"
#include "text/parsing/ast_node.h"

namespace veltramond::languages::json {

/// Objects and arrays can be folded.
void AddRegion(editor::RangeOutliningSourceBase& regions, const text::parsing::IAstNode& node);

}  // namespace veltramond::languages::json
