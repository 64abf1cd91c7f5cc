#pragma once

#include "veltramond/languages/dotnet/resolution/dotnet_context.h"
#include "veltramond/languages/dotnet/resolution/resolver_rules.h"
#include "veltramond/text/lexing/structure/backward_steps.h"

namespace veltramond::languages::dotnet {

/// What a token is to somebody who looks for the expression that it belongs to.
enum class CaretToken : uint8_t {
    Other,
    Name,
    /// A value or a type that is one word, such as `this` or `int`.
    Value,
    /// A word that is called like a method: `nameof`, `CInt`.
    Function,
    /// `var`, `Dim`
    ImplicitType,
    New,
    Keyword,
    Number,
    Text,
    /// The text around the code in a text.
    TextPart,
    Character,
    Dot,
    QuestionMark,
    /// `a!` says that there is a value, and `!a` turns it round.
    ExclamationMark,
    Qualifier,
    Comma,
    Semicolon,
    OpenRound,
    CloseRound,
    OpenSquare,
    CloseSquare,
    OpenCurly,
    CloseCurly,
    OpenAngle,
    CloseAngle,
    Operator,
    /// Only where it ends a statement.
    LineEnd,
    /// Where a line ends, but no statement: `_`
    LineContinuation,
    LineComment,
    BlockComment,
    Documentation,
    Directive,
};

/// That of a token which is no sign, by what its language's ids tell of it.
template <class Id>
CaretToken KindOfClass(int32_t id) {
    if (Id::IsKeywordClassificationType(id)) return CaretToken::Keyword;
    if (Id::IsNumberClassificationType(id)) return CaretToken::Number;
    if (Id::IsLiteral(id)) return CaretToken::Text;
    if (Id::IsDocumentationComment(id)) return CaretToken::Documentation;
    if (Id::IsPreprocessorKeywordClassificationType(id)) return CaretToken::Directive;
    return Id::IsOperatorClassificationType(id) ? CaretToken::Operator : CaretToken::Other;
}

/// What the search for a context knows of a language.
struct ContextTable {
    const ResolverRules& rules;
    const text::TokenKinds& tokenKinds;
    CaretToken (*kindOf)(int32_t tokenId);
    /// `.Name` goes on from the `With` around it.
    bool canBeginWithDot;
    base::Ref<DotNetParseData> (*parseExpression)(std::u16string text);
    /// The start of attributes that end at the offset: what stands behind them goes on from before them. Null where their
    /// end looks like nothing else.
    std::optional<int32_t> (*findAttributes)(const base::Ref<text::TextSnapshot>& snapshot, int32_t end);
    /// Looks at what stands before the expression, or before the word at the caret. There may be a gap behind it.
    DotNetContextLocation (*findLocation)(text::BackwardSteps& steps, int32_t caret, const DotNetContext& context);
};
extern const ContextTable CSharpContexts;
extern const ContextTable VBContexts;

/// Whether a node belongs to the name of an attribute, and not to its values.
bool IsAttributeName(const text::parsing::IAstNode* node);
/// Whether a node belongs to what a member or a type declares, and not to its code.
bool IsInDeclaration(const text::parsing::IAstNode* node);
/// Whether the next attribute is named behind the step, and no value of the one before.
bool IsBetweenAttributes(text::BackwardSteps& steps, text::BackwardSteps::Step step, const ContextTable& table);
/// The creation of an object, the pattern of one, or what is set in an object inside it: whatever has the braces in which a
/// node lies. Null when there is none.
const text::parsing::IAstNode* FindObjectAround(const text::parsing::IAstNode* node);
/// Whether a member of that object is named behind the step.
bool IsBetweenMembers(text::BackwardSteps& steps, text::BackwardSteps::Step step, const DotNetContext& context);

}  // namespace veltramond::languages::dotnet
