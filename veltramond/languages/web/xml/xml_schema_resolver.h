#pragma once

#include "veltramond/languages/web/xml/xml_schema_set.h"

#include <map>
#include <string_view>

namespace veltramond::languages::xml {

struct XmlElementContext;
struct XmlName;

/// A text as it stands in a document, also between quotes.
std::u16string EscapeValue(std::u16string_view value);

/// Tells the language which schemas its documents follow. A host registers one with the language and gives it schemas before
/// it opens documents:
///
///     auto resolver = Make<XmlSchemaResolver>();
///     resolver->SetSchemaSet(XmlSchemaSet::Load({"shop.xsd"}, folder, errors));
///     language->RegisterService<XmlSchemaResolver>(resolver);
class XmlSchemaResolver final : public base::Object {
    CLASS(XmlSchemaResolver, base::Object)
public:
    using PrefixMappings = std::map<std::u16string, std::u16string>;

    /// Null until there is one.
    const base::Ref<XmlSchemaSet>& SchemaSet() const { return schemaSet; }
    void SetSchemaSet(base::Ref<XmlSchemaSet> value) { schemaSet = std::move(value); }

    /// The namespaces of prefixes that a document need not declare. That of the empty prefix is the default namespace.
    PrefixMappings& DefaultNamespacePrefixMappings() { return mappings; }
    const PrefixMappings& DefaultNamespacePrefixMappings() const { return mappings; }
    std::u16string DefaultNamespace() const;
    /// Nothing takes it away.
    void SetDefaultNamespace(std::u16string value);

    // Null for names that are not known.
    const XmlSchemaElement* GetGlobalSchemaElement(const XmlQualifiedName& name) const;
    static const XmlSchemaElement* GetChildSchemaElement(const XmlSchemaElement& parent, const XmlQualifiedName& name);

    /// What the schemas know about a place in a document.
    struct Place {
        /// That of the innermost element; null when it is not known.
        const XmlSchemaElement* element = nullptr;
        /// That of the innermost element that is known.
        const XmlSchemaElement* nearest = nullptr;

        /// An attribute of the element, or null.
        const XmlSchemaAttribute* FindAttribute(const XmlName& name) const;
    };
    Place Find(const std::vector<XmlElementContext>& ancestors, const XmlElementContext* element = nullptr) const;

private:
    base::Ref<XmlSchemaSet> schemaSet;
    PrefixMappings mappings = {{u"xml", u"http://www.w3.org/XML/1998/namespace"}};
};

}  // namespace veltramond::languages::xml
