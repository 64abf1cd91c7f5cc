/*
 * Gives each token of a script a role, the meaning it has in its place, without building a syntax
 * tree. One pass runs from left to right with a stack of open brackets and a note of what may come
 * next. Both must be up to date before another token is read, since they tell a division from a
 * regular expression and template text from code. Some words wait for the token behind them, and
 * an arrow changes roles further back. Signs that fit nowhere are kept as strays, so reading goes
 * on to the end.
 */
#include "veltramond/languages/web/javascript/script_tokens.h"

#include "veltramond/languages/web/javascript/script_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>
#include <utility>

namespace veltramond::languages::javascript {
namespace {

using Id = JavaScriptTokenId;
using Role = ScriptRole;

bool IsWord(int32_t id) {
    return id == Id::Identifier || Id::IsKeywordClassificationType(id);
}

/// Keywords that a value may end with.
bool IsValueWord(int32_t id) {
    switch (id) {
        case Id::KeywordThis:
        case Id::KeywordNull:
        case Id::KeywordTrue:
        case Id::KeywordFalse:
        case Id::ReservedKeywordSuper:
            return true;
    }
    return false;
}

/// Words that are reserved for strict code, and names elsewhere.
bool IsLooselyReserved(int32_t id) {
    switch (id) {
        case Id::ReservedKeywordImplements:
        case Id::ReservedKeywordInterface:
        case Id::ReservedKeywordPackage:
        case Id::ReservedKeywordPrivate:
        case Id::ReservedKeywordProtected:
        case Id::ReservedKeywordPublic:
        case Id::ReservedKeywordStatic:
            return true;
    }
    return Id::IsContextualKeyword(id);
}

bool IsLiteral(int32_t id) {
    // Rests on the order of the ids: the literals must stay in one unbroken range.
    return id >= Id::LiteralDecimalInteger && id <= Id::LiteralSingleQuoteString;
}

bool IsQuoted(int32_t id) {
    return id == Id::LiteralDoubleQuoteString || id == Id::LiteralSingleQuoteString;
}

/// Words between two values.
bool IsOperatorWord(int32_t id) {
    return id == Id::KeywordIn || id == Id::KeywordInstanceOf || id == Id::KeywordOf;
}

bool IsDeclarationWord(int32_t role) {
    return role == Id::KeywordVar || role == Id::ReservedKeywordLet || role == Id::ReservedKeywordConst;
}

/// A word that may be a keyword or a name, until the token behind it tells.
bool IsUndecided(int32_t id) {
    switch (id) {
        case Id::KeywordAsync:
        case Id::KeywordAwait:
        case Id::KeywordFrom:
        case Id::KeywordNew:
        case Id::KeywordUsing:
        case Id::ReservedKeywordImport:
        case Id::ReservedKeywordLet:
        case Id::ReservedKeywordYield:
            return true;
    }
    return false;
}

/// What can come behind a token. That tells a division from a regular expression, an object from a block, and a name from a
/// keyword.
enum class Next : uint8_t {
    /// A value, or a sign in front of one.
    Operand,
    /// A value has ended.
    Operator,
    Statement,
};

/// An open bracket, with what has been read in it.
struct Bracket {
    // `Block` also stands for function bodies and the document itself, `ModuleNames` for the
    // braces of an import or export, and `TemplateCode` for code inside a `Template`.
    enum Kind : uint8_t { Block, Class, Object, ModuleNames, Parenthesis, SquareBrace, Template, TemplateCode } kind;
    // Index of the opening token in the token list; -1 stays only with the document's own bracket,
    // which is never closed.
    int32_t opening = -1;
    /// The body of a function or class is still to come.
    enum Body : uint8_t { None, Function, ClassMembers } body = None;
    // Whether that body is part of an expression. It becomes `endsValue` of the body's bracket, so
    // a slash behind `x = function() {}` divides, and behind a declared function it begins a
    // regular expression.
    bool isBodyValue = false;
    /// Whether `yield` is a keyword here, and in the next body. Elsewhere it may be a name.
    bool isGenerator = false, isGeneratorNext = false;
    /// Whether the closing bracket ends a value, and what follows is an operator.
    bool endsValue = true;
    /// Of a parenthesis: behind `if` and the like; behind `for`, as long as its `in` or `of` may come.
    bool isCondition = false;
    bool isLoop = false;
    /// Of a parenthesis: behind the `while` that belongs to a `do`.
    bool isLoopEnd = false;
    /// Of objects and classes: whether a member's name comes next, and whether its value has begun.
    bool expectsName = false;
    bool isInValue = false;
    /// Between `case` and its colon.
    bool isInCase = false;
    /// Between `import` and the module's name.
    bool isInImport = false;
    /// Behind `var` and the like, until the next statement.
    bool isDeclaring = false;
    /// Open `do`, and open `?`.
    int32_t doCount = 0;
    int32_t conditionCount = 0;
};

/// What the token behind an undecided word may be.
struct Follower {
    explicit Follower(const ScriptToken& token)
        : id(token.id),
          isAfterNewLine(token.isAfterNewLine),
          isName(IsWord(id) && !IsOperatorWord(id)),
          isOperand(isName || IsLiteral(id) || id == Id::OpenParenthesis || id == Id::OpenSquareBrace ||
                    id == Id::OpenCurlyBrace || id == Id::PrivateName || id == Id::LiteralTemplateText),
          isSign(id == Id::OperatorAddition || id == Id::OperatorSubtraction || id == Id::OperatorNegation ||
                 id == Id::OperatorOnesComplement || id == Id::OperatorIncrement || id == Id::OperatorDecrement),
          endsValue(isAfterNewLine || id == Id::CloseParenthesis || id == Id::CloseCurlyBrace ||
                    id == Id::CloseSquareBrace || id == Id::Comma || id == Id::SemiColon || id == Id::Colon ||
                    id == Id::DocumentEnd || IsOperatorWord(id)) {}

