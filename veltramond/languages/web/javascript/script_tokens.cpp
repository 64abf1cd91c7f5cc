#include "veltramond/languages/web/javascript/script_tokens.h"

#include "veltramond/languages/web/javascript/scanner.h"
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

/// Reads all tokens once, and knows at each of them which brackets are open and whether a value has just ended. That tells a
/// division from a regular expression, an object from a block, and a name from a keyword.
class Reading {
public:
    explicit Reading(text::ITextBufferReader& reader) : reader(reader) {
        tokens.reserve(size_t(reader.Length()) / 2 + 16);
        lines.push_back(0);
        frames.push_back({.kind = Frame::Block});
    }

    Script Run() {
        while (!reader.IsAtEnd()) ReadNext();
        ScriptToken end{.startOffset = reader.Offset(), .length = 0, .id = Id::DocumentEnd, .role = Id::DocumentEnd};
        end.isAfterNewLine = hasNewLine;
        if (pending >= 0) ResolvePending(end);
        tokens.push_back(end);
        return {std::move(tokens), std::move(lines)};
    }

private:
    struct Frame {
        enum Kind : uint8_t { Block, Class, Object, ModuleNames, Parenthesis, SquareBrace, Template, TemplateCode } kind;
        int32_t opening = -1;
        /// The body of a function or class is still to come.
        enum Body : uint8_t { None, Function, ClassMembers } body = None;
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

    Frame& Top() { return frames.back(); }
    bool IsIn(Frame::Kind kind) const { return frames.back().kind == kind; }

    void ReadNext() {
        int32_t start = reader.Offset();
        bool isTemplate = IsIn(Frame::Template);
        int32_t id = isTemplate ? ReadTemplatePart(reader) : ReadToken(reader);
        if (id == Id::Whitespace) {
            // These end a line for the language, and none of the document.
            constexpr char16_t LineSeparator = 0x2028, ParagraphSeparator = 0x2029;
            hasNewLine |= reader.PeekReverse() == LineSeparator || reader.PeekReverse() == ParagraphSeparator;
            return;
        }
        if (id == Id::LineTerminator) {
            hasNewLine = true;
            lines.push_back(reader.Offset());
            return;
        }
        if (!isTemplate && hasNewLine && BeginsStatement(id)) {
            endsValue = false;
            isAtStatement = true;
        }
        bool isSlash = id == Id::OperatorDivision || id == Id::OperatorDivisionAssignment;
        if (isSlash && !endsValue) {
            reader.SetOffset(start + 1);
            id = ReadRegularExpression(reader);
        }
        ScriptToken token{.startOffset = start, .length = reader.Offset() - start, .id = id, .role = id};
        token.isAfterNewLine = hasNewLine;
        if (Id::IsStringClassificationType(id) && id != Id::LiteralTemplateText) token.isClosed = IsClosed(token);
        if (id == Id::CommentMultiLine) token.isClosed = token.length >= 4 && IsCommentEnd();
        FindLines(token);
        if (token.IsComment()) {
            tokens.push_back(token);
            return;
        }
        hasNewLine = false;
        if (id == Id::LineContinuation || id == Id::Backslash || id == Id::Invalid) {
            AddStray(token);
            return;
        }
        if (isTemplate) {
            AddTemplatePart(token);
        } else {
            if (pending >= 0) ResolvePending(token);
            Add(token);
        }
    }

    /// Tokens over several lines are rare.
    void FindLines(const ScriptToken& token) {
        bool mayHaveLines = token.id == Id::CommentMultiLine || token.id == Id::LiteralTemplateText ||
                            token.id == Id::LineContinuation || token.id == Id::LiteralDoubleQuoteString ||
                            token.id == Id::LiteralSingleQuoteString;
        if (!mayHaveLines || token.length < 2) return;
        reader.SetOffset(token.startOffset);
        while (reader.ReadThrough(u'\n', token.EndOffset())) {
            lines.push_back(reader.Offset());
            if (token.IsComment()) hasNewLine = true;
        }
        reader.SetOffset(token.EndOffset());
    }

    bool IsCommentEnd() {
        char16_t last = reader.ReadReverse(), beforeIt = reader.PeekReverse();
        reader.Read();
        return last == u'/' && beforeIt == u'*';
    }

