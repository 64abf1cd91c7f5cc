// A code editor, a chart and a button: the smallest program with all three.
//
//     example_first_window

#include "veltramond/charts/xy_chart.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

using namespace veltramond;

int main() {
    platform::MainWindow window(u"My first window", {640, 480});
    auto page = platform::Markup::Build<platform::Grid>(R"(
        <Grid xmlns='platform' xmlns:c='charts' xmlns:e='editor'>
          <Grid.RowDefinitions><RowDefinition/><RowDefinition/><RowDefinition Height='Auto'/></Grid.RowDefinitions>
          <e:Corvanta HorizontalScrollBarVisibility='Auto' VerticalScrollBarVisibility='Auto'/>
          <c:XYChart Grid.Row='1' Margin='24'><c:BarSeries ItemsSource='1;1;2;3;5;8;13;21;34;55;89'/></c:XYChart>
          <Button Grid.Row='2' Margin='24,0,24,24' Content='Turn round'/>
        </Grid>)");
    auto editor = platform::VisualTreeHelper::GetDescendant<editor::Corvanta>(*page);
    editor->Document()->SetLanguage(base::Make<languages::python::PythonSyntaxLanguage>());
    editor->SetText(u"# What grows like this?\na, b = 1, 1\nwhile a < 100:\n    print(a)\n    a, b = b, a + b\n");

    auto chart = platform::VisualTreeHelper::GetDescendant<charts::XYChart>(*page);
    auto button = platform::VisualTreeHelper::GetDescendant<platform::Button>(*page);
    auto clicked =
        button->Click().Subscribe([&](auto&, auto) { chart->Series()[0]->SetItemsSource(u"89;55;34;21;13;8;5;3;2;1;1"); });
    return window.Run(page);
}
