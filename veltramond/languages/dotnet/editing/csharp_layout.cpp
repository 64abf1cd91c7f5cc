/*
 * Works out, in one pass over the tokens, which of them begin a statement, open or end blocks, or
 * need a line of their own. A stack of scopes follows the nesting: a token first ends what the
 * statement before it left open, may then begin an item, and last opens a scope or marks the
 * current item. Blocks are judged at their closing brace, when their content is known, so entries
 * of earlier tokens are still changed at that point. Flags carry what one token says about the
 * next, so the tokens have to be read in order and only once.
 */
#include "veltramond/languages/dotnet/editing/csharp_layout.h"

#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/editing/csharp_gaps.h"
#include "veltramond/languages/dotnet/editing/csharp_indentation.h"

#include <algorithm>

namespace veltramond::languages::csharp {
namespace {

using Id = CSharpTokenId;
using dotnet::TokenLayout;
using dotnet::TokenLines;
using Start = TokenLayout::Start;
using Line = TokenLayout::Line;
using Opens = TokenLayout::Opens;

// Namespaces count as types because their braces hold declarations as well. The answer alone is
// not enough: `where T : class` has the same word without declaring anything, which the caller
// tells by the token before it.
bool BeginsType(int32_t id) {
    switch (id) {
        case Id::KeywordClass:
        case Id::KeywordEnum:
        case Id::KeywordInterface:
        case Id::KeywordNamespace:
        case Id::KeywordStruct:
        case Id::ContextualKeywordRecord:
            return true;
        default:
            return false;
    }
}

// Helps with two questions: whether a `new` behind such a word is a modifier too, and how to get
// past the words in front of an accessor.
bool IsModifier(int32_t id) {
    switch (id) {
        case Id::KeywordAbstract:
        case Id::KeywordInternal:
        case Id::KeywordOverride:
        case Id::KeywordPrivate:
        case Id::KeywordProtected:
        case Id::KeywordPublic:
        case Id::KeywordReadOnly:
        case Id::KeywordSealed:
        case Id::KeywordStatic:
        case Id::KeywordUnsafe:
        case Id::KeywordVirtual:
        case Id::KeywordVolatile:
        case Id::ContextualKeywordAsync:
        case Id::ContextualKeywordPartial:
            return true;
        default:
            return false;
    }
}

/// Whether an accessor begins with the word.
bool IsAccessor(int32_t id) {
    switch (id) {
        case Id::ContextualKeywordAdd:
        case Id::ContextualKeywordGet:
        case Id::ContextualKeywordInit:
        case Id::ContextualKeywordRemove:
        case Id::ContextualKeywordSet:
            return true;
        default:
            return false;
    }
}

/// Walks over the code with the blocks that are open.
class LayoutFinder {
public:
    // Keeps a reference to the tokens, so they have to outlive the finder.
    LayoutFinder(const TokenLines& tokens, bool isOpeningBraceOnNewLine)
        : tokens(tokens), isOpeningBraceOnNewLine(isOpeningBraceOnNewLine), layout(tokens.lines.size()) {
        // The outermost scope stands for the whole text and is never popped, so there is always a
        // current one. It counts as a type because declarations stand directly in it.
        scopes.push_back({.isType = true});
    }

    // Works once per object, since the result is moved out at the end.
    std::vector<TokenLayout> Run() {
        Gaps gaps(tokens);
        for (int32_t place = 0; place < static_cast<int32_t>(layout.size()); ++place) {
            TokenLayout& token = layout[size_t(place)];
            token.gap = gaps.Find(place);
            token.lastPlace = place;
            Read(place);
            lastId = tokens.IdAt(place);
            if (lastId != Id::InterpolatedStringStart) continue;
            // The tokens inside an interpolated text are not read and keep their default layout.
            // The walk goes on behind its end, and the next token sees that end as its
            // predecessor.
            int32_t end = tokens.reader.PartnerOf(place);
            // Nobody knows where such a text ends.
            place = token.lastPlace = end < 0 ? static_cast<int32_t>(layout.size()) - 1 : end;
            lastId = Id::InterpolatedStringEnd;
        }
        return std::move(layout);
    }

private:
    struct Scope {
        enum Kind : uint8_t {
            /// Statements or declarations in braces.
            Block,
            /// Items in braces, with commas between them.
            Values,
            Brackets,
            /// The statement that a word depends on: `if`, `else`, `do`. Also `try`, whose blocks belong together.
            Dependent,
            /// What stands behind the label of a `switch`.
            Section,
        };
        Kind kind = Block;
        /// The word before it, or the one that it depends on.
        int32_t wordId = Id::Invalid;
        // The token that opened it. The outermost scope keeps -1, which no real token has.
        int32_t place = -1;
        bool isType = false;
        bool isEnumeration = false;
        bool isFunction = false;
        bool isAccessor = false;
        /// Whether the opening brace belongs to what stands before it.
        bool isBody = false;
        /// Whether an opening brace in it has a line of its own.
        bool hasLines = false;

