#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_element.h"
#include "veltramond/base/xml_writer.h"
#include "veltramond/editor/popups/code_snippet.h"

#include <utility>

namespace veltramond::editor {
namespace {

using base::XmlElement;

constexpr std::pair<CodeSnippetTypes, std::u16string_view> TypeNames[] = {
    {CodeSnippetTypes::Expansion, u"Expansion"},
    {CodeSnippetTypes::Refactoring, u"Refactoring"},
    {CodeSnippetTypes::SurroundsWith, u"SurroundsWith"},
};
constexpr std::pair<CodeSnippetKind, std::u16string_view> KindNames[] = {
    {CodeSnippetKind::MemberBody, u"method body"},
    {CodeSnippetKind::MemberDeclaration, u"method decl"},
    {CodeSnippetKind::TypeDeclaration, u"type decl"},
    {CodeSnippetKind::File, u"file"},
};

base::XmlName Named(std::u16string_view name) {
    return {std::u16string(CodeSnippetSerializer::XmlNamespace), std::u16string(name)};
}

// Reading

std::u16string TextOf(const XmlElement* element) {
    return element ? std::u16string(base::Trim(element->text)) : std::u16string();
}

std::u16string TextOf(const XmlElement& parent, std::u16string_view child) {
    return TextOf(parent.Child(Named(child)));
}

std::u16string AttributeOf(const XmlElement& element, std::u16string_view name) {
    return std::u16string(base::Trim(element.Attribute(name).value_or(u"")));
}

/// The texts of all children that have one.
std::vector<std::u16string> ReadList(const XmlElement& parent, std::u16string_view list) {
    std::vector<std::u16string> texts;
    if (const auto* element = parent.Child(Named(list))) {
        for (const auto& child : element->children) {
            if (auto text = TextOf(&child); !text.empty()) texts.push_back(std::move(text));
        }
    }
    return texts;
}

CodeSnippetDeclaration ReadDeclaration(const XmlElement& element) {
    CodeSnippetDeclaration declaration;
    declaration.isObject = element.name.localName == u"Object";
    declaration.isEditable = !base::EqualsIgnoreCase(AttributeOf(element, u"Editable"), u"false");
    if (declaration.isObject) declaration.type = TextOf(element, u"Type");
    declaration.id = TextOf(element, u"ID");
    declaration.toolTip = TextOf(element, u"ToolTip");
    declaration.defaultText = TextOf(element, u"Default");
    declaration.functionInvocation = TextOf(element, u"Function");
    return declaration;
}

Ref<CodeSnippet> ReadSnippet(const XmlElement& element) {
    const auto* header = element.Child(Named(u"Header"));
    const auto* body = element.Child(Named(u"Snippet"));
    const auto* code = body ? body->Child(Named(u"Code")) : nullptr;
    if (!header || !code) return nullptr;

    auto snippet = Make<CodeSnippet>();
    snippet->title = TextOf(*header, u"Title");
    snippet->shortcut = TextOf(*header, u"Shortcut");
    snippet->description = TextOf(*header, u"Description");
    snippet->author = TextOf(*header, u"Author");
    snippet->helpUrl = TextOf(*header, u"HelpUrl");
    snippet->keywords = ReadList(*header, u"Keywords");
    snippet->snippetTypes = CodeSnippetTypes::None;
    for (const auto& text : ReadList(*header, u"SnippetTypes")) {
        for (const auto& [type, name] : TypeNames) {
            if (base::EqualsIgnoreCase(text, name)) snippet->snippetTypes = snippet->snippetTypes | type;
        }
    }

    snippet->codeText = code->text;
    snippet->codeDelimiter = AttributeOf(*code, u"Delimiter");
    snippet->codeLanguage = AttributeOf(*code, u"Language");
    for (const auto& [kind, name] : KindNames) {
        if (base::EqualsIgnoreCase(AttributeOf(*code, u"Kind"), name)) snippet->codeKind = kind;
    }
    if (snippet->snippetTypes == CodeSnippetTypes::None && !snippet->codeText.empty()) {
        snippet->snippetTypes = CodeSnippetTypes::Expansion | CodeSnippetTypes::SurroundsWith;
    }
    if (const auto* declarations = body->Child(Named(u"Declarations"))) {
        for (const auto& each : declarations->children) {
            bool isKnown = each.name.localName == u"Literal" || each.name.localName == u"Object";
            if (isKnown) snippet->declarations.push_back(ReadDeclaration(each));
        }
    }
    snippet->importedNamespaces = ReadList(*body, u"Imports");
    if (const auto* references = body->Child(Named(u"References"))) {
        for (const auto& each : references->children) {
            snippet->references.push_back({TextOf(each, u"Assembly"), TextOf(each, u"Url")});
        }
    }
    return snippet;
}

// Writing

class SnippetWriter {
public:
    explicit SnippetWriter(std::string& target) : writer(target) { writer.WriteDeclaration(); }