    // The constructor derives later fields from earlier ones, and members are initialised in the
    // order declared here, so this order must be kept.
    int32_t id;
    bool isAfterNewLine, isName, isOperand, isSign, endsValue;
};

/// Finds what each token means in its place, from the first to the last.
class Reading {
public:
    explicit Reading(text::ITextBufferReader& reader) : text(reader) {
        tokens.reserve(size_t(reader.Length()) / 2 + 16);
        // The document counts as a block that stays open, so the stack is never empty and Top()
        // needs no check.
        brackets.push_back({.kind = Bracket::Block});
    }

    Script Run() {
        while (true) {
            ScriptToken token = text.Read(IsIn(Bracket::Template));
            if (token.id == Id::DocumentEnd) {
                // The end of the document settles a waiting word like any other token: a lone
                // `yield` outside a generator becomes a name.
                if (undecided >= 0) Decide(Follower(token));
                tokens.push_back(token);
                return {std::move(tokens), text.TakeLines()};
            }
            // Comments are stored but skip Add, so they change neither `next` nor `last`, and a
            // waiting word waits past them.
            token.IsComment() ? tokens.push_back(token) : Add(token);
        }
    }

private:
    // The reference holds until a bracket is opened or closed, since the vector may then move or
    // drop it.
    Bracket& Top() { return brackets.back(); }
    bool IsIn(Bracket::Kind kind) const { return brackets.back().kind == kind; }

    // The order matters: a line end may first turn `next` to a statement, by that a slash is read
    // to its end, and only the finished token can decide the waiting word. Names of members come
    // before words and signs, since a keyword there is just a name.
    void Add(ScriptToken token) {
        if (IsIn(Bracket::Template)) return AddTemplatePart(token);
        if (token.isAfterNewLine && BeginsStatement(token.id)) next = Next::Statement;
        bool isSlash = token.id == Id::OperatorDivision || token.id == Id::OperatorDivisionAssignment;
        if (isSlash && next != Next::Operator) text.ReadRestOfExpression(token);
        bool isReadable = token.id != Id::LineContinuation && token.id != Id::Backslash && token.id != Id::Invalid;
        if (!isReadable) return AddStray(token);
        if (undecided >= 0) Decide(Follower(token));
        // A `return` with nothing behind it on its line is complete: a `{` on the next line opens
        // a block, and a word begins a statement.
        if (token.isAfterNewLine && last >= 0 && LastId() == Id::KeywordReturn) next = Next::Operator;
        bool hasNames = IsIn(Bracket::Class) || IsIn(Bracket::Object) || IsIn(Bracket::ModuleNames);
        if (hasNames && AddMemberName(token)) return;
        IsWord(token.id) ? AddWord(token) : AddSign(token);
    }

    // What the last token was

    const ScriptToken& Last() const { return tokens[size_t(last)]; }
    int32_t LastId() const { return IdOf(last); }
    int32_t BeforeLastId() const { return IdOf(beforeLast); }
    // Gives the role and not the id, so the last word of `a.return` looks like a name. Before the
    // first token the answer is a semicolon, as if a statement had just ended.
    int32_t IdOf(int32_t index) const {
        if (index < 0) return Id::SemiColon;
        return tokens[size_t(index)].role;
    }

