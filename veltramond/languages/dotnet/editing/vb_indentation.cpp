#include "veltramond/languages/dotnet/editing/vb_indentation.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/vb/block_finder.h"
#include "veltramond/languages/dotnet/vb/open_texts.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages::vb {
namespace {

using Id = VBTokenId;

/// Behind these a line goes on below.
bool IsUnfinished(int32_t id) {
    switch (id) {
        case Id::Comma:
        case Id::Dot:
        case Id::OpenCurlyBrace:
        case Id::OpenParenthesis:
        case Id::LineContinuation:
        case Id::KeywordAnd:
        case Id::KeywordAndAlso:
        case Id::KeywordOr:
        case Id::KeywordOrElse:
            return true;
        default:
            return Id::IsOperatorClassificationType(id) && id != Id::OperatorGreaterThan;
    }
}

/// A statement with all its lines.
struct Statement {
    std::vector<int32_t> ids;
    int32_t startOffset = 0;

    int32_t IdAt(size_t index) const { return index < ids.size() ? ids[index] : int32_t(Id::Invalid); }
    /// The first word behind attributes and modifiers.
    size_t WordIndex() const {
        size_t index = 0;
        while (IdAt(index) == Id::OperatorLessThan) {
            int32_t depth = 0;
            for (++index; index < ids.size() && (depth > 0 || ids[index] != Id::OperatorGreaterThan); ++index)
                depth += ids[index] == Id::OpenParenthesis ? 1 : ids[index] == Id::CloseParenthesis ? -1 : 0;
            ++index;
        }
        while (Id::IsModifier(IdAt(index))) ++index;
        return index;
    }
    int32_t Word() const { return IdAt(WordIndex()); }
    bool Has(int32_t id) const { return std::ranges::find(ids, id) != ids.end(); }

