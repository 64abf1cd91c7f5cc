#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"

namespace veltramond::languages::xml {

/// The kinds of text in XML. Those that the registry lacks get a style there.
struct XmlClassificationTypes {
    using Type = base::Ref<text::IClassificationType>;

    explicit XmlClassificationTypes(
        editor::HighlightingStyleRegistry& registry = *editor::AmbientHighlightingStyleRegistry::Instance());

    Type entity, delimiter, name, attribute, attributeValue, comment, processingInstruction, declaration, cDataSection;
};

}  // namespace veltramond::languages::xml
