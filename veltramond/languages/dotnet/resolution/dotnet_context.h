#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/resolution/resolver_result.h"
#include "veltramond/languages/dotnet/types/project_assembly.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <optional>
#include <string>

namespace veltramond::languages::dotnet {

class CodeResolver;
class TypeResolver;
struct ContextTable;

/// What is asked about a place.
enum class DotNetContextKind : uint8_t {
    /// What the expression there stands for.
    Self,
    /// What can be named there.
    SelfAndSiblings,
    /// The same behind `?.`.
    NullConditionalSelfAndSiblings,
    /// What is called with the arguments around it.
    ContainingInvocation,
};

/// Where a caret stands, as far as that decides what can be named there.
enum class DotNetContextLocation : uint8_t {
    None,
    Attribute,
    Comment,
    DocumentationComment,
    /// Behind `Handles`: an object, and behind its dot an event.
    EventSource,
    ExpressionStart,
    HandledEvent,
    ImplicitLocalVariableType,
    LiteralCharacter,
    LiteralString,
    LocalVariableType,
    ObjectCreationExpressionMemberName,
    ObjectCreationExpressionType,
    PreprocessorDirective,
    ReturnType,
    /// Behind `Select` in VB, where `Case` may follow.
    Select,
    Type,
    UsingDirectiveAliasedNamespaceOrType,
    UsingDirectiveNamespace,
    /// In VB, types are imported as well.
    UsingDirectiveNamespaceOrType,
};
bool IsAllowed(DotNetContextLocation location, const ResolverResult& result);

/// A place in the text of a document, with the expression that matters there: the one before the dot, the one under the
/// pointer, or the call whose arguments are being typed. It works while the text is unfinished and its tree is old: the
/// expression is cut out of the text, parsed by itself, and looked up from the nearest node of the tree.
///
///     if (auto context = DotNetContext::Find(caret, DotNetContextKind::SelfAndSiblings, CSharpContexts))
///         Show(context->Resolve()->Results());
struct DotNetContext {
    DotNetContextKind kind = DotNetContextKind::Self;
    DotNetContextLocation location = DotNetContextLocation::None;
    text::TextSnapshotOffset snapshotOffset;
    /// The word at the caret, which a completion would replace.
    std::optional<text::TextSnapshotRange> initializationSnapshotRange;

    /// Null where the place belongs to none.
    const Expression* targetExpression = nullptr;
    /// The innermost node of the document's tree around the place; null when there is no tree.
    const text::parsing::IAstNode* containingAstNode = nullptr;

    // Of a call

    std::optional<int32_t> argumentIndex;
    /// Of `count: 3`; empty where the argument has none.
    std::u16string argumentName;
    std::optional<text::TextSnapshotOffset> argumentListSnapshotOffset;
    std::optional<text::TextSnapshotOffset> argumentSnapshotOffset;

    /// Nothing when the text belongs to no document with a language. A tree takes the place of the document's own, which may
    /// be older than the text.
    static std::optional<DotNetContext> Find(const text::TextSnapshotOffset& offset, DotNetContextKind kind,
                                             const ContextTable& table, base::Ref<const DotNetParseData> tree = nullptr);
    /// Never null. Without a project it is empty.
    base::Ref<const ResolverResultSet> Resolve() const;

    // What the resolver needs besides

    const ContextTable* table = nullptr;
    base::Ref<const ProjectAssembly> project;
    base::Ref<const DotNetParseData> tree;
    /// That of the target expression alone.
    base::Ref<const DotNetParseData> expressionTree;
    std::u16string fileKey;
    /// Where the target expression starts, or else the word at the caret, in the text of the tree.
    int32_t targetOffset = 0;
    /// The variable whose type `var` stands for.
    const text::parsing::IAstNode* implicitVariable = nullptr;

private:
    void AddSiblings(CodeResolver& code, TypeResolver& types, std::vector<ResolverResult>& results) const;
    void AddSelf(CodeResolver& code, TypeResolver& types, std::vector<ResolverResult>& results) const;
};

}  // namespace veltramond::languages::dotnet
