#include "veltramond/platform/native/main_window.h"

#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/windows/window.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

int RunUntilTheBoxHasTheKeys() {
    auto box = Make<TextBox>();
    MainWindow window(u"Notes", {300, 200});
    auto focused = box->GotFocus().Subscribe([&](auto&, auto&) { window.Window().Close(); });
    return window.Run(box);
}

TEST(MainWindow, GivesTheKeysToItsFirstControlAndEndsWhenItCloses) {
    // In a process of its own: the window takes the link to the desktop with it.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(std::exit(RunUntilTheBoxHasTheKeys()), testing::ExitedWithCode(EXIT_SUCCESS), "");
}

}  // namespace
}  // namespace veltramond::platform
