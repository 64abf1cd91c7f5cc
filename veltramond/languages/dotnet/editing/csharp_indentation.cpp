#include "veltramond/languages/dotnet/editing/csharp_indentation.h"

#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/lexing/structure/backward_steps.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <vector>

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

/// What stands before a line: its statement, or its item of a list, back to the start. The line goes on with it or follows.
struct CodeBefore {
    /// From the last token back to the first. A part in brackets is one step.
    std::vector<Step> steps;
    /// The first token of the line itself, if there is one.
    int32_t nextId;
    /// `if (a)`: the word that waits for a statement.
    std::optional<Step> header;
    /// The bracket around the line, when nothing else begins on a line of its own behind it.
    std::optional<Step> opening;
    bool isItem = false, isFirstInBlock = false;

    const Step& Last() const { return steps.front(); }
    const Step& First() const { return steps.back(); }
    bool IsNextClosing() const { return CSharpTokenKinds().IsClosing(nextId); }

    /// Where more than a name stands before its end, or a block behind one.
    std::vector<Step>::const_iterator FindNameStart() const {
        bool isBehindBlock = !steps.empty() && Last().id == Id::CloseCurlyBrace;
        return std::find_if_not(steps.begin() + isBehindBlock, steps.end(),
                                [](const Step& step) { return IsPartOfName(step.id); });
    }
    /// `new A`, or `a switch`: its braces may follow.
    bool IsNewObject() const {
        auto word = FindNameStart();
        return word != steps.end() && (word->id == Id::KeywordNew || word->id == Id::KeywordSwitch);
    }
    bool HasValue() const { return std::ranges::any_of(steps, BeginsValue, &Step::id); }
    /// `int a = 1,`, but not `int a when b => c,`
    bool IsVariable() const {
        auto value = std::ranges::find_if(steps.rbegin(), steps.rend(), BeginsValue, &Step::id);
        bool isArm = value != steps.rend() && value->id == Id::Lambda;
        if (!isFirstInBlock || isArm || steps.size() < 2) return false;
        return Id::IsNativeType(First().id) ||
               (First().id == Id::Identifier && steps[steps.size() - 2].id == Id::Identifier);
    }
};

text::TextSnapshotLine LineAt(const text::TextSnapshot& snapshot, int32_t offset) {
    auto lines = snapshot.Lines();
    return lines[lines.IndexOf(offset)];
}

/// Whether the first step so far begins the statement. The one before it tells, and whether that ends a header.
bool IsStart(const CodeBefore& code, const std::optional<Step>& before, bool isHeader) {
    if (code.IsNextClosing()) return false;
    if (IsLabel(code.nextId)) return IsLabel(code.First().id);
    if (GoesOn(code.First().id)) return false;
    if (!before || CSharpTokenKinds().IsOpening(before->id) || before->id == Id::SemiColon) return true;
    int32_t lastId = code.Last().id;
    bool isBeforeBlock = code.nextId == Id::OpenCurlyBrace;
    switch (before->id) {
        case Id::Comma:
            // A semicolon or a body belongs to the whole of it: `class A : B,` and more bases below.
            return lastId == Id::Comma || (lastId != Id::SemiColon && lastId != Id::CloseCurlyBrace && !isBeforeBlock);
        case Id::Colon: {
            bool isBaseType = code.FindNameStart() == code.steps.end();
            return !isBaseType || (lastId != Id::CloseCurlyBrace && !isBeforeBlock);
        }
        default:
            return !isHeader && !IsUnfinished(before->id);
    }
}

/// Reads back from a line. Nothing where nobody can tell.
std::optional<CodeBefore> ReadCodeBefore(text::TextSnapshotReader& reader, int32_t lineOffset, int32_t nextId) {
    const auto& snapshot = *reader.Snapshot();
    auto isFirstOnLine = [&](int32_t offset) {
        return LineAt(snapshot, offset).FirstNonWhitespaceCharacterOffset() == offset;
    };
    CodeBefore code{.nextId = nextId};
    text::BackwardSteps steps(reader, CSharpTokenKinds(), FarthestIndentSource);
    while (true) {
        auto step = steps.Next();
        if (steps.IsBeyondLimit()) return std::nullopt;
        auto header = step ? FindHeader(steps, *step) : std::nullopt;
        if (step && code.steps.empty()) {
            // Who breaks a line before a bracket, behind a comma or an operator, goes on in front of it.
            bool isBroken = (step->id == Id::Comma || IsUnfinished(step->id)) &&
                            LineAt(snapshot, lineOffset).FirstNonWhitespaceCharacterOffset() < lineOffset;
            if (isBroken && code.IsNextClosing()) code.nextId = Id::Invalid;
            if (!code.IsNextClosing()) code.header = header;
            if (code.header) return code;
        }
        bool isStart =
            !code.steps.empty() && isFirstOnLine(code.First().startOffset) && IsStart(code, step, header.has_value());
        if (isStart) {
            // What stands in square brackets above it may be its attributes.
            while (step && step->id == Id::CloseSquareBrace && isFirstOnLine(step->startOffset)) step = steps.Next();
            code.isFirstInBlock = step && step->id == Id::OpenCurlyBrace;
            code.isItem = step && (CSharpTokenKinds().IsOpening(step->id) || step->id == Id::Comma);
            return code;
        }
        if (!step) return code.steps.empty() ? std::nullopt : std::optional(code);
        if (step->id == Id::InterpolatedCodeStart) return std::nullopt;
        if (CSharpTokenKinds().IsOpening(step->id)) {
            code.opening = step;
            // What stands in parentheses may take several lines. The body belongs to the first.
            auto before = step->id == Id::OpenCurlyBrace && !isFirstOnLine(step->startOffset) ? steps.Next() : std::nullopt;
            if (before && before->id == Id::Lambda) before = steps.Next();
            if (before && before->id == Id::CloseParenthesis) code.opening->startOffset = before->startOffset;
            return code;
        }
        code.steps.push_back(*step);
    }
}

