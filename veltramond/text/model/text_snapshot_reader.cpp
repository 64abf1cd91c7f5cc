/*
 * Moves one cursor over a snapshot by character, line, word or token; its offset lives in the
 * buffer reader alone. Setting the offset touches no token state: Current() compares it with
 * lastSyncedOffset and, when they differ, selects a window of tokens and looks up the token there.
 * A window is reused if the current or the prior one covers the offset, and otherwise comes from
 * the tagger found on the document. The methods that step over tokens go through StepForward() and
 * StepBack(), which jump over empty windows as a whole.
 */
#include "veltramond/text/model/text_snapshot_reader.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/word_break_finder.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

namespace {

constexpr int32_t MinimumTokenLoadBufferLength = 50;
/// A few milliseconds of work.
constexpr int32_t MostToLexThrough = 256 * 1024;

base::Ref<CodeDocument> CodeDocumentOf(const TextSnapshot& snapshot) {
    return base::As<CodeDocument>(snapshot.Document());
}

base::Ref<Tagger> TokenTaggerOf(const TextSnapshot& snapshot) {
    auto document = CodeDocumentOf(snapshot);
    auto tagger = document ? document->Properties().TryGetValue<base::Ref<Tagger>>(TokenTaggerKey()) : std::nullopt;
    return tagger.value_or(nullptr);
}

/// The tokens of a tagger that no lexer stands behind.
TokenSet ReadTags(ITagger<ITokenTag>& tagger, const TextSnapshotRange& range) {
    // Each tag keeps its token valid.
    struct Tags final : base::Object {
        std::vector<base::Ref<ITokenTag>> all;
    };
    // Becomes the owner of the token set. The reader keeps each owner, so tokens it has handed out
    // outlive their window.
    auto tags = base::Make<Tags>();
    std::vector<Token> tokens;
    auto add = [&](const TagSnapshotRange<ITokenTag>& found) {
        tags->all.push_back(found.tag);
        Token& token = tokens.emplace_back(found.tag->Token());
        token.SetStartOffset(found.snapshotRange.StartOffset());
        token.SetLength(found.snapshotRange.Length());
        return true;
    };
    tagger.GetTags({NormalizedTextSnapshotRangeCollection(range)}, add);
    std::ranges::sort(tokens, {}, &Token::StartOffset);
    return {range.TextRange(), std::move(tokens), tags};
}

void CheckCount(int32_t maxCharCount) {
    if (maxCharCount < 0) throw base::ArgumentOutOfRangeException(u"maxCharCount");
}

}  // namespace

// The parameter is moved from by the time the buffer reader is made, hence this->snapshot. That
// needs snapshot declared before bufferReader.
TextSnapshotReader::TextSnapshotReader(base::Ref<TextSnapshot> snapshot, int32_t offset)
    : snapshot(std::move(snapshot)), bufferReader(this->snapshot->GetBufferReader(offset)) {}

base::Ref<SyntaxLanguage> TextSnapshotReader::Language() {
    auto document = CodeDocumentOf(*snapshot);
    if (!document) return nullptr;
    auto language = document->Language();
    const text::Token* token = Current();
    if (!token || !token->Lexer()) return language;
    if (!lexerLanguages) lexerLanguages = MergableLexerCoordinator::GetChildLexerLanguageMappings(language);
    auto child = lexerLanguages->find(token->Lexer());
    return child == lexerLanguages->end() ? language : child->second;
}

bool TextSnapshotReader::IsCharacterWhitespace() const {
    return base::IsWhiteSpace(Character());
}

// Text.

std::u16string TextSnapshotReader::PeekText(int32_t maxCharCount) const {
    CheckCount(maxCharCount);
    return bufferReader.GetSubstring(Offset(), std::min(maxCharCount, Length() - Offset()));
}

std::u16string TextSnapshotReader::PeekTextReverse(int32_t maxCharCount) const {
    CheckCount(maxCharCount);
    int32_t count = std::min(maxCharCount, Offset());
    return bufferReader.GetSubstring(Offset() - count, count);
}

