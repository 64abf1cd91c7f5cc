#pragma once

#include "editor/highlighting/highlighting_style_registry.h"
#include "languages/web/string_resources.h"
#include "ui/shared/media/ui_color.h"

#include <string>
#include <string_view>

namespace veltramond::languages::xml {

struct XmlContext;
struct XmlName;
struct XmlQualifiedName;
struct XmlSchemaAttribute;
struct XmlSchemaElement;
struct XmlSchemaFacet;
class XmlSchemaResolver;

/// Describes parts of a document for tips: markup in the colours of the text.
class XmlTipMarkup {
public:
    explicit XmlTipMarkup(base::Ref<editor::HighlightingStyleRegistry> registry);

    /// The element or the attribute whose name stands at a place. The schemas may be null.
    std::u16string Describe(const XmlContext& context, const XmlSchemaResolver* schemas) const;
    std::u16string Describe(const XmlSchemaElement& element) const;
    std::u16string Describe(const XmlSchemaAttribute& attribute) const;
    std::u16string Describe(const XmlSchemaFacet& value) const;
    /// Delimiters, and what stands between them.
    std::u16string Describe(std::u16string_view delimiters, web::SRName content) const;

private:
    std::u16string Heading(web::SRName kind, std::u16string_view name) const;
    std::u16string Namespace(std::u16string_view prefix, std::u16string_view uri) const;
    std::u16string Documentation(std::u16string_view text) const;
    std::u16string Name(const XmlName& name) const;

    /// Colours, as markup writes them.
    std::u16string keyword, neutral, comment, name;
};

}  // namespace veltramond::languages::xml
