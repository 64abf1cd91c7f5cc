/*
 * Gives each display item a classification type, made on first use and then kept, and a default
 * style from a fixed table. A provider brings both into a registry: asked for an item, it answers
 * with the type registered under that key, or registers the shared one with its default style. The
 * type functions and RegisterAll are generated from DISPLAY_ITEMS, so a new item needs an entry
 * there, a row in the table and a string resource with the matching name.
 */
#include "veltramond/editor/highlighting/display_item_classification_types.h"

#include "veltramond/editor/highlighting/display_item_defaults.h"
#include "veltramond/editor/highlighting/orderable_classification_type.h"
#include "veltramond/editor/string_resources.h"

#include <algorithm>

namespace veltramond::editor {
namespace {

/// What people choose first comes first in a list of styles; all other types go by their descriptions.
constexpr std::u16string_view LeadingItems[] = {u"PlainText",       u"SelectedText", u"InactiveSelectedText",
                                                u"IndicatorMargin", u"LineNumbers",  u"VisibleWhitespace"};

// A leading item is ordered after each one that precedes it in the list: IndicatorMargin, the
// fourth, comes after PlainText, SelectedText and InactiveSelectedText. PlainText itself gets an
// empty list of orderings.
Ref<text::IClassificationType> MakeType(const char16_t* key, SRName description) {
    auto place = std::ranges::find(LeadingItems, key);
    if (place == std::end(LeadingItems)) return Make<text::ClassificationType>(key, SR::GetString(description));
    std::vector<text::Ordering> orderings;
    for (auto before = std::begin(LeadingItems); before != place; ++before)
        orderings.push_back({std::u16string(*before), text::OrderPlacement::After});
    return Make<OrderableClassificationType>(key, SR::GetString(description), std::move(orderings));
}

// A colour without a value is one that the default style leaves unset. MakeDefaultStyle also
// derives from this what users may change.
struct DefaultStyle {
    std::optional<Color> foreground;
    std::optional<Color> background;
    std::optional<Color> border;
    ui::LineKind borderKind = ui::LineKind::None;
};

using Defaults = DisplayItemDefaults;
using ui::LineKind;

// The keys must be spelled exactly like the names in DISPLAY_ITEMS. They are views of string
// literals, which last as long as the program, so the static table can keep them.
const std::unordered_map<std::u16string_view, DefaultStyle>& DefaultStyles() {
    static const std::unordered_map<std::u16string_view, DefaultStyle> styles = {
        {u"BreakpointDisabled", {.border = Defaults::BreakpointDisabledBorderColor, .borderKind = LineKind::Solid}},
        {u"BreakpointEnabled",
         {.foreground = Defaults::BreakpointEnabledForegroundColor,
          .background = Defaults::BreakpointEnabledBackgroundColor}},
        {u"CodeSnippetDependentField", {.border = platform::Colors::Black, .borderKind = LineKind::Dot}},
        {u"CodeSnippetField", {.background = Defaults::CodeSnippetFieldBackgroundColor}},
        {u"CollapsedText", {.foreground = platform::Colors::Gray}},
        {u"CollapsibleRegion",
         {.foreground = Defaults::CollapsibleRegionForegroundColor,
          .background = Defaults::CollapsibleRegionBackgroundColor}},
        {u"CurrentLine", {.border = Defaults::CurrentLineBorderColor, .borderKind = LineKind::Solid}},
        {u"CurrentStatement",
         {.foreground = Defaults::CurrentStatementForegroundColor, .background = Defaults::CurrentStatementBackgroundColor}},
        {u"DelimiterMatching", {.background = Defaults::DelimiterMatchingBackgroundColor}},
        {u"FindMatchHighlight", {.background = Defaults::FindMatchHighlightBackgroundColor}},
        {u"FindScopeHighlight", {.background = Defaults::FindScopeHighlightBackgroundColor}},
        {u"InactiveSelectedText", {.background = Defaults::InactiveSelectedTextBackgroundColor}},
        {u"IndentationGuides", {.background = Defaults::IndentationGuidesBackgroundColor}},
        {u"IndicatorMargin", {.background = Defaults::IndicatorMarginBackgroundColor}},
        {u"LineNumbers", {.foreground = Defaults::LineNumberMarginForegroundColor}},
        {u"OutliningMarginSquare",
         {.foreground = Defaults::OutliningMarginSquareForegroundColor,
          .background = Defaults::OutliningMarginSquareBackgroundColor}},
        {u"OutliningMarginVerticalRule", {.foreground = Defaults::OutliningMarginVerticalRuleForegroundColor}},
        {u"PlainText", {}},
        {u"RevertedChangesMark", {.background = Defaults::RevertedChangedMarkColor}},
        {u"SavedChangesMark", {.background = Defaults::SavedChangedMarkColor}},
        {u"SelectedText", {.background = Defaults::SelectedTextBackgroundColor}},
        {u"UnsavedChangesMark", {.background = Defaults::UnsavedChangedMarkColor}},
        {u"VisibleWhitespace", {.foreground = Defaults::VisibleWhitespaceForegroundColor}},
    };
    return styles;
}

/// Users may change what the default style sets, and a few colours that it leaves open.
Ref<HighlightingStyle> MakeDefaultStyle(std::u16string_view key) {
    // Throws std::out_of_range for a key without a row, which is why even PlainText has one,
    // though it sets nothing.
    const DefaultStyle& given = DefaultStyles().at(key);
    auto style = Make<HighlightingStyle>(given.foreground, given.background);
    style->SetBorderColor(given.border);
    style->SetBorderKind(given.borderKind);
    bool isPlainText = key == u"PlainText";
    style->SetIsForegroundEditable(given.foreground || isPlainText);
    // By default CurrentLine has just a border and LineNumbers just a foreground, so their
    // backgrounds have to be opened by name.
    style->SetIsBackgroundEditable(given.background || isPlainText || key == u"CurrentLine" || key == u"LineNumbers");
    style->SetIsBorderEditable(given.border.has_value());
    style->SetIsBoldEditable(false);
    style->SetIsItalicEditable(false);
    return style;
}

}  // namespace

// For LineNumbers this makes the key u"LineNumbers" and takes the description from
// SRName::UIClassificationTypeLineNumbers. Renaming an item therefore changes the key under which
// registries know it. The type is created by the first call, and all providers share it.
#define ITEM(Name)                                                                                                  \
    const Ref<text::IClassificationType>& DisplayItemClassificationTypes::Name() {                                  \
        static const Ref<text::IClassificationType> type = MakeType(u"" #Name, SRName::UIClassificationType##Name); \
        return type;                                                                                                \
    }
DISPLAY_ITEMS(ITEM)
#undef ITEM

DisplayItemClassificationTypeProvider::DisplayItemClassificationTypeProvider(Ref<HighlightingStyleRegistry> registry)
    : registry(registry ? std::move(registry) : AmbientHighlightingStyleRegistry::Instance()) {}

// A type that is already registered under the key wins over the shared one, and its style is left
// alone. Callers have to go on with the answer, as it may be another object than the one passed
// in.
Ref<text::IClassificationType> DisplayItemClassificationTypeProvider::Provide(
    const Ref<text::IClassificationType>& type) const {
    if (auto known = registry->GetClassificationType(type->Key())) return known;
    registry->Register(type, MakeDefaultStyle(type->Key()));
    return type;
}

// Name() is the provider's own method here, so each entry goes through Provide, and building the
// list is what registers the items. A braced list is evaluated from left to right, so they are
// registered in the order of DISPLAY_ITEMS.
std::vector<Ref<text::IClassificationType>> DisplayItemClassificationTypeProvider::RegisterAll() const {
#define ITEM(Name) Name(),
    return {DISPLAY_ITEMS(ITEM)};
#undef ITEM
}

}  // namespace veltramond::editor
