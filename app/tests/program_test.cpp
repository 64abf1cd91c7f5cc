#include "app/ui/program.h"

#include "base/files.h"
#include "editor/view/editor_view.h"
#include "editor/view/selection/editor_view_selection.h"
#include "platform/controls/modal_dialog.h"
#include "platform/windows/popup.h"
#include "platform/windows/window.h"

#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace veltramond::app {
namespace {

using base::Ref;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

/// The whole program on a folder of its own, which can be ended and started again.
class ProgramTest : public testing::Test {
protected:
    using Path = std::filesystem::path;

    ProgramTest() { std::filesystem::create_directories(folder); }
    ~ProgramTest() override {
        Forget();
        std::filesystem::remove_all(folder);
    }

    void Start(std::vector<Path> files = {}) {
        Forget();
        program = std::make_unique<Program>(ApplicationViewModel::Folders{folder / "settings", folder / "state"});
        closed = program->Window().Closed().Subscribe([this](auto&, auto) { isClosed = true; });
        isClosed = false;
        program->Start(std::move(files));
    }
    /// As a crash does.
    void Forget() {
        closed = {};
        program = nullptr;
    }
    void Close() {
        program->Window().Close();
        ASSERT_TRUE(RunUntil([&] { return isClosed; }));
    }
    /// Lets the window work until something has come about.
    bool RunUntil(const std::function<bool()>& hasHappened) {
        auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!hasHappened() && std::chrono::steady_clock::now() < deadline) {
            program->Window().View().RunTurn();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return hasHappened();
    }
    bool RunUntilShown(std::u16string_view name) {
        return RunUntil([&] { return Shown() && Shown()->Name() == name; });
    }

    const Ref<Document>& Shown() const { return program->Page().ViewModel().ShownDocument(); }
    std::u16string Text() const { return program->Page().Editor().Document()->CurrentSnapshot()->GetText(text::LineTerminator::Newline); }
    void Type(std::u16string_view text) {
        platform::ViewContext::Scope scope(program->Window().View());
        program->Page().Editor().ActiveView()->SetSelectedText(text);
    }
    void Do(const DocumentCommands::Command& command, const base::Value& parameter = {}) {
        platform::ViewContext::Scope scope(program->Window().View());
        command->Execute(parameter);
    }
    Path Write(const char* name, std::string_view text) {
        base::WriteFileSafely(folder / name, text);
        return folder / name;
    }

    const Path folder = Path(testing::TempDir()) / ("program" + std::to_string(getpid()));
    std::unique_ptr<Program> program;
    base::Subscription closed;
    bool isClosed = false;
};

TEST_F(ProgramTest, HasEverythingAgainAfterItWasClosed) {
    auto first = Write("first.cpp", "int a;\nint b;\n");
    auto second = Write("second.txt", "words\n");
    Start({first, second});
    ASSERT_TRUE(RunUntilShown(u"second.txt"));
    Type(u"new ");
    Do(program->Application().Commands().New);
    ASSERT_TRUE(RunUntil([&] { return Shown() && !Shown()->HasFile(); }));
    auto name = Shown()->Name();
    Type(u"a note");
    Close();

    Start();
    ASSERT_TRUE(RunUntilShown(name));
    EXPECT_EQ(Text(), u"a note");
    EXPECT_EQ(program->Application().Documents().Count(), 3);
    Do(program->Application().Commands().SelectNextDocument);
    ASSERT_TRUE(RunUntilShown(u"second.txt"));
    EXPECT_EQ(Text(), u"new words\n");
    EXPECT_TRUE(Shown()->IsModified());
    EXPECT_EQ(base::ReadFile(second), "words\n");
}

}  // namespace
}  // namespace veltramond::app
