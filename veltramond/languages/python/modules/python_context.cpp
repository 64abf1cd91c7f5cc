/*
 * Tells what stands at a place in the code by reading tokens backwards from it, without a syntax
 * tree. CreateContext makes a ContextReader for each call. Its Read first sorts out comments and
 * literals, then looks either for the call around the place or for the word at it, an import
 * before it and the operand in front of a dot. All of them move the same token reader, so each
 * search sets the offset before it begins. A closed pair of brackets counts as one step backwards.
 */
#include "veltramond/languages/python/modules/python_context.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/python_token_reader.h"
#include "veltramond/languages/python/syntax/scanner.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/lexing/structure/backward_steps.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

using Id = PythonTokenId;
using Step = text::BackwardSteps::Step;

/// In characters. Nobody waits for what is further away.
constexpr int32_t FarthestSource = 4000;

// Keywords count as well, since `in` may be the beginning of `index`.
bool IsWord(int32_t id) {
    return Id::IsName(id) || Id::IsKeywordClassificationType(id);
}

/// Reads backwards from a place.
class ContextReader {
public:
    explicit ContextReader(const text::TextSnapshotOffset& place)
        : snapshot(place.Snapshot()), offset(place.Offset()), reader(snapshot, offset) {}

    std::optional<PythonContext> Read(PythonContextKind kind) {
        // FindLocation relies on the reader still being where the constructor put it, so it has to
        // run before the other searches.
        PythonContext context{.snapshotOffset = {snapshot, offset}, .kind = kind, .location = FindLocation(kind)};
        // An empty range at the place, which is what comments and literals keep.
        context.initializationRange = {snapshot, offset};
        if (context.location != PythonContextLocation::Code) return context;
        if (kind == PythonContextKind::ContainingInvocation) {
            return ReadInvocation(context) ? std::optional(std::move(context)) : std::nullopt;
        }
        text::TextRange word = FindWord(kind);
        context.initializationRange = {snapshot, word};
        context.word = snapshot->GetSubstring(word);
        // Comes before the search for a dot, or the `a` in `import a.b` would be taken for an
        // operand.
        if (ReadImport(context, word.startOffset)) return context;
        // ReadImport has moved the reader, even when it found nothing.
        reader.SetOffset(word.startOffset);
        text::BackwardSteps steps(reader, PythonTokenKinds(), FarthestSource);
        auto before = steps.Next();
        if (before && before->id == Id::Dot) {
            context.target = ReadOperand(steps, before->startOffset);
            // Nothing readable is in front of the dot, as in `= .x`. Left as code with an empty
            // target, it would look like the start of an expression and be offered keywords.
            if (context.target.empty()) context.location = PythonContextLocation::BoundName;
        } else if (before && kind != PythonContextKind::Self &&
                   (before->id == Id::KeywordDef || before->id == Id::KeywordClass)) {
            // The name behind `def` or `class` is being made up. Kind Self asks about that very
            // name, so for it the place stays code.
            context.location = PythonContextLocation::BoundName;
        }
        return context;
    }

private:
    PythonContextLocation FindLocation(PythonContextKind kind) {
        auto token = reader.Token();
        // Strictly inside; at either edge, the token before the place decides.
        bool isInside = token && token->StartOffset() < offset && offset < token->EndOffset();
        if (!isInside) token = reader.PeekTokenReverse();
        // A token that ends right here still counts, so the end of a comment belongs to it. With a
        // gap between them, the place is code.
        if (!token || token->EndOffset() < offset) return PythonContextLocation::Code;
        int32_t id = token->Id();
        if (id == Id::CommentSingleLine) return PythonContextLocation::Comment;
        if (Id::IsNumberClassificationType(id) && kind == PythonContextKind::SelfAndSiblings)
            return PythonContextLocation::LiteralString;
        bool isPartOfFormatted = id != Id::LiteralBytes && !Id::IsString(id) && Id::IsStringClassificationType(id);
        if (isPartOfFormatted) {
            // Code begins behind the token that opens it, and again behind the closing quotes.
            // Everywhere else, these tokens are text.
            bool isCode = id == Id::FormattedCodeStart || (id == Id::FormattedStringEnd && !isInside);
            return isCode ? PythonContextLocation::Code : PythonContextLocation::LiteralString;
        }
        if (id != Id::LiteralBytes && !Id::IsString(id)) return PythonContextLocation::Code;
        // Without its closing quotes, it goes on.
        text::StringTextBufferReader content(snapshot->GetSubstring(token->TextRange(), text::LineTerminator::Newline));
        // At the end of `"ab"` the place is code, but at the end of `"ab` it is still in the
        // string.
        return isInside || !ReadString(content) ? PythonContextLocation::LiteralString : PythonContextLocation::Code;
    }

