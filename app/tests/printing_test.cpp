/*
 * Prints from the running program and checks where the pages end up: in a PDF file beside the
 * document, at a printer, or in a failure dialog. The printer is a shell script named lp in a
 * folder that is the whole PATH during a test, so its presence and exit code decide the outcome.
 * The last test needs no program and drives the print dialog alone in a headless host.
 */
#include "app/register_types.h"
#include "app/tests/running_program.h"
#include "app/ui/print_dialog.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <cstdlib>

namespace veltramond::app {
namespace {

/// The program, on a system whose only programs are those of the test.
class PrintingDocuments : public ProgramTest {
protected:
    PrintingDocuments() {
        std::filesystem::create_directories(folder / "programs");
        // Hides the lp of the system. Scripts are confined to this PATH too, so they must call
        // other tools by their full path, as with /bin/cp below.
        setenv("PATH", (folder / "programs").c_str(), 1);
    }
    ~PrintingDocuments() override { setenv("PATH", formerPath.c_str(), 1); }

    /// What takes pages for the printer: a script.
    void AddPrinter(const std::string& script) {
        auto path = folder / "programs" / "lp";
        base::WriteFileSafely(path, "#!/bin/sh\n" + script + "\n");
        // The script must be executable to be run as a program.
        std::filesystem::permissions(path, std::filesystem::perms::owner_all);
    }
    /// Shows a text, asks for its print, and takes what the dialogs suggest.
    void Print() {
        Start({Write("notes.txt", "one\ntwo\n")});
        ASSERT_TRUE(RunUntilShown(u"notes.txt"));
        Do(program->Page().ViewModel().PrintCommand);
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        // Answers one dialog after another with Enter until none is left. A failure dialog is left
        // open for the test to see. Waiting until the dialog has changed keeps one key from being
        // counted for two, and the pause gives the next one time to open.
        while (Dialog() && Dialog()->Title() != Failure) {
            auto answered = Dialog();
            Press(platform::VirtualKey::Enter);
            ASSERT_TRUE(RunUntil([&] { return Dialog() != answered; }));
            RunFor(std::chrono::milliseconds(100));
        }
    }
    static constexpr std::u16string_view Failure = u"PRINT OPERATION";
    std::u16string Status() { return program->Page().ViewModel().StatusText(); }

    // Read before the constructor's body changes PATH.
    const std::string formerPath = std::getenv("PATH") ? std::getenv("PATH") : "";
};

TEST_F(PrintingDocuments, WritesAFileWhereNobodyPrints) {
    Print();
    EXPECT_TRUE(RunUntil([&] { return Status() == u"1 page written to notes.pdf"; }));
    EXPECT_EQ(base::ReadFile(folder / "notes.pdf").substr(0, 5), "%PDF-");
}

TEST_F(PrintingDocuments, GivesItsPagesToThePrinter) {
    // The second argument must be the document's name and the fourth is the file to print;
    // otherwise the script fails and no copy is made.
    AddPrinter("[ \"$2\" = notes.txt ] && /bin/cp \"$4\" '" + (folder / "printed.pdf").string() + "'");
    Print();
    EXPECT_TRUE(RunUntil([&] { return Status() == u"1 page sent to the printer"; }));
    EXPECT_EQ(base::ReadFile(folder / "printed.pdf").substr(0, 5), "%PDF-");
}

TEST_F(PrintingDocuments, SaysWhenThePrinterRefuses) {
    // A nonzero exit code means that the pages were not accepted.
    AddPrinter("exit 1");
    Print();
    EXPECT_TRUE(RunUntil([&] { return Dialog() && Dialog()->Title() == Failure; }));
}

TEST(PrintDialogs, ShowTheLastPageWhenThereAreFewer) {
    RegisterTypes();
    platform::HeadlessHost host({900, 700});
    platform::ViewContext::Scope scope(host.View());
    int pageCount = 3;
    int drawnPage = 0;
    auto pages = base::Make<platform::CanvasPrintDocument>();
    // A request for a page past the end reports the count but draws nothing, so drawnPage changes
    // only for pages that exist.
    auto drawing = pages->Preview().Subscribe([&](auto& document, const platform::CanvasPreviewEventArgs& arguments) {
        document.SetPageCount(pageCount);
        if (arguments.pageNumber <= pageCount) drawnPage = arguments.pageNumber;
    });
    platform::PrintTaskOptions paper({{600, 800}, {0, 0, 600, 800}});
    auto dialog = base::Make<PrintDialog>(PrintDialog::Settings{.title = u"PRINT a.txt", .pages = pages, .paper = paper});
    dialog->ShowAsync().Forget();
    host.RunUntilIdle();
    EXPECT_EQ(drawnPage, 1);
    host.PressKey(platform::VirtualKey::PageDown);
    host.PressKey(platform::VirtualKey::PageDown);
    host.RunUntilIdle();
    EXPECT_EQ(drawnPage, 3);
    // Page 3 is on show when the count falls to 2. The dialog asks anew, learns the smaller count
    // and has to turn to page 2 by itself.
    pageCount = 2;
    pages->InvalidatePreview();
    host.RunUntilIdle();
    EXPECT_EQ(drawnPage, 2);
    host.PressKey(platform::VirtualKey::Escape);
}

}  // namespace
}  // namespace veltramond::app
