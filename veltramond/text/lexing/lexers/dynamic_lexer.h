#pragma once

#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::text {

class DynamicLexicalPatternGroup;
class DynamicLexicalScope;
class DynamicLexicalState;

/// One way in which a token may be written. A pattern belongs to a group.
class DynamicLexicalPattern : public base::Object {
    CLASS(DynamicLexicalPattern, base::Object)
public:
    explicit DynamicLexicalPattern(std::u16string pattern) : pattern(std::move(pattern)) {}

    const std::u16string& Pattern() const { return pattern; }
    void SetPattern(std::u16string value);
    DynamicLexicalPatternGroup* LexicalPatternGroup() const { return lexicalPatternGroup; }
    const base::Value& Tag() const { return tag; }
    void SetTag(base::Value value) { tag = std::move(value); }

    std::u16string ToString() const;

private:
    friend class DynamicLexicalPatternCollection;

    std::u16string pattern;
    DynamicLexicalPatternGroup* lexicalPatternGroup = nullptr;
    base::Value tag;
};

/// The patterns of a group, which owns them.
class DynamicLexicalPatternCollection : public SimpleObservableCollection<base::Ref<DynamicLexicalPattern>> {
public:
    explicit DynamicLexicalPatternCollection(DynamicLexicalPatternGroup& owner) : owner(owner) {}
    ~DynamicLexicalPatternCollection() override;

    using SimpleObservableCollection::Add;
    void Add(std::u16string pattern) { Add(base::Make<DynamicLexicalPattern>(std::move(pattern))); }

protected:
    void OnItemAdded(int32_t index, const base::Ref<DynamicLexicalPattern>& pattern) override;
    void OnItemRemoved(int32_t index, const base::Ref<DynamicLexicalPattern>& pattern) override;

private:
    DynamicLexicalPatternGroup& owner;
};

/// Explicit patterns are literal text, such as keywords; the others are regular expressions.
enum class DynamicLexicalPatternType { Explicit = 0, Regex = 1 };

/// Patterns that make the same kind of token. They are tried in the order in which they stand, and the first that matches
/// wins, not the longest: "<<=" comes before "<<". A group belongs to a state, or it starts or ends a scope.
class DynamicLexicalPatternGroup : public base::Object, public IKeyedObject {
    CLASS(DynamicLexicalPatternGroup, base::Object)
public:
    /// Without a token key or a classification type, the tokens take those of the state.
    DynamicLexicalPatternGroup(DynamicLexicalPatternType patternType, std::optional<std::u16string> tokenKey,
                               base::Ref<IClassificationType> classificationType);

    const std::u16string& Key() const override { return key; }
    void SetKey(std::u16string value) { key = std::move(value); }

    DynamicLexicalPatternCollection& Patterns() { return patterns; }
    const DynamicLexicalPatternCollection& Patterns() const { return patterns; }
    DynamicLexicalPatternType PatternType() const { return patternType; }
    void SetPatternType(DynamicLexicalPatternType value);
    /// Without a value, the state decides. Only explicit patterns can correct letter case.
    std::optional<text::CaseSensitivity> CaseSensitivity() const { return caseSensitivity; }
    void SetCaseSensitivity(std::optional<text::CaseSensitivity> value);
    bool IsCaseSensitive() const { return CaseSensitivityResolved() == text::CaseSensitivity::Sensitive; }
    /// A group that belongs to no state, such as the end of a child language, asks the one that it is written in.
    text::CaseSensitivity CaseSensitivityResolved(const DynamicLexicalState* writtenIn = nullptr) const;
    /// What must stand behind, or before, each match without belonging to it; a blank text is none.
    const std::u16string& LookAheadPattern() const { return lookAheadPattern; }
    void SetLookAheadPattern(std::u16string value);
    const std::u16string& LookBehindPattern() const { return lookBehindPattern; }
    void SetLookBehindPattern(std::u16string value);

    const std::optional<std::u16string>& TokenKey() const { return tokenKey; }
    /// With 0 or less, the tokens take the state's id.
    int32_t TokenId() const { return tokenId; }
    void SetTokenId(int32_t value);
    const base::Ref<IClassificationType>& ClassificationType() const { return classificationType; }
    void SetClassificationType(base::Ref<IClassificationType> value);

    /// The state that holds the group, or the one whose scope it starts or ends.
    DynamicLexicalState* LexicalState() const;
    DynamicLexicalScope* LexicalScope() const { return lexicalScope; }

    const base::Value& Tag() const { return tag; }
    void SetTag(base::Value value) { tag = std::move(value); }

    std::u16string ToString() const;
    /// Tells the lexer that something about the group has changed.
    void Invalidate();

private:
    friend class DynamicLexicalPatternGroupCollection;
    friend class DynamicLexicalScope;

    std::u16string key;
    DynamicLexicalPatternType patternType;
    std::optional<text::CaseSensitivity> caseSensitivity;
    std::u16string lookAheadPattern;
    std::u16string lookBehindPattern;
    std::optional<std::u16string> tokenKey;
    int32_t tokenId = 0;
    base::Ref<IClassificationType> classificationType;
    DynamicLexicalPatternCollection patterns;
    DynamicLexicalState* lexicalState = nullptr;
    DynamicLexicalScope* lexicalScope = nullptr;
    base::Value tag;
};

