/*
 * Looks at the picture that the editor paints, and at the shapes and numbers it is made of. Tests
 * change something, let the host run until it is idle, and then read single pixels, compare whole
 * pictures or add up the painted areas. The run in between matters, because a picture read too
 * early would still show the state before. PixelsOf copies a picture so that it can be compared
 * with a later one, and ShapeOf turns pixels into columns and rows, so that expected shapes do not
 * depend on the size of the font.
 */
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/adornments/span_geometry.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/margins/editor_line_number_margin.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::CanvasBitmap;
using text::TextChangeTypes;
using text::TextPositionRange;

// Copies the picture row by row, so the result stays the same when the host paints again.
std::vector<Color> PixelsOf(const CanvasBitmap& picture) {
    std::vector<Color> pixels;
    for (int y = 0; y < picture.PixelHeight(); ++y) {
        for (int x = 0; x < picture.PixelWidth(); ++x) pixels.push_back(picture.PixelAt(x, y));
    }
    return pixels;
}

/// Only changed parts are painted. What is on the screen must be the same as if everything was.
TEST(Drawing, PartsAddUpToTheWhole) {
    TypingFixture editor(u"", {300, 180});
    Corvanta& corvanta = *editor.corvanta;
    // Line numbers, the highlighted line and visible blanks each bring something more that has to
    // be painted again when the text or the caret changes.
    corvanta.SetIsLineNumberMarginVisible(true);
    corvanta.SetIsCurrentLineHighlightingEnabled(true);
    corvanta.SetIsWhitespaceVisible(true);
    std::u16string text;
    // A line has 24 characters with its break, so 30 of them make 720. The step that deletes from
    // 600 on therefore takes about the last five lines.
    for (int i = 0; i < 30; ++i) text += u"some text\twith (blanks)\n";
    auto select = [&](int startLine, int start, int endLine, int end) {
        editor.Selection().SelectRange(TextPositionRange(startLine, start, endLine, end));
    };
    auto& document = editor.Document();
    // The steps build on each other and have to stay in this order: the undo takes back the line
    // break inserted just before, and the end of the text is shown before lines are deleted there.
    std::pair<const char*, std::function<void()>> steps[] = {
        {"another text", [&] { document.SetText(text); }},
        {"typing", [&] { editor.host.Type(u"ab"); }},
        {"moving the caret", [&] { select(3, 4, 3, 4); }},
        {"selecting", [&] { select(3, 4, 5, 2); }},
        {"extending", [&] { select(3, 4, 6, 9); }},
        {"extending backwards", [&] { select(3, 4, 1, 1); }},
        {"several ranges",
         [&] {
             editor.Selection().SelectRanges({{0, 1, 0, 5}, {2, 0, 3, 4}});
         }},
        {"one caret again", [&] { select(4, 4, 4, 4); }},
        {"a new line", [&] { document.InsertText(TextChangeTypes::Typing, 30, u"\n"); }},
        {"undo", [&] { document.UndoHistory().Undo(); }},
        {"scrolling by pixels", [&] { editor.View().Scroller().ScrollByPixels(0, 7); }},
        {"scrolling further", [&] { editor.View().Scroller().ScrollByPixels(0, 60); }},
        {"a new line above the view",
         [&] { document.InsertText(TextChangeTypes::Typing, 0, u"\n", {.retainSelection = true}); }},
        {"counting from another number", [&] { document.SetLineNumberOrigin(0); }},
        {"scrolling sideways", [&] { editor.View().Scroller().ScrollByPixels(20, 0); }},
        {"the end", [&] { editor.Selection().SetCaretOffset(document.CurrentSnapshot()->Length()); }},
        {"deleting lines there",
         [&] { document.DeleteText(TextChangeTypes::Delete, 600, document.CurrentSnapshot()->Length() - 600); }},
        {"fewer digits", [&] { document.SetText(u"short"); }},
        {"saving", [&] { document.SetIsModified(true); }},
        {"another size",
         [&] {
             editor.host.Resize({280, 150});
         }},
    };
    for (const auto& [name, step] : steps) {
        step();
        editor.host.RunUntilIdle();
        // The picture as the step left it, with only the changed parts painted. After
        // InvalidateRender the view is painted anew, and a pixel that differs belongs to a part
        // the step forgot.
        auto inParts = PixelsOf(editor.host.Picture());
        editor.View().InvalidateRender();
        editor.host.RunUntilIdle();
        // Comparing first and checking only the result keeps a failure to the name of the step,
        // without a list of colours.
        EXPECT_TRUE(inParts == PixelsOf(editor.host.Picture())) << "after " << name;
    }
}

