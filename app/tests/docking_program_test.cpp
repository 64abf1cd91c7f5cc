/*
 * Builds a small program from markup, with three tool windows, an editor, a tree, a chart and a
 * property grid, and drives it with mouse, keys and its model. Program, Pane and Town are the
 * model; Describe publishes their properties under names, and the bindings in Page use these names
 * to join model and windows in both directions. The fixture puts the page into a headless window,
 * and its helpers find buttons, tabs and menu items in the visual tree as a user would. The test
 * takes the tool windows one after another through hiding, floating and closing, and checks after
 * each step that window and model agree.
 */
#include "veltramond/base/description.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/menu_flyout_item.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace {

using namespace veltramond;
using base::Make;
using base::Ref;
using docking::DockingWindowState;
using platform::VisualTreeHelper;
using namespace std::chrono_literals;

/// What the program knows of one of its windows.
class Pane : public base::ObservableObject {
    CLASS(Pane, base::ObservableObject)
public:
    bool IsOpen() const { return isOpen; }
    // The name given to SetProperty is the one that Describe publishes and that Page binds to. The
    // three have to be changed together, or a binding no longer hears of the change.
    void SetIsOpen(bool value) { SetProperty(isOpen, value, u"IsOpen"); }
    bool IsFloating() const { return isFloating; }
    void SetIsFloating(bool value) { SetProperty(isFloating, value, u"IsFloating"); }
    DockingWindowState State() const { return state; }
    // State and IsFloating are separate: a window that has been dragged out has State Docked and
    // IsFloating true. The test counts on this from its step "dragged" on.
    void SetState(DockingWindowState value) { SetProperty(state, value, u"State"); }

private:
    bool isOpen = true;
    bool isFloating = false;
    DockingWindowState state = DockingWindowState::Docked;
};

// A node of the tree and at the same time what the property grid shows when it is selected. Name
// has a setter and can be edited there, while Parts is described without one.
class Town : public base::ObservableObject {
    CLASS(Town, base::ObservableObject)
public:
    explicit Town(std::u16string name, std::vector<Ref<Town>> parts = {}) : name(std::move(name)), parts(std::move(parts)) {}
    std::u16string Name() const { return name; }
    void SetName(std::u16string value) { SetProperty(name, value, u"Name"); }
    // Makes a new collection at each call, so two calls give different objects, and adding to one
    // of them does not change the town. The towns inside are the same, which is what lets the
    // selection be compared by reference.
    auto Parts() const { return Make<base::ObservableCollection<Ref<Town>>>(parts); }

private:
    std::u16string name;
    std::vector<Ref<Town>> parts;
};

// The data context of the whole page. A binding such as Places.IsOpen goes through the getter here
// to the Pane and then to its property. The panes are described without setters, since they stay
// the same objects while their properties change.
class Program : public base::ObservableObject {
    CLASS(Program, base::ObservableObject)
public:
    const Ref<Pane>& Places() const { return places; }
    const Ref<Pane>& Diary() const { return diary; }
    const Ref<Pane>& Rain() const { return rain; }
    const Ref<Pane>& Details() const { return details; }
    const Ref<Town>& Country() const { return country; }
    const Ref<Town>& Current() const { return current; }
    void SetCurrent(const Ref<Town>& value) { SetProperty(current, value, u"Current"); }
    std::u16string Text() const { return text; }
    void SetText(std::u16string value) { SetProperty(text, value, u"Text"); }
    // Six figures in one text, separated by semicolons, which the markup hands to the bars as
    // their ItemsSource.
    std::u16string Values() const { return u"40;62;55;30;12;8"; }

    // Has to run before the markup is built and bound, since the names used there are made known
    // here. The fixture's first member sees to that.
    static void Describe() {
        base::Describe<Pane>(u"test")
            .Property(u"IsOpen", &Pane::IsOpen, &Pane::SetIsOpen)
            .Property(u"IsFloating", &Pane::IsFloating, &Pane::SetIsFloating)
            .Property(u"State", &Pane::State, &Pane::SetState);
        base::Describe<Town>(u"test").Property(u"Name", &Town::Name, &Town::SetName).Property(u"Parts", &Town::Parts);
        base::Describe<Program>(u"test")
            .Property(u"Places", &Program::Places)
            .Property(u"Diary", &Program::Diary)
            .Property(u"Rain", &Program::Rain)
            .Property(u"Details", &Program::Details)
            .Property(u"Country", &Program::Country)
            .Property(u"Current", &Program::Current, &Program::SetCurrent)
            .Property(u"Text", &Program::Text, &Program::SetText)
            .Property(u"Values", &Program::Values);
    }

private:
    Ref<Pane> places = Make<Pane>(), diary = Make<Pane>(), rain = Make<Pane>(), details = Make<Pane>();
    Ref<Town> country = Make<Town>(u"Norway", std::vector{Make<Town>(u"Bergen"), Make<Town>(u"Tromsø")});
    // Null until a row of the tree is clicked, so the property grid starts with nothing to show.
    Ref<Town> current;
    std::u16string text = u"It rains.";
};

