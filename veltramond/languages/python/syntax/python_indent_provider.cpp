#include "veltramond/languages/python/syntax/python_indent_provider.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/python/syntax/bracket_ids.h"
#include "veltramond/languages/python/syntax/python_token_reader.h"
#include "veltramond/languages/python/syntax/scanner.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/lexing/structure/backward_steps.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <optional>

namespace veltramond::languages::python {
namespace {

using Id = PythonTokenId;

editor::DelimiterIndentProvider::Settings GetIndentSettings() {
    auto settings = Brackets.IndentSettings();
    settings.canAutoIndentParentheses = false;
    settings.closeDelimiterIndentLevel = 1;
    return settings;
}

/// Mostly, nothing follows in the same block.
bool EndsBlock(int32_t id) {
    return id == Id::KeywordBreak || id == Id::KeywordContinue || id == Id::KeywordPass || id == Id::KeywordRaise ||
           id == Id::KeywordReturn || id == Id::KeywordYield;
}

/// Whether a line that begins with the one word goes on with the statement of the other.
bool BelongsTo(int32_t clause, int32_t statement) {
    switch (clause) {
        case Id::KeywordElIf:
            return statement == Id::KeywordIf || statement == Id::KeywordElIf;
        case Id::KeywordElse:
            return statement == Id::KeywordIf || statement == Id::KeywordElIf || statement == Id::KeywordFor ||
                   statement == Id::KeywordWhile || statement == Id::KeywordExcept;
        case Id::KeywordExcept:
            return statement == Id::KeywordTry || statement == Id::KeywordExcept;
        case Id::KeywordFinally:
            return statement == Id::KeywordTry || statement == Id::KeywordExcept;
        case Id::KeywordCase:
            return statement == Id::KeywordCase;
    }
    return false;
}

bool IsClause(int32_t id) {
    return BelongsTo(id, id) || id == Id::KeywordElse || id == Id::KeywordFinally;
}

/// Whether such a part of a statement begins at a place. The `else` of a value has another value behind it.
bool IsClauseAt(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    text::TextSnapshotReader reader(snapshot, offset);
    auto word = reader.ReadToken();
    if (!word || word->StartOffset() != offset || !IsClause(word->Id())) return false;
    if (word->Id() != Id::KeywordElse) return true;
    auto next = reader.ReadToken();
    while (next && PythonTokenKinds().IsBlank(next->Id())) next = reader.ReadToken();
    return !next || next->Id() == Id::Colon || next->Id() == Id::LineTerminator;
}

/// Where the statement stands that a line goes on with: the nearest one that is not deeper.
int32_t FindOwner(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset, int32_t clause, int32_t amount) {
    auto lines = snapshot->Lines();
    text::TextSnapshotReader reader(snapshot, offset);
    text::BackwardSteps steps(reader, PythonTokenKinds(), FarthestIndentSource);
    std::optional<text::BackwardSteps::Step> first;
    int32_t second = Id::Invalid;
    // Whose `else` it is, the part above it tells.
    bool isBehindElse = false;
    for (int32_t least = INT32_MAX; least > 0 || isBehindElse;) {
        auto step = steps.Next();
        if (steps.IsBeyondLimit()) break;
        if (step && step->id != Id::LineTerminator) {
            second = first ? first->id : int32_t(Id::Invalid);
            first = step;
            continue;
        }
        // A statement over several lines stands where it begins.
        int32_t indent = first ? lines[lines.IndexOf(first->startOffset)].IndentAmount() : INT32_MAX;
        if (indent < least || (indent == least && isBehindElse)) {
            least = indent;
            // The first `case` stands where it stands.
            if (clause == Id::KeywordCase && first->id == Id::KeywordMatch) break;
            int32_t statement = first->id == Id::KeywordAsync ? second : first->id;
            if (least <= amount && BelongsTo(clause, statement)) return least;
            isBehindElse = clause == Id::KeywordFinally && statement == Id::KeywordElse;
        }
        if (!step) break;
        first.reset();
    }
    return amount;
}

/// What stands in front of a new line: a statement with its last line, or the part of it behind an open bracket.
struct CodeBefore {
    explicit CodeBefore(text::BackwardSteps& steps) {
        bool isLastStatement = true;
        for (auto step = steps.Next(); step && step->id != Id::LineTerminator; step = steps.Next()) {
            if (PythonTokenKinds().IsOpening(step->id)) {
                opening = step;
                return;
            }
            if (!last) last = step;
            if (step->id == Id::SemiColon && first) isLastStatement = false;
            if (isLastStatement) statementId = step->id;
            hasColon |= step->id == Id::Colon;
            first = step;
        }
    }

