#pragma once

#include "veltramond/base/object.h"

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// Brackets and quotes close themselves, and Enter opens a line between braces: for every language whose definition names
/// its delimiters as the built-in ones do.
void RegisterDelimiterServices(text::SyntaxLanguage& language);

}  // namespace veltramond::app
