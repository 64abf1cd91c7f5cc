#pragma once

#include "veltramond/text/parsing/llparser/ebnf_term.h"

#include <cstddef>

/// The operators in which grammars are written, for their .cpp files. As in EBNF, a sequence binds tighter than the tree
/// that it builds, and that binds tighter than a choice:
///
///     value = number[u"digits"] > Ast<Number>().SetProperty(&Number::digits, AstFrom(u"digits"))
///           | minus + value[u"operand"] > Ast<Negation>().SetProperty(&Negation::operand, AstFrom(u"operand"));

// The compiler would like parentheses around all of it.
#pragma GCC diagnostic ignored "-Wparentheses"

namespace veltramond::text::parsing {

/// One after the other.
EbnfTerm& operator+(EbnfOperand& left, EbnfOperand& right);
/// One or the other.
EbnfTerm& operator|(EbnfOperand& left, EbnfOperand& right);
/// Builds this when that has matched.
EbnfTerm& operator>(EbnfOperand& pattern, TreeConstructionNodeBase& treeConstructor);
/// Adds nothing to the tree.
EbnfTerm& operator>(EbnfOperand& pattern, std::nullptr_t);

}  // namespace veltramond::text::parsing
