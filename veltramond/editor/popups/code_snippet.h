#pragma once

#include "veltramond/editor/names.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editor {

class CodeSnippet;

/// What a snippet is for: one may serve for several things.
enum class CodeSnippetTypes { None = 0, Expansion = 1, SurroundsWith = 2, Refactoring = 4 };
constexpr CodeSnippetTypes operator|(CodeSnippetTypes left, CodeSnippetTypes right) {
    return static_cast<CodeSnippetTypes>(static_cast<int>(left) | static_cast<int>(right));
}
/// Whether the set has all of the others.
constexpr bool HasAll(CodeSnippetTypes set, CodeSnippetTypes all) {
    return (static_cast<int>(set) & static_cast<int>(all)) == static_cast<int>(all);
}

/// Where in a source file a snippet belongs.
enum class CodeSnippetKind { Any = 0, File = 1, TypeDeclaration = 2, MemberDeclaration = 3, MemberBody = 4 };

/// What lists show of a snippet. It may read the snippet itself when that is needed.
class CodeSnippetMetadata : public Object {
    CLASS(CodeSnippetMetadata, Object)
public:
    std::u16string title;
    std::u16string description;
    /// Typed before the Tab key, it stands for the snippet.
    std::u16string shortcut;
    CodeSnippetTypes snippetTypes = CodeSnippetTypes::Expansion;
    std::u16string codeLanguage;
    CodeSnippetKind codeKind = CodeSnippetKind::Any;

    /// Null when it cannot be read.
    virtual Ref<CodeSnippet> GetCodeSnippet() = 0;
};

/// A part of a snippet that its user replaces.
struct CodeSnippetDeclaration {
    /// What stands for it in the code, between two delimiters.
    std::u16string id;
    std::u16string defaultText;
    std::u16string toolTip;
    bool isEditable = true;
    /// Kept for other programs.
    std::u16string functionInvocation;
    /// The type of an object; a literal has none.
    bool isObject = false;
    std::u16string type;

    bool operator==(const CodeSnippetDeclaration&) const = default;
};

struct CodeSnippetAssemblyReference {
    std::u16string assembly;
    std::u16string url;

    bool operator==(const CodeSnippetAssemblyReference&) const = default;
};

/// A piece of code with fields: "for (int $i$ = 0; $i$ < $count$; ++$i$) $end$". The caret ends at $end$, the selected text
/// goes to $selected$, and $$ is a dollar sign.
class CodeSnippet final : public CodeSnippetMetadata {
    CLASS(CodeSnippet, CodeSnippetMetadata)
public:
    static constexpr std::u16string_view DefaultDelimiter = u"$";

    std::u16string codeText;
    /// Empty stands for the default one.
    std::u16string codeDelimiter;
    std::vector<CodeSnippetDeclaration> declarations;

    std::u16string author;
    std::u16string helpUrl;
    std::vector<std::u16string> keywords;
    std::vector<std::u16string> importedNamespaces;
    std::vector<CodeSnippetAssemblyReference> references;
    /// For whoever loaded it.
    Value tag;

    std::u16string_view Delimiter() const { return codeDelimiter.empty() ? DefaultDelimiter : codeDelimiter; }
    Ref<CodeSnippet> GetCodeSnippet() override { return RefTo(this); }
};

class CodeSnippetFolder final : public Object {
    CLASS(CodeSnippetFolder, Object)
public:
    explicit CodeSnippetFolder(std::u16string name) : name(std::move(name)) {}

    std::u16string name;
    std::vector<Ref<CodeSnippetFolder>> folders;
    std::vector<Ref<CodeSnippetMetadata>> items;
    Value tag;

    bool IsEmpty() const { return folders.empty() && items.empty(); }
    /// Looks through the folder's own snippets first. Null when there is none.
    Ref<CodeSnippetMetadata> FindItemByShortcut(std::u16string_view shortcut, bool isCaseSensitive) const;
    /// The same tree with only those snippets that have all these types; null when none is left. Begins at the first folder
    /// where there is something to choose.
    Ref<CodeSnippetFolder> Select(CodeSnippetTypes snippetTypes) const;

private:
    Ref<CodeSnippetFolder> Copy(CodeSnippetTypes snippetTypes) const;
};

/// Reads and writes snippets as files hold them that several editors share. They come from anywhere: what is no XML, or
/// has a document type, is a MarkupException.
class CodeSnippetSerializer {
public:
    static constexpr std::u16string_view XmlNamespace = u"http://schemas.microsoft.com/VisualStudio/2005/CodeSnippet";

    /// All that are complete, in the order of the file.
    static std::vector<Ref<CodeSnippet>> Load(std::string_view document);
    /// Nothing at all for no snippets.
    static std::string Save(const std::vector<Ref<CodeSnippet>>& snippets);
};

}  // namespace veltramond::editor