// Areas that overlap count twice, so the sum may be larger than the surface that was painted, but
// never smaller.
double PaintedContent(const platform::HeadlessHost& host) {
    double content = 0;
    for (const Rect& area : host.PaintedAreas()) content += area.width * area.height;
    return content;
}

TEST(Drawing, TheRulerFollowsTheTheme) {
    TypingFixture editor(u"a");
    editor.corvanta->SetHighlightingStyleRegistry(Make<HighlightingStyleRegistry>());
    editor.corvanta->SetIsRulerMarginVisible(true);
    for (auto theme : {platform::ElementTheme::Light, platform::ElementTheme::Dark}) {
        editor.corvanta->SetRequestedTheme(theme);
        editor.host.RunUntilIdle();
        // Compares two answers, so one line serves both themes: the ruler has to be bright in the
        // light one and must not be in the dark one.
        EXPECT_EQ(editor.host.Picture().PixelAt(1, 1).r > 128, theme == platform::ElementTheme::Light);
    }
}

TEST(Drawing, LanguagesBringColorsForLightPaper) {
    // Full blocks fill their cells, so there are many pixels in exactly the colour of the text,
    // where thin letters would mostly give blends.
    TypingFixture editor(u"\u2588\u2588");
    auto registry = Make<HighlightingStyleRegistry>();
    auto language = Make<text::SyntaxLanguage>(u"Blocks");
    // The serializer and the editor get the same registry, which is how the blue of the definition
    // reaches the painted text.
    SyntaxLanguageDefinitionSerializer(registry).InitializeFromStream(language, R"(
        <LanguageDefinition xmlns='http://veltramond.example/langdef/1.0' LanguageKey='Blocks'>
          <LanguageDefinition.ClassificationTypes>
            <ClassificationType Key='Block' DefaultStyle='#0000FF'/>
          </LanguageDefinition.ClassificationTypes>
          <LanguageDefinition.Lexer><DynamicLexer><State Key='Default'>
            <RegexPatternGroup TokenKey='Block' ClassificationTypeKey='Block' Pattern='\S+'/>
          </State></DynamicLexer></LanguageDefinition.Lexer>
        </LanguageDefinition>)");
    editor.corvanta->SetHighlightingStyleRegistry(registry);
    editor.corvanta->Document()->SetLanguage(language);
    // Fifty pixels are far fewer than two blocks cover, yet too many for a few stray ones. The
    // host runs first, so each call sees the change made just before it.
    auto isBlue = [&] {
        editor.host.RunUntilIdle();
        auto pixels = PixelsOf(editor.host.Picture());
        return std::ranges::count(pixels, Color::FromRgb(0x0000FF)) > 50;
    };
    EXPECT_TRUE(isBlue());
    editor.corvanta->SetRequestedTheme(platform::ElementTheme::Dark);
    EXPECT_FALSE(isBlue()) << "nobody could read it";
    // A style for plain text makes the registry count as a theme of its own. From then on the blue
    // of the language is used on dark paper too.
    registry->Register(DisplayItemClassificationTypes::PlainText(), Make<HighlightingStyle>(platform::Colors::White));
    EXPECT_TRUE(isBlue()) << "a theme knows what it does";
}

