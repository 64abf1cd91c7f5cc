/*
 * Checks parsed nodes for what the grammar itself does not rule out, and completes them. Some
 * functions only report: on modifiers, option values, character sets, argument order and the order
 * of a file's contents. Others add what the language implies: default access, sharing in modules,
 * the delegate of an event, the type of a property. Most work on the last node the parser built
 * and do nothing without one; those for `Option` and the character set look at tokens instead, so
 * they depend on where the reader stands.
 */
#include "veltramond/languages/dotnet/vb/grammar/checks.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/dotnet_grammar.h"
#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"
#include "veltramond/languages/dotnet/syntax/compilation_unit.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/vb/string_resources.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

namespace veltramond::languages::vb {

using namespace dotnet;
using namespace text::parsing;
using Texts = vb::SR;
using Name = vb::SRName;
using NodeId = DotNetAstNodeId;

namespace {

void ReportAt(ParserState& state, Name text, const IAstNode& node, int32_t length = 1) {
    ReportErrorAt(state, Texts::GetString(text), node, length);
}

// Modifiers

constexpr Modifiers Access = Modifiers::Public | Modifiers::Family | Modifiers::Assembly | Modifiers::Private;

// The modifiers that may be written on a kind of declaration, under their .NET names: `Static` is
// `Shared` here. Kinds that are not listed allow none.
Modifiers AllowedFor(const IAstNode& declaration) {
    using enum Modifiers;
    constexpr Modifiers OfType = Access | New;
    constexpr Modifiers Inheritance = Static | Virtual | Override | Final | Iterator;
    switch (declaration.Id()) {
        case NodeId::ClassDeclaration:
            return OfType | Partial | Abstract | Final;
        case NodeId::StructureDeclaration:
        case NodeId::InterfaceDeclaration:
            return OfType | Partial;
        case NodeId::DelegateDeclaration:
        case NodeId::EnumerationDeclaration:
            return OfType;
        case NodeId::ConstructorDeclaration:
            return Access | Static | Overloads;
        case NodeId::EventDeclaration:
            return Access | New | Static;
        case NodeId::FieldDeclaration:
            return Access | New | Static | ReadOnly | WithEvents;
        case NodeId::MethodDeclaration: {
            const auto& method = static_cast<const MethodDeclaration&>(declaration);
            // A method declared as external has its body elsewhere, so sharing, overriding,
            // `Async` and `Partial` do not apply to it.
            if (Has(method.modifiers, External)) return Access | New | Overloads;
            // Only a method without a body may be abstract.
            return Access | New | Overloads | Inheritance | Async | Partial | (method.body ? None : Abstract);
        }
        case NodeId::PropertyDeclaration: {
            const auto* body = static_cast<const PropertyDeclaration&>(declaration).body;
            // A body without accessors counts like no body, so such a property may still be
            // abstract.
            bool hasAccessors = body && !body->accessors.empty();
            return Access | New | Overloads | Inheritance | Default | ReadOnly | WriteOnly |
                   (hasAccessors ? None : Abstract);
        }
        case NodeId::OperatorDeclaration:
            // Of the access modifiers, operators take only `Public`.
            return Public | New | Static | Overloads | Narrowing | Widening;
        case NodeId::InterfaceMethodDeclaration:
            return New | Overloads;
        case NodeId::InterfacePropertyDeclaration:
            return New | Overloads | Default | ReadOnly | WriteOnly;
        case NodeId::InterfaceEventDeclaration:
            return New;
        default:
            return None;
    }
}

// Compares with the names of the enumeration, not with VB keywords, and the case must match. An
// unknown name gives `None`.
Modifiers FindModifier(std::u16string_view name) {
    for (const auto& member : base::EnumerationOf<Modifiers>::Members)
        if (member.name == name) return static_cast<Modifiers>(member.value);
    return Modifiers::None;
}

void CheckModifiers(ParserState& state, const IAstNode& declaration) {
    // The words are looked up by their label among the current matches, so this must run while the
    // matches of the declaration's rule are still there.
    auto* words = state.AstNodeBuilder().Matches().Find(u"modifiers");
    if (!words || !words->HasChildren()) return;
    const Modifiers allowed = AllowedFor(declaration);
    // One modifier can have two keywords: abstract is `MustInherit` on a type and `MustOverride`
    // on a member. The message needs the right one.
    bool isType = dynamic_cast<const TypeDeclaration*>(&declaration);
    words->ForEachChild([&](IAstNode& word) {
        std::u16string name = word.Value().value_or(u"");
        if (!Has(allowed, FindModifier(name)))
            ReportError(
                state, Texts::GetString(Name::VBParseErrorModifierInvalid, {VBTokenId::GetKeywordForModifier(name, isType)}),
                word);
        // Going on after an error means that each wrong word gets its own message.
        return true;
    });
}

// Access that was written stays; only a declaration without any gets the default.
void GiveAccess(DecoratedMember& declaration, Modifiers access) {
    if ((declaration.modifiers & Modifiers::AccessMask) == Modifiers::None)
        declaration.modifiers = declaration.modifiers | access;
}

// Runs from the enclosing type, because only there is it known whether a member sits in a class, a
// structure or a module, and the defaults differ.
void FinishMembers(const AstList<IAstNode*>& members, bool isInStructure, bool isInModule) {
    for (IAstNode* node : members) {
        auto* member = dynamic_cast<DecoratedMember*>(node);
        if (!member) continue;
        int32_t id = member->Id();
        bool isConstructor = id == NodeId::ConstructorDeclaration, isType = dynamic_cast<TypeDeclaration*>(member);
        // A shared constructor has no access modifier, so none is filled in.
        if (isConstructor && Has(member->modifiers, Modifiers::Static)) continue;
        // Members of a module are shared without saying so. Constructors and nested types are left
        // as they are.
        if (isInModule && !isConstructor && !isType) member->modifiers = member->modifiers | Modifiers::Static;
        // A field without access is private in a class or module and public in a structure; other
        // members are public. In a module, a plain field thus ends up `Static` and `Private`, a
        // plain method `Static` and `Public`.
        bool isPrivate = id == NodeId::FieldDeclaration && !isInStructure;
        GiveAccess(*member, isPrivate ? Modifiers::Private : Modifiers::Public);
    }
}

/// Without a type, an event declares one, be it without parameters.
template <class TEvent>
void FinishEvent(ParserState& state, TEvent& event) {
    // `Event Changed()` names no delegate type and gets an empty delegate declaration, so later
    // code finds one of the two set.
    if (!event.delegateType && !event.delegateDeclaration)
        event.delegateDeclaration = &state.AstNodeBuilder().Arena().MakeNode<DelegateDeclaration>();
}

}  // namespace

void CheckDeclaration(ParserState& state) {
    IAstNode* declaration = LastNode(state);
    if (!declaration) return;
    // This looks at the words as they were written; the steps below add modifiers that nobody
    // wrote.
    CheckModifiers(state, *declaration);
    if (const auto* type = dynamic_cast<const ClassDeclaration*>(declaration)) {
        if (type->body) FinishMembers(type->body->members, false, type->IsStandardModule());
    } else if (const auto* structure = dynamic_cast<const StructureDeclaration*>(declaration)) {
        if (structure->body) FinishMembers(structure->body->members, true, false);
    } else if (const auto* interface = dynamic_cast<const InterfaceDeclaration*>(declaration)) {
        if (!interface->body) return;
        // Only nested types get an access here. The interface's own members take no access
        // modifier.
        for (IAstNode* member : interface->body->members)
            if (auto* type = dynamic_cast<TypeDeclaration*>(member)) GiveAccess(*type, Modifiers::Public);
    } else if (auto* event = dynamic_cast<EventDeclaration*>(declaration)) {
        FinishEvent(state, *event);
    } else if (auto* event = dynamic_cast<InterfaceEventDeclaration*>(declaration)) {
        FinishEvent(state, *event);
    } else if (auto* property = dynamic_cast<PropertyDeclaration*>(declaration)) {
        // `As New List(Of Integer)` tells both the value and the type, which they share.
        auto* value = dynamic_cast<const ObjectCreationExpression*>(property->initializer);
        // A type that is written out wins, and an initializer other than `New` with a type tells
        // nothing.
        if (property->type || !value || !value->type) return;
        property->type = &state.AstNodeBuilder().Arena().MakeNode<ReturnTypeDeclaration>();
        // The new node gets the offsets of the type inside the value, the only place where that
        // type stands in the text.
        property->type->SetStartOffset(value->type->StartOffset());
        property->type->SetEndOffset(value->type->EndOffset());
        property->type->type = value->type;
    }
}

void CheckAttributeArgumentOrder(ParserState& state) {
    auto* arguments = LastNode(state);
    if (!arguments) return;
    bool hasName = false;
    arguments->ForEachChild([&](IAstNode& node) {
        auto* argument = dynamic_cast<AttributeArgument*>(&node);
        if (!argument) return true;
        // A positional argument must not follow a named one. In `<A(1, X:=2, 3, 4)>` the 3 is
        // reported, and the walk ends there, so the 4 gets no second message.
        if (argument->name.empty() && hasName) {
            ReportError(state, Texts::GetString(Name::VBParseErrorAttributeArgumentOrder), *argument);
            return false;
        }
        hasName = hasName || !argument->name.empty();
        return true;
    });
}

void CheckContentOrder(ParserState& state) {
    // The lengths of the words `Option` and `Imports`, so that an error marks the keyword and not
    // the whole statement.
    constexpr int32_t OptionLength = 6, ImportsLength = 7;
    auto* content = LastNode(state);
    if (!content) return;
    const auto& reader = static_cast<const dotnet::DotNetTokenReader&>(state.TokenReader());
    // Each flag says that the place for such items has passed: options come first, then imports,
    // then attributes, then members. With `Imports A` above `Option Strict On`, the import sets
    // the first flag and the option is reported.
    bool isBehindOptions = false, isBehindImports = false, isBehindMember = false;
    int32_t last = 0;
    content->ForEachChild([&](IAstNode& item) {
        // An item without an offset is taken to stand where the last one did.
        int32_t start = item.StartOffset().value_or(last);
        // Another branch starts the order anew, so its options are not measured against the
        // imports of the branch before.
        if (reader.BeginsOtherBranch(last, start)) isBehindOptions = isBehindImports = isBehindMember = false;
        last = start;
        switch (item.Id()) {
            case NodeId::CompilationUnitOption:
                if (isBehindOptions) ReportAt(state, Name::VBParseErrorOptionStatementOrder, item, OptionLength);
                break;
            case NodeId::UsingDirectiveSection:
                if (isBehindImports) ReportAt(state, Name::VBParseErrorImportsStatementOrder, item, ImportsLength);
                isBehindOptions = true;
                break;
            case NodeId::AttributeSection:
                if (isBehindMember) ReportAt(state, Name::VBParseErrorGlobalAttributeOrder, item);
                // The flag for members stays as it is, so further attributes may follow.
                isBehindOptions = isBehindImports = true;
                break;
            case 0:
                break;
            default:
                // Anything else counts as a member, behind which none of the three may come.
                isBehindOptions = isBehindImports = isBehindMember = true;
        }
        return true;
    });
}

// Expects the option's name as the current token and its value as the next one, so it must be
// called before the value is consumed.
void CheckOption(ParserState& state) {
    struct Option {
        std::u16string_view name, first, second;
    };
    constexpr Option Options[] = {{u"Explicit", u"On", u"Off"},
                                  {u"Infer", u"On", u"Off"},
                                  {u"Strict", u"On", u"Off"},
                                  {u"Compare", u"Binary", u"Text"}};
    auto& reader = state.TokenReader();
    if (!reader.Token()) return;
    std::u16string name = reader.GetTokenText(*reader.Token()), value = reader.GetTokenText(reader.LookAheadToken());
    bool isMissing = reader.LookAheadToken().Id() == VBTokenId::LineTerminator;
    for (const Option& option : Options) {
        if (!base::EqualsIgnoreCase(option.name, name)) continue;
        // Without a value, an option is on.
        bool isValid = base::EqualsIgnoreCase(option.first, value) || base::EqualsIgnoreCase(option.second, value) ||
                       (isMissing && option.first == u"On");
        if (!isValid)
            state.ReportError(
                ParseErrorLevel::Error,
                Texts::GetString(Name::VBParseErrorOptionValueInvalid, {option.name, option.first, option.second}),
                *reader.Token());
        return;
    }
    // Reached only when no entry of the table has the name, since a known one returns from the
    // loop.
    state.ReportError(ParseErrorLevel::Error, Texts::GetString(Name::VBParseErrorOptionNameInvalid), *reader.Token());
}

// Judges the current token, in any case of letters; without a token there is nothing to report.
void CheckCharSet(ParserState& state) {
    auto& reader = state.TokenReader();
    std::u16string word = reader.Token() ? reader.GetTokenText(*reader.Token()) : std::u16string();
    bool isKnown = base::EqualsIgnoreCase(word, u"Ansi") || base::EqualsIgnoreCase(word, u"Auto") ||
                   base::EqualsIgnoreCase(word, u"Unicode");
    if (!isKnown && reader.Token())
        state.ReportError(ParseErrorLevel::Error, Texts::GetString(Name::VBParseErrorCharSetInvalid), *reader.Token());
}

void CheckInterfaceMember(ParserState& state) {
    const auto* name = dynamic_cast<const QualifiedName*>(LastNode(state));
    // Type arguments belong to the interface, not to the member: `IA(Of T).B` passes, `IA.B(Of T)`
    // is reported. Only the last identifier is looked at.
    if (!name || name->identifiers.empty() || name->identifiers.back()->typeArguments.empty()) return;
    ReportError(state,
                text::parsing::SR::GetString(text::parsing::SRName::ParseErrorTerminalExpected,
                                             {Texts::GetString(Name::VBInterfaceMemberSpecifierErrorAlias)}),
                *name);
}

void FinishTypeInNamespace(ParserState& state) {
    // Directly in a namespace the default is `Friend`, unlike the public default of nested types.
    if (auto* type = dynamic_cast<DecoratedMember*>(LastNode(state))) GiveAccess(*type, Modifiers::Assembly);
    AttachDocumentation(state);
}

void FinishStrayMember(ParserState& state) {
    // The member keeps its place in the tree and its documentation; the error comes on top.
    AttachDocumentation(state);
    if (const auto* member = LastNode(state)) ReportAt(state, Name::VBParseErrorMemberWithoutType, *member);
}

}  // namespace veltramond::languages::vb
