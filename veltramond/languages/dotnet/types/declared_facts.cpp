/*
 * Turns what a declaration writes about itself, its kind, modifiers and attributes, into the flags
 * of a definition. Both ReadFacts overloads work in the same order: kind, access, flags from the
 * modifiers, and then one walk over the attributes, which can only raise flags further. Attributes
 * are recognised by their spelling alone, as no type is looked up. The results go into a structure
 * that the caller owns, and fields that are not derived from the node keep their values.
 */
#include "veltramond/languages/dotnet/types/declared_facts.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

/// Calls the function with the name of each attribute, without its ending, and with its first argument, which may be null.
template <class Function>
void ForEachAttribute(const AstList<AttributeSection*>& sections, Function function) {
    for (const AttributeSection* section : sections) {
        for (const Attribute* attribute : section->attributes) {
            // Skipping nameless attributes here is what allows the call of back() below, which
            // needs a list that is not empty.
            if (!attribute->type || attribute->type->identifiers.empty()) continue;
            // Only the last identifier counts, so `System.ObsoleteAttribute` and `Obsolete` both
            // reach the function as "Obsolete".
            const SimpleName& identifier = *attribute->type->identifiers.back();
            // A generic attribute is a different type from the plain one of the same name, so it
            // must not match.
            if (!identifier.typeArguments.empty()) continue;
            std::u16string_view name = identifier.text, ending = u"Attribute";
            if (name.ends_with(ending)) name.remove_suffix(ending.size());
            function(name, attribute->arguments.empty() ? nullptr : attribute->arguments[0]->expression);
        }
    }
}

/// Both types and members can be kept from the lists that editors show.
template <class Definition>
void ReadAttribute(std::u16string_view name, const Expression* argument, Definition& definition) {
    if (name == u"Obsolete") definition.isObsolete = true;
    if (name != u"EditorBrowsable") return;
    // A null argument makes the cast give null, so an attribute without arguments ends at the next
    // check. So does a bare `Never`, which is no member access.
    const auto* state = dynamic_cast<const MemberAccess*>(argument);
    if (!state || !state->name) return;
    // Only the name behind the last dot is compared, as in `EditorBrowsableState.Never`. Other
    // states, such as `Always`, leave both flags as they are.
    if (base::EqualsIgnoreCase(state->name->text, u"Never")) definition.isHidden = true;
    if (base::EqualsIgnoreCase(state->name->text, u"Advanced")) definition.isAdvanced = true;
}

TypeDefinitionKind KindOf(TypeDeclarationKind kind) {
    switch (kind) {
        case TypeDeclarationKind::Class:
            return TypeDefinitionKind::Class;
        case TypeDeclarationKind::Delegate:
            return TypeDefinitionKind::Delegate;
        case TypeDeclarationKind::Enumeration:
            return TypeDefinitionKind::Enumeration;
        case TypeDeclarationKind::Interface:
            return TypeDefinitionKind::Interface;
        case TypeDeclarationKind::Structure:
            return TypeDefinitionKind::Structure;
    }
    // The switch has no default label, so that compilers which check enumerations can warn about a
    // kind that it leaves out.
    return TypeDefinitionKind::Unknown;
}

TypeMemberDefinitionKind KindOf(TypeMemberDeclarationKind kind) {
    switch (kind) {
        case TypeMemberDeclarationKind::Constructor:
            return TypeMemberDefinitionKind::Constructor;
        // The members of an enumeration are fields as well, as they are in the metadata of .NET.
        case TypeMemberDeclarationKind::EnumerationMember:
        case TypeMemberDeclarationKind::Field:
            return TypeMemberDefinitionKind::Field;
        case TypeMemberDeclarationKind::Event:
        case TypeMemberDeclarationKind::InterfaceEvent:
            return TypeMemberDefinitionKind::Event;
        case TypeMemberDeclarationKind::InterfaceMethod:
        case TypeMemberDeclarationKind::Method:
            return TypeMemberDefinitionKind::Method;
        case TypeMemberDeclarationKind::InterfaceProperty:
        case TypeMemberDeclarationKind::Property:
            return TypeMemberDefinitionKind::Property;
        case TypeMemberDeclarationKind::Operator:
            return TypeMemberDefinitionKind::Operator;
        // A buffer of fixed size has no counterpart among the definitions and ends up as Unknown.
        case TypeMemberDeclarationKind::FixedSizeBuffer:
            break;
    }
    return TypeMemberDefinitionKind::Unknown;
}

