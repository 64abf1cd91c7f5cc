/*
 * Names the three bracket pairs of Python, each opening token followed by its closing one, in the
 * form that the shared parsing services take.
 */
#pragma once

#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/languages/shared/parsing_services.h"

namespace veltramond::languages::python {

inline constexpr BracketIds Brackets = {PythonTokenId::OpenCurlyBrace,  PythonTokenId::CloseCurlyBrace,
                                        PythonTokenId::OpenSquareBrace, PythonTokenId::CloseSquareBrace,
                                        PythonTokenId::OpenParenthesis, PythonTokenId::CloseParenthesis};

}  // namespace veltramond::languages::python
