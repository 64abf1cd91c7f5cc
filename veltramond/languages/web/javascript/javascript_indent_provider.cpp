#include "veltramond/languages/web/javascript/javascript_indent_provider.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/languages/web/javascript/code_services.h"
#include "veltramond/languages/web/javascript/script_tokens.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <limits>

namespace veltramond::languages::javascript {
namespace {

using Id = JavaScriptTokenId;
using Role = ScriptRole;

/// Whoever presses Enter does not wait for more to be read.
constexpr int32_t LongestScript = 150'000;
/// What follows in the same line tells all by its first words.
constexpr int32_t LongestRest = 200;

bool IsOpening(const ScriptToken& token) {
    switch (token.role) {
        case Id::OpenCurlyBrace:
        case Id::OpenSquareBrace:
        case Id::OpenParenthesis:
        case Id::TemplateCodeStart:
        case Role::ArrowParenthesis:
            return true;
    }
    return false;
}

/// Also of one that closes nothing.
bool IsClosing(const ScriptToken& token) {
    switch (token.id) {
        case Id::CloseCurlyBrace:
        case Id::CloseSquareBrace:
        case Id::CloseParenthesis:
        case Id::TemplateCodeEnd:
            return true;
    }
    return false;
}

bool IsDeclaration(const ScriptToken& token) {
    return token.role == Id::KeywordVar || token.role == Id::ReservedKeywordLet || token.role == Id::ReservedKeywordConst;
}

/// Whether a parenthesis behind this token encloses arguments.
bool IsCalled(const ScriptToken& token) {
    switch (token.role) {
        case Id::Identifier:
        case Id::PrivateName:
        case Id::OperatorOptionalChaining:
        case Id::ReservedKeywordSuper:
        case Role::MetaObject:
            return true;
    }
    return IsClosing(token);
}

/// Signs that cannot begin a statement.
bool GoesOn(const ScriptToken& token) {
    switch (token.role) {
        case Id::Dot:
        case Id::Comma:
        case Id::Colon:
        case Id::QuestionMark:
        case Id::KeywordInstanceOf:
        case Id::KeywordIn:
            return true;
    }
    return !token.isPrefix && Id::IsOperatorClassificationType(token.role);
}

/// What wants something behind it, on the next line if need be.
bool IsUnfinished(const ScriptToken& token) {
    switch (token.role) {
        case Id::Dot:
        case Id::QuestionMark:
        case Id::Colon:
        case Id::KeywordNew:
        case Id::KeywordTypeOf:
        case Id::KeywordInstanceOf:
        case Id::KeywordIn:
        case Role::LoopIn:
        case Role::LoopOf:
        case Id::ReservedKeywordExtends:
            return true;
    }
    return IsDeclaration(token) || Id::IsOperatorClassificationType(token.role);
}

bool BeginsValue(const ScriptToken& token) {
    return token.role == Id::OperatorAssignment || token.role == Id::OperatorArrow ||
           (token.role == Id::Colon && !token.isConditional);
}

/// Where to begin to read for a place far down: at a word that stands as far left as any. -1 if there is none.
int32_t FindStart(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    if (offset <= LongestScript) return 0;
    auto lines = snapshot->Lines();
    int32_t start = -1, least = std::numeric_limits<int32_t>::max(), end = lines.IndexOf(offset);
    for (int32_t i = lines.IndexOf(offset - LongestScript) + 1; i < end && least > 0; ++i) {
        auto line = lines[i];
        int32_t first = line.FirstNonWhitespaceCharacterOffset(), amount = line.IndentAmount();
        if (amount >= least || first == line.EndOffset()) continue;
        auto token = text::TextSnapshotReader(snapshot, first).Token();
        bool isWord = token && (token->Id() == Id::Identifier || Id::IsKeywordClassificationType(token->Id()));
        if (!isWord) continue;
        least = amount;
        start = line.StartOffset();
    }
    return start;
}

/// A script with a new line at some place, which is to be indented.
class NewLine {
public:
    NewLine(const text::TextSnapshot& snapshot, int32_t startOffset, int32_t offset, int32_t defaultAmount)
        : lines(snapshot.Lines()),
          tabSize(snapshot.TabSize()),
          startOffset(startOffset),
          place(offset - startOffset),
          defaultAmount(defaultAmount) {
        auto line = lines[lines.IndexOf(offset)];
        isInLine = line.FirstNonWhitespaceCharacterOffset() < offset;
        int32_t end = std::min(line.EndOffset(), offset + LongestRest);
        text::StringTextBufferReader reader(snapshot.GetSubstring({startOffset, offset}, text::LineTerminator::Newline) +
                                            u'\n' + snapshot.GetSubstring({offset, end}, text::LineTerminator::Newline));
        script = ReadScript(reader);
    }