    /// Whether a sign at the start of a line begins a statement, since what stands before it cannot go on with an operator.
    bool BeginsStatement(int32_t id) const {
        if (last < 0 || IsWord(id) || id == Id::SemiColon || id == Id::Comma || id == Id::OperatorAssignment) return false;
        int32_t before = BeforeLastId();
        switch (LastId()) {
            case Id::KeywordBreak:
            case Id::KeywordContinue:
            case Id::KeywordDebugger:
                return true;
            case Role::PostIncrement:
            case Role::PostDecrement:
                // `a++` cannot be called or indexed, so these begin anew on the next line, while a
                // slash there still divides.
                return id == Id::OpenParenthesis || id == Id::OpenSquareBrace || id == Id::LiteralTemplateText;
            case Id::LiteralDoubleQuoteString:
            case Id::LiteralSingleQuoteString:
                return before == Id::ReservedKeywordImport || before == Id::KeywordFrom;
            case Id::Identifier:
                if (before == Id::KeywordBreak || before == Id::KeywordContinue) return !Last().isAfterNewLine;
                // A variable without a value, as in `let a` or `let a, b`: a `(` on the next line
                // cannot call it.
                return brackets.back().isDeclaring && (IsDeclarationWord(before) || before == Id::Comma);
        }
        return false;
    }

    /// Signs that may follow a function in braces, and go on with what it belongs to.
    static bool GoesOn(int32_t id) {
        return id == Id::Comma || id == Id::Colon || id == Id::CloseParenthesis || id == Id::CloseSquareBrace;
    }

    void Push(ScriptToken token, Next follows) {
        bool isAfterValue = next == Next::Operator && token.isAfterNewLine;
        bool canStart =
            IsLiteral(token.id) || token.id == Id::PrivateName || token.isPrefix || token.brace == ScriptToken::Brace::Block;
        // Adds to what the caller has set. With `a` on one line and `!b` on the next, the `!`
        // cannot go on with the value and starts an item.
        token.startsItem |= (next == Next::Statement && !GoesOn(token.id)) || (isAfterValue && canStart);
        // Close has already left the inner bracket, so Top() is the outer one, and a closing brace
        // must not end its declaration: in `var f = function() { g(); }, h` the `h` is still
        // declared.
        bool isClosing = token.partner >= 0;
        if ((token.startsItem && !isClosing) || IsDeclarationWord(token.role))
            Top().isDeclaring = IsDeclarationWord(token.role);
        beforeLast = last;
        last = int32_t(tokens.size());
        tokens.push_back(token);
        next = follows;
    }

    // Words whose meaning shows in the next token

    void Decide(const Follower& follower) {
        ScriptToken& word = tokens[size_t(std::exchange(undecided, -1))];
        auto decide = [&](int32_t role, Next follows) {
            word.role = role;
            next = follows;
        };
        auto mayGoOn = [&] { return next == Next::Statement ? next : Next::Operand; };
        bool isOnLine = !follower.isAfterNewLine;
        switch (word.id) {
            case Id::ReservedKeywordLet: {
                // `of` is named apart because Follower does not count it as a name: `let of`
                // declares, `let in` and `let =` do not.
                bool isDeclaration = follower.isName || follower.id == Id::KeywordOf || follower.id == Id::OpenSquareBrace ||
                                     follower.id == Id::OpenCurlyBrace;
                if (!isDeclaration) decide(Id::Identifier, Next::Operator);
                return;
            }
            case Id::KeywordAwait:
                if (!follower.isOperand && !follower.isSign) decide(Id::Identifier, Next::Operator);
                return;
            case Id::ReservedKeywordYield: {
                bool isCallOrIndex = follower.id == Id::OpenParenthesis || follower.id == Id::OpenSquareBrace;
                bool isValueNext = isOnLine && follower.isOperand && !isCallOrIndex;
                // Outside a generator, `yield (a)` is a call of a name and `yield - 1` subtracts
                // from one, but `yield a` on one line counts as the keyword even there.
                bool isKeyword = Top().isGenerator || isValueNext;
                bool hasValue = follower.isOperand || follower.isSign || follower.id == Id::OperatorMultiplication;
                // Must come before the check for a value: a name on the next line is an operand
                // too, yet `yield` has ended with its line.
                if (isKeyword && follower.endsValue) return decide(word.role, Next::Operator);
                if (isKeyword && hasValue) return decide(Role::YieldValue, next);
                return decide(Id::Identifier, Next::Operator);
            }
            case Id::KeywordUsing:
                if (!isOnLine || !follower.isName || Top().isInImport) return;
                if (BeforeLastId() == Id::KeywordAwait) tokens[size_t(beforeLast)].role = Role::AwaitUsing;
                return decide(Id::KeywordUsing, mayGoOn());
            case Id::KeywordAsync:
                if (!isOnLine) return;
                // Hands the place on to `function`, so AddWord can tell the declaration `async
                // function f() {}` from the value in `x = async function() {}`.
                if (follower.id == Id::KeywordFunction)
                    return decide(Role::AsyncFunction, wasAtStatement ? Next::Statement : Next::Operand);
                if (follower.isName && !Top().isInImport) decide(Role::AsyncArrow, mayGoOn());
                return;
            case Id::ReservedKeywordImport:
                if (follower.id == Id::OpenParenthesis || follower.id == Id::Dot)
                    return decide(Role::MetaObject, Next::Operator);
                // `import "a"` names nothing, so its string leaves the flag as it is. Otherwise it
                // lasts until `from` or a semicolon and makes braces hold names.
                Top().isInImport |= !IsQuoted(follower.id);
                return;
            case Id::KeywordNew:
                if (follower.id == Id::Dot) decide(Role::MetaObject, Next::Operator);
                return;
            case Id::KeywordFrom:
                if (!IsQuoted(follower.id) || (!isOnLine && !IsInModuleStatement())) return;
                // Cleared so that the braces in `import a from "a" with { type: "json" }` are read
                // as an object and not as names.
                Top().isInImport = false;
                return decide(Id::KeywordFrom, mayGoOn());
        }
    }

