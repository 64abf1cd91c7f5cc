/*
 * Works out the indentation of a JavaScript line by walking backward over tokens, and reindents a
 * line when a bracket or the colon of a label is typed into it. ScriptSteps treats a closed pair
 * of brackets or a whole template as one step, so the walk meets just siblings and what encloses
 * them. GetIndentAmount stops at the start of a statement or at the opening bracket around it and
 * derives the amount from that line. Where the tokens do not settle the matter, it returns the
 * default amount that it was given.
 */
#include "languages/web/javascript/javascript_indent_provider.h"

#include "base/unicode.h"
#include "editor/view/corvanta.h"
#include "languages/shared/reindent_line.h"
#include "languages/web/javascript/code_services.h"
#include "languages/web/javascript/javascript_lexer.h"
#include "languages/web/javascript/token_ids.h"
#include "text/lexing/structure/backward_steps.h"
#include "text/lexing/structure/token_kinds.h"
#include "text/model/string_helper.h"
#include "text/model/text_snapshot_reader.h"

namespace veltramond::languages::javascript {
namespace {

using Id = JavaScriptTokenId;

// Blank tokens come first, then the pairs. Code in a template is a pair of its own, as its start
// and end have separate ids.
const text::TokenKinds Kinds({Id::Whitespace, Id::LineTerminator, Id::CommentSingleLine, Id::CommentMultiLine},
                             {{Id::OpenCurlyBrace, Id::CloseCurlyBrace, true},
                              {Id::TemplateCodeStart, Id::TemplateCodeEnd, true},
                              {Id::OpenSquareBrace, Id::CloseSquareBrace},
                              {Id::OpenParenthesis, Id::CloseParenthesis}});

// By id alone, a member called default passes too; the test with the next token is the stricter
// one.
bool IsLabel(int32_t id) {
    return id == Id::KeywordCase || id == Id::KeywordDefault;
}

/// Whether a word labels statements of a switch, and names no member, as the token behind it shows.
bool IsLabel(int32_t id, int32_t nextId) {
    bool isName = nextId == Id::Colon || nextId == Id::Comma || nextId == Id::OperatorAssignment;
    // Here "default:" still passes for a member of an object as well; GetIndentAmount tells the
    // two apart by a comma at the end.
    return (id == Id::KeywordCase && !isName) || (id == Id::KeywordDefault && nextId == Id::Colon);
}

// Behind these words a comma separates the names of one declaration, not members or arguments.
bool IsDeclaration(int32_t id) {
    return id == Id::KeywordVar || id == Id::ReservedKeywordLet || id == Id::ReservedKeywordConst;
}

/// Whether a parenthesis behind this token encloses arguments.
bool IsCalled(int32_t id) {
    switch (id) {
        case Id::Identifier:
        case Id::PrivateName:
        case Id::OperatorOptionalChaining:
        case Id::ReservedKeywordSuper:
        case Id::ReservedKeywordImport:
            return true;
    }
    // Covers calls such as a[0](x) and f()(x). Keywords such as if fall through to false, which is
    // what makes their parenthesis a condition.
    return Kinds.IsClosing(id);
}

/// Signs that cannot begin a statement.
bool GoesOn(int32_t id) {
    switch (id) {
        case Id::Dot:
        case Id::Comma:
        case Id::Colon:
        case Id::QuestionMark:
        case Id::KeywordInstanceOf:
        case Id::KeywordIn:
            return true;
        // Operators by classification, yet they can open a statement or a member, as in ++i,
        // !done, ...rest or *items().
        case Id::OperatorIncrement:
        case Id::OperatorDecrement:
        case Id::OperatorNegation:
        case Id::OperatorOnesComplement:
        case Id::OperatorSpread:
        case Id::OperatorMultiplication:
            return false;
    }
    return Id::IsOperatorClassificationType(id) || Kinds.IsClosing(id);
}

/// What wants something behind it, on the next line if need be.
bool IsUnfinished(int32_t id) {
    switch (id) {
        // Operators as well, but a line that ends in i++ is complete.
        case Id::OperatorIncrement:
        case Id::OperatorDecrement:
            return false;
        case Id::Dot:
        case Id::QuestionMark:
        case Id::Colon:
        case Id::KeywordVar:
        case Id::ReservedKeywordConst:
        case Id::KeywordNew:
        case Id::KeywordTypeOf:
        case Id::KeywordInstanceOf:
        case Id::KeywordIn:
        case Id::ReservedKeywordExtends:
            return true;
    }
    return Id::IsOperatorClassificationType(id);
}

/// Walks back over a script. A template is one step, too.
class ScriptSteps {
public:
    struct Step : text::BackwardSteps::Step {
        /// The keyword that makes the next statement depend on this step, or -1.
        int32_t header;
    };