    bool EndsBlock() const {
        switch (IdAt(0)) {
            case Id::KeywordEnd:
                return ids.size() > 1;
            case Id::KeywordEndIf:
            case Id::KeywordLoop:
            case Id::KeywordNext:
            case Id::KeywordWend:
                return true;
            default:
                return false;
        }
    }
    /// The word that began what it ends or divides.
    int32_t FindEndedWord() const {
        switch (IdAt(0)) {
            case Id::KeywordCase:
                return Id::KeywordSelect;
            case Id::KeywordCatch:
            case Id::KeywordFinally:
                return Id::KeywordTry;
            case Id::KeywordElse:
            case Id::KeywordElseIf:
            case Id::KeywordEndIf:
                return Id::KeywordIf;
            case Id::KeywordLoop:
                return Id::KeywordDo;
            case Id::KeywordNext:
                return Id::KeywordFor;
            case Id::KeywordWend:
                return Id::KeywordWhile;
            default:
                return IdAt(1);
        }
    }
    /// Whether it is a word between two parts of a block.
    bool IsMiddle() const {
        switch (IdAt(0)) {
            case Id::KeywordCase:
            case Id::KeywordCatch:
            case Id::KeywordElse:
            case Id::KeywordElseIf:
            case Id::KeywordFinally:
                return true;
            default:
                return false;
        }
    }
    /// `Done:`, which may stand anywhere.
    bool IsLabel() const { return ids.size() == 2 && ids[1] == Id::Colon; }
    /// Whether it is a line of a query behind the first one.
    bool GoesOnWithQuery() const {
        switch (IdAt(0)) {
            case Id::KeywordLet:
                return true;
            case Id::KeywordSelect:
                return IdAt(1) != Id::KeywordCase;
            default:
                return Id::IsContextualKeyword(IdAt(0)) && Id::IsBetweenValues(IdAt(0));
        }
    }
    bool IsMethod() const { return Word() == Id::KeywordSub || Word() == Id::KeywordFunction; }
    bool IsType() const {
        switch (Word()) {
            case Id::KeywordClass:
            case Id::KeywordEnum:
            case Id::KeywordInterface:
            case Id::KeywordModule:
            case Id::KeywordNamespace:
            case Id::KeywordStructure:
                return true;
            default:
                return false;
        }
    }
    /// Whether the parameters of a function without a name end the line.
    bool EndsWithFunction() const { return FindFunctionAtEnd() != Id::Invalid; }
    /// `Sub` or `Function`.
    int32_t FindFunctionAtEnd() const {
        for (size_t i = 1; i + 1 < ids.size(); ++i) {
            bool isFunction =
                (ids[i] == Id::KeywordSub || ids[i] == Id::KeywordFunction) && ids[i + 1] == Id::OpenParenthesis;
            if (!isFunction || ids[i - 1] == Id::KeywordEnd) continue;
            int32_t depth = 0;
            size_t behind = i + 1;
            do {
                depth += ids[behind] == Id::OpenParenthesis ? 1 : ids[behind] == Id::CloseParenthesis ? -1 : 0;
            } while (++behind < ids.size() && depth > 0);
            if (behind == ids.size() || ids[behind] == Id::KeywordAs) return ids[i];
        }
        return Id::Invalid;
    }
    /// `While a : b() : End While`
    bool IsWholeBlock() const {
        auto colon = std::ranges::find(ids.rbegin(), ids.rend(), int32_t(Id::Colon));
        return colon != ids.rend() && Statement{{colon.base(), ids.end()}}.EndsBlock();
    }
    /// What stands behind the `End` of its block.
    int32_t FindBlockWord() const {
        int32_t function = FindFunctionAtEnd();
        if (function != Id::Invalid) return function;
        return Word() == Id::ContextualKeywordCustom ? int32_t(Id::KeywordEvent) : Word();
    }
    /// Properties only have their accessors to tell.
    bool OpensBlock() const {
        if (IsWholeBlock()) return false;
        if (EndsWithFunction() || IsType()) return true;
        if (IsMethod() || Word() == Id::KeywordOperator) return !Has(Id::KeywordMustOverride);
        switch (Word()) {
            case Id::KeywordIf:
                return ids.back() == Id::KeywordThen || !Has(Id::KeywordThen);
            case Id::KeywordSelect:
                // It may belong to a query.
                return Has(Id::KeywordCase);
            case Id::KeywordAddHandler:
            case Id::KeywordRaiseEvent:
            case Id::KeywordRemoveHandler:
                return IdAt(WordIndex() + 1) == Id::OpenParenthesis;
            case Id::ContextualKeywordCustom:
            case Id::KeywordDo:
            case Id::KeywordFor:
            case Id::KeywordGet:
            case Id::KeywordSet:
            case Id::KeywordSyncLock:
            case Id::KeywordTry:
            case Id::KeywordUsing:
            case Id::KeywordWhile:
            case Id::KeywordWith:
                return true;
            default:
                return false;
        }
    }
};

/// Reads the statements before a place, the last one first.
class StatementsBefore {
public:
    explicit StatementsBefore(text::TextSnapshotReader& reader) : reader(reader), start(reader.Offset()) {}

    /// Nothing at the start of the text, and where it is too far away.
    std::optional<Statement> Next() {
        Statement statement;
        int32_t depth = 0;
        while (auto token = reader.ReadTokenReverse()) {
            if (start - token->StartOffset() > FarthestIndentSource) return std::nullopt;
            int32_t id = token->Id();
            bool isLineEnd = id == Id::LineTerminator;
            if (isLineEnd && !statement.ids.empty() && depth <= 0 && !GoesOnBefore()) break;
            if (isLineEnd || id == Id::LineContinuation || VBTokenKinds().IsBlank(id)) continue;
            depth += id == Id::CloseParenthesis || id == Id::CloseCurlyBrace ? 1 : 0;
            depth -= id == Id::OpenParenthesis || id == Id::OpenCurlyBrace ? 1 : 0;
            statement.ids.push_back(id);
            statement.startOffset = token->StartOffset();
        }
        std::ranges::reverse(statement.ids);
        return statement.ids.empty() ? std::nullopt : std::optional(std::move(statement));
    }

private:
    /// Whether the line before the reader has not ended its statement.
    bool GoesOnBefore() {
        int32_t offset = reader.Offset();
        auto token = reader.ReadTokenReverse();
        while (token && token->Id() != Id::LineTerminator && VBTokenKinds().IsBlank(token->Id()))
            token = reader.ReadTokenReverse();
        reader.SetOffset(offset);
        return token && IsUnfinished(token->Id());
    }