    bool IsClosed(const ScriptToken& token) {
        if (token.id == Id::LiteralRegularExpression) {
            while (IsIdentifierPartCharacter(reader.PeekReverse())) reader.ReadReverse();
        }
        int32_t end = reader.Offset();
        reader.SetOffset(token.startOffset);
        char16_t quote = reader.Peek();
        reader.SetOffset(end);
        bool isClosed = end > token.startOffset + 1 && reader.PeekReverse() == quote;
        if (isClosed) {
            reader.ReadReverse();
            while (reader.Offset() > token.startOffset + 1 && reader.ReadReverse() == u'\\') isClosed = !isClosed;
        }
        reader.SetOffset(token.EndOffset());
        return isClosed;
    }

    // What the last token was

    const ScriptToken& Last() const { return tokens[size_t(last)]; }
    int32_t LastId() const { return IdOf(last); }
    int32_t BeforeLastId() const { return IdOf(beforeLast); }
    int32_t IdOf(int32_t index) const {
        if (index < 0) return Id::SemiColon;
        return tokens[size_t(index)].role;
    }

    /// Whether a sign at the start of a line begins a statement, since what stands before it cannot go on with an operator.
    bool BeginsStatement(int32_t id) const {
        bool isSign = !IsWord(id) && !Id::IsCommentClassificationType(id);
        if (last < 0 || !isSign || id == Id::SemiColon || id == Id::Comma || id == Id::OperatorAssignment) return false;
        int32_t before = BeforeLastId();
        switch (LastId()) {
            case Id::KeywordBreak:
            case Id::KeywordContinue:
            case Id::KeywordDebugger:
                return true;
            case Role::PostIncrement:
            case Role::PostDecrement:
                return id == Id::OpenParenthesis || id == Id::OpenSquareBrace || id == Id::LiteralTemplateText;
            case Id::LiteralDoubleQuoteString:
            case Id::LiteralSingleQuoteString:
                return before == Id::ReservedKeywordImport || before == Id::KeywordFrom;
            case Id::Identifier:
                if (before == Id::KeywordBreak || before == Id::KeywordContinue) return !Last().isAfterNewLine;
                return frames.back().isDeclaring && (IsDeclarationWord(before) || before == Id::Comma);
        }
        return false;
    }

    /// Signs that may follow a function in braces, and go on with what it belongs to.
    static bool GoesOn(int32_t id) {
        return id == Id::Comma || id == Id::Colon || id == Id::CloseParenthesis || id == Id::CloseSquareBrace;
    }

    void Push(ScriptToken token, bool isValueEnd, bool isStatementStart = false) {
        bool isAfterValue = endsValue && token.isAfterNewLine;
        bool canStart =
            IsLiteral(token.id) || token.id == Id::PrivateName || token.isPrefix || token.brace == ScriptToken::Brace::Block;
        token.startsItem |= (isAtStatement && !GoesOn(token.id)) || (isAfterValue && canStart);
        bool isClosing = token.partner >= 0;
        if ((token.startsItem && !isClosing) || IsDeclarationWord(token.role))
            Top().isDeclaring = IsDeclarationWord(token.role);
        beforeLast = last;
        last = int32_t(tokens.size());
        tokens.push_back(token);
        endsValue = isValueEnd;
        isAtStatement = isStatementStart;
    }

    // Words whose meaning shows in the next token

