/*
 * Tests the ready-made list notation with single letters as items. The grammar's first token picks
 * one of four lists: three in brackets, which differ in where separators may stand, and one given
 * nothing but its separator. The two callbacks tell the bracketed lists where they end and how to
 * pass over what is no item.
 */
#include "veltramond/text/parsing/llparser/list_notation.h"
#include "veltramond/text/tests/parsing_fixture.h"

#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;

namespace {

bool IsInList(ParserState& state) {
    return state.TokenReader().LookAheadToken().Id() != u')';
}

// IsInList is also true at the end of the text, so the loop has to ask for the end itself, or a
// missing `)` would keep it running. In front of a comma or `)` nothing is skipped.
ParserErrorResult SkipItem(ParserState& state) {
    auto& reader = state.TokenReader();
    while (!reader.IsAtEnd() && IsInList(state) && reader.LookAheadToken().Id() != u',') reader.Advance();
    return ParserErrorResult::Continue;
}

/// Lists of letters: `(`, `e(` and `h(` for each place of the separators, and `o` for one without an end of its own.
class ListGrammar final : public OpenGrammar {
public:
    ListGrammar() {
        auto& letter = Rule(u"Letter", u"Letter");
        letter = Token(u'a') > Ast(u"a") | Token(u'b') > Ast(u"b");
        auto& comma = Token(u',');
        // Makes new terms at each call, because a term may stand in just one place of a grammar.
        // The terminal `comma` can be shared.
        auto enclosed = [&](ListSeparators separators) -> EbnfTerm& {
            return Token(u'(') + ListOf(letter, {comma, IsInList, SkipItem, separators})[u"items"] +
                   Token(u')').OnErrorContinue();
        };
        auto& list = Rule(u"List");
        SetRoot(list);
        // The alternatives start with different tokens, so the first one decides.
        list = enclosed(ListSeparators::BetweenItems) > Ast(u"List", AstChildrenFrom(u"items")) |
               Token(u'e') + enclosed(ListSeparators::AlsoAtEnd) > Ast(u"List", AstChildrenFrom(u"items")) |
               Token(u'h') + enclosed(ListSeparators::Anywhere) > Ast(u"List", AstChildrenFrom(u"items")) |
               Token(u'o') + ListOf(letter, comma)[u"items"] > Ast(u"List", AstChildrenFrom(u"items"));
    }
};

}  // namespace

TEST(ParsingLists, GoOnBehindMistakes) {
    auto parser = base::Make<SampleParser>(base::Make<ListGrammar>());
    // In `(,?!,b a)` an item is missing at 2, `?!` is skipped as one mistake at 3, and the comma
    // missing at 8 does not cost the `a`. In `o a b` the list has no callbacks and simply ends
    // where no comma follows, which leaves `b` as unexpected text.
    struct {
        const char16_t* text;
        const char* tree;
        // Cases that leave this out must be free of errors.
        const char* errors = "";
    } cases[] = {
        {u"()", "List"},
        {u"(a,b)", "List(a b)"},
        {u"(a,)", "List(a)", "Letter expected (1,4)"},
        {u"(a,", "List(a)", "Letter expected (1,4)"},
        {u"(,?!,b a)", "List(b a)", "Letter expected (1,2); Letter expected (1,3); , expected (1,8)"},
        {u"e(a,b,)", "List(a b)"},
        {u"e(a,,b)", "List(a b)", "Letter expected (1,5)"},
        {u"h(,a,,b,)", "List(a b)"},
        {u"h(?,a)", "List(a)", "Letter expected (1,3)"},
        {u"o a,b", "List(a b)"},
        {u"o ,,b", "List(b)", "Letter expected (1,3); Letter expected (1,4)"},
        {u"o a b", "List(a)", "Unexpected text (1,5)"},
    };
    for (const auto& each : cases) {
        auto data = Parse(parser, each.text);
        EXPECT_EQ(Show(data->Ast()), each.tree) << base::ToUtf8(each.text);
        EXPECT_EQ(ShowErrors(*data), each.errors) << base::ToUtf8(each.text);
    }
}
