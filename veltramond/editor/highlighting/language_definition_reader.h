#pragma once

#include "veltramond/editor/highlighting/definition_file.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/model/syntax_language.h"

#include <initializer_list>
#include <map>
#include <vector>

namespace veltramond::editor {

/// What one language definition and those that it includes have in common.
struct LanguageDefinitionContext {
    /// Null for the ambient registry alone.
    Ref<HighlightingStyleRegistry> registry;
    /// The languages of the definitions that were met so far, by where their texts begin. One that is still being read is
    /// null.
    std::map<const char*, Ref<text::SyntaxLanguage>> languages;

    /// The kind of text with the key, or null.
    Ref<text::IClassificationType> FindClassificationType(std::u16string_view key) const;
};

/// Reads one language definition.
class LanguageDefinitionReader {
public:
    LanguageDefinitionReader(LanguageDefinitionContext& context, std::string_view text, std::u16string fileName);

    /// Reads into a language. One without a key in its definition stays as it is.
    void ReadInto(const Ref<text::SyntaxLanguage>& language);
    /// Reads a language that another one includes.
    Ref<text::SyntaxLanguage> ReadChildLanguage();

private:
    using Element = base::XmlElement;
    using Elements = std::vector<const Element*>;
    using Names = std::initializer_list<std::u16string_view>;

    /// None when the file is no language definition.
    std::optional<std::u16string> LanguageKey() const;

    // Collections stand in an element of their own, such as <State.Scopes>; some may be left out around their items.
    Elements ItemsOf(const Element& parent, std::u16string_view property, Names names) const;
    Elements ItemsOrChildrenOf(const Element& parent, std::u16string_view property, Names names) const;
    static const Element* FirstOf(const Elements& elements) { return elements.empty() ? nullptr : elements.front(); }

    void ReadClassificationTypes();
    Ref<HighlightingStyle> ReadStyle(const Element& classificationType) const;
    void ReadExampleText();

    /// Refuses words that stand where nobody reads them: they would stay black without a sign.
    void CheckWords() const;
    void ReadLexer();
    void ReadState(const Element& element);
    void ReadChildStates(const Element& element);
    Ref<text::DynamicLexicalScope> ReadScope(const Element& element);
    Ref<text::DynamicLexicalPatternGroup> ReadPatternGroup(const Element& element);
    void ReadPatterns(const Element& element, text::DynamicLexicalPatternCollection& patterns) const;
    Ref<text::LexicalStateTransition> ReadTransition(const Element& element);
    Ref<text::SyntaxLanguage> ReadLanguageRef(const Element& element);

    LanguageDefinitionContext& context;
    DefinitionFile file;
    Ref<text::SyntaxLanguage> language;
    Ref<text::DynamicLexer> lexer;
    bool correctsLetterCase = false;
};

}  // namespace veltramond::editor
