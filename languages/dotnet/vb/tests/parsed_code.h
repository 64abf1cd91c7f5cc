/*
 * Helpers for tests of the VB parser: one turns text into parse data, one flattens the errors of
 * those data into a single string, and one finds the name that a node declares.
 */
#pragma once

#include "base/unicode.h"
#include "languages/dotnet/syntax/member_declarations.h"
#include "languages/dotnet/vb/vb_parser.h"

#include <string>

namespace veltramond::languages::vb {

// Another root lets a test parse a fragment without a whole compilation unit around it.
inline base::Ref<dotnet::DotNetParseData> Parse(
    std::u16string_view text,
    dotnet::DotNetGrammarRootNonTerminal root = dotnet::DotNetGrammarRootNonTerminal::CompilationUnit) {
    return dotnet::ParseText(base::Make<VBParser>(GetVBGrammar(root)), std::u16string(text));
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
    // With several declarators the first one gives the name; an empty list gives null.
    auto nameOfFirst = [](const auto& declarators) { return declarators.empty() ? nullptr : declarators[0]->name; };
    if (const auto* type = dynamic_cast<const dotnet::TypeDeclaration*>(&node)) return type->name;
    if (const auto* member = dynamic_cast<const dotnet::NamedTypeMember*>(&node)) return member->name;
    if (const auto* event = dynamic_cast<const dotnet::EventDeclaration*>(&node)) return nameOfFirst(event->declarators);
    const auto* field = dynamic_cast<const dotnet::FieldDeclaration*>(&node);
    return field ? nameOfFirst(field->declarators) : nullptr;
}

}  // namespace veltramond::languages::vb
