/*
 * Writes definitions as short text, so that a test can compare a whole type with one string. The
 * overloads build on each other: a type writes its base types and members, a member writes its
 * return type and parameters, and these end in the overload for references. The text is close to
 * C# but follows the metadata, with full type names and names such as .ctor.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/types/definitions.h"

#include <string>

namespace veltramond::languages::dotnet {

/// The name with its type arguments, without "global::".
inline std::string Describe(const TypeReference* type) {
    // A missing type shows up as "?", as in the return type of a delegate made for a VB event.
    if (!type) return "?";
    std::string text = base::ToUtf8(type->qualifiedName->ToText());
    // The prefix can stand inside type arguments too, so the search goes on until none is left:
    // "global::A<global::B>" becomes "A<B>". The 8 is the length of "global::".
    for (size_t place; (place = text.find("global::")) != text.npos;) text.erase(place, 8);
    return text;
}

/// "public static System.Int32 Sum<T>(this Items<T> items, params T[] more)"
inline std::string Describe(const TypeMemberDefinition& member) {
    // Private access gives an empty text, so a private field reads "System.Int32 a".
    auto describe = [](Access access) {
        switch (access) {
            case Access::Public:
                return "public ";
            case Access::FamilyOrAssembly:
                return "protected internal ";
            case Access::Family:
                return "protected ";
            case Access::Assembly:
                return "internal ";
            case Access::Private:
                return "";
        }
        // Reached only by a value outside the enumeration. The switch has no default, which lets a
        // compiler warn about a new member.
        return "";
    };
    std::string text = describe(member.access);
    if (member.isAbstract) text += "abstract ";
    if (member.isStatic) text += "static ";
    if (member.isVirtual) text += "virtual ";
    if (member.isReadOnly) text += "readonly ";
    if (member.kind == TypeMemberDefinitionKind::Event) text += "event ";
    text += Describe(member.returnType) + " " + base::ToUtf8(member.name);
    // The position decides between "<" and ", ", so the first parameter must have position 0.
    for (const auto* parameter : member.typeParameters)
        text += (parameter->position == 0 ? "<" : ", ") + base::ToUtf8(parameter->name);
    if (!member.typeParameters.empty()) text += ">";
    std::string parameters;
    for (const auto& parameter : member.parameters) {
        if (!parameters.empty()) parameters += ", ";
        if (parameter.isExtension) parameters += "this ";
        // An out parameter counts as passed by reference too, so isOutput matters only inside this
        // test.
        if (parameter.isByReference) parameters += parameter.isOutput ? "out " : "ref ";
        if (parameter.isParameterArray) parameters += "params ";
        parameters += Describe(parameter.type) + " " + base::ToUtf8(parameter.name);
        if (parameter.isOptional) parameters += "?";
    }
    // These kinds get parentheses only when they have parameters: a property reads "System.String
    // A", an indexer "System.Int32 Item(System.Int32 i)".
    bool isValue = member.kind == TypeMemberDefinitionKind::Field || member.kind == TypeMemberDefinitionKind::Event ||
                   member.kind == TypeMemberDefinitionKind::Property;
    if (!isValue || !parameters.empty()) text += "(" + parameters + ")";
    // Accessors appear only where their access differs from that of the member. A private setter
    // is spelled out, because describe() would give an empty text for it: "public System.String A
    // private set".
    if (member.getterAccess != member.access) text += " " + std::string(describe(member.getterAccess)) + "get";
    if (member.setterAccess != member.access)
        text +=
            " " + (member.setterAccess == Access::Private ? "private " : std::string(describe(member.setterAccess))) + "set";
    return text;
}

/// "N.List`1 : System.Object", then a line for each member.
inline std::string Describe(const TypeDefinition& type) {
    std::string text = base::ToUtf8(type.FullName());
    for (size_t i = 0; i < type.BaseTypes().size(); ++i) text += (i == 0 ? " : " : ", ") + Describe(type.BaseTypes()[i]);
    for (const auto* member : type.Members()) text += "\n" + Describe(*member);
    return text;
}

}  // namespace veltramond::languages::dotnet
