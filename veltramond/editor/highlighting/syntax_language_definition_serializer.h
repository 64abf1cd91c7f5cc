#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"

#include <string>
#include <string_view>

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::editor {

/// Reads language definitions: XML files that say which kinds of text a language has, in which colours, and how to tell them
/// apart. A new language needs one such file and no code:
///
///     <LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Notes">
///       <LanguageDefinition.ClassificationTypes>
///         <ClassificationType Key="Comment" DefaultStyle="#FF008000"/>
///       </LanguageDefinition.ClassificationTypes>
///       <LanguageDefinition.Lexer>
///         <DynamicLexer>
///           <State Key="Default">
///             <RegexPatternGroup TokenKey="Comment" ClassificationTypeKey="Comment" Pattern="\# .*"/>
///           </State>
///         </DynamicLexer>
///       </LanguageDefinition.Lexer>
///     </LanguageDefinition>
class SyntaxLanguageDefinitionSerializer {
public:
    static constexpr std::u16string_view NamespaceName = u"http://veltramond.example/langdef/1.0";

    /// The registry receives the kinds of text; without one, that is the ambient registry. A kind that is known already
    /// keeps its style.
    explicit SyntaxLanguageDefinitionSerializer(Ref<HighlightingStyleRegistry> registry = nullptr);

    /// Registers what the definition describes as services of the language: its lexer, a tagger of tokens and an example
    /// text. A definition that cannot be read is an ArgumentException, whose message names the file, the line and what was
    /// expected; the language is then left as it was.
    void InitializeFromStream(const Ref<text::SyntaxLanguage>& language, std::string_view stream,
                              std::u16string fileName = {}) const;

private:
    Ref<HighlightingStyleRegistry> registry;
};

}  // namespace veltramond::editor
