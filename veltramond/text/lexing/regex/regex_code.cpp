/*
 * Compiles a pattern once into a shared, constant program and answers questions about it from what
 * the compiler has noted there.
 */
#include "veltramond/text/lexing/regex/regex_code.h"

#include "veltramond/text/lexing/regex/regex_program.h"

namespace veltramond::text {

RegexCode::RegexCode(const RegexNode& pattern) : program(std::make_shared<const RegexProgram>(CompileRegex(pattern))) {}

const CharFilter& RegexCode::FirstCharacters() const {
    return program->firstCharacters;
}

int RegexCode::CaptureCount() const {
    return program->captureCount;
}

}  // namespace veltramond::text
