/*
 * Renders one page of controls from markup and saves it as a picture for each pair of theme and
 * scale. Page holds the markup, Draw builds it in a headless host and pushes some controls into
 * looks that otherwise depend on input, and the test calls Draw four times. The one expectation is
 * that the picture could be saved, so a control that looks wrong does not fail here; someone has
 * to look at the pictures. The type registration has to come before the first Draw, because the
 * markup refers to the ui controls by name.
 */
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/controls/advanced_text_block.h"
#include "veltramond/ui/controls/app_bar_hint.h"
#include "veltramond/ui/controls/circular_thumb.h"
#include "veltramond/ui/controls/editable_content_control.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::ElementTheme;

// Colours come from ThemeResource, so the same text serves the light and the dark pictures. The
// Label style gives the first text of each row a width of 112, and with the spacing of 16 the
// controls in each row begin at 128. Draw looks up the elements that carry a Name and uses them
// without a null test, so a name has to be changed in both places.
constexpr std::string_view Page = R"(
<Grid xmlns="platform" xmlns:ui="ui" Background="{ThemeResource PageBrush}" Control.Foreground="{ThemeResource TextBrush}">
  <Grid.Resources>
    <Style x:Key="Label" TargetType="TextBlock" xmlns:x="markup">
      <Setter Property="Width" Value="112"/>
      <Setter Property="Foreground" Value="{ThemeResource SecondaryTextBrush}"/>
      <Setter Property="VerticalAlignment" Value="Center"/>
    </Style>
    <Style x:Key="Row" TargetType="StackPanel" xmlns:x="markup">
      <Setter Property="Orientation" Value="Horizontal"/>
      <Setter Property="Spacing" Value="16"/>
    </Style>
  </Grid.Resources>
  <StackPanel Margin="24" Spacing="16">
    <StackPanel Style="{StaticResource Row}">
      <TextBlock Style="{StaticResource Label}" Text="Texts"/>
      <ui:AdvancedTextBlock Name="Highlighted" Text="DocumentFile" VerticalAlignment="Center"/>
      <ui:AdvancedTextBlock Width="96" TextTrimming="CharacterEllipsis" Text="A text that is cut off" VerticalAlignment="Center"/>
      <ui:EditableContentControl Content="main.cpp" Width="96"/>
      <ui:EditableContentControl Name="Edited" Content="main.cpp" Width="96"/>
      <Border Width="128" BorderBrush="{ThemeResource InputBorderBrush}" BorderThickness="1" CornerRadius="4" Padding="6,3">
        <ui:EmbeddedTextBox PlaceholderText="Search"/>
      </Border>
      <ui:AppBarHint Content="Hint" Padding="8,4" VerticalAlignment="Center"/>
      <ui:AppBarHint Name="PointedAt" Content="Hint" Padding="8,4" VerticalAlignment="Center"/>
    </StackPanel>
    <StackPanel Style="{StaticResource Row}">
      <TextBlock Style="{StaticResource Label}" Text="Lists and panels"/>
      <ui:HorizontalListBox SelectedIndex="1" VerticalAlignment="Center">
        <TextBlock Text="Left"/><TextBlock Text="Centre"/><TextBlock Text="Right"/>
      </ui:HorizontalListBox>
      <ui:UniformGrid Columns="3" Width="120" VerticalAlignment="Center">
        <TextBlock Text="7"/><TextBlock Text="8"/><TextBlock Text="9"/><TextBlock Text="4"/><TextBlock Text="5"/>
      </ui:UniformGrid>
      <ui:WrapPanel Width="120" VerticalAlignment="Center">
        <TextBlock Text="One line "/><TextBlock Text="after "/><TextBlock Text="the other "/>
      </ui:WrapPanel>
      <ui:OrientedContainer VerticalAlignment="Center"><TextBlock Text="Upright"/></ui:OrientedContainer>
      <ui:OrientedContainer IsHorizontal="False" VerticalAlignment="Center"><TextBlock Text="Turned"/></ui:OrientedContainer>
    </StackPanel>
    <StackPanel Style="{StaticResource Row}">
      <TextBlock Style="{StaticResource Label}" Text="Rings"/>
      <ui:RadialSlider Radius="32" Maximum="360" Value="60"/>
      <ui:RadialSlider Radius="32" Maximum="360" Value="200" IsEnabled="False"/>
      <ui:CircularThumb Name="Normal" VerticalAlignment="Center"/>
      <ui:CircularThumb Name="Pressed" VerticalAlignment="Center"/>
      <ui:CircularThumb Name="Focused" VerticalAlignment="Center"/>
      <ui:CircularThumb Name="Disabled" IsEnabled="False" VerticalAlignment="Center"/>
      <ui:RingSlice Radius="16" StartAngle="30" EndAngle="200" Stroke="{ThemeResource AccentBrush}"
                    StrokeThickness="4" VerticalAlignment="Center"/>
      <ui:RingSpinner Width="32" Height="32" IsSpinning="True" VerticalAlignment="Center"/>
      <ui:ContentTransitionPreview VerticalAlignment="Center">
        <ui:ContentTransitionPreview.Transition><ui:FadeContentTransition/></ui:ContentTransitionPreview.Transition>
      </ui:ContentTransitionPreview>
    </StackPanel>
    <StackPanel Style="{StaticResource Row}">
      <TextBlock Style="{StaticResource Label}" Text="Shapes"/>
      <ui:SemiEllipse Width="48" Height="24" Stroke="{ThemeResource AccentBrush}" StrokeThickness="2"/>
      <ui:SemiEllipse Width="24" Height="32" ApexSide="Right" IsClosed="True" Stroke="{ThemeResource AccentBrush}"/>
      <ui:Triangle Width="32" Height="24" Fill="{ThemeResource AccentBrush}"/>
      <ui:Triangle Width="32" Height="24" ApexSide="Bottom" IsClosed="True" Stroke="{ThemeResource TextBrush}"/>
      <ui:Wave Width="96" Height="12" ApexCount="6" Fill="{ThemeResource AccentBrush}"/>
      <ui:Wave Width="96" Height="12" ApexCount="6" IsInverted="True" Fill="{ThemeResource AccentBrush}"/>
      <ui:ZigZag Width="96" Height="12" ApexCount="8" ApexSide="Bottom" Fill="{ThemeResource TextBrush}"/>
      <ui:ZigZag Width="12" Height="32" ApexCount="4" ApexSide="Left" Fill="{ThemeResource TextBrush}"/>
    </StackPanel>
  </StackPanel>
