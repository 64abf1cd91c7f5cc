#pragma once

#include "editor/highlighting/highlighting_style_registry.h"

namespace veltramond::languages::dotnet {

/// The kinds of text in C# and VB. Those that the registry lacks get a style there.
struct DotNetClassificationTypes {
    using Type = base::Ref<text::IClassificationType>;

    explicit DotNetClassificationTypes(
        editor::HighlightingStyleRegistry& registry = *editor::AmbientHighlightingStyleRegistry::Instance());

    Type comment, csharpVerbatimString, identifier, keyword, number, operators, preprocessorKeyword, string, vbXmlLiteral,
        xmlDocumentationComment, xmlDocumentationTag;
};

}  // namespace veltramond::languages::dotnet