    /// Whether the last word, `from`, stands where a module's name can follow.
    bool IsInModuleStatement() const {
        int32_t before = BeforeLastId();
        return brackets.back().isInImport || before == Id::CloseCurlyBrace || before == Id::OperatorMultiplication;
    }

    // Brackets

    void AddTemplatePart(ScriptToken token) {
        if (token.id == Id::TemplateCodeStart) {
            Open(token, {.kind = Bracket::TemplateCode});
        } else {
            token.role == Role::TemplateEnd ? Close(token) : Push(token, Next::Operator);
        }
    }

    void Open(ScriptToken token, Bracket bracket) {
        // Pushed while the outer bracket is still on top, so the flags that Push changes are those
        // of the outer one.
        Push(token, bracket.kind == Bracket::Block ? Next::Statement : Next::Operand);
        bracket.opening = last;
        using Brace = ScriptToken::Brace;
        bool isFunction = token.brace == Brace::FunctionBody || token.brace == Brace::FunctionExpressionBody;
        // A star marks one function body and is used up by it. Other brackets inherit the state,
        // but the braces of an arrow function inside a generator turn it off.
        bracket.isGenerator = isFunction ? std::exchange(Top().isGeneratorNext, false) : Top().isGenerator;
        brackets.push_back(bracket);
    }

    /// Closes the innermost bracket, and those in it that nobody has closed.
    void Close(ScriptToken token) {
        Bracket closed = Top();
        brackets.pop_back();
        token.partner = closed.opening;
        tokens[size_t(closed.opening)].partner = int32_t(tokens.size());
        // The `while (...)` that ends a `do` heads no block, so a `{` behind it stands on its own.
        token.isConditionEnd = closed.isCondition && !closed.isLoopEnd;
        // Behind `(a)` a slash divides, behind `if (a)` it begins a regular expression.
        Push(token, closed.endsValue && !closed.isCondition ? Next::Operator : Next::Statement);
    }

    // Keeps a token that fits nowhere and leaves the brackets alone; what follows is read as if a
    // value had ended.
    void AddStray(ScriptToken token) {
        token.role = Role::Stray;
        Push(token, Next::Operator);
    }

    // Asks in this order: a promised function or class body, an arrow, a method's head, module
    // names, then `next`. The promise lies with the outer bracket, so in `function f(a = {}) {`
    // the first brace sees only the parenthesis and opens an object.
    void AddOpenBrace(ScriptToken token) {
        Bracket& outer = Top();
        bool isMember = outer.kind == Bracket::Class || outer.kind == Bracket::Object;
        Bracket bracket{.kind = Bracket::Block, .endsValue = false};
        int32_t lastId = LastId();
        using Brace = ScriptToken::Brace;
        token.brace = Brace::StatementBody;
        if (outer.body != Bracket::None) {
            bool isClass = outer.body == Bracket::ClassMembers;
            if (isClass) bracket.kind = Bracket::Class;
            bracket.endsValue = outer.isBodyValue;
            token.brace = outer.isBodyValue ? (isClass ? Brace::ClassExpressionBody : Brace::FunctionExpressionBody)
                          : isClass         ? Brace::ClassBody
                                            : Brace::FunctionBody;
            outer.body = Bracket::None;
        } else if (lastId == Id::OperatorArrow) {
            // `endsValue` stays false, as no operator can follow these braces: a slash behind them
            // begins a regular expression, and GoesOn lets a comma or `)` continue.
            token.brace = Brace::FunctionExpressionBody;
        } else if (isMember && !outer.isInValue && last != outer.opening && lastId != Id::Comma) {
            // A method's head has been read, as in `{ a() {`. A brace right behind the opening one
            // or a comma has no head before it.
            outer.expectsName = false;
            token.brace = Brace::FunctionBody;
        } else if (outer.isInImport || lastId == Id::ReservedKeywordExport) {
            bracket.kind = Bracket::ModuleNames;
            token.brace = Brace::Object;
        } else if (next == Next::Operand) {
            // Behind `with` stands how a module is to be loaded, and nothing can follow that.
            bracket = {.kind = Bracket::Object, .endsValue = lastId != Id::KeywordWith};
            token.brace = Brace::Object;
        } else if (!IsAfterHeader()) {
            token.brace = Brace::Block;
        }
        bracket.expectsName = bracket.kind != Bracket::Block;
        Open(token, bracket);
    }

