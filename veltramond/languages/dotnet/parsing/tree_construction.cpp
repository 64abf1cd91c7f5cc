/*
 * Builds types, tuples, parenthesized values and creations from the labelled matches of a rule.
 * Labels that matched nothing count as empty lists or null, so incomplete text still gives a node
 * where one can be made. Some functions finish a node of an inner rule instead of making a new
 * one. For arrays, MakeArrayCreation stores the ranks in a type without a name, and
 * MakeTypedCreation moves them to the real type.
 */
#include "veltramond/languages/dotnet/parsing/tree_construction.h"

#include "veltramond/languages/dotnet/parsing/type_construction.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/text/parsing/default_ast_node.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages::dotnet {

int32_t CountChildren(const AstNodeMatchCollection& matches, std::u16string_view label) {
    int32_t count = 0;
    ForEach<IAstNode>(matches, label, [&count](IAstNode&) { ++count; });
    return count;
}

std::u16string_view FindText(const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    auto text = match ? match->Value() : std::nullopt;
    // The text is a local copy, so a view of it would dangle after the return. The arena's name is
    // what the caller can keep.
    return text ? matches.Arena().MakeName(*text) : std::u16string_view();
}

void SetRange(IAstNode& node, const AstNodeMatchCollection& matches) {
    node.SetStartOffset(matches.StartOffset());
    node.SetEndOffset(matches.EndOffset());
}

void CoverEnd(IAstNode& node, const IAstNode* last) {
    // The end only moves forward: a node that ends at 10 stays there for a last node ending at 8,
    // and grows to 15 for one ending at 15.
    if (last && last->EndOffset()) node.SetEndOffset(std::max(node.EndOffset().value_or(0), *last->EndOffset()));
}

// Types

namespace {

/// The dimensions of an array, as a counting rule has written them.
int32_t RankOf(const IAstNode& node) {
    int32_t rank = 0;
    // Reads decimal digits from the left: "12" gives 1, then 1 * 10 + 2 = 12. Without a value the
    // rank is 1. The value must consist of digits only, as nothing here checks them.
    for (char16_t digit : node.Value().value_or(u"1")) rank = rank * 10 + (digit - u'0');
    return rank;
}

}  // namespace

IAstNode* MakeType(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    if (!type) return nullptr;
    // Suffixes are applied in the order of the text. In `int?[]` the type is first wrapped as
    // nullable, and the rank is then added to the wrapper.
    ForEach<IAstNode>(matches, u"suffixes", [&](IAstNode& suffix) {
        std::u16string text = suffix.Value().value_or(u"");
        if (text == u"*") {
            ++type->pointerLevel;
        } else if (text != u"?") {
            // Whatever is neither "*" nor "?" is read as the digits of a rank.
            type->arrayRankSpecifiers.Add(matches.Arena(), RankOf(suffix));
        } else if (type->arrayRankSpecifiers.empty()) {
            // From here on the wrapper is the type, so later suffixes, the end offset and the
            // result all concern it. A "?" behind a rank, as in `string[]?`, makes no wrapper and
            // only extends the range.
            type = &MakeNullable(matches.Arena(), *type);
        }
        CoverEnd(*type, &suffix);
    });
    return type;
}

void AddRanks(const AstNodeMatchCollection& matches, std::u16string_view label, QualifiedName& type) {
    ForEach<IAstNode>(matches, label, [&](IAstNode& rank) { type.arrayRankSpecifiers.Add(matches.Arena(), RankOf(rank)); });
}

IAstNode* MakeTupleType(const AstNodeMatchCollection& matches) {
    auto& tuple = MakeTuple(matches.Arena());
    SetRange(tuple, matches);
    ForEach<QualifiedName>(matches, u"elements", [&](QualifiedName& element) {
        // The element types become type arguments of the tuple's last identifier, so MakeTuple has
        // to return a name with at least one.
        tuple.identifiers.back()->typeArguments.Add(matches.Arena(), &element);
    });
    return &tuple;
}

IAstNode* MakeUnboundArguments(const AstNodeMatchCollection& matches) {
    auto& list = matches.Make<text::parsing::DefaultAstNode>();
    std::vector<IAstNode*> names;
    // Runs down to zero inclusive: `Dictionary<,>` has one comma and gets two names, while
    // `List<>` has none and gets one.
    for (int32_t count = CountChildren(matches, u"commas"); count >= 0; --count)
        names.push_back(&matches.Arena().MakeNode<QualifiedName>());
    list.AddChildren(names);
    return &list;
}

// Values

IAstNode* MakeTupleOrValue(const AstNodeMatchCollection& matches) {
    std::vector<TupleLiteralDeclarator*> elements;
    ForEach<TupleLiteralDeclarator>(matches, u"elements",
                                    [&](TupleLiteralDeclarator& element) { elements.push_back(&element); });
    // `(x)` and `()` are parenthesized, the latter without a child, but a single element with a
    // name still makes a tuple. The test for an empty list has to come before elements[0].
    if (elements.size() <= 1 && (elements.empty() || !elements[0]->name)) {
        auto& value = matches.Make<ParenthesizedExpression>();
        if (!elements.empty()) value.childExpression = elements[0]->initializer;
        return &value;
    }
    auto& tuple = matches.Make<TupleLiteralDeclaration>();
    for (auto* element : elements) tuple.declarators.Add(matches.Arena(), element);
    return &tuple;
}

IAstNode* MakeArrayCreation(const AstNodeMatchCollection& matches) {
    auto& creation = matches.Make<ObjectCreationExpression>();
    creation.type = &matches.Make<QualifiedName>();
    // This type only carries the ranks until the real one is known, so it is given an empty range
    // at the start.
    creation.type->SetEndOffset(matches.StartOffset());
    ForEach<Argument>(matches, u"sizes", [&](Argument& size) { creation.arguments.Add(matches.Arena(), &size); });
    // All sizes together make one rank: `[3, 4]` has two and adds a rank of 2. It goes in before
    // the ranks of the brackets that follow.
    if (!creation.arguments.empty())
        creation.type->arrayRankSpecifiers.Add(matches.Arena(), int32_t(creation.arguments.size()));
    AddRanks(matches, u"ranks", *creation.type);
    creation.initializer = FindNode<InitializerExpression>(matches, u"initializer");
    return &creation;
}

IAstNode* MakeTypedCreation(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    auto* creation = FindNode<ObjectCreationExpression>(matches, u"creation");
    if (!creation) creation = &matches.Make<ObjectCreationExpression>();
    // An array has its sizes there.
    if (type && creation->type)
        for (int32_t rank : creation->type->arrayRankSpecifiers) type->arrayRankSpecifiers.Add(matches.Arena(), rank);
    // Replaces the type that held the ranks, so they must have been copied before. If no type was
    // matched, the creation ends up without one.
    creation->type = type;
    return creation;
}

IAstNode* MakeCreation(const AstNodeMatchCollection& matches) {
    auto* creation = FindNode<ObjectCreationExpression>(matches, u"creation");
    if (!creation) return &matches.Make<ObjectCreationExpression>();
    // Only the start moves, to take in the first word: with `new` at 10 and an inner node from 14
    // on, the creation begins at 10 and keeps its end.
    creation->SetStartOffset(matches.StartOffset());
    return creation;
}

}  // namespace veltramond::languages::dotnet
