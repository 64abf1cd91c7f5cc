/*
 * Answers which schema element or attribute belongs to a place in a document, and which namespaces
 * apply without a declaration. Find walks down from the root, looking up the first name among the
 * global elements and each later one among the children of the nearest known element above it; the
 * Place it returns then looks up attributes by name. The elements returned belong to the schema
 * set, so they must not outlive it.
 */
#include "veltramond/languages/web/xml/xml_schema_resolver.h"

#include "veltramond/languages/web/xml/xml_context.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

const XmlSchemaElement* FindByName(const std::vector<const XmlSchemaElement*>& elements, const XmlQualifiedName& name) {
    auto found = std::ranges::find(elements, name, &XmlSchemaElement::name);
    return found == elements.end() ? nullptr : *found;
}

}  // namespace

std::u16string EscapeValue(std::u16string_view value) {
    std::u16string text;
    for (char16_t character : value) {
        if (character == u'&') {
            text += u"&amp;";
        } else if (character == u'<') {
            text += u"&lt;";
        } else if (character == u'"') {
            text += u"&quot;";
        } else {
            text += character;
        }
    }
    return text;
}

std::u16string XmlSchemaResolver::DefaultNamespace() const {
    auto found = mappings.find(u"");
    return found == mappings.end() ? std::u16string() : found->second;
}

void XmlSchemaResolver::SetDefaultNamespace(std::u16string value) {
    // An empty value leaves no entry, which DefaultNamespace reads as an empty namespace.
    mappings.erase(u"");
    if (!value.empty()) mappings[u""] = std::move(value);
}

const XmlSchemaElement* XmlSchemaResolver::GetGlobalSchemaElement(const XmlQualifiedName& name) const {
    return schemaSet ? FindByName(schemaSet->GlobalElements(), name) : nullptr;
}

const XmlSchemaElement* XmlSchemaResolver::GetChildSchemaElement(const XmlSchemaElement& parent,
                                                                 const XmlQualifiedName& name) {
    return FindByName(parent.children, name);
}

const XmlSchemaAttribute* XmlSchemaResolver::Place::FindAttribute(const XmlName& name) const {
    if (!element) return nullptr;
    XmlQualifiedName wanted = {name.LocalName(), name.namespaceUri};
    auto found = std::ranges::find(element->attributes, wanted, &XmlSchemaAttribute::name);
    return found == element->attributes.end() ? nullptr : &*found;
}

XmlSchemaResolver::Place XmlSchemaResolver::Find(const std::vector<XmlElementContext>& ancestors,
                                                 const XmlElementContext* element) const {
    Place place;
    // An unknown element below a known one does not end the walk. In shop/x/item with x unknown,
    // item is sought among the children of shop; if it is there, element and nearest both become
    // item, otherwise element is null and nearest stays shop.
    auto enter = [&](const XmlElementContext& next) {
        XmlQualifiedName name = {next.name.LocalName(), next.name.namespaceUri};
        place.element = place.nearest ? GetChildSchemaElement(*place.nearest, name) : GetGlobalSchemaElement(name);
        if (place.element) place.nearest = place.element;
        // Below a root that is not known, nothing is.
        return place.nearest != nullptr;
    };
    for (const auto& ancestor : ancestors)
        if (!enter(ancestor)) return {};
    if (element && !enter(*element)) return {};
    return place;
}

}  // namespace veltramond::languages::xml