    text::TextSnapshotReader& reader;
    const int32_t start;
};

/// The statement that began the innermost block which has not ended before the reader. The word of its end is asked for
/// where it is known: then blocks in it may lack theirs. That end may also be the end of others in it.
std::optional<Statement> FindOpenBlock(text::TextSnapshotReader& reader, int32_t endedWord, size_t innerCount = 0) {
    StatementsBefore statements(reader);
    std::optional<Statement> innermost, method;
    // Of blocks that have ended, the outermost first.
    std::vector<int32_t> endedWords(innerCount, endedWord);
    bool hasAccessors = false;
    while (auto statement = statements.Next()) {
        if (statement->EndsBlock()) {
            // `Next j, i`
            auto count = 1 + std::ranges::count(statement->ids, int32_t(Id::Comma));
            endedWords.insert(endedWords.end(), statement->IdAt(0) == Id::KeywordNext ? size_t(count) : 1,
                              statement->FindEndedWord());
            continue;
        }
        bool isProperty = statement->FindBlockWord() == Id::KeywordProperty;
        if (!isProperty && !statement->OpensBlock()) continue;
        int32_t word = statement->FindBlockWord();
        bool isOpen = endedWords.empty() && (!isProperty || hasAccessors);
        hasAccessors = !isProperty && (hasAccessors || word == Id::KeywordGet || word == Id::KeywordSet);
        // What none of them fits has no end, or needs none: a method of an interface.
        auto fitting = std::ranges::find(endedWords.rbegin(), endedWords.rend(), word);
        if (fitting != endedWords.rend()) endedWords.erase(fitting.base() - 1, endedWords.end());
        if (!isOpen) continue;
        if (statement->IsMethod() && !statement->EndsWithFunction()) {
            // Only the type tells whether anything stands in it.
            if (!method) method = statement;
            continue;
        }
        auto& found = method && word != Id::KeywordInterface ? method : statement;
        if (!innermost) innermost = found;
        if (endedWord == Id::Invalid || found->FindBlockWord() == endedWord) return found;
        if (statement->FindBlockWord() == endedWord) return statement;
    }
    bool isMethodWanted = method && (!innermost || method->FindBlockWord() == endedWord);
    return isMethodWanted ? method : innermost;
}

/// Nothing where the line ends.
int32_t ReadWordBehind(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    text::TextSnapshotReader reader(snapshot, offset);
    auto token = reader.ReadToken();
    if (token && token->Id() == Id::Whitespace) token = reader.ReadToken();
    return token && token->Id() != Id::LineTerminator ? token->Id() : int32_t(Id::Invalid);
}

/// How many loops end with `Next j, i` beside the outermost one.
size_t CountInnerLoops(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    text::TextSnapshotReader reader(snapshot, offset);
    auto lines = snapshot->Lines();
    int32_t end = lines[lines.IndexOf(offset)].EndOffset();
    size_t count = 0;
    while (reader.Offset() < end) {
        auto token = reader.ReadToken();
        if (token && token->Id() == Id::Comma) ++count;
    }
    return count;
}

int32_t FindAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto token = reader.Token();
    bool isInside = token && token->StartOffset() < snapshotOffset.Offset();
    // What is typed into a text begins at the margin: more blanks would belong to it.
    bool isInText = token && (token->Id() == Id::InterpolatedStringText || token->Id() == Id::InterpolatedStringEnd);
    if (isInText || (isInside && token->Id() == Id::LiteralString)) return 0;
    if (isInside && !VBTokenKinds().IsBlank(token->Id()) && token->Id() != Id::LineTerminator) return defaultAmount;
    if (dotnet::IsDirective(*snapshot, snapshotOffset.Offset())) return 0;
    Statement line;
    if (token && !isInside) {
        line.ids.push_back(token->Id());
        // Whoever has typed no more than `End` and a blank wants to end something.
        if (token->Id() == Id::KeywordEnd) line.ids.push_back(ReadWordBehind(snapshot, token->EndOffset()));
    }
    int32_t tabSize = snapshot->TabSize();
    auto lines = snapshot->Lines();
    auto indentOf = [&](const Statement& statement) { return lines[lines.IndexOf(statement.startOffset)].IndentAmount(); };
    reader.SetOffset(snapshotOffset.Offset());

