/*
 * Prints an editor's document onto bitmaps or into a PDF, and checks the text, margins and styles
 * of the pages. The fixture notes a page whenever a printer view is closed, and Print answers the
 * notes that belong to the pages just drawn. Text and settings belong to one control, and one
 * print document serves the whole test, so what a test changes holds for its later prints too. Two
 * tests also put the control into a window, where the host's loop does part of the work.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/printing/printer_margins.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/printing/pdf_printer.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::PrintTaskOptions;

// The printable area is the whole sheet, so the printer itself asks for no margin.
PrintTaskOptions Paper(double width, double height) {
    return PrintTaskOptions({{width, height}, {0, 0, width, height}});
}

/// Prints a control's document, and notes what stands on each page.
class Printing : public testing::Test {
protected:
    // What is kept of a printer view, taken when it closes.
    struct Page {
        std::u16string text;
        std::u16string pageNumber;
        Rect textArea;
        Ref<HighlightingStyleRegistry> registry;
        // Counts visible margins only, whereas the page number's text is noted even from a hidden
        // margin.
        int marginCount = 0;
    };

    // The types are registered before the control is made. Views of other kinds can close as well,
    // and the cast passes over them.
    Printing() {
        RegisterTypes();
        corvanta = Make<Corvanta>();
        closed = corvanta->ViewClosed().Subscribe([this](auto&, const TextViewEventArgs& arguments) {
            if (auto* view = base::As<PrinterView>(&arguments.view)) Note(*view);
        });
    }

    void Note(PrinterView& view) {
        Page page{.textArea = view.TextAreaViewportBounds(), .registry = view.HighlightingStyleRegistry()};
        // The text is put together from the ranges that the lines show, so what is folded away is
        // missing from it.
        for (const auto& line : view.ViewLineManager().VisibleViewLines()) {
            for (const auto& range : line->VisibleSnapshotRanges())
                page.text += range.GetText(text::LineTerminator::Newline);
        }
        for (const auto& margin : view.Margins()) {
            if (margin->Visibility() == platform::Visibility::Visible) ++page.marginCount;
            if (auto number = base::As<PrinterPageNumberMargin>(margin)) page.pageNumber = number->PageNumberText();
        }
        pages.push_back(page);
    }

    // Made at first use and then kept, so a test can ask the same document for its page count
    // after printing.
    const Ref<platform::CanvasPrintDocument>& PrintDocument() {
        if (!document) document = Settings().CreatePrintDocument(*corvanta);
        return document;
    }
    /// Answers the pages as they were drawn in the end.
    std::vector<Page> Print(const PrintTaskOptions& options) {
        pictures.clear();
        PrintDocument()->ChangeOptions(options);
        // Called for each page that is drawn: it adds a white bitmap of the paper's size, so the
        // number of pictures is the number of printed pages.
        PrintDocument()->PrintPages([&] {
            pictures.push_back(Make<platform::CanvasRenderTarget>(options.GetPageDescription(1).pageSize));
            auto session = pictures.back()->CreateDrawingSession();
            session.Clear(platform::Colors::White);
            return session;
        });
        // More views may have closed than pages were drawn, so only the last notes count. With 5
        // notes and 3 pictures, notes 2 to 4 are answered. There must be at least as many notes as
        // pictures.
        std::vector<Page> printed(pages.end() - static_cast<ptrdiff_t>(pictures.size()), pages.end());
        pages.clear();
        return printed;
    }
    PrintSettings& Settings() { return *corvanta->PrintSettings(); }

    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<Corvanta> corvanta;
    Ref<platform::CanvasPrintDocument> document;
    std::vector<Page> pages;
    std::vector<Ref<platform::CanvasRenderTarget>> pictures;
    // Declared last and so destroyed first: the handler uses the members above it.
    Subscription closed;
};

// Lines(3) is "line a", "line b" and "line c", each with a line break after it. Neighbours differ,
// so a line that is lost or printed twice shows up in a comparison.
std::u16string Lines(int count) {
    std::u16string text;
    for (int i = 0; i < count; ++i) text += u"line " + std::u16string(1, static_cast<char16_t>(u'a' + i % 26)) + u"\n";
    return text;
}

TEST_F(Printing, LeavesOutAndRepeatsNothing) {
    // A paragraph that fills several pages, one character that is left for the last page, and a line higher than the paper.
    const struct {
        std::u16string text;
        Size paper;
    } cases[] = {{u"", {400, 300}},
                 {Lines(200), {400, 300}},
                 {std::u16string(3000, u'x') + u"\nend", {400, 300}},
                 {Lines(30) + u"!", {400, 110}},
                 {Lines(5), {400, 50}}};
    for (const auto& each : cases) {
        corvanta->Document()->SetText(each.text);
        std::u16string printed;
        auto result = Print(Paper(each.paper.width, each.paper.height));
        // Nothing is put between the pages, so line breaks at their ends are compared as well.
        for (const auto& page : result) printed += page.text;
        EXPECT_EQ(printed, each.text);
        EXPECT_EQ(PrintDocument()->PageCount(), static_cast<int>(result.size()));
        EXPECT_TRUE(PrintDocument()->IsPageCountFinal());
    }
}

TEST_F(Printing, PrintsTheLastPageForOneCharacter) {
    Settings().isPageNumberMarginVisible = false;
    // As many characters as fill whole pages, and one more.
    corvanta->Document()->SetText(std::u16string(5000, u'x'));
    // The size of a full page is measured, not assumed: 5000 characters are more than one page
    // holds. If the first page takes 1000, the next text has 2001, which makes pages of 1000, 1000
    // and 1.
    size_t fullPage = Print(Paper(400, 300)).front().text.size();
    corvanta->Document()->SetText(std::u16string(fullPage * 2 + 1, u'x'));
    auto result = Print(Paper(400, 300));
    ASSERT_EQ(result.size(), 3u);
    EXPECT_EQ(result.back().text, u"x");
}

// The print document stays the same throughout, so a division found for former paper or text must
// not be used again.
TEST_F(Printing, DividesAnewForOtherPaperAndText) {
    corvanta->Document()->SetText(Lines(100));
    auto small = Print(Paper(400, 300));
    // The second page already names the total, so all pages have to be counted before it is drawn.
    EXPECT_EQ(small[1].pageNumber, u"Page 2 of " + base::ToText(static_cast<int>(small.size())));
    EXPECT_LT(Print(Paper(400, 600)).size(), small.size());
    corvanta->Document()->SetText(u"short");
    EXPECT_EQ(Print(Paper(400, 600)).size(), 1u);
}

TEST_F(Printing, KeepsMarginsAndShowsWhatTheSettingsSay) {
    corvanta->Document()->SetText(Lines(3));
    // Of what the printer cannot reach and what looks good, the larger one.
    PrintTaskOptions options({{850, 1100}, {25, 20, 800, 1060}});
    Settings().isPageNumberMarginVisible = Settings().isWordWrapGlyphMarginVisible = false;
    auto bare = Print(options).front();
    EXPECT_EQ(bare.marginCount, 0);
    // The printer cannot reach 25 at the sides and 20 at the top and bottom. The margins of 32 and
    // 42 are larger and win, which leaves 786 by 1016 for the text.
    EXPECT_EQ(bare.textArea, Rect(0, 0, 850 - 2 * 32, 1100 - 2 * 42));

    // Two margins are switched on again, and line numbers and a title join them, which makes four.
    // Together they take room from every side of the text.
    Settings().isPageNumberMarginVisible = Settings().isWordWrapGlyphMarginVisible = true;
    Settings().isLineNumberMarginVisible = true;
    Settings().documentTitle = u"notes.txt";
    auto full = Print(options).front();
    EXPECT_EQ(full.marginCount, 4);
    EXPECT_GT(full.textArea.Left(), 0);
    EXPECT_GT(full.textArea.Top(), 0);
    EXPECT_LT(full.textArea.Right(), bare.textArea.Right());
    EXPECT_LT(full.textArea.Bottom(), bare.textArea.Bottom());
}

TEST_F(Printing, ShowsWhatIsFoldedUnlessItMayBeHidden) {
    corvanta->Document()->SetText(u"a{b\nc}d");
    const auto& outlining = corvanta->Document()->OutliningManager();
    outlining->SetActiveMode(OutliningMode::Manual);
    // The node covers offsets 1 to 6, from the opening brace through the closing one, so only "a"
    // and "d" remain when it may stay folded.
    outlining->AddManualNode({corvanta->Document()->CurrentSnapshot(), 1, 6});
    EXPECT_EQ(Print(Paper(400, 300)).front().text, u"a{b\nc}d");
    Settings().areCollapsedOutliningNodesAllowed = true;
    EXPECT_EQ(Print(Paper(400, 300)).front().text, u"ad");
}

TEST_F(Printing, IsBlackAndGrayWithoutHighlighting) {
    Settings().highlightingStyleRegistry = Make<HighlightingStyleRegistry>();
    EXPECT_EQ(Print(Paper(400, 300)).front().registry, Settings().highlightingStyleRegistry);
    // The registry set above is still in the settings, but plain text has to come out black now.
    Settings().isSyntaxHighlightingEnabled = false;
    auto registry = Print(Paper(400, 300)).front().registry;
    EXPECT_EQ(registry->GetHighlightingStyle(*DisplayItemClassificationTypes::PlainText())->Foreground(),
              platform::Colors::Black);
}

TEST_F(Printing, ShowsAPageBeforeAllOthersAreFound) {
    host.SetContent(corvanta);
    corvanta->Document()->SetText(Lines(2000));
    auto options = Paper(400, 300);
    PrintDocument()->ChangeOptions(options);
    platform::CanvasRenderTarget picture({400, 300});
    {
        auto session = picture.CreateDrawingSession();
        // Page 2 can be drawn once two pages are divided, so the count stands at 2 and is not
        // final. The host's idle time finds the rest.
        PrintDocument()->DrawPreview(2, session);
    }
    EXPECT_EQ(PrintDocument()->PageCount(), 2);
    EXPECT_FALSE(PrintDocument()->IsPageCountFinal());
    host.RunUntilIdle();
    EXPECT_TRUE(PrintDocument()->IsPageCountFinal());
    int found = PrintDocument()->PageCount();
    EXPECT_EQ(static_cast<int>(Print(options).size()), found);
}

TEST_F(Printing, LetsTheWindowGoOn) {
    host.SetContent(corvanta);
    corvanta->Document()->SetText(Lines(2000));
    int told = 0, atOnce = 0;
    auto print = [&](auto progress) {
        // The count starts again for each print, as the callback below goes by it.
        told = 0;
        auto task = platform::PrintToPdfAsync(PrintDocument(), Paper(400, 300), progress);
        // Noted before the host gets a turn: false shows that the call came back with printing
        // still to be done.
        atOnce = task.IsCompleted();
        for (int turn = 0; turn < 10'000 && !task.IsCompleted(); ++turn) host.RunUntilIdle();
        return task.Wait();
    };
    // What is typed meanwhile is on paper, on every page.
    auto pdf = print([&](int page, int) {
        // The text is replaced in the middle of printing, and only once: 2000 lines pass the limit
        // of 1500, while the 1000 that follow do not.
        if (++told > 1 && page > 0 && corvanta->Document()->CurrentSnapshot()->Lines().Count() > 1500) {
            corvanta->Document()->SetText(Lines(1000));
        }
        return true;
    });
    EXPECT_FALSE(atOnce);
    ASSERT_TRUE(pdf);
    int pageCount = PrintDocument()->PageCount();
    // A PDF's page tree holds its number of pages under this key. The plain print after it must
    // divide the new text into just as many.
    EXPECT_NE(pdf->find("/Count " + std::to_string(pageCount)), pdf->npos);
    EXPECT_EQ(static_cast<int>(Print(Paper(400, 300)).size()), pageCount);
    // A callback that answers false ends the printing, and there is no PDF.
    EXPECT_FALSE(print([](int, int) { return false; }));
}

}  // namespace
}  // namespace veltramond::editor
