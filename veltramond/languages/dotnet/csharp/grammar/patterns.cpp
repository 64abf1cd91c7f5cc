/*
 * Fills the grammar rules for C# patterns and for both kinds of switch, pairing what a rule reads
 * with the tree node it makes. The pattern rules grow from single patterns to `not`, `and` and
 * `or`, and the last step assigns the outermost level to the member `pattern`, which subpatterns,
 * list items, case labels and switch arms refer to. Many patterns begin with the same tokens, so
 * callbacks look ahead to choose between them. Rules are taken by reference and can be used before
 * they have content, which the recursive ones depend on.
 */
#include "veltramond/languages/dotnet/syntax/patterns.h"

#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

namespace veltramond::languages::csharp {
namespace {

// Turns the lookahead into a callback for one kind. It only peeks, and since PatternAt names a
// single kind for a place, rules with different kinds can't both claim the same input.
template <PatternKind kind>
bool IsPattern(ParserState& state) {
    const auto& reader = ReaderOf(state);
    return PatternAt(reader, reader.Place()) == kind;
}

}  // namespace

void CSharpGrammar::AddPatterns() {
    auto& discard = Rule(u"DiscardDesignation");
    // A variable's name can have this token id too, so the token alone would not tell a discard
    // from a variable.
    discard.SetCanMatchCallback(IsAhead<IsDiscard>);
    discard = T(Id::Identifier) > Ast<DiscardDesignation>();
    auto& variable = Rule(u"SingleVariableDesignation");
    variable =
        name[u"name"] > Ast<SingleVariableDesignation>().SetProperty(&SingleVariableDesignation::name, AstFrom(u"name"));
    auto& designation = Rule(u"Designation", Alias::CSharpIdentifierErrorAlias);
    designation = OneOf(discard, variable);

    // Without anything inside
    auto& discardPattern = Rule(u"DiscardPattern");
    discardPattern.SetCanMatchCallback(IsPattern<PatternKind::Discard>);
    discardPattern = T(Id::Identifier) > Ast<DiscardPattern>();
    auto& declaration = Rule(u"DeclarationPattern");
    declaration.SetCanMatchCallback(IsPattern<PatternKind::Declaration>);
    declaration = typeInExpression[u"type"] + designation[u"designation"].OnErrorContinue() >
                  Ast<DeclarationPattern>()
                      .SetProperty(&DeclarationPattern::type, AstFrom(u"type"))
                      .SetProperty(&DeclarationPattern::designation, AstFrom(u"designation"));
    auto& typePattern = Rule(u"TypePattern");
    typePattern.SetCanMatchCallback(IsPattern<PatternKind::Type>);
    // Makes the same node as a declaration but leaves its designation unset: `string` as against
    // `string s`.
    typePattern =
        typeInExpression[u"type"] > Ast<DeclarationPattern>().SetProperty(&DeclarationPattern::type, AstFrom(u"type"));
    auto constant = [&]() -> AstConstruction<ConstantPattern> {
        return Ast<ConstantPattern>().SetProperty(&ConstantPattern::expression, AstFrom(u"value"));
    };
    auto& constantPattern = Rule(u"ConstantPattern");
    // The kind alone is not enough: the value must also be able to begin here. The lambda holds
    // `this`, so it must not outlive the grammar.
    constantPattern.SetCanMatchCallback(
        [this](ParserState& state) { return IsPattern<PatternKind::Constant>(state) && shiftOperation.CanMatch(state); });
    constantPattern = shiftOperation[u"value"] > constant();
    auto& relational = Rule(u"RelationalPattern");
    // The operator is matched but not stored, so `< 5` and `>= 5` both give a ConstantPattern
    // around 5.
    auto comparison = [&](int32_t id) -> EbnfTerm& {
        return T(id) + shiftOperation[u"value"].OnErrorContinue() > constant();
    };
    relational = comparison(Id::OperatorLessThan) | comparison(Id::OperatorLessThanOrEqual) |
                 comparison(Id::OperatorGreaterThan) | comparison(Id::OperatorGreaterThanOrEqual);

    auto compound = [&](const char16_t* parts) -> AstConstruction<CompoundPattern> {
        return Ast<CompoundPattern>().AddToCollectionProperty(&CompoundPattern::childPatterns, AstChildrenFrom(parts));
    };
    auto& varPattern = Rule(u"VarPattern");
    auto& varPart = Rule(u"VarPatternPart", Alias::CSharpIdentifierErrorAlias);
    auto& varList = Rule(u"VarPatternList");
    auto& varName = Rule(u"VarPatternName");
    varName = designation[u"designation"] > Ast<VarPattern>().SetProperty(&VarPattern::designation, AstFrom(u"designation"));
    // varPart and varList refer to each other, which allows nesting: `var (a, (b, _))` becomes a
    // CompoundPattern with a VarPattern for a and an inner CompoundPattern for b and the discard.
    // The word `var` is read once, outside, and leaves no node.
    varList = T(Id::OpenParenthesis) + ListOf(varPart, inBrackets)[u"parts"] + CloseParenthesis() > compound(u"parts");
    varPart = OneOf(varName, varList);
    varPattern = T(Id::ContextualKeywordVar) + varPart[u"pattern"].OnErrorContinue() > AstFrom(u"pattern");

    // With patterns inside
    auto& memberStep = Rule(u"SubpatternNameStep");
    memberStep = T(Id::Dot) + name[u"name"].OnErrorContinue() >
                 Ast<MemberAccess>().SetProperty(&MemberAccess::name, AstFrom(u"name"));
    auto& memberName = Rule(u"SubpatternName");
    // `A.B` may be a constant or the start of a name, and only the colon tells. For `A.B: 1` the
    // place moves by 2 from A to B, where no dot follows, and the colon behind B confirms the
    // name. Without a colon the plain pattern rule takes it.
    memberName.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        int32_t place = reader.Place();
        while (reader.IdAt(place) == Id::Identifier && reader.IdAt(place + 1) == Id::Dot) place += 2;
        return reader.IdAt(place) == Id::Identifier && reader.IdAt(place + 1) == Id::Colon;
    });
    auto& memberPath = Rule(u"SubpatternNamePath");
    memberPath = name[u"first"] + memberStep.ZeroOrMore()[u"more"] >
                 Make<ChainConstruction>(AstFrom(u"first"), AstChildrenFrom(u"more"), &MemberAccess::targetExpression);
    memberName = memberPath[u"name"] + T(Id::Colon) > AstFrom(u"name");
    auto& namedPart = Rule(u"NamedSubpattern");
    // The name goes on a CompoundPattern wrapped around the pattern, so `X: 0` is a named node
    // with one child, whatever kind that child is.
    namedPart = memberName[u"name"] + pattern[u"pattern"].OnErrorContinue() >
                Ast<CompoundPattern>()
                    .SetProperty(&CompoundPattern::name, AstFrom(u"name"))
                    .AddToCollectionProperty(&CompoundPattern::childPatterns, AstFrom(u"pattern"));
    auto& part = Rule(u"Subpattern", Alias::CSharpPatternErrorAlias);
    part = OneOf(namedPart, pattern);
    auto& compoundType = Rule(u"CompoundPatternType");
    // A tuple type can also begin with a parenthesis. Here that must open the positions instead,
    // so `(1, 2)` has no type.
    compoundType.SetCanMatchCallback(
        +[](ParserState& state) { return NextId(state) != Id::OpenParenthesis && NextId(state) != Id::OpenCurlyBrace; });
    compoundType = typeInExpression[u"type"] > AstFrom(u"type");
    auto& compoundPattern = Rule(u"CompoundPattern");
    compoundPattern.SetCanMatchCallback(IsPattern<PatternKind::Compound>);
    // All four pieces are optional, so the callback above is what keeps this rule from matching
    // nothing. In `Point(0, _) { Z: 1 } p` the children are 0, the discard and then the one named
    // Z, as positions go before members into the same collection.
    compoundPattern = compoundType[u"type"].Optional() +
                          (T(Id::OpenParenthesis) + ListOf(part, inBrackets)[u"positions"] + CloseParenthesis()).Optional() +
                          (T(Id::OpenCurlyBrace) + ListOf(part, inCurlyBraces)[u"members"] + CloseCurlyBrace()).Optional() +
                          designation[u"designation"].Optional() >
                      compound(u"positions")
                          .SetProperty(&CompoundPattern::type, AstFrom(u"type"))
                          .AddToCollectionProperty(&CompoundPattern::childPatterns, AstChildrenFrom(u"members"))
                          .SetProperty(&CompoundPattern::designation, AstFrom(u"designation"));
    auto& slice = Rule(u"SlicePattern");
    slice = T(Id::OperatorRange) + pattern[u"pattern"].Optional() >
            Ast<CompoundPattern>().AddToCollectionProperty(&CompoundPattern::childPatterns, AstFrom(u"pattern"));
    auto& item = Rule(u"ListPatternItem", Alias::CSharpPatternErrorAlias);
    item = OneOf(slice, pattern);
    auto& list = Rule(u"ListPattern");
    list = T(Id::OpenSquareBrace) + ListOf(item, inSquareBraces)[u"items"] + CloseSquareBrace() +
               designation[u"designation"].Optional() >
           compound(u"items").SetProperty(&CompoundPattern::designation, AstFrom(u"designation"));

    // Combined
    auto& core = Rule(u"PatternCore", Alias::CSharpPatternErrorAlias);
    // Five of these are chosen by their PatternKind; the others begin with tokens of their own. A
    // new alternative needs one or the other to be told apart.
    core = OneOf(discardPattern, varPattern, relational, list, compoundPattern, declaration, typePattern, constantPattern);
    auto& negated = Rule(u"NotPattern");
    auto& negatable = Rule(u"NotPatternOrCore", Alias::CSharpPatternErrorAlias);
    negated = T(Id::ContextualKeywordNot) + negatable[u"pattern"].OnErrorContinue() >
              Ast<CompoundPattern>().AddToCollectionProperty(&CompoundPattern::childPatterns, AstFrom(u"pattern"));
    negatable = OneOf(negated, core);
    // Builds one level of precedence: a part, then further parts behind the word. `1 or 2 or 3`
    // puts all three into one flat CompoundPattern. The parameter hides the subpattern rule also
    // called part, and the inner rule takes its key from the word because this runs twice.
    auto combined = [&](int32_t wordId, NonTerminal& part) -> EbnfTerm& {
        auto& next = Rule(wordId == Id::ContextualKeywordAnd ? u"NextPatternOfAll" : u"NextPatternOfAny");
        next = T(wordId) + part[u"pattern"].OnErrorContinue() > AstFrom(u"pattern");
        return part[u"first"] + next.ZeroOrMore()[u"more"] >
               AstConditional<CompoundPattern>(AstFrom(u"first"), AstChildrenFrom(u"more"))
                   .AddToCollectionProperty(&CompoundPattern::childPatterns, AstFrom(u"first"), AstChildrenFrom(u"more"));
    };
    auto& allOf = Rule(u"PatternsOfAll", Alias::CSharpPatternErrorAlias);
    allOf = combined(Id::ContextualKeywordAnd, negatable);
    // The nesting gives `not` the tightest hold and `or` the loosest: `1 or 2 and not 3` has two
    // choices, 1 and the pair of 2 with `not 3`.
    pattern = combined(Id::ContextualKeywordOr, allOf);
}

