/*
 * Describes C++ to the dynamic lexer through states and patterns, all set up in the constructor.
 * Comments, strings and character literals become child states of the default state, each with its
 * own start, end and content; the other tokens are pattern groups directly in the default state.
 * The regions are not children of one another, so "//" inside a string starts no comment.
 */
#pragma once

#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/model/classification_type.h"

#include <initializer_list>
#include <string_view>

namespace veltramond::text {

/// A lexer for C++ as a language definition would describe it, for tests and benchmarks.
class CppLexer final : public DynamicLexer {
public:
    // A region uses one id for its state, delimiters and content, so the quotes of a string are
    // String tokens too. Only an escape inside it differs.
    enum TokenId {
        Other = 1,
        Whitespace,
        LineEnd,
        Keyword,
        Identifier,
        Number,
        Operator,
        Punctuation,
        Directive,
        LineComment,
        Comment,
        String,
        Character,
        RawString,
        Escape,
    };

    CppLexer() {
        SetKey(u"C++");
        auto& code = *DefaultLexicalState();
        code.SetDefaultTokenId(Other);
        code.SetDefaultCaseSensitivity(CaseSensitivity::Sensitive);
        AddRegion(code, u"LineComment", LineComment, u"//", u"\\n", u"([^\\n\\\\] | \\\\ .)+");
        // Content stops at each star to let the end pattern try there. In "a*b" the star fits
        // neither pattern and falls to the state's default id, which is Comment as well. A line
        // feed is matched on its own, so no content token spans two lines.
        AddRegion(code, u"Comment", Comment, u"/*", u"\"*/\"", u"[^*\\n]+ | \\n");
        AddRegion(code, u"RawString", RawString, u"R\"(", u"\"\\)\\\"\"", u"[^)\\n]+ | \\n");
        // A line feed also ends the string, so a missing quote does not swallow the following
        // lines. Content leaves out the backslash, which goes to the escape group: in "a\"b" the
        // middle quote belongs to the escape \" and the string ends at the last one.
        AddRegion(code, u"String", String, u"\"", u"\\\" | \\n", u"[^\\\"\\\\\\n]+", true);
        AddRegion(code, u"Character", Character, u"'", u"\\' | \\n", u"[^\\'\\\\\\n]+", true);

        AddGroup(code, Whitespace, DynamicLexicalPatternType::Regex, {u"{Whitespace}+"});
        AddGroup(code, LineEnd, DynamicLexicalPatternType::Regex, {u"{LineTerminator}"});
        auto& keywords = AddGroup(code, Keyword, DynamicLexicalPatternType::Explicit, Keywords);
        // Keeps "int" from matching at the start of "integer"; \z lets a keyword stand at the very
        // end of the text.
        keywords.SetLookAheadPattern(u"{NonWord}|\\z");
        keywords.SetClassificationType(ClassificationTypes::Keyword());
        // This pattern fits every keyword as well, so its group comes after theirs.
        AddGroup(code, Identifier, DynamicLexicalPatternType::Regex, {u"[a-zA-Z_] {Word}*"});
        // The decimal form fits just the 0 of "0x1F" or "0b11", so the prefixed forms come first.
        // A sign belongs to a number only within an exponent: "1.5e-3f" is one number, while "1-2"
        // is two with an operator between.
        AddGroup(code, Number, DynamicLexicalPatternType::Regex,
                 {u"0[xX][0-9a-fA-F']+ (\\. [0-9a-fA-F']*)? ([pP][+\\-]?[0-9']+)? [uUlLzZfF]*", u"0[bB][01']+[uUlLzZ]*",
                  u"([0-9][0-9']* (\\. [0-9']*)? | \\. [0-9][0-9']*) ([eE][+\\-]?[0-9']+)? [uUlLzZfF]*"});
        AddGroup(code, Operator, DynamicLexicalPatternType::Explicit, Operators);
        AddGroup(code, Punctuation, DynamicLexicalPatternType::Regex, {u"[{}()\\[\\];,]"});
        // Takes only the # and the word after it, so the rest of an #include line is lexed like
        // other code. A lone # fits too, which is why the operators, with their ##, come earlier.
        AddGroup(code, Directive, DynamicLexicalPatternType::Regex, {u"\\# {Whitespace}* {Word}*"});
    }

private:
    static constexpr std::initializer_list<std::u16string_view> Keywords = {
        u"alignas",      u"alignof",  u"asm",       u"auto",      u"bool",         u"break",
        u"case",         u"catch",    u"char8_t",   u"char16_t",  u"char32_t",     u"char",
        u"class",        u"concept",  u"consteval", u"constexpr", u"constinit",    u"const_cast",
        u"const",        u"continue", u"co_await",  u"co_return", u"co_yield",     u"decltype",
        u"default",      u"delete",   u"double",    u"do",        u"dynamic_cast", u"else",
        u"enum",         u"explicit", u"export",    u"extern",    u"false",        u"float",
        u"for",          u"friend",   u"goto",      u"if",        u"inline",       u"int",
        u"long",         u"mutable",  u"namespace", u"new",       u"noexcept",     u"nullptr",
        u"operator",     u"private",  u"protected", u"public",    u"register",     u"reinterpret_cast",
        u"requires",     u"return",   u"short",     u"signed",    u"sizeof",       u"static_assert",
        u"static_cast",  u"static",   u"struct",    u"switch",    u"template",     u"this",
        u"thread_local", u"throw",    u"true",      u"try",       u"typedef",      u"typeid",
        u"typename",     u"union",    u"unsigned",  u"using",     u"virtual",      u"void",
        u"volatile",     u"wchar_t",  u"while"};
    // Keep longer operators ahead of their own prefixes, as <<= before << before <. In a list
    // tried in order, the shorter one would win and split the token.
    static constexpr std::initializer_list<std::u16string_view> Operators = {
        u"<=>", u"<<=", u">>=", u"->*", u"...", u"::", u"->", u"++", u"--", u"<<", u">>", u"<=", u">=", u"==", u"!=",
        u"&&",  u"||",  u"+=",  u"-=",  u"*=",  u"/=", u"%=", u"&=", u"|=", u"^=", u".*", u"##", u"+",  u"-",  u"*",
        u"/",   u"%",   u"&",   u"|",   u"^",   u"~",  u"!",  u"<",  u">",  u"=",  u".",  u"?",  u":"};

