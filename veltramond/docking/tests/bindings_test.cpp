/*
 * Checks that bindings and inherited values last through what happens to docking windows: moving,
 * floating, closing, loading a layout, a page that goes away. The fixture puts two tool windows
 * and a document in a dock site, and UseWindows leads one of them through a fixed series of uses
 * with a look after each. Other tests change data at the site, at a part of the layout or at the
 * page. They compare what a window or its content reads, what its callbacks were told, and the
 * text of the layout.
 */
#include "veltramond/base/log.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <map>

namespace veltramond::docking {
namespace {

using Window = DockingWindow;

class DockingBindings : public DockingTest {
protected:
    /// Does what people do with windows, one after another, and looks after each.
    void UseWindows(const std::function<void(const char* use)>& look) {
        auto serializer = Make<DockSiteLayoutSerializer>();
        // Taken before the first use, while the windows stand where they were; the last use loads
        // it again.
        auto layout = serializer->SaveToText(*site);
        // The order is part of the test, since a use starts from what the one before left. The
        // second activation pops up the tool that was just hidden, pinning comes while it is among
        // the documents, and opening needs it closed. A new use in the middle changes the start of
        // those after it.
        const std::pair<const char*, std::function<void()>> uses[] = {
            {"activate", [&] { tool->Activate(); }},
            {"float", [&] { tool->Float(Point(300, 200), Size(200, 150)); }},
            {"dock", [&] { tool->Dock(site, Side::Bottom); }},
            {"hide", [&] { tool->AutoHide(); }},
            {"pop up", [&] { tool->Activate(); }},
            {"attach", [&] { tool->Attach(beside); }},
            {"select another", [&] { beside->Activate(); }},
            {"become a document", [&] { tool->MoveToMdi(); }},
            {"be pinned", [&] { tool->SetTabbedMdiLayoutKindCommand()->Execute(TabLayoutKind::Pinned); }},
            {"other frames", [&] { site->SetMdiKind(MdiKind::Standard); }},
            {"cascade", [&] { site->CascadeDocuments(); }},
            {"close", [&] { tool->Close(); }},
            {"open", [&] { tool->Open(); }},
            {"load a layout", [&] { serializer->LoadFromText(layout, *site); }},
        };
        for (const auto& [name, use] : uses) {
            use();
            host.RunUntilIdle();
            look(name);
            // One failure ends the series: later uses would start from a broken state, and their
            // names would point to the wrong cause.
            if (HasFailure()) return;
        }
    }

