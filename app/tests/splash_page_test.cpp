/*
 * Moves a headless host's time forward by hand to check a splash page: reported texts must not
 * change faster than they can be read, and a handoff must end the page once, after a delay.
 */
#include "app/ui/pages/splash_page.h"

#include "app/core/services/status_service.h"
#include "app/register_types.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

TEST(SplashPages, SayWhatIsDoneAndGo) {
    using std::chrono::milliseconds;
    RegisterTypes();
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    StatusService status;
    auto splash = base::Make<SplashPage>(&status);
    int completed = 0;
    auto ended = splash->Completed().Subscribe([&](auto&, auto) { ++completed; });
    host.SetContent(splash);
    auto text = [&] { return platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(*splash)->Text(); };

    // The first text comes at once, and of those that follow only what can be read.
    status.ReportStatus(u"one");
    host.Advance(milliseconds(20));
    EXPECT_EQ(text(), u"one");
    status.ReportStatus(u"two");
    host.Advance(milliseconds(100));
    status.ReportStatus(u"three");
    host.Advance(milliseconds(100));
    // At 220 ms "one" still stands, though two texts have followed. By 620 ms the latest, "three",
    // is shown.
    EXPECT_EQ(text(), u"one");
    host.Advance(milliseconds(400));
    EXPECT_EQ(text(), u"three");

    splash->StartHandoff();
    // The second call must neither start the handoff again nor complete it twice: nothing by 400
    // ms, exactly one Completed by 600 ms.
    splash->StartHandoff();
    host.Advance(milliseconds(400));
    EXPECT_EQ(completed, 0);
    host.Advance(milliseconds(200));
    EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace veltramond::app
