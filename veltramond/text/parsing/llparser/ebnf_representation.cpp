/*
 * Writes a grammar or a single term as EBNF text in one pass and records the range that each rule
 * and term covers. Text grows only through Append and EndLine, which move the position along with
 * it, so the position before and after a rendering gives its range. The indent level handed down
 * decides the layout: SingleLine keeps all on one line, other levels give choices and larger
 * groups lines of their own. A reference to a rule prints just its key, so recursive rules come to
 * an end.
 */
#include "veltramond/text/parsing/llparser/ebnf_representation.h"

#include "veltramond/base/number_text.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_data.h"

namespace veltramond::text::parsing {

namespace {

/// Whether the term comes down to a sequence or a choice, which takes lines of its own.
bool HasSeveralTerms(const EbnfTerm& term) {
    // Looks through quantifiers and productions to what they hold: for `(a + b).ZeroOrMore()` it
    // reaches the sequence and answers true. A reference to a rule ends the search, so a recursive
    // rule cannot make it loop.
    const auto* inner = &term;
    while (true) {
        if (inner->kind == EbnfTerm::Kind::Quantifier) {
            inner = &static_cast<const EbnfQuantifier*>(inner)->Child();
        } else if (inner->kind == EbnfTerm::Kind::Production) {
            inner = &static_cast<const EbnfProduction*>(inner)->PatternExpression();
        } else {
            return inner->kind == EbnfTerm::Kind::Concatenation || inner->kind == EbnfTerm::Kind::Alternation;
        }
    }
}

bool IsSymbolReference(const EbnfTerm& term) {
    return term.kind == EbnfTerm::Kind::Terminal || term.kind == EbnfTerm::Kind::NonTerminal;
}

std::u16string NameOf(const Terminal& terminal) {
    return terminal.Key().empty() ? u"token(" + base::ToText(terminal.Id()) + u")" : u"@" + terminal.Key();
}

}  // namespace

EbnfRepresentation::EbnfRepresentation(const Grammar& grammar) {
    Append(u"/* " + grammar.Key() + u" Grammar */");
    GrammarData data(grammar);
    for (const auto* nonTerminal : data.NonTerminals()) {
        EndLine();
        EndLine();
        Render(*nonTerminal);
    }
    // The reference with which every parse begins stands nowhere in the rules.
    if (grammar.IsCompiled()) ranges[grammar.CompiledData().RootTerm()] = PositionRangeOf(*grammar.Root());
}

EbnfRepresentation::EbnfRepresentation(const EbnfTerm& term) {
    // Parentheses are asked for here too, so a sequence by itself comes out as `( a b )`.
    Render(term, SingleLine, true);
}

TextPositionRange EbnfRepresentation::PositionRangeOf(const GrammarNode& node) const {
    auto found = ranges.find(&node);
    return found == ranges.end() ? TextPositionRange::Empty : found->second;
}

void EbnfRepresentation::Render(const NonTerminal& nonTerminal) {
    auto start = position;
    Append(nonTerminal.Key());
    EndLine(1);
    if (const auto* production = nonTerminal.Production()) {
        Append(u": ");
        Render(*production, 1, true);
        EndLine(1);
    }
    Append(u";");
    ranges[&nonTerminal] = {start, position};
}

void EbnfRepresentation::Render(const EbnfTerm& term, int indentLevel, bool hasParentheses) {
    // Taken before the label is written, so the label belongs to the range of the term.
    auto start = position;
    if (!term.Label().empty() && term.kind != EbnfTerm::Kind::Production) Append(term.Label() + u":");
    RenderTerm(term, indentLevel, hasParentheses);
    ranges[&term] = {start, position};
}

void EbnfRepresentation::RenderTerm(const EbnfTerm& term, int indentLevel, bool hasParentheses) {
    switch (term.kind) {
        case EbnfTerm::Kind::Terminal:
            Append(NameOf(static_cast<const EbnfTerminal&>(term).Terminal()));
            break;
        case EbnfTerm::Kind::NonTerminal:
            Append(static_cast<const EbnfNonTerminal&>(term).NonTerminal().Key());
            break;
        case EbnfTerm::Kind::Concatenation: {
            const auto& terms = static_cast<const EbnfConcatenation&>(term).Terms();
            if (hasParentheses) Append(u"( ");
            for (const auto* next : terms) {
                if (next != terms.front()) Append(u" ");
                Render(*next, indentLevel, true);
            }
            if (hasParentheses) Append(u" )");
            break;
        }
        case EbnfTerm::Kind::Alternation:
            if (hasParentheses) Append(u"(");
            RenderProductions(static_cast<const EbnfAlternation&>(term), indentLevel, hasParentheses);
            if (hasParentheses) Append(u")");
            break;
        case EbnfTerm::Kind::Quantifier: {
            const auto& quantifier = static_cast<const EbnfQuantifier&>(term);
            Render(quantifier.Child(), indentLevel, true);
            Append(quantifier.Suffix());
            break;
        }
        case EbnfTerm::Kind::Production:
            RenderProduction(static_cast<const EbnfProduction&>(term), indentLevel);
            break;
    }
}

void EbnfRepresentation::RenderProductions(const EbnfAlternation& alternation, int indentLevel, bool hasParentheses) {
    const auto& productions = alternation.Productions();
    if (indentLevel == SingleLine) {
        Append(u" ");
        for (const auto* production : productions) {
            if (production != productions.front()) Append(u" | ");
            Render(*production, SingleLine, true);
        }
        Append(u" ");
        return;
    }
    for (const auto* production : productions) {
        // At level 1, each alternative starts after two tabs, with two blanks or `| ` in front so
        // that they line up, and its content is laid out from level 3.
        EndLine(indentLevel + 1);
        Append(production == productions.front() ? u"  " : u"| ");
        Render(*production, indentLevel + 2, true);
    }
    if (hasParentheses) EndLine(indentLevel + 1);
}

void EbnfRepresentation::RenderProduction(const EbnfProduction& production, int indentLevel) {
    const auto& pattern = production.PatternExpression();
    // The right-hand side of a rule and a lone symbol need no parentheses. Others get them so that
    // the arrow belongs to the right pattern, as in `(( a b ) -> null)` on one line.
    bool isWrapped = !production.IsRoot() && !IsSymbolReference(pattern);
    bool hasOwnLines = indentLevel != SingleLine && HasSeveralTerms(pattern);
    std::u16string tree = production.TreeConstructor() ? production.TreeConstructor()->ToEbnfString() : u"null";

    if (isWrapped) Append(u"(");
    if (isWrapped && hasOwnLines) EndLine(indentLevel + 1);
    Render(pattern, indentLevel, !production.IsRoot());
    // An empty text leaves the arrow out, while a missing constructor has become `null` above and
    // is shown.
    if (!tree.empty()) {
        if (hasOwnLines) {
            // At level 3, a nested production has its pattern and closing parenthesis after four
            // tabs and its arrow after five. A root at level 1 has its arrow after two.
            EndLine(indentLevel + (production.IsRoot() ? 1 : 2));
        } else {
            Append(u" ");
        }
        Append(u"-> " + tree);
    }
    if (isWrapped && hasOwnLines) EndLine(indentLevel + 1);
    if (isWrapped) Append(u")");
}

void EbnfRepresentation::Append(std::u16string_view piece) {
    // Counts UTF-16 units on the current line, so the piece must not contain a line break.
    text += piece;
    position.character += int32_t(piece.size());
}

void EbnfRepresentation::EndLine(int nextIndentLevel) {
    text += u"\n";
    // Each tab counts as one character of the position. The level must not be negative, as the
    // cast would turn -1 into a huge count; single-line layouts never come here.
    text.append(size_t(nextIndentLevel), u'\t');
    position = {position.line + 1, nextIndentLevel};
}

}  // namespace veltramond::text::parsing
