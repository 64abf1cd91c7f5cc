/*
 * Shows a tip for the element or attribute name under the pointer. GetContext accepts only offsets
 * on such a name, and Open builds the markup for that context and opens a session at the range of
 * the name. Documentation comes from the schemas if the language has a resolver for them; without
 * one, the tip still shows names, namespaces and ancestors.
 */
#include "languages/web/xml/xml_quick_info_provider.h"

#include "editor/popups/html_content_provider.h"
#include "editor/popups/quick_info_session.h"
#include "editor/view/corvanta.h"
#include "languages/web/string_resources.h"
#include "languages/web/xml/xml_schema_resolver.h"

namespace veltramond::languages::xml {
namespace {

using editor::HtmlContentProvider;

/// The markup of a tip, in the colours of the text.
class Markup {
public:
    explicit Markup(const editor::EditorView& view) : registry(view.HighlightingStyleRegistry()) {}

    // Needs a context with a target element, which GetContext makes sure of. The collected text is
    // moved out at the end, so each tip takes a new Markup.
    std::u16string Describe(const XmlContext& context, const XmlSchemaResolver* schemas) {
        const XmlElementContext& element = *context.targetElement;
        // Without schemas the place is empty, and the documentation is left out.
        auto place = schemas ? schemas->Find(context.elementHierarchy, &element) : XmlSchemaResolver::Place();
        if (!context.targetAttribute) {
            AddHeading(SRName::VessimarPopupContentElement, element.name);
            if (place.element) AddDocumentation(place.element->documentation);
            AddAncestors(context.elementHierarchy);
        } else {
            AddHeading(SRName::VessimarPopupContentAttribute, context.targetAttribute->name);
            if (const auto* known = place.FindAttribute(context.targetAttribute->name))
                AddDocumentation(known->documentation);
            text += u"<br/><br/>" + SR::GetString(SRName::VessimarPopupContentParentElement) + u" ";
            AddName(element.name);
        }
        return std::move(text);
    }

private:
    // Takes markup, not plain text: names, addresses of namespaces and documentation have to be
    // escaped before they come here.
    static std::u16string Colored(const ui::UIColor& color, const std::u16string& markup) {
        return u"<span style=\"color: " + color.ToWebColor() + u";\">" + markup + u"</span>";
    }

    void AddHeading(SRName kind, const XmlName& name) {
        text += Colored(HtmlContentProvider::GetKeywordForegroundColor(registry), SR::GetString(kind)) + u" <b>" +
                HtmlContentProvider::Escape(name.LocalName()) + u"</b>";
        if (name.namespaceUri.empty()) return;
        std::u16string uri = HtmlContentProvider::Escape(name.namespaceUri);
        std::u16string prefix = HtmlContentProvider::Escape(name.Prefix());
        // The prefix x for urn:a gives "x (urn:a)"; without a prefix, urn:a stands alone.
        text += u"<br/>" + Colored(HtmlContentProvider::GetNeutralForegroundColor(registry),
                                   SR::GetString(SRName::VessimarPopupContentNamespace) + u" " +
                                       (prefix.empty() ? uri : prefix + u" (" + uri + u")"));
    }

    void AddDocumentation(const std::u16string& documentation) {
        if (documentation.empty()) return;
        text += u"<br/>" + Colored(HtmlContentProvider::GetCommentForegroundColor(registry),
                                   HtmlContentProvider::Escape(documentation));
    }

    void AddAncestors(const std::vector<XmlElementContext>& elements) {
        if (elements.empty()) return;
        text +=
            u"<br/><br/>" + SR::GetString(SRName::VessimarPopupContentAncestorElementHierarchy) + u"<br/>&nbsp;&nbsp;&nbsp;";
        // Of very many, those next to the element.
        constexpr size_t Most = 20;
        // Of 25 ancestors, those from index 5 on are shown. Taking the smaller number first keeps
        // the unsigned subtraction from going below zero when there are fewer than 20.
        for (size_t i = elements.size() - std::min(elements.size(), Most); i < elements.size(); ++i) {
            AddName(elements[i].name);
            if (i + 1 < elements.size()) text += Colored(HtmlContentProvider::GetNeutralForegroundColor(registry), u" / ");
        }
    }

    void AddName(const XmlName& name) {
        auto neutral = HtmlContentProvider::GetNeutralForegroundColor(registry);
        if (!name.Prefix().empty()) text += Colored(neutral, HtmlContentProvider::Escape(name.Prefix() + u":"));
        const ui::UIColor maroon(platform::Color{0xFF, 0x80, 0, 0});
        auto type = registry->GetClassificationType(u"XmlName");
        // Names get the colour that the registry has for XmlName, with maroon to fall back on.
        text += Colored(HtmlContentProvider::ResolveForegroundColor(registry, type, maroon),
                        HtmlContentProvider::Escape(name.LocalName()));
    }

    base::Ref<editor::HighlightingStyleRegistry> registry;
    std::u16string text;
};

}  // namespace

// The keys place this provider after those for collapsed regions and squiggles.
XmlQuickInfoProvider::XmlQuickInfoProvider()
    : QuickInfoProvider(
          u"XML", {{u"CollapsedRegion", text::OrderPlacement::After}, {u"SquiggleTag", text::OrderPlacement::After}}) {}

base::Value XmlQuickInfoProvider::GetContext(editor::EditorView& view, int32_t offset) {
    auto context = XmlContextFactory::CreateContext({view.CurrentSnapshot(), offset});
    // The factory also describes places that are not names, and names of no length. Those give an
    // empty value, so no tip comes up for them.
    bool isName = context && context->targetElement && context->initializationRange.Length() > 0 &&
                  (context->type == XmlContextType::StartTagName || context->type == XmlContextType::StartTagAttributeName);
    return isName ? base::Value(*std::move(context)) : base::Value();
}

bool XmlQuickInfoProvider::Open(editor::EditorView& view, const XmlContext& context) {
    auto session = base::Make<editor::QuickInfoSession>();
    session->SetContext(base::Value(context));
    // The service is optional, so this may be null, which Describe allows for.
    auto schemas = view.Corvanta().Document()->Language()->GetService<XmlSchemaResolver>();
    session->SetContent(base::Value(HtmlContentProvider(Markup(view).Describe(context, schemas.get())).GetContent()));
    session->Open(view, context.initializationRange.TextRange());
    // Asks the session itself, since opening it need not succeed.
    return session->IsOpen();
}

}  // namespace veltramond::languages::xml
