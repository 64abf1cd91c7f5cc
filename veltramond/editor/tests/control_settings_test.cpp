/*
 * Checks how the settings of the editor control take effect, limit one another and survive use by
 * somebody at the keyboard. Apart from the first test, which builds the control by hand in a child
 * process, the tests get a control, its view, document and headless host from TypingFixture. They
 * set properties on the control and read the outcome from the view, the document or the control
 * itself. Changes that need layout, theming or animation are read only after the host has run
 * until idle or its clock has been advanced. In marked texts a | stands for a caret.
 */
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/editor_view_host.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/ui/input/delegate_command.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

TEST(ControlSettings, AnEditorMayBeMadeBeforeAnythingElse) {
    // In a process of its own, where nobody has registered types.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The lambda has to end the process itself, because the parent sees only the exit code. A view
    // that exists and has got a width counts as success.
    auto show = [] {
        auto corvanta = Make<Corvanta>();
        platform::HeadlessHost host({300, 200});
        host.SetContent(corvanta);
        host.RunUntilIdle();
        std::exit(corvanta->ActiveView() && corvanta->ActiveView()->ActualWidth() > 0 ? EXIT_SUCCESS : EXIT_FAILURE);
    };
    EXPECT_EXIT(show(), testing::ExitedWithCode(EXIT_SUCCESS), "");
}

TEST(ControlSettings, ZoomStaysWithinItsLimits) {
    TypingFixture editor(u"a");
    // Values beyond the limits come back as the limit, so 5 gives 3 and 0.3 gives 0.5. Snapping
    // goes to the nearest quarter: 1.13 lies just above 1.125, the middle between 1 and 1.25, and
    // becomes 1.25, while 1.05 falls back to 1. Without snapping 1.13 stays as it is.
    struct {
        double value;
        bool snaps;
        double expected;
    } cases[] = {{5, false, 3},      {0.3, false, 0.5}, {1.13, false, 1.13}, {1.05, true, 1},
                 {1.13, true, 1.25}, {1.2, true, 1.25}, {0.5, true, 0.5}};
    for (const auto& each : cases) {
        EXPECT_DOUBLE_EQ(editor.corvanta->CoerceZoomLevel(each.value, each.snaps), each.expected) << each.value;
    }

    // Even a lower limit of 0 must not let the zoom reach 0.
    editor.corvanta->SetMinZoomLevel(0);
    EXPECT_GT(editor.corvanta->CoerceZoomLevel(0, false), 0);

    editor.SetText(u"a\nb");
    // Taken at zoom 1, before the change below, as the measure for the doubled distance at the
    // end.
    double rowHeight = editor.PlaceOf(1, 0).y - editor.PlaceOf(0, 0).y;
    editor.corvanta->SetZoomLevel(2);
    // The zoom level moves gradually: 100 ms after the change the view is still between 1 and 2,
    // and after 300 ms in all it stands at exactly 2.
    editor.host.Advance(std::chrono::milliseconds(100));
    double onItsWay = editor.View().ZoomLevel();
    EXPECT_TRUE(onItsWay > 1 && onItsWay < 2) << onItsWay;
    editor.host.Advance(std::chrono::milliseconds(200));
    EXPECT_EQ(editor.View().ZoomLevel(), 2);
    EXPECT_EQ(editor.PlaceOf(1, 0).y - editor.PlaceOf(0, 0).y, 2 * rowHeight);
}