    void Write(const std::vector<Ref<CodeSnippet>>& snippets) {
        writer.StartElement(Named(u"CodeSnippets"));
        for (const auto& snippet : snippets) {
            writer.StartElement(Named(u"CodeSnippet"));
            writer.WriteAttribute(u"Format", u"1.0.0");
            WriteHeader(*snippet);
            WriteBody(*snippet);
            writer.EndElement();
        }
        writer.EndElement();
    }

private:
    void WriteText(std::u16string_view name, std::u16string_view text) {
        if (!text.empty()) writer.WriteElement(Named(name), text);
    }
    void WriteAttribute(std::u16string_view name, std::u16string_view text) {
        if (!text.empty()) writer.WriteAttribute(name, text);
    }

    void WriteHeader(const CodeSnippet& snippet) {
        writer.StartElement(Named(u"Header"));
        WriteText(u"Title", snippet.title);
        WriteText(u"Shortcut", snippet.shortcut);
        WriteText(u"Description", snippet.description);
        WriteText(u"Author", snippet.author);
        WriteText(u"HelpUrl", snippet.helpUrl);
        writer.StartElement(Named(u"SnippetTypes"));
        for (const auto& [type, name] : TypeNames) {
            if (HasAll(snippet.snippetTypes, type)) WriteText(u"SnippetType", name);
        }
        writer.EndElement();
        if (!snippet.keywords.empty()) {
            writer.StartElement(Named(u"Keywords"));
            for (const auto& keyword : snippet.keywords) WriteText(u"Keyword", keyword);
            writer.EndElement();
        }
        writer.EndElement();
    }

    void WriteBody(const CodeSnippet& snippet) {
        writer.StartElement(Named(u"Snippet"));
        if (!snippet.declarations.empty()) {
            writer.StartElement(Named(u"Declarations"));
            for (const auto& declaration : snippet.declarations) WriteDeclaration(declaration);
            writer.EndElement();
        }
        if (!snippet.codeText.empty()) WriteCode(snippet);
        if (!snippet.importedNamespaces.empty()) {
            writer.StartElement(Named(u"Imports"));
            for (const auto& name : snippet.importedNamespaces) {
                if (name.empty()) continue;
                writer.StartElement(Named(u"Import"));
                WriteText(u"Namespace", name);
                writer.EndElement();
            }
            writer.EndElement();
        }
        if (!snippet.references.empty()) {
            writer.StartElement(Named(u"References"));
            for (const auto& reference : snippet.references) {
                writer.StartElement(Named(u"Reference"));
                WriteText(u"Assembly", reference.assembly);
                WriteText(u"Url", reference.url);
                writer.EndElement();
            }
            writer.EndElement();
        }
        writer.EndElement();
    }

    void WriteDeclaration(const CodeSnippetDeclaration& declaration) {
        writer.StartElement(Named(declaration.isObject ? u"Object" : u"Literal"));
        if (!declaration.isEditable) writer.WriteAttribute(u"Editable", u"False");
        if (declaration.isObject) WriteText(u"Type", declaration.type);
        WriteText(u"ID", declaration.id);
        WriteText(u"ToolTip", declaration.toolTip);
        WriteText(u"Default", declaration.defaultText);
        WriteText(u"Function", declaration.functionInvocation);
        writer.EndElement();
    }

    void WriteCode(const CodeSnippet& snippet) {
        writer.StartElement(Named(u"Code"));
        WriteAttribute(u"Delimiter", snippet.codeDelimiter);
        WriteAttribute(u"Language", snippet.codeLanguage);
        for (const auto& [kind, name] : KindNames) {
            if (snippet.codeKind == kind) writer.WriteAttribute(u"Kind", name);
        }
        writer.WriteCData(snippet.codeText);
        writer.EndElement();
    }

    base::XmlWriter writer;
};

}  // namespace

std::vector<Ref<CodeSnippet>> CodeSnippetSerializer::Load(std::string_view document) {
    std::vector<Ref<CodeSnippet>> snippets;
    for (const auto& element : XmlElement::Read(document, u"code snippets").children) {
        auto snippet = element.name == Named(u"CodeSnippet") ? ReadSnippet(element) : nullptr;
        if (snippet) snippets.push_back(std::move(snippet));
    }
    return snippets;
}

std::string CodeSnippetSerializer::Save(const std::vector<Ref<CodeSnippet>>& snippets) {
    std::string document;
    if (!snippets.empty()) SnippetWriter(document).Write(snippets);
    return document;
}

}  // namespace veltramond::editor
