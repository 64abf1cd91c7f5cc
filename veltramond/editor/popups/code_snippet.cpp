/*
 * Searches and filters a tree of snippets by walking it recursively; filtering builds new folders
 * but shares the snippets, so a change to one shows in both trees.
 */
#include "veltramond/editor/popups/code_snippet.h"

#include "veltramond/base/unicode.h"

namespace veltramond::editor {

Ref<CodeSnippetMetadata> CodeSnippetFolder::FindItemByShortcut(std::u16string_view shortcut, bool isCaseSensitive) const {
    for (const auto& item : items) {
        bool isSame = isCaseSensitive ? item->shortcut == shortcut : base::EqualsIgnoreCase(item->shortcut, shortcut);
        if (isSame) return item;
    }
    for (const auto& folder : folders) {
        if (auto found = folder->FindItemByShortcut(shortcut, isCaseSensitive)) return found;
    }
    return nullptr;
}

Ref<CodeSnippetFolder> CodeSnippetFolder::Copy(CodeSnippetTypes snippetTypes) const {
    auto copy = Make<CodeSnippetFolder>(name);
    copy->tag = tag;
    for (const auto& item : items) {
        if (HasAll(item->snippetTypes, snippetTypes)) copy->items.push_back(item);
    }
    for (const auto& folder : folders) {
        // A subfolder with nothing left comes back as null and is dropped, so the copy has no
        // empty branches.
        if (auto part = folder->Copy(snippetTypes)) copy->folders.push_back(part);
    }
    return copy->IsEmpty() ? nullptr : copy;
}

Ref<CodeSnippetFolder> CodeSnippetFolder::Select(CodeSnippetTypes snippetTypes) const {
    // Folders that only lead to one other folder are skipped: a root holding just "Loops" with two
    // snippets yields "Loops".
    auto selected = Copy(snippetTypes);
    while (selected && selected->items.empty() && selected->folders.size() == 1) selected = selected->folders.front();
    return selected;
}

}  // namespace veltramond::editor