// The order and the titles matter to the test. Places, Rain and Details stand here in the order in
// which it pairs windows with panes, and the menu items carry the same words as the titles,
// because ChooseInMenu looks for the title. A menu item and its window bind to the same IsOpen, so
// one follows the other through the model. Diary is a document window and is not among the site's
// tool windows.
constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:d='docking' xmlns:e='editor' xmlns:g='grids' xmlns:c='charts' RequestedTheme='Dark'
      Background='{ThemeResource ChromeBrush}'>
  <Grid.RowDefinitions><RowDefinition Height='Auto'/><RowDefinition/></Grid.RowDefinitions>
  <Button Content='View' HorizontalAlignment='Left' Margin='4'>
    <Button.Flyout>
      <MenuFlyout>
        <ToggleMenuFlyoutItem Text='Places' IsChecked='{Binding Places.IsOpen, Mode=TwoWay}'/>
        <ToggleMenuFlyoutItem Text='Rain' IsChecked='{Binding Rain.IsOpen, Mode=TwoWay}'/>
        <ToggleMenuFlyoutItem Text='Details' IsChecked='{Binding Details.IsOpen, Mode=TwoWay}'/>
      </MenuFlyout>
    </Button.Flyout>
  </Button>
  <d:DockSite Grid.Row='1'>
    <d:SplitContainer>
      <d:ToolWindowContainer>
        <d:ToolWindow Title='Places' IsOpen='{Binding Places.IsOpen, Mode=TwoWay}' State='{Binding Places.State, Mode=TwoWay}'
                      IsFloating='{Binding Places.IsFloating, Mode=TwoWay}'>
          <g:TreeListBox RootItem='{Binding Country}' SelectedItem='{Binding Current, Mode=TwoWay}'>
            <g:TreeListBox.ItemAdapter>
              <g:TreeListBoxItemAdapter ChildrenBinding='{Binding Parts}' SearchTextBinding='{Binding Name}' IsExpandedDefault='True'/>
            </g:TreeListBox.ItemAdapter>
            <g:TreeListBox.ItemTemplate><DataTemplate><TextBlock Text='{Binding Name}'/></DataTemplate></g:TreeListBox.ItemTemplate>
          </g:TreeListBox>
        </d:ToolWindow>
      </d:ToolWindowContainer>
      <d:Workspace>
        <d:TabbedMdiHost>
          <d:TabbedMdiContainer>
            <d:DocumentWindow Title='Diary' IsOpen='{Binding Diary.IsOpen, Mode=TwoWay}'>
              <e:Corvanta IsTextDataBindingEnabled='True' Text='{Binding Text, Mode=TwoWay}'/>
            </d:DocumentWindow>
          </d:TabbedMdiContainer>
        </d:TabbedMdiHost>
      </d:Workspace>
      <d:SplitContainer Orientation='Vertical'>
        <d:ToolWindowContainer>
          <d:ToolWindow Title='Rain' IsOpen='{Binding Rain.IsOpen, Mode=TwoWay}' State='{Binding Rain.State, Mode=TwoWay}'
                        IsFloating='{Binding Rain.IsFloating, Mode=TwoWay}'>
            <c:XYChart><c:BarSeries ItemsSource='{Binding Values}'/></c:XYChart>
          </d:ToolWindow>
        </d:ToolWindowContainer>
        <d:ToolWindowContainer>
          <d:ToolWindow Title='Details' IsOpen='{Binding Details.IsOpen, Mode=TwoWay}' State='{Binding Details.State, Mode=TwoWay}'
                        IsFloating='{Binding Details.IsFloating, Mode=TwoWay}'>
            <g:PropertyGrid DataObject='{Binding Current}'/>
          </d:ToolWindow>
        </d:ToolWindowContainer>
      </d:SplitContainer>
    </d:SplitContainer>
  </d:DockSite>
