/*
 * Builds the markup for tips about XML names, values and delimiters. The overload for a context
 * starts from the parsed place in the document and asks the schemas only for documentation, so it
 * still gives a heading and names without them. The overloads for schema components start from the
 * component itself. Heading, Namespace and Name make the pieces, and the finished string is their
 * concatenation, in reading order.
 */
#include "veltramond/languages/web/xml/xml_tip_markup.h"

#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/languages/web/xml/xml_context.h"
#include "veltramond/languages/web/xml/xml_schema_resolver.h"

#include <algorithm>
#include <utility>

namespace veltramond::languages::xml {

using editor::TipMarkup;

// The colour for names is looked up once, here, and Name then uses it for each tip. A null
// registry is allowed: the type stays null too, and maroon is handed over as the default.
XmlTipMarkup::XmlTipMarkup(const base::Ref<editor::HighlightingStyleRegistry>& registry, platform::FontFamily codeFont)
    : markup(registry, std::move(codeFont)) {
    const ui::UIColor maroon(platform::Color{0xFF, 0x80, 0, 0});
    auto type = registry ? registry->GetClassificationType(u"XmlName") : nullptr;
    nameColor = editor::HtmlContentProvider::ResolveForegroundColor(registry, type, maroon);
}

// Empty if no element is at the place. An attribute goes before its element, which is then named
// only as the parent. Without schemas, the place is a default one.
std::u16string XmlTipMarkup::Describe(const XmlContext& context, const XmlSchemaResolver* schemas) const {
    if (!context.targetElement) return {};
    const XmlElementContext& element = *context.targetElement;
    auto place = schemas ? schemas->Find(context.elementHierarchy, &element) : XmlSchemaResolver::Place();
    std::u16string text;
    if (context.targetAttribute) {
        const XmlName& attribute = context.targetAttribute->name;
        // Without a prefix, it belongs to its element.
        const std::u16string& uri = attribute.namespaceUri.empty() ? element.name.namespaceUri : attribute.namespaceUri;
        text =
            Heading(web::SRName::VessimarPopupContentAttribute, attribute.LocalName()) + Namespace(attribute.Prefix(), uri);
        // The lookup takes the attribute's own name, not the URI chosen above: the element's
        // namespace is borrowed for display only.
        if (const auto* known = place.FindAttribute(attribute)) text += markup.Documentation(known->documentation);
        return text + u"<br/><br/>" + web::SR::GetString(web::SRName::VessimarPopupContentParentElement) + u" " +
               Name(element.name);
    }
    text = Heading(web::SRName::VessimarPopupContentElement, element.name.LocalName()) +
           Namespace(element.name.Prefix(), element.name.namespaceUri);
    if (place.element) text += markup.Documentation(place.element->documentation);
    const auto& ancestors = context.elementHierarchy;
    // A root has no ancestors, and the heading of the list would stand there alone.
    if (ancestors.empty()) return text;
    text += u"<br/><br/>" + web::SR::GetString(web::SRName::VessimarPopupContentAncestorElementHierarchy) +
            u"<br/>&nbsp;&nbsp;&nbsp;";
    // Of very many, those next to the element.
    constexpr size_t Most = 20;
    // With 25 ancestors, it starts at 25 - 20 = 5 and shows the last 20; with 3, at 3 - 3 = 0.
    // Taking the smaller count first keeps the unsigned subtraction from wrapping around.
    for (size_t i = ancestors.size() - std::min(ancestors.size(), Most); i < ancestors.size(); ++i)
        text += Name(ancestors[i].name) + (i + 1 < ancestors.size() ? markup.Neutral(u" / ") : u"");
    return text;
}

std::u16string XmlTipMarkup::Describe(const XmlSchemaElement& element) const {
    return Heading(web::SRName::VessimarPopupContentElement, element.name.localName) +
           Namespace({}, element.name.namespaceUri) + markup.Documentation(element.documentation);
}

std::u16string XmlTipMarkup::Describe(const XmlSchemaAttribute& attribute) const {
    return Heading(web::SRName::VessimarPopupContentAttribute, attribute.name.localName) +
           Namespace({}, attribute.name.namespaceUri) + markup.Documentation(attribute.documentation);
}

std::u16string XmlTipMarkup::Describe(const XmlSchemaFacet& value) const {
    return Heading(web::SRName::VessimarPopupContentFacet, value.value) + markup.Documentation(value.documentation);
}

std::u16string XmlTipMarkup::Describe(std::u16string_view delimiters, web::SRName content) const {
    return markup.Code(TipMarkup::Bold(delimiters)) + markup.Documentation(web::SR::GetString(content));
}

std::u16string XmlTipMarkup::Heading(web::SRName kind, std::u16string_view text) const {
    return markup.Code(markup.Keyword(web::SR::GetString(kind)) + u" " + TipMarkup::Bold(text));
}

// Empty without a URI, even if there is a prefix. Prefix "x" and URI "urn:a" give "x (urn:a)";
// without a prefix, the URI stands alone.
std::u16string XmlTipMarkup::Namespace(const std::u16string& prefix, const std::u16string& uri) const {
    if (uri.empty()) return {};
    std::u16string text = prefix.empty() ? uri : prefix + u" (" + uri + u")";
    return u"<br/>" + markup.Neutral(web::SR::GetString(web::SRName::VessimarPopupContentNamespace) + u" " + text);
}

std::u16string XmlTipMarkup::Name(const XmlName& value) const {
    std::u16string prefix = value.Prefix();
    return markup.Code((prefix.empty() ? u"" : markup.Neutral(prefix + u":")) +
                       TipMarkup::Colored(nameColor, value.LocalName()));
}

}  // namespace veltramond::languages::xml
