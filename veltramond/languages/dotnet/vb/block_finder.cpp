/*
 * Walks Visual Basic tokens line by line with a stack of open blocks and notes where ends are
 * missing, wrong or stray. Find sets the bounds and indentation of a line before ReadLine goes
 * through its statements, whose words open blocks, close them or end those that cannot reach so
 * far. Correct notes a mismatch with the stretch in which the mistake may lie. FindIndented, which
 * needs a finished Find, turns these stretches into a list that a new finder can take for a second
 * search that also weighs indentation.
 */
#include "veltramond/languages/dotnet/vb/block_finder.h"

#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::languages::vb {

using Id = VBTokenId;

namespace {

/// Words that people mix up at the end of a block.
bool AreAlike(int32_t left, int32_t right) {
    // Zero stands for words that are mixed up with nothing. `End Function` can end a `Sub`, but
    // `If` and `While` both give 0 and must not match.
    auto groupOf = [](int32_t id) {
        switch (id) {
            case Id::KeywordSub:
            case Id::KeywordFunction:
            case Id::KeywordOperator:
                return 1;
            case Id::KeywordGet:
            case Id::KeywordSet:
                return 2;
            case Id::KeywordClass:
            case Id::KeywordModule:
            case Id::KeywordStructure:
            case Id::KeywordInterface:
                return 3;
            default:
                return 0;
        }
    };
    return groupOf(left) != 0 && groupOf(left) == groupOf(right);
}

}  // namespace

int32_t BehindModifiers(const dotnet::DotNetTokenReader& reader, int32_t place, int32_t end) {
    while (place < end) {
        int32_t id = reader.IdAt(place);
        if (Id::IsModifier(id)) {
            ++place;
        } else if (id == Id::OperatorLessThan) {
            while (reader.IdAt(place) != Id::OperatorGreaterThan) {
                int32_t next = reader.IdAt(place);
                if (place >= end || next == Id::LineTerminator || next == Id::DocumentEnd) return place;
                // Jumping over a bracket pair keeps a `>` among the arguments from ending the
                // attribute: in `<A(1 > 0)>` only the last one does.
                place = next == Id::OpenParenthesis && reader.PartnerOf(place) > 0 ? reader.Behind(place) : place + 1;
            }
            ++place;
        } else {
            return place;
        }
    }
    return place;
}

bool IsBlockEnd(const dotnet::DotNetTokenReader& reader, int32_t place) {
    return reader.IdAt(place) == Id::KeywordEnd && Id::EndsBlock(reader.IdAt(place + 1));
}

bool IsBlockIf(const dotnet::DotNetTokenReader& reader, int32_t place) {
    // `If a Then` at the end of a line is a block, `If a Then b()` is not. A condition without
    // `Then` counts as a block when its line ends.
    while (true) {
        int32_t id = reader.IdAt(place);
        if (id == Id::LineTerminator || id == Id::DocumentEnd) return true;
        if (id == Id::KeywordThen) return reader.IdAt(place + 1) == Id::LineTerminator;
        // The code of a function in brackets has lines of its own.
        place = VBTokenKinds().IsOpening(id) && reader.PartnerOf(place) > 0 ? reader.Behind(place) : place + 1;
    }
}

// Results of an earlier call are not cleared, so a second search needs a new finder.
void BlockFinder::Find(int32_t start, int32_t end) {
    this->end = end;
    for (lineStart = start; lineStart < end; lineStart = lineEnd + 1) {
        lineEnd = lineStart;
        while (lineEnd < end && reader.IdAt(lineEnd) != Id::LineTerminator) ++lineEnd;
        Indented use = size_t(lineStart) < indented.size() ? indented[size_t(lineStart)] : Indented::None;
        bool counts = use == Indented::All || (use == Indented::Declarations && IsDeclaration());
        indentation = counts ? FindIndentation() : -1;
        // Has to come before ReadLine, which may open or close blocks: the line is compared with
        // the block that earlier lines left open.
        if (!open.empty() && indentation > open.back().indentation) open.back().isIndented = true;
        ReadLine();
    }
    lineStart = end;
    EndBlocks(0);
    // A stray end inside a line may be noted before a missing end at its start. The stable sort
    // keeps missing ends at one place as noted, the innermost block first.
    std::ranges::stable_sort(corrections, {}, &Correction::place);
}

