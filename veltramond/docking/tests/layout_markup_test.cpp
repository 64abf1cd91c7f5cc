/*
 * Builds docking layouts from markup, places them in a host and checks the tree, the sizes and the
 * bindings that result. The usual path is to build the text, hand the result to a site or to the
 * host, run the host until it is idle, and only then compare. The bindings are followed in both
 * directions, from the site to lists beside it and from a list inside a window back to its own
 * site.
 */
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::docking {
namespace {

using LayoutMarkup = DockingTest;

TEST_F(LayoutMarkup, ClosesWindowsThatAreNotToBeOpen) {
    // Gives a fresh tree at each call, so the second SetChild brings new windows rather than the
    // old ones.
    auto build = [] {
        return std::static_pointer_cast<platform::FrameworkElement>(platform::Markup::Build(R"(
            <ToolWindowContainer xmlns="docking">
                <ToolWindow Title="files"/>
                <ToolWindow Title="outline" IsOpen="False"/>
            </ToolWindowContainer>)"));
    };
    auto first = Make<DockSite>();
    first->SetChild(build());
    host.SetContent(first);
    host.RunUntilIdle();
    EXPECT_EQ(Layout(*first->PrimaryDockHost()), "[files* .]");
    first->SetChild(build());
    host.RunUntilIdle();
    EXPECT_EQ(Layout(*first->PrimaryDockHost()), "[files* .]");
    // The windows of the first build are still listed after the child was replaced. Index 3 is
    // therefore the outline of the second build, after files and outline of the first and the
    // second files.
    first->ToolWindows()[3]->Open();
    EXPECT_EQ(Layout(*first->PrimaryDockHost()), "[files* outline]");
}

TEST_F(LayoutMarkup, ArrangesWindowsAtTheStart) {
    auto layout = platform::Markup::Build(R"(
        <SplitContainer xmlns="docking" Orientation="Vertical">
            <SplitContainer>
                <ToolWindowContainer>
                    <ToolWindow Title="files" ContainerDockedSize="250,100"/>
                    <ToolWindow Title="outline"/>
                </ToolWindowContainer>
                <Workspace>
                    <TabbedMdiHost>
                        <TabbedMdiContainer><DocumentWindow Title="doc"/></TabbedMdiContainer>
                    </TabbedMdiHost>
                </Workspace>
            </SplitContainer>
            <ToolWindowContainer><ToolWindow Title="output"/></ToolWindowContainer>
        </SplitContainer>)");
    site->SetChild(std::static_pointer_cast<platform::FrameworkElement>(layout));
    host.RunUntilIdle();
    // The outer split says Vertical and gives the slash; the inner one names no orientation and
    // lies side by side.
    EXPECT_EQ(Layout(), "(([files* outline] | <{doc*}>) / [output*])");
    EXPECT_EQ(site->ToolWindows().Count(), 3);
    EXPECT_EQ(site->DocumentWindows().Count(), 1);
    auto files = site->ToolWindows()[0];
    EXPECT_TRUE(files->IsOpen());
    // The container takes its width from the 250,100 of files, although outline in the same
    // container names no size.
    EXPECT_EQ(files->ParentContainer()->ActualWidth(), 250);
    files->Float();
    EXPECT_EQ(Layout(), "(([. outline*] | <{doc*}>) / [output*])");
}

TEST_F(LayoutMarkup, BindsToTheDataAndCommandsOfTheSite) {
    // The three windows bind their titles to the inherited data context, so they are all called
    // recipes first and soups later. This includes the one that sits in the property for the left
    // edge and not among the children.
    auto page = platform::Markup::Build<platform::Grid>(R"(
        <Grid xmlns="platform" xmlns:x="markup" xmlns:d="docking">
            <d:DockSite x:Name="site" DataContext="recipes">
                <d:DockSite.AutoHideLeftContainers>
                    <d:ToolWindowContainer><d:ToolWindow Title="{Binding}"/></d:ToolWindowContainer>
                </d:DockSite.AutoHideLeftContainers>
                <d:Workspace><d:TabbedMdiHost><d:TabbedMdiContainer>
                    <d:DocumentWindow Title="{Binding}"/>
                    <d:DocumentWindow Title="{Binding}"><TextBox x:Name="text"/></d:DocumentWindow>
                </d:TabbedMdiContainer></d:TabbedMdiHost></d:Workspace>
            </d:DockSite>
            <Button x:Name="close" Command="{Binding CloseAllDocumentsCommand, ElementName=site}"/>
            <Grid.Resources>
                <DataTemplate x:Key="title"><TextBlock Text="{Binding Title}"/></DataTemplate>
            </Grid.Resources>
            <ListBox x:Name="documents" ItemsSource="{Binding Documents, ElementName=site}"
                     ItemTemplate="{StaticResource title}"
                     SelectedItem="{Binding PrimaryDocument, ElementName=site, Mode=TwoWay}"/>
            <ListBox x:Name="tools" ItemsSource="{Binding ToolWindows, ElementName=site}"
                     ItemTemplate="{StaticResource title}"/>
        </Grid>)");
    // The element type cannot be deduced from the name, so callers must spell out operator() with
    // its template argument.
    auto find = [&]<class T>(std::u16string_view name) { return platform::Markup::FindName<T>(*page, name); };
    EXPECT_TRUE(find.operator()<platform::TextBox>(u"text"));
    auto recipes = find.operator()<DockSite>(u"site");
    host.SetContent(page);
    host.RunUntilIdle();
    EXPECT_EQ(Layout(*recipes->PrimaryDockHost()), "L[recipes*] <{recipes* recipes}>");
    recipes->DocumentWindows()[1]->Activate();
    recipes->SetDataContext(u"soups");
    host.RunUntilIdle();
    EXPECT_EQ(Layout(*recipes->PrimaryDockHost()), "L[soups*] <{soups soups*}>");
    auto documents = find.operator()<platform::ListBox>(u"documents");
    EXPECT_EQ(documents->Items().Count(), 2);
    // Activating the second document reaches the list through the binding to PrimaryDocument.
    EXPECT_EQ(documents->SelectedIndex(), 1);
    EXPECT_EQ(find.operator()<platform::ListBox>(u"tools")->Items().Count(), 1);
    find.operator()<platform::Button>(u"close")->Command()->Execute({});
    host.RunUntilIdle();
    EXPECT_EQ(documents->Items().Count(), 0);
}

TEST_F(LayoutMarkup, LetsATabListItsNeighbours) {
    // The list inside the tool window binds to the site that owns that window, which makes a ring
    // of references from the site to its window, to the list, and back.
    auto recipes = platform::Markup::Build<DockSite>(R"(
        <d:DockSite x:Name="site" xmlns="platform" xmlns:x="markup" xmlns:d="docking"><d:ToolWindowContainer>
            <d:ToolWindow>
                <ListBox DisplayMemberPath="Title" ItemsSource="{Binding ToolWindows, ElementName=site}"/>
            </d:ToolWindow>
        </d:ToolWindowContainer></d:DockSite>)");
    host.SetContent(recipes);
    auto window = recipes->ToolWindows()[0];
    auto list = base::As<platform::ListBox>(window->Content().Object());
    ToolWindow::Create(recipes, u"other", u"other", nullptr, nullptr);
    // The new window shows in the list at once, without running the host.
    EXPECT_EQ(list->Items().Count(), 2);

    // That keeps nobody alive.
    WeakRef<DockSite> link = std::exchange(recipes, nullptr);
    WeakRef<ToolWindow> windowLink = std::exchange(window, nullptr);
    list = nullptr;
    // The local references are gone by now, so replacing the content takes away the host's hold on
    // the site. Any strong link left in the ring would keep the weak references below from
    // expiring.
    host.SetContent(site);
    host.Advance(std::chrono::seconds(1));
    EXPECT_TRUE(link.expired());
    EXPECT_TRUE(windowLink.expired());
}

}  // namespace
}  // namespace veltramond::docking
