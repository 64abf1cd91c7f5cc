#pragma once

#include "veltramond/languages/web/javascript/token_ids.h"

#include <cstdint>
#include <vector>

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::languages::javascript {

/// What a token means in its place, where its own id does not tell. The grammar needs it, for it sees one token ahead, and
/// the formatter. Words that are no keywords where they stand have the role Identifier.
class ScriptRole {
public:
    enum Role : int32_t {
        /// The name before the colon of a labeled statement.
        Label = JavaScriptTokenId::AfterLast,
        /// What an arrow function begins with: its only parameter, or the parenthesis before all of them.
        ArrowParameter,
        ArrowParenthesis,
        AsyncFunction,
        AsyncArrow,
        /// `get`, `set`, `static` or `async` before the name of a member.
        Modifier,
        /// `await` before `using`.
        AwaitUsing,
        /// `yield` with a value behind it.
        YieldValue,
        PostIncrement,
        PostDecrement,
        /// The `in` and `of` of loops.
        LoopIn,
        LoopOf,
        /// `import` and `new` where a dot or a parenthesis follows.
        MetaObject,
        TemplateStart,
        TemplateEnd,
        /// A closing bracket that closes nothing.
        Stray,
    };
};

/// A JavaScriptTokenId or a ScriptRole, in one byte.
class ScriptTokenId {
public:
    constexpr ScriptTokenId(int32_t id) : value(uint8_t(id < 0 ? -id : id - Distance)) {}
    constexpr operator int32_t() const { return value < First ? -int32_t(value) : value + Distance; }

private:
    /// What is no token of the language has a small negative id.
    static constexpr int32_t First = 3, Distance = JavaScriptTokenId::BeforeFirst + 1 - First;
    static_assert(ScriptRole::Stray - Distance < 256);

    uint8_t value;
};

/// There may be millions, so it is small.
struct ScriptToken {
    int32_t startOffset;
    int32_t length;
    /// The other bracket of a pair, as an index. -1 for none.
    int32_t partner = -1;
    /// One of JavaScriptTokenId, and one of those or of ScriptRole.
    ScriptTokenId id;
    ScriptTokenId role;
    /// Whether a line begins between the last token and this one, in a comment maybe.
    bool isAfterNewLine : 1 = false;
    /// Of a comment, a text or a regular expression: whether it has an end, and not only its line has.
    bool isClosed : 1 = true;
    /// Whether a statement begins here, or a member of an object or a class.
    bool startsItem : 1 = false;
    /// Of a sign: whether it comes before its only operand, or marks a generator. Of a colon: whether a `?` belongs to it.
    bool isPrefix : 1 = false, isConditional : 1 = false;
    /// Of a closing parenthesis: whether a statement follows that depends on it.
    bool isConditionEnd : 1 = false;

    /// What an opening brace begins. All but the first three belong to what stands before them, and the last two are a part
    /// of an expression.
    enum class Brace : uint8_t {
        None,
        Object,
        Block,
        StatementBody,
        ClassBody,
        FunctionBody,
        ClassExpressionBody,
        FunctionExpressionBody,
    } brace = Brace::None;
    bool BeginsBody() const { return brace >= Brace::StatementBody; }
    bool BeginsBodyOfValue() const { return brace >= Brace::ClassExpressionBody; }

    int32_t EndOffset() const { return startOffset + length; }
    bool IsComment() const { return JavaScriptTokenId::IsCommentClassificationType(id); }
    /// `case`, and the `default` of a switch.
    bool IsCaseLabel() const {
        return role == JavaScriptTokenId::KeywordCase || (role == JavaScriptTokenId::KeywordDefault && startsItem);
    }
};

static_assert(sizeof(ScriptToken) == 16);

/// Tokens in pieces of many megabytes: whoever reads them once, from the first to the last, gives back what lies behind.
class ScriptTokenList {
public:
    size_t size() const { return count; }
    const ScriptToken& operator[](size_t index) const { return pieces[index / PieceSize][index % PieceSize]; }
    ScriptToken& operator[](size_t index) { return pieces[index / PieceSize][index % PieceSize]; }
    const ScriptToken& back() const { return pieces.back().back(); }
    ScriptToken& back() { return pieces.back().back(); }

    /// Makes room for so many. It costs nothing before it is used, but growing needs all of it twice.
    void reserve(size_t expectedCount);
    void push_back(const ScriptToken& token);
    /// Those before the index are not read again.
    void ReleaseBefore(size_t index) {
        for (; releasedCount < index / PieceSize; ++releasedCount) pieces[releasedCount] = std::vector<ScriptToken>();
    }

private:
    static constexpr size_t PieceSize = 1 << 22;

    std::vector<std::vector<ScriptToken>> pieces;
    size_t count = 0, releasedCount = 0;
};

/// All tokens of a text, but for white space. The last one is the end of the document.
struct Script {
    ScriptTokenList tokens;
    /// The offset of each line.
    std::vector<int32_t> lines;

    int32_t LineOf(int32_t offset) const;
    /// The same, found quickly from a line nearby.
    int32_t LineOf(int32_t offset, int32_t nearLine) const;
};

Script ReadScript(text::ITextBufferReader& reader);

}  // namespace veltramond::languages::javascript