void CSharpGrammar::AddSwitches() {
    // In an arm, `ready => 1` behind `when` could pass for a lambda, so the guard is an operation
    // and not a whole expression.
    auto guard = [&]() -> EbnfTerm& {
        return (T(Id::ContextualKeywordWhen) + operation[u"guard"].OnErrorContinue()).Optional();
    };
    auto labelOf = [&]() -> AstConstruction<SwitchLabel> {
        return Ast<SwitchLabel>()
            .SetProperty(&SwitchLabel::pattern, AstFrom(u"pattern"))
            .SetProperty(&SwitchLabel::guardExpression, AstFrom(u"guard"));
    };
    auto& label = Rule(u"SwitchLabel");
    // A default label has neither pattern nor guard.
    label =
        T(Id::KeywordCase) + pattern[u"pattern"].OnErrorContinue() + guard() + T(Id::Colon).OnErrorContinue() > labelOf() |
        T(Id::KeywordDefault) + T(Id::Colon).OnErrorContinue() > Ast<SwitchLabel>();
    auto& inSection = Rule(u"StatementInSwitch");
    // This decides where the section's loop of statements ends, so that the next label is not read
    // as a statement.
    inSection.SetCanMatchCallback(IsInSwitchSection);
    inSection = statement[u"statement"].OnError(SkipStatement) > AstFrom(u"statement");
    auto& section = Rule(u"SwitchSection");
    section = label.OneOrMore()[u"labels"] + inSection.ZeroOrMore()[u"statements"] >
              Ast<SwitchSection>()
                  .AddToCollectionProperty(&SwitchSection::labels, AstChildrenFrom(u"labels"))
                  .AddToCollectionProperty(&SwitchSection::statements, AstChildrenFrom(u"statements"));
    auto& plainValue = Rule(u"SwitchValue");
    plainValue = Condition(u"value") > AstFrom(u"value");
    auto& switched = Rule(u"SwitchValueOrTuple");
    // `switch (a, b)` has no parentheses but those of the tuple, while for `switch (a)` Condition
    // reads them and only the value is passed on.
    switched = OneOf(tuple, plainValue);
    // Without an opening brace, the next closing one belongs to what is around it.
    auto& sections = Rule(u"SwitchBody");
    sections.SetErrorAlias(Texts::GetString(Alias::CSharpTokenErrorAlias, {u"{"}));
    sections = T(Id::OpenCurlyBrace) + section.ZeroOrMore()[u"sections"] + CloseCurlyBrace() >
               Ast(u"SwitchBody", AstChildrenFrom(u"sections"));
    switchStatement = T(Id::KeywordSwitch) + switched[u"value"].OnErrorContinue() + sections[u"sections"].OnErrorContinue() >
                      Ast<SwitchStatement>()
                          .SetProperty(&SwitchStatement::expression, AstFrom(u"value"))
                          .AddToCollectionProperty(&SwitchStatement::sections, AstChildrenFrom(u"sections"));

    auto& armLabel = Rule(u"SwitchExpressionLabel");
    armLabel = pattern[u"pattern"] + guard() > labelOf();
    auto& armResult = Rule(u"SwitchExpressionResult", Alias::CSharpExpressionErrorAlias);
    // Wrapped in a statement so that an arm fits SwitchSection: `1 => x` has one label and one
    // statement, like a section of the switch statement.
    armResult =
        value[u"value"] > Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(u"value"));
    auto& arm = Rule(u"SwitchExpressionArm", Alias::CSharpPatternErrorAlias);
    arm = armLabel[u"label"] + T(Id::Lambda).OnErrorContinue() + armResult[u"result"].OnErrorContinue() >
          Ast<SwitchSection>()
              .AddToCollectionProperty(&SwitchSection::labels, AstFrom(u"label"))
              .AddToCollectionProperty(&SwitchSection::statements, AstFrom(u"result"));
    // The value in front of `switch` is not read here. The brace is checked as well because a
    // switch statement begins with the same word.
    switchExpression.SetCanMatchCallback(AreNext<Id::KeywordSwitch, Id::OpenCurlyBrace>);
    switchExpression =
        T(Id::KeywordSwitch) + T(Id::OpenCurlyBrace) + ListOf(arm, inCurlyBraces)[u"arms"] + CloseCurlyBrace() >
        Ast<SwitchExpression>().AddToCollectionProperty(&SwitchExpression::sections, AstChildrenFrom(u"arms"));
}

}  // namespace veltramond::languages::csharp