    int32_t FindAmount() {
        auto next = int32_t(script.tokens.size()) - 1;
        while (next > 0 && At(next - 1).startOffset > place) --next;
        // Texts and comments are left alone.
        if (next > 0 && At(next - 1).EndOffset() > place) return defaultAmount;
        int32_t last = Before(next);
        ScriptToken first = At(next);
        // Who breaks a line before a bracket, behind a comma or an operator, goes on in front of it; so does who has opened
        // another one since.
        if (IsClosing(first)) {
            bool isNext = (!isInLine && first.partner >= 0) || first.partner == FindOpening(last);
            if (isNext && (!isInLine || !IsOpenEnd(last))) return FindAmountOfEnd(first);
            first = script.tokens.back();
        }
        bool isBrace = first.role == Id::OpenCurlyBrace;
        if (!isBrace && !first.IsCaseLabel() && next > 0 && At(next - 1).IsComment() && IsFirstOnLine(next - 1))
            return GetIndent(next - 1);
        if (last < 0) return defaultAmount;
        int32_t header = FindHeader(last);
        return header >= 0 ? GetIndent(header) + (isBrace ? 0 : tabSize) : FindAmountBehind(last, first);
    }

private:
    /// Goes back to where the statement or the item begins that the last token belongs to.
    int32_t FindAmountBehind(int32_t last, const ScriptToken& first) const {
        int32_t item = last, before = -1;
        while (true) {
            if (IsPairEnd(item)) {
                item = At(item).partner;
            } else if (IsOpening(At(item))) {
                return GetIndentAround(item) + tabSize;
            }
            before = Before(item);
            if (IsFirstOnLine(item)) {
                if (first.IsCaseLabel()) {
                    if (At(item).IsCaseLabel()) return GetIndent(item);
                } else if (BeginsItem(item, before, At(last))) {
                    break;
                }
            }
            if (before < 0) break;
            item = before;
        }

        int32_t amount = GetIndent(item);
        if (first.role == Id::OpenCurlyBrace) return amount;
        if (At(item).IsCaseLabel()) return amount + tabSize;
        if (At(item).role == Role::Label && Before(last) == item) return amount;
        bool canGoOn = !IsOpenEnd(last) && At(last).role != Id::SemiColon && GoesOn(first);
        bool isListed = At(last).role == Id::Comma && IsDeclaration(At(item));
        if (!canGoOn && !isListed && !IsUnfinished(At(last))) return amount;
        bool isInParentheses = before >= 0 && At(before).role == Id::OpenParenthesis;
        bool isBranch = first.role == Id::QuestionMark || first.isConditional;
        if (isInParentheses && !isBranch && (Before(before) < 0 || !IsCalled(At(Before(before))))) return amount;
        if (canGoOn) return GetIndentOfSign(first, last, item);
        return LineOf(last) == LineOf(item) || defaultAmount <= amount ? amount + tabSize : defaultAmount;
    }

    const ScriptToken& At(int32_t index) const { return script.tokens[size_t(index)]; }
    int32_t LineOf(int32_t index) const { return script.LineOf(At(index).startOffset); }
    /// The token before, if it is no comment. -1 for none.
    int32_t Before(int32_t index) const {
        do {
            --index;
        } while (index >= 0 && At(index).IsComment());
        return index;
    }
    bool IsFirstOnLine(int32_t index) const {
        return index == 0 || script.LineOf(At(index - 1).EndOffset()) < LineOf(index);
    }
    bool IsPairEnd(int32_t index) const { return At(index).partner >= 0 && At(index).partner < index; }
    int32_t GetIndent(int32_t index) const {
        return lines[lines.IndexOf(startOffset + At(index).startOffset)].IndentAmount();
    }

    /// The innermost bracket that is open behind the token at the index, or -1.
    int32_t FindOpening(int32_t index) const {
        for (; index >= 0 && !IsOpening(At(index)); index = Before(index))
            if (IsPairEnd(index)) index = At(index).partner;
        return index;
    }

