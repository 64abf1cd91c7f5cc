#include "app/core/languages/python_indent_provider.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <string>
#include <string_view>

namespace veltramond::app {
namespace {

constexpr struct {
    std::u16string_view name, statements;
} Clauses[] = {
    {u"elif", u" if elif "},      {u"else", u" if elif for while except "},
    {u"except", u" try except "}, {u"finally", u" try except "},
    {u"case", u" case "},
};

bool IsClause(std::u16string_view word) {
    return std::ranges::any_of(Clauses, [&](const auto& clause) { return clause.name == word; });
}

/// Whether a line that begins with the one word goes on with the statement of the other.
bool BelongsTo(std::u16string_view word, const std::u16string& statement) {
    return std::ranges::any_of(Clauses, [&](const auto& clause) {
        return clause.name == word && clause.statements.find(u' ' + statement + u' ') != clause.statements.npos;
    });
}

bool IsOpening(const text::Token& token) {
    return token.Key().starts_with(u"Open");
}

bool IsClosing(const text::Token& token) {
    return token.Key().starts_with(u"Close");
}

bool IsLineEnd(const text::Token& token) {
    // A string without its closing quote ends there, too.
    return token.Key() == u"LineTerminator" || token.Key() == u"CommentEndDelimiter" ||
           (token.Key() == u"StringEndDelimiter" && token.EndPosition().line > token.StartPosition().line);
}

/// The next token of code, or the end of the line before.
std::optional<text::Token> ReadBack(text::TextSnapshotReader& reader) {
    auto token = reader.ReadTokenReverse();
    while (token && !IsLineEnd(*token) && (token->Key() == u"Whitespace" || token->Key().starts_with(u"Comment")))
        token = reader.ReadTokenReverse();
    return token;
}

/// Where the statement begins that a token ends, however many lines it has; nothing in brackets or texts still open.
std::optional<int32_t> FindStatement(text::TextSnapshotReader& reader, const text::Token& last) {
    int32_t start = last.StartOffset(), farthest = start - languages::FarthestIndentSource;
    int depth = 0;
    for (std::optional token = last; token && !(IsLineEnd(*token) && depth == 0); token = ReadBack(reader)) {
        if (IsClosing(*token) || token->Key() == u"MultiLineStringEndDelimiter") ++depth;
        bool isTooFar = token->StartOffset() < farthest;
        bool isOpening = IsOpening(*token) || token->Key() == u"MultiLineStringStartDelimiter";
        if (isTooFar || (isOpening && depth-- == 0)) return std::nullopt;
        if (!IsLineEnd(*token)) start = token->StartOffset();
    }
    return start;
}

text::TextSnapshotLine LineAt(const text::TextSnapshot& snapshot, int32_t offset) {
    auto lines = snapshot.Lines();
    return lines[lines.IndexOf(offset)];
}

/// The bracket that is open in front of the reader, if it stands behind an offset.
std::optional<text::Token> FindOpening(text::TextSnapshotReader& reader, int32_t farthest) {
    int depth = 0;
    for (auto token = reader.ReadTokenReverse(); token && token->StartOffset() >= farthest;
         token = reader.ReadTokenReverse()) {
        if (IsClosing(*token)) ++depth;
        if (IsOpening(*token) && depth-- == 0) return token;
    }
    return std::nullopt;
}

/// The word that tells which statement begins there: in "async for", the second.
std::u16string WordAt(const text::TextSnapshot& snapshot, int32_t offset) {
    auto reader = snapshot.GetBufferReader(offset);
    std::u16string word;
    while (base::IsLetterOrDigit(reader.Peek()) || reader.Peek() == u'_') {
        word += reader.Read();
        if (word != u"async") continue;
        while (reader.Peek() == u' ') {
            reader.Read();
            word.clear();
        }
    }
    return word;
}

/// How far in the statement stands that a clause belongs to: the nearest one that is not deeper.
int32_t FindOwner(const text::TextSnapshotOffset& clause, std::u16string_view word, int32_t amount) {
    const auto& snapshot = clause.Snapshot();
    text::TextSnapshotReader reader(snapshot, clause.Offset());
    // Behind a "\", the "else" of a value.
    if (auto before = ReadBack(reader); before && !IsLineEnd(*before)) return amount;
    // Whose "else" it is, the part above it tells.
    bool isBehindElse = false;
    for (int32_t least = INT32_MAX; least > 0 || isBehindElse;) {
        auto last = ReadBack(reader);
        if (!last || last->StartOffset() < clause.Offset() - languages::FarthestIndentSource) break;
        if (IsLineEnd(*last)) continue;
        auto start = FindStatement(reader, *last);
        if (!start) break;
        int32_t indent = LineAt(*snapshot, *start).IndentAmount();
        if (indent > least || (indent == least && !isBehindElse)) continue;
        least = indent;
        std::u16string statement = WordAt(*snapshot, *start);
        // The first "case" stands where it stands.
        if (word == u"case" && statement == u"match") break;
        if (least <= amount && BelongsTo(word, statement)) return least;
        isBehindElse = word == u"finally" && statement == u"else";
    }
    return amount;
}

}  // namespace

PythonIndentProvider::PythonIndentProvider()
    : DelimiterIndentProvider(
          {.canAutoIndentCurlyBraces = true, .canAutoIndentSquareBraces = true, .canAutoIndentParentheses = true}) {}

int32_t PythonIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    int32_t offset = snapshotOffset.Offset();
    auto line = LineAt(*snapshot, offset);
    int32_t lineStart = line.FirstNonWhitespaceCharacterOffset();
    // In front of a statement, it is the statement that moves down, and it stays in its block.
    if (offset < lineStart && lineStart < line.EndOffset()) return line.IndentAmount();
    text::TextSnapshotReader reader(snapshot, offset);
    auto next = reader.Token();
    if (offset == lineStart && next && next->Key() == u"Keyword") {
        std::u16string word = WordAt(*snapshot, offset);
        if (IsClause(word)) return FindOwner(snapshotOffset, word, defaultAmount);
    }
    if (offset == lineStart && next && IsClosing(*next)) {
        auto opening = FindOpening(reader, offset - languages::FarthestIndentSource);
        return opening ? LineAt(*snapshot, opening->StartOffset()).IndentAmount() : defaultAmount;
    }

