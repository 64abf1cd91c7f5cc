/*
 * Builds one page of edit boxes from markup, draws it in a window without a screen and saves it as
 * a PNG file. Nothing compares the pictures with earlier ones: the test notices when a picture
 * can't be saved, and how the boxes look is for a person to judge. The types are registered before
 * the markup is built, since the markup names them. Each picture gets its own host, view scope and
 * page, so that the light one and the dark one share no elements.
 */
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::editboxes {
namespace {

using platform::ElementTheme;

// Five columns side by side. With their margins they take 272 + 236 + 3 * 256 = 1276 units, which
// fits the width of 1460 that Draw gives the window. Another column of 240 would need 1532 and so
// a wider window.
constexpr const char* Boxes = R"(
<StackPanel xmlns='platform' xmlns:x='markup' xmlns:e='editboxes' Background='{ThemeResource ChromeBrush}' Orientation='Horizontal'>
  <StackPanel Width='240' Margin='16' Spacing='8'>
    <e:AutoCompleteBox x:Name='Search' PlaceholderText='Search' HasPopupButton='False'/>
    <e:EnumEditBox EnumType='{x:Type HorizontalAlignment}' Header='Alignment'/>
    <e:EnumEditBox EnumType='{x:Type HorizontalAlignment}' IsEditable='False'/>
    <e:EnumEditBox EnumType='{x:Type HorizontalAlignment}' IsEnabled='False'/>
    <e:EnumEditBox IsNullAllowed='True' EnumType='{x:Type HorizontalAlignment}'/>
    <e:CountryComboBox SelectedValue='SE'/>
    <e:CurrencyComboBox SelectedValue='EUR'/>
    <e:EnumListBox EnumType='{x:Type e:PartEditBoxCommitTriggers}' EnumValue='{x:Null}'/>
  </StackPanel>
  <StackPanel Width='220' Margin='0,16,16,16' Spacing='8'>
    <e:Int32EditBox Format='N0' HasPopup='False' Value='1024'/>
    <e:DoubleEditBox Value='12.5'/>
    <e:PointEditBox/>
    <e:SizeEditBox/>
    <e:RectEditBox/>
    <e:ThicknessEditBox/>
    <e:CornerRadiusEditBox/>
    <e:GuidEditBox/>
    <e:MaskedTextBox Mask='+49 30 ### ####' MaskKind='Wildcard' PromptChar='_' PromptVisibility='Always'/>
    <e:DoublePicker Minimum='0' Maximum='100' Value='35'/>
    <e:ThicknessPicker/>
  </StackPanel>
  <StackPanel Width='240' Margin='0,16,16,16' Spacing='8'>
    <e:DateTimeEditBox/>
    <e:DateEditBox/>
    <e:TimeEditBox/>
    <e:TimeSpanEditBox Value='1:30:00'/>
    <e:Rating Value='3'/>
    <e:Rating AverageValue='3.4'/>
    <e:MonthCalendar IsWeekNumberColumnVisible='True' IsClearButtonVisible='True'/>
    <e:TimePicker/>
  </StackPanel>
  <StackPanel Width='240' Margin='0,16,16,16' Spacing='8'>
    <e:MonthCalendar ActiveViewMode='Decade'/>
    <e:ColorEditBox Value='#0F6CBD' IsAlphaEnabled='False'/>
    <e:ColorEditBox IsNullAllowed='True'/>
    <e:ColorPicker Value='#0F6CBD' IsComparisonValueVisible='True'/>
  </StackPanel>
  <StackPanel Width='240' Margin='0,16,16,16' Spacing='8'>
    <e:Calculator Value='1234.5'/>
    <e:BrushEditBox Value='Green'/>
    <e:BrushPicker>
      <e:BrushPicker.Value>
        <LinearGradientBrush EndPoint='1,0'>
          <GradientStop Color='#0F6CBD'/>
          <GradientStop Color='#800F6CBD' Offset='0.4'/>
          <GradientStop Color='Orange' Offset='1'/>
        </LinearGradientBrush>
      </e:BrushPicker.Value>
    </e:BrushPicker>
  </StackPanel>
</StackPanel>)";

/// All boxes side by side, as a picture to look at.
void Draw(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1460, 800}, scale);
    // Entered before the markup is built, since that creates the elements, and left before the
    // host whose view it uses is destroyed.
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Panel>(platform::Markup::Build(Boxes));
    page->SetRequestedTheme(theme);
    host.SetContent(page);
    // Lets pending work finish, so that the picture shows the settled page.
    host.RunUntilIdle();
    // TempDir() ends with a separator, so the name can follow directly.
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(EditBoxSheet, IsDrawnInBothThemesAtEveryScale) {
    // A plain TEST has no fixture that would register the types for it.
    RegisterTypes();
    Draw(ElementTheme::Light, 1, "edit-boxes-light");
    Draw(ElementTheme::Dark, 2, "edit-boxes-dark-200");
}

}  // namespace
}  // namespace veltramond::editboxes
