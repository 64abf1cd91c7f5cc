#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/printing/pdf_printer.h"
#include "veltramond/platform/printing/print_spooler.h"
#include "veltramond/platform/windows/headless_host.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <unistd.h>

namespace veltramond::platform {
namespace {

/// Prints three pages with a number and a frame each.
class PrintingTest : public testing::Test {
protected:
    void DrawPage(int number, const PrintTaskOptions& options, DrawingSession& session) {
        const auto& page = options.GetPageDescription(number);
        session.DrawRectangle(page.imageableRect, Colors::Black, 1);
        // Makes the number from a single digit, '0' + 3 being '3', so this works for pages 0 to 9.
        CanvasTextLayout text(u"Page " + std::u16string(1, static_cast<char16_t>(u'0' + number)), {.font = {.size = 40}}, 0);
        session.DrawTextLayout(text, {100, 100}, Colors::Black);
    }

    static constexpr int Pages = 3;
    // A page of 816 by 1056 units with a margin of 24 on each side: 816 - 48 = 768 and 1056 - 48 =
    // 1008.
    PrintTaskOptions letter{{.pageSize = {816, 1056}, .imageableRect = {24, 24, 768, 1008}}};
    Ref<CanvasPrintDocument> document = Make<CanvasPrintDocument>();
    // The subscriptions are initialised from document and must stay declared after it.
    Subscription changed = document->PrintTaskOptionsChanged().Subscribe(
        [](CanvasPrintDocument& sender, const PrintTaskOptions&) { sender.SetPageCount(Pages); });
    Subscription preview = document->Preview().Subscribe([this](auto&, const CanvasPreviewEventArgs& asked) {
        DrawPage(asked.pageNumber, asked.printTaskOptions, asked.drawingSession);
    });
    Subscription print = document->Print().Subscribe([this](auto&, const CanvasPrintEventArgs& asked) {
        for (int number = 1; number <= Pages; ++number) {
            // A new session means a new page. The previous one ends with its turn of the loop.
            auto session = asked.createDrawingSession();
            DrawPage(number, asked.printTaskOptions, session);
        }
    });
};

TEST_F(PrintingTest, ShowsSinglePagesOnceThePaperIsKnown) {
    auto picture = Make<CanvasRenderTarget>(Size(816, 1056));
    auto draw = [&](int pageNumber) {
        auto session = picture->CreateDrawingSession();
        document->DrawPreview(pageNumber, session);
    };
    // Without options there is no paper size and no page count, so drawing must fail.
    EXPECT_THROW(draw(1), base::InvalidOperationException);
    int invalidated = 0;
    auto shown = document->PreviewInvalidated().Subscribe([&](auto&, auto) { ++invalidated; });
    document->ChangeOptions(letter);
    EXPECT_EQ(document->PageCount(), Pages);
    EXPECT_TRUE(document->IsPageCountFinal());
    document->InvalidatePreview();
    // One from ChangeOptions and one from InvalidatePreview.
    EXPECT_EQ(invalidated, 2);
    draw(2);
    // A point on the left side of the frame, which stands at x = 24 and runs from y = 24 to 1032.
    EXPECT_EQ(picture->PixelAt(24, 500), Colors::Black);
}

TEST_F(PrintingTest, WritesAllPagesIntoOneFile) {
    std::string pdf = PrintToPdf(*document, letter);
    EXPECT_EQ(pdf.substr(0, 5), "%PDF-");
    EXPECT_NE(pdf.find("/Count 3"), pdf.npos);
    // PDF measures in points, 72 to the inch, against 96 units here: 816 * 72 / 96 = 612.
    EXPECT_NE(pdf.find("/MediaBox [0 0 612.0"), pdf.npos) << pdf.substr(pdf.find("/MediaBox"), 60);
}

TEST_F(PrintingTest, KeepsWhatShinesThrough) {
    // A picture with a mask is the only thing that a file can show so.
    std::string pdf;
    // Prints a document that holds nothing but what draw paints, and looks for a soft mask in the
    // file. Assigning to print replaces the fixture's handler. The file stays in pdf, so a later
    // check can look at the last one printed.
    auto hasMask = [&](std::function<void(DrawingSession&)> draw) {
        preview.End();
        print = document->Print().Subscribe([&](auto&, const CanvasPrintEventArgs& asked) {
            auto session = asked.createDrawingSession();
            draw(session);
        });
        pdf = PrintToPdf(*document, letter);
        return std::regex_search(pdf, std::regex("/SMask [0-9]"));
    };
    auto gradient = Make<LinearGradientBrush>();
    gradient->GradientStops().Add(Make<GradientStop>(Colors::Black, 0));
    gradient->GradientStops().Add(Make<GradientStop>(Colors::White, 1));
    auto fill = [&](DrawingSession& session) { session.FillRoundedRectangle({10, 10, 90, 90}, 5, 5, gradient); };
    // Both colours are opaque here, so no mask is needed. The same drawing must get one as soon as
    // a stop becomes transparent.
    EXPECT_FALSE(hasMask(fill));
    gradient->GradientStops()[1]->SetColor(Colors::Transparent);
    EXPECT_TRUE(hasMask(fill));
    EXPECT_TRUE(hasMask([&](DrawingSession& session) { session.FillRectangle({10, 10, 400, 100}, gradient); }));
    // Reads the file of the call just above, so it must follow it directly. 512 and 128 are the
    // next powers of two above 400 and 100.
    EXPECT_TRUE(std::regex_search(pdf, std::regex("/Width 512\\s+/Height 128"))) << "or it would run another way";
    EXPECT_TRUE(hasMask([](DrawingSession& session) { session.DrawShadow({10, 10, 90, 90}, 5, 8, Colors::Black); }));
    EXPECT_TRUE(hasMask([](DrawingSession& session) {
        session.DrawTextLayout(CanvasTextLayout(u"\U0001F680", {}, 0), {10, 10}, Colors::Black);
    })) << "coloured letters";
}

TEST(ElementPainter, DrawsAnElementWhereThePaperWantsIt) {
    HeadlessHost host({200, 100});
    // The red square is centred in the blue one: (20 - 4) / 2 = 8 from the left and (10 - 4) / 2 =
    // 3 from the top.
    auto page = Markup::Build<Canvas>(
        "<Canvas xmlns='platform'><Border Canvas.Left='120' Canvas.Top='60' Width='20' Height='10' Background='Blue'>"
        "<Border Width='4' Height='4' Background='Red'/></Border></Canvas>");
    host.SetContent(page);
    host.RunUntilIdle();
    auto paper = Make<CanvasRenderTarget>(Size(40, 30), 96);
    {
        // The block ends the session before any pixel is read.
        auto session = paper->CreateDrawingSession();
        session.SetTransform(Matrix3x2::Translation(10, 5));
        ElementPainter::Draw(*page->Children()[0], session);
    }
    // The translation alone decides the place, not the 120, 60 on the page. Blue covers x 10 to 30
    // and y 5 to 15, red x 18 to 22 and y 8 to 12, so (9, 5) is just outside and (20, 10) is red.
    EXPECT_EQ(paper->PixelAt(9, 5).a, 0);
    EXPECT_EQ(paper->PixelAt(10, 5), Color::FromRgb(0x0000FF));
    EXPECT_EQ(paper->PixelAt(20, 10), Color::FromRgb(0xFF0000));
    // The window still knows what it shows where.
    page->Children()[0]->SetVisibility(Visibility::Collapsed);
    host.RunUntilIdle();
    EXPECT_EQ(host.Picture().PixelAt(121, 61), host.Picture().PixelAt(1, 1));
}

TEST(PrintSpooler, PutsTheUsualPrinterFirstInAnyLanguage) {
    // The process number keeps test runs at the same time out of each other's folders.
    auto folder = std::filesystem::temp_directory_path() / ("printers-" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    auto program = folder / "lpstat";
    // With -e it lists the names; otherwise it names the default, in English only if LC_ALL is C.
    // A caller that does not set LC_ALL gets a sentence in another language. The temporary stream
    // is closed at the end of the statement, so the program is complete before it runs.
    std::ofstream(program) << "#!/bin/sh\n"
                              "if [ $1 = -e ]; then echo first; echo usual\n"
                              "elif [ \"$LC_ALL\" = C ]; then echo system default destination: usual\n"
                              "else echo 系统默认目标：usual; fi\n";
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    // Copied into a string, because setenv may invalidate what getenv returned.
    std::string path = getenv("PATH");
    // The folder goes first, so its lpstat is found before a real one, and the rest of the path
    // stays usable.
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    // The program lists "first" before "usual"; the default has to move to the front.
    EXPECT_EQ(PrintSpooler::PrintersAsync().Wait(), (std::vector<std::u16string>{u"usual", u"first"}));
    // The environment belongs to the whole process, so later tests need the old path back.
    setenv("PATH", path.c_str(), 1);
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace veltramond::platform
