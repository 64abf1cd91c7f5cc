#pragma once

#include "veltramond/text/parsing/llparser/parser_callbacks.h"

/// How grammars write lists of items with a separator between them. The label of a list names its items:
///
///     fields = type + ListOf(field, comma)[u"fields"] + semicolon
///     call = open + ListOf(argument, inBrackets)[u"arguments"] + close
namespace veltramond::text::parsing {

class EbnfTerm;
class Symbol;
class Terminal;

/// Where the separators of a list may stand.
enum class ListSeparators {
    BetweenItems,
    /// Behind the last item, too: `[a, b, ]`.
    AlsoAtEnd,
    /// Items may be left out, which adds nothing to the tree: `[a, , b]`.
    Anywhere,
};

/// A kind of list that has an end of its own, such as a bracket. Everything up to there belongs to it, readable or not:
///
///     const EnclosedList inBrackets{comma, IsInList, SkipItem};
struct EnclosedList {
    Terminal& separator;
    /// Whether the next token still belongs to the list. It is not asked at the end of the text.
    ParserCanMatchCallback isInList;
    /// Skips what is no item, up to the next separator or the end of the list. Where an item is missing, that is nothing.
    ParserErrorCallback skipItem;
    ListSeparators separators = ListSeparators::BetweenItems;
};

/// Any number of items, up to the end of the list. Where a separator is missing, the next item follows all the same.
EbnfTerm& ListOf(Symbol& item, const EnclosedList& list);
/// At least one item. The list ends behind the first that no separator follows.
EbnfTerm& ListOf(Symbol& item, Terminal& separator);

}  // namespace veltramond::text::parsing
