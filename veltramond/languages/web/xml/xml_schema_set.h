#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <compare>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>
#include <xercesc/util/XercesDefs.hpp>

XERCES_CPP_NAMESPACE_BEGIN
class XMLGrammarPool;
XERCES_CPP_NAMESPACE_END

namespace veltramond::languages::xml {

struct XmlQualifiedName {
    std::u16string localName;
    std::u16string namespaceUri;

    auto operator<=>(const XmlQualifiedName&) const = default;
};

/// One of the values that an attribute or a text can have.
struct XmlSchemaFacet {
    std::u16string value;
    std::u16string documentation;
};

struct XmlSchemaAttribute {
    XmlQualifiedName name;
    /// Whether it may stand in elements of other schemas; it always has its namespace then.
    bool isGlobal = false;
    std::vector<XmlSchemaFacet> values;
    std::u16string documentation;
};

enum class XmlSchemaContentType { TextOnly = 0, Empty = 1, ElementOnly = 2, Mixed = 3 };

struct XmlSchemaElement {
    XmlQualifiedName name;
    XmlSchemaContentType contentType = XmlSchemaContentType::Mixed;
    std::vector<XmlSchemaAttribute> attributes;
    /// What can stand in it, in the order of the schema: substitutes in place of abstract elements.
    std::vector<const XmlSchemaElement*> children;
    /// The texts that it can hold, if they are listed.
    std::vector<XmlSchemaFacet> values;
    std::u16string documentation;
};

/// Schemas that were read and belong together. They never change: any thread may read them.
class XmlSchemaSet final : public base::Object {
    CLASS(XmlSchemaSet, base::Object)
public:
    /// Reads schema files. What they include and import is sought in the folder, and nowhere else. What is wrong with them
    /// comes with the errors; the others are there all the same.
    static base::Ref<XmlSchemaSet> Load(const std::vector<std::filesystem::path>& files, const std::filesystem::path& folder,
                                        std::vector<std::u16string>& errors);
    XmlSchemaSet();
    ~XmlSchemaSet() override;

    /// Those that can be the root of a document.
    const std::vector<const XmlSchemaElement*>& GlobalElements() const { return globalElements; }
    bool HasNamespace(const std::u16string& namespaceUri) const;

    /// For the validator.
    xercesc::XMLGrammarPool& Grammars() const { return *grammars; }

private:
    class Reader;

    std::unique_ptr<xercesc::XMLGrammarPool> grammars;
    std::vector<std::unique_ptr<XmlSchemaElement>> elements;
    std::vector<const XmlSchemaElement*> globalElements;
};

}  // namespace veltramond::languages::xml