    // The order matters: beside is docked at tool, so tool must stand in the site by then.
    Ref<ToolWindow> tool = DockedTool(u"tool", site, Side::Left);
    Ref<ToolWindow> beside = DockedTool(u"beside", tool, Side::Bottom);
    Ref<DocumentWindow> document = OpenDocument(u"doc");
};

/// A program shows its own data in windows. Whatever people do with them, the data can go on.
TEST_F(DockingBindings, StayWhenWindowsAreUsed) {
    // A window in no dock site only holds values.
    auto data = Make<ToolWindow>();
    // Using windows changes such values from inside. A plain value written over a binding could
    // end it, so the test asks whether the expression is still there.
    const platform::DependencyProperty* bound[] = {&Window::IsOpenProperty(),
                                                   &Window::IsActiveProperty(),
                                                   &Window::IsSelectedProperty(),
                                                   &Window::IsFloatingProperty(),
                                                   &Window::StateProperty(),
                                                   &Window::ContainerDockedSizeProperty(),
                                                   &Window::StandardMdiBoundsProperty(),
                                                   &Window::StandardMdiWindowStateProperty(),
                                                   &Window::TabbedMdiLayoutKindProperty(),
                                                   &ToolWindow::ContainerAutoHideSizeProperty(),
                                                   &ToolWindow::IsAutoHidePopupOpenProperty()};
    for (const auto* property : bound) {
        // The source gets the present value first, so that binding moves nothing: an open window
        // stays open, a docked one docked.
        data->SetValue(*property, tool->GetValue(*property));
        ui::FrameworkElementExtensions::BindToProperty(*tool, *property, data, *property);
    }
    const auto& primaryWindow = MdiHostBase::PrimaryWindowProperty();
    ui::FrameworkElementExtensions::BindToProperty(*mdiHost, primaryWindow, site, DockSite::PrimaryDocumentProperty());
    UseWindows([&](const char* use) {
        EXPECT_TRUE(mdiHost->GetBindingExpression(primaryWindow)) << use;
        for (const auto* property : bound) {
            EXPECT_TRUE(tool->GetBindingExpression(*property))
                << use << " ended the binding of " << base::ToUtf8(property->Name());
        }
    });
}

/// Theme, font and data are those around the window wherever it stands, and whoever shows them has been told. They are not
/// even lost on the way: a list would forget what is selected, and an editor what can be undone.
TEST_F(DockingBindings, ReadWhatTheWindowInherits) {
    site->SetDataContext(u"data");
    site->SetRequestedTheme(platform::ElementTheme::Dark);
    std::vector<Ref<platform::Control>> shown;
    for (const Ref<DockingWindow>& window :
         {Ref<DockingWindow>(tool), Ref<DockingWindow>(beside), Ref<DockingWindow>(document)})
        shown.push_back(base::As<platform::TextBox>(window->Content().Object()));
    std::vector<Subscription> subscriptions;
    std::map<const platform::DependencyObject*, std::map<const platform::DependencyProperty*, Value>> told;
    for (const auto& control : shown) {
        for (const auto* property : platform::DependencyProperty::Inherited()) {
            // The record starts with the present value, so a property that changes without a
            // callback differs from it at the next look.
            told[control.get()][property] = control->GetValue(*property);
            subscriptions.push_back(control->RegisterPropertyChangedCallback(*property, [&](auto& object, auto& changed) {
                told[&object][&changed] = object.GetValue(changed);
                // Data must not change even for a moment. A window that lost its parent between
                // two places would end up here, though the final value were right.
                if (changed == platform::FrameworkElement::DataContextProperty()) ADD_FAILURE() << "other data on the way";
            }));
        }
    }
    UseWindows([&](const char* use) {
        // A new size for each look: a control cut off from the site would keep the one before, and
        // a missing callback would leave the old one in the record.
        site->SetFontSize(site->FontSize() + 1);
        for (const auto& control : shown) {
            EXPECT_EQ(control->ActualTheme(), platform::ElementTheme::Dark) << use;
            EXPECT_EQ(control->FontSize(), site->FontSize()) << use;
            for (const auto& [property, value] : told[control.get()])
                EXPECT_EQ(control->GetValue(*property), value) << use << ": " << base::ToUtf8(property->Name());
        }
        for (const auto& container : HierarchyHelper::FindAll<ToolWindowContainer>(*site)) {
            auto background = base::As<platform::SolidColorBrush>(container->Background());
            EXPECT_LT(background->Color().r, 64) << use << " left the pane light";
        }
    });
}

/// What is said at one place in the layout holds for the windows below it, and for no others.
TEST_F(DockingBindings, ReadWhatThePlaceInTheLayoutSays) {
    struct Part {
        const char* name;
        Ref<platform::FrameworkElement> element;
        // Whether the tool or the document stands below this part, and so must read what is set
        // there.
        bool holdsTool, holdsDocument;
    };
    const Part parts[] = {
        {"site", site, true, true},
        {"split", site->Child(), true, true},
        {"pane", tool->ParentContainer(), true, false},
        {"workspace", workspace, false, true},
        {"MDI host", mdiHost, false, true},
        {"tabs", document->ParentContainer(), false, true},
    };
    ASSERT_TRUE(base::As<SplitContainer>(site->Child()));
    const std::pair<const platform::DependencyProperty&, Value> settings[] = {
        {platform::FrameworkElement::DataContextProperty(), u"data"},
        {platform::FrameworkElement::RequestedThemeProperty(), platform::ElementTheme::Dark},
        {platform::FrameworkElement::FlowDirectionProperty(), platform::FlowDirection::RightToLeft},
        {platform::Control::IsEnabledProperty(), false},
        {platform::Control::FontSizeProperty(), 25.0},
        {platform::Control::ForegroundProperty(), Make<platform::SolidColorBrush>(Color(255, 255, 0, 0))},
    };
    for (const auto& part : parts) {
        for (const auto& [setting, value] : settings) {
            // A request shows in the actual theme of the windows below, so that is read instead of
            // the request itself.
            const auto& read = setting == platform::FrameworkElement::RequestedThemeProperty()
                                   ? platform::FrameworkElement::ActualThemeProperty()
                                   : setting;
            part.element->SetValue(setting, value);
            // Comparing with the flag checks both ways: with data set at the pane, the tool must
            // read them and the document must not.
            EXPECT_EQ(tool->GetValue(read) == value, part.holdsTool) << part.name << " " << base::ToUtf8(read.Name());
            EXPECT_EQ(document->GetValue(read) == value, part.holdsDocument)
                << part.name << " " << base::ToUtf8(read.Name());
            // Cleared before the next part, or a value from the site would still be read when the
            // pane is tried.
            part.element->ClearValue(setting);
        }
        // Text can be read on the ground of another theme.
        auto isBright = [](const DockingWindow& window) {
            return base::As<platform::SolidColorBrush>(window.Foreground())->Color().r > 128;
        };
        part.element->SetRequestedTheme(platform::ElementTheme::Dark);
        EXPECT_EQ(isBright(*tool), part.holdsTool) << part.name;
        EXPECT_EQ(isBright(*document), part.holdsDocument) << part.name;
        part.element->SetRequestedTheme(platform::ElementTheme::Default);
        EXPECT_FALSE(isBright(*tool) || isBright(*document)) << part.name;
    }
}

TEST_F(DockingBindings, PaintTheGroundOfAWindowWithAnotherTheme) {
    auto brightness = [](const Ref<platform::Brush>& brush) {
        return brush ? base::As<platform::SolidColorBrush>(brush)->Color().r : -1;
    };
    Ref<platform::Brush> red = Make<platform::SolidColorBrush>(platform::Color::FromArgb(0xFFFF0000));
    auto style = Make<platform::Style>(ToolWindow::StaticType(),
                                       std::vector<platform::Setter>{{platform::Control::ForegroundProperty(), red}});
    document->SetRequestedTheme(platform::ElementTheme::Light);
    // Light is already the theme around, yet asking for it paints a ground.
    EXPECT_EQ(brightness(document->Background()), 255) << "like the page around it";
    tool->SetRequestedTheme(platform::ElementTheme::Dark);
    EXPECT_LT(brightness(tool->Background()), 64);
    EXPECT_GT(brightness(tool->Foreground()), 128);
    // A style outranks the foreground that came with the theme. Without the style, the bright one
    // of the dark theme has to return, not that of the page.
    tool->SetStyle(style);
    EXPECT_EQ(tool->Foreground(), red);
    tool->SetStyle(nullptr);
    EXPECT_GT(brightness(tool->Foreground()), 128);
    tool->SetRequestedTheme(platform::ElementTheme::Default);
    EXPECT_EQ(tool->Background(), nullptr);
    EXPECT_LT(brightness(tool->Foreground()), 128);
}

TEST_F(DockingBindings, FollowAWindowThroughTheLayout) {
    // A closed document has to live on, as the last step still listens to it.
    site->SetAreDocumentWindowsDestroyedOnClose(false);
    // Two sources tell where the document reads from: "documents" inside the workspace, "all"
    // elsewhere in the site.
    site->SetDataContext(u"all");
    workspace->SetDataContext(u"documents");
    OpenDocument(u"other");
    std::string told;
    auto telling = document->RegisterPropertyChangedCallback(
        platform::FrameworkElement::DataContextProperty(),
        [&](auto&, auto&) { told += base::ToUtf8(document->DataContext().As<std::u16string>()) + " "; });
    document->MoveToNewVerticalContainer();
    document->MoveToPreviousContainer();
    site->SetMdiKind(MdiKind::Standard);
    host.RunUntilIdle();
    auto look = workspace->Template();
    workspace->SetTemplate(nullptr);
    host.RunUntilIdle();
    workspace->SetTemplate(look);
    host.RunUntilIdle();
    site->SetMdiKind(MdiKind::Tabbed);
    host.RunUntilIdle();
    EXPECT_EQ(told, "") << "on its way from tabs to tabs, and while another template was built";
    // Floating takes the document out of the workspace, so the data of the site come through;
    // going back brings those of the workspace, and closing leads out again. That makes one entry
    // for each step.
    document->Float();
    host.RunUntilIdle();
    EXPECT_EQ(told, "all ");
    document->MoveToMdi(site->PrimaryDockHost().get());
    host.RunUntilIdle();
    document->Close();
    EXPECT_EQ(told, "all documents all ");
}

/// The page gets other data, and whoever hears of them first sends another window elsewhere.
TEST_F(DockingBindings, ReachAWindowThatMovesBeforeItHearsOfOtherData) {
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"close", [&] { beside->Close(); }},
        {"float", [&] { beside->Float(); }},
        {"hide", [&] { beside->AutoHide(); }},
        {"dock", [&] { beside->Dock(site, Side::Top); }},
    };
    auto content = base::As<platform::TextBox>(beside->Content().Object());
    const auto& dataContext = platform::FrameworkElement::DataContextProperty();
    for (const auto& [name, move] : moves) {
        beside->Dock(tool, Side::Bottom);
        site->SetDataContext(u"former");
        host.RunUntilIdle();
        // Empty until a callback comes, so the value at the end proves that the content was told,
        // and not just that it would read right.
        Value known;
        auto telling =
            content->RegisterPropertyChangedCallback(dataContext, [&](auto&, auto&) { known = content->DataContext(); });
        // The move may change the data of the tool again and call the handler within itself, so it
        // runs once.
        bool isDone = false;
        // Runs inside SetDataContext below, so the other window changes its place while the new
        // data are still being handed out.
        auto moving = tool->RegisterPropertyChangedCallback(dataContext, [&](auto&, auto&) {
            if (!std::exchange(isDone, true)) move();
        });
        site->SetDataContext(u"next");
        host.RunUntilIdle();
        EXPECT_EQ(known, Value(u"next")) << name;
    }
}