</Grid>)";

// The name becomes the file name in the test's temporary folder, so two calls with the same name
// would write to the same path. The scope is declared after the host and so ends before it.
void Draw(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1000, 320}, scale);
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Grid>(platform::Markup::Build(Page));
    page->SetRequestedTheme(theme);
    host.SetContent(page);

    // Offers just the platform::Control descendants to the comparison, so a Name on an element of
    // another type would give null.
    auto find = [&](std::u16string_view wanted) {
        return VisualTreeHelperExtended::GetDescendant<platform::Control>(
            *page, [&](const platform::Control& control) { return control.Name() == wanted; });
    };
    // The thumbs are named after the state they show, so one string serves both as name and as
    // state. The last argument turns transitions off, which puts the final look in the picture.
    for (const auto* state : {u"Normal", u"Pressed", u"Focused", u"Disabled"}) {
        platform::VisualStateManager::GoToState(*find(state), state, false);
    }
    // Here the name and the state differ; the hint before it in the row stays untouched for
    // comparison.
    platform::VisualStateManager::GoToState(*find(u"PointedAt"), u"PointerOver", false);
    // The pairs are start and length: in DocumentFile, 0 and 3 mark Doc, 8 and 4 mark File.
    base::As<AdvancedTextBlock>(find(u"Highlighted"))->SetCaptures({{0, 3}, {8, 4}});
    base::As<EditableContentControl>(find(u"Edited"))->SetIsEditing(true);
    // A fixed step of time before the picture lets running animations, such as the spinning ring,
    // leave their first frame.
    host.Advance(std::chrono::milliseconds(300));
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(ControlSheet, IsDrawnInBothThemesAtEveryScale) {
    RegisterTypes();
    Draw(ElementTheme::Light, 1, "ui-light");
    Draw(ElementTheme::Dark, 1, "ui-dark");
    Draw(ElementTheme::Light, 2, "ui-light-200");
    Draw(ElementTheme::Dark, 2, "ui-dark-200");
}

}  // namespace
}  // namespace veltramond::ui
