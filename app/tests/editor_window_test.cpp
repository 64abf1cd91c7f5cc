#include "app/core/editor_window.h"

#include "base/files.h"
#include "editor/register_types.h"
#include "editor/view/corvanta.h"
#include "platform/controls/message_dialog.h"
#include "platform/windows/popup.h"
#include "platform/windows/window.h"

#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>

namespace veltramond::app {
namespace {

/// Lets the window work until something has come about.
bool RunUntil(platform::Window& window, const std::function<bool()>& hasHappened) {
    auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!hasHappened() && std::chrono::steady_clock::now() < deadline) {
        window.View().RunTurn();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return hasHappened();
}

TEST(EditorWindow, ShowsAFileInItsLanguage) {
    editor::RegisterTypes();
    auto path = std::filesystem::path(testing::TempDir()) / "veltramond_window.cpp";
    base::WriteFileSafely(path, "int a;\n");
    auto window = OpenEditorWindow(ThemeName::Dark, path);
    EXPECT_EQ(window->Title(), u"veltramond_window.cpp - Veltramond");
    auto corvanta = base::As<editor::Corvanta>(window->Content());
    ASSERT_TRUE(RunUntil(*window, [&] { return corvanta->ActiveView()->HasFocus(); }));
    EXPECT_EQ(corvanta->Document()->Text(), u"int a;\r\n");
    EXPECT_EQ(corvanta->Document()->Language()->Key(), u"C++");
    EXPECT_FALSE(corvanta->ActiveView()->IsDefaultBackgroundColorLight());
    std::filesystem::remove(path);
}

TEST(EditorWindow, SaysWhichFileCannotBeRead) {
    editor::RegisterTypes();
    auto window = OpenEditorWindow(ThemeName::Light, "/nowhere/missing.cpp");
    ASSERT_TRUE(RunUntil(*window, [&] { return !window->View().OpenPopups().empty(); }));
    auto message = base::As<platform::MessageDialog>(window->View().OpenPopups()[0]->Child());
    ASSERT_TRUE(message);
    EXPECT_NE(message->Content().find(u"/nowhere/missing.cpp"), std::u16string::npos);
}

}  // namespace
}  // namespace veltramond::app
