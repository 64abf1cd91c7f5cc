#pragma once

#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/lexing/lexers/token.h"

#include <optional>

namespace veltramond::text {
class TextChange;
}

namespace veltramond::editor {

/// Indents new lines like those before. Enter between two braces that stand side by side opens a line between them, which is
/// indented further.
class DelimiterIndentProvider : public Object, public IIndentProvider, public IEditorDocumentTextChangeEventSink {
    CLASS(DelimiterIndentProvider, Object)
public:
    /// With a token id, a brace must be such a token.
    struct Settings {
        bool canAutoIndentCurlyBraces = false;
        bool canAutoIndentSquareBraces = false;
        bool canAutoIndentParentheses = false;
        std::optional<int32_t> openCurlyBraceTokenId = std::nullopt;
        std::optional<int32_t> closeCurlyBraceTokenId = std::nullopt;
        std::optional<int32_t> openSquareBraceTokenId = std::nullopt;
        std::optional<int32_t> closeSquareBraceTokenId = std::nullopt;
        std::optional<int32_t> openParenthesisTokenId = std::nullopt;
        std::optional<int32_t> closeParenthesisTokenId = std::nullopt;
        /// How far the closing brace stands in from the line with the opening one.
        int32_t closeDelimiterIndentLevel = 0;
    };
    explicit DelimiterIndentProvider(const Settings& settings) : settings(settings) {}

    IndentMode Mode() const override { return IndentMode::Block; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset&, int32_t defaultAmount) override { return defaultAmount; }
    void NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) override;

protected:
    /// Without a token when the text has none there.
    virtual bool IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const;
    virtual bool IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const;

private:
    bool IsEnterBetweenDelimiters(const text::TextChange& change) const;
    bool Indent(const text::TextChange& enter) const;

    Settings settings;
};

}  // namespace veltramond::editor
