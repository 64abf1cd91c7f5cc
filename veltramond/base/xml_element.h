#pragma once

#include "veltramond/base/xml_reader.h"

namespace veltramond::base {

/// An XML document in memory, for whoever looks for things in it in any order.
struct XmlElement {
    /// The element at the top of a document from anywhere. One that is no XML is a MarkupException.
    static XmlElement Read(std::string_view text, std::u16string file = {});
    /// The reader's current element, up to its end.
    static XmlElement Read(XmlReader& reader);

    XmlName name;
    std::vector<XmlAttribute> attributes;
    std::vector<XmlElement> children;
    /// All text inside the element, also that of its children.
    std::u16string text;

    /// None when it is missing, which is not the same as an empty one.
    std::optional<std::u16string> Attribute(std::u16string_view localName) const;
    /// The first child of that name, or null.
    const XmlElement* Child(const XmlName& childName) const;
    /// Everything of that name below this element, in the order of the document.
    std::vector<const XmlElement*> Descendants(const XmlName& wanted) const;
};

}  // namespace veltramond::base
