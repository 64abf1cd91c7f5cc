#pragma once

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/panels/splitters.h"
#include "veltramond/docking/register_types.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <functional>
#include <string>

namespace veltramond::docking {

/// A dock site on a big screen, with ten panes of the same kind. Tells the worst frame: one slow frame among many is what a
/// user notices.
class DockingScreen {
public:
    using MakeContent = std::function<Ref<platform::UIElement>()>;

    explicit DockingScreen(const MakeContent& makeContent) : host({1800, 1400}) {
        workspace->SetContent(Make<TabbedMdiHost>());
        site->SetChild(workspace);
        host.SetContent(site);
        for (int i = 0; i < 9; ++i) {
            auto window = ToolWindow::Create(site, u"tool", u"tool", nullptr, makeContent());
            constexpr Side sides[] = {Side::Left, Side::Right, Side::Bottom};
            if (i < 3) {
                window->Dock(site, sides[i]);
            } else {
                window->Dock(site->ToolWindows()[i % 3], i % 3 == 2 ? Side::Right : Side::Bottom);
            }
        }
        DocumentWindow::Create(site, u"document", u"document", nullptr, makeContent())->Activate();
        host.Advance(std::chrono::seconds(1));
    }

    /// Moves the pointer, and paints what that changes; then comes the next frame of what is animated.
    void MoveTo(Point position) {
        double start = ProcessorTime();
        host.MovePointer(position);
        double painted = ProcessorTime();
        host.Advance(std::chrono::milliseconds(16));
        worstFrame = std::max({worstFrame, painted - start, ProcessorTime() - painted});
    }
    double WorstFrame() const { return worstFrame; }

    /// A floating window is in the user's hand, and comes over all panes.
    void DragOverEverything() {
        auto tool = site->ToolWindows()[0];
        tool->Float(Point(600, 400), Size(300, 300));
        host.Advance(std::chrono::seconds(1));
        host.MovePointer({650, 415});
        host.PressPointer();
        for (int step = 0; step < 180; ++step) MoveTo({10.0 * step, 700 + 600 * std::sin(step / 10.0)});
        host.PressKey(platform::VirtualKey::Escape);
        host.ReleasePointer();
        tool->Dock();
        host.Advance(std::chrono::seconds(1));
    }

    void DragASplitter() {
        auto splitter = ui::VisualTreeHelperExtended::GetDescendant<SplitContainerSplitter>(*site);
        auto start = host.CenterOf(static_cast<const platform::UIElement&>(*splitter));
        host.MovePointer(start);
        host.PressPointer();
        for (int step = 0; step < 100; ++step) MoveTo({start.x + 2 * step, start.y + 2 * step});
        MoveTo(start);
        host.ReleasePointer();
    }

    /// Of this thread, in milliseconds.
    static double ProcessorTime() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    }

private:
    const int types = (RegisterTypes(), 0);

public:
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<DockSite> site = Make<DockSite>();
    Ref<Workspace> workspace = Make<Workspace>();

private:
    double worstFrame = 0;
};

}  // namespace veltramond::docking
