#pragma once

#include "veltramond/text/lexing/regex/char_filter.h"

#include <memory>

namespace veltramond::text {

class RegexNode;
struct RegexProgram;

/// A compiled pattern. It never changes, so any number of threads may run it at once, each with a RegexMatcher of its own;
/// copies share the program.
class RegexCode {
public:
    /// Compiles a pattern; one that would grow too large is an InvalidRegexPatternException.
    explicit RegexCode(const RegexNode& pattern);

    /// The characters with which a match can begin, unless it is empty. A lexer that looks here before it tries a pattern
    /// saves most of the tries.
    const CharFilter& FirstCharacters() const;
    /// The capturing groups of the pattern.
    int CaptureCount() const;

    const RegexProgram& Program() const { return *program; }

private:
    std::shared_ptr<const RegexProgram> program;
};

}  // namespace veltramond::text