std::u16string TextSnapshotReader::ReadTextReverse(int32_t maxCharCount) {
    auto text = PeekTextReverse(maxCharCount);
    SetOffset(Offset() - static_cast<int32_t>(text.size()));
    return text;
}

// Lines.

TextSnapshotLine TextSnapshotReader::SnapshotLine() const {
    return snapshot->Lines()[Position().line];
}

void TextSnapshotReader::GoToCurrentSnapshotLineStart() {
    SetOffset(SnapshotLine().StartOffset());
}

void TextSnapshotReader::GoToNextSnapshotLineStart() {
    // The line's end excludes its line feed, so 1 more passes it. The last line has none, and the
    // minimum keeps the cursor at the end.
    SetOffset(std::min(Length(), SnapshotLine().EndOffset() + 1));
}

void TextSnapshotReader::GoToPreviousSnapshotLineEnd() {
    SetOffset(std::max(0, SnapshotLine().StartOffset() - 1));
}

// Words.

const IWordBreakFinder& TextSnapshotReader::WordBreakFinder() {
    if (!wordBreakFinder) wordBreakFinder = WordBreakFinderOf(*snapshot);
    return *wordBreakFinder;
}

bool TextSnapshotReader::GoToWordOffset(int32_t offset) {
    // The answer is whether the cursor moves, so it has to be worked out before the offset is set.
    // If the finder returns the cursor's own place, the answer is false.
    bool hasMoved = offset != Offset();
    SetOffset(offset);
    return hasMoved;
}

bool TextSnapshotReader::GoToCurrentWordStart() {
    return GoToWordOffset(WordBreakFinder().FindCurrentWordStart({snapshot, Offset()}));
}

bool TextSnapshotReader::GoToCurrentWordEnd() {
    return GoToWordOffset(WordBreakFinder().FindCurrentWordEnd({snapshot, Offset()}));
}

bool TextSnapshotReader::GoToNextWordStart() {
    return GoToWordOffset(WordBreakFinder().FindNextWordStart({snapshot, Offset()})) && !IsAtSnapshotEnd();
}

bool TextSnapshotReader::GoToPreviousWordStart() {
    return GoToWordOffset(WordBreakFinder().FindPreviousWordStart({snapshot, Offset()}));
}

// The token at the cursor.

std::optional<text::Token> TextSnapshotReader::Token() {
    const text::Token* token = Current();
    return token ? std::optional(*token) : std::nullopt;
}

std::optional<std::u16string> TextSnapshotReader::TokenText() {
    const text::Token* token = Current();
    return token ? std::optional(snapshot->GetSubstring(token->TextRange(), LineTerminator::Newline)) : std::nullopt;
}

bool TextSnapshotReader::IsAtTokenStart() {
    const text::Token* token = Current();
    return token && token->StartOffset() == Offset();
}

void TextSnapshotReader::GoToCurrentTokenStart() {
    if (const text::Token* token = Current()) SetOffset(token->StartOffset());
}

// From token to token.

std::optional<text::Token> TextSnapshotReader::ReadToken() {
    auto token = Token();
    if (token)
        SetOffset(token->EndOffset());
    else
        ReadCharacter();
    return token;
}

std::optional<text::Token> TextSnapshotReader::ReadTokenReverse() {
    const text::Token* token = StepBack();
    return token ? std::optional(*token) : std::nullopt;
}

std::optional<text::Token> TextSnapshotReader::PeekTokenReverse() {
    int32_t offset = Offset();
    auto token = ReadTokenReverse();
    SetOffset(offset);
    return token;
}

bool TextSnapshotReader::GoToNextToken(const TokenPredicate& predicate) {
    while (!IsAtSnapshotEnd())
        if (const text::Token* token = StepForward(); token && predicate(*token)) return true;
    return false;
}

bool TextSnapshotReader::GoToNextTokenWithId(TokenIds ids) {
    return GoToNextToken([ids](const text::Token& token) { return std::ranges::find(ids, token.Id()) != ids.end(); });
}

bool TextSnapshotReader::GoToNextTokenWithKey(std::initializer_list<std::u16string_view> keys) {
    return GoToNextToken([keys](const text::Token& token) { return std::ranges::find(keys, token.Key()) != keys.end(); });
}

