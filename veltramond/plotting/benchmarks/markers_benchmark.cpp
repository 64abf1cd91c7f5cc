/*
 * Times 1,000 markers from their creation to the end of a turn, once drawing themselves and once
 * through a template. Style, host and canvas are made before the timed loop, and both looks set
 * the same size and background, which leaves the template as the difference.
 */
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/plotting/chart_canvas_base.h"
#include "veltramond/plotting/chart_marker_base.h"
#include "veltramond/plotting/register_types.h"

#include <benchmark/benchmark.h>

namespace veltramond::plotting {
namespace {

constexpr std::string_view OwnLook = R"(
<Style xmlns="platform" xmlns:plotting="plotting" TargetType="plotting:ChartMarkerBase">
  <Setter Property="Width" Value="10"/>
  <Setter Property="Height" Value="10"/>
  <Setter Property="Background" Value="Black"/>
</Style>)";

// With a template, OnRender returns at once and the shape comes from PART_Path.
constexpr std::string_view TemplateLook = R"(
<Style xmlns="platform" xmlns:x="markup" xmlns:plotting="plotting" TargetType="plotting:ChartMarkerBase">
  <Setter Property="Width" Value="10"/>
  <Setter Property="Height" Value="10"/>
  <Setter Property="Background" Value="Black"/>
  <Setter Property="Template">
    <ControlTemplate TargetType="plotting:ChartMarkerBase">
      <Path x:Name="PART_Path" Stretch="Fill" Fill="{TemplateBinding Background}"/>
    </ControlTemplate>
  </Setter>
</Style>)";

/// 1,000 new markers until they are painted.
void BM_Markers(benchmark::State& state, std::string_view look) {
    // Comes before Build, since the markup names a plotting type.
    RegisterTypes();
    auto style = base::As<platform::Style>(platform::Markup::Build(look));
    platform::HeadlessHost host({1000, 600});
    auto canvas = Make<ChartCanvasBase>();
    host.SetContent(canvas);
    for (auto _ : state) {
        // Counts in the time too: from the second pass on, 1,000 old markers go.
        canvas->Children().Clear();
        for (int i = 0; i < 1000; ++i) {
            auto marker = Make<ChartMarkerBase>();
            marker->SetStyle(style);
            ChartCanvasBase::SetX(*marker, i);
            // Spreads the markers over the height: number 17 stands at 629 % 600 = 29.
            ChartCanvasBase::SetY(*marker, i * 37 % 600);
            canvas->Children().Add(marker);
        }
        host.RunTurn();
    }
}
BENCHMARK_CAPTURE(BM_Markers, drawn by themselves, OwnLook)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Markers, with a template, TemplateLook)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::plotting
