/*
 * Helpers for tests that turn C# text into a tree, write its errors as one line that can be
 * compared, and find the name of a declaration in it. They share no state.
 */
#pragma once

#include "base/unicode.h"
#include "languages/dotnet/csharp/csharp_parser.h"
#include "languages/dotnet/syntax/member_declarations.h"

#include <string>

namespace veltramond::languages::csharp {

inline base::Ref<dotnet::DotNetParseData> Parse(
    std::u16string_view text,
    dotnet::DotNetGrammarRootNonTerminal root = dotnet::DotNetGrammarRootNonTerminal::CompilationUnit) {
    // The text is copied and the parser made anew, so that calls do not depend on each other.
    return dotnet::ParseText(base::Make<CSharpParser>(GetCSharpGrammar(root)), std::u16string(text));
}

/// "1:5 Value expected" for each.
inline std::string DescribeErrors(const dotnet::DotNetParseData& data) {
    std::string text;
    for (const auto& error : data.Errors()) {
        auto start = error.positionRange.startPosition;
        text += (text.empty() ? "" : ", ") + std::to_string(start.line + 1) + ":" + std::to_string(start.character + 1) +
                " " + base::ToUtf8(error.description.value_or(u""));
    }
    return text;
}

/// The name that a type or a member declares; null for other nodes.
inline const dotnet::SimpleName* NameOfDeclaration(const text::parsing::IAstNode& node) {
    if (const auto* type = dynamic_cast<const dotnet::TypeDeclaration*>(&node)) return type->name;
    if (const auto* member = dynamic_cast<const dotnet::NamedTypeMember*>(&node)) return member->name;
    if (const auto* constructor = dynamic_cast<const dotnet::ConstructorDeclaration*>(&node)) return constructor->name;
    const auto* field = dynamic_cast<const dotnet::FieldDeclaration*>(&node);
    // A field may declare several names; `int a, b;` answers with `a`, and a field without
    // declarators with null.
    return field && !field->declarators.empty() ? field->declarators[0]->name : nullptr;
}

}  // namespace veltramond::languages::csharp