/// A page shows what is chosen in a list, and a window goes elsewhere each time.
TEST_F(DockingBindings, TellAWindowOnceOfOtherDataWhereverThatGoes) {
    int count = 0;
    // Odd calls float the tool, even ones dock it: "one" floats, "two" docks, "three" floats. The
    // move happens inside the callback, and if it told the tool of data once more, the count would
    // pass 3.
    auto moving = tool->RegisterPropertyChangedCallback(
        platform::FrameworkElement::DataContextProperty(),
        [&](auto&, auto&) { ++count % 2 ? tool->Float() : tool->Dock(site, Side::Top); });
    for (auto data : {u"one", u"two", u"three"}) {
        site->SetDataContext(data);
        host.RunUntilIdle();
    }
    EXPECT_EQ(count, 3);
}

TEST_F(DockingBindings, ShowNothingOfADockSiteThatAWindowHasLeft) {
    auto content = base::As<platform::TextBox>(tool->Content().Object());
    Value known;
    auto telling = content->RegisterPropertyChangedCallback(platform::FrameworkElement::DataContextProperty(),
                                                            [&](auto&, auto&) { known = content->DataContext(); });
    site->SetDataContext(u"former");
    // Set before the handler below is there, so that its first call comes when the tool leaves the
    // site and loses this size.
    site->SetFontSize(40);
    host.RunUntilIdle();
    auto next = Make<DockSite>();
    bool isDone = false;
    // Sends the tool to another site in the middle of its leaving, and once, as docking there may
    // change the size again.
    auto moving = tool->RegisterPropertyChangedCallback(platform::Control::FontSizeProperty(), [&](auto&, auto&) {
        if (std::exchange(isDone, true)) return;
        next->ToolWindows().Add(tool);
        tool->Dock(next, Side::Left);
    });
    tool->Destroy();
    host.RunUntilIdle();
    EXPECT_EQ(known, Value()) << "a handler has sent it to the next one";

    auto container = tool->ParentContainer();
    container->SetDataContext(u"own");
    EXPECT_EQ(known, Value(u"own"));
    // The test gives up its reference to the site but holds the container; a change of data there
    // must still reach the content.
    next.reset();
    container->SetDataContext(nullptr);
    EXPECT_EQ(known, Value()) << "the container has outlived it";
}