    void ResolvePending(const ScriptToken& next) {
        ScriptToken& word = tokens[size_t(pending)];
        pending = -1;
        bool isNameNext = IsWord(next.id) && !IsOperatorWord(next.id);
        bool isOperand = isNameNext || IsLiteral(next.id) || next.id == Id::OpenParenthesis ||
                         next.id == Id::OpenSquareBrace || next.id == Id::OpenCurlyBrace || next.id == Id::PrivateName ||
                         next.id == Id::LiteralTemplateText;
        bool isSign = next.id == Id::OperatorAddition || next.id == Id::OperatorSubtraction ||
                      next.id == Id::OperatorNegation || next.id == Id::OperatorOnesComplement ||
                      next.id == Id::OperatorIncrement || next.id == Id::OperatorDecrement;
        switch (word.id) {
            case Id::ReservedKeywordLet: {
                bool isDeclaration = (IsWord(next.id) && next.id != Id::KeywordIn && next.id != Id::KeywordInstanceOf) ||
                                     next.id == Id::OpenSquareBrace || next.id == Id::OpenCurlyBrace;
                if (!isDeclaration) MakeName(word);
                break;
            }
            case Id::KeywordAwait:
                if (!isOperand && !isSign) MakeName(word);
                break;
            case Id::ReservedKeywordYield: {
                bool isValueNext =
                    !next.isAfterNewLine && isOperand && next.id != Id::OpenParenthesis && next.id != Id::OpenSquareBrace;
                if (!Top().isGenerator && !isValueNext) {
                    MakeName(word);
                    break;
                }
                bool isAlone = next.isAfterNewLine || next.id == Id::CloseParenthesis || next.id == Id::CloseCurlyBrace ||
                               next.id == Id::CloseSquareBrace || next.id == Id::Comma || next.id == Id::SemiColon ||
                               next.id == Id::Colon || next.id == Id::DocumentEnd || IsOperatorWord(next.id);
                if (isAlone) {
                    endsValue = true;
                } else if (isOperand || isSign || next.id == Id::OperatorMultiplication) {
                    word.role = Role::YieldValue;
                } else {
                    MakeName(word);
                }
                break;
            }
            case Id::KeywordUsing: {
                if (next.isAfterNewLine || !isNameNext || Top().isInImport) break;
                word.role = Id::KeywordUsing;
                endsValue = false;
                bool isAwaited = BeforeLastId() == Id::KeywordAwait;
                if (isAwaited) tokens[size_t(beforeLast)].role = Role::AwaitUsing;
                break;
            }
            case Id::KeywordAsync:
                if (next.isAfterNewLine) break;
                if (next.id == Id::KeywordFunction) {
                    word.role = Role::AsyncFunction;
                    isAtStatement = wasAtStatement;
                    endsValue = false;
                } else if (isNameNext && !Top().isInImport) {
                    word.role = Role::AsyncArrow;
                    endsValue = false;
                }
                break;
            case Id::ReservedKeywordImport:
                if (next.id == Id::OpenParenthesis || next.id == Id::Dot) {
                    word.role = Role::MetaObject;
                    endsValue = true;
                } else if (!IsQuoted(next.id)) {
                    Top().isInImport = true;
                }
                break;
            case Id::KeywordNew:
                if (next.id != Id::Dot) break;
                word.role = Role::MetaObject;
                endsValue = true;
                break;
            case Id::KeywordFrom:
                if (!IsQuoted(next.id) || (next.isAfterNewLine && !IsInModuleStatement())) break;
                word.role = Id::KeywordFrom;
                Top().isInImport = false;
                endsValue = false;
                break;
        }
    }

    /// Whether the last word, `from`, stands where a module's name can follow.
    bool IsInModuleStatement() const {
        int32_t before = BeforeLastId();
        return frames.back().isInImport || before == Id::CloseCurlyBrace || before == Id::OperatorMultiplication;
    }

    void MakeName(ScriptToken& word) {
        word.role = Id::Identifier;
        endsValue = true;
    }

    // Templates

    void AddTemplatePart(ScriptToken token) {
        if (token.id == Id::TemplateCodeStart) {
            Open(token, {.kind = Frame::TemplateCode});
            return;
        }
        reader.SetOffset(token.startOffset);
        bool isEnd = token.length == 1 && reader.Peek() == u'`';
        reader.SetOffset(token.EndOffset());
        if (isEnd) {
            token.role = Role::TemplateEnd;
            Close(token);
        } else {
            Push(token, true);
        }
    }

    // Brackets

    void Open(ScriptToken token, Frame frame) {
        Push(token, false, frame.kind == Frame::Block);
        frame.opening = last;
        using Brace = ScriptToken::Brace;
        bool isFunction = token.brace == Brace::FunctionBody || token.brace == Brace::FunctionExpressionBody;
        frame.isGenerator = isFunction ? std::exchange(Top().isGeneratorNext, false) : Top().isGenerator;
        frames.push_back(frame);
    }