bool TextSnapshotReader::GoToPreviousToken(int32_t count) {
    for (; count > 0; --count)
        if (!StepBack()) return false;
    return true;
}

bool TextSnapshotReader::GoToPreviousToken(const TokenPredicate& predicate) {
    // A null does not end the search: it can also mean that the cursor stopped in text without
    // tokens, and the next step goes on from there.
    while (!IsAtSnapshotStart())
        if (const text::Token* token = StepBack(); token && predicate(*token)) return true;
    return false;
}

bool TextSnapshotReader::GoToPreviousTokenWithId(TokenIds ids) {
    return GoToPreviousToken([ids](const text::Token& token) { return std::ranges::find(ids, token.Id()) != ids.end(); });
}

bool TextSnapshotReader::GoToPreviousMatchingTokenById(int32_t nestingId, int32_t targetId) {
    // Starts at 1 for the bracket at the cursor, which is not tested itself. In (a(b)c), from the
    // last bracket, the inner closing one makes the depth 2, the inner opening one 1 and the outer
    // one 0, where the search ends.
    int32_t depth = 1;
    return GoToPreviousToken([&](const text::Token& token) {
        if (token.Id() == targetId) return --depth <= 0;
        if (token.Id() == nestingId) ++depth;
        return false;
    });
}

const text::Token* TextSnapshotReader::StepForward() {
    if (const text::Token* token = Current()) {
        SetOffset(token->EndOffset());
        if (const text::Token* next = IsAtSnapshotEnd() ? nullptr : Current()) return next;
    }
    while (!IsAtSnapshotEnd()) {
        PassTokenlessText(TextScanDirection::Forward);
        if (const text::Token* token = IsAtSnapshotEnd() ? nullptr : Current()) return token;
    }
    return nullptr;
}

const text::Token* TextSnapshotReader::StepBack() {
    if (const text::Token* token = Current()) {
        // With tokens 0 to 3 and 3 to 5 and the cursor at 4, the step goes to 2, finds the first
        // token and ends at 0. From inside the first token it ends at 0 with null.
        bool isFirst = token->StartOffset() == 0;
        SetOffset(isFirst ? 0 : token->StartOffset() - 1);
        const text::Token* previous = isFirst ? nullptr : Current();
        if (previous) SetOffset(previous->StartOffset());
        return previous;
    }
    while (!IsAtSnapshotStart()) {
        PassTokenlessText(TextScanDirection::Backward);
        if (const text::Token* token = Current()) return token;
    }
    return nullptr;
}

void TextSnapshotReader::PassTokenlessText(TextScanDirection direction) {
    // Needs a window that covers the cursor, so Current() must have run at this offset. An empty
    // window from 100 to 800 is left at 800 going forward and at 99 going back; with tokens in it,
    // the cursor moves by 1 to find the edge of the gap.
    const TextRange& range = currentWindow->TextRange();
    bool isEmpty = currentWindow->Count() == 0;
    if (direction == TextScanDirection::Forward)
        SetOffset(isEmpty ? range.LastOffset() : Offset() + 1);
    else
        SetOffset(isEmpty ? std::max(0, range.FirstOffset() - 1) : Offset() - 1);
}

// Windows with tokens.

const text::Token* TextSnapshotReader::Current() {
    if (Offset() != lastSyncedOffset) {
        lastSyncedOffset = Offset();
        SelectWindow(Offset());
        currentTokenIndex = currentWindow ? currentWindow->IndexOf(Offset(), currentTokenIndex) : -1;
    }
    return currentTokenIndex >= 0 ? &(*currentWindow)[currentTokenIndex] : nullptr;
}

