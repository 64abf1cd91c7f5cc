#include "app/core/languages/built_in_delimiters.h"

#include "app/core/languages/python_indent_provider.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/delimiter_auto_completer.h"
#include "veltramond/editor/editing/delimiter_indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace veltramond::app {
namespace {

/// What the definitions call a delimiter that stands in code, and not in a text or a comment.
struct DelimiterToken {
    char16_t delimiter;
    std::u16string_view key;
};
constexpr DelimiterToken Tokens[] = {
    {u'\'', u"CharacterStartDelimiter"},
    {u'\'', u"StringStartDelimiter"},
    {u'\'', u"AlternateStringStartDelimiter"},
    {u'\'', u"SingleQuoteStringStartDelimiter"},
    {u'"', u"StringStartDelimiter"},
    {u'"', u"PrimaryStringStartDelimiter"},
    {u'"', u"DoubleQuoteStringStartDelimiter"},
    {u'(', u"OpenParenthesis"},
    {u'[', u"OpenSquareBrace"},
    {u'[', u"SectionStartDelimiter"},
    {u'{', u"OpenCurlyBrace"},
    {u'{', u"PropertyStart"},
    {u'{', u"BeginGroupToken"},
    {u')', u"CloseParenthesis"},
    {u']', u"CloseSquareBrace"},
    {u'}', u"CloseCurlyBrace"},
    {u'}', u"PropertyEnd"},
};

bool IsDelimiter(const text::Token& token, char16_t delimiter) {
    return std::ranges::any_of(Tokens,
                               [&](const auto& each) { return each.delimiter == delimiter && each.key == token.Key(); });
}

class BuiltInDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(BuiltInDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    using DelimiterAutoCompleter::DelimiterAutoCompleter;

protected:
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override {
        bool isQuote = startDelimiter == u'\'' || startDelimiter == u'"';
        return !(isQuote && IsBehindWord(reader)) && DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
    }
    bool IsValidStartDelimiter(const text::Token& token, char16_t startDelimiter) const override {
        return IsDelimiter(token, startDelimiter);
    }

private:
    /// Whether the quote in front of the reader belongs to a word, like an apostrophe: no text begins there, whatever the
    /// unfinished code around it looks like.
    static bool IsBehindWord(const text::TextSnapshotReader& reader) {
        std::u16string before = reader.PeekTextReverse(2);
        if (before.size() < 2 || !base::IsLetterOrDigit(before[0])) return false;
        text::TextSnapshotReader word(reader.Snapshot(), reader.Offset() - 2);
        auto token = word.Token();
        return !token || token->Key() != u"StringPrefix";
    }
};

bool IsClosingBracket(const text::Token& token) {
    return IsDelimiter(token, u')') || IsDelimiter(token, u']') || IsDelimiter(token, u'}');
}

/// Where the bracket stands that another one closes at the reader's place, unless that is farther away than somebody who
/// types can wait for.
std::optional<int32_t> FindPartner(text::TextSnapshotReader& reader, char16_t closing) {
    constexpr int32_t Farthest = 100'000;
    const char16_t opening = closing == u')' ? u'(' : closing == u']' ? u'[' : u'{';
    int32_t end = std::max(0, reader.Offset() - Farthest);
    int depth = 0;
    while (reader.Offset() > end) {
        char16_t character = reader.ReadCharacterReverse();
        if (character != opening && character != closing) continue;
        auto token = reader.Token();
        if (!token || !IsDelimiter(*token, character)) continue;
        if (character == closing) ++depth;
        if (character == opening && depth-- == 0) return reader.Offset();
    }
    return std::nullopt;
}

/// Whether a new line begins in front of a line's text: then that moves down, and stays as far in as it was.
bool IsInIndent(const text::TextSnapshotLine& line, int32_t offset) {
    int32_t start = line.FirstNonWhitespaceCharacterOffset();
    return offset < start && start < line.EndOffset();
}

/// Where the code ends in front of a place: at the comment behind it on its line, if there is one.
int32_t FindCodeEnd(const text::TextSnapshotOffset& place) {
    text::TextSnapshotReader reader(place.Snapshot(), place.Offset());
    int32_t lineStart = reader.SnapshotLine().StartOffset(), end = place.Offset();
    for (auto token = reader.ReadTokenReverse(); token && token->StartOffset() >= lineStart;
         token = reader.ReadTokenReverse()) {
        std::u16string_view key = token->Key();
        if (key.ends_with(u"CommentStartDelimiter")) end = token->StartOffset();
        if (key != u"Whitespace" && key.find(u"Comment") == key.npos) return end;
    }
    return place.Offset();
}

/// Whether a line goes on with the list or the value above it, which ends with a token.
bool IsContinued(const text::TextSnapshotLine& line, const text::Token& above) {
    const auto& snapshot = *line.Snapshot();
    char16_t last = snapshot[above.EndOffset() - 1];
    if (last == u',') return true;
    int32_t start = line.FirstNonWhitespaceCharacterOffset();
    std::u16string first =
        snapshot.GetSubstring({start, std::min(start + 2, line.EndOffset())}, text::LineTerminator::Newline);
    return (first == u": " || first.starts_with(u',')) && last != u';' && last != u'{' && last != u'}';
}

/// How far in the line stands in which the code in front of a place began: brackets, comments and texts may go on over
/// several lines, and so may lists, once a brace or a semicolon ends them. The given amount within one of these.
int32_t GetStatementAmount(const text::TextSnapshotOffset& end, int32_t defaultAmount) {
    const auto& snapshot = *end.Snapshot();
    auto lines = snapshot.Lines();
    auto line = lines[lines.IndexOf(end.Offset())];
    text::TextSnapshotReader reader(end.Snapshot(), end.Offset());
    int depth = 0;
    bool hasCode = false, isEnded = end.Offset() < snapshot.Length() && snapshot[end.Offset()] == u'{';
    while (auto token = reader.ReadTokenReverse()) {
        std::u16string_view key = token->Key();
        bool isAbove = depth == 0 && token->EndOffset() <= line.StartOffset();
        bool isTooFar = token->StartOffset() < end.Offset() - languages::FarthestIndentSource;
        if (isAbove && (isTooFar || !hasCode || !isEnded)) break;
        bool isComment = key.find(u"Comment") != key.npos;
        if (key == u"Whitespace" || (isAbove && (key == u"LineTerminator" || isComment))) continue;
        if (isAbove && !IsContinued(line, *token)) break;
        if (isAbove) line = lines[lines.IndexOf(token->StartOffset())];
        bool isText = isComment || key.find(u"String") != key.npos;
        bool isWithinText = !hasCode && isText && !key.ends_with(u"EndDelimiter");
        bool isOpening = IsDelimiter(*token, u'(') || IsDelimiter(*token, u'[') || IsDelimiter(*token, u'{');
        if (isWithinText || isTooFar || (isOpening && depth-- == 0)) return defaultAmount;
        if (IsClosingBracket(*token)) ++depth;
        char16_t lastSign = snapshot[token->EndOffset() - 1];
        if (!std::exchange(hasCode, true)) isEnded |= IsDelimiter(*token, u'}') || lastSign == u';';
        if (depth == 0 && (isOpening || isText) && token->StartOffset() < line.StartOffset())
            line = lines[lines.IndexOf(token->StartOffset())];
    }
    return hasCode ? line.IndentAmount() : defaultAmount;
}

/// What follows an opening bracket stands further in, what follows a comma below the line before, and a closing bracket that
/// begins a line on the level of its partner's statement.
class BraceIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(BraceIndentProvider, editor::DelimiterIndentProvider)
public:
    BraceIndentProvider()
        : DelimiterIndentProvider(
              {.canAutoIndentCurlyBraces = true, .canAutoIndentSquareBraces = true, .canAutoIndentParentheses = true}) {}

    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }

    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override {
        const auto& snapshot = snapshotOffset.Snapshot();
        if (!snapshot) return defaultAmount;
        auto isBlank = [&](int32_t offset) { return (*snapshot)[offset] == u' ' || (*snapshot)[offset] == u'\t'; };
        auto lines = snapshot->Lines();
        auto amountAt = [&](int32_t offset) { return lines[lines.IndexOf(offset)].IndentAmount(); };
        auto statementAmountAt = [&](int32_t offset) { return GetStatementAmount({snapshot, offset}, amountAt(offset)); };

        int32_t next = snapshotOffset.Offset();
        while (next < snapshot->Length() && isBlank(next)) ++next;
        auto line = lines[lines.IndexOf(next)];
        bool isAtLineStart = line.FirstNonWhitespaceCharacterOffset() >= snapshotOffset.Offset();
        int32_t end = FindCodeEnd(snapshotOffset), last = end - 1;
        while (last >= 0 && isBlank(last)) --last;
        char16_t opening = last >= 0 ? (*snapshot)[last] : u'\0';
        // The list goes on, whatever waits behind the caret.
        if (opening == u',' && !isAtLineStart) return defaultAmount;

        text::TextSnapshotReader reader(snapshot, next);
        auto token = reader.Token();
        bool isNext = token && token->StartOffset() == next;
        if (isNext && (IsDelimiter(*token, u'}') || (isAtLineStart && IsClosingBracket(*token)))) {
            auto start = FindPartner(reader, (*snapshot)[next]);
            return start ? statementAmountAt(*start) : defaultAmount;
        }
        if (IsInIndent(line, snapshotOffset.Offset())) return line.IndentAmount();
        if (opening == u'{' || opening == u'[' || opening == u'(') {
            bool isPair = token && IsDelimiter(*token, opening == u'(' ? u')' : u']');
            reader.SetOffset(last);
            token = reader.Token();
            if (token && IsDelimiter(*token, opening)) return statementAmountAt(last) + (isPair ? 0 : snapshot->TabSize());
        }
        return GetStatementAmount({snapshot, end}, defaultAmount);
    }

    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override {
        const auto& snapshot = arguments.newSnapshot;
        auto lines = snapshot->Lines();
        auto places = languages::FindTypedSigns(corvanta, arguments, u")]}");
        std::erase_if(places,
                      [&](int32_t end) { return lines[lines.IndexOf(end)].FirstNonWhitespaceCharacterOffset() + 1 != end; });
        languages::ReindentLines(*this, snapshot, places);
    }

protected:
    bool IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override {
        return token && IsDelimiter(*token, delimiter);
    }
    bool IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override {
        return token && IsDelimiter(*token, delimiter);
    }
};

}  // namespace

void RegisterDelimiterServices(text::SyntaxLanguage& language) {
    // The words of a page are full of quotes.
    bool isPage = language.Key() == u"HTML";
    language.RegisterService<editor::DelimiterAutoCompleter>(base::Make<BuiltInDelimiterAutoCompleter>(
        editor::DelimiterAutoCompleter::Settings{.canCompleteDoubleQuotes = !isPage, .canCompleteSingleQuotes = !isPage}));
    if (language.Key() == u"Python") {
        language.RegisterService<editor::IIndentProvider>(base::Make<PythonIndentProvider>());
    } else if (language.GetService<text::ILineCommenter>()) {
        // What has no comments is no code: its lines begin like the one before.
        language.RegisterService<editor::IIndentProvider>(base::Make<BraceIndentProvider>());
    }
}

}  // namespace veltramond::app