    /// Whether the token at the index, if any, wants something behind it.
    bool IsOpenEnd(int32_t index) const { return index >= 0 && (At(index).role == Id::Comma || IsUnfinished(At(index))); }

    /// A condition or a list of parameters may take several lines. The body belongs to the first.
    int32_t GetIndentAround(int32_t opening) const {
        int32_t before = At(opening).role == Id::OpenCurlyBrace ? Before(opening) : -1;
        if (before >= 0 && At(before).role == Id::OperatorArrow) before = Before(before);
        bool isBehindList = before >= 0 && At(before).role == Id::CloseParenthesis && At(before).partner >= 0;
        return GetIndent(isBehindList ? At(before).partner : opening);
    }

    int32_t FindAmountOfEnd(const ScriptToken& bracket) const {
        if (bracket.partner >= 0) return GetIndentAround(bracket.partner);
        // What it closes may begin before the first token.
        return startOffset > 0 && GetIndent(0) >= tabSize ? GetIndent(0) - tabSize : defaultAmount;
    }

    /// A sign that begins a line stands below the last one that did so: a colon below its `?`.
    int32_t GetIndentOfSign(const ScriptToken& sign, int32_t last, int32_t item) const {
        int32_t colonCount = 0;
        for (int32_t i = last; i > item; i = Before(i)) {
            if (IsPairEnd(i)) i = At(i).partner;
            if (i <= item) break;
            if (At(i).isConditional) ++colonCount;
            bool isOtherCondition = sign.isConditional && (At(i).role != Id::QuestionMark || colonCount-- > 0);
            if (!IsFirstOnLine(i) || isOtherCondition) continue;
            bool isBranch = At(i).isConditional || At(i).role == Id::QuestionMark;
            if (GoesOn(At(i))) return GetIndent(i) + (isBranch && !sign.isConditional ? tabSize : 0);
            if (BeginsValue(At(Before(i)))) return GetIndent(i) + tabSize;
        }
        return GetIndent(item) + tabSize;
    }

    /// The keyword that makes the next statement depend on this token, or -1.
    int32_t FindHeader(int32_t index) const {
        const auto& token = At(index);
        if (token.role == Id::KeywordElse || token.role == Id::KeywordDo) return index;
        return token.isConditionEnd ? Before(token.partner) : -1;
    }

    /// Whether a token begins a statement, or an item of a list that does not end before the last token.
    bool BeginsItem(int32_t index, int32_t before, const ScriptToken& last) const {
        const auto& token = At(index);
        if (before < 0 || IsOpening(At(before))) return true;
        if (At(before).role == Id::Comma && last.role != Id::SemiColon) return true;
        return token.startsItem && !token.BeginsBody() && FindHeader(before) < 0;
    }

    text::TextSnapshotLineCollection lines;
    int32_t tabSize;
    /// The tokens count from here.
    int32_t startOffset;
    int32_t place;
    int32_t defaultAmount;
    /// Whether there is something before it in its line.
    bool isInLine;
    Script script;
};

}  // namespace

JavaScriptIndentProvider::JavaScriptIndentProvider() : DelimiterIndentProvider(GetIndentSettings()) {}

int32_t JavaScriptIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    int32_t start = snapshot ? FindStart(snapshot, snapshotOffset.Offset()) : -1;
    return start >= 0 ? NewLine(*snapshot, start, snapshotOffset.Offset(), defaultAmount).FindAmount() : defaultAmount;
}

void JavaScriptIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                         editor::EditorSnapshotChangedEventArgs& arguments) {
    const auto& snapshot = arguments.newSnapshot;
    auto lines = snapshot->Lines();
    auto places = FindTypedSigns(corvanta, arguments, u"{}]):.?&|");
    std::erase_if(places, [&](int32_t end) {
        int32_t start = lines[lines.IndexOf(end)].FirstNonWhitespaceCharacterOffset();
        std::u16string before = snapshot->GetSubstring(start, std::min(end - start, 9), text::LineTerminator::Newline);
        bool isLabel = (*snapshot)[end - 1] == u':' && (before == u"default:" || before.starts_with(u"case "));
        return !isLabel && before.size() != 1;
    });
    ReindentLines(*this, snapshot, places);
}

}  // namespace veltramond::languages::javascript
