// A cook's desk: recipes as documents, and panes around them that dock, tab, float and hide at an edge. Drag one by its
// title. Everything is where it was when the program starts again.
//
//     example_docking

#include "veltramond/base/files.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

using namespace veltramond;

constexpr auto Page = R"(
<d:DockSite xmlns='platform' xmlns:d='docking' CanToolWindowsClose='False'>
  <d:SplitContainer>
    <d:ToolWindowContainer>
      <d:ToolWindow Title='Shopping' SerializationId='Shopping' ContainerDockedSize='180,200'>
        <StackPanel Margin='12' Spacing='4'>
          <CheckBox Content='Flour'/>
          <CheckBox Content='Eggs' IsChecked='True'/>
          <CheckBox Content='Milk'/>
          <CheckBox Content='Apples'/>
        </StackPanel>
      </d:ToolWindow>
      <d:ToolWindow Title='Spices' SerializationId='Spices'><TextBlock Margin='12' Text='Cinnamon, nutmeg'/></d:ToolWindow>
    </d:ToolWindowContainer>
    <d:SplitContainer Orientation='Vertical'>
      <d:Workspace>
        <d:TabbedMdiHost>
          <d:TabbedMdiContainer>
            <d:DocumentWindow Title='Pancakes'>
              <TextBlock Margin='24' TextWrapping='Wrap' Text='Stir flour, eggs and milk. Fry thin ones in butter.'/>
            </d:DocumentWindow>
            <d:DocumentWindow Title='Baked apples'>
              <TextBlock Margin='24' TextWrapping='Wrap' Text='Fill them with nuts and honey. Bake them for half an hour.'/>
            </d:DocumentWindow>
          </d:TabbedMdiContainer>
        </d:TabbedMdiHost>
      </d:Workspace>
      <d:ToolWindowContainer>
        <d:ToolWindow Title='Notes' SerializationId='Notes' ContainerDockedSize='200,100'>
          <TextBox Margin='12' VerticalAlignment='Top' PlaceholderText='What would you do another way?'/>
        </d:ToolWindow>
      </d:ToolWindowContainer>
    </d:SplitContainer>
  </d:SplitContainer>
</d:DockSite>)";

int main() {
    platform::MainWindow window(u"Recipes", {860, 560});
    auto site = platform::Markup::Build<docking::DockSite>(Page);

    auto layout = base::Make<docking::DockSiteLayoutSerializer>();
    auto file = base::StateFolder("example_docking") / "layout.xml";
    if (std::filesystem::exists(file)) layout->LoadFromText(base::ReadFile(file), *site);
    int exitCode = window.Run(site);
    std::filesystem::create_directories(file.parent_path());
    base::WriteFileSafely(file, layout->SaveToText(*site));
    return exitCode;
}
