/*
 * Runs the complete program inside a test, with settings and state in a temporary folder, so that
 * a test can act as the user and look at the result. The window gets its turns from RunUntil, on
 * the test's own thread, and the other waiting methods are built on it. A test therefore calls
 * Start, waits for what it needs, acts, and waits again before it checks. Starting again uses the
 * same folders, which is how a test sees what an earlier run has left.
 */
#pragma once

#include "app/ui/program.h"
#include "veltramond/base/files.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/modal_dialog.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace veltramond::app {

/// The whole program on a folder of its own, which can be ended and started again.
class ProgramTest : public testing::Test {
protected:
    using Path = std::filesystem::path;

    ProgramTest() { std::filesystem::create_directories(folder); }
    ~ProgramTest() override {
        Forget();
        // Reports may still be written on another thread.
        std::error_code error;
        // The error code keeps a failed removal from throwing in a destructor. A file that is
        // written during the removal is caught by the next of up to 100 tries.
        for (int i = 0; i < 100 && std::filesystem::exists(folder, error); ++i) std::filesystem::remove_all(folder, error);
    }

    void Start(std::vector<Path> files = {}) {
        // The old program has to go first: the assignment below would otherwise build the new one
        // while the old one still lives on the same folders.
        Forget();
        program = std::make_unique<Program>(ApplicationViewModel::Folders{folder / "settings", folder / "state"});
        closed = program->Window().Closed().Subscribe([this](auto&, auto) { isClosed = true; });
        // Cleared for each start, or Close would return at once after a restart because of the
        // previous window.
        isClosed = false;
        program->Start(std::move(files));
    }
    /// As a crash does.
    void Forget() {
        // The subscription is given up while the window it belongs to still exists.
        closed = {};
        program = nullptr;
    }
    void Close() {
        program->Window().Close();
        ASSERT_TRUE(RunUntil([&] { return isClosed; }));
    }
    /// Lets the window work until something has come about.
    bool RunUntil(const std::function<bool()>& hasHappened) {
        auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(120);  // a busy machine is slow
        // The condition is asked before the first turn, so nothing runs if it already holds.
        while (!hasHappened()) {
            if (std::chrono::steady_clock::now() >= deadline) return false;
            program->Window().View().RunTurn();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }
    void RunFor(std::chrono::milliseconds time) {
        auto end = std::chrono::steady_clock::now() + time;
        RunUntil([&] { return std::chrono::steady_clock::now() >= end; });
    }
    bool RunUntilShown(std::u16string_view name) {
        return RunUntil([&] { return Shown() && Shown()->Name() == name; });
    }
    /// Files that are opened together are read while the last one is shown.
    bool RunUntilAllAreRead() {
        const auto& documents = program->Application().Documents();
        // The projection turns each reference into its document before IsLoaded is asked. An empty
        // list counts as read.
        return RunUntil(
            [&] { return std::ranges::all_of(documents, &Document::IsLoaded, &base::Ref<Document>::operator*); });
    }

    const base::Ref<Document>& Shown() const { return program->Page().ViewModel().ShownDocument(); }
    std::u16string Text() const {
        return program->Page().Editor().Document()->CurrentSnapshot()->GetText(text::LineTerminator::Newline);
    }
    // Replaces the selection directly, without key events. The scope makes this window's view the
    // current one meanwhile.
    void Type(std::u16string_view text) {
        platform::ViewContext::Scope scope(program->Window().View());
        program->Page().Editor().ActiveView()->SetSelectedText(text);
    }
    void Do(const DocumentCommands::Command& command, const base::Value& parameter = {}) {
        platform::ViewContext::Scope scope(program->Window().View());
        command->Execute(parameter);
    }
    base::Ref<platform::ModalDialog> Dialog() {
        const auto& popups = program->Window().View().OpenPopups();
        return popups.empty() ? nullptr : base::As<platform::ModalDialog>(popups.back()->Child());
    }
    void Press(platform::VirtualKey key) {
        platform::KeyInput input;
        input.key = key;
        input.isDown = true;
        program->Window().View().Post(input);
    }
    // A dialog with such a button must be open, so wait for it first.
    void PressButton(std::u16string_view text) {
        platform::ViewContext::Scope scope(program->Window().View());
        platform::VisualTreeHelper::GetDescendant<platform::Button>(*Dialog(), [&](const platform::Button& button) {
            return button.Content() == base::Value(std::u16string(text));
        })->Invoke();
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

}  // namespace veltramond::app