TEST(ControlSettings, WordWrapAndVirtualSpaceExcludeEachOther) {
    TypingFixture editor(u"ab\ncd");
    Corvanta& corvanta = *editor.corvanta;
    corvanta.SetIsVirtualSpaceAtLineEndEnabled(true);
    // The first caret is put in column 7 of a line with two characters, which takes virtual space.
    // The second one stands within its text and serves as the comparison.
    editor.Selection().SelectRanges({{{0, 7}, {0, 7}}, {{1, 1}, {1, 1}}});
    corvanta.SetIsWordWrapEnabled(true);
    EXPECT_EQ(corvanta.WordWrapMode(), WordWrapMode::Word);
    EXPECT_FALSE(corvanta.IsVirtualSpaceAtLineEndEnabled());
    // With virtual space gone, the caret from column 7 is drawn back to the end of its line,
    // column 2, and the other keeps its place.
    EXPECT_EQ(editor.Text(), u"ab|\nc|d");

    // The exclusion works in both directions: the setting made last wins and switches the other
    // off, which also resets the wrap mode to None.
    corvanta.SetIsVirtualSpaceAtLineEndEnabled(true);
    EXPECT_FALSE(corvanta.IsWordWrapEnabled());
    EXPECT_EQ(corvanta.WordWrapMode(), WordWrapMode::None);
}

TEST(ControlSettings, ASingleLineControlHoldsOneLine) {
    TypingFixture editor(u"one|\ntwo\nthree");
    Corvanta& corvanta = *editor.corvanta;
    corvanta.SetVerticalAlignment(platform::VerticalAlignment::Top);
    corvanta.SetPadding({4, 3, 4, 6});
    // Cuts the text down to its first line and leaves nothing to undo, so the other lines cannot
    // be brought back that way.
    corvanta.SetIsMultiLine(false);
    corvanta.SetZoomLevel(2);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.Text(), u"one|");
    EXPECT_FALSE(editor.Document().UndoHistory().CanUndo());
    EXPECT_FALSE(corvanta.AcceptsTab());
    // The zoom level of 2 set above has no effect on the view of a single-line control.
    EXPECT_EQ(editor.View().ZoomLevel(), 1);
    // As high as its line, with the padding shared out evenly.
    EXPECT_EQ(editor.View().TextAreaPadding().top, 5);
    EXPECT_EQ(corvanta.ActualHeight(), editor.View().DefaultLineHeight() + 10);

    // A change that would bring in a line break is refused as a whole, not shortened to its first
    // line. Offset 3 is the end of "one", so the final "onea" shows that only the second insertion
    // arrived.
    EXPECT_FALSE(editor.Document().InsertText(text::TextChangeTypes::Paste, 3, u"a\nb"));
    EXPECT_TRUE(editor.Document().InsertText(text::TextChangeTypes::Paste, 3, u"a"));
    EXPECT_EQ(editor.Document().Text(), u"onea");
}

TEST(ControlSettings, SayWhichScrollBarsThereAre) {
    using enum platform::ScrollBarVisibility;
    // Hidden and Disabled both leave a bar out, while Auto shows it here even for a single letter.
    // Wrapping removes the horizontal bar although Visible was asked for, and a single-line
    // control has neither bar.
    struct {
        platform::ScrollBarVisibility horizontal;
        platform::ScrollBarVisibility vertical;
        bool isWrapping;
        bool isMultiLine;
        std::string_view shown;
    } cases[] = {{Visible, Auto, false, true, "hv"},
                 {Hidden, Visible, false, true, "v"},
                 {Auto, Disabled, false, true, "h"},
                 {Visible, Visible, true, true, "v"},
                 {Visible, Visible, false, false, ""}};
    for (const auto& each : cases) {
        TypingFixture editor(u"a");
        editor.corvanta->SetHorizontalScrollBarVisibility(each.horizontal);
        editor.corvanta->SetVerticalScrollBarVisibility(each.vertical);
        editor.corvanta->SetIsWordWrapEnabled(each.isWrapping);
        editor.corvanta->SetIsMultiLine(each.isMultiLine);
        // Collects a letter for each bar on view, the horizontal one first, so the expected
        // strings have to keep the order "hv".
        std::string shown;
        auto add = [&](const platform::ScrollBar& bar, char name) {
            if (bar.Visibility() == platform::Visibility::Visible) shown += name;
        };
        add(*editor.View().Scroller().HorizontalScrollBar(), 'h');
        add(*editor.View().Scroller().VerticalScrollBar(), 'v');
        EXPECT_EQ(shown, each.shown);
    }
}

