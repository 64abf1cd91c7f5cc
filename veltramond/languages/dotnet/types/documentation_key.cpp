/*
 * Builds the keys under which compilers file documentation: a letter for the kind, the full name,
 * and for members the parameter types. AppendType calls itself for outer types and type arguments.
 * Since the keys are looked up as exact text, every sign of this notation matters.
 */
#include "veltramond/languages/dotnet/types/documentation_key.h"

#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

std::u16string NumberText(size_t number) {
    return base::FromUtf8(std::to_string(number));
}

std::u16string NameOf(const TypeDefinition& type) {
    std::u16string name = type.FullName();
    std::ranges::replace(name, u'+', u'.');
    return name;
}

/// "``0" for a method's type parameter, "`0" for a type's, which count on from the types around it.
void AppendParameter(std::u16string& key, const TypeParameterDefinition& parameter) {
    if (parameter.declaringMember) {
        key += u"``" + NumberText(size_t(parameter.position));
        return;
    }
    auto position = size_t(parameter.position);
    // In Outer<A, B>.Inner<C>, C has position 0, and the two parameters of Outer make it "`2".
    for (const auto* outer = parameter.declaringType->declaringType; outer; outer = outer->declaringType)
        position += outer->typeParameters.size();
    key += u"`" + NumberText(position);
}

void AppendType(std::u16string& key, const TypeReference& type) {
    const TypeDefinition* definition = type.AsDefinition();
    // For `T[]` the reference is no definition, but its stem is the parameter. It is written as a
    // parameter and still gets its suffix below.
    const TypeDefinition* stem = definition ? definition : type.stem;
    if (stem && stem->form == TypeForm::Parameter) {
        AppendParameter(key, *static_cast<const TypeParameterDefinition*>(stem));
    } else if (definition) {
        key += NameOf(*definition);
    } else {
        const auto& identifiers = type.qualifiedName->identifiers;
        // The outer type brings its own type arguments, so only the last identifier is added:
        // "List{System.Int32}.Enumerator".
        if (type.outerType) {
            AppendType(key, *type.outerType);
            key.append(u".").append(identifiers.back()->text);
        } else {
            for (size_t i = 0; i < identifiers.size(); ++i) key.append(i > 0 ? u"." : u"").append(identifiers[i]->text);
        }
        for (size_t i = 0; i < type.typeArguments.size(); ++i) {
            key += i == 0 ? u'{' : u',';
            AppendType(key, *type.typeArguments[i]);
        }
        if (!type.typeArguments.empty()) key += u'}';
    }
    if (definition) return;
    // The maximum keeps a negative level from turning into a huge count.
    key.append(size_t(std::max(type.qualifiedName->pointerLevel, 0)), u'*');
    // The innermost array comes first.
    const auto& ranks = type.qualifiedName->arrayRankSpecifiers;
    for (size_t i = ranks.size(); i-- > 0;) {
        // Rank 2 gives "[0:,0:]", while rank 1 gives "[]" without bounds.
        key += ranks[i] > 1 ? u"[0:" : u"[";
        for (int32_t rank = 1; rank < ranks[i]; ++rank) key += u",0:";
        key += u']';
    }
}

}  // namespace

std::u16string GetDocumentationKey(const TypeDefinition& type) {
    // List<int> has no entry of its own and shares that of List`1.
    return u"T:" + NameOf(type.genericDefinition ? *type.genericDefinition : type);
}

std::u16string GetDocumentationKey(const TypeMemberDefinition& member, bool includeTypeName) {
    std::u16string key = member.kind == TypeMemberDefinitionKind::Event      ? u"E:"
                         : member.kind == TypeMemberDefinitionKind::Field    ? u"F:"
                         : member.kind == TypeMemberDefinitionKind::Property ? u"P:"
                                                                             : u"M:";
    if (includeTypeName && member.declaringType) key += NameOf(*member.declaringType) + u'.';
    if (member.kind == TypeMemberDefinitionKind::Constructor) {
        // The metadata names begin with a dot, which the notation replaces with '#'.
        key += member.isStatic ? u"#cctor" : u"#ctor";
    } else {
        key += member.name;
    }
    // A method Map<T>(T) of class C becomes "M:C.Map``1(``0)": first the count, then the position.
    if (!member.typeParameters.empty()) key += u"``" + NumberText(member.typeParameters.size());
    bool isFirst = true;
    for (const ParameterDefinition& parameter : member.parameters) {
        // Parameters without a type are left out, so a flag and not an index decides where the
        // parenthesis opens. Without any, no parentheses are written.
        if (!parameter.type) continue;
        key += isFirst ? u'(' : u',';
        isFirst = false;
        AppendType(key, *parameter.type);
        if (parameter.isByReference || parameter.isOutput) key += u'@';
    }
    if (!isFirst) key += u')';
    // Conversions may differ in nothing but their return type, so it has to be part of the key.
    if (member.name == u"op_Implicit" || member.name == u"op_Explicit") {
        key += u'~';
        if (member.returnType) AppendType(key, *member.returnType);
    }
    return key;
}

}  // namespace veltramond::languages::dotnet