    text::TextRange FindWord(PythonContextKind kind) {
        reader.SetOffset(offset);
        auto token = reader.Token();
        bool isAtStart = !token || token->StartOffset() == offset;
        // Between two tokens, the word on the left is preferred: in `run(` with the place at 3, it
        // is `run`. Kind Self keeps a word that starts right at the place.
        if (!token || !IsWord(token->Id()) || (isAtStart && kind != PythonContextKind::Self)) {
            auto before = reader.PeekTokenReverse();
            if (before && before->EndOffset() == offset && IsWord(before->Id())) token = before;
        }
        // Without a word, the range is empty and lies at the place.
        return token && IsWord(token->Id()) && token->StartOffset() <= offset ? token->TextRange() : text::TextRange(offset);
    }

    /// The expression that ends at a place, with all that it is called on. The steps stand behind it.
    std::u16string ReadOperand(text::BackwardSteps& steps, int32_t end) {
        // For `a.b(1).c` with the end at 6, the steps are `(1)`, `b`, the dot and `a`, so start
        // goes from 3 to 2 to 0 and the result is `a.b(1)`.
        int32_t start = end;
        bool isOperandExpected = true;
        while (auto step = steps.Next()) {
            // A line that begins with a dot goes on with the one above.
            if (step->id == Id::LineTerminator && isOperandExpected) continue;
            if (step->id == Id::FormattedStringEnd) {
                // Its prefix tells what it is. The code in it does not matter.
                while (step && step->id != Id::FormattedStringStart) step = steps.Next();
                return step ? snapshot->GetSubstring({step->startOffset, step->endOffset}) + u"''" : std::u16string();
            }
            bool isGroup = PythonTokenKinds().IsClosing(step->id);
            bool isValue = isGroup || Id::IsName(step->id) || Id::IsStringClassificationType(step->id) ||
                           step->id == Id::KeywordTrue || step->id == Id::KeywordFalse || step->id == Id::KeywordNone;
            // An operator or another keyword stands where a value should be, so there is no
            // operand.
            if (!isValue) return {};
            start = step->startOffset;
            isOperandExpected = false;
            // A dot goes on with the chain, and so does a name or group right before a group,
            // which is what is called. In `return (a)`, the keyword is neither, and the operand is
            // `(a)`.
            auto before = steps.Peek();
            if (before && before->id == Id::Dot) {
                steps.Next();
                isOperandExpected = true;
            } else if (!before || !isGroup || !(Id::IsName(before->id) || PythonTokenKinds().IsClosing(before->id))) {
                break;
            }
        }
        // Still expecting an operand means that the steps ran out behind a dot.
        return isOperandExpected ? std::u16string() : snapshot->GetSubstring({start, end}, text::LineTerminator::Newline);
    }

    /// Whether the place is in an import, or where a name is made up.
    bool ReadImport(PythonContext& context, int32_t start) {
        reader.SetOffset(start);
        text::BackwardSteps steps(reader, PythonTokenKinds(), FarthestSource);
        // Start of the dotted name right before the word. In `import a.b.c` with the word at 11,
        // it goes back over 10, 9 and 8 to 7, and the text from 7 to 11 gives the target `a.b`.
        int32_t chainStart = start;
        bool isFirst = true, isChain = true, canBeChained = false, hasParenthesis = false, hasLineEnd = false;
        while (auto step = steps.Next()) {
            bool isDot = step->id == Id::Dot, isName = Id::IsName(step->id);
            if (isFirst && step->id == Id::KeywordAs) {
                context.location = PythonContextLocation::BoundName;
                return true;
            }
            // A name belongs to the chain only if a dot follows it, and the first other token,
            // such as a comma, ends the chain for good.
            isChain = isChain && (isDot || (isName && canBeChained));
            canBeChained = isDot;
            if (isChain) chainStart = step->startOffset;
            bool isBehindName = isFirst && isName;
            isFirst = false;
            if (step->id == Id::KeywordImport) {
                // Names may go on over several lines only in parentheses; otherwise the import
                // above is a finished statement.
                if (hasLineEnd && !hasParenthesis) return false;
                context.location = PythonContextLocation::ImportName;
                context.target = ModuleName({chainStart, start});
                int32_t end = step->startOffset;
                auto before = steps.Next();
                while (before && (Id::IsName(before->id) || before->id == Id::Dot)) before = steps.Next();
                // For `from ..pkg import x`, the target is what stands between the two keywords,
                // `..pkg`.
                if (before && before->id == Id::KeywordFrom) {
                    context.location = PythonContextLocation::FromImportIdentifier;
                    context.target = ModuleName({before->endOffset, end});
                }
                return true;
            }
            if (step->id == Id::KeywordFrom) {
                auto before = steps.Peek();
                // `raise error from cause` and `yield from items` have the same keyword but import
                // nothing, so it must begin a statement.
                bool isStatement = !before || before->id == Id::LineTerminator || before->id == Id::SemiColon ||
                                   before->id == Id::Colon || before->id == Id::KeywordLazy;
                if (!isStatement || hasLineEnd) return false;
                context.location = PythonContextLocation::ImportName;
                context.target = ModuleName({chainStart, start});
                return true;
            }
            if (step->id == Id::OpenParenthesis) {
                hasParenthesis = true;
            } else if (step->id == Id::LineTerminator) {
                hasLineEnd = true;
            } else if (isBehindName || (!isDot && !isName && step->id != Id::Comma && step->id != Id::KeywordAs)) {
                // Two names in a row, or a token that no import has, end the search, so ordinary
                // code is left after a few steps.
                return false;
            }
        }
        return false;
    }
    /// Without blanks, and without the dot behind a name.
    std::u16string ModuleName(const text::TextRange& range) const {
        std::u16string name = snapshot->GetSubstring(range);
        std::erase_if(name, [](char16_t each) { return each != u'.' && !IsIdentifierPartCharacter(each); });
        // Dots alone are kept, as in `from .. import x`, where they are the whole target.
        bool hasName = name.find_first_not_of(u'.') != name.npos;
        if (hasName && name.ends_with(u'.')) name.pop_back();
        return name;
    }

