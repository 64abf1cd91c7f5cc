/*
 * Exercises the markup reader from text to finished objects. Some tests build a tree directly.
 * Others wrap a few entries in a dictionary through Read, look one up by key and check the value
 * or the end of the exception's message, since an entry is made at look-up and not while reading.
 * The later tests check what can be found in a tree before layout, and how resources of a page,
 * the application and the theme combine. State shared across tests is the type registration, the
 * kept texts and the current application's resources.
 */
#include "veltramond/platform/markup/markup.h"

#include "veltramond/base/guid.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

constexpr const char* Open = "<ResourceDictionary xmlns='platform' xmlns:x='markup'>";

/// Entries between the tags of a dictionary.
Ref<ResourceDictionary> Read(const std::string& entries) {
    // Any test may run alone or after others, so this runs on each read and a repeated call has to
    // be harmless.
    RegisterTypes();
    // The vector moves its pointers when it grows, but the strings behind them stay put. Held by
    // value, a short string would take its characters along to a new address, and a dictionary
    // read earlier would look into freed memory.
    static std::vector<std::unique_ptr<std::string>> texts;  // markup reads on from them later
    texts.push_back(std::make_unique<std::string>(Open + entries + "</ResourceDictionary>"));
    auto dictionary = Make<ResourceDictionary>();
    // The text passed is the kept one, not the parameter, which is gone when entries are made
    // later. The file name given here comes back at the start of error messages.
    Markup::ReadResources(*texts.back(), u"test.xaml", *dictionary);
    return dictionary;
}