</Grid>)";

/// A dark program as others write it: everything in windows, and everything bound.
class DockingProgramTest : public testing::Test {
protected:
    DockingProgramTest() {
        host.SetContent(page);
        // The bindings get their source here, after the page is in a window. The turn that follows
        // lets them and the layout settle before the site is looked for.
        page->SetDataContext(program);
        host.RunUntilIdle();
        site = VisualTreeHelper::GetDescendant<docking::DockSite>(*page);
    }

    // Asked anew at each use and not kept, since a window may stand in another container after it
    // was dragged or hidden. The window must be in a container when this is called.
    static docking::ToolWindowContainer& ContainerOf(const docking::ToolWindow& window) {
        return *window.ParentToolWindowContainer();
    }
    // Knows the button by its command and not by its looks, and passes over hidden ones, since a
    // container can hold buttons that do not show at the moment. FAIL leaves this helper and not
    // the test; the next check sees the failure and stops there.
    void ClickButton(const docking::ToolWindow& window, const Ref<ui::DelegateCommand>& command) {
        for (const auto& button : VisualTreeHelper::GetAllDescendants<platform::Button>(ContainerOf(window))) {
            if (button->Command() == command && VisualTreeHelper::IsVisible(*button)) return host.Click(*button);
        }
        FAIL() << "no such button";
    }
    // Takes the first tab it finds. That is the right one because the test docks a window again
    // before it goes on to the next, so one at most is hidden at a time. The half second gives the
    // window time to slide in before its buttons are clicked.
    void ClickTabAtEdge() {
        auto tab = VisualTreeHelper::GetDescendant<docking::AutoHideTabItem>(*site);
        ASSERT_TRUE(tab);
        host.Click(*tab);
        host.Advance(500ms);
    }
    // Presses 40 right of and 16 below the container's corner, moves 20 and 24 further to begin
    // the drag, then goes to a fixed point in the page. The pauses before and after the release
    // give docking time to react. The corner is in the coordinates of the whole view, as the
    // pointer is.
    void DragOut(const docking::ToolWindow& window) {
        auto corner = ContainerOf(window).TransformToVisual(nullptr).Transform({});
        host.MovePointer(corner + platform::Point(40, 16));
        host.PressPointer();
        host.MovePointer(corner + platform::Point(60, 40));
        host.MovePointer({420, 180});
        host.Advance(300ms);
        host.ReleasePointer();
        host.Advance(300ms);
    }
    void ChooseInMenu(const std::u16string& text) {
        // The first button in the page is the one named View, which stands before the dock site in
        // the markup. A button put ahead of it would be clicked instead.
        host.Click(*VisualTreeHelper::GetDescendant<platform::Button>(*page));
        for (const auto& popup : host.View().OpenPopups()) {
            for (const auto& item : VisualTreeHelper::GetAllDescendants<platform::ToggleMenuFlyoutItem>(*popup->Child())) {
                if (item->Text() == text) return host.Click(*item);
            }
        }
        FAIL() << "no such item";
    }
    void CheckLooks(const docking::ToolWindow& window) {
        // Dark all over, and light text on it.
        auto content = base::As<platform::FrameworkElement>(window.Content().Object());
        EXPECT_EQ(content->ActualTheme(), platform::ElementTheme::Dark);
        auto place = ContainerOf(window).TransformToVisual(nullptr).Transform({});
        // Looks three pixels inside the corner, past the outermost edge. Red below 80 of 255
        // stands for a dark background; a light theme would be far above it.
        EXPECT_LT(host.Picture().PixelAt(static_cast<int>(place.x) + 3, static_cast<int>(place.y) + 3).r, 80);
    }