    auto last = ReadBack(reader);
    if (!last) return defaultAmount;
    int32_t tabSize = snapshot->TabSize();
    // What goes on behind a comma stands further in than the line with the bracket, and then below the line before.
    bool isComma = last->Key().empty() && (*snapshot)[last->StartOffset()] == u',';
    if (isComma && last->StartOffset() >= lineStart) return defaultAmount + (FindOpening(reader, lineStart) ? tabSize : 0);
    if (IsOpening(*last)) {
        // Its partner comes below the line.
        bool isPair = next && IsClosing(*next) && next->Key().ends_with(last->Key().substr(4));
        return line.IndentAmount() + (isPair ? 0 : tabSize);
    }
    // Signs without a key, such as "\" and ",", end no statement.
    auto statement = IsLineEnd(*last) || last->Key().empty() ? std::nullopt : FindStatement(reader, *last);
    if (!statement) return defaultAmount;
    return LineAt(*snapshot, *statement).IndentAmount() + (last->Key() == u"Colon" ? tabSize : 0);
}

void PythonIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                     editor::EditorSnapshotChangedEventArgs& arguments) {
    const auto& snapshot = arguments.newSnapshot;
    // A bracket may have lines, which stand below the clause.
    std::vector<int32_t> starts;
    for (int32_t end : languages::FindTypedSigns(corvanta, arguments, u":()[]{}")) {
        text::TextSnapshotReader reader(snapshot, end - 1);
        auto sign = reader.Token();
        bool isFirst = LineAt(*snapshot, end).FirstNonWhitespaceCharacterOffset() == end - 1;
        if (sign && isFirst && IsClosing(*sign)) starts.push_back(end - 1);
        if (!sign || !(sign->Key() == u"Colon" || IsOpening(*sign))) continue;
        auto last = ReadBack(reader);
        auto start = last ? FindStatement(reader, *last) : std::nullopt;
        if (start && IsClause(WordAt(*snapshot, *start))) starts.push_back(*start);
    }
    languages::ReindentLines(*this, snapshot, starts);
}

bool PythonIndentProvider::IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t) const {
    return token && IsOpening(*token);
}

bool PythonIndentProvider::IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t) const {
    return token && IsClosing(*token);
}

}  // namespace veltramond::app