        // Counts the statements or items begun directly in it; it decides whether a block may stay
        // on one line.
        int32_t itemCount = 0;

        // The statement or item that is being read
        int32_t item = -1;
        // Whether a brace that follows in this item holds values, as behind `=` or `new`, rather
        // than statements.
        bool isValue = false;
        bool isTypeDeclaration = false;
        // Question marks of conditional expressions whose colon is still to come.
        int32_t openQuestions = 0;
    };

    Scope& Current() { return scopes.back(); }

    /// Answers how many blocks have ended.
    int32_t PopTo(size_t count) {
        // Needs a count of at least one, because each popped scope hands its lines on to the one
        // below it.
        int32_t ended = 0;
        while (scopes.size() > count) {
            Scope scope = scopes.back();
            scopes.pop_back();
            // Brackets are pushed without a mark in the layout, so counting their end would
            // unbalance the blocks that were opened and ended.
            if (scope.kind != Scope::Brackets) ++ended;
            scopes.back().hasLines |= scope.hasLines;
        }
        return ended;
    }

    // Marks the token as the one that opens the block and makes the scope current. References to
    // scopes are invalid afterwards, as the stack may have grown.
    void Push(int32_t place, Scope scope, bool isIndented, Opens opens = Opens::Block) {
        if (scope.kind == Scope::Dependent) opens = Opens::Statement;
        layout[size_t(place)].opens = opens;
        layout[size_t(place)].isIndented = isIndented;
        scope.place = place;
        scopes.push_back(scope);
    }