    bool isAccessor = line.IdAt(0) == Id::KeywordGet || line.IdAt(0) == Id::KeywordSet;
    bool isEnd = line.EndsBlock() || line.IsMiddle();
    if (isEnd && OpenTexts(snapshot).IsBehindOne(snapshotOffset.Offset())) return defaultAmount;
    if (isEnd) {
        size_t innerCount = line.IdAt(0) == Id::KeywordNext ? CountInnerLoops(snapshot, snapshotOffset.Offset()) : 0;
        if (auto block = FindOpenBlock(reader, line.FindEndedWord(), innerCount))
            return indentOf(*block) + (line.IdAt(0) == Id::KeywordCase ? tabSize : 0);
        reader.SetOffset(snapshotOffset.Offset());
    }
    StatementsBefore statements(reader);
    auto last = statements.Next();
    // A query goes on on the next line only, and ends with an empty one.
    int32_t lineStart = lines[lines.IndexOf(snapshotOffset.Offset())].FirstNonWhitespaceCharacterOffset();
    bool isAtLineStart = lineStart >= snapshotOffset.Offset();
    while (last && (last->IsLabel() || (isAtLineStart && last->GoesOnWithQuery()))) last = statements.Next();
    if (!last) return defaultAmount;
    if (IsUnfinished(last->ids.back())) {
        // The rest of a block's head stands like what is in the block. Whoever presses Enter is still on the line above.
        bool isSecondLine = lines.IndexOf(snapshotOffset.Offset()) <= lines.IndexOf(last->startOffset) + 1;
        return isSecondLine && last->OpensBlock() ? indentOf(*last) + tabSize : defaultAmount;
    }
    if (isAccessor && last->Word() == Id::KeywordProperty) return indentOf(*last) + tabSize;
    int32_t lastIndent = indentOf(*last);
    if (last->EndsBlock() && last->FindFunctionAtEnd() == Id::Invalid) {
        // That of a function without a name may stand anywhere below it.
        int32_t word = last->FindEndedWord();
        bool canBeFunction = word == Id::KeywordSub || word == Id::KeywordFunction;
        reader.SetOffset(last->startOffset);
        auto block = canBeFunction ? FindOpenBlock(reader, word) : std::nullopt;
        if (block && block->EndsWithFunction()) lastIndent = indentOf(*block);
    }
    bool opensBlock = last->IsMiddle() || last->OpensBlock();
    if (opensBlock && last->IsMethod() && !last->EndsWithFunction()) {
        reader.SetOffset(last->startOffset);
        auto type = FindOpenBlock(reader, Id::Invalid);
        opensBlock = !type || type->Word() != Id::KeywordInterface;
    }
    // A block that began too far away ends here, one level further left.
    return std::max(0, lastIndent + (opensBlock ? tabSize : 0) - (isEnd ? tabSize : 0));
}

/// Words that stand further left than the lines before them, or further right.
bool IsPlaced(std::u16string_view typed, std::u16string_view line) {
    if (typed == u"#") return line == typed;
    std::u16string_view word = line.substr(0, line.find_first_of(u" ("));
    if (typed == u",") return base::EqualsIgnoreCase(word, u"Next");
    if (typed != u" " && typed != u"\n") return false;
    // Alone, it ends the program.
    if (typed == u"\n" && base::EqualsIgnoreCase(line, u"End")) return false;
    // `End Function).ToList()` belongs to the statement around it.
    if (typed == u"\n" && line.find_first_of(u").") != line.npos) return false;
    if (typed == u" " && word.size() + 1 != line.size()) return false;
    constexpr std::u16string_view Words[] = {u"Case", u"Catch", u"Else",    u"ElseIf", u"End", u"EndIf",
                                             u"Get",  u"Loop",  u"Finally", u"Next",   u"Set", u"Wend"};
    return std::ranges::any_of(Words, [word](std::u16string_view each) { return base::EqualsIgnoreCase(each, word); });
}

}  // namespace

const dotnet::IndentRules IndentRules = {.findAmount = FindAmount,
                                         .isPlaced = IsPlaced,
                                         .brackets = {.canAutoIndentCurlyBraces = true,
                                                      .canAutoIndentParentheses = true,
                                                      .openCurlyBraceTokenId = Id::OpenCurlyBrace,
                                                      .closeCurlyBraceTokenId = Id::CloseCurlyBrace,
                                                      .openParenthesisTokenId = Id::OpenParenthesis,
                                                      .closeParenthesisTokenId = Id::CloseParenthesis}};

}  // namespace veltramond::languages::vb
