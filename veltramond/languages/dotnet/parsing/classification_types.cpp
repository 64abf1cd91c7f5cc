/*
 * Fills the set of classification types by looking each up in the registry under a fixed key, with
 * a default style to register if needed. Of picks among them by token id, but it does not return
 * the verbatim string, operator and XML literal types, which callers take from their fields.
 */
#include "veltramond/languages/dotnet/parsing/classification_types.h"

#include <optional>

namespace veltramond::languages::dotnet {

DotNetClassificationTypes::DotNetClassificationTypes(editor::HighlightingStyleRegistry& registry) {
    // Without a colour the style names no foreground. The style is built before the lookup, even
    // if the key is already registered.
    auto find = [&](std::u16string_view key, std::u16string_view description, std::optional<uint32_t> color = std::nullopt) {
        std::optional<platform::Color> foreground;
        if (color) foreground = platform::Color::FromArgb(*color);
        return registry.GetOrRegister(key, description, base::Make<editor::HighlightingStyle>(foreground));
    };
    comment = find(u"Comment", u"Comment", 0xFF008000);
    csharpVerbatimString = find(u"CSharpVerbatimString", u"String (C# @ Verbatim)", 0xFF800000);
    identifier = find(u"Identifier", u"Identifier");
    keyword = find(u"Keyword", u"Keyword", 0xFF0000FF);
    number = find(u"Number", u"Number");
    operators = find(u"Operator", u"Operator");
    // It has the colour of Keyword but a key of its own, so the two can be styled apart.
    preprocessorKeyword = find(u"PreprocessorKeyword", u"Preprocessor Keyword", 0xFF0000FF);
    string = find(u"String", u"String", 0xFF800000);
    vbXmlLiteral = find(u"VBXmlLiteral", u"VB XML Literal", 0xFF808080);
    xmlDocumentationComment = find(u"XmlDocumentationComment", u"XML Doc Comment", 0xFF008000);
    xmlDocumentationTag = find(u"XmlDocumentationTag", u"XML Doc Tag", 0xFF808080);
}

}  // namespace veltramond::languages::dotnet