std::vector<BlockFinder::Indented> BlockFinder::FindIndented() const {
    // Of all mistakes that reach over a place, the number changes where one begins or ends.
    std::vector<int32_t> ofAll(size_t(end) + 2), ofTypes(size_t(end) + 2);
    bool hasMistake = false;
    for (const Correction& each : corrections) {
        // Whoever writes `Next j, i` has made none.
        if (each.kind == Correction::SharedEnd) continue;
        hasMistake = true;
        auto& changes = each.isOfTypes ? ofTypes : ofAll;
        ++changes[size_t(each.startPlace)];
        // A mistake from 3 to 7 adds one at 3 and takes it away at 8. This step may land on `end`
        // + 1, which is why the lists have `end` + 2 entries.
        --changes[size_t(std::min(each.place, end)) + 1];
    }
    std::vector<Indented> found;
    if (!hasMistake) return found;
    for (int32_t place = 0, allCount = 0, typeCount = 0; place <= end; ++place) {
        allCount += ofAll[size_t(place)];
        typeCount += ofTypes[size_t(place)];
        found.push_back(allCount > 0 ? Indented::All : typeCount > 0 ? Indented::Declarations : Indented::None);
    }
    return found;
}

/// Whether a type or a member begins on the line, or a type ends there.
bool BlockFinder::IsDeclaration() const {
    int32_t place = BehindModifiers(reader, lineStart, lineEnd), id = IdAt(place);
    if (id == Id::KeywordEnd) return LevelOf(IdAt(place + 1)) == Level::Type;
    bool isMethod = (id == Id::KeywordSub || id == Id::KeywordFunction) && IdAt(place + 1) != Id::OpenParenthesis;
    return place > lineStart || isMethod || LevelOf(id) == Level::Type || id == Id::KeywordProperty;
}

int32_t BlockFinder::FindIndentation() const {
    constexpr int32_t TabSize = 4;
    auto& text = reader.Reader();
    int32_t offset = text.Offset(), column = 0;
    text.SetOffset(reader.StartOffsetAt(lineStart));
    // A tab goes to the next multiple of 4: from column 2 it adds 4 - 2 % 4 = 2. Where something
    // else stands before the token, the answer is -1.
    bool isFirst = text.IsWhitespaceOnlyBeforeOnLine();
    while (isFirst && text.PeekReverse() && !IsLineTerminator(text.PeekReverse())) text.ReadReverse();
    while (text.Offset() < reader.StartOffsetAt(lineStart)) column += text.Read() == u'\t' ? TabSize - column % TabSize : 1;
    text.SetOffset(offset);
    return isFirst ? column : -1;
}

// Lines

void BlockFinder::ReadLine() {
    for (int32_t place = ReadStatement(lineStart); place < lineEnd;) {
        int32_t id = reader.IdAt(place), last = place > lineStart ? reader.IdAt(place - 1) : -1;
        bool isBeforeStatement =
            id == Id::Colon || id == Id::KeywordThen || (id == Id::KeywordElse && last != Id::KeywordCase);
        bool isFunction = (id == Id::KeywordSub || id == Id::KeywordFunction) && IdAt(place + 1) == Id::OpenParenthesis;
        if (isFunction) {
            int32_t behind = reader.Behind(place + 1);
            // `Function(x) As Integer` opens a block that needs its own end, `Function(x) x + 1`
            // has its code on the line and does not.
            if (behind == lineEnd || reader.IdAt(behind) == Id::KeywordAs) Open(place, id, Level::Lambda);
        }
        ++place;
        if (isBeforeStatement && place < lineEnd) place = ReadStatement(place);
    }
}

