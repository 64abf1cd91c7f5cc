#pragma once

#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/web/string_resources.h"

#include <string>
#include <string_view>

namespace veltramond::languages::xml {

struct XmlContext;
struct XmlName;
struct XmlSchemaAttribute;
struct XmlSchemaElement;
struct XmlSchemaFacet;
class XmlSchemaResolver;

/// Describes parts of a document for tips: markup in the colours of the text.
class XmlTipMarkup {
public:
    /// As for a TipMarkup.
    explicit XmlTipMarkup(const base::Ref<editor::HighlightingStyleRegistry>& registry, platform::FontFamily codeFont = {});

    /// The element or the attribute whose name stands at a place. The schemas may be null.
    std::u16string Describe(const XmlContext& context, const XmlSchemaResolver* schemas) const;
    std::u16string Describe(const XmlSchemaElement& element) const;
    std::u16string Describe(const XmlSchemaAttribute& attribute) const;
    std::u16string Describe(const XmlSchemaFacet& value) const;
    /// Delimiters, and what stands between them.
    std::u16string Describe(std::u16string_view delimiters, web::SRName content) const;

private:
    std::u16string Heading(web::SRName kind, std::u16string_view name) const;
    std::u16string Namespace(const std::u16string& prefix, const std::u16string& uri) const;
    std::u16string Name(const XmlName& name) const;

    editor::TipMarkup markup;
    ui::UIColor nameColor;
};

}  // namespace veltramond::languages::xml
