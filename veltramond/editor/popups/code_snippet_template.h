#pragma once

#include "veltramond/editor/popups/code_snippet.h"
#include "veltramond/text/model/text_range.h"

#include <string>
#include <vector>

namespace veltramond::editor {

/// A snippet as it goes into a text: its code without the marks, and where they were.
struct CodeSnippetTemplate {
    struct Settings {
        /// What each line but the first begins with.
        std::u16string indentText;
        std::u16string selectedText;
        /// Of a document that has no tabs; 0 keeps them.
        int32_t blanksForTab = 0;
        /// Whether the selected text takes over the indent of its mark.
        bool isAutoIndentEnabled = true;
    };
    struct Field {
        text::TextRange range;
        CodeSnippetDeclaration declaration;
        /// Whether the same field stands further up already.
        bool isDependent;
    };

    CodeSnippetTemplate(const CodeSnippet& snippet, const Settings& settings);

    std::u16string text;
    /// In the order of the text.
    std::vector<Field> fields;
    /// Where the caret goes at the end; -1 when the snippet does not say.
    int32_t endOffset = -1;

private:
    void AddField(const CodeSnippetDeclaration& declaration, std::u16string_view mark);
    void AddSelectedText(const Settings& settings);
};

}  // namespace veltramond::editor
