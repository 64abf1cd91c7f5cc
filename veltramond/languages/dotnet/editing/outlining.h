#pragma once

#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::dotnet {

/// Which part of a declaration can be folded.
enum class FoldedPart {
    /// The body in its braces.
    Body,
    /// All behind the name, the parameters and the type.
    BehindHeader,
};

/// Makes the parser of a language find what can be folded: types, members with a body, regions, documentation and directives
/// in a row. The thread that parses does it.
void RegisterOutlining(text::SyntaxLanguage& language, FoldedPart foldedPart);

}  // namespace veltramond::languages::dotnet
