/*
 * Builds list rules out of ordinary grammar terms, so that lists need nothing special from the
 * parser. An enclosed list repeats a helper rule of item and separator for as long as its callback
 * claims the next token. A list without an end of its own is one item followed by repetitions of
 * separator and item.
 */
#include "veltramond/text/parsing/llparser/list_notation.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

namespace veltramond::text::parsing {
namespace {

// The end of the text is tested first, which keeps isInList from being called there.
bool IsAtEnd(ParserState& state, const EnclosedList& list) {
    return state.TokenReader().IsAtEnd() || !list.isInList(state);
}

/// The separator behind an item. Behind the last item there need be none.
EbnfTerm& SeparatorBehind(const Symbol& item, const EnclosedList& list) {
    // The callbacks run during parses, long after ListOf has returned, so they hold a copy of the
    // list. In `[a b]` the separator is missing while b is still in the list, which gives
    // Continue; before the bracket it gives Ignore.
    auto& separator = list.separator.OnError([list](ParserState& state) {
        return IsAtEnd(state, list) ? ParserErrorResult::Ignore : ParserErrorResult::Continue;
    });
    if (list.separators != ListSeparators::BetweenItems) return separator;
    // A separator that has matched promises another item. In `[a, ]` the list ends right behind
    // the comma, so an item is reported as expected.
    return separator.OnSuccess([&item, list](ParserState& state) {
        if (IsAtEnd(state, list)) state.ReportExpectedError(item);
    });
}

}  // namespace

EbnfTerm& ListOf(Symbol& item, const EnclosedList& list) {
    auto& grammar = item.Grammar();
    auto skipItem = list.skipItem;
    if (list.separators == ListSeparators::Anywhere) {
        skipItem = [list](ParserState& state) {
            return list.separator.CanMatch(state) ? ParserErrorResult::Ignore : list.skipItem(state);
        };
    }
    auto& itemInList = grammar.Make<NonTerminal>(item.Key() + u"InList");
    // The generator takes this callback in place of the tokens that start an item, so the
    // repetition also enters the rule for tokens that no item begins with.
    itemInList.SetCanMatchCallback(list.isInList);
    itemInList =
        item[u"item"].OnError(skipItem) + SeparatorBehind(item, list) > grammar.Make<LabeledTreeConstructionNode>(u"item");
    return itemInList.ZeroOrMore();
}

EbnfTerm& ListOf(Symbol& item, Terminal& separator) {
    auto& grammar = item.Grammar();
    auto& next = separator + item[u"item"].OnErrorContinue() > grammar.Make<LabeledTreeConstructionNode>(u"item");
    // In `a, b, c` the label first stands on a, and more stands on the repetition that matches `,
    // b` and `, c`.
    TreeConstructionNodes items = {&grammar.Make<LabeledTreeConstructionNode>(u"first"),
                                   &grammar.Make<LabeledChildrenTreeConstructionNode>(u"more")};
    return item[u"first"].OnErrorContinue() + next.ZeroOrMore()[u"more"] >
           grammar.Make<ValueTreeConstructionNode>(u"List", items, ValueTreeConstructionNode::Condition::Always);
}

}  // namespace veltramond::text::parsing
