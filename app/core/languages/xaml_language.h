#pragma once

#include "veltramond/languages/web/xml/xml_language.h"

namespace veltramond::app {

/// XML whose attribute values may be markup extensions: "{Binding Name}". It shows the colours that values name.
class XamlSyntaxLanguage final : public languages::xml::XmlSyntaxLanguage {
    CLASS(XamlSyntaxLanguage, languages::xml::XmlSyntaxLanguage)
protected:
    void OnConstructed() override;
};

}  // namespace veltramond::app
