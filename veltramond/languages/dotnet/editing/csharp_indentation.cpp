#include "veltramond/languages/dotnet/editing/csharp_indentation.h"

#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/lexing/structure/backward_steps.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::languages::csharp {

using Id = CSharpTokenId;

bool IsHeader(int32_t id) {
    switch (id) {
        case Id::KeywordFixed:
        case Id::KeywordFor:
        case Id::KeywordForEach:
        case Id::KeywordIf:
        case Id::KeywordLock:
        case Id::KeywordUsing:
        case Id::KeywordWhile:
            return true;
        default:
            return false;
    }
}

bool IsInVerbatimText(text::TextSnapshotReader& reader) {
    int32_t depth = 1;
    while (auto token = reader.ReadTokenReverse()) {
        depth += token->Id() == Id::InterpolatedStringEnd ? 1 : token->Id() == Id::InterpolatedStringStart ? -1 : 0;
        if (depth == 0) return reader.Snapshot()->GetSubstring(token->TextRange()).find(u'@') != std::u16string::npos;
    }
    return false;
}

namespace {

using Step = text::BackwardSteps::Step;

bool IsLabel(int32_t id) {
    return id == Id::KeywordCase || id == Id::KeywordDefault;
}

/// What cannot begin a statement.
bool GoesOn(int32_t id) {
    switch (id) {
        case Id::Dot:
        case Id::Comma:
        case Id::Colon:
        case Id::Lambda:
        case Id::QuestionMark:
        case Id::KeywordAs:
        case Id::KeywordIn:
        case Id::KeywordIs:
        case Id::ContextualKeywordAnd:
        case Id::ContextualKeywordBy:
        case Id::ContextualKeywordEquals:
        case Id::ContextualKeywordFrom:
        case Id::ContextualKeywordGroup:
        case Id::ContextualKeywordInto:
        case Id::ContextualKeywordJoin:
        case Id::ContextualKeywordLet:
        case Id::ContextualKeywordOn:
        case Id::ContextualKeywordOr:
        case Id::ContextualKeywordOrderBy:
        case Id::ContextualKeywordSelect:
        case Id::ContextualKeywordWhere:
            return true;
        case Id::OperatorIncrement:
        case Id::OperatorDecrement:
        case Id::OperatorMultiplication:
        case Id::OperatorNegation:
        case Id::OperatorOnesComplement:
        case Id::OperatorRange:
            return false;
        default:
            return Id::IsOperatorClassificationType(id) || CSharpTokenKinds().IsClosing(id);
    }
}

/// What wants something behind it, on the next line if need be.
bool IsUnfinished(int32_t id) {
    switch (id) {
        case Id::Dot:
        case Id::Colon:
        case Id::Lambda:
        case Id::QuestionMark:
        case Id::KeywordAs:
        case Id::KeywordIn:
        case Id::KeywordIs:
        case Id::KeywordNew:
            return true;
        case Id::OperatorIncrement:
        case Id::OperatorDecrement:
        case Id::OperatorGreaterThan:
            return false;
        default:
            return Id::IsOperatorClassificationType(id);
    }
}

bool BeginsValue(int32_t id) {
    return id == Id::OperatorAssignment || id == Id::Lambda || id == Id::KeywordReturn || id == Id::KeywordThrow;
}

bool IsPartOfName(int32_t id) {
    return id == Id::Identifier || id == Id::Dot || id == Id::OperatorLessThan || id == Id::OperatorGreaterThan ||
           id == Id::Comma || id == Id::CloseParenthesis || id == Id::CloseSquareBrace || Id::IsNativeType(id);
}

/// The word that makes the next statement depend on this step.
std::optional<Step> FindHeader(text::BackwardSteps& steps, const Step& step) {
    if (step.id == Id::KeywordElse || step.id == Id::KeywordDo) return step;
    auto before = step.id == Id::CloseParenthesis ? steps.Peek() : std::nullopt;
    return before && IsHeader(before->id) ? before : std::nullopt;
}

int32_t FindAmountBehind(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount, int32_t labelCount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    const auto& kinds = CSharpTokenKinds();
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto first = reader.Token();
    bool isInside = first && first->StartOffset() < snapshotOffset.Offset();
    if (isInside && first->Id() == Id::LiteralVerbatimString)
        return (*snapshot)[first->StartOffset()] == u'@' ? 0 : defaultAmount;
    bool isInText = first && (first->Id() == Id::InterpolatedStringText || first->Id() == Id::InterpolatedStringEnd);
    if (isInText) {
        reader.GoToCurrentTokenStart();
        return IsInVerbatimText(reader) ? 0 : defaultAmount;
    }
    if ((isInside && (!kinds.IsBlank(first->Id()) || first->Id() == Id::CommentMultiLine))) return defaultAmount;
    if (dotnet::IsDirective(*snapshot, snapshotOffset.Offset())) return 0;
    if (isInside) reader.GoToCurrentTokenStart();
    int32_t firstId = first && !isInside ? first->Id() : int32_t(Id::Invalid);

    // Who has placed a line further right that goes on with another has a reason.
    int32_t leastAmount = firstId != Id::Invalid && GoesOn(firstId) ? defaultAmount : 0;

    auto lines = snapshot->Lines();
    int32_t tabSize = snapshot->TabSize();
    auto lineOf = [&](int32_t offset) { return lines[lines.IndexOf(offset)]; };
    auto isFirstOnLine = [&](const Step& step) {
        return lineOf(step.startOffset).FirstNonWhitespaceCharacterOffset() == step.startOffset;
    };

    text::BackwardSteps steps(reader, kinds, FarthestIndentSource);
    // From the last step before the line back to the first one of its statement.
    std::optional<Step> last, second, next;
    bool isItem = false, isFirstInBlock = false;
    // Whether the statement has come to a value, and whether that may be an object whose braces follow.
    bool hasValue = false, isNewObject = false, isNameSoFar = true;
    // `int a when b => c` is no variable.
    bool isArm = false;
    while (true) {
        auto step = steps.Next();
        if (steps.IsBeyondLimit()) return defaultAmount;
        auto header = step ? FindHeader(steps, *step) : std::nullopt;
        if (step && !last) {
            last = step;
            // Who breaks a line before a bracket, behind a comma or an operator, goes on in front of it.
            int32_t offset = snapshotOffset.Offset();
            bool isBroken = (last->id == Id::Comma || IsUnfinished(last->id)) &&
                            lineOf(offset).FirstNonWhitespaceCharacterOffset() < offset;
            if (isBroken && kinds.IsClosing(firstId)) firstId = Id::Invalid;
            if (header && !kinds.IsClosing(firstId)) {
                bool isLevel =
                    firstId == Id::OpenCurlyBrace || (firstId == Id::KeywordUsing && header->id == Id::KeywordUsing);
                return lineOf(header->startOffset).IndentAmount() + (isLevel ? 0 : tabSize);
            }
        }
        bool canStart = next && isFirstOnLine(*next);
        if (IsLabel(firstId)) {
            if (canStart && IsLabel(next->id)) return lineOf(next->startOffset).IndentAmount();
        } else if (canStart && !kinds.IsClosing(firstId)) {
            // A semicolon or a body belongs to the whole of it: `class A : B,` and more bases below.
            bool isInList = last->id != Id::SemiColon && last->id != Id::CloseCurlyBrace &&
                            (last->id == Id::Comma || firstId != Id::OpenCurlyBrace);
            bool isBaseType = isNameSoFar && (last->id == Id::CloseCurlyBrace || firstId == Id::OpenCurlyBrace);
            bool isBehindEnd = !step || kinds.IsOpening(step->id) || step->id == Id::SemiColon ||
                               (step->id == Id::Colon && !isBaseType) || (step->id == Id::Comma && isInList) ||
                               (!header && !IsUnfinished(step->id) && step->id != Id::Comma);
            if (isBehindEnd && !GoesOn(next->id)) {
                // What stands in square brackets above it may be its attributes.
                auto before = step;
                while (before && before->id == Id::CloseSquareBrace && isFirstOnLine(*before)) before = steps.Next();
                isFirstInBlock = before && before->id == Id::OpenCurlyBrace;
                isItem = before && (kinds.IsOpening(before->id) || before->id == Id::Comma);
                break;
            }
        }
        if (!step) {
            if (!next) return defaultAmount;
            break;
        }
        if (step->id == Id::InterpolatedCodeStart) return defaultAmount;
        if (kinds.IsOpening(step->id)) {
            // `f(a, b =>` with braces below
            bool isInnerBlock =
                firstId == Id::OpenCurlyBrace && step->id == Id::OpenParenthesis && next && last->id != Id::Comma;
            if (isInnerBlock) return lineOf(last->startOffset).IndentAmount();
            int32_t start = step->startOffset;
            // What stands in parentheses may take several lines. The body belongs to the first.
            auto before = step->id == Id::OpenCurlyBrace && !isFirstOnLine(*step) ? steps.Next() : std::nullopt;
            if (before && before->id == Id::Lambda) before = steps.Next();
            if (before && before->id == Id::CloseParenthesis) start = before->startOffset;
            int32_t amount = lineOf(start).IndentAmount();
            return kinds.IsClosing(firstId) ? amount : std::max(amount + tabSize, leastAmount);
        }
        second = next;
        next = step;
        hasValue |= BeginsValue(step->id);
        if (BeginsValue(step->id)) isArm = step->id == Id::Lambda;
        isNewObject |= isNameSoFar && (step->id == Id::KeywordNew || step->id == Id::KeywordSwitch);
        isNameSoFar &= IsPartOfName(step->id) || (!second && step->id == Id::CloseCurlyBrace);
    }

    int32_t amount = lineOf(next->startOffset).IndentAmount();
    if (firstId == Id::OpenCurlyBrace && isNewObject) {
        // `select new A` with braces below
        auto line = lineOf(last->startOffset);
        auto token = text::TextSnapshotReader(snapshot, line.FirstNonWhitespaceCharacterOffset()).Token();
        if (token && token->Id() == Id::ContextualKeywordSelect) return line.IndentAmount();
    }
    if (kinds.IsClosing(firstId) || firstId == Id::OpenCurlyBrace) return amount;
    if (IsLabel(next->id)) return amount + tabSize;
    if (last->id == Id::SemiColon || last->id == Id::CloseCurlyBrace) return amount;
    // `label:`
    if (last->id == Id::Colon && second && second->startOffset == last->startOffset && next->id == Id::Identifier) {
        // It may stand anywhere, and what follows it belongs where the label would as a statement.
        constexpr int32_t MostLabels = 20;
        return labelCount < MostLabels ? FindAmountBehind({snapshot, next->startOffset}, amount, labelCount + 1) : amount;
    }
    // The items of a list stand below each other.
    bool isVariable = isFirstInBlock && second && !isArm &&
                      (Id::IsNativeType(next->id) || (next->id == Id::Identifier && second->id == Id::Identifier));
    if (last->id == Id::Comma && isItem && !isVariable) return amount;
    auto line = lineOf(last->startOffset);
    bool isOnFirstLine = line.StartOffset() <= next->startOffset;
    bool goesOn = IsUnfinished(last->id) || last->id == Id::Comma || (hasValue && !isNewObject) ||
                  (firstId != Id::Invalid && GoesOn(firstId));
    if (goesOn) return isOnFirstLine ? std::max(amount + tabSize, leastAmount) : defaultAmount;
    // Behind a line that goes on with a member or an operator there may be more of them.
    text::TextSnapshotReader start(snapshot, line.FirstNonWhitespaceCharacterOffset());
    auto token = start.Token();
    bool hasMore = !isOnFirstLine && token && GoesOn(token->Id()) && !kinds.IsClosing(token->Id());
    return hasMore ? defaultAmount : amount;
}

int32_t FindAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    return FindAmountBehind(snapshotOffset, defaultAmount, 0);
}

}  // namespace

const dotnet::IndentRules IndentRules = {
    .findAmount = FindAmount,
    .isPlaced =
        [](std::u16string_view typed, std::u16string_view line) {
            if (typed == u"(") return line == u"using (" || line == u"using(";
            if (typed == u":" && (line == u"default:" || line.starts_with(u"case ") || line.starts_with(u"where ")))
                return true;
            if (typed == u">") return line == u"=>";
            return line == typed && std::u16string_view(u"{}]):.#?&|+").find(typed) != typed.npos;
        },
    .brackets = {.canAutoIndentCurlyBraces = true,
                 .canAutoIndentSquareBraces = true,
                 .canAutoIndentParentheses = true,
                 .openCurlyBraceTokenId = Id::OpenCurlyBrace,
                 .closeCurlyBraceTokenId = Id::CloseCurlyBrace,
                 .openSquareBraceTokenId = Id::OpenSquareBrace,
                 .closeSquareBraceTokenId = Id::CloseSquareBrace,
                 .openParenthesisTokenId = Id::OpenParenthesis,
                 .closeParenthesisTokenId = Id::CloseParenthesis},
};

}  // namespace veltramond::languages::csharp
