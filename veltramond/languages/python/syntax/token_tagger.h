#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/tagging/token_tagger.h"

namespace veltramond::languages::python {

/// The kinds of text in Python. Those that the registry lacks get a style there.
struct PythonClassificationTypes {
    using Type = base::Ref<text::IClassificationType>;

    explicit PythonClassificationTypes(
        editor::HighlightingStyleRegistry& registry = *editor::AmbientHighlightingStyleRegistry::Instance());

    Type comment, identifier, keyword, number, operators, pythonSystemIdentifier, string;
};

/// Gives the tokens their colours.
class PythonTokenTagger final : public text::TokenTagger {
    CLASS(PythonTokenTagger, text::TokenTagger)
public:
    PythonTokenTagger(const base::Ref<text::CodeDocument>& document, PythonClassificationTypes types)
        : TokenTagger(document), types(std::move(types)) {}

protected:
    base::Ref<text::IClassificationType> ClassifyToken(const text::Token& token) const override;

private:
    PythonClassificationTypes types;
};

}  // namespace veltramond::languages::python