    bool ReadInvocation(PythonContext& context) {
        reader.SetOffset(offset);
        text::BackwardSteps steps(reader, PythonTokenKinds(), FarthestSource);
        int argumentIndex = 0;
        int32_t argumentStart = -1;
        while (auto step = steps.Next()) {
            // A call does not reach back over the start of a statement.
            if (step->id == Id::SemiColon || Id::BeginsStatement(step->id)) return false;
            if (step->id == Id::Comma) {
                ++argumentIndex;
                // Read backwards, the first comma is the one nearest to the place, and the maximum
                // keeps it. In `f(a, key=b` it ends at 4, so the index is 1, and the text from
                // there gives the name `key`.
                argumentStart = std::max(argumentStart, step->endOffset);
            } else if (step->id == Id::OpenSquareBrace || step->id == Id::OpenCurlyBrace) {
                // Commas counted so far were inside the bracket. In `f(a, [1, 2` the count falls
                // back to 0, and the comma behind `a` makes it 1.
                argumentIndex = 0;  // all of it is one argument
                argumentStart = -1;
            } else if (step->id == Id::OpenParenthesis) {
                auto name = steps.Peek();
                // Nothing callable stands before this parenthesis, so it only groups, and the
                // search goes on outwards.
                if (!name || !(Id::IsName(name->id) || PythonTokenKinds().IsClosing(name->id))) {
                    argumentIndex = 0;
                    argumentStart = -1;
                    continue;
                }
                argumentStart = std::max(argumentStart, step->endOffset);
                context.argumentIndex = argumentIndex;
                context.argumentName = ArgumentName({argumentStart, offset});
                context.argumentListSnapshotOffset = {snapshot, step->endOffset};
                context.argumentSnapshotOffset = {snapshot, argumentStart};
                context.initializationRange = {snapshot, name->startOffset, name->endOffset};
                context.target = ReadOperand(steps, step->startOffset);
                // ReadOperand has used up the whole target, so the next step is what stands in
                // front of it. In `def run(` these are parameters, not arguments.
                auto before = steps.Peek();
                bool isDeclaration = before && (before->id == Id::KeywordDef || before->id == Id::KeywordClass);
                return !context.target.empty() && !isDeclaration;
            }
        }
        return false;
    }
    /// "key" for `key = value`.
    std::u16string ArgumentName(const text::TextRange& range) const {
        std::u16string argument = snapshot->GetSubstring(range);
        size_t sign = argument.find(u'=');
        // `a == b` is a comparison. In `a <= b`, the part before the sign is `a <`, which is no
        // identifier and gives no name either.
        if (sign == argument.npos || argument.substr(sign).starts_with(u"==")) return {};
        std::u16string_view name = base::Trim(std::u16string_view(argument).substr(0, sign));
        return IsValidIdentifier(name) ? std::u16string(name) : std::u16string();
    }

    // The order matters: members are initialized as declared, and the reader is made from the two
    // above it.
    base::Ref<text::TextSnapshot> snapshot;
    int32_t offset;
    text::TextSnapshotReader reader;
};

}  // namespace

// Null for a deleted place, and for ContainingInvocation when there is no call around it; the
// other kinds always give a context.
std::optional<PythonContext> CreateContext(const text::TextSnapshotOffset& snapshotOffset, PythonContextKind kind) {
    return snapshotOffset.IsDeleted() ? std::nullopt : ContextReader(snapshotOffset).Read(kind);
}

}  // namespace veltramond::languages::python