    explicit ScriptSteps(text::TextSnapshotReader& reader) : reader(reader), steps(reader, Kinds, FarthestIndentSource) {}

    bool AreTooMany() const { return steps.IsBeyondLimit(); }
    /// Whether the last step, an opening parenthesis, has nothing before it that is called.
    bool IsCondition() {
        // In "if (" the token before is no callee, so this is a condition; in "f(" it is a call. A
        // parenthesis with nothing before it counts as a condition, too.
        auto before = steps.Peek();
        return !before || !IsCalled(before->id);
    }

    std::optional<Step> Next() {
        auto step = steps.Next();
        // Going backward, the closing back quote comes first. Everything up to the opening one is
        // dropped, and the step returned is that opening quote. If none is found, the walk ends
        // without a step.
        if (step && step->id == Id::LiteralTemplateText) {
            do {
                step = steps.Next();
            } while (step && !IsTemplateStart(*step));
        }
        return step ? std::optional(Step{*step, FindHeader(*step)}) : std::nullopt;
    }

private:
    /// Nothing else in a template is a back quote alone.
    bool IsTemplateStart(const text::BackwardSteps::Step& step) const {
        // Reads the character under the reader, which must still stand at the start of the step
        // just taken.
        return step.id == Id::LiteralTemplateText && step.endOffset == step.startOffset + 1 && reader.Character() == u'`';
    }

    // Returns the offset of the keyword, not its id. An if at the very start of the script has
    // offset 0, so callers must compare with >= 0 and not test for nonzero.
    int32_t FindHeader(const text::BackwardSteps::Step& step) {
        if (step.id == Id::KeywordElse || step.id == Id::KeywordDo) return step.startOffset;
        // A closed pair is one step, so Peek looks past the whole condition to the word in front
        // of it.
        auto before = step.id == Id::CloseParenthesis ? steps.Peek() : std::nullopt;
        bool isCondition = before && (before->id == Id::KeywordIf || before->id == Id::KeywordFor ||
                                      before->id == Id::KeywordWhile || before->id == Id::KeywordWith);
        return isCondition ? before->startOffset : -1;
    }

    text::TextSnapshotReader& reader;
    text::BackwardSteps steps;
};

}  // namespace

JavaScriptIndentProvider::JavaScriptIndentProvider() : DelimiterIndentProvider(GetIndentSettings()) {}

// Finds the amount for what begins at the offset. A header, label or opening bracket can settle it
// inside the loop; otherwise the loop breaks at the start of a statement, and the code below it
// judges from that line.
int32_t JavaScriptIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto first = reader.Token();
    bool isInside = first && first->StartOffset() < snapshotOffset.Offset();
    if (isInside && !Kinds.IsBlank(first->Id())) return defaultAmount;
    bool isInText = first && first->LexicalStateId() == JavaScriptLexicalStateId::Template;
    if (isInText || (isInside && first->Id() == Id::CommentMultiLine)) return defaultAmount;
    if (isInside) reader.GoToCurrentTokenStart();
    // What stands at the offset matters, since closing brackets, opening braces and labels have
    // their own places. Within blanks there is no such token.
    int32_t firstId = first && !isInside ? first->Id() : int32_t(Id::Invalid);