TEST(ControlSettings, TextIsReadableInEveryTheme) {
    TypingFixture editor(u"a");
    auto registry = Make<HighlightingStyleRegistry>();
    // Pure blue is dark, so it suits a light background but not a dark one.
    registry->Register(text::ClassificationTypes::Keyword(), Make<HighlightingStyle>(Color::FromArgb(0xFF0000FF)));
    editor.corvanta->SetHighlightingStyleRegistry(registry);
    for (bool isLight : {false, true}) {
        editor.corvanta->SetRequestedTheme(isLight ? platform::ElementTheme::Light : platform::ElementTheme::Dark);
        editor.host.RunUntilIdle();
        EXPECT_EQ(editor.View().IsDefaultBackgroundColorLight(), isLight);
        EXPECT_EQ(editor.View().DefaultForegroundColor().r < 128, isLight);
        // Read from the readable styles and not from the registry. The blue has no red in it, so a
        // red part of 64 or more in the dark theme shows that the colour was lightened.
        auto keyword = HtmlContentProvider::GetKeywordForegroundColor(editor.View().ReadableStyles()).ToColor();
        EXPECT_EQ(keyword.r < 64, isLight);
    }
    // A disabled control shows its state by making the view host partly transparent.
    editor.corvanta->SetIsEnabled(false);
    EXPECT_LT(editor.corvanta->ViewHost()->Opacity(), 1);
}

TEST(ControlSettings, TextFollowsTheDocumentWhileItIsBound) {
    TypingFixture editor(u"document|");
    Corvanta& corvanta = *editor.corvanta;
    // Switching the binding on fills the property from the document. From then on changes pass
    // both ways.
    corvanta.SetIsTextDataBindingEnabled(true);
    EXPECT_EQ(corvanta.Text(), u"document");
    editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"my ");
    EXPECT_EQ(corvanta.Text(), u"my document");
    // Offset 11 is the end of "my document". The new text has only five characters, so the caret
    // must come back to its end.
    editor.Selection().SetCaretOffset(11);
    corvanta.SetText(u"short");
    EXPECT_EQ(editor.Text(), u"short|");

    // To end the binding takes back the property, and not the text.
    corvanta.SetIsTextDataBindingEnabled(false);
    EXPECT_EQ(editor.Document().Text(), u"short");
}

TEST(ControlSettings, FollowTheirSourceAlsoAfterSomebodyHasUsedTheEditor) {
    TypingFixture editor(u"a|");
    Corvanta& corvanta = *editor.corvanta;
    // Serves only as the source of the bindings and is never shown in a host.
    auto settings = Make<Corvanta>();
    corvanta.SetIsTextDataBindingEnabled(true);
    settings->SetIsTextDataBindingEnabled(true);
    settings->SetIsWordWrapEnabled(true);
    for (const auto* property :
         {&Corvanta::TextProperty(), &Corvanta::ZoomLevelProperty(), &Corvanta::IsOverwriteModeActiveProperty(),
          &Corvanta::IsWordWrapEnabledProperty(), &Corvanta::HasHorizontalSplitProperty()}) {
        corvanta.SetBinding(*property,
                            Make<platform::Binding>(platform::Binding::Settings{.path = *property, .source = settings}));
    }

    // From here the target is changed by keys, by methods and by one setting that switches another
    // off. None of this may cut the bindings.
    editor.host.Type(u"typed");
    editor.host.PressKey(platform::VirtualKey::Insert);
    corvanta.IncrementZoomLevel(1);
    corvanta.SetIsVirtualSpaceAtLineEndEnabled(true);
    corvanta.SetHorizontalSplitPercentage(0.3);
    // The result is not "atyped", because binding the text had already replaced the letter from
    // the fixture. Word wrap, taken over from the source, was ended by virtual space.
    EXPECT_EQ(corvanta.Text(), u"typed");
    EXPECT_TRUE(corvanta.IsOverwriteModeActive() && corvanta.HasHorizontalSplit() && !corvanta.IsWordWrapEnabled());
    EXPECT_GT(corvanta.ZoomLevel(), 1);

    settings->SetText(u"of the source");
    settings->SetZoomLevel(2);
    // Both values are passed through so that each switch of the source really changes. Its word
    // wrap is already on, and setting it to true alone would be no change to pass on. The last
    // round leaves the three switches opposite to what the target had after its use.
    for (bool value : {true, false}) {
        settings->SetIsOverwriteModeActive(value);
        settings->SetIsWordWrapEnabled(!value);
        settings->SetHasHorizontalSplit(value);
    }
    EXPECT_EQ(editor.Document().Text(), u"of the source");
    EXPECT_EQ(corvanta.ZoomLevel(), 2);
    EXPECT_TRUE(!corvanta.IsOverwriteModeActive() && !corvanta.HasHorizontalSplit() && corvanta.IsWordWrapEnabled());
}