/// The pattern groups of a state, which owns them.
class DynamicLexicalPatternGroupCollection : public KeyedObservableCollection<base::Ref<DynamicLexicalPatternGroup>> {
public:
    explicit DynamicLexicalPatternGroupCollection(DynamicLexicalState& owner) : owner(owner) {}
    ~DynamicLexicalPatternGroupCollection() override;

protected:
    void OnItemAdded(int32_t index, const base::Ref<DynamicLexicalPatternGroup>& group) override;
    void OnItemRemoved(int32_t index, const base::Ref<DynamicLexicalPatternGroup>& group) override;

private:
    DynamicLexicalState& owner;
};

/// A scope that starts and ends with patterns. One without a start group never starts by itself, one without an end group
/// never ends by itself. A scope can remember a part of its start, and end where that comes again: in the end's patterns,
/// {Remembered} stands for it.
class DynamicLexicalScope : public LexicalScope {
    CLASS(DynamicLexicalScope, LexicalScope)
public:
    DynamicLexicalScope() = default;
    ~DynamicLexicalScope() override;

    const base::Ref<DynamicLexicalPatternGroup>& StartLexicalPatternGroup() const { return startGroup; }
    void SetStartLexicalPatternGroup(base::Ref<DynamicLexicalPatternGroup> value) { Replace(startGroup, std::move(value)); }
    const base::Ref<DynamicLexicalPatternGroup>& EndLexicalPatternGroup() const { return endGroup; }
    void SetEndLexicalPatternGroup(base::Ref<DynamicLexicalPatternGroup> value) { Replace(endGroup, std::move(value)); }
    /// The first text in the start that matches is remembered; with a blank pattern, nothing is.
    const std::u16string& RememberedPattern() const { return rememberedPattern; }
    void SetRememberedPattern(std::u16string value);

private:
    void Replace(base::Ref<DynamicLexicalPatternGroup>& group, base::Ref<DynamicLexicalPatternGroup> value);

    base::Ref<DynamicLexicalPatternGroup> startGroup;
    base::Ref<DynamicLexicalPatternGroup> endGroup;
    std::u16string rememberedPattern;
};

/// A state whose tokens are described by pattern groups.
class DynamicLexicalState : public LexicalState {
    CLASS(DynamicLexicalState, LexicalState)
public:
    explicit DynamicLexicalState(std::u16string key) : DynamicLexicalState(0, std::move(key)) {}
    DynamicLexicalState(int32_t id, std::u16string key) : LexicalState(id, std::move(key)), lexicalPatternGroups(*this) {}

    DynamicLexicalPatternGroupCollection& LexicalPatternGroups() { return lexicalPatternGroups; }
    const DynamicLexicalPatternGroupCollection& LexicalPatternGroups() const { return lexicalPatternGroups; }

    // For groups that say nothing themselves.
    text::CaseSensitivity DefaultCaseSensitivity() const { return defaultCaseSensitivity; }
    void SetDefaultCaseSensitivity(text::CaseSensitivity value);
    const base::Ref<IClassificationType>& DefaultClassificationType() const { return defaultClassificationType; }
    void SetDefaultClassificationType(base::Ref<IClassificationType> value);

private:
    text::CaseSensitivity defaultCaseSensitivity = text::CaseSensitivity::Insensitive;
    base::Ref<IClassificationType> defaultClassificationType;
    DynamicLexicalPatternGroupCollection lexicalPatternGroups;
};

/// A pattern with a name, which other patterns of the lexer use as {Key}. It hides a built-in macro of the same name.
class DynamicLexicalMacro : public base::Object, public IKeyedObject {
    CLASS(DynamicLexicalMacro, base::Object)
public:
    DynamicLexicalMacro(std::u16string key, std::u16string pattern) : key(std::move(key)), pattern(std::move(pattern)) {}

    const std::u16string& Key() const override { return key; }
    const std::u16string& Pattern() const { return pattern; }
    const base::Value& Tag() const { return tag; }
    void SetTag(base::Value value) { tag = std::move(value); }

    std::u16string ToString() const;

private:
    std::u16string key;
    std::u16string pattern;
    base::Value tag;
};

/// A lexer whose behaviour is data: states with ordered groups of patterns, scopes, transitions into child languages, and
/// macros. It begins with one state, "Default". A pattern that cannot be read makes each request fail that comes to its
/// group, with an InvalidRegexPatternException.
class DynamicLexer : public MergableLexerBase {
    CLASS(DynamicLexer, MergableLexerBase)
public:
    using MacroCollection = KeyedObservableCollection<base::Ref<DynamicLexicalMacro>>;

    DynamicLexer();

    using MergableLexerBase::SetKey;
    using MergableLexerBase::SetLexicalStateIdProvider;
    using MergableLexerBase::SetTokenIdProvider;

    DynamicLexicalState* DefaultLexicalState() const override;
    void SetDefaultLexicalState(base::Ref<DynamicLexicalState> value);
    /// The state with the key, or null.
    DynamicLexicalState* FindLexicalState(std::u16string_view key) const;
    MacroCollection& LexicalMacros() { return lexicalMacros; }
    const MacroCollection& LexicalMacros() const { return lexicalMacros; }

private:
    MacroCollection lexicalMacros;
};

}  // namespace veltramond::text

ENUMERATION(veltramond::text::DynamicLexicalPatternType, u"DynamicLexicalPatternType", {u"Explicit", 0}, {u"Regex", 1})
