#pragma once

#include "veltramond/base/object.h"

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// Code folds between its braces, and the bracket at the caret is marked with its partner: for every language whose
/// definition names its brackets as the built-in ones do.
void RegisterBracketServices(text::SyntaxLanguage& language);

}  // namespace veltramond::app
