#pragma once

#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::json {

/// JSON with all that the editor does for it. One object serves all documents.
class JsonSyntaxLanguage final : public text::SyntaxLanguage {
    CLASS(JsonSyntaxLanguage, text::SyntaxLanguage)
public:
    JsonSyntaxLanguage();
};

}  // namespace veltramond::languages::json
