#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"

#include <vector>

/// The parts of an editor that are drawn in styles of their own, in alphabetical order.
#define DISPLAY_ITEMS(ITEM)           \
    ITEM(BreakpointDisabled)          \
    ITEM(BreakpointEnabled)           \
    ITEM(CodeSnippetDependentField)   \
    ITEM(CodeSnippetField)            \
    ITEM(CollapsedText)               \
    ITEM(CollapsibleRegion)           \
    ITEM(CurrentLine)                 \
    ITEM(CurrentStatement)            \
    ITEM(DelimiterMatching)           \
    ITEM(FindMatchHighlight)          \
    ITEM(FindScopeHighlight)          \
    ITEM(InactiveSelectedText)        \
    ITEM(IndentationGuides)           \
    ITEM(IndicatorMargin)             \
    ITEM(LineNumbers)                 \
    ITEM(OutliningMarginSquare)       \
    ITEM(OutliningMarginVerticalRule) \
    ITEM(PlainText)                   \
    ITEM(RevertedChangesMark)         \
    ITEM(SavedChangesMark)            \
    ITEM(SelectedText)                \
    ITEM(UnsavedChangesMark)          \
    ITEM(VisibleWhitespace)

namespace veltramond::editor {

/// One classification type for each display item, such as `DisplayItemClassificationTypes::LineNumbers()`.
class DisplayItemClassificationTypes {
public:
#define ITEM(Name) static const Ref<text::IClassificationType>& Name();
    DISPLAY_ITEMS(ITEM)
#undef ITEM
};

/// Makes sure that a registry has a style for each display item. `LineNumbers()` and its like answer with the type that the
/// registry uses; one that it does not know yet is registered with a default style.
class DisplayItemClassificationTypeProvider {
public:
    /// Without a registry, it is the ambient one.
    explicit DisplayItemClassificationTypeProvider(Ref<HighlightingStyleRegistry> registry = nullptr);

#define ITEM(Name)                                              \
    Ref<text::IClassificationType> Name() const {               \
        return Provide(DisplayItemClassificationTypes::Name()); \
    }
    DISPLAY_ITEMS(ITEM)
#undef ITEM

    /// All display items, in alphabetical order of their keys.
    std::vector<Ref<text::IClassificationType>> RegisterAll() const;

private:
    Ref<text::IClassificationType> Provide(const Ref<text::IClassificationType>& type) const;

    Ref<HighlightingStyleRegistry> registry;
};

}  // namespace veltramond::editor
