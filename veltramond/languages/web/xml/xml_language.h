#pragma once

#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::xml {

/// XML: its colours, comments and indentation, and tags that close themselves. One object serves all documents.
class XmlSyntaxLanguage : public text::SyntaxLanguage {
    CLASS(XmlSyntaxLanguage, text::SyntaxLanguage)
public:
    XmlSyntaxLanguage() : SyntaxLanguage(u"XML") {}

protected:
    void OnConstructed() override;
};

}  // namespace veltramond::languages::xml
