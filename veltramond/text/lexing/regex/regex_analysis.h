#pragma once

#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_program.h"

#include <optional>

namespace veltramond::text {

/// What the compiler wants to know of a pattern before it writes instructions.
bool CanMatchEmpty(const RegexNode& node);

/// What must come next in the text for the node and then the rest of the pattern to match.
RegexExpectation ExpectationOf(const RegexNode& node, const RegexExpectation& rest);

/// The class of a node that always reads exactly one character.
std::optional<CharClass> SingleCharacterOf(const RegexNode& node);

/// The text that every match of the node begins with.
RegexText LeadingTextOf(const RegexNode& node);

}  // namespace veltramond::text