    /// Closes the innermost bracket, and those in it that nobody has closed.
    void Close(ScriptToken token) {
        Frame closed = Top();
        frames.pop_back();
        token.partner = closed.opening;
        tokens[size_t(closed.opening)].partner = int32_t(tokens.size());
        bool isStatementEnd = !closed.endsValue || closed.isCondition;
        token.isConditionEnd = closed.isCondition && !closed.isLoopEnd;
        Push(token, !isStatementEnd, isStatementEnd);
    }

    void AddStray(ScriptToken token) {
        token.role = Role::Stray;
        Push(token, true);
    }

    void AddOpenBrace(ScriptToken token) {
        Frame& outer = Top();
        bool isMember = outer.kind == Frame::Class || outer.kind == Frame::Object;
        Frame frame{.kind = Frame::Block, .endsValue = false};
        int32_t lastId = LastId();
        using Brace = ScriptToken::Brace;
        token.brace = Brace::StatementBody;
        if (outer.body != Frame::None) {
            bool isClass = outer.body == Frame::ClassMembers;
            if (isClass) frame.kind = Frame::Class;
            frame.endsValue = outer.isBodyValue;
            token.brace = outer.isBodyValue ? (isClass ? Brace::ClassExpressionBody : Brace::FunctionExpressionBody)
                          : isClass         ? Brace::ClassBody
                                            : Brace::FunctionBody;
            outer.body = Frame::None;
        } else if (lastId == Id::OperatorArrow) {
            token.brace = Brace::FunctionExpressionBody;
        } else if (isMember && !outer.isInValue && last != outer.opening && lastId != Id::Comma) {
            outer.expectsName = false;
            token.brace = Brace::FunctionBody;
        } else if (outer.isInImport || lastId == Id::ReservedKeywordExport) {
            frame.kind = Frame::ModuleNames;
            token.brace = Brace::Object;
        } else if (!isAtStatement && !endsValue) {
            // Behind `with` stands how a module is to be loaded, and nothing can follow that.
            frame = {.kind = Frame::Object, .endsValue = lastId != Id::KeywordWith};
            token.brace = Brace::Object;
        } else if (!IsAfterHeader()) {
            token.brace = Brace::Block;
        }
        frame.expectsName = frame.kind != Frame::Block;
        Open(token, frame);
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
        size_t end = frames.size() > MostOpenBrackets ? frames.size() - MostOpenBrackets : 0;
        size_t place = frames.size() - 1;
        while (place > end && !isOpening(frames[place].kind) && canBeOpen(frames[place].kind)) --place;
        if (place == 0 || !isOpening(frames[place].kind)) return false;
        frames.resize(place + 1);
        return true;
    }

    void AddCloseBrace(ScriptToken token) {
        auto isOther = [](Frame::Kind kind) { return kind == Frame::Parenthesis || kind == Frame::SquareBrace; };
        if (!GoToOpening([&](Frame::Kind kind) { return !isOther(kind); }, isOther)) return AddStray(token);
        if (IsIn(Frame::TemplateCode)) token.id = token.role = Id::TemplateCodeEnd;
        Close(token);
        Frame& outer = Top();
        if (outer.kind != Frame::Class || outer.isInValue) return;
        outer.expectsName = true;
        endsValue = isAtStatement = false;
    }

    void AddCloseBracket(ScriptToken token, Frame::Kind kind) {
        // An object may have lost its end, but no statement ends here.
        auto canBeOpen = [](Frame::Kind other) {
            return other == Frame::Parenthesis || other == Frame::SquareBrace || other == Frame::Object;
        };
        GoToOpening([&](Frame::Kind other) { return other == kind; }, canBeOpen) ? Close(token) : AddStray(token);
    }

    void AddOpenParenthesis(ScriptToken token) {
        Frame frame{.kind = Frame::Parenthesis};
        switch (LastId()) {
            case Id::KeywordAwait:
                if (BeforeLastId() != Id::KeywordFor) break;
                [[fallthrough]];
            case Id::KeywordFor:
                frame.isLoop = true;
                [[fallthrough]];
            case Id::KeywordIf:
            case Id::KeywordWith:
            case Id::KeywordSwitch:
            case Id::KeywordCatch:
                frame.isCondition = true;
                break;
            case Id::KeywordWhile: {
                bool isFirst = BeforeLastId() == Id::KeywordDo;
                frame.isCondition = true;
                frame.isLoopEnd = Top().doCount > 0 && !isFirst;
                if (frame.isLoopEnd) --Top().doCount;
                break;
            }
        }
        Open(token, frame);
    }

