#include "app/ui/program.h"
#include "base/files.h"
#include "platform/controls/modal_dialog.h"
#include "platform/windows/popup.h"
#include "platform/windows/window.h"

#include <chrono>
#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace veltramond::app {
namespace {

/// The program, on a system whose only programs are those of the test.
class PrintingDocuments : public testing::Test {
protected:
    PrintingDocuments() {
        std::filesystem::create_directories(folder / "programs");
        setenv("PATH", (folder / "programs").c_str(), 1);
    }
    ~PrintingDocuments() override {
        program = nullptr;
        setenv("PATH", formerPath.c_str(), 1);
        std::filesystem::remove_all(folder);
    }

    /// What takes pages for the printer: a script.
    void AddPrinter(const std::string& script) {
        auto path = folder / "programs" / "lp";
        base::WriteFileSafely(path, "#!/bin/sh\n" + script + "\n");
        std::filesystem::permissions(path, std::filesystem::perms::owner_all);
    }
    bool RunUntil(const std::function<bool()>& hasHappened) {
        auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!hasHappened() && std::chrono::steady_clock::now() < deadline) {
            program->Window().View().RunTurn();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return hasHappened();
    }
    bool HasDialog() { return !program->Window().View().OpenPopups().empty(); }
    /// Shows a text, asks for its print, and takes what the dialog suggests.
    void Print() {
        base::WriteFileSafely(folder / "notes.txt", "one\ntwo\n");
        program = std::make_unique<Program>(ApplicationViewModel::Folders{folder / "settings", folder / "state"});
        program->Start({folder / "notes.txt"});
        auto& page = program->Page().ViewModel();
        ASSERT_TRUE(RunUntil([&] { return page.HasDocument(); }));
        {
            platform::ViewContext::Scope scope(program->Window().View());
            page.PrintCommand->Execute({});
        }
        ASSERT_TRUE(RunUntil([&] { return HasDialog(); }));
        platform::KeyInput enter;
        enter.key = platform::VirtualKey::Enter;
        enter.isDown = true;
        program->Window().View().Post(enter);
        ASSERT_TRUE(RunUntil([&] { return !HasDialog(); }));
    }
    std::u16string Status() { return program->Page().ViewModel().StatusText(); }

    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("printing" + std::to_string(getpid()));
    const std::string formerPath = std::getenv("PATH") ? std::getenv("PATH") : "";
    std::unique_ptr<Program> program;
};

TEST_F(PrintingDocuments, WritesAFileWhereNobodyPrints) {
    Print();
    EXPECT_TRUE(RunUntil([&] { return Status() == u"1 page written to notes.txt.pdf"; }));
    EXPECT_EQ(base::ReadFile(folder / "notes.txt.pdf").substr(0, 5), "%PDF-");
}

TEST_F(PrintingDocuments, GivesItsPagesToThePrinter) {
    AddPrinter("[ \"$2\" = notes.txt ] && /bin/cp \"$4\" '" + (folder / "printed.pdf").string() + "'");
    Print();
    EXPECT_TRUE(RunUntil([&] { return Status() == u"1 page sent to the printer"; }));
    EXPECT_EQ(base::ReadFile(folder / "printed.pdf").substr(0, 5), "%PDF-");
}

TEST_F(PrintingDocuments, SaysWhenThePrinterRefuses) {
    AddPrinter("exit 1");
    Print();
    EXPECT_TRUE(RunUntil([&] { return HasDialog(); }));
}

}  // namespace
}  // namespace veltramond::app
