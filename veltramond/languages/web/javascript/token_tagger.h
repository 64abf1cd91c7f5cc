#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/tagging/token_tagger.h"

namespace veltramond::languages::javascript {

/// The kinds of text in JavaScript and JSON. Those that the registry lacks get a style there.
struct JavaScriptClassificationTypes {
    using Type = base::Ref<text::IClassificationType>;

    explicit JavaScriptClassificationTypes(
        editor::HighlightingStyleRegistry& registry = *editor::AmbientHighlightingStyleRegistry::Instance());

    Type comment, identifier, jsonPropertyName, keyword, number, operators, string;
};

/// Gives the shared tokens their colours.
class JavaScriptTokenTagger final : public text::TokenTagger {
    CLASS(JavaScriptTokenTagger, text::TokenTagger)
public:
    JavaScriptTokenTagger(const base::Ref<text::CodeDocument>& document, JavaScriptClassificationTypes types)
        : TokenTagger(document), types(std::move(types)) {}

protected:
    base::Ref<text::IClassificationType> ClassifyToken(const text::Token& token) const override;

private:
    JavaScriptClassificationTypes types;
};

}  // namespace veltramond::languages::javascript