    // Everything else

    void Add(ScriptToken token) {
        if (token.isAfterNewLine && last >= 0 && LastId() == Id::KeywordReturn) endsValue = true;
        if (IsIn(Frame::Class) || IsIn(Frame::Object) || IsIn(Frame::ModuleNames)) {
            if (AddMemberName(token)) return;
        }
        if (IsWord(token.id)) {
            AddWord(token);
            return;
        }
        switch (token.id) {
            case Id::OpenCurlyBrace:
                AddOpenBrace(token);
                return;
            case Id::CloseCurlyBrace:
                AddCloseBrace(token);
                return;
            case Id::OpenParenthesis:
                AddOpenParenthesis(token);
                return;
            case Id::CloseParenthesis:
                AddCloseBracket(token, Frame::Parenthesis);
                return;
            case Id::OpenSquareBrace:
                Open(token, {.kind = Frame::SquareBrace});
                return;
            case Id::CloseSquareBrace:
                AddCloseBracket(token, Frame::SquareBrace);
                return;
            case Id::LiteralTemplateText:
                token.role = Role::TemplateStart;
                Open(token, {.kind = Frame::Template});
                return;
            case Id::SemiColon:
                Top().conditionCount = 0;
                Top().body = Frame::None;
                Top().isLoop = Top().isInCase = Top().isInValue = Top().isInImport = false;
                if (IsIn(Frame::Class)) Top().expectsName = true;
                Push(token, false, IsIn(Frame::Block));
                return;
            case Id::Comma:
                if (IsIn(Frame::Object) || IsIn(Frame::ModuleNames)) Top().expectsName = true;
                if (IsIn(Frame::Object)) Top().isInValue = false;
                Push(token, false);
                return;
            case Id::QuestionMark:
                ++Top().conditionCount;
                Push(token, false);
                return;
            case Id::Colon:
                AddColon(token);
                return;
            case Id::OperatorAssignment:
                if (IsIn(Frame::Object) || IsIn(Frame::Class)) Top().isInValue = true;
                Push(token, false);
                return;
            case Id::OperatorIncrement:
            case Id::OperatorDecrement: {
                bool isPostfix = endsValue && !token.isAfterNewLine;
                token.isPrefix = !isPostfix;
                if (isPostfix) token.role = token.id == Id::OperatorIncrement ? Role::PostIncrement : Role::PostDecrement;
                Push(token, isPostfix);
                return;
            }
            case Id::OperatorArrow:
                AddArrow(token);
                return;
            case Id::PrivateName:
                Push(token, true);
                return;
        }
        bool isSign = token.id == Id::OperatorAddition || token.id == Id::OperatorSubtraction;
        token.isPrefix =
            (isSign && !endsValue) || token.id == Id::OperatorNegation || token.id == Id::OperatorOnesComplement ||
            token.id == Id::OperatorSpread ||
            (token.id == Id::OperatorMultiplication && (LastId() == Id::KeywordFunction || LastId() == Role::YieldValue));
        if (token.isPrefix && LastId() == Id::KeywordFunction) Top().isGeneratorNext = true;
        Push(token, IsLiteral(token.id));
    }