int32_t BlockFinder::ReadStatement(int32_t start) {
    int32_t id = IdAt(start);
    bool isFirst = start == lineStart;
    switch (id) {
        case Id::KeywordIf:
            if (IsBlockIf(reader, start)) Open(start, id, Level::Statement);
            return start + 1;
        case Id::KeywordSelect:
        case Id::KeywordTry:
        case Id::KeywordWith:
        case Id::KeywordSyncLock:
        case Id::KeywordUsing:
        case Id::KeywordWhile:
            Open(start, id, Level::Statement);
            return start + 1;
        case Id::KeywordFor:
            // The block is kept under the word that ends it, so that Close can look for `Next`.
            // `Do` is kept as `Loop` likewise.
            Open(start, Id::KeywordNext, Level::Statement);
            return start + 1;
        case Id::KeywordDo:
            Open(start, Id::KeywordLoop, Level::Statement);
            return start + 1;
        case Id::KeywordEnd:
            return ReadEnd(start);
        case Id::KeywordEndIf:
            Close(start, Id::KeywordIf);
            return start + 1;
        case Id::KeywordWend:
            Close(start, Id::KeywordWhile);
            return start + 1;
        case Id::KeywordLoop:
            Close(start, id);
            return start + 1;
        case Id::KeywordNext:
            ReadNext(start);
            return start + 1;
        case Id::KeywordElse:
            if (!isFirst) return start + 1;
            ReadMiddle(start, Id::KeywordIf);
            // `Else If a Then` goes on with the same block, like `ElseIf`. Both words are passed,
            // or the `If` would open a second block.
            if (IdAt(start + 1) == Id::KeywordIf && IsBlockIf(reader, start + 1)) return start + 2;
            return start + 1 < lineEnd ? ReadStatement(start + 1) : start + 1;
        case Id::KeywordElseIf:
            return ReadMiddle(start, Id::KeywordIf);
        case Id::KeywordCase:
            return ReadMiddle(start, Id::KeywordSelect);
        case Id::KeywordCatch:
        case Id::KeywordFinally:
            return ReadMiddle(start, Id::KeywordTry);
        case Id::KeywordDim:
        case Id::KeywordConst:
            ReadVariables();
            return start + 1;
        case Id::KeywordAddHandler:
        case Id::KeywordRemoveHandler:
        case Id::KeywordRaiseEvent:
            // `AddHandler(` begins an accessor, `AddHandler a, b` is a statement. Directly inside
            // a custom event the bracket may still be missing.
            if (IdAt(start + 1) == Id::OpenParenthesis || (!open.empty() && open.back().wordId == Id::KeywordEvent))
                ReadAccessor(start, Id::KeywordEvent);
            return start + 1;
        default:
            return isFirst ? ReadMember(start, BehindModifiers(reader, start, lineEnd)) : start;
    }
}

int32_t BlockFinder::ReadMember(int32_t start, int32_t place) {
    int32_t id = IdAt(place);
    bool hasModifiers = place > start;
    bool isType = LevelOf(id) == Level::Type;
    bool isMethod = (id == Id::KeywordSub || id == Id::KeywordFunction) && IdAt(place + 1) != Id::OpenParenthesis;
    if (id == Id::KeywordGet || id == Id::KeywordSet) {
        ReadAccessor(place, Id::KeywordProperty);
        return place + 1;
    }
    switch (id) {
        case Id::KeywordDeclare:
        case Id::KeywordDelegate:
        case Id::KeywordEvent:
        case Id::KeywordImplements:
        case Id::KeywordImports:
        case Id::KeywordInherits:
        case Id::KeywordOperator:
        case Id::KeywordOption:
        case Id::KeywordProperty:
        case Id::ContextualKeywordCustom:
            break;
        default:
            if (!hasModifiers && !isType && !isMethod) return place;
    }
    // No declaration stands inside a member, so blocks stay only up to the innermost type. With
    // `Class`, `Sub` and `If` open, a new `Sub` keeps one and notes missing ends for the `If` and
    // the `Sub`.
    size_t count = CountThroughType();
    // Where somebody indents his code, what stands at the left of a type does not belong to it.
    auto isInside = [this](size_t block) {
        bool isIndented = open[block].isIndented || (block > 0 && open[block - 1].isIndented);
        // Unknown indentation leaves the type open. In an indented type at column 4, a declaration
        // at column 8 is inside, one at column 4 is not.
        return indentation < 0 || !isIndented || indentation > open[block].indentation;
    };
    while (count > 0 && !isInside(count - 1)) --count;
    // Constants are all that an enumeration holds.
    bool isConstant = id == Id::Identifier && !Id::IsModifier(reader.IdAt(place - 1));
    // An attribute may stand before a constant: `<A> Red` stays in the enumeration, but `Private
    // red` or a `Sub` ends it.
    if (count > 0 && open[count - 1].wordId == Id::KeywordEnum && !isConstant) --count;
    if (id == Id::KeywordNamespace)
        while (count > 0 && open[count - 1].wordId != Id::KeywordNamespace) --count;
    EndBlocks(count);

    // Methods in an interface or with `MustOverride` have no body, and a block opened for them
    // would seem to miss its end.
    bool isInInterface = !open.empty() && open.back().wordId == Id::KeywordInterface;
    bool isAbstract = false;
    for (int32_t i = start; i < place; ++i) isAbstract |= reader.IdAt(i) == Id::KeywordMustOverride;
    if (isType) {
        Open(place, id, Level::Type);
    } else if (isMethod || id == Id::KeywordOperator) {
        if (!isInInterface && !isAbstract) Open(place, id, Level::Member);
    } else if (id == Id::KeywordProperty) {
        if (HasAccessors(place)) Open(place, id, Level::Member);
    } else if (id == Id::ContextualKeywordCustom) {
        Open(place, Id::KeywordEvent, Level::Member);
    }
    return place + 1;
}