    void Read(int32_t place) {
        int32_t id = tokens.IdAt(place);
        bool isClosing = id == Id::CloseCurlyBrace || id == Id::CloseParenthesis || id == Id::CloseSquareBrace;
        if (isClosing) return ReadClosing(place, id);
        // This has to come before an item begins: the new statement belongs to the scope that
        // remains once the finished `if` or `else` is gone. Closing brackets never get here, since
        // they end their inner scopes themselves.
        if (isBehindEnd && !GoesOnBehindBlock(id)) EndStatements(place, id);
        isBehindEnd = false;
        if (isItemStart) BeginItem(place, id);
        bool isFirst = Current().item == place;
        isItemStart = false;
        int32_t nextId = tokens.IdAt(place + 1);

        // Behind a colon or comma the word is a demand on a type parameter, as in `where T :
        // struct`, and the next brace is no type body.
        if (BeginsType(id) && lastId != Id::Colon && lastId != Id::Comma) Current().isTypeDeclaration = true;
        switch (id) {
            case Id::OpenCurlyBrace:
                return ReadOpeningBrace(place, isFirst);
            case Id::OpenParenthesis:
            case Id::OpenSquareBrace:
                // A bracket without a partner opens nothing, since no closing token would ever
                // remove its scope.
                if (tokens.reader.PartnerOf(place) < 0) return;
                scopes.push_back({.kind = Scope::Brackets, .wordId = lastId, .place = place});
                // Attributes belong to what follows them.
                if (isFirst && id == Id::OpenSquareBrace) scopes.back().wordId = Id::OpenSquareBrace;
                return;
            case Id::SemiColon:
                // The semicolons in `for (;;)` stand in brackets and end no statement.
                isItemStart = isBehindEnd = Current().kind != Scope::Brackets;
                return;
            case Id::Comma:
                // Commas separate items only among values and in enumerations; in `int a, b;` the
                // statement goes on.
                isItemStart = Current().kind == Scope::Values || Current().isEnumeration;
                return;
            case Id::Colon:
                return ReadColon(place);
            case Id::QuestionMark: {
                // `a?.b` and `a?[0]` wait for no colon.
                bool isAccess = nextId == Id::Dot || (nextId == Id::OpenSquareBrace && tokens.TouchesNext(place));
                if (!isAccess) ++Current().openQuestions;
                return;
            }
            case Id::KeywordElse:
                // An `if` right behind adds no indentation, so a chain of `else if` stays on one
                // level although its scopes are nested in each other.
                Push(place, {.kind = Scope::Dependent, .wordId = id},
                     nextId != Id::OpenCurlyBrace && nextId != Id::KeywordIf);
                isItemStart = nextId != Id::OpenCurlyBrace;
                return;
            case Id::KeywordDo:
                Push(place, {.kind = Scope::Dependent, .wordId = id}, nextId != Id::OpenCurlyBrace);
                isItemStart = nextId != Id::OpenCurlyBrace;
                return;
            case Id::KeywordTry:
            case Id::KeywordCatch:
            case Id::KeywordFinally:
                // All three words are stored as `try`, so a later `catch` or `finally` finds the
                // scope whichever of them opened it.
                return Push(place, {.kind = Scope::Dependent, .wordId = Id::KeywordTry}, false);
            case Id::KeywordNew: {
                // It may be a word before a declaration, or a demand on a type parameter.
                bool isModifier = Current().isType && (isFirst || IsModifier(lastId));
                if (!isModifier && lastId != Id::Colon && lastId != Id::Comma) Current().isValue = true;
                return;
            }
            case Id::KeywordCase:
            case Id::KeywordIs:
            case Id::KeywordReturn:
            case Id::KeywordThrow:
            case Id::Lambda:
            case Id::OperatorAssignment:
                // Makes the braces in `return x is { Length: 0 }` or `= { 1, 2 }` hold values. A
                // block behind a lambda arrow is still told apart when its brace is read.
                Current().isValue = true;
                return;
            default:
                return;
        }
    }

    /// Behind the block of a property or a function there may be more of the same statement.
    static bool GoesOnBehindBlock(int32_t id) {
        // For example, `int A { get; } = 3;` is one statement, although a block ends in the middle
        // of it.
        return id == Id::OperatorAssignment || id == Id::SemiColon || id == Id::Comma || id == Id::Dot;
    }

    /// Ends whatever the last statement depended on, unless the word goes on with it.
    void EndStatements(int32_t place, int32_t id) {
        int32_t wordId = id == Id::KeywordElse                                ? Id::KeywordIf
                         : id == Id::KeywordWhile                             ? Id::KeywordDo
                         : id == Id::KeywordCatch || id == Id::KeywordFinally ? Id::KeywordTry
                                                                              : Id::Invalid;
        TokenLayout& token = layout[size_t(place)];
        size_t count = scopes.size();
        // Searches from the innermost scope outwards, so in `if (a) if (b) c; else d;` the `else`
        // takes the scope of the second `if`. The search stops at the first scope that is a block,
        // section or bracket.
        while (scopes[count - 1].kind == Scope::Dependent) {
            --count;
            if (scopes[count].wordId != wordId) continue;
            token.endedBlocks += PopTo(count);
            token.start = Start::BlockEnd;
            isItemStart = false;
            Current().item = place;
            // Remembers the parenthesis behind the `while` of a `do`, so that its closing does not
            // make the next statement depend on it.
            if (id == Id::KeywordWhile) loopEnd = place + 1;
            return;
        }
        token.endedBlocks += PopTo(count);
    }

    void BeginItem(int32_t place, int32_t id) {
        TokenLayout& token = layout[size_t(place)];
        // `default` is a label only with a colon right behind it; `default(T)` is a value.
        bool isLabel = id == Id::KeywordCase || (id == Id::KeywordDefault && tokens.IdAt(place + 1) == Id::Colon);
        // A new label ends the section of the one before. This comes first so that the label is
        // counted in the braces of the `switch`.
        if (isLabel && Current().kind == Scope::Section) token.endedBlocks += PopTo(scopes.size() - 1);
        token.start = Start::Item;
        Scope& scope = Current();
        scope.item = place;
        ++scope.itemCount;
        scope.isValue = scope.isTypeDeclaration = false;
        scope.openQuestions = 0;
    }

