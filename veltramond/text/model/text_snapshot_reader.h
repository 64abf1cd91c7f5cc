#pragma once

#include "veltramond/base/task.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/lexing/lexers/token_set.h"
#include "veltramond/text/model/text_snapshot.h"

#include <functional>
#include <initializer_list>
#include <optional>
#include <string_view>
#include <vector>

namespace veltramond::text {

class IWordBreakFinder;

enum class TextScanDirection { Forward = 0, Backward = 1 };

/// How much text a reader has lexed at a time.
struct TextSnapshotReaderOptions {
    int32_t defaultTokenLoadBufferLength = 700;
    /// For the first time, when one token may be all that is wanted.
    int32_t initialTokenLoadBufferLength = 100;
    /// Where the reader will mostly go from its first offset.
    std::optional<TextScanDirection> primaryScanDirection;
};

/// A cursor over a snapshot that knows characters, words, lines and tokens, for whatever reasons about code around a place:
/// indentation, completion, brackets. The text around the cursor is lexed on demand, a window at a time; in a document
/// without lexer there simply are no tokens. A reader belongs to one thread, and its tokens are valid as long as the reader.
/// In front of a user, text that was never lexed has no tokens yet: await WhenLexed first.
class TextSnapshotReader {
public:
    /// The offset is clamped to the text.
    TextSnapshotReader(base::Ref<TextSnapshot> snapshot, int32_t offset);

    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }
    ITextBufferReader& BufferReader() { return bufferReader; }
    TextSnapshotReaderOptions& Options() { return options; }
    /// The language at the cursor: the document's, or a child language inside it. Null when the document has none.
    base::Ref<SyntaxLanguage> Language();

    // The cursor.
    int32_t Offset() const { return bufferReader.Offset(); }
    void SetOffset(int32_t value) { bufferReader.SetOffset(value); }
    int32_t Length() const { return bufferReader.Length(); }
    TextPosition Position() const { return bufferReader.Position(); }
    bool IsAtSnapshotStart() const { return bufferReader.IsAtStart(); }
    bool IsAtSnapshotEnd() const { return bufferReader.IsAtEnd(); }

    // Characters; the null character where there is none. Character() is the one that ReadCharacter would read.
    char16_t Character() const { return bufferReader.Peek(); }
    char16_t PeekCharacterReverse() const { return bufferReader.PeekReverse(); }
    char16_t ReadCharacter() { return bufferReader.Read(); }
    char16_t ReadCharacterReverse() { return bufferReader.ReadReverse(); }
    bool IsCharacterLineTerminator() const { return Character() == u'\n'; }
    bool IsCharacterWhitespace() const;

    // Text; shorter than asked for where the snapshot ends.
    std::u16string PeekText(int32_t maxCharCount) const;
    std::u16string PeekTextReverse(int32_t maxCharCount) const;
    std::u16string ReadTextReverse(int32_t maxCharCount);

    // Lines.
    TextSnapshotLine SnapshotLine() const;
    bool IsAtSnapshotLineStart() const { return IsAtSnapshotStart() || PeekCharacterReverse() == u'\n'; }
    bool IsAtSnapshotLineEnd() const { return IsAtSnapshotEnd() || Character() == u'\n'; }
    void GoToCurrentSnapshotLineStart();
    void GoToNextSnapshotLineStart();
    void GoToPreviousSnapshotLineEnd();

    // Words, as the document's language sees them. Each answers whether the cursor reached one.
    bool GoToCurrentWordStart();
    bool GoToCurrentWordEnd();
    bool GoToNextWordStart();
    bool GoToPreviousWordStart();

    // The token at the cursor.
    std::optional<text::Token> Token();
    std::optional<std::u16string> TokenText();
    bool IsAtTokenStart();
    void GoToCurrentTokenStart();

    // Reading tokens. Where there is none, one character is read.
    std::optional<text::Token> ReadToken();
    /// Moves to the start of the token before the current one.
    std::optional<text::Token> ReadTokenReverse();
    std::optional<text::Token> PeekTokenReverse();

    // Going from token to token. Each answers whether it arrived at one; else the cursor is at the end, or the start.
    using TokenPredicate = std::function<bool(const text::Token&)>;
    using TokenIds = std::initializer_list<int32_t>;
    bool GoToNextToken() { return StepForward() != nullptr; }
    bool GoToNextToken(const TokenPredicate& predicate);
    bool GoToNextTokenWithId(int32_t id) { return GoToNextTokenWithId(TokenIds{id}); }
    bool GoToNextTokenWithId(TokenIds ids);
    bool GoToNextTokenWithKey(std::initializer_list<std::u16string_view> keys);
    bool GoToPreviousToken() { return StepBack() != nullptr; }
    bool GoToPreviousToken(int32_t count);
    bool GoToPreviousToken(const TokenPredicate& predicate);
    bool GoToPreviousTokenWithId(int32_t id) { return GoToPreviousTokenWithId(TokenIds{id}); }
    bool GoToPreviousTokenWithId(TokenIds ids);
    /// From a closing bracket to its partner: the nesting id is that of the closing bracket, the target id that of the
    /// opening.
    bool GoToPreviousMatchingTokenById(int32_t nestingId, int32_t targetId);

private:
    /// The token at the cursor, or null. Valid until the cursor has moved to another window.
    const text::Token* Current();
    const text::Token* StepForward();
    const text::Token* StepBack();
    const IWordBreakFinder& WordBreakFinder();
    bool GoToWordOffset(int32_t offset);

    /// Moves one character on, or over all of a window without tokens.
    void PassTokenlessText(TextScanDirection direction);
    void SelectWindow(int32_t offset);
    TokenSet LoadFirstWindow(int32_t offset) const;
    TokenSet LoadNextWindow(int32_t offset) const;
    TokenSet LoadWindow(TextRange range, const base::Ref<IncrementalParseContext>& parseContext) const;

    base::Ref<TextSnapshot> snapshot;
    StringTreeWalker bufferReader;
    TextSnapshotReaderOptions options;

    // The windows with tokens: the one at the cursor, and the one that was left last, so that going to and fro loads
    // nothing.
    std::optional<TokenSet> currentWindow;
    std::optional<TokenSet> priorWindow;
    /// What the tokens of all windows so far point into: one object, unless the lexer is changed meanwhile.
    std::vector<base::Ref<const base::Object>> tokenOwners;
    int32_t currentTokenIndex = -1;
    int32_t lastSyncedOffset = -1;

    base::Ref<IWordBreakFinder> wordBreakFinder;
    std::optional<MergableLexerCoordinator::LanguageMappings> lexerLanguages;
};

/// Comes when new readers find all tokens up to an offset; at once when they do already.
base::Task<> WhenLexed(const TextSnapshotOffset& offset);

}  // namespace veltramond::text
