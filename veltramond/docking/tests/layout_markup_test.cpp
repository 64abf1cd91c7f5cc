#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::docking {
namespace {

using LayoutMarkup = DockingTest;

TEST_F(LayoutMarkup, ClosesWindowsThatAreNotToBeOpen) {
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
    EXPECT_EQ(Layout(), "(([files* outline] | <{doc*}>) / [output*])");
    EXPECT_EQ(site->ToolWindows().Count(), 3);
    EXPECT_EQ(site->DocumentWindows().Count(), 1);
    auto files = site->ToolWindows()[0];
    EXPECT_TRUE(files->IsOpen());
    EXPECT_EQ(files->ParentContainer()->ActualWidth(), 250);
    files->Float();
    EXPECT_EQ(Layout(), "(([. outline*] | <{doc*}>) / [output*])");
}

}  // namespace
}  // namespace veltramond::docking