// One tree covers the ways to set a property: plain attributes, property elements such as
// Grid.ColumnDefinitions, an attached property, a markup extension and nested content.
TEST(Markup, BuildsATreeWithPropertiesOfAllKinds) {
    RegisterTypes();
    auto grid = As<Grid>(Markup::Build(R"(
        <Grid xmlns="platform" xmlns:x="markup" Background="#FF102030" Width="Auto">
            <Grid.ColumnDefinitions>
                <ColumnDefinition Width="2*"/>
                <ColumnDefinition Width="Auto"/>
            </Grid.ColumnDefinitions>
            <Border x:Name="Frame" Grid.Column="1" Margin="4,2" CornerRadius="3" HorizontalAlignment="Right">
                <Border.RenderTransform><RotateTransform Angle="90"/></Border.RenderTransform>
                <TextBlock Text="{Binding Name, ElementName=Frame}" FontWeight="SemiBold"/>
            </Border>
        </Grid>)"));
    ASSERT_TRUE(grid);
    // The markup spells out the alpha FF and FromRgb takes none, so the two are equal only because
    // FromRgb gives an opaque colour.
    EXPECT_EQ(As<SolidColorBrush>(grid->Background())->Color(), Color::FromRgb(0x102030));
    EXPECT_EQ(grid->ColumnDefinitions()[0]->Width(), GridLength::Star(2));
    auto border = As<Border>(grid->Children()[0]);
    // Grid.Column is written on the border but belongs to Grid, hence the static getter. Columns
    // count from 0, so 1 is the second one.
    EXPECT_EQ(Grid::GetColumn(*border), 1);
    // Two numbers mean the horizontal sides and then the vertical ones: "4,2" gives left 4, top 2,
    // right 4, bottom 2.
    EXPECT_EQ(border->Margin(), Thickness(4, 2, 4, 2));
    EXPECT_EQ(border->HorizontalAlignment(), HorizontalAlignment::Right);
    EXPECT_EQ(As<RotateTransform>(border->RenderTransform())->Angle(), 90);
    // x:Name also sets the Name property, which the binding reads from the border. No window or
    // layout comes between Build and this check, so the binding must have its value when Build
    // returns.
    EXPECT_EQ(As<TextBlock>(border->Child())->Text(), u"Frame");
    EXPECT_EQ(As<TextBlock>(border->Child())->FontWeight(), FontWeight::SemiBold);
}

// Ink refers to Blue, which stands after it. That works because entries are made when asked for,
// so their order in the dictionary doesn't matter here.
TEST(Markup, MakesAResourceAtItsFirstLookUpAndOnlyOnce) {
    auto resources = Read(R"(
        <SolidColorBrush x:Key="Ink" Color="{StaticResource Blue}"/>
        <Color x:Key="Blue">#0000FF</Color>
        <SolidColorBrush x:Key="Broken" Color="Bleu"/>
        <x:Double x:Key="Gap">4.5</x:Double>)");
    auto ink = (*resources)[u"Ink"].As<Ref<SolidColorBrush>>();
    EXPECT_EQ(ink->Color(), Color::FromRgb(0x0000FF));
    // Compares references and not colours: a second look-up has to return the very same brush.
    EXPECT_EQ((*resources)[u"Ink"].As<Ref<SolidColorBrush>>(), ink);
    EXPECT_EQ((*resources)[u"Gap"], Value(4.5));
    // Reading accepted this entry. Its wrong colour shows only now, and it did not disturb the
    // look-ups of its neighbours.
    EXPECT_THROW((*resources)[u"Broken"], base::MarkupException);
    // A missing key is a different error from a faulty entry, so callers can tell them apart by
    // type.
    EXPECT_THROW((*resources)[u"None"], base::KeyNotFoundException);
}

TEST(Markup, ReadsValuesOfEveryKind) {
    using namespace std::chrono_literals;
    // The last three entries are well formed but hold impossible values: a negative width, a day
    // that February lacks and a bare number as a time span. The braces around the Guid must not
    // make it a markup extension.
    auto resources = Read(R"(
        <x:Int64 x:Key="Int64">-9007199254740993</x:Int64>
        <x:Single x:Key="Single">1.5</x:Single>
        <x:Char x:Key="Char">é</x:Char>
        <Size x:Key="Size">3,4</Size>
        <Rect x:Key="Rect">-1 2 3 4</Rect>
        <x:Guid x:Key="Guid">{00112233-4455-6677-8899-AABBCCDDEEFF}</x:Guid>
        <x:TimeSpan x:Key="TimeSpan">1:30</x:TimeSpan>
        <x:DateTime x:Key="Day">2026-12-23</x:DateTime>
        <x:DateTime x:Key="Moment">2026-12-23T06:58:30.25Z</x:DateTime>
        <Border x:Key="Type" Tag="{x:Type HorizontalAlignment}"/>
        <Size x:Key="Negative">-1,4</Size>
        <x:DateTime x:Key="No day">2026-02-30</x:DateTime>
        <x:TimeSpan x:Key="No time">90</x:TimeSpan>)");
    // The Int64 is one beyond the range in which a double holds every integer. Read by way of a
    // double it would end in 992 instead of 993. "1:30" is hours and minutes, so 90 minutes, and
    // the fraction ".25" of a second is 250 ms.
    const std::pair<const char16_t*, Value> expected[] = {
        {u"Int64", int64_t(-9007199254740993)},
        {u"Single", 1.5f},
        {u"Char", u'é'},
        {u"Size", Size(3, 4)},
        {u"Rect", Rect(-1, 2, 3, 4)},
        {u"Guid", *base::Guid::Parse(u"00112233445566778899aabbccddeeff")},
        {u"TimeSpan", TimeSpan(90min)},
        {u"Day", base::DateTime(2026, 12, 23)},
        {u"Moment", base::DateTime(2026, 12, 23, 6h + 58min + 30s + 250ms)},
    };
    for (const auto& [key, value] : expected) EXPECT_EQ((*resources)[key], value) << base::ToUtf8(key);
    // x:Type yields a pointer to the type's description, and Tag keeps it as it is. The type need
    // not be an element.
    EXPECT_EQ((*resources)[u"Type"].As<Ref<Border>>()->Tag(), Value(&base::TypeOf<HorizontalAlignment>()));
    for (auto wrong : {u"Negative", u"No day", u"No time"}) {
        EXPECT_THROW((*resources)[wrong], base::MarkupException) << base::ToUtf8(wrong);
    }
}

// Each entry breaks one rule. The message has to give the place as well as the cause, so both are
// checked.
TEST(Markup, NamesFileLineAndWhatWasExpected) {
    // The message is only the ending of the full text. File, line and column come before it and
    // are checked apart.
    struct Case {
        const char* entry;
        const char16_t* message;
    };
    // The key x is needed on each entry because the loop looks it up, and one case refers to x
    // from within x to close a circle. A second child gives the same message whether it is written
    // as content or inside Border.Child.
    const Case cases[] = {
        {"<Bordr x:Key='x'/>", u"The library \"platform\" has no class \"Bordr\"."},
        {"<Chart x:Key='x' xmlns='charts'/>",
         u"The library \"charts\" has no class \"Chart\". Is the program linked with it?"},
        {"<Border x:Key='x' Widht='1'/>", u"Border has no property \"Widht\"."},
        {"<Border x:Key='x' Width='wide'/>", u"A number was expected in place of \"wide\"."},
        {"<Border x:Key='x' Visibility='Hidden'/>", u"\"Hidden\" is no Visibility."},
        {"<Border x:Key='x' Background='{StaticResource None}'/>", u"There is no resource \"None\"."},
        {"<Border x:Key='x' Background='{ThemeResource None}'/>", u"The theme has no resource \"None\"."},
        {"<Border x:Key='x' Background='{StaticResource x}'/>", u"The resource \"x\" needs itself."},
        {"<Border x:Key='x' Width='{TemplateBinding Width}'/>",
         u"A {TemplateBinding} belongs in the template of a control."},
        {"<Border x:Key='x' Width='{Binding A, Wrong=1}'/>", u"A {Binding} has no \"Wrong\"."},
        {"<Border x:Key='x' Width='{Binding A'/>", u"\"}\" was expected at the end of \"{Binding A\"."},
        {"<Border x:Key='x'>text</Border>", u"An element was expected in place of this text."},
        {"<Border x:Key='x'><RotateTransform/></Border>", u"A value of type RotateTransform is no UIElement."},
        {"<Border x:Key='x'><Button/><Button/></Border>",
         u"\"Child\" has its value already: a Border has room for one only."},
        {"<Border x:Key='x'><Border.Child><Button/><Button/></Border.Child></Border>",
         u"\"Child\" has its value already: a Border has room for one only."},
        {"<Button x:Key='x' Content='a'><Border/></Button>",
         u"\"Content\" has its value already: a Button has room for one only."},
        {"<Border x:Key='x'><Border.Child Width='1'/></Border>", u"Border.Child has no attribute \"Width\"."},
        {"<Border x:Key='x' Width='{Binding Width, ElementName=None}'/>", u"There is no element \"None\"."},
        {"<Border x:Key='x'><x:Null>text</x:Null></Border>", u"An element was expected in place of this text."},
        {"<TextBlock x:Key='x'><Bold><InlineUIContainer><Button/></InlineUIContainer></Bold></TextBlock>",
         u"Only a RichTextBlock shows elements in its text."},
        {"<ResourceDictionary x:Key='x' Source='other.xaml'/>", u"ResourceDictionary has no attribute \"Source\"."},
        {"<Style x:Key='x' TargetType='Border' BasedOnn='Other'/>", u"Style has no attribute \"BasedOnn\"."},
        {"<Style x:Key='x' TargetType='Border'><Setter Property='Width' Value='1'><x:Double>2</x:Double></Setter></Style>",
         u"The setter has a value already."},
        {"<Style x:Key='x' TargetType='Border'><Setter Property='Padding' Value='1,2,3'/></Style>",
         u"One, two or four numbers was expected in place of \"1,2,3\"."},
        {"<ControlTemplate x:Key='x' TargetType='Control'><Border x:Name='A'>"
         "<VisualStateManager.VisualStateGroups><VisualStateGroup x:Name='G'><VisualState x:Name='S'>"
         "<Setter Target='B.Width' Value='1'/></VisualState></VisualStateGroup></VisualStateManager.VisualStateGroups>"
         "</Border></ControlTemplate>",
         u"The template has no part \"B\"."},
    };
    for (const auto& [entry, message] : cases) {
        auto resources = Read("\n" + std::string(entry));
        try {
            // Makes the entry, which is where the exception is expected.
            resources->Find(u"x");
            // Reached only if nothing was thrown. It records the entry and lets the remaining
            // cases run.
            ADD_FAILURE() << entry;
        } catch (const base::MarkupException& exception) {
            // The column is left open, so changes in where an error points within its line don't
            // break the test.
            EXPECT_TRUE(exception.Message().starts_with(u"test.xaml, line 2, column ")) << exception.what();
            EXPECT_TRUE(exception.Message().ends_with(message)) << exception.what();
        }
    }
}

// Each entry holds something that means nothing to this reader or looks like a refused case: a
// data type that isn't registered here, an Ignorable prefix that is never declared, a nested
// dictionary without Source, and a Hyperlink in a plain TextBlock.
TEST(Markup, TakesWhatIsForOtherReadersOfTheFile) {
    const char* entries[] = {
        "<x:String x:Key='x' xml:space='preserve'> a </x:String>",
        "<DataTemplate x:Key='x' DataType='Town'><TextBlock/></DataTemplate>",
        "<ResourceDictionary x:Key='x' xmlns:mc='compatibility' mc:Ignorable='d'/>",
        "<TextBlock x:Key='x'><Hyperlink><Run Text='there'/></Hyperlink></TextBlock>",
    };
    // The inner check wants a value for the key, the outer one that neither reading nor making it
    // throws.
    for (const char* entry : entries) EXPECT_NO_THROW(EXPECT_TRUE(Read(entry)->Find(u"x"))) << entry;
}

TEST(Markup, FindsByNameWhatNobodyHasLaidOut) {
    auto page = Markup::Build<ContentControl>(
        "<ContentControl xmlns='platform' xmlns:x='markup'><Border><TextBlock x:Name='Text'/></Border></ContentControl>");
    EXPECT_TRUE(Markup::FindName<TextBlock>(*page, u"Text"));
    // The name exists but belongs to a TextBlock. Asking for another type gives null and no
    // exception.
    EXPECT_EQ(Markup::FindName<Border>(*page, u"Text"), nullptr);
}

TEST(Markup, MakesTreesWhoseInnerControlsAreFoundBeforeAnyLayout) {
    auto page = Markup::Build<StackPanel>(R"(<StackPanel xmlns="platform">
        <ContentControl><Border><ContentControl><TextBlock Text="first"/></ContentControl></Border></ContentControl>
        <ListBox><ListBoxItem><TextBlock Text="second"/></ListBoxItem><ListBoxItem Content="third"/></ListBox>
        </StackPanel>)");
    // Searches afresh on each call, because the tree grows between the checks.
    auto texts = [&] { return VisualTreeHelper::GetAllDescendants<TextBlock>(*page); };
    // Only the two text blocks written in the markup exist so far. The item with Content="third"
    // has a plain string and no element for it yet.
    ASSERT_EQ(texts().size(), 2u);
    // Descendants come in the order of the markup, so index 1 is the one in the list.
    EXPECT_EQ(texts()[1]->Text(), u"second");
    HeadlessHost host;
    host.SetContent(page);
    EXPECT_EQ(texts().size(), 3u) << "each once, and the one that the last item makes";
}

/// The application's resources, until the test ends.
class ApplicationResources : public testing::Test {
protected:
    // Runs after a failed test too. Without it the resources would stay with the application and
    // colour the tests that follow in the same process.
    ~ApplicationResources() override { Application::Current().SetResources(nullptr); }
    static void Set(const std::string& entries) { Application::Current().SetResources(Read(entries)); }
    static Color ColorOf(const Ref<Brush>& brush) { return As<SolidColorBrush>(brush)->Color(); }
};

// Each key is asked for once as StaticResource and once as ThemeResource, and both have to find
// the same brush.
TEST_F(ApplicationResources, AreFoundFromPagesBesideTheirOwn) {
    Set("<SolidColorBrush x:Key='Shared' Color='#112233'/><SolidColorBrush x:Key='Both' Color='#112233'/>");
    auto page = Markup::Build<StackPanel>(R"(
        <StackPanel xmlns="platform" xmlns:x="markup">
            <StackPanel.Resources>
                <SolidColorBrush x:Key="Own" Color="#445566"/>
                <SolidColorBrush x:Key="Both" Color="#445566"/>
            </StackPanel.Resources>
            <Border Background="{StaticResource Shared}"/><Border Background="{ThemeResource Shared}"/>
            <Border Background="{StaticResource Own}"/><Border Background="{ThemeResource Own}"/>
            <Border Background="{StaticResource Both}"/><Border Background="{ThemeResource Both}"/>
        </StackPanel>)");
    // Borders 0 and 1 use Shared, which only the application has. Borders 2 to 5 use Own and Both,
    // and for Both the page's brush wins over the application's because it is nearer.
    for (int i = 0; i < 6; ++i) {
        EXPECT_EQ(ColorOf(As<Border>(page->Children()[i])->Background()), Color::FromArgb(i < 2 ? 0xFF112233 : 0xFF445566))
            << i;
    }
}

TEST_F(ApplicationResources, ReachControlsOfBothThemesAndLeaveTheRestOfTheirLooks) {
    // Returns the panel along with the button, so the element that carries the requested theme
    // lives as long as the button is checked.
    auto make = [](ElementTheme theme) {
        auto panel = Make<StackPanel>();
        panel->SetRequestedTheme(theme);
        auto button = Make<Button>();
        panel->Children().Add(button);
        return std::pair(panel, button);
    };
    auto accentOf = [](const auto& button) { return ColorOf(button->Background()); };
    // Uses the light theme once before the resources change. If its looks were kept from this use,
    // the light button made below would miss the new brush and size.
    make(ElementTheme::Light);
    Set("<SolidColorBrush x:Key='ControlBrush' Color='#112233'/>"
        "<Style TargetType='Button'><Setter Property='FontSize' Value='31'/></Style>");
    for (auto theme : {ElementTheme::Light, ElementTheme::Dark}) {
        auto [panel, button] = make(theme);
        EXPECT_EQ(button->FontSize(), 31);
        // The application's style sets nothing but FontSize. The template still has to come from
        // the theme, so the two styles must add up rather than replace one another.
        EXPECT_NE(button->Template(), nullptr);
        // No style here mentions ControlBrush. It reaches the button because the theme's own look
        // takes the background by that key, in both themes.
        EXPECT_EQ(accentOf(button), Color::FromArgb(0xFF112233));
    }
}

}  // namespace
}  // namespace veltramond::platform