void TextSnapshotReader::SelectWindow(int32_t offset) {
    auto covers = [&](const std::optional<TokenSet>& window) {
        if (!window) return false;
        const TextRange& range = window->TextRange();
        // A range excludes its end, so without the second test no window would cover the end of
        // the snapshot and each move there would load again.
        return range.Contains(offset) || (offset == Length() && offset == range.LastOffset());
    };
    if (covers(currentWindow)) return;
    if (covers(priorWindow)) {
        std::swap(currentWindow, priorWindow);
        return;
    }
    auto window = currentWindow ? LoadNextWindow(offset) : LoadFirstWindow(offset);
    if (window.Owner() && (tokenOwners.empty() || tokenOwners.back() != window.Owner()))
        tokenOwners.push_back(window.Owner());
    priorWindow = std::exchange(currentWindow, std::move(window));
}

TokenSet TextSnapshotReader::LoadFirstWindow(int32_t offset) const {
    // For a length of 100 at offset 1000 this asks for 950 to 1050, or 900 to 1001 going back,
    // where the extra 1 takes in the cursor's own character, or 1000 to 1100 going forward.
    // LoadWindow() trims what lies outside the text.
    int32_t length = std::max(MinimumTokenLoadBufferLength, options.initialTokenLoadBufferLength);
    if (!options.primaryScanDirection) return LoadWindow({offset - length / 2, offset + length / 2}, nullptr);
    if (options.primaryScanDirection == TextScanDirection::Backward)
        return LoadWindow({offset - length, offset + 1}, nullptr);
    return LoadWindow({offset, offset + length}, nullptr);
}

TokenSet TextSnapshotReader::LoadNextWindow(int32_t offset) const {
    // Most of the window lies in the direction of travel.
    int32_t length = std::max(MinimumTokenLoadBufferLength, options.defaultTokenLoadBufferLength);
    // With the default 700 this is 595 ahead and 105 behind: at offset 2000, 1895 to 2595 going
    // forward and 1405 to 2105 going back.
    int32_t ahead = length * 85 / 100;
    int32_t behind = length * 15 / 100;
    if (offset < currentWindow->TextRange().FirstOffset()) return LoadWindow({offset - ahead, offset + behind}, nullptr);

    const TextRange window(offset - behind, offset + ahead);
    const auto& context = currentWindow->ParseContext();
    if (!context) return LoadWindow(window, nullptr);

    // The lexer goes on where it stopped. From far away, that is worth it only for text that it has never seen.
    int32_t distance = offset - context->Offset();
    // If lexing stopped at 3000 and the cursor is at 9000, a fresh window is tried first. Only
    // when it has no tokens and the gap is at most 262144 does the load go on from the context.
    if (distance > length) {
        auto tokens = LoadWindow(window, nullptr);
        if (tokens.Count() > 0 || distance > MostToLexThrough) return tokens;
    }
    // Text before the context is not asked for again, since the context holds the state from its
    // offset on: stopped at 2000 with the cursor at 2050, the window is 2000 to 2645, not 1945 to
    // 2645.
    return LoadWindow({std::max(window.startOffset, context->Offset()), window.endOffset}, context);
}

TokenSet TextSnapshotReader::LoadWindow(TextRange range, const base::Ref<IncrementalParseContext>& parseContext) const {
    range = {std::max(range.startOffset, 0), std::min(range.endOffset, Length())};
    auto tagger = TokenTaggerOf(*snapshot);
    auto lexing = base::As<TokenTagger>(tagger);
    auto source = base::As<ITagger<ITokenTag>>(tagger);
    // The whole snapshot counts as one empty window, so a token search crosses it in a single
    // step.
    if (!source) return {snapshot->TextRange(), {}};
    auto tokens = lexing ? lexing->GetTokens({snapshot, range}, parseContext).tokens : ReadTags(*source, {snapshot, range});
    // Keeps the requested range, so the cursor can jump exactly over what was looked at. It has no
    // parse context, and the next window then starts without one.
    if (tokens.Count() == 0) return {range, {}};
    return tokens;
}

base::Task<> WhenLexed(const TextSnapshotOffset& offset) {
    // Tokens that do not come from a lexing tagger are read directly, so there is nothing to wait
    // for. The offset must have a snapshot.
    auto tagger = base::As<TokenTagger>(TokenTaggerOf(*offset.Snapshot()));
    return tagger ? tagger->WhenLexed(offset) : base::CompletedTask();
}

}  // namespace veltramond::text
