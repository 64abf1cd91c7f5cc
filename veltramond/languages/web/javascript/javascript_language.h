#pragma once

#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::javascript {

/// JavaScript with all that the editor does for it. One object serves all documents.
class JavaScriptSyntaxLanguage final : public text::SyntaxLanguage {
    CLASS(JavaScriptSyntaxLanguage, text::SyntaxLanguage)
public:
    JavaScriptSyntaxLanguage();
};

}  // namespace veltramond::languages::javascript
