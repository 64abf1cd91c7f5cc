/*
 * Builds a tree from the pieces of an XmlReader and searches it. The overload for text checks the
 * document, steps to the top element and hands over to the recursive one, which takes in one
 * element and leaves the reader at its end. Child and Descendants give pointers into the tree,
 * which hold only while the vectors of children stay unchanged.
 */
#include "veltramond/base/xml_element.h"

#include "veltramond/base/xml_check.h"

#include <algorithm>

namespace veltramond::base {

XmlElement XmlElement::Read(std::string_view text, std::u16string file) {
    std::string checked = CheckXml(text, file);
    XmlReader reader(checked, std::move(file));
    reader.Read();
    return Read(reader);
}

XmlElement XmlElement::Read(XmlReader& reader) {
    XmlElement element{reader.Name(), reader.Attributes()};
    // As deep as the reader allows.
    for (auto piece = reader.Read(); piece != XmlReader::Piece::EndElement; piece = reader.Read()) {
        if (piece == XmlReader::Piece::Element) {
            element.children.push_back(Read(reader));
            // Text x, a child holding y and text z add up to "xyz".
            element.text += element.children.back().text;
        } else {
            element.text += reader.Text();
        }
    }
    return element;
}

std::optional<std::u16string> XmlElement::Attribute(std::u16string_view localName) const {
    auto attribute = std::ranges::find(attributes, XmlName{{}, std::u16string(localName)}, &XmlAttribute::name);
    return attribute == attributes.end() ? std::nullopt : std::optional(attribute->value);
}

const XmlElement* XmlElement::Child(const XmlName& childName) const {
    auto child = std::ranges::find(children, childName, &XmlElement::name);
    return child == children.end() ? nullptr : &*child;
}

std::vector<const XmlElement*> XmlElement::Descendants(const XmlName& wanted) const {
    std::vector<const XmlElement*> found;
    for (const auto& child : children) {
        // The search goes on below a match, so nested elements of the same name are found as well.
        if (child.name == wanted) found.push_back(&child);
        std::ranges::copy(child.Descendants(wanted), std::back_inserter(found));
    }
    return found;
}

}  // namespace veltramond::base