/// Programs keep windows for later.
TEST_F(DockingBindings, KeepNoDataOfALayoutThatAWindowHasLeft) {
    // The first end still needs the site and the second takes it away, so they cannot change
    // places. The fixture goes on holding the windows, and one that kept its former data would
    // keep them alive.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"the window goes", [&] { tool->Destroy(), site->SetDataContext(nullptr); }},
        {"the dock site ends", [&] { host.SetContent(nullptr), site.reset(); }},
    };
    for (const auto& [name, end] : ends) {
        auto data = Make<ToolWindow>();
        WeakRef<ToolWindow> left = data;
        // After this the test itself holds nothing but the weak reference.
        site->SetDataContext(std::exchange(data, nullptr));
        host.RunUntilIdle();
        end();
        host.RunUntilIdle();
        EXPECT_TRUE(left.expired()) << name;
    }
}

TEST_F(DockingBindings, OpenAWindowAgainThatSomebodyClosed) {
    auto data = Make<ToolWindow>();
    data->SetIsOpen(true);
    ui::FrameworkElementExtensions::BindToProperty(*tool, Window::IsOpenProperty(), data, Window::IsOpenProperty());
    const auto layout = Layout();
    tool->CloseCommand()->Execute({});
    EXPECT_FALSE(tool->IsOpen());
    // Closing may have written false back or not. Setting it first makes the true after it a real
    // change in both cases, which has to open the tool at its old place.
    data->SetIsOpen(false);
    data->SetIsOpen(true);
    EXPECT_EQ(Layout(), layout);
}

