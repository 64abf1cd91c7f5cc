#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/printing/pdf_printer.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

/// Prints three pages with a number and a frame each.
class PrintingTest : public testing::Test {
protected:
    void DrawPage(int number, const PrintTaskOptions& options, DrawingSession& session) {
        const auto& page = options.GetPageDescription(number);
        session.DrawRectangle(page.imageableRect, Colors::Black, 1);
        CanvasTextLayout text(u"Page " + std::u16string(1, static_cast<char16_t>(u'0' + number)), {.font = {.size = 40}}, 0);
        session.DrawTextLayout(text, {100, 100}, Colors::Black);
    }

    static constexpr int Pages = 3;
    PrintTaskOptions letter{{.pageSize = {816, 1056}, .imageableRect = {24, 24, 768, 1008}}};
    Ref<CanvasPrintDocument> document = Make<CanvasPrintDocument>();
    Subscription changed = document->PrintTaskOptionsChanged().Subscribe(
        [](CanvasPrintDocument& sender, const PrintTaskOptions&) { sender.SetPageCount(Pages); });
    Subscription preview = document->Preview().Subscribe([this](auto&, const CanvasPreviewEventArgs& asked) {
        DrawPage(asked.pageNumber, asked.printTaskOptions, asked.drawingSession);
    });
    Subscription print = document->Print().Subscribe([this](auto&, const CanvasPrintEventArgs& asked) {
        for (int number = 1; number <= Pages; ++number) {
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
    EXPECT_THROW(draw(1), base::InvalidOperationException);
    int invalidated = 0;
    auto shown = document->PreviewInvalidated().Subscribe([&](auto&, auto) { ++invalidated; });
    document->ChangeOptions(letter);
    EXPECT_EQ(document->PageCount(), Pages);
    EXPECT_TRUE(document->IsPageCountFinal());
    document->InvalidatePreview();
    EXPECT_EQ(invalidated, 2);
    draw(2);
    EXPECT_EQ(picture->PixelAt(24, 500), Colors::Black);
}

TEST_F(PrintingTest, WritesAllPagesIntoOneFile) {
    std::string pdf = PrintToPdf(*document, letter);
    EXPECT_EQ(pdf.substr(0, 5), "%PDF-");
    EXPECT_NE(pdf.find("/Count 3"), pdf.npos);
    EXPECT_NE(pdf.find("/MediaBox [0 0 612.0"), pdf.npos) << pdf.substr(pdf.find("/MediaBox"), 60);
}

}  // namespace
}  // namespace veltramond::platform
