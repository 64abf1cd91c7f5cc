/*
 * Finds the declaration that a documentation comment belongs to and gathers what can be documented
 * about it. Find moves the offset into the parsed snapshot, takes the syntax node there and climbs
 * through its parents until Describe knows one. Describe yields the names, the kind of result and
 * the body; a place at or behind the start of that body belongs to no declaration. Find reads
 * whatever tree the document has, so callers that need the newest one must wait for it first.
 */
#include "veltramond/languages/dotnet/completion/documented_member.h"

#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/text/model/code_document.h"

namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;
using text::parsing::IAstNode;
using Result = DocumentedMember::Result;

// A parameter without a name, as in code that is still being typed, becomes `?`. The list keeps
// one entry for each parameter, in order.
std::vector<std::u16string> NamesOf(const AstList<TypeParameter*>& parameters) {
    std::vector<std::u16string> names;
    for (const auto* parameter : parameters) names.emplace_back(parameter->name.empty() ? u"?" : parameter->name);
    return names;
}

std::vector<std::u16string> NamesOf(const AstList<ParameterDeclaration*>& parameters) {
    std::vector<std::u16string> names;
    for (const auto* parameter : parameters) names.emplace_back(parameter->name ? parameter->name->text : u"?");
    return names;
}

// The caller passes the kind that applies if there is a type: Returned for methods, operators and
// delegates, Value for properties. A missing type gives None.
Result ResultOf(const ReturnTypeDeclaration* returnType, Result result) {
    const QualifiedName* type = returnType ? returnType->type : nullptr;
    if (!type || type->identifiers.empty()) return Result::None;
    // The last identifier decides, so `System.Void` and `Void` both mean no result.
    return type->identifiers[type->identifiers.size() - 1]->text == u"Void" ? Result::None : result;
}

// What Describe tells about a node. Without a body, every place inside the declaration counts as
// belonging to it.
struct Declaration {
    DocumentedMember member;
    const IAstNode* body = nullptr;
};

template <class TDeclaration>
Declaration DescribeType(const IAstNode& node) {
    // The cast is unchecked, so the template argument has to fit the node's Id; the switch in
    // Describe sees to that. The inner braces fill type parameters first, then parameters.
    const auto& type = static_cast<const TDeclaration&>(node);
    return {{NamesOf(type.typeParameters), {}}, type.body};
}

template <class TDeclaration>
DocumentedMember DescribeMethod(const TDeclaration& method) {
    return {NamesOf(method.typeParameters), NamesOf(method.parameters), ResultOf(method.returnType, Result::Returned)};
}

/// Nothing for other nodes.
std::optional<Declaration> Describe(const IAstNode& node) {
    // The difference between an empty Declaration and nullopt steers the climb in Find: the former
    // ends it, the latter sends it on to the parent.
    switch (node.Id()) {
        case Id::ClassDeclaration: {
            Declaration type = DescribeType<ClassDeclaration>(node);
            // Parameters can stand behind the type's own name, as in `class Point(int x)`; they
            // are documented like those of a method.
            type.member.parameters = NamesOf(static_cast<const ClassDeclaration&>(node).parameters);
            return type;
        }
        case Id::StructureDeclaration: {
            Declaration type = DescribeType<StructureDeclaration>(node);
            type.member.parameters = NamesOf(static_cast<const StructureDeclaration&>(node).parameters);
            return type;
        }
        case Id::InterfaceDeclaration:
            return DescribeType<InterfaceDeclaration>(node);
        case Id::EnumerationDeclaration:
            return Declaration{{}, static_cast<const EnumerationDeclaration&>(node).body};
        case Id::EnumerationMemberDeclaration:
        case Id::InterfaceEventDeclaration:
            // Nothing to name, yet still a declaration: with nullopt, the climb would go on and
            // describe the enclosing enumeration or interface instead.
            return Declaration{};
        case Id::EventDeclaration:
            return Declaration{{}, static_cast<const EventDeclaration&>(node).body};
        case Id::DelegateDeclaration:
            return Declaration{DescribeMethod(static_cast<const DelegateDeclaration&>(node)), nullptr};
        case Id::InterfaceMethodDeclaration:
            return Declaration{DescribeMethod(static_cast<const InterfaceMethodDeclaration&>(node)), nullptr};
        case Id::MethodDeclaration: {
            const auto& method = static_cast<const MethodDeclaration&>(node);
            return Declaration{DescribeMethod(method), method.body};
        }
        case Id::ConstructorDeclaration: {
            const auto& constructor = static_cast<const ConstructorDeclaration&>(node);
            return Declaration{{{}, NamesOf(constructor.parameters)}, constructor.body};
        }
        case Id::OperatorDeclaration: {
            const auto& operation = static_cast<const OperatorDeclaration&>(node);
            return Declaration{{{}, NamesOf(operation.parameters), ResultOf(operation.returnType, Result::Returned)},
                               operation.body};
        }
        case Id::PropertyDeclaration: {
            const auto& property = static_cast<const PropertyDeclaration&>(node);
            // A property's type is what it holds, not what it returns, so it leads to a `value`
            // tag and to no `returns`.
            return Declaration{{{}, {}, ResultOf(property.type, Result::Value)}, property.body};
        }
        case Id::InterfacePropertyDeclaration:
            return Declaration{
                {{}, {}, ResultOf(static_cast<const InterfacePropertyDeclaration&>(node).type, Result::Value)}, nullptr};
        case Id::FieldDeclaration:
            return Declaration{{{}, {}, Result::Value}, nullptr};
        default:
            return std::nullopt;
    }
}

}  // namespace

std::optional<DocumentedMember> DocumentedMember::Find(const text::TextSnapshotOffset& offset) {
    // A deleted offset is sorted out before its snapshot is touched, and a document of another
    // kind gives null and ends the search below.
    auto document = offset.IsDeleted() ? nullptr : base::As<text::CodeDocument>(offset.Snapshot()->Document());
    auto data = document ? base::As<DotNetParseData>(document->ParseData()) : nullptr;
    if (!data || !data->Ast() || !data->Snapshot()) return std::nullopt;
    // Node offsets count in the snapshot that was parsed, which can be older than the caller's.
    // Comparing them without this step could hit a neighbouring declaration.
    auto place = offset.TranslateTo(data->Snapshot(), text::TextOffsetTrackingMode::Positive);
    if (place.IsDeleted()) return std::nullopt;
    for (const IAstNode* node = data->Ast()->FindDescendantNode(place.Offset()); node; node = node->Parent()) {
        // The innermost known declaration decides alone. A place inside a method's body gives
        // nothing and does not fall back to the class around it, while a place at the method's
        // name or return type gives the method.
        auto declaration = Describe(*node);
        if (!declaration) continue;
        // Also in front of what ends the body: `End Sub`
        const IAstNode* body = declaration->body;
        // Comparing with the start alone is deliberate: what follows the body within the
        // declaration counts as inside. A body without an offset excludes nothing.
        bool isInBody = body && body->StartOffset() && *body->StartOffset() <= place.Offset();
        return isInBody ? std::nullopt : std::optional(std::move(declaration->member));
    }
    return std::nullopt;
}

}  // namespace veltramond::languages::dotnet
