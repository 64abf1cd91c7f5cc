// A code editor above a chart: the smallest program with both.
//
//     example_first_window

#include "editor/view/corvanta.h"
#include "languages/python/syntax/python_language.h"
#include "platform/elements/grid.h"
#include "platform/elements/visual_tree_helper.h"
#include "platform/markup/markup.h"
#include "platform/native/main_window.h"

using namespace veltramond;

int main() {
    platform::MainWindow window(u"My first window", {640, 400});
    auto page = platform::Markup::Build<platform::Grid>(R"(
        <Grid xmlns='platform' xmlns:c='charts' xmlns:e='editor'>
          <Grid.RowDefinitions><RowDefinition/><RowDefinition/></Grid.RowDefinitions>
          <e:Corvanta/>
          <c:XYChart Grid.Row='1' Margin='24'><c:BarSeries ItemsSource='1;1;2;3;5;8;13;21;34;55;89'/></c:XYChart>
        </Grid>)");
    auto editor = platform::VisualTreeHelper::GetDescendant<editor::Corvanta>(*page);
    editor->Document()->SetLanguage(base::Make<languages::python::PythonSyntaxLanguage>());
    editor->SetText(u"# What grows like this?\na, b = 1, 1\nwhile a < 100:\n    print(a)\n    a, b = b, a + b\n");
    return window.Run(page);
}