    /// Whether the last token belongs to a statement that goes on with a block.
    bool IsAfterHeader() const {
        switch (LastId()) {
            case Id::KeywordElse:
            case Id::KeywordDo:
            case Id::KeywordTry:
            case Id::KeywordFinally:
            case Id::KeywordCatch:
                return true;
            case Id::CloseParenthesis:
                return Last().isConditionEnd;
        }
        return false;
    }

    /// Finds the bracket that is closed. Those in it that nobody has closed are given up.
    bool GoToOpening(auto isOpening, auto canBeOpen) {
        constexpr size_t MostOpenBrackets = 1'000;
        // Bounds the search, so that many unclosed brackets do not make each closing sign walk the
        // whole stack: with 1,500 on it, `place` stops at 500.
        size_t end = brackets.size() > MostOpenBrackets ? brackets.size() - MostOpenBrackets : 0;
        size_t place = brackets.size() - 1;
        while (place > end && !isOpening(brackets[place].kind) && canBeOpen(brackets[place].kind)) --place;
        // Place 0 is the document itself and cannot be closed, though a `}` would match its kind.
        if (place == 0 || !isOpening(brackets[place].kind)) return false;
        // In `( [ )` this drops the square bracket, whose token stays without a partner.
        brackets.resize(place + 1);
        return true;
    }

    void AddCloseBrace(ScriptToken token) {
        auto isOther = [](Bracket::Kind kind) { return kind == Bracket::Parenthesis || kind == Bracket::SquareBrace; };
        if (!GoToOpening([&](Bracket::Kind kind) { return !isOther(kind); }, isOther)) return AddStray(token);
        if (IsIn(Bracket::TemplateCode)) token.id = token.role = Id::TemplateCodeEnd;
        Close(token);
        Bracket& outer = Top();
        if (outer.kind != Bracket::Class || outer.isInValue) return;
        // No semicolon is needed behind a method's body, so a name may come next, and the line
        // below replaces the statement that Close announced. In `a = {}` the field is still in its
        // value and is left alone.
        outer.expectsName = true;
        next = Next::Operand;
    }

    void AddCloseBracket(ScriptToken token, Bracket::Kind kind) {
        // An object may have lost its end, but no statement ends here.
        auto canBeOpen = [](Bracket::Kind other) {
            return other == Bracket::Parenthesis || other == Bracket::SquareBrace || other == Bracket::Object;
        };
        // In `( { )` an object is given up and the parenthesis closes, but a block stays open and
        // the `)` becomes a stray.
        GoToOpening([&](Bracket::Kind other) { return other == kind; }, canBeOpen) ? Close(token) : AddStray(token);
    }

    void AddOpenParenthesis(ScriptToken token) {
        Bracket bracket{.kind = Bracket::Parenthesis};
        // The role is asked, so `a.if(b)` is an ordinary call.
        switch (LastId()) {
            case Id::KeywordAwait:
                if (BeforeLastId() != Id::KeywordFor) break;
                [[fallthrough]];
            case Id::KeywordFor:
                bracket.isLoop = true;
                [[fallthrough]];
            case Id::KeywordIf:
            case Id::KeywordWith:
            case Id::KeywordSwitch:
            case Id::KeywordCatch:
                bracket.isCondition = true;
                break;
            case Id::KeywordWhile: {
                // A `while` right behind `do` begins the loop's body: in `do while (a) b(); while
                // (c)` the first is an ordinary header, and the second ends the loop and takes the
                // count from 1 to 0.
                bool isFirst = BeforeLastId() == Id::KeywordDo;
                bracket.isCondition = true;
                bracket.isLoopEnd = Top().doCount > 0 && !isFirst;
                if (bracket.isLoopEnd) --Top().doCount;
                break;
            }
        }
        Open(token, bracket);
    }

    // Everything else