    /// Whatever names a member may be a keyword elsewhere. Answers whether the token has been added.
    bool AddMemberName(ScriptToken& token) {
        Frame& frame = Top();
        if (frame.kind == Frame::ModuleNames) return AddModuleName(token);
        if (!frame.expectsName && !StartsMember(token)) return false;
        token.startsItem = true;
        frame.expectsName = true;
        // What looked like a word before the name was the name itself.
        if (modifier >= 0 && modifier == last && !MakeModifier(token) && !StartsMember(token)) {
            frame.expectsName = false;
            return false;
        }
        frame.isInValue = false;
        if (token.id == Id::OpenCurlyBrace) return false;
        if (token.id == Id::OperatorMultiplication) {
            token.isPrefix = frame.isGeneratorNext = true;
            Push(token, false);
            return true;
        }
        if (!IsMemberName(token.id) || token.id == Id::OpenSquareBrace) {
            frame.expectsName = token.id == Id::SemiColon || token.id == Id::Comma;
            frame.isInValue = token.id == Id::OperatorSpread;
            return false;
        }
        frame.expectsName = token.id == Id::KeywordGet || token.id == Id::KeywordSet || token.id == Id::KeywordAsync ||
                            token.id == Id::ReservedKeywordStatic;
        if (IsWord(token.id)) token.role = Id::Identifier;
        Push(token, true);
        if (frame.expectsName) modifier = last;
        return true;
    }

    bool AddModuleName(ScriptToken& token) {
        Frame& frame = Top();
        if (IsLiteral(token.id)) frame.expectsName = false;
        if (!IsWord(token.id)) return false;
        token.role = frame.expectsName || token.id != Id::KeywordAs ? Id::Identifier : Id::KeywordAs;
        frame.expectsName = token.role == Id::KeywordAs;
        Push(token, true);
        return true;
    }

    static bool IsMemberName(int32_t id) {
        return IsWord(id) || IsLiteral(id) || id == Id::PrivateName || id == Id::OpenSquareBrace;
    }

    /// Whether the last member of a class has ended without a semicolon: with its line, or with its braces.
    bool StartsMember(const ScriptToken& token) const {
        bool mayGoOn = token.id == Id::OpenSquareBrace || token.id == Id::OperatorMultiplication ||
                       token.id == Id::KeywordIn || token.id == Id::KeywordInstanceOf;
        if (!IsIn(Frame::Class) || (!IsMemberName(token.id) && !mayGoOn)) return false;
        if (!endsValue) return isAtStatement;
        return token.isAfterNewLine && !(mayGoOn && frames.back().isInValue);
    }

    /// Answers whether the word before the next token is none that names a member.
    bool MakeModifier(const ScriptToken& next) {
        ScriptToken& word = tokens[size_t(modifier)];
        bool isAsync = word.id == Id::KeywordAsync, isStatic = word.id == Id::ReservedKeywordStatic;
        bool isModifier = (IsMemberName(next.id) || (next.id == Id::OperatorMultiplication && (isAsync || isStatic)) ||
                           (next.id == Id::OpenCurlyBrace && isStatic)) &&
                          !(isAsync && next.isAfterNewLine);
        if (isModifier) word.role = Role::Modifier;
        return isModifier;
    }

    void AddColon(ScriptToken token) {
        Frame& frame = Top();
        if (frame.conditionCount > 0) {
            --frame.conditionCount;
            token.isConditional = true;
            Push(token, false);
            return;
        }
        if (frame.kind != Frame::Block) {
            frame.isInValue = true;
            Push(token, false);
            return;
        }
        if (!frame.isInCase && last >= 0 && Last().role == Id::Identifier) tokens[size_t(last)].role = Role::Label;
        frame.isInCase = false;
        Push(token, false, true);
    }

    void AddArrow(ScriptToken token) {
        if (last >= 0) {
            ScriptToken& before = tokens[size_t(last)];
            if (before.role == Id::Identifier) before.role = Role::ArrowParameter;
            if (before.role == Id::CloseParenthesis && before.partner >= 0) {
                tokens[size_t(before.partner)].role = Role::ArrowParenthesis;
                int32_t word = before.partner - 1;
                while (word >= 0 && tokens[size_t(word)].IsComment()) --word;
                bool isAsync =
                    word >= 0 && tokens[size_t(word)].id == Id::KeywordAsync && tokens[size_t(word)].role == Id::Identifier;
                if (isAsync) tokens[size_t(word)].role = Role::AsyncArrow;
            }
        }
        Push(token, false);
    }