TEST(Drawing, ChangesLittleForLittle) {
    TypingFixture editor(u"one\ntwo|\nthree");
    double row = editor.View().DefaultLineHeight();
    editor.host.Type(u"x");
    editor.host.Type(u"x");
    // One line across the window, which is 800 wide, with two pixels to spare. A repaint of the
    // whole view would be far beyond that.
    EXPECT_LE(PaintedContent(editor.host), 800 * (row + 2));

    int frames = editor.host.FrameCount();
    // Half a second without input brings exactly one frame, and it may cover no more than three
    // pixels by one line: room for a caret, but not for the text beside it.
    editor.host.Advance(std::chrono::milliseconds(510));
    EXPECT_EQ(editor.host.FrameCount(), frames + 1);
    EXPECT_LE(PaintedContent(editor.host), 3 * (row + 2));
}

TEST(Drawing, ASettingWinsOverAStyleAndThatOverADefault) {
    TypingFixture editor(u"ab");
    auto registry = Make<HighlightingStyleRegistry>();
    editor.corvanta->SetHighlightingStyleRegistry(registry);
    // Without these margins the text starts at the left edge, so the pixel at (1, 0) read further
    // down lies in the selection. The one at (400, 300) is far from the two letters and shows only
    // the ground.
    editor.corvanta->SetIsSelectionMarginVisible(false);
    editor.corvanta->SetIsOutliningMarginVisible(false);
    auto colorBehindText = [&] {
        editor.host.RunUntilIdle();
        return editor.host.Picture().PixelAt(400, 300);
    };
    EXPECT_EQ(colorBehindText(), platform::Colors::White);
    constexpr Color Blue = Color::FromArgb(0xFF102030);
    // The style leaves the foreground open and sets only the background, which takes the place of
    // the white default until the editor gets a background of its own.
    registry->Register(DisplayItemClassificationTypes::PlainText(), Make<HighlightingStyle>(std::nullopt, Blue));
    EXPECT_EQ(colorBehindText(), Blue);
    editor.corvanta->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::Gray));
    EXPECT_EQ(colorBehindText(), platform::Colors::Gray);

    // Opaque colours of selections let the text shine through, others are taken as they are.
    editor.corvanta->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::White));
    editor.Selection().SelectRange(text::TextRange(0, 2));
    auto colorOfSelection = [&](uint32_t color) {
        editor.corvanta->SetSelectedTextBackground(Make<platform::SolidColorBrush>(Color::FromArgb(color)));
        editor.host.RunUntilIdle();
        return editor.host.Picture().PixelAt(1, 0);
    };
    // Opaque black is laid over white at four tenths: 255 * 0.6 = 153, which is 0x99. The second
    // colour brings its own alpha of 0x80, or 128 of 255, and leaves 127, which is 0x7F.
    EXPECT_EQ(colorOfSelection(0xFF000000), Color::FromArgb(0xFF999999));
    EXPECT_EQ(colorOfSelection(0x80000000), Color::FromArgb(0xFF7F7F7F));
}

/// Rectangles as columns and rows: left, top, right, bottom.
using Shape = std::vector<std::array<double, 4>>;

// Where the view has no geometry for a range, the shape is empty. Lines and columns count from 0,
// so {3, 0, 7, 1} is the first line from column 3 up to column 7.
Shape ShapeOf(EditorView& view, const TextPositionRange& range, bool isBlock = false, bool usesDivider = false) {
    Shape shape;
    auto geometry = SpanGeometry::GetGeometry(view, range, isBlock, usesDivider);
    if (!geometry) return shape;
    double column = view.DefaultCharacterWidth(), row = view.DefaultLineHeight();
    for (const Rect& rect : geometry->Rectangles()) {
        shape.push_back({rect.x / column, rect.y / row, rect.Right() / column, rect.Bottom() / row});
    }
    return shape;
}