int32_t FindAmount(const text::TextSnapshotOffset& place, int32_t defaultAmount, int32_t labelCount);

/// The column of a line by what stands before it.
int32_t FindAmountBehind(const CodeBefore& code, const text::TextSnapshotOffset& place, int32_t defaultAmount,
                         int32_t labelCount) {
    const auto& snapshot = *place.Snapshot();
    auto lineOf = [&](const Step& step) { return LineAt(snapshot, step.startOffset); };
    auto amountOf = [&](const Step& step) { return lineOf(step).IndentAmount(); };
    // Who has placed a line further right that goes on with another has a reason.
    auto deeper = [&](int32_t amount) {
        return std::max(amount + snapshot.TabSize(), GoesOn(code.nextId) ? defaultAmount : 0);
    };
    bool isBlock = code.nextId == Id::OpenCurlyBrace;
    if (code.header) {
        bool isLevel = isBlock || (code.nextId == Id::KeywordUsing && code.header->id == Id::KeywordUsing);
        return amountOf(*code.header) + (isLevel ? 0 : snapshot.TabSize());
    }
    if (code.opening) {
        // `f(a, b =>` with braces below
        bool isArgument =
            isBlock && code.opening->id == Id::OpenParenthesis && !code.steps.empty() && code.Last().id != Id::Comma;
        if (isArgument) return amountOf(code.Last());
        return code.IsNextClosing() ? amountOf(*code.opening) : deeper(amountOf(*code.opening));
    }

    const Step &first = code.First(), &last = code.Last();
    const int32_t amount = amountOf(first);
    auto lineStart = text::TextSnapshotReader(place.Snapshot(), lineOf(last).FirstNonWhitespaceCharacterOffset()).Token();
    int32_t lineId = lineStart ? lineStart->Id() : int32_t(Id::Invalid);
    // `select new A` with braces below
    if (isBlock && lineId == Id::ContextualKeywordSelect && code.IsNewObject()) return amountOf(last);
    if (isBlock || code.IsNextClosing() || (IsLabel(code.nextId) && IsLabel(first.id))) return amount;
    if (IsLabel(first.id)) return amount + snapshot.TabSize();
    if (last.id == Id::SemiColon || last.id == Id::CloseCurlyBrace) return amount;
    // `label:` may stand anywhere, and what follows it belongs where the label would as a statement.
    if (last.id == Id::Colon && code.steps.size() == 2 && first.id == Id::Identifier)
        return FindAmount({place.Snapshot(), first.startOffset}, amount, labelCount + 1);
    // The items of a list stand below each other.
    if (last.id == Id::Comma && code.isItem && !code.IsVariable()) return amount;
    bool isOnFirstLine = lineOf(last).StartOffset() <= first.startOffset;
    bool goesOn =
        IsUnfinished(last.id) || last.id == Id::Comma || (code.HasValue() && !code.IsNewObject()) || GoesOn(code.nextId);
    if (goesOn) return isOnFirstLine ? deeper(amount) : defaultAmount;
    // Behind a line that goes on with a member or an operator there may be more of them.
    bool hasMore = !isOnFirstLine && GoesOn(lineId) && !CSharpTokenKinds().IsClosing(lineId);
    return hasMore ? defaultAmount : amount;
}

int32_t FindAmount(const text::TextSnapshotOffset& place, int32_t defaultAmount, int32_t labelCount) {
    constexpr int32_t MostLabels = 20;
    const auto& snapshot = place.Snapshot();
    if (!snapshot || labelCount > MostLabels) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, place.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto next = reader.Token();
    bool isInside = next && next->StartOffset() < place.Offset();
    if (isInside && next->Id() == Id::LiteralVerbatimString)
        return (*snapshot)[next->StartOffset()] == u'@' ? 0 : defaultAmount;
    bool isInText = next && (next->Id() == Id::InterpolatedStringText || next->Id() == Id::InterpolatedStringEnd);
    if (isInText) {
        reader.GoToCurrentTokenStart();
        return IsInVerbatimText(reader) ? 0 : defaultAmount;
    }
    bool isBlank = next && CSharpTokenKinds().IsBlank(next->Id()) && next->Id() != Id::CommentMultiLine;
    if (isInside && !isBlank) return defaultAmount;
    if (dotnet::IsDirective(*snapshot, place.Offset())) return 0;
    if (isInside) reader.GoToCurrentTokenStart();
    auto code = ReadCodeBefore(reader, place.Offset(), next && !isInside ? next->Id() : int32_t(Id::Invalid));
    return code ? FindAmountBehind(*code, place, defaultAmount, labelCount) : defaultAmount;
}

}  // namespace

const dotnet::IndentRules IndentRules = {
    .findAmount = [](const text::TextSnapshotOffset& place,
                     int32_t defaultAmount) { return FindAmount(place, defaultAmount, 0); },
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
