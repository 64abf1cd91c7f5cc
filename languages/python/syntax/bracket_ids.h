#pragma once

#include "languages/python/syntax/token_ids.h"
#include "languages/shared/parsing_services.h"

namespace veltramond::languages::python {

// Gives the Python services one shared set of ids for curly, square and round brackets, each
// opening id followed by its closing one.
inline constexpr BracketIds Brackets = {PythonTokenId::OpenCurlyBrace,  PythonTokenId::CloseCurlyBrace,
                                        PythonTokenId::OpenSquareBrace, PythonTokenId::CloseSquareBrace,
                                        PythonTokenId::OpenParenthesis, PythonTokenId::CloseParenthesis};

}  // namespace veltramond::languages::python