    static DynamicLexicalPatternGroup& AddGroup(DynamicLexicalState& state, int32_t id, DynamicLexicalPatternType type,
                                                std::initializer_list<std::u16string_view> patterns) {
        auto group = MakeGroup(id, type, patterns);
        state.LexicalPatternGroups().Add(group);
        // The local reference ends here, so the caller relies on the state's list to hold the
        // group.
        return *group;
    }
    static base::Ref<DynamicLexicalPatternGroup> MakeGroup(int32_t id, DynamicLexicalPatternType type,
                                                           std::initializer_list<std::u16string_view> patterns) {
        auto group = base::Make<DynamicLexicalPatternGroup>(type, std::nullopt, nullptr);
        group->SetTokenId(id);
        for (std::u16string_view pattern : patterns) group->Patterns().Add(std::u16string(pattern));
        return group;
    }

    /// A state that begins with a text, ends with a pattern and has one more for what lies between.
    void AddRegion(DynamicLexicalState& parent, std::u16string key, int32_t id, std::u16string_view start,
                   std::u16string_view end, std::u16string_view content, bool hasEscapes = false) {
        auto state = base::Make<DynamicLexicalState>(id, std::move(key));
        LexicalStates().Add(state);
        state->SetDefaultTokenId(id);
        state->SetDefaultCaseSensitivity(CaseSensitivity::Sensitive);
        auto scope = base::Make<DynamicLexicalScope>();
        scope->SetIsAncestorEndScopeCheckEnabled(false);
        scope->SetStartLexicalPatternGroup(MakeGroup(id, DynamicLexicalPatternType::Explicit, {start}));
        scope->SetEndLexicalPatternGroup(MakeGroup(id, DynamicLexicalPatternType::Regex, {end}));
        state->LexicalScopes().Add(scope);
        // Added ahead of the content group, whose pattern leaves out the backslash in the regions
        // that have escapes.
        if (hasEscapes) AddGroup(*state, Escape, DynamicLexicalPatternType::Regex, {u"\\\\ ."});
        AddGroup(*state, id, DynamicLexicalPatternType::Regex, {content});
        parent.ChildLexicalStates().Add(state);
    }
};

}  // namespace veltramond::text