int32_t BlockFinder::ReadEnd(int32_t place) {
    if (!IsBlockEnd(reader, place)) return place + 1;
    Close(place, IdAt(place + 1));
    return place + 2;
}

int32_t BlockFinder::ReadMiddle(int32_t place, int32_t blockWordId) {
    ptrdiff_t block = FindBlock(blockWordId);
    if (block < 0) {
        Correct(place, Correction::Stray, 0);
    } else {
        // The block itself stays open: with `If` and `For` open, an `Else` notes a missing `Next`
        // and goes on with the `If`.
        EndBlocks(size_t(block) + 1);
    }
    return place + 1;
}

void BlockFinder::ReadNext(int32_t place) {
    int32_t otherCount = 0;
    for (int32_t i = place; i < lineEnd && reader.IdAt(i) != Id::Colon;) {
        if (reader.IdAt(i) == Id::Comma) ++otherCount;
        // Commas inside brackets separate no loops: `Next a(1, 2), i` gives an otherCount of 1.
        i = reader.IdAt(i) == Id::OpenParenthesis ? std::min(reader.Behind(i), lineEnd) : i + 1;
    }
    // It stands below one of them only.
    if (otherCount > 0) indentation = -1;
    Close(place, Id::KeywordNext);
    for (; otherCount > 0 && FindBlock(Id::KeywordNext) >= 0; --otherCount) {
        open.erase(open.begin() + FindBlock(Id::KeywordNext), open.end());
        // For `Next j, i` Close has ended the loop of `j`. The end for `i` is noted at the start
        // of the next line.
        Correct(lineEnd + 1, Correction::SharedEnd, Id::KeywordNext);
    }
}

/// Behind a member without an end they may be fields.
void BlockFinder::ReadVariables() {
    size_t count = CountThroughType();
    // For a `Sub` at column 4 with code at column 8, a `Dim` at column 4 ends the `Sub`, and one
    // at column 8 is a local variable.
    if (count < open.size() && indentation >= 0 && open[count].isIndented && indentation <= open[count].indentation)
        EndBlocks(count);
}

void BlockFinder::ReadAccessor(int32_t place, int32_t ownerId) {
    ptrdiff_t owner = FindBlock(ownerId);
    bool isInMember = CountThroughType() < open.size();
    if (owner < 0 && (isInMember || ownerId == Id::KeywordEvent)) return;
    if (owner >= 0) EndBlocks(size_t(owner) + 1);
    Open(place, reader.IdAt(place), Level::Member);
}

bool BlockFinder::HasAccessors(int32_t place) const {
    while (place < end && reader.IdAt(place) != Id::LineTerminator) ++place;
    if (place + 1 >= end) return false;
    int32_t next = BehindModifiers(reader, place + 1, end), id = IdAt(next);
    // An automatic property has no block, and only the line below tells: it begins with an
    // accessor or is `End Property`.
    return id == Id::KeywordGet || id == Id::KeywordSet || (id == Id::KeywordEnd && IdAt(next + 1) == Id::KeywordProperty);
}