    // Members are made in the order they are declared, so this one runs Describe before Page is
    // built further down. Moving it below page would build the markup without the names. On the
    // way out the order turns round, and the page goes before its scope and host.
    const int types = (Program::Describe(), 0);
    platform::HeadlessHost host{{1000, 640}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<Program> program = Make<Program>();
    Ref<platform::Grid> page = platform::Markup::Build<platform::Grid>(Page);
    Ref<docking::DockSite> site;
};

TEST_F(DockingProgramTest, KeepsWhatIsBoundWhereverItsWindowsStand) {
    auto editor = VisualTreeHelper::GetDescendant<editor::Corvanta>(*page);
    auto tree = VisualTreeHelper::GetDescendant<grids::TreeListBox>(*page);
    host.Click(*editor);
    host.Type(u"Still. ");
    // A point inside the tree where a row is expected; the check below makes sure that it did
    // select something.
    host.Click(tree->TransformToVisual(nullptr).Transform({40, 36}));
    ASSERT_TRUE(program->Current());
    auto current = program->Current();
    auto text = editor->Text();
    EXPECT_EQ(program->Text(), text);

    const Ref<Pane> panes[] = {program->Places(), program->Rain(), program->Details()};
    // A copy, so that the loop does not walk the site's own list while windows are moved about.
    auto windows = std::vector(site->ToolWindows().begin(), site->ToolWindows().end());
    ASSERT_EQ(windows.size(), 3u);
    for (size_t i = 0; i < windows.size(); ++i) {
        auto& window = *windows[i];
        auto& pane = *panes[i];
        const auto title = *window.Title();
        const auto name = base::ToUtf8(title);
        SCOPED_TRACE(name);
        // Waits until nothing is left to do and then compares window, model and what must not have
        // changed. Some step names become part of a picture's name, as in Places_closed.png. It
        // answers false after a failure, and the test ends there, since the next step starts from
        // where this one should have arrived.
        auto check = [&](const char* step, bool isOpen, DockingWindowState state, bool isFloating) {
            host.RunUntilIdle();
            EXPECT_EQ(window.IsCurrentlyOpen(), isOpen) << step;
            EXPECT_EQ(pane.IsOpen(), isOpen) << step;
            EXPECT_EQ(pane.State(), state) << step;
            // Floating counts while the window is open. When it is closed both sides are false, so
            // the last argument of the steps "closed" and "chosen_again" decides nothing.
            EXPECT_EQ(isOpen && pane.IsFloating(), isOpen && isFloating) << step;
            EXPECT_EQ(site->ToolWindows().Count(), 3) << step;
            EXPECT_EQ(program->Current(), current) << step;
            EXPECT_EQ(editor->Text(), text) << step;
            if (window.View()) CheckLooks(window);
            EXPECT_TRUE(editor->View()) << step;
            if (HasFailure()) host.SavePicture(testing::TempDir() + name + "_" + step + ".png");
            return !HasFailure();
        };
        using enum DockingWindowState;
        // By mouse
        ClickButton(window, ContainerOf(window).ToggleAutoHideCommand());
        if (!check("hidden", true, AutoHide, false)) return;
        ClickTabAtEdge();
        if (!check("slid_in", true, AutoHide, false)) return;
        ClickButton(window, ContainerOf(window).ToggleAutoHideCommand());
        if (!check("docked", true, Docked, false)) return;
        DragOut(window);
        if (!check("dragged", true, Docked, true)) return;
        ClickButton(window, ContainerOf(window).CloseCommand());
        if (!check("closed", false, Docked, true)) return;
        // The window was closed while floating and has to come back floating, so its place
        // outlives the closing. Choosing the same item again closes it.
        ChooseInMenu(title);
        if (!check("chosen", true, Docked, true)) return;
        ChooseInMenu(title);
        if (!check("chosen_again", false, Docked, true)) return;
        // By the model
        pane.SetIsOpen(true);
        if (!check("opened", true, Docked, true)) return;
        pane.SetIsFloating(false);
        if (!check("set_down", true, Docked, false)) return;
        pane.SetState(AutoHide);
        if (!check("put_aside", true, AutoHide, false)) return;
        pane.SetState(Docked);
        // Two changes without a turn between them: the window leaves the edge and floats at once.
        // Further down it is even closed, opened and set down before anything else can run, and
        // just the end result is checked.
        pane.SetIsFloating(true);
        if (!check("lifted", true, Docked, true)) return;
        pane.SetIsOpen(false);
        pane.SetIsOpen(true);
        pane.SetIsFloating(false);
        if (!check("back", true, Docked, false)) return;
    }
    editor->Focus(platform::FocusState::Keyboard);
    // One undo takes back the "Still. " typed at the start. It would not if moving the windows, or
    // the text coming back through the binding, had made a new history or added steps to it.
    host.PressKey(platform::VirtualKey::Z, platform::VirtualKeyModifiers::Control);
    EXPECT_EQ(editor->Text(), u"It rains.");
}

}  // namespace