    std::optional<text::BackwardSteps::Step> opening, first, last;
    /// The first word of the line's last statement.
    int32_t statementId = Id::Invalid;
    bool hasColon = false;
};

/// Whether a text that ends with the document has no end of its own yet.
bool IsOpenText(const text::TextSnapshot& snapshot, const text::BackwardSteps::Step& step) {
    auto reader = snapshot.GetBufferReader(step.startOffset);
    return step.endOffset == snapshot.Length() && Id::IsString(step.id) && !ReadString(reader);
}

bool IsBehindDef(text::BackwardSteps& steps) {
    for (auto step = steps.Next(); step && step->id != Id::LineTerminator; step = steps.Next())
        if (step->id == Id::KeywordDef) return true;
    return false;
}

}  // namespace

PythonIndentProvider::PythonIndentProvider() : DelimiterIndentProvider(GetIndentSettings()) {}

int32_t PythonIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto lines = snapshot->Lines();
    auto line = lines[lines.IndexOf(snapshotOffset.Offset())];
    int32_t lineStart = line.FirstNonWhitespaceCharacterOffset();
    // In front of a statement, it is the statement that moves down, and it stays in its block.
    if (snapshotOffset.Offset() < lineStart && lineStart < line.EndOffset()) return line.IndentAmount();
    auto next = reader.Token();
    if (next && next->StartOffset() < snapshotOffset.Offset()) {
        if (next->Id() != Id::Whitespace && next->Id() != Id::CommentSingleLine) return defaultAmount;
        reader.GoToCurrentTokenStart();
    } else if (next && IsClauseAt(snapshot, next->StartOffset())) {
        return FindOwner(snapshot, next->StartOffset(), next->Id(), defaultAmount);
    }

    text::BackwardSteps steps(reader, PythonTokenKinds(), FarthestIndentSource);
    CodeBefore code(steps);
    int32_t tabSize = snapshot->TabSize();
    if (code.opening) {
        int32_t id = code.opening->id;
        if (id == Id::FormattedCodeStart) return defaultAmount;
        if (id == Id::OpenParenthesis && IsBehindDef(steps)) return defaultAmount + 2 * tabSize;
        if (code.first) return text::TextSnapshotOffset(snapshot, code.opening->endOffset).Column();
        // Between two braces, the line that is opened gets more of its own.
        bool isBetween = id != Id::OpenParenthesis && next && PythonTokenKinds().IsClosing(next->Id());
        return defaultAmount + (isBetween ? 0 : tabSize);
    }
    if (!code.first || steps.IsBeyondLimit() || IsOpenText(*snapshot, *code.last)) return defaultAmount;
    int32_t amount = lines[lines.IndexOf(code.first->startOffset)].IndentAmount();
    if (code.last->id == Id::Colon) return amount + tabSize;
    return EndsBlock(code.statementId) && !code.hasColon ? std::max(amount - tabSize, 0) : amount;
}

void PythonIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                     editor::EditorSnapshotChangedEventArgs& arguments) {
    if (arguments.TypedText() != u":" || corvanta.Document()->IsReadOnly()) return;
    const auto& snapshot = arguments.newSnapshot;
    int32_t end = arguments.textChange->Operations()[0].InsertionEndOffset();
    auto lines = snapshot->Lines();
    int32_t start = lines[lines.IndexOf(end)].FirstNonWhitespaceCharacterOffset();
    if (IsClauseAt(snapshot, start)) ReindentLine(*this, snapshot, end);
}

}  // namespace veltramond::languages::python
