/*
 * Sorts Python tokens into the kinds of text that the editor colours. The constructor of the types
 * fetches each kind from the registry under its key, and the tagger then maps the id of a token to
 * one of them. Ids that it does not know go to the base class.
 */
#include "veltramond/languages/python/syntax/token_tagger.h"

#include "veltramond/languages/python/syntax/token_ids.h"

namespace veltramond::languages::python {

PythonClassificationTypes::PythonClassificationTypes(editor::HighlightingStyleRegistry& registry) {
    auto find = [&](std::u16string_view key, std::u16string_view description, std::optional<uint32_t> color) {
        std::optional<platform::Color> foreground;
        // Without a colour the style is made with no foreground of its own.
        if (color) foreground = platform::Color::FromArgb(*color);
        return registry.GetOrRegister(key, description, base::Make<editor::HighlightingStyle>(foreground));
    };
    comment = find(u"Comment", u"Comment", 0xFF008000);
    identifier = find(u"Identifier", u"Identifier", std::nullopt);
    keyword = find(u"Keyword", u"Keyword", 0xFF0000FF);
    number = find(u"Number", u"Number", std::nullopt);
    operators = find(u"Operator", u"Operator", std::nullopt);
    pythonSystemIdentifier = find(u"PythonSystemIdentifier", u"Python System Identifier", 0xFF800080);
    string = find(u"String", u"String", 0xFF800000);
}

base::Ref<text::IClassificationType> PythonTokenTagger::ClassifyToken(const text::Token& token) const {
    int32_t id = token.Id();
    if (id == PythonTokenId::Identifier) return types.identifier;
    if (id == PythonTokenId::SystemIdentifier) return types.pythonSystemIdentifier;
    if (id == PythonTokenId::CommentSingleLine) return types.comment;
    if (PythonTokenId::IsKeywordClassificationType(id)) return types.keyword;
    // This takes in the signs around code in a formatted string, such as FormattedCodeStart and
    // FormattedCodeConversion. The code between them has tokens of its own and is coloured like
    // other code.
    if (PythonTokenId::IsStringClassificationType(id)) return types.string;
    if (PythonTokenId::IsNumberClassificationType(id)) return types.number;
    return TokenTagger::ClassifyToken(token);
}

}  // namespace veltramond::languages::python