    void ReadColon(int32_t place) {
        Scope& scope = Current();
        int32_t firstId = scope.item >= 0 ? tokens.IdAt(scope.item) : int32_t(Id::Invalid);
        bool isLineEnd = tokens.lines[size_t(place) + 1].first > tokens.lines[size_t(place)].last;
        bool isStatement = scope.kind == Scope::Block || scope.kind == Scope::Section || scope.kind == Scope::Dependent;
        // In `case a ? b : c:` the first colon takes the count from 1 to 0, and the second one
        // opens the section. A colon at the end of its line is read as a label even while a
        // question is open.
        if (!isStatement || (scope.openQuestions > 0 && !isLineEnd)) {
            --scope.openQuestions;
        } else if (firstId == Id::KeywordCase || firstId == Id::KeywordDefault) {
            // A block right behind the label brings its own indentation, so the section adds none
            // and the brace is not taken for a new item.
            bool hasBlock = tokens.IdAt(place + 1) == Id::OpenCurlyBrace;
            Push(place, {.kind = Scope::Section}, !hasBlock);
            isItemStart = !hasBlock;
        } else if (place == scope.item + 1 && firstId == Id::Identifier && !scope.isType) {
            // Behind a label for `goto` the statement begins anew.
            isItemStart = true;
        }
    }

    void ReadOpeningBrace(int32_t place, bool isFirst) {
        // A reference into the stack: everything needed from it has to be read before the push
        // below.
        const Scope& outer = Current();
        bool isBehindDelegate =
            lastId == Id::CloseParenthesis && tokens.IdAt(tokens.reader.PartnerOf(place - 1) - 1) == Id::KeywordDelegate;
        Scope scope;
        scope.isAccessor = IsAccessor(lastId);
        scope.isFunction = lastId == Id::Lambda || lastId == Id::KeywordDelegate || isBehindDelegate;
        // A text before it may have lost its end. Then the braces belong to that.
        bool isInText = Id::IsLiteral(lastId);
        // A `switch` directly before the brace is the expression; the statement has its
        // parentheses in between.
        bool isValue = outer.kind == Scope::Values || outer.kind == Scope::Brackets || outer.isValue || isInText ||
                       lastId == Id::KeywordSwitch || lastId == Id::ContextualKeywordWith;
        scope.kind = isValue && !scope.isFunction ? Scope::Values : Scope::Block;
        if (scope.kind == Scope::Block) {
            scope.isType = outer.isTypeDeclaration;
            scope.isEnumeration = outer.isTypeDeclaration && IsEnumeration(outer.item, place);
        }
        // A brace that begins its item is a block of its own, and one behind `(`, `[` or a comma
        // is an item too. Neither is moved to the line of what stands before it.
        scope.isBody =
            !isFirst && !isInText && lastId != Id::OpenParenthesis && lastId != Id::OpenSquareBrace && lastId != Id::Comma;
        Push(place, scope, true, isValue || scope.isFunction ? Opens::InnerBlock : Opens::Block);
        isItemStart = true;
    }

    bool IsEnumeration(int32_t place, int32_t end) const {
        while (place >= 0 && place < end && tokens.IdAt(place) != Id::KeywordEnum) ++place;
        return place < end;
    }

