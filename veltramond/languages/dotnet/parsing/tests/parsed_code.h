/*
 * Turns parse results into short values that are easy to compare in tests: all errors as one
 * string, and the declared name of a node.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"

#include <string>

namespace veltramond::languages::dotnet {

/// "1:5 Value expected" for each.
inline std::string DescribeErrors(const DotNetParseData& data) {
    std::string text;
    for (const auto& error : data.Errors()) {
        auto start = error.positionRange.startPosition;
        text += (text.empty() ? "" : ", ") + std::to_string(start.line + 1) + ":" + std::to_string(start.character + 1) +
                " " + base::ToUtf8(error.description.value_or(u""));
    }
    return text;
}

/// The name that a type or a member declares; null for other nodes.
inline const SimpleName* NameOfDeclaration(const text::parsing::IAstNode& node) {
    // A field or an event can declare several names, as in `int a, b;`, of which the first, `a`,
    // is taken. An empty list gives null, so the first element is never read from it.
    auto nameOfFirst = [](const auto& declarators) { return declarators.empty() ? nullptr : declarators[0]->name; };
    if (const auto* type = dynamic_cast<const TypeDeclaration*>(&node)) return type->name;
    if (const auto* member = dynamic_cast<const NamedTypeMember*>(&node)) return member->name;
    if (const auto* constructor = dynamic_cast<const ConstructorDeclaration*>(&node)) return constructor->name;
    if (const auto* event = dynamic_cast<const EventDeclaration*>(&node)) return nameOfFirst(event->declarators);
    const auto* field = dynamic_cast<const FieldDeclaration*>(&node);
    return field ? nameOfFirst(field->declarators) : nullptr;
}

}  // namespace veltramond::languages::dotnet