// Blocks

BlockFinder::Level BlockFinder::LevelOf(int32_t wordId) {
    // `Next` and `Loop` fall to the default. Lambda never comes from here: `End Sub` counts as
    // Member, yet ends a lambda because FindBlock compares words.
    switch (wordId) {
        case Id::KeywordNamespace:
        case Id::KeywordClass:
        case Id::KeywordStructure:
        case Id::KeywordModule:
        case Id::KeywordInterface:
        case Id::KeywordEnum:
            return Level::Type;
        case Id::KeywordSub:
        case Id::KeywordFunction:
        case Id::KeywordProperty:
        case Id::KeywordGet:
        case Id::KeywordSet:
        case Id::KeywordOperator:
        case Id::KeywordEvent:
        case Id::KeywordAddHandler:
        case Id::KeywordRemoveHandler:
        case Id::KeywordRaiseEvent:
            return Level::Member;
        default:
            return Level::Statement;
    }
}

void BlockFinder::Correct(int32_t place, Correction::Kind kind, int32_t wordId) {
    size_t member = CountThroughType();
    // Only a mistake outside members can be about types. A stray end is noted without a word, so
    // the token behind its `End` is asked.
    bool isOfTypes = !open.empty() && member == open.size() &&
                     LevelOf(kind == Correction::Stray ? IdAt(place + 1) : wordId) == Level::Type;
    // The stretch begins at the innermost type, else at the outermost block of the open member,
    // else behind the member that ended last.
    int32_t start = isOfTypes ? open.back().place : member < open.size() ? open[member].place : memberEnd;
    corrections.push_back({place, kind, wordId, std::min(start, place), isOfTypes});
}

void BlockFinder::Open(int32_t place, int32_t wordId, Level level) {
    openings.push_back(place);
    open.push_back(
        {wordId, level, lineStart, indentation, false, level == Level::Type ? open.size() + 1 : CountThroughType()});
}

ptrdiff_t BlockFinder::FindBlock(int32_t wordId, bool canBeAlike) const {
    // Nobody nests blocks deeper, and a word that ends nothing should cost little.
    constexpr ptrdiff_t DeepestBlock = 200;
    Level level = LevelOf(wordId);
    ptrdiff_t found = -1, first = std::max(ptrdiff_t(open.size()) - DeepestBlock, ptrdiff_t(0));
    for (ptrdiff_t i = ptrdiff_t(open.size()) - 1; i >= first; --i) {
        const Block& block = open[size_t(i)];
        if (block.wordId == wordId || (canBeAlike && AreAlike(block.wordId, wordId))) {
            // An end stands below its beginning, where somebody indents his code.
            if (found < 0 || block.indentation == indentation) found = i;
            // Without indentation the innermost match wins. With `If` at columns 4 and 8, an `End
            // If` at 4 takes the outer one; at column 6 it would take the inner one, as nothing
            // fits.
            if (indentation < 0 || block.indentation == indentation) break;
        }
        // The end of a statement does not reach out of a lambda or member, nor that of a member
        // out of its type. The end of a type passes through everything.
        bool isAround = level == Level::Statement ? block.level != Level::Statement
                                                  : level == Level::Member && block.level == Level::Type;
        if (isAround) break;
    }
    return found;
}

void BlockFinder::Close(int32_t place, int32_t wordId) {
    ptrdiff_t block = FindBlock(wordId);
    if (block < 0) {
        // The exact word was tried first. Where `End Function` stands below a `Sub`, this finds
        // the `Sub`, and the correction puts its word at place + 1.
        block = FindBlock(wordId, true);
        if (block < 0) return Correct(place, Correction::Stray, 0);
        Correct(place + 1, Correction::WrongEnd, open[size_t(block)].wordId);
    }
    EndBlocks(size_t(block) + 1);
    if (open.back().level == Level::Member) memberEnd = lineEnd;
    open.pop_back();
}

void BlockFinder::EndBlocks(size_t count) {
    // Correct has to run before the block is popped, because it reads the start of the mistake
    // from the stack.
    for (; open.size() > count; open.pop_back()) Correct(lineStart, Correction::MissingEnd, open.back().wordId);
}

}  // namespace veltramond::languages::vb