    void ReadClosing(int32_t place, int32_t id) {
        int32_t opening = tokens.reader.PartnerOf(place);
        auto found = std::ranges::find(scopes.rbegin(), scopes.rend(), opening, &Scope::place);
        // Without the test for a negative place, a closing token that has no partner would match
        // the outermost scope and empty the stack.
        if (opening < 0 || found == scopes.rend()) return;
        Scope scope = *found;
        auto count = static_cast<size_t>(scopes.rend() - found);
        // Scopes still open inside, such as a `switch` section, have not passed their lines on
        // yet, and the copy would miss what they hand over when popped.
        scope.hasLines |=
            std::any_of(scopes.begin() + ptrdiff_t(count), scopes.end(), [](const Scope& inner) { return inner.hasLines; });
        TokenLayout& token = layout[size_t(place)];
        // Ends the scope itself along with everything inside it: in `{ if (a) b; }` the closing
        // brace ends two blocks, the one of the `if` and its own.
        token.endedBlocks += PopTo(count - 1);
        isItemStart = isBehindEnd = false;
        if (id == Id::CloseCurlyBrace) return EndBraces(place, scope);
        if (scope.wordId == Id::OpenSquareBrace) {
            isItemStart = true;
        } else if (IsHeader(scope.wordId) && opening != loopEnd && Current().kind != Scope::Brackets) {
            int32_t nextId = tokens.IdAt(place + 1);
            // Several of them in a row stand below each other.
            bool isSame = nextId == scope.wordId && (nextId == Id::KeywordUsing || nextId == Id::KeywordFixed);
            Push(place, {.kind = Scope::Dependent, .wordId = scope.wordId}, nextId != Id::OpenCurlyBrace && !isSame);
            // With `while (a);` the semicolon is the whole dependent statement, so no item begins
            // at it.
            isItemStart = nextId != Id::OpenCurlyBrace && nextId != Id::SemiColon;
        }
    }

    // The lines are settled only here, because the count of items and the inner lines are final
    // now. The scope is already popped, so the current one is what surrounds the braces. Braces
    // that are never closed keep their defaults.
    void EndBraces(int32_t place, const Scope& scope) {
        TokenLayout& token = layout[size_t(place)];
        TokenLayout& opening = layout[size_t(scope.place)];
        token.start = Start::BlockEnd;
        // Who writes values knows best where their lines end.
        bool isValue = scope.kind == Scope::Values;
        // `get { return x; }` has one item and may stay on its line, `set { a(); b(); }` has two
        // and may not. An empty type is always spread out.
        bool isShort = (scope.itemCount == 0 && !scope.isType) || (scope.isAccessor && scope.itemCount == 1) ||
                       IsAccessorList(scope.place);
        bool isOnOneLine =
            isShort && !scope.hasLines && tokens.lines[size_t(scope.place)].first == tokens.lines[size_t(place)].first;
        if (!isValue && !isOnOneLine) {
            bool isTyped = tokens.reader.EndOffsetAt(scope.place) > tokens.reader.StartOffsetAt(scope.place);
            if (isTyped) layout[size_t(scope.place) + 1].line = Line::Own;
            token.line = Line::Own;
            // Spreads the surroundings too: if the block of a `get` needs several lines, the list
            // of accessors around it can't stay on one.
            Current().hasLines = true;
        }
        if (scope.isBody && !isOpeningBraceOnNewLine) opening.line = Line::Shared;
        if (scope.isBody && isOpeningBraceOnNewLine && !isValue && !isOnOneLine) opening.line = Line::Next;
        // Behind a lambda's block or a list of values the surrounding statement is not over, so
        // nothing ends or begins there.
        isItemStart = isBehindEnd =
            scope.kind == Scope::Block && !scope.isFunction && !GoesOnBehindBlock(tokens.IdAt(place + 1));
    }

    /// `{ get; private set; }`
    bool IsAccessorList(int32_t place) const {
        // Looks at the first entry only, past attributes and modifiers: with `{ private set; }` it
        // steps over `private` and answers for `set`.
        do {
            ++place;
            while (tokens.IdAt(place) == Id::OpenSquareBrace) place = tokens.reader.Behind(place);
        } while (IsModifier(tokens.IdAt(place)));
        return IsAccessor(tokens.IdAt(place));
    }

    const TokenLines& tokens;
    const bool isOpeningBraceOnNewLine;
    std::vector<TokenLayout> layout;
    // From the outermost to the innermost; the last one is current.
    std::vector<Scope> scopes;
    int32_t lastId = Id::Invalid;
    /// Whether a statement begins with the next token, and whether one has ended before it.
    bool isItemStart = true;
    bool isBehindEnd = false;
    /// The condition of a `do`, on which nothing depends.
    int32_t loopEnd = -1;
};

}  // namespace

std::vector<TokenLayout> FindLayout(const TokenLines& tokens, bool isOpeningBraceOnNewLine) {
    return LayoutFinder(tokens, isOpeningBraceOnNewLine).Run();
}

}  // namespace veltramond::languages::csharp