    void AddWord(ScriptToken token) {
        int32_t lastId = LastId();
        if (lastId == Id::Dot || lastId == Id::OperatorOptionalChaining || lastId == Id::KeywordAs) {
            token.role = Id::Identifier;
            Push(token, true);
            return;
        }
        if (Top().isLoop && endsValue && (token.id == Id::KeywordIn || token.id == Id::KeywordOf)) {
            Top().isLoop = false;
            token.role = token.id == Id::KeywordIn ? Role::LoopIn : Role::LoopOf;
            Push(token, false);
            return;
        }
        // Two values in a row: the first one has ended a statement without a semicolon.
        bool isStatement = isAtStatement || (endsValue && !IsOperatorWord(token.id));
        token.startsItem = isStatement;
        if (IsLooselyReserved(token.id) || token.id == Id::Identifier) {
            token.role = Id::Identifier;
            bool isAs = token.id == Id::KeywordAs && Top().isInImport && lastId == Id::OperatorMultiplication;
            bool isExportAs = token.id == Id::KeywordAs && lastId == Id::OperatorMultiplication &&
                              BeforeLastId() == Id::ReservedKeywordExport;
            if (isAs || isExportAs) token.role = Id::KeywordAs;
            wasAtStatement = isStatement || IsExported();
            Push(token, true);
            if (token.id == Id::KeywordAwait) {
                tokens.back().role = Id::KeywordAwait;
                endsValue = false;
            }
            bool isUndecided = token.id == Id::KeywordAwait || token.id == Id::KeywordAsync || token.id == Id::KeywordFrom ||
                               token.id == Id::KeywordUsing;
            if (isUndecided) pending = last;
            return;
        }
        if (IsValueWord(token.id)) {
            Push(token, true);
            return;
        }
        bool startsStatement = false;
        switch (token.id) {
            case Id::KeywordFunction:
            case Id::ReservedKeywordClass:
                Top().body = token.id == Id::KeywordFunction ? Frame::Function : Frame::ClassMembers;
                Top().isBodyValue = !isStatement && !IsExported();
                break;
            case Id::KeywordCase:
            case Id::KeywordDefault:
                Top().isInCase = token.startsItem = lastId != Id::ReservedKeywordExport;
                break;
            case Id::KeywordDo:
                ++Top().doCount;
                [[fallthrough]];
            case Id::KeywordElse:
            case Id::KeywordTry:
            case Id::KeywordFinally:
            case Id::KeywordCatch:
                startsStatement = true;
                break;
        }
        bool isWhole = token.id == Id::KeywordBreak || token.id == Id::KeywordContinue || token.id == Id::KeywordDebugger;
        Push(token, isWhole, startsStatement);
        bool isUndecided = token.id == Id::ReservedKeywordLet || token.id == Id::ReservedKeywordYield ||
                           token.id == Id::ReservedKeywordImport || token.id == Id::KeywordNew;
        if (isUndecided) pending = last;
    }

    bool IsExported() const {
        int32_t lastId = LastId();
        return lastId == Id::ReservedKeywordExport ||
               (lastId == Id::KeywordDefault && BeforeLastId() == Id::ReservedKeywordExport);
    }

    text::ITextBufferReader& reader;
    ScriptTokenList tokens;
    std::vector<int32_t> lines;
    std::vector<Frame> frames;
    bool hasNewLine = true;
    /// The last token that is no comment, and the one before it.
    int32_t last = -1, beforeLast = -1;
    bool endsValue = false;
    bool isAtStatement = true;
    bool wasAtStatement = false;
    int32_t pending = -1;
    int32_t modifier = -1;
};

}  // namespace

void ScriptTokenList::reserve(size_t expectedCount) {
    pieces.emplace_back().reserve(std::min(expectedCount, PieceSize));
}

void ScriptTokenList::push_back(const ScriptToken& token) {
    if (pieces.empty() || pieces.back().size() == PieceSize) reserve(PieceSize);
    pieces.back().push_back(token);
    ++count;
}

int32_t Script::LineOf(int32_t offset) const {
    return int32_t(std::ranges::upper_bound(lines, offset) - lines.begin()) - 1;
}

int32_t Script::LineOf(int32_t offset, int32_t nearLine) const {
    auto line = size_t(nearLine);
    while (lines[line] > offset) --line;
    while (line + 1 < lines.size() && lines[line + 1] <= offset) ++line;
    return int32_t(line);
}

Script ReadScript(text::ITextBufferReader& reader) {
    return Reading(reader).Run();
}

}  // namespace veltramond::languages::javascript
