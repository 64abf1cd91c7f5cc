#pragma once

#include "veltramond/editor/editing/delimiter_indent_provider.h"

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::languages::javascript {

/// What JavaScript and JSON do alike, as soon as they have a lexer and a parser: colours, marks for mistakes with their
/// tips, folding, brackets that show their partner and close themselves.
void RegisterCodeServices(text::SyntaxLanguage& language);

/// Enter between braces, or between square ones, opens a line there.
editor::DelimiterIndentProvider::Settings GetIndentSettings();

}  // namespace veltramond::languages::javascript