    auto lines = snapshot->Lines();
    int32_t tabSize = snapshot->TabSize();
    auto lineOf = [&](int32_t offset) { return lines[lines.IndexOf(offset)]; };
    auto isFirstOnLine = [&](const ScriptSteps::Step& step) {
        return lineOf(step.startOffset).FirstNonWhitespaceCharacterOffset() == step.startOffset;
    };

    ScriptSteps steps(reader);
    // The walk goes backward: last is the token nearest to the offset and stays fixed, while next
    // is the one visited just before step and so stands behind it in the text.
    std::optional<ScriptSteps::Step> last, next;
    int32_t idBehindNext = Id::Invalid;
    bool isInCondition = false;
    while (true) {
        auto step = steps.Next();
        if (steps.AreTooMany()) return defaultAmount;
        if (step && !last) {
            last = step;
            // Who breaks a line before a bracket, behind a comma or an operator, goes on in front of it.
            int32_t offset = snapshotOffset.Offset();
            bool isUnfinished = last->id == Id::Comma || IsUnfinished(last->id);
            // Holds while the break is being made with text in front of the offset, as between the
            // comma and the parenthesis of "f(a,)". A bracket that is already first on its line
            // keeps its own place.
            if (isUnfinished && Kinds.IsClosing(firstId) && lineOf(offset).FirstNonWhitespaceCharacterOffset() < offset)
                firstId = Id::Invalid;
            bool isBody = firstId == Id::OpenCurlyBrace;
            // With a tab size of 4 and an if indented by 8, its body gets 12, but an opening brace
            // stays at 8.
            if (last->header >= 0 && !Kinds.IsClosing(firstId))
                return lineOf(last->header).IndentAmount() + (isBody ? 0 : tabSize);
        }
        bool canStart = next && isFirstOnLine(*next);
        if (IsLabel(firstId)) {
            // A label lines up with the label before it. If there is none, the walk goes on to the
            // brace of the switch and the amount comes from there.
            if (canStart && IsLabel(next->id, idBehindNext)) return lineOf(next->startOffset).IndentAmount();
        } else if (canStart && !Kinds.IsClosing(firstId)) {
            // Behind a comma, what stands below a colon is the value of a member.
            bool isAfterColon = step && step->id == Id::Colon && (last->id != Id::Comma || IsDeclaration(next->id));
            // Tells whether next begins something new, judged by what stands before it. A comma
            // does not count when the last token is a semicolon: for "const a = 1," with "b = 2;"
            // below it, the walk passes b and reaches const. The last condition lets statements
            // end without a semicolon.
            bool isAfterEnd = !step || Kinds.IsOpening(step->id) || step->id == Id::SemiColon || isAfterColon ||
                              (step->id == Id::Comma && last->id != Id::SemiColon) ||
                              (step->header < 0 && !IsUnfinished(step->id) && step->id != Id::Comma);
            if (isAfterEnd && !GoesOn(next->id)) {
                isInCondition = step && step->id == Id::OpenParenthesis && steps.IsCondition();
                break;
            }
        }
        if (!step) {
            // The script begins with next, so its line serves as the start of the statement.
            if (next) break;
            // Nothing but comments: what follows stands below the first line of the last one.
            reader.SetOffset(snapshotOffset.Offset());
            auto before = reader.ReadTokenReverse();
            while (before && !Id::IsCommentClassificationType(before->Id())) before = reader.ReadTokenReverse();
            return before ? lineOf(before->StartOffset()).IndentAmount() : defaultAmount;
        }
        // Code in a template is laid out with the text around it, so the brackets further out say
        // nothing here.
        if (step->id == Id::TemplateCodeStart) return defaultAmount;
        if (Kinds.IsOpening(step->id)) {
            int32_t start = step->startOffset;
            // A condition or a list of parameters may take several lines. The body belongs to the first.
            if (step->id == Id::OpenCurlyBrace) {
                // For "(a, b) => {" this steps over the arrow to the closed parenthesis, whose
                // start offset is that of its opening sign.
                auto header = steps.Next();
                if (header && header->id == Id::OperatorArrow) header = steps.Next();
                if (header && header->id == Id::CloseParenthesis) start = header->startOffset;
            }
            // With a tab size of 4 and the opening bracket's line indented by 4, the closing one
            // gets 4 and content gets 8.
            return lineOf(start).IndentAmount() + (Kinds.IsClosing(firstId) ? 0 : tabSize);
        }
        // Has to take the id of next before step replaces it.
        idBehindNext = next ? next->id : int32_t(Id::Invalid);
        next = step;
    }

