/*
 * Checks what styles report about themselves and how a registry maps classification types to them.
 * Styles are registered under a type and looked up by type, key or tag, while a counter on the
 * Changed event shows what listeners are told. A change to a registered style travels through the
 * registry to the same listeners. The last test fills a registry through a provider and checks how
 * many types arrive and in what order they are listed.
 */
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::Colors;
using Style = HighlightingStyle;
using Types = std::vector<Ref<text::IClassificationType>>;

// A tag or an editability flag leaves the default formatting intact, while SetBold(false) ends it,
// because an explicit false is a setting of its own. A border needs both a kind and a color, and
// the foreground can supply the color: Dot alone gives none, Dot with a gray foreground gives one.
TEST(HighlightingStyle, KnowsWhatThereIsToDraw) {
    struct Case {
        std::function<void(Style&)> change;
        bool hasDefaultFormatting = false;
        bool hasBorder = false;
        bool hasFontChange = false;
    };
    const Case cases[] = {
        {[](Style&) {}, true},
        {[](Style& style) { style.SetTag(u"mine"), style.SetIsBoldEditable(false); }, true},
        {[](Style& style) { style.SetBold(false); }},
        {[](Style& style) { style.SetBackgroundSpansVirtualSpace(true); }},
        {[](Style& style) { style.SetFontFamilyName(u""); }, false, false, true},
        {[](Style& style) { style.SetFontSize(12); }, false, false, true},
        {[](Style& style) { style.SetBorderKind(ui::LineKind::Dot); }},
        {[](Style& style) { style.SetBorderKind(ui::LineKind::Dot), style.SetForeground(Colors::Gray); }, false, true},
        {[](Style& style) { style.SetBorderColor(Colors::Gray); }},
    };
    for (const Case& each : cases) {
        auto style = Make<Style>();
        each.change(*style);
        // The loop variable has to stay a reference into the array: subtracting the array's start
        // then gives the index, such as 7 for the case with a border.
        std::string place = "case " + std::to_string(&each - cases);
        EXPECT_EQ(style->HasDefaultFormatting(), each.hasDefaultFormatting) << place;
        EXPECT_EQ(style->HasBorder(), each.hasBorder) << place;
        EXPECT_EQ(style->HasFontChange(), each.hasFontChange) << place;
    }
}

TEST(HighlightingStyleRegistry, KeepsTheFirstStyleUnlessToldOtherwise) {
    auto registry = Make<HighlightingStyleRegistry>();
    int changes = 0;
    auto subscription = registry->Changed().Subscribe([&](auto&, auto&) { ++changes; });
    auto keyword = Make<text::ClassificationType>(u"Keyword");
    auto first = Make<Style>(Colors::Black);
    auto second = Make<Style>(Colors::Gray);

    EXPECT_TRUE(registry->Register(keyword, first));
    // Another object with the same key names the same kind of text.
    EXPECT_FALSE(registry->Register(text::ClassificationTypes::Keyword(), second));
    EXPECT_EQ(registry->GetHighlightingStyle(*text::ClassificationTypes::Keyword()), first);
    EXPECT_EQ(changes, 1);

    // Overwriting swaps the style but keeps the type object that came first, so the key still
    // leads to keyword and the count stays at 1.
    EXPECT_TRUE(registry->Register(text::ClassificationTypes::Keyword(), second, true));
    EXPECT_EQ(registry->GetHighlightingStyle(*keyword), second);
    EXPECT_EQ(registry->GetClassificationType(u"Keyword"), keyword);
    EXPECT_EQ(registry->Count(), 1);
    EXPECT_EQ(changes, 2);

    // The replaced style is no longer listened to. Setting the registered one twice to the same
    // value raises one event, which makes 3 changes and not 4.
    first->SetBold(true);
    EXPECT_EQ(changes, 2);
    second->SetBold(true);
    second->SetBold(true);
    EXPECT_EQ(changes, 3);
}

