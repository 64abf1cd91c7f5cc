#pragma once

#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/text/parsing/ast_node.h"

namespace veltramond::languages::json {

/// Objects and arrays can be folded.
void AddRegion(editor::RangeOutliningSourceBase& regions, const text::parsing::IAstNode& node);

}  // namespace veltramond::languages::json
