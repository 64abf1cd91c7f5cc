/*
 * Looks up each kind of XML text in the registry by its key and hands over a default style with
 * one colour for those not yet known.
 */
#include "veltramond/languages/web/xml/classification_types.h"

namespace veltramond::languages::xml {

XmlClassificationTypes::XmlClassificationTypes(editor::HighlightingStyleRegistry& registry) {
    // The style is built on every call, even if the registry knows the key already.
    auto find = [&](std::u16string_view key, std::u16string_view description, uint32_t color) {
        return registry.GetOrRegister(key, description,
                                      base::Make<editor::HighlightingStyle>(platform::Color::FromArgb(color)));
    };
    // The colours are ARGB with full alpha. Some kinds share one, such as entity and attribute, so
    // only the key tells them apart.
    entity = find(u"XmlEntity", u"XML Entity", 0xFFFF0000);
    delimiter = find(u"XmlDelimiter", u"XML Delimiter", 0xFF0000FF);
    name = find(u"XmlName", u"XML Name", 0xFF800000);
    attribute = find(u"XmlAttribute", u"XML Attribute", 0xFFFF0000);
    attributeValue = find(u"XmlAttributeValue", u"XML Attribute Value", 0xFF0000FF);
    comment = find(u"XmlComment", u"XML Comment", 0xFF008000);
    processingInstruction = find(u"XmlProcessingInstruction", u"XML Processing Instruction", 0xFFFF00FF);
    declaration = find(u"XmlDeclaration", u"XML Declaration", 0xFFFF00FF);
    cDataSection = find(u"XmlCDataSection", u"XML CData Section", 0xFF808080);
}

}  // namespace veltramond::languages::xml