/// All editors share one registry.
TEST(HighlightingStyleRegistry, TellsEverybodyWhoeverFails) {
    auto registry = Make<HighlightingStyleRegistry>();
    int changes = 0;
    auto failing = registry->Changed().Subscribe([](auto&, auto&) { throw base::InvalidOperationException(u"no"); });
    auto counting = registry->Changed().Subscribe([&](auto&, auto&) { ++changes; });
    auto style = Make<Style>(Colors::Black);
    // The failing listener subscribed first, yet the counting one is still called before the
    // exception reaches the caller. The style is registered in spite of it: its own change below
    // fails the same way, for a total of 2.
    EXPECT_THROW(registry->Register(text::ClassificationTypes::Keyword(), style), base::InvalidOperationException);
    EXPECT_THROW(style->SetBold(true), base::InvalidOperationException);
    EXPECT_EQ(changes, 2);
}

struct TagWithRegistry : text::ClassificationTag, IHighlightingStyleRegistryProvider {
    using ClassificationTag::ClassificationTag;
    // Inside this struct the method hides the class of the same name, hence the namespace in front
    // of the type.
    Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistry() const override { return own; }
    Ref<editor::HighlightingStyleRegistry> own = Make<editor::HighlightingStyleRegistry>();
};

TEST(HighlightingStyleRegistry, AsksTheRegistryOfATagFirst) {
    auto registry = Make<HighlightingStyleRegistry>();
    auto style = Make<Style>();
    auto ownStyle = Make<Style>();
    registry->Register(text::ClassificationTypes::Comment(), style);
    auto tag = Make<TagWithRegistry>(text::ClassificationTypes::Comment());
    // The tag's own registry is still empty here, so the lookup falls back to the one that was
    // asked.
    EXPECT_EQ(registry->GetHighlightingStyle(*tag), style);
    tag->own->Register(text::ClassificationTypes::Comment(), ownStyle);
    EXPECT_EQ(registry->GetHighlightingStyle(*tag), ownStyle);
    EXPECT_EQ(registry->GetHighlightingStyle(*Make<text::ClassificationTag>()), nullptr);
}

TEST(DisplayItems, AreRegisteredOnceAndListedInAFixedOrder) {
    auto registry = Make<HighlightingStyleRegistry>();
    auto ownLine = Make<text::ClassificationType>(u"CurrentLine", u"A line");
    registry->Register(ownLine, Make<Style>(Colors::White));
    int changes = 0;
    auto subscription = registry->Changed().Subscribe([&](auto&, auto&) { ++changes; });

    DisplayItemClassificationTypeProvider provider(registry);
    // The key is taken already, so the provider hands out the registered type. That is why 23
    // types bring 22 changes, and a second round none.
    EXPECT_EQ(provider.CurrentLine(), ownLine);
    Types all = provider.RegisterAll();
    EXPECT_EQ(all.size(), 23u);
    EXPECT_EQ(changes, 22);
    provider.RegisterAll();
    EXPECT_EQ(changes, 22);

    EXPECT_TRUE(registry->GetHighlightingStyle(*provider.PlainText())->HasDefaultFormatting());
    EXPECT_TRUE(registry->GetHighlightingStyle(*provider.PlainText())->IsForegroundEditable());
    EXPECT_FALSE(registry->GetHighlightingStyle(*provider.VisibleWhitespace())->IsBackgroundEditable());

    Types sorted = registry->ClassificationTypes();
    ASSERT_EQ(sorted.size(), 23u);
    // Gives a type's index in the list, or 23 when it is not there.
    auto placeOf = [&](const auto& type) { return std::ranges::find(sorted, type) - sorted.begin(); };
    const Types leading = {provider.PlainText(),       provider.SelectedText(), provider.InactiveSelectedText(),
                           provider.IndicatorMargin(), provider.LineNumbers(),  provider.VisibleWhitespace()};
    EXPECT_TRUE(std::ranges::is_sorted(leading, {}, placeOf));
    EXPECT_LT(placeOf(ownLine), placeOf(provider.BreakpointEnabled()));
}

}  // namespace
}  // namespace veltramond::editor
