#pragma once

#include "veltramond/editor/popups/quick_info_provider.h"
#include "veltramond/languages/web/xml/xml_context.h"

namespace veltramond::languages::xml {

/// Says of the name of an element or an attribute which namespace it is of, and which elements it is in.
class XmlQuickInfoProvider final : public editor::QuickInfoProvider<XmlContext> {
    CLASS(XmlQuickInfoProvider, editor::QuickInfoProvider<XmlContext>)
public:
    XmlQuickInfoProvider();

    using QuickInfoProviderBase::GetContext;
    /// Only names in start tags have one.
    base::Value GetContext(editor::EditorView& view, int32_t offset) override;

protected:
    bool Open(editor::EditorView& view, const XmlContext& context) override;
};

}  // namespace veltramond::languages::xml
