#pragma once

#include "veltramond/languages/python/modules/definitions.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace veltramond::languages::python {

/// One text, without code in it.
bool IsPlainString(LiteralExpressionKind kind);

/// What the statements of a module make of its `__all__`.
struct PublicNames {
    /// Whether there is one.
    bool isSpecified = false;
    /// With "*" for what only the running module knows.
    std::vector<std::u16string> names;
    /// The imported modules whose own `__all__` is added.
    std::vector<std::u16string> externalReferences;

    void Read(const Statement& statement, const DefinitionList<ImportDefinition>& imports);

private:
    /// The lists of the module by their names, for `__all__ = basics + more`.
    std::unordered_map<std::u16string_view, const Expression*> lists;
    int stepCount = 0;
    void Add(const Expression* expression, const DefinitionList<ImportDefinition>& imports, int depth = 0);
    void AddComputed();
};

}  // namespace veltramond::languages::python