    void AddSign(ScriptToken token) {
        switch (token.id) {
            case Id::OpenCurlyBrace:
                return AddOpenBrace(token);
            case Id::CloseCurlyBrace:
                return AddCloseBrace(token);
            case Id::OpenParenthesis:
                return AddOpenParenthesis(token);
            case Id::CloseParenthesis:
                return AddCloseBracket(token, Bracket::Parenthesis);
            case Id::OpenSquareBrace:
                return Open(token, {.kind = Bracket::SquareBrace});
            case Id::CloseSquareBrace:
                return AddCloseBracket(token, Bracket::SquareBrace);
            case Id::LiteralTemplateText:
                token.role = Role::TemplateStart;
                return Open(token, {.kind = Bracket::Template});
            case Id::SemiColon:
                // Drops what unfinished code left open, so a lone `?` does not claim the colon of
                // a later label. In `for (a; b in c;)` the cleared `isLoop` keeps `in` an ordinary
                // operator.
                Top().conditionCount = 0;
                Top().body = Bracket::None;
                Top().isLoop = Top().isInCase = Top().isInValue = Top().isInImport = false;
                if (IsIn(Bracket::Class)) Top().expectsName = true;
                return Push(token, IsIn(Bracket::Block) ? Next::Statement : Next::Operand);
            case Id::Comma:
                if (IsIn(Bracket::Object) || IsIn(Bracket::ModuleNames)) Top().expectsName = true;
                if (IsIn(Bracket::Object)) Top().isInValue = false;
                return Push(token, Next::Operand);
            case Id::QuestionMark:
                // Counted per bracket: in `a ? { b: 1 } : c` the colon inside the braces finds a
                // count of 0 there and belongs to the property.
                ++Top().conditionCount;
                return Push(token, Next::Operand);
            case Id::Colon:
                return AddColon(token);
            case Id::OperatorAssignment:
                if (IsIn(Bracket::Object) || IsIn(Bracket::Class)) Top().isInValue = true;
                return Push(token, Next::Operand);
            case Id::OperatorIncrement:
            case Id::OperatorDecrement: {
                // At the start of a line `++` belongs to what follows, so `a` and then `++b` on
                // the next line are two statements.
                bool isPostfix = next == Next::Operator && !token.isAfterNewLine;
                token.isPrefix = !isPostfix;
                if (isPostfix) token.role = token.id == Id::OperatorIncrement ? Role::PostIncrement : Role::PostDecrement;
                return Push(token, isPostfix ? Next::Operator : Next::Operand);
            }
            case Id::OperatorArrow:
                return AddArrow(token);
            case Id::PrivateName:
                return Push(token, Next::Operator);
        }
        bool isSign = token.id == Id::OperatorAddition || token.id == Id::OperatorSubtraction;
        // In `a - -b` the first minus meets an ended value and is no prefix; the second meets an
        // awaited operand and is one.
        token.isPrefix =
            (isSign && next != Next::Operator) || token.id == Id::OperatorNegation ||
            token.id == Id::OperatorOnesComplement || token.id == Id::OperatorSpread ||
            (token.id == Id::OperatorMultiplication && (LastId() == Id::KeywordFunction || LastId() == Role::YieldValue));
        if (token.isPrefix && LastId() == Id::KeywordFunction) Top().isGeneratorNext = true;
        Push(token, IsLiteral(token.id) ? Next::Operator : Next::Operand);
    }

    /// Whatever names a member may be a keyword elsewhere. Answers whether the token has been added.
    bool AddMemberName(ScriptToken& token) {
        // May change the token and the bracket and still answer false; Add then hands the changed
        // token to AddWord or AddSign.
        Bracket& bracket = Top();
        if (bracket.kind == Bracket::ModuleNames) return AddModuleName(token);
        if (!bracket.expectsName && !StartsMember(token)) return false;
        token.startsItem = true;
        bracket.expectsName = true;
        // What looked like a word before the name was the name itself.
        if (modifier >= 0 && modifier == last && !MakeModifier(token) && !StartsMember(token)) {
            // The word before was the name, as in `{ get: 1 }`, and the token goes on with that
            // member.
            bracket.expectsName = false;
            return false;
        }
        bracket.isInValue = false;
        if (token.id == Id::OpenCurlyBrace) return false;
        if (token.id == Id::OperatorMultiplication) {
            token.isPrefix = bracket.isGeneratorNext = true;
            Push(token, Next::Operand);
            return true;
        }
        if (!IsMemberName(token.id) || token.id == Id::OpenSquareBrace) {
            // A computed name such as `[a]` comes here too and is opened by AddSign, with no other
            // name awaited. Behind `...` the value begins at once, without a colon.
            bracket.expectsName = token.id == Id::SemiColon || token.id == Id::Comma;
            bracket.isInValue = token.id == Id::OperatorSpread;
            return false;
        }
        // These four may be names or stand before one, so a name may still follow, and `modifier`
        // marks the word until then.
        bracket.expectsName = token.id == Id::KeywordGet || token.id == Id::KeywordSet || token.id == Id::KeywordAsync ||
                              token.id == Id::ReservedKeywordStatic;
        if (IsWord(token.id)) token.role = Id::Identifier;
        Push(token, Next::Operator);
        if (bracket.expectsName) modifier = last;
        return true;
    }

