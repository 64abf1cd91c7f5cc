#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/text/model/text_version_range.h"

#include <cstdint>
#include <optional>

namespace veltramond::text {
class TextSnapshot;
class TextSnapshotOffset;
class TextSnapshotReader;
}  // namespace veltramond::text

namespace veltramond::editor {

/// A service of a language that closes brackets and quotes while they are typed. As long as the caret stays between the two,
/// whoever types the closing one steps over it, and a backspace takes both away.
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

private:
    struct Kind;
    class OpenPairs;
    class StepOverAction;

    static const Kind Kinds[];
    static Ref<OpenPairs> OpenPairsOf(EditorView& view);

    /// Whether a closing delimiter that came by itself is right behind the caret.
    static bool IsAtKnownEnd(EditorView& view, const Kind& kind);
    /// The same for one that waits behind white space, when another one was typed at an offset: that goes, and the caret
    /// comes there. Answers whether it did.
    static bool GoToKnownEnd(EditorView& view, int32_t offset, const Kind& kind);
    void Complete(EditorView& view, const text::TextSnapshotOffset& opened, const Kind& kind) const;
    bool CanComplete(EditorView& view, const Ref<text::TextSnapshot>& snapshot, int32_t offset, const Kind& kind) const;

    Settings settings;
};

}  // namespace veltramond::editor
