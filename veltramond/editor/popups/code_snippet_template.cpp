#include "veltramond/editor/popups/code_snippet_template.h"

#include <algorithm>

namespace veltramond::editor {

/// The code with line feeds, without tabs where there are to be none, and with the indent of its place.
static std::u16string ScrubCode(const std::u16string& code, const CodeSnippetTemplate::Settings& settings) {
    std::u16string scrubbed;
    for (size_t i = 0; i < code.size(); ++i) {
        bool isLineBreak = code[i] == u'\r' || code[i] == u'\n';
        if (code[i] == u'\r' && i + 1 < code.size() && code[i + 1] == u'\n') ++i;
        if (isLineBreak) {
            scrubbed += u'\n' + settings.indentText;
        } else if (code[i] == u'\t' && settings.blanksForTab > 0) {
            scrubbed.append(static_cast<size_t>(settings.blanksForTab), u' ');
        } else {
            scrubbed += code[i];
        }
    }
    return scrubbed;
}

CodeSnippetTemplate::CodeSnippetTemplate(const CodeSnippet& snippet, const Settings& settings) {
    std::u16string delimiter(snippet.Delimiter());
    std::u16string endMark = delimiter + u"end" + delimiter;
    std::u16string selectedMark = delimiter + u"selected" + delimiter;
    auto markOf = [&](const CodeSnippetDeclaration& declaration) { return delimiter + declaration.id + delimiter; };
    auto findField = [&](std::u16string_view rest) {
        return std::ranges::find_if(snippet.declarations, [&](const auto& declaration) {
            return !declaration.id.empty() && rest.starts_with(markOf(declaration));
        });
    };

    std::u16string code = ScrubCode(snippet.codeText, settings);
    std::u16string_view rest = code;
    while (!rest.empty()) {
        size_t length = 1;
        if (!rest.starts_with(delimiter)) {
            text += rest[0];
        } else if (endOffset < 0 && rest.starts_with(endMark)) {
            endOffset = static_cast<int32_t>(text.size());
            length = endMark.size();
        } else if (auto field = findField(rest); field != snippet.declarations.end()) {
            length = markOf(*field).size();
            AddField(*field, rest.substr(0, length));
        } else if (rest.starts_with(selectedMark)) {
            AddSelectedText(settings);
            length = selectedMark.size();
        } else {
            // Twice, it stands for itself; but a field may begin with the second one.
            auto next = rest.substr(delimiter.size());
            bool isDoubled = next.starts_with(delimiter) && findField(next) == snippet.declarations.end();
            text += delimiter;
            length = delimiter.size() * (isDoubled ? 2 : 1);
        }
        rest.remove_prefix(length);
    }
}

void CodeSnippetTemplate::AddField(const CodeSnippetDeclaration& declaration, std::u16string_view mark) {
    auto start = static_cast<int32_t>(text.size());
    text += declaration.defaultText.empty() ? mark : declaration.defaultText;
    bool isDependent = std::ranges::any_of(fields, [&](const auto& each) { return each.declaration.id == declaration.id; });
    fields.push_back({{start, static_cast<int32_t>(text.size())}, declaration, isDependent});
}

void CodeSnippetTemplate::AddSelectedText(const Settings& settings) {
    size_t lineStart = text.rfind(u'\n') + 1;  // 0 in the first line
    std::u16string indent = text.substr(lineStart);
    bool isIndent = indent.find_first_not_of(u" \t") == indent.npos;
    if (!isIndent || !settings.isAutoIndentEnabled) indent.clear();
    // The text has the indent of its place already.
    if (indent.starts_with(settings.indentText)) indent.erase(0, settings.indentText.size());
    for (char16_t character : settings.selectedText) {
        text += character;
        if (character == u'\n') text += indent;
    }
}

}  // namespace veltramond::editor