    bool AddModuleName(ScriptToken& token) {
        Bracket& bracket = Top();
        if (IsLiteral(token.id)) bracket.expectsName = false;
        if (!IsWord(token.id)) return false;
        // In `as as as` the first is the awaited name, the second the keyword, which awaits a name
        // again, and the third that name.
        token.role = bracket.expectsName || token.id != Id::KeywordAs ? Id::Identifier : Id::KeywordAs;
        bracket.expectsName = token.role == Id::KeywordAs;
        Push(token, Next::Operator);
        return true;
    }

    static bool IsMemberName(int32_t id) {
        return IsWord(id) || IsLiteral(id) || id == Id::PrivateName || id == Id::OpenSquareBrace;
    }

    /// Whether the last member of a class has ended without a semicolon: with its line, or with its braces.
    bool StartsMember(const ScriptToken& token) const {
        // These may go on with a value from the line before: `a = b` and then `[c]` is an index,
        // but a bare `a` and then `[c] = 1` are two members.
        bool mayGoOn = token.id == Id::OpenSquareBrace || token.id == Id::OperatorMultiplication ||
                       token.id == Id::KeywordIn || token.id == Id::KeywordInstanceOf;
        if (!IsIn(Bracket::Class) || (!IsMemberName(token.id) && !mayGoOn)) return false;
        if (next != Next::Operator) return next == Next::Statement;
        return token.isAfterNewLine && !(mayGoOn && brackets.back().isInValue);
    }

    /// Answers whether the word before the token is none that names a member.
    bool MakeModifier(const ScriptToken& token) {
        ScriptToken& word = tokens[size_t(modifier)];
        bool isAsync = word.id == Id::KeywordAsync, isStatic = word.id == Id::ReservedKeywordStatic;
        // `async` needs its name on the same line, `static` may also head a block, and a star fits
        // behind these two but not behind `get` or `set`.
        bool isModifier = (IsMemberName(token.id) || (token.id == Id::OperatorMultiplication && (isAsync || isStatic)) ||
                           (token.id == Id::OpenCurlyBrace && isStatic)) &&
                          !(isAsync && token.isAfterNewLine);
        if (isModifier) word.role = Role::Modifier;
        return isModifier;
    }

    void AddColon(ScriptToken token) {
        Bracket& bracket = Top();
        // An open `?` comes first: in `{ a: b ? c : d }` the first colon finds a count of 0 and
        // begins the value, the second takes it from 1 to 0.
        if (bracket.conditionCount > 0) {
            --bracket.conditionCount;
            token.isConditional = true;
            return Push(token, Next::Operand);
        }
        if (bracket.kind != Bracket::Block) {
            bracket.isInValue = true;
            return Push(token, Next::Operand);
        }
        // In `case a:` the name before the colon is a value and no label.
        if (!bracket.isInCase && last >= 0 && Last().role == Id::Identifier) tokens[size_t(last)].role = Role::Label;
        bracket.isInCase = false;
        Push(token, Next::Statement);
    }

    void AddArrow(ScriptToken token) {
        if (last >= 0) {
            ScriptToken& before = tokens[size_t(last)];
            if (before.role == Id::Identifier) before.role = Role::ArrowParameter;
            if (before.role == Id::CloseParenthesis && before.partner >= 0) {
                tokens[size_t(before.partner)].role = Role::ArrowParenthesis;
                // Comments are in the list too and must be stepped over. Only the arrow shows that
                // `async (a)` was no call, so its role is corrected this late.
                int32_t word = before.partner - 1;
                while (word >= 0 && tokens[size_t(word)].IsComment()) --word;
                bool isAsync =
                    word >= 0 && tokens[size_t(word)].id == Id::KeywordAsync && tokens[size_t(word)].role == Id::Identifier;
                if (isAsync) tokens[size_t(word)].role = Role::AsyncArrow;
            }
        }
        Push(token, Next::Operand);
    }