TEST(ControlSettings, TheLastBindingOfAKeyWins) {
    using enum platform::VirtualKeyModifiers;
    using platform::VirtualKey;
    TypingFixture editor(u"a");
    std::string ran;
    // Each command adds its letter to the record when it runs, so the string shows which ran and
    // in what order.
    auto bind = [&](char name, platform::VirtualKeyModifiers modifiers, bool canExecute = true) {
        auto command =
            Make<ui::DelegateCommand>([&ran, name](auto&) { ran += name; }, [canExecute](auto&) { return canExecute; });
        editor.corvanta->InputBindings().emplace_back(command, VirtualKey::F9, modifiers);
    };
    bind('a', Control);
    bind('b', Control);
    bind('c', Control | Shift);
    bind('d', Menu, false);
    // Two bindings fit this key, and only the later one, b, runs. The modifiers must match
    // exactly: with Shift added c runs alone, and F9 by itself runs nothing. The command d fits
    // its key but cannot execute.
    editor.host.PressKey(VirtualKey::F9, Control);
    editor.host.PressKey(VirtualKey::F9, Control | Shift);
    editor.host.PressKey(VirtualKey::F9, Menu);
    editor.host.PressKey(VirtualKey::F9);
    EXPECT_EQ(ran, "bc");
}

TEST(ControlSettings, TheNearestFontSizeCounts) {
    // Each row takes away the strongest size left, so the next source must show through: the
    // control's own size for the text area, its own general size, the plain text style of the
    // registry, then the two sizes of the control's style.
    struct {
        double ownForText, own, ofStyles, styledForText, styled, expected;  // 0 for none
    } cases[] = {
        {21, 22, 23, 24, 25, 21}, {0, 22, 23, 24, 25, 22}, {0, 0, 23, 24, 25, 23},
        {0, 0, 0, 24, 25, 24},    {0, 0, 0, 0, 25, 25},
    };
    const auto& forText = Corvanta::TextAreaFontSizeProperty();
    const auto& forAll = Corvanta::FontSizeProperty();
    for (const auto& each : cases) {
        TypingFixture editor(u"a");
        auto registry = Make<HighlightingStyleRegistry>();
        auto plainText = Make<HighlightingStyle>();
        // Set even when it is 0, unlike the other sizes, which are skipped. The last two rows rely
        // on 0 counting as no size here.
        plainText->SetFontSize(each.ofStyles);
        registry->Register(DisplayItemClassificationTypes::PlainText(), plainText);
        editor.corvanta->SetHighlightingStyleRegistry(registry);
        std::vector<platform::Setter> setters{{forAll, each.styled}};
        if (each.styledForText > 0) setters.push_back({forText, each.styledForText});
        editor.corvanta->SetStyle(Make<platform::Style>(Corvanta::StaticType(), std::move(setters)));
        if (each.ownForText > 0) editor.corvanta->SetValue(forText, each.ownForText);
        if (each.own > 0) editor.corvanta->SetValue(forAll, each.own);
        EXPECT_EQ(editor.View().DefaultFont().size, each.expected);
    }
}

}  // namespace
}  // namespace veltramond::editor
