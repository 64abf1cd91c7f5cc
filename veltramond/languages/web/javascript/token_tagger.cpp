/*
 * Maps the ids of tokens to the kinds of text that the editor colours. The constructor asks the
 * registry for each kind by its key and hands over a style to go with it; ClassifyToken then picks
 * a kind by the token's id, with the range tests of JavaScriptTokenId where a whole group shares
 * one. What no test takes, such as a bracket, goes to the base class.
 */
#include "veltramond/languages/web/javascript/token_tagger.h"

#include "veltramond/languages/web/javascript/token_ids.h"

namespace veltramond::languages::javascript {

using base::Make;

JavaScriptClassificationTypes::JavaScriptClassificationTypes(editor::HighlightingStyleRegistry& registry) {
    // Without a colour the foreground stays empty, so the style names none instead of naming
    // black.
    auto find = [&](std::u16string_view key, std::u16string_view description, std::optional<uint32_t> color) {
        std::optional<platform::Color> foreground;
        if (color) foreground = platform::Color::FromArgb(*color);
        return registry.GetOrRegister(key, description, Make<editor::HighlightingStyle>(foreground));
    };
    comment = find(u"Comment", u"Comment", 0xFF008000);
    identifier = find(u"Identifier", u"Identifier", std::nullopt);
    jsonPropertyName = find(u"JsonPropertyName", u"JSON Property Name", 0xFF2E75B6);
    keyword = find(u"Keyword", u"Keyword", 0xFF0000FF);
    number = find(u"Number", u"Number", std::nullopt);
    operators = find(u"Operator", u"Operator", std::nullopt);
    string = find(u"String", u"String", 0xFF800000);
}

base::Ref<text::IClassificationType> JavaScriptTokenTagger::ClassifyToken(const text::Token& token) const {
    int32_t id = token.Id();
    if (id == JavaScriptTokenId::Identifier || id == JavaScriptTokenId::PrivateName) return types.identifier;
    if (id == JavaScriptTokenId::JsonPropertyNameDoubleQuoteString) return types.jsonPropertyName;
    if (JavaScriptTokenId::IsKeywordClassificationType(id)) return types.keyword;
    if (JavaScriptTokenId::IsCommentClassificationType(id)) return types.comment;
    // IsStringClassificationType leaves out the signs around code in a template; adding them here
    // gives them the look of the text they interrupt.
    bool isInText = id == JavaScriptTokenId::TemplateCodeStart || id == JavaScriptTokenId::TemplateCodeEnd;
    if (JavaScriptTokenId::IsStringClassificationType(id) || isInText) return types.string;
    if (JavaScriptTokenId::IsNumberClassificationType(id)) return types.number;
    return TokenTagger::ClassifyToken(token);
}

}  // namespace veltramond::languages::javascript
