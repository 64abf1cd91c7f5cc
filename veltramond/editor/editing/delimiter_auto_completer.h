#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/lexing/lexers/token.h"

#include <cstdint>
#include <optional>

namespace veltramond::text {
class TextSnapshot;
class TextSnapshotOffset;
class TextSnapshotReader;
}  // namespace veltramond::text

namespace veltramond::editor {

/// A service of a language that closes brackets and quotes while they are typed, at one caret. As long as that stays between
/// the two, whoever types the closing one has typed the only one, and a backspace takes both away.
class DelimiterAutoCompleter : public Object,
                               public IEditorViewTextInputEventSink,
                               public IEditorDocumentTextChangeEventSink,
                               public IEditorViewSelectionChangeEventSink {
    CLASS(DelimiterAutoCompleter, Object)
public:
    /// What is closed. With a token id, an opening delimiter must be such a token.
    struct Settings {
        bool canCompleteAngleBraces = false;
        bool canCompleteCurlyBraces = true;
        bool canCompleteDoubleQuotes = true;
        bool canCompleteParentheses = true;
        bool canCompleteSingleQuotes = false;
        bool canCompleteSquareBraces = true;
        std::optional<int32_t> openAngleBraceTokenId = std::nullopt;
        std::optional<int32_t> openCurlyBraceTokenId = std::nullopt;
        std::optional<int32_t> openDoubleQuoteTokenId = std::nullopt;
        std::optional<int32_t> openParenthesisTokenId = std::nullopt;
        std::optional<int32_t> openSingleQuoteTokenId = std::nullopt;
        std::optional<int32_t> openSquareBraceTokenId = std::nullopt;
    };
    explicit DelimiterAutoCompleter(const Settings& settings) : settings(settings) {}
    DelimiterAutoCompleter() : DelimiterAutoCompleter(Settings()) {}

    void NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) override;
    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) override;

protected:
    /// Whether the delimiter that ends at the reader opens something here, and is no part of a comment or a text.
    virtual bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const;
    virtual bool IsValidStartDelimiter(const text::Token& token, char16_t startDelimiter) const;
    /// Whether a backslash takes the next quote with it. Only asked for texts that are one token with their quotes.
    virtual bool HasEscapes(const text::Token& /*text*/) const { return true; }

private:
    struct Kind;
    class OpenPairs;
    class StepOverAction;

    static const Kind Kinds[];
    static Ref<OpenPairs> OpenPairsOf(EditorView& view);

    /// Whether a closing delimiter that came by itself is right behind the caret.
    static bool IsAtKnownEnd(EditorView& view, const Kind& kind);
    /// A bracket that somebody has typed at an offset takes the place of the one that came by itself, if only blanks and
    /// line ends lie between.
    static void ReplaceKnownEnd(EditorView& view, int32_t offset, const Kind& kind, bool isExpected);
    static void ExpectEnd(EditorView& view, const Kind& kind);
    void Complete(EditorView& view, const text::TextSnapshotOffset& opened, const Kind& kind) const;
    bool CanComplete(EditorView& view, const Ref<text::TextSnapshot>& snapshot, int32_t offset, const Kind& kind) const;

    Settings settings;
};

}  // namespace veltramond::editor
