/*
 * Lists the namespaces of an assembly and finds types by full name, both from the global namespace
 * down and without changing anything.
 */
#include "veltramond/languages/dotnet/types/assembly.h"

#include <ranges>

namespace veltramond::languages::dotnet {

std::vector<const NamespaceDefinition*> Assembly::Namespaces() const {
    std::vector<const NamespaceDefinition*> namespaces, open = {globalNamespace.get()};
    while (!open.empty()) {
        const NamespaceDefinition* next = open.back();
        open.pop_back();
        namespaces.push_back(next);
        // The last one pushed is taken first, so children go in reversed to come out in their own
        // order, each with all that lies in it before its next sibling.
        for (const auto& child : std::views::reverse(next->Children())) open.push_back(child.get());
    }
    return namespaces;
}

const TypeDefinition* Assembly::FindType(std::u16string_view fullName, bool isCaseSensitive) const {
    size_t plus = fullName.find(u'+');
    std::u16string_view outermost = fullName.substr(0, plus);
    size_t dot = outermost.rfind(u'.');
    auto namespaceName = dot == outermost.npos ? std::u16string_view() : outermost.substr(0, dot);
    const NamespaceDefinition* place = globalNamespace->FindNamespace(namespaceName, isCaseSensitive);
    // Without a dot, dot + 1 wraps round to 0, so the whole of the outermost name is looked up.
    const TypeDefinition* type = place ? place->Types().FindFirst(outermost.substr(dot + 1), isCaseSensitive) : nullptr;
    while (type && plus != fullName.npos) {
        // Each round drops one outer name: "A+B+C" looks for B in A, then for C in B.
        fullName.remove_prefix(plus + 1);
        plus = fullName.find(u'+');
        type = type->NestedTypes().FindFirst(fullName.substr(0, plus), isCaseSensitive);
    }
    return type;
}

}  // namespace veltramond::languages::dotnet