    // Both breaks out of the loop require next, and last is set before it, so neither is empty
    // here.
    int32_t amount = lineOf(next->startOffset).IndentAmount();
    // A closing bracket gets here when the walk reached the start of the script without meeting
    // its partner.
    if (Kinds.IsClosing(firstId)) return amount;
    // In an object, "default: 1," ends with a comma; a statement below a label does not.
    bool isMember = last->id == Id::Comma && next->id == Id::KeywordDefault;
    if (IsLabel(next->id, idBehindNext) && !isMember && firstId != Id::OpenCurlyBrace) return amount + tabSize;
    if (firstId == Id::OpenCurlyBrace) return amount;
    bool goesOn = IsUnfinished(last->id) || (last->id == Id::Comma && IsDeclaration(next->id)) ||
                  (firstId != Id::Invalid && GoesOn(firstId));
    auto line = lineOf(last->startOffset);
    // The first line of a continuation goes one tab in: below "total = a +" at 4 stands 8. Once
    // the last token is on a later line than the start, the default amount applies.
    bool isOnFirstLine = line.StartOffset() <= next->startOffset;
    // Operands within a condition stay below each other: if "a &&" stands alone on the line below
    // "if (", the next operand starts under a.
    if (goesOn && isInCondition) return amount;
    if (goesOn) return isOnFirstLine ? amount + tabSize : defaultAmount;
    // A line that goes on with a member or an operator: there may be more of them.
    if (!isOnFirstLine && last->id != Id::SemiColon) {
        // A second reader, because the first one belongs to the walk. It looks at how the line of
        // the last token begins, such as ".then(x)".
        text::TextSnapshotReader start(snapshot, line.FirstNonWhitespaceCharacterOffset());
        auto token = start.Token();
        if (token && GoesOn(token->Id()) && !Kinds.IsClosing(token->Id())) return defaultAmount;
    }
    return amount;
}

// Acts on typed text alone; other changes and documents that are read-only are left as they are.
void JavaScriptIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                         editor::EditorSnapshotChangedEventArgs& arguments) {
    auto typed = arguments.TypedText();
    if (!typed || corvanta.Document()->IsReadOnly()) return;
    bool isBrace = typed == u"{" || typed == u"}" || typed == u"]" || typed == u")", isColon = typed == u":";
    if (!isBrace && !isColon) return;
    const auto& snapshot = arguments.newSnapshot;
    int32_t end = arguments.textChange->Operations()[0].InsertionEndOffset();
    auto lines = snapshot->Lines();
    auto line = lines[lines.IndexOf(end)];
    int32_t start = line.FirstNonWhitespaceCharacterOffset();
    if (start >= end) return;
    std::u16string before = snapshot->GetSubstring(start, end - start, text::LineTerminator::Newline);
    // The colon has just been typed and ends the text looked at, so a case needs its keyword and a
    // space at the start of the line.
    bool isLabel = isColon && (before == u"default:" || before.starts_with(u"case "));
    // A bracket has to be the first thing on its line. After "x = {" the text before the caret is
    // longer than what was typed, so the line stays where it is.
    if (isLabel || (isBrace && before == *typed)) ReindentLine(*this, corvanta, snapshot, end);
}

}  // namespace veltramond::languages::javascript
