/*
 * Flattens a parsed Python tree into a list of dotted paths with offsets, so that tests can
 * compare what two parses declare. FindDeclarations starts Collect at the root with an empty path,
 * and each class or function hands its longer path down to what is nested in it.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/python_parser.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"

#include <algorithm>
#include <string>
#include <vector>

namespace veltramond::languages::python {

/// A class or a function by all names that lead to it: ".Class.method".
struct Declaration {
    int32_t offset;
    std::string path;
};

inline void Collect(const text::parsing::IAstNode& node, const std::string& path, std::vector<Declaration>& declarations) {
    std::string inner = path;
    bool isClass = node.Id() == PythonAstNodeId::ClassDeclaration;
    if (isClass || node.Id() == PythonAstNodeId::FunctionDeclaration) {
        // Without a name the path gets "?" and the offset falls back to the start of the whole
        // declaration.
        const auto* name = static_cast<const DeclarationBase&>(node).name;
        inner += "." + (name ? base::ToUtf8(name->text) : "?");
        declarations.push_back({name ? *name->StartOffset() : *node.StartOffset(), inner});
    }
    node.ForEachChild([&](const text::parsing::IAstNode& child) {
        Collect(child, inner, declarations);
        return true;
    });
}

/// In the order of the text.
inline std::vector<Declaration> FindDeclarations(const PythonParseData& data) {
    std::vector<Declaration> declarations;
    Collect(*data.Ast(), "", declarations);
    std::ranges::sort(declarations, {}, &Declaration::offset);
    return declarations;
}

}  // namespace veltramond::languages::python