// For these kinds ReadFacts does not look at the access modifiers at all.
bool IsAlwaysPublic(TypeMemberDeclarationKind kind) {
    return kind == TypeMemberDeclarationKind::EnumerationMember || kind == TypeMemberDeclarationKind::InterfaceEvent ||
           kind == TypeMemberDeclarationKind::InterfaceMethod || kind == TypeMemberDeclarationKind::InterfaceProperty;
}

}  // namespace

// The first match wins, so the order of the tests decides when several flags are set: Family
// together with Private gives Family. The fallback is used only when no access modifier is
// present.
Access AccessOf(Modifiers modifiers, Access fallback) {
    if (Has(modifiers, Modifiers::Public)) return Access::Public;
    if (Has(modifiers, Modifiers::FamilyOrAssembly)) return Access::FamilyOrAssembly;
    if (Has(modifiers, Modifiers::Family)) return Access::Family;
    if (Has(modifiers, Modifiers::Assembly)) return Access::Assembly;
    return Has(modifiers, Modifiers::Private) ? Access::Private : fallback;
}

void ReadFacts(const TypeDeclaration& node, TypeFacts& type) {
    type.kind = KindOf(node.Kind());
    type.access = AccessOf(node.modifiers, Access::Assembly);
    bool isStatic = Has(node.modifiers, Modifiers::Static);
    // .NET metadata has no flag for static classes: they are both abstract and sealed, and the
    // definition describes them in the same way.
    type.isAbstract = isStatic || Has(node.modifiers, Modifiers::Abstract);
    type.isSealed = isStatic || Has(node.modifiers, Modifiers::Final);
    // The kind must be tested before the cast, since static_cast checks nothing at run time.
    if (node.Kind() == TypeDeclarationKind::Class)
        type.isStandardModule = static_cast<const ClassDeclaration&>(node).IsStandardModule();
    ForEachAttribute(node.attributeSections, [&](auto name, auto* argument) { ReadAttribute(name, argument, type); });
}

void ReadFacts(const TypeMemberDeclaration& node, TypeMemberDefinition& member) {
    member.kind = KindOf(node.Kind());
    member.access = IsAlwaysPublic(node.Kind()) ? Access::Public : AccessOf(node.modifiers, Access::Private);
    // Both accessors start with the access of the member. A caller that knows a narrower one has
    // to set it after this call, or it is overwritten here.
    member.getterAccess = member.setterAccess = member.access;
    member.isAbstract = Has(node.modifiers, Modifiers::Abstract);
    member.isAsync = Has(node.modifiers, Modifiers::Async);
    member.isDefault = Has(node.modifiers, Modifiers::Default);
    member.isFinal = Has(node.modifiers, Modifiers::Final);
    member.isOverride = Has(node.modifiers, Modifiers::Override);
    member.isReadOnly = Has(node.modifiers, Modifiers::ReadOnly);
    member.isStatic = Has(node.modifiers, Modifiers::Static);
    member.isVirtual = Has(node.modifiers, Modifiers::Virtual);
    member.isWriteOnly = Has(node.modifiers, Modifiers::WriteOnly);
    ForEachAttribute(node.attributeSections, [&](auto name, auto* argument) {
        ReadAttribute(name, argument, member);
        // VB marks its extension methods with this attribute. On other kinds of members it changes
        // nothing.
        if (name == u"Extension" && node.Kind() == TypeMemberDeclarationKind::Method) member.isExtension = true;
    });
}

std::u16string FindDefaultMemberName(const TypeDeclaration& node) {
    std::u16string found;
    ForEachAttribute(node.attributeSections, [&](auto name, auto* argument) {
        // An argument that is not a literal, such as `nameof(Item)`, gives null and leaves the
        // result empty.
        const auto* literal = dynamic_cast<const LiteralExpression*>(argument);
        if (name != u"DefaultMember" || !literal) return;
        // If the attribute occurs more than once, the last one with a literal wins.
        found = literal->StringValue();
        // Removes the delimiters of the literal, so that both "Item" and @"Item" become Item.
        std::erase_if(found, [](char16_t unit) { return unit == u'"' || unit == u'@'; });
    });
    return found;
}

}  // namespace veltramond::languages::dotnet