    void AddWord(ScriptToken token) {
        int32_t lastId = LastId();
        // Returns before keywords are looked at, so `a.class` promises no class body and `a.let`
        // waits for no follower.
        if (lastId == Id::Dot || lastId == Id::OperatorOptionalChaining || lastId == Id::KeywordAs) {
            token.role = Id::Identifier;
            return Push(token, Next::Operator);
        }
        if (Top().isLoop && next == Next::Operator && (token.id == Id::KeywordIn || token.id == Id::KeywordOf)) {
            // A loop has one such word: in `for (a of b in c)` the `in` is then an ordinary
            // operator.
            Top().isLoop = false;
            token.role = token.id == Id::KeywordIn ? Role::LoopIn : Role::LoopOf;
            return Push(token, Next::Operand);
        }
        // Two values in a row: the first one has ended a statement without a semicolon.
        bool isStatement = next == Next::Statement || (next == Next::Operator && !IsOperatorWord(token.id));
        token.startsItem = isStatement;
        if (IsLooselyReserved(token.id) || token.id == Id::Identifier) {
            bool isAs = token.id == Id::KeywordAs && lastId == Id::OperatorMultiplication &&
                        (Top().isInImport || BeforeLastId() == Id::ReservedKeywordExport);
            bool isAwait = token.id == Id::KeywordAwait;
            token.role = isAs || isAwait ? int32_t(token.id) : int32_t(Id::Identifier);
            // Asked before Push, while the last token is still the one before the word. Decide
            // needs it for `async function`.
            wasAtStatement = isStatement || IsExported();
            Push(token, isAwait ? Next::Operand : Next::Operator);
        } else {
            if (token.id == Id::KeywordFunction || token.id == Id::ReservedKeywordClass) {
                Top().body = token.id == Id::KeywordFunction ? Bracket::Function : Bracket::ClassMembers;
                // Behind `export default` an operand is awaited, yet the function or class there
                // is a declaration, and no operator follows its braces.
                Top().isBodyValue = !isStatement && !IsExported();
            }
            if (token.id == Id::KeywordCase || token.id == Id::KeywordDefault)
                Top().isInCase = token.startsItem = lastId != Id::ReservedKeywordExport;
            if (token.id == Id::KeywordDo) ++Top().doCount;
            Push(token, NextBehind(token.id));
        }
        // Must follow Push, so that `last` is the word itself. Its role and `next` are a first
        // guess until the follower arrives.
        if (IsUndecided(token.id)) undecided = last;
    }

    static Next NextBehind(int32_t keyword) {
        switch (keyword) {
            case Id::KeywordDo:
            case Id::KeywordElse:
            case Id::KeywordTry:
            case Id::KeywordFinally:
            case Id::KeywordCatch:
                return Next::Statement;
            case Id::KeywordBreak:
            case Id::KeywordContinue:
            case Id::KeywordDebugger:
                return Next::Operator;
        }
        // Behind `this` a slash divides; behind keywords such as `return` a value is awaited, and
        // a slash begins a regular expression.
        return IsValueWord(keyword) ? Next::Operator : Next::Operand;
    }

    bool IsExported() const {
        int32_t lastId = LastId();
        return lastId == Id::ReservedKeywordExport ||
               (lastId == Id::KeywordDefault && BeforeLastId() == Id::ReservedKeywordExport);
    }

    ScriptText text;
    // Comments are in it too, so the token before `last` in the list need not be `beforeLast`.
    ScriptTokenList tokens;
    std::vector<Bracket> brackets;
    Next next = Next::Statement;
    /// The last token that is no comment, and the one before it.
    int32_t last = -1, beforeLast = -1;
    /// A word that the next token decides about, and whether it stands where a statement may begin.
    int32_t undecided = -1;
    bool wasAtStatement = false;
    /// The last one that may belong to the name of a member behind it.
    int32_t modifier = -1;
};

}  // namespace

// Starts a new piece on every call and does not enlarge the last one.
void ScriptTokenList::reserve(size_t expectedCount) {
    pieces.emplace_back().reserve(std::min(expectedCount, PieceSize));
}

void ScriptTokenList::push_back(const ScriptToken& token) {
    // Full pieces stay as they are, and a new one takes what follows. A piece reserved smaller may
    // still grow and move its tokens, so a reference to a token may not outlast the next
    // push_back.
    if (pieces.empty() || pieces.back().size() == PieceSize) reserve(PieceSize);
    pieces.back().push_back(token);
    ++count;
}

int32_t Script::LineOf(int32_t offset) const {
    // With lines starting at 0, 10 and 25, offset 10 finds 25 as the first later start, at index
    // 2, and the answer is 1. The starts must ascend, as reading leaves them.
    return int32_t(std::ranges::upper_bound(lines, offset) - lines.begin()) - 1;
}

int32_t Script::LineOf(int32_t offset, int32_t nearLine) const {
    auto line = size_t(nearLine);
    while (lines[line] > offset) --line;
    while (line + 1 < lines.size() && lines[line + 1] <= offset) ++line;
    return int32_t(line);
}

Script ReadScript(text::ITextBufferReader& reader) {
    // Run moves the tokens and lines out, so each Reading serves for one call. The reader is only
    // borrowed, and its position changes.
    return Reading(reader).Run();
}

}  // namespace veltramond::languages::javascript