TEST(Drawing, SelectionsCoverLineBreaksAndVirtualSpace) {
    TypingFixture editor(u"abcdef\n\nab\nabcdef");
    auto& view = editor.View();
    // The line break counts as one more character.
    EXPECT_EQ(ShapeOf(view, {0, 3, 2, 1}), (Shape{{3, 0, 7, 1}, {0, 1, 1, 2}, {0, 2, 1, 3}}));
    // A range that runs backwards covers the same.
    EXPECT_EQ(ShapeOf(view, {2, 1, 0, 3}), ShapeOf(view, {0, 3, 2, 1}));
    // The line "ab" ends at 2, so the rest up to column 5 is virtual space.
    EXPECT_EQ(ShapeOf(view, {2, 1, 2, 5}), (Shape{{1, 2, 5, 3}}));
    EXPECT_EQ(ShapeOf(view, {1, 0, 1, 0}), Shape());
    // A block takes the columns between its corners, here 2 to 4, in whichever order they come.
    // Each line gets the same width, even the empty one, and no line break is added.
    EXPECT_EQ(ShapeOf(view, {3, 4, 1, 2}, true), (Shape{{2, 1, 4, 2}, {2, 2, 4, 3}, {2, 3, 4, 4}}));

    // Rows of one range hang together, those of different ranges do not.
    double pixel = 1 / view.DefaultLineHeight();
    // One pixel stays free at the top of a row. Between two rows of the same range it is filled
    // only where both have something: columns 1 to 3 above and 0 to 2 below share 1 to 2, which is
    // the thin rectangle in the middle.
    EXPECT_EQ(ShapeOf(view, {2, 1, 3, 2}, false, true),
              (Shape{{1, 2 + pixel, 3, 3}, {1, 3, 2, 3 + pixel}, {0, 3 + pixel, 2, 4}}));
}

TEST(Drawing, LineNumbersMakeRoomForMoreDigits) {
    TypingFixture editor(u"a");
    editor.corvanta->SetIsLineNumberMarginVisible(true);
    editor.host.RunUntilIdle();
    double left = editor.PlaceOf(0, 0).x;
    // So many line breaks make 12346 lines. Counted from 0, as set below, the last one has the
    // number 12345.
    std::u16string text(12345, u'\n');
    editor.Document().SetText(text);
    editor.host.RunUntilIdle();
    // The margin takes its room from the text, which therefore starts further to the right.
    EXPECT_GT(editor.PlaceOf(0, 0).x, left);
    editor.Document().SetLineNumberOrigin(0);
    auto& numbers = *DefaultTextViewLineNumberProvider::Instance();
    EXPECT_EQ(numbers.GetLargestLineNumberText(editor.View()), u"12345");
    EXPECT_EQ(numbers.GetLineNumberText(*editor.View().VisibleViewLines()[0]), u"0");
}

TEST(Drawing, KeepsLettersAwayFromTheMarksOfChanges) {
    TypingFixture editor(u"|");
    // Takes away a margin that would otherwise add to the distance between the marks and the text.
    editor.corvanta->SetIsOutliningMarginVisible(false);
    editor.host.Type(u"x");
    editor.host.RunUntilIdle();
    const auto& picture = editor.host.Picture();
    Rect letter = editor.View().TransformFromTextArea(editor.View().GetCharacterBounds({0, 0}).rect);
    // Before the letter lies nothing but the ground of the text.
    for (int x = 1; x <= 6; ++x) {
        // Six pixels before the letter, halfway down its line, have to look like an empty place in
        // the text. A mark that reached that far would show here.
        EXPECT_EQ(picture.PixelAt(static_cast<int>(letter.x) - x, static_cast<int>(letter.Center().y)),
                  picture.PixelAt(400, 300))
            << x;
    }
}

}  // namespace
}  // namespace veltramond::editor
