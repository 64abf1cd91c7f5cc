/*
 * Shows a popup for the name of an element or attribute in a start tag. GetContext turns an offset
 * into a context, or into an empty value where no such name stands. Open then renders the context
 * as HTML and opens a session on the range of the name.
 */
#include "veltramond/languages/web/xml/xml_quick_info_provider.h"

#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/web/xml/xml_schema_resolver.h"
#include "veltramond/languages/web/xml/xml_tip_markup.h"

namespace veltramond::languages::xml {
XmlQuickInfoProvider::XmlQuickInfoProvider()
    : QuickInfoProvider(
          u"XML", {{u"CollapsedRegion", text::OrderPlacement::After}, {u"SquiggleTag", text::OrderPlacement::After}}) {}

base::Value XmlQuickInfoProvider::GetContext(editor::EditorView& view, int32_t offset) {
    auto context = XmlContextFactory::CreateContext({view.CurrentSnapshot(), offset});
    // Worked out before the context is moved from below. An empty range is refused, as Open
    // attaches the session to it.
    bool isName = context && context->targetElement && context->initializationRange.Length() > 0 &&
                  (context->type == XmlContextType::StartTagName || context->type == XmlContextType::StartTagAttributeName);
    return isName ? base::Value(*std::move(context)) : base::Value();
}

bool XmlQuickInfoProvider::Open(editor::EditorView& view, const XmlContext& context) {
    auto session = base::Make<editor::QuickInfoSession>();
    session->SetContext(base::Value(context));
    // The schemas come from the language of the document, styles and font from the view, so the
    // markup has to be made anew for the view it opens in.
    auto schemas = view.Corvanta().Document()->Language()->GetService<XmlSchemaResolver>();
    std::u16string markup = XmlTipMarkup(view.ReadableStyles(), view.DefaultFont().family).Describe(context, schemas.get());
    session->SetContent(base::Value(editor::HtmlContentProvider(std::move(markup)).GetContent()));
    session->Open(view, context.initializationRange.TextRange());
    return session->IsOpen();
}

}  // namespace veltramond::languages::xml
