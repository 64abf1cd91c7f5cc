#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"

namespace veltramond::languages::dotnet {

/// The kinds of text in C# and VB. Those that the registry lacks get a style there.
struct DotNetClassificationTypes {
    using Type = base::Ref<text::IClassificationType>;

    explicit DotNetClassificationTypes(
        editor::HighlightingStyleRegistry& registry = *editor::AmbientHighlightingStyleRegistry::Instance());

    Type comment, csharpVerbatimString, identifier, keyword, number, operators, preprocessorKeyword, string, vbXmlLiteral,
        xmlDocumentationComment, xmlDocumentationTag;

    /// That of a token, by what its language's ids tell of it. Null for signs.
    template <class Id>
    Type Of(int32_t id) const {
        if (id == Id::Identifier) return identifier;
        if (Id::IsKeywordClassificationType(id)) return keyword;
        if (Id::IsCommentClassificationType(id)) return comment;
        bool isInText = id == Id::InterpolatedCodeStart || id == Id::InterpolatedCodeEnd;
        if (Id::IsStringClassificationType(id) || isInText) return string;
        if (Id::IsNumberClassificationType(id)) return number;
        if (id == Id::DocumentationCommentText) return xmlDocumentationComment;
        if (Id::IsDocumentationComment(id)) return xmlDocumentationTag;
        return Id::IsPreprocessorKeywordClassificationType(id) ? preprocessorKeyword : nullptr;
    }
};

}  // namespace veltramond::languages::dotnet
