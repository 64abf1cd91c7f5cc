#pragma once

#include "veltramond/base/xml_reader.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {

/// Writes an XML document at the end of a text, as UTF-8, with one tab for each level.
///
///     XmlWriter writer(text);
///     writer.StartElement({Namespace, u"Snippet"});
///     writer.WriteAttribute(u"Version", u"1.0");
///     writer.WriteElement({Namespace, u"Title"}, title);
///     writer.EndElement();
///
/// A character that XML cannot hold is an ArgumentException, and nothing of its piece is written.
class XmlWriter {
public:
    explicit XmlWriter(std::string& target) : target(target) {}
    XmlWriter(const XmlWriter&) = delete;

    void WriteDeclaration();

    /// A namespace without a prefix becomes the default one, for the element and for what is inside.
    void StartElement(const XmlName& name);
    void EndElement();
    /// An element that holds nothing but text.
    void WriteElement(const XmlName& name, std::u16string_view text);

    // Of the element that was just started
    void DeclareNamespace(std::u16string_view prefix, std::u16string_view namespaceName);
    void WriteAttribute(std::u16string_view localName, std::u16string_view value);
    /// In a namespace that has a prefix.
    void WriteAttribute(const XmlName& name, std::u16string_view value);

    // Between the tags
    void WriteText(std::u16string_view text);
    void WriteCData(std::u16string_view text);

private:
    struct OpenElement {
        std::string qualifiedName;
        size_t bindingCount;  // before its own
        bool hasText = false;
        bool hasElements = false;
    };
    struct Binding {
        std::u16string prefix;
        std::u16string namespaceName;
    };

    void CheckStartTagIsOpen() const;
    void CloseStartTag();
    void BeginText();
    void BeginLine();
    /// Null when the namespace has no prefix here. Only elements may use the default namespace.
    const std::u16string* FindPrefix(std::u16string_view namespaceName, bool isElement) const;

    std::string& target;
    std::vector<OpenElement> open;
    std::vector<Binding> bindings;
    bool isStartTagOpen = false;
};

}  // namespace veltramond::base