/// As in a program with several pages, which give the data.
TEST_F(DockingBindings, LeaveTheLayoutAloneWhileThePageIsAway) {
    auto data = Make<ToolWindow>();
    data->SetIsOpen(true);
    data->SetState(DockingWindowState::AutoHide);
    auto page = Make<platform::Border>();
    page->SetDataContext(data);
    host.SetContent(page);
    page->SetChild(site);
    // The source is whatever the data context gives, so a site taken off the page loses it. The
    // binding goes both ways, so a window could also write to the data.
    auto bind = [](const Ref<Window>& window, const platform::DependencyProperty& property) {
        window->SetBinding(property, Make<platform::Binding>(platform::Binding::Settings{
                                         .path = property, .mode = platform::BindingMode::TwoWay}));
    };
    for (const Ref<Window>& window : {Ref<Window>(tool), Ref<Window>(beside), Ref<Window>(document)}) {
        bind(window, Window::IsOpenProperty());
    }
    bind(tool, Window::StateProperty());
    host.RunUntilIdle();
    const auto layout = Layout();
    // The tool is hidden at the left, as the data asked, and the dot keeps its place above the
    // other tool window.
    EXPECT_EQ(layout, "L[tool*] (([.] / [beside*]) | <{doc*}>)");

    bool isAsked = false;
    auto closing = site->WindowsClosing().Subscribe([&](auto&, auto&) { isAsked = true; });
    // First the page loses the site, then gets it back. In between the bindings have no data,
    // which must not count as closed.
    for (const Ref<platform::UIElement>& shown : {Ref<platform::UIElement>(), Ref<platform::UIElement>(site)}) {
        page->SetChild(shown);
        host.RunUntilIdle();
        EXPECT_EQ(Layout(), layout);
    }
    EXPECT_FALSE(isAsked);
    // The bindings must have lasted: a change in the data still closes a window.
    data->SetIsOpen(false);
    EXPECT_FALSE(beside->IsCurrentlyOpen());
}

/// Missing data and mistakes in a path say nothing about where a window is to stand. What somebody sets does.
TEST_F(DockingBindings, LeaveTheLayoutAloneWhenTheyReadNothing) {
    std::vector<std::u16string> log;
    base::LogListener listener([&](const std::u16string& line) { log.push_back(line); });
    // The first path runs through Content, which is null at the start. The other two name no
    // property of the data.
    auto recipes = platform::Markup::Build<DockSite>(R"(
        <d:DockSite xmlns="platform" xmlns:d="docking"><d:SplitContainer>
            <d:ToolWindowContainer>
                <d:ToolWindow Title="a" IsOpen="{Binding Content.IsOpen}"/>
                <d:ToolWindow Title="b" IsOpen="{Binding IsOpeen, Mode=TwoWay}"/>
            </d:ToolWindowContainer>
            <d:Workspace><d:TabbedMdiHost><d:TabbedMdiContainer>
                <d:DocumentWindow Title="doc" IsOpen="{Binding IsOopen}"/>
            </d:TabbedMdiContainer></d:TabbedMdiHost></d:Workspace>
        </d:SplitContainer></d:DockSite>)");
    auto data = Make<ToolWindow>();
    auto inner = Make<ToolWindow>();
    inner->SetIsOpen(true);
    // A second goes by before the comparison, so that a change put off for a moment is seen too.
    // The layout is that of the site built here, not of the one in the fixture.
    auto expect = [&](const char* layout) {
        host.Advance(std::chrono::seconds(1));
        EXPECT_EQ(Layout(*recipes->PrimaryDockHost()), layout);
    };
    host.SetContent(recipes);
    expect("([a* b] | <{doc*}>)");
    recipes->SetDataContext(data);
    expect("([a* b] | <{doc*}>)");
    // One line for each of the two paths that name no property; the null in the middle of the
    // first path adds none.
    EXPECT_EQ(log.size(), 2u);
    data->SetContent(inner);
    // From open to nothing: the tool keeps its place, as a path that ends early says neither open
    // nor closed.
    data->SetContent(nullptr);
    expect("([a* b] | <{doc*}>)");
    recipes->ToolWindows()[1]->SetIsOpen(false);
    expect("([a* .] | <{doc*}>)");
    // Now the path reaches a real false, and the first tool closes.
    inner->SetIsOpen(false);
    data->SetContent(inner);
    expect("([. .] | <{doc*}>)");
}

}  // namespace
}  // namespace veltramond::docking
