/*
 * Holds the types of one namespace and finds namespaces below it by name. The constructor sorts
 * the children, merges declarations of the same name and collects standard modules and extension
 * methods, so later queries just read. Exchange sorts the removed and added types into a tree of
 * Changes, then walks that tree and the old namespaces together. It rebuilds the namespaces on the
 * way to a change and shares the other children with the old tree.
 */
#include "veltramond/languages/dotnet/types/namespace_definition.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/types/merged_type.h"

#include <algorithm>
#include <map>
#include <utility>

namespace veltramond::languages::dotnet {
namespace {

using base::Ref;
using TypeVector = NamespaceDefinition::TypeVector;

/// What goes and what comes in a namespace, and in those inside it.
struct Changes {
    bool isCaseSensitive;
    // The keys are views into the names given to At, so the types that hold those names must
    // outlive the tree. Without case, "System" and "system" lead to the same entry.
    std::map<std::u16string_view, Changes, decltype(&ComesBefore)> children;
    TypeVector removed;
    TypeVector added;

    explicit Changes(bool isCaseSensitive)
        : isCaseSensitive(isCaseSensitive), children(isCaseSensitive ? &ComesBefore : &ComesBeforeWithoutCase) {}

    // Finds the entry for a full name and creates what is lacking on the way: "A.B" goes to child
    // A, then to its child B. An empty name gives this entry, which stands for the global
    // namespace.
    Changes& At(std::u16string_view namespaceName) {
        Changes* changes = this;
        for (int depth = 0; !namespaceName.empty(); ++depth) {
            // A name with more parts is nobody's.
            size_t dot = depth < 100 ? namespaceName.find(u'.') : namespaceName.npos;
            changes = &changes->children.try_emplace(namespaceName.substr(0, dot), isCaseSensitive).first->second;
            namespaceName = dot == namespaceName.npos ? std::u16string_view() : namespaceName.substr(dot + 1);
        }
        return *changes;
    }
};

}  // namespace

// The declarations are kept unmerged beside the merged definitions, because Exchange takes single
// declarations out and has the rest merged anew.
NamespaceDefinition::NamespaceDefinition(std::u16string fullName, Namespaces childNamespaces, TypeVector allDeclarations,
                                         bool isCaseSensitive)
    : fullName(std::move(fullName)), children(std::move(childNamespaces)), declarations(std::move(allDeclarations)) {
    auto nameOf = [](const auto& child) { return child->Name(); };
    // FindChild does a binary search, so it depends on this order.
    std::ranges::sort(children, ComesBefore, nameOf);
    definitions = MergedType::Merge(SortByName(declarations), isCaseSensitive, mergedTypes);
    types = DefinitionList<TypeDefinition>(definitions);
    for (const TypeDefinition* type : types) {
        if (type->isStandardModule) standardModules.push_back(type);
        // A merged type has this flag if one of its parts does, so the methods of all parts are
        // looked at.
        if (!type->isExtension) continue;
        for (const TypeMemberDefinition* member : type->Members())
            if (member->isExtension) extensionMethods.push_back(member);
    }
}

// Stands here because the header just declares MergedType, and destroying the unique pointers
// needs the complete type.
NamespaceDefinition::~NamespaceDefinition() = default;

std::u16string_view NamespaceDefinition::Name() const {
    // Without a dot rfind gives npos, and adding 1 wraps to 0, so "System" stays whole;
    // "System.Linq" gives "Linq".
    return std::u16string_view(fullName).substr(fullName.rfind(u'.') + 1);
}

std::u16string NamespaceDefinition::ToString() const {
    return u"NamespaceDefinition[FullName=" + (fullName.empty() ? u"(global)" : fullName) + u", " +
           base::FromUtf8(std::to_string(types.size())) + u" TypeDeclarations]";
}

const NamespaceDefinition* NamespaceDefinition::FindChild(std::u16string_view name, bool isCaseSensitive) const {
    auto nameOf = [](const auto& child) { return child->Name(); };
    auto found = std::ranges::lower_bound(children, name, isCaseSensitive ? ComesBefore : ComesBeforeWithoutCase, nameOf);
    if (found == children.end()) return nullptr;
    // The lower bound is the first name that does not come before the wanted one, which may be a
    // different name.
    bool isFound = isCaseSensitive ? (*found)->Name() == name : CompareWithoutCase((*found)->Name(), name) == 0;
    return isFound ? found->get() : nullptr;
}

const NamespaceDefinition* NamespaceDefinition::FindNamespace(std::u16string_view name, bool isCaseSensitive) const {
    const NamespaceDefinition* found = this;
    // Takes one part per round: "A.B" looks for A, then for B in it. A part that is not found ends
    // the loop with null.
    for (size_t dot = 0; found && !name.empty() && dot != name.npos;) {
        dot = name.find(u'.');
        found = found->FindChild(name.substr(0, dot), isCaseSensitive);
        if (dot != name.npos) name.remove_prefix(dot + 1);
    }
    return found;
}

Ref<const NamespaceDefinition> NamespaceDefinition::Exchange(const Ref<const NamespaceDefinition>& global,
                                                             const TypeVector& removed, const TypeVector& added,
                                                             bool isCaseSensitive) {
    Changes changes(isCaseSensitive);
    for (const TypeDefinition* type : removed) changes.At(type->namespaceName).removed.push_back(type);
    for (const TypeDefinition* type : added) changes.At(type->namespaceName).added.push_back(type);

    // Namespaces nest no deeper than the loaders let them.
    auto apply = [&](auto& self, const NamespaceDefinition* old, std::u16string fullName,
                     Changes& change) -> Ref<const NamespaceDefinition> {
        TypeVector declarations = old ? old->declarations : TypeVector();
        std::ranges::sort(change.removed);
        // Types are matched by address, not by name, so the other parts of a partial type stay.
        // Removal comes before adding, so a type in both lists ends up present.
        std::erase_if(declarations, [&](const auto* type) { return std::ranges::binary_search(change.removed, type); });
        declarations.insert(declarations.end(), change.added.begin(), change.added.end());
        Namespaces children = old ? old->children : Namespaces();
        for (auto& [name, childChange] : change.children) {
            const NamespaceDefinition* former = old ? old->FindChild(name, isCaseSensitive) : nullptr;
            // A namespace that exists keeps its spelling, even if the change spells it in another
            // case. A new one gets its parent's name and a dot in front, except right below the
            // global namespace.
            std::u16string childName = former ? former->fullName : fullName + (fullName.empty() ? u"" : u".");
            if (!former) childName += name;
            // The old child goes in any case. Its successor takes its place unless it came out
            // empty.
            std::erase_if(children, [&](const auto& child) { return child.get() == former; });
            if (auto child = self(self, former, std::move(childName), childChange)) children.push_back(std::move(child));
        }
        // A namespace left with nothing vanishes, and its parent may follow: when the last type of
        // A.B goes, A goes too if it holds nothing else. The global namespace stays even when
        // empty.
        if (declarations.empty() && children.empty() && !fullName.empty()) return nullptr;
        return base::Make<NamespaceDefinition>(std::move(fullName), std::move(children), std::move(declarations),
                                               isCaseSensitive);
    };
    return apply(apply, global.get(), {}, changes);
}

}  // namespace veltramond::languages::dotnet
