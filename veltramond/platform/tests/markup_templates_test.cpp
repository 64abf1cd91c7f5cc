/*
 * Tests how styles, templates, bindings and visual states act together on one control. The fixture
 * reads a style from markup and sets it on the control, but the template in it is built only by
 * the first measure or by ApplyTemplate, so a test needs one of these before it can fetch a part
 * such as Frame. After that, several sources compete for the same properties of Frame: the
 * template, code, states and the overlays of animations. The tests change one source at a time and
 * check which value shows, and which one comes back when a source lets go.
 */
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/state_trigger.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

/// A control that shows its parts, and counts how often it gets a template.
class Panelled : public ContentControl {
    CLASS(Panelled, ContentControl)
public:
    // Opens the lookup of template parts to the tests. The result is null if the present template
    // has no part of that name, or if the part is of another type.
    template <class T>
    Ref<T> Part(std::u16string_view name) const {
        return GetTemplateChild<T>(name);
    }
    int applied = 0;

protected:
    void OnApplyTemplate() override {
        ++applied;
        // Templates without a Frame are applied too, so it may be missing. Where it exists, its
        // bound padding must already be that of the control at this moment.
        if (auto frame = Part<Border>(u"Frame")) {
            EXPECT_EQ(frame->Padding(), Padding()) << "bindings hold their values";
        }
    }
};

class WhenWide : public StateTriggerBase {
    CLASS(WhenWide, StateTriggerBase)
public:
    READ_ONLY_PROPERTY(double, Width)

private:
    // Exactly 100 does not count as wide. The trigger runs whenever its bound width changes and
    // starts out inactive, with a width of 0.
    void OnWidthChanged() { SetActive(Width() > 100); }
};
DEFINE_READ_ONLY_PROPERTY(WhenWide, Width, 0.0, Affects::Nothing, &WhenWide::OnWidthChanged)

class MarkupTemplates : public testing::Test {
protected:
    MarkupTemplates() {
        RegisterTypes();
        // Both types need their names before the resources are read, since the markup refers to
        // them through the prefix that stands for tests.
        base::Describe<Panelled>(u"tests").Maker();
        base::Describe<WhenWide>(u"tests").Maker();
        Markup::ReadResources(R"(
            <ResourceDictionary xmlns="platform" xmlns:x="markup" xmlns:t="tests">
                <Style x:Key="Plain" TargetType="t:Panelled">
                    <Setter Property="Width" Value="8"/>
                    <Setter Property="Padding" Value="2"/>
                    <Setter Property="Background" Value="{ThemeResource PageBrush}"/>
                    <Setter Property="Template">
                        <ControlTemplate TargetType="t:Panelled">
                            <Grid x:Name="Root">
                                <VisualStateManager.VisualStateGroups>
                                    <VisualStateGroup x:Name="Sizes">
                                        <VisualState x:Name="Small"/>
                                        <VisualState x:Name="Large">
                                            <Setter Target="Frame.Width" Value="50"/>
                                            <Setter Target="Frame.Background" Value="{ThemeResource AccentBrush}"/>
                                        </VisualState>
                                        <VisualState x:Name="Huge">
                                            <Setter Target="Frame.Width" Value="90"/>
                                            <Storyboard>
                                                <DoubleAnimation Storyboard.TargetName="Frame" Storyboard.TargetProperty="Opacity"
                                                                 To="0.5" Duration="0:0:0.2"/>
                                            </Storyboard>
                                        </VisualState>
                                    </VisualStateGroup>
                                    <VisualStateGroup x:Name="Triggered">
                                        <VisualState x:Name="Wide">
                                            <t:WhenWide Width="{Binding Width, RelativeSource=TemplatedParent}"/>
                                            <Setter Target="Frame.MinHeight" Value="7"/>
                                        </VisualState>
                                    </VisualStateGroup>
                                </VisualStateManager.VisualStateGroups>
                                <Border x:Name="Frame" Width="20" Padding="{TemplateBinding Padding}"
                                        Background="{TemplateBinding Background}">
                                    <ContentPresenter Content="{TemplateBinding Content}"/>
                                </Border>
                                <Popup><TextBlock x:Name="Hidden" Text="{Binding Name, RelativeSource=TemplatedParent}"/></Popup>
                            </Grid>
                        </ControlTemplate>
                    </Setter>
                </Style>
            </ResourceDictionary>)",
                              u"tests.xaml", *resources);
        control->SetStyle((*resources)[u"Plain"].As<Ref<const Style>>());
    }

    // Both members are made before the body of the constructor runs, so it can read into the one
    // and set the style on the other.
    Ref<ResourceDictionary> resources = Make<ResourceDictionary>();
    Ref<Panelled> control = Make<Panelled>();
};

TEST_F(MarkupTemplates, StylesCountOutsideOfAnyTree) {
    EXPECT_EQ(control->Width(), 8);
    // A value set by code beats the 8 of the style. Clearing it brings the style back, and without
    // a style the width is unset again.
    control->SetWidth(9);
    EXPECT_EQ(control->Width(), 9);
    control->ClearValue(FrameworkElement::WidthProperty());
    control->SetStyle(nullptr);
    EXPECT_TRUE(std::isnan(control->Width()));

    // This style sets only the height, so a width of 8 can come only from the style it is based
    // on.
    auto wide = Make<Style>(Panelled::StaticType(), std::vector<Setter>{{FrameworkElement::HeightProperty(), 5.0}},
                            (*resources)[u"Plain"].As<Ref<const Style>>());
    control->SetStyle(wide);
    EXPECT_EQ(control->Width(), 8) << "from the style that it is based on";
    EXPECT_EQ(control->Height(), 5);
    // A setter made in code is not converted as text in markup is: a string for a property that
    // holds a double is refused when the style is made.
    EXPECT_THROW(Make<Style>(Panelled::StaticType(), std::vector<Setter>{{FrameworkElement::HeightProperty(), u"5"}}),
                 base::ArgumentException);
}

TEST_F(MarkupTemplates, AreBuiltAtTheFirstMeasureOrOnDemand) {
    EXPECT_EQ(control->applied, 0);
    control->Measure({100, 100});
    EXPECT_EQ(control->applied, 1);
    // False means that there was nothing to build, as Measure had already done it.
    EXPECT_FALSE(control->ApplyTemplate());

    control->SetName(u"outer");
    EXPECT_EQ(control->Part<TextBlock>(u"Hidden")->Text(), u"outer") << "inside a closed popup too";
    EXPECT_EQ(control->Part<TextBlock>(u"Frame"), nullptr) << "it is a border";

    // Setting the template that is already in use must not build the parts again. A different one
    // replaces them on demand, and the old Frame can no longer be found.
    control->SetTemplate(control->Template());
    EXPECT_EQ(control->applied, 1);
    control->SetTemplate(Make<ControlTemplate>([](TemplateScope&) { return Make<Grid>(); }));
    EXPECT_TRUE(control->ApplyTemplate());
    EXPECT_EQ(control->Part<Border>(u"Frame"), nullptr);
}

TEST_F(MarkupTemplates, FollowTheControlUntilCodeDecides) {
    control->ApplyTemplate();
    auto frame = control->Part<Border>(u"Frame");
    control->SetPadding(Thickness(3));
    EXPECT_EQ(frame->Padding(), Thickness(3));
    // A value set directly on the part ends the template binding of that property, so the 5 given
    // to the control afterwards does not get through.
    frame->SetPadding(Thickness(4));
    control->SetPadding(Thickness(5));
    EXPECT_EQ(frame->Padding(), Thickness(4));

    // The background was never set on the part, so its binding still works: the control's theme
    // resource gets its dark colour, and the frame shows it with no new template.
    control->SetRequestedTheme(ElementTheme::Dark);
    EXPECT_EQ(As<SolidColorBrush>(frame->Background())->Color(), Color::FromRgb(0x1E2024));
}

class Half : public Object, public IValueConverter {
    CLASS(Half, Object)
public:
    Value Convert(const Value& value, const Type&, const Value& parameter, std::u16string_view) override {
        // The parameter must arrive whole, although it contains the same comma that separates the
        // arguments of the binding.
        EXPECT_EQ(parameter, Value(u"Left,Right"));
        return value.As<double>() / 2;
    }
    Value ConvertBack(const Value& value, const Type&, const Value&, std::u16string_view) override { return value; }
};

TEST_F(MarkupTemplates, TransferAsBindingsDo) {
    // Has to come before the markup is built, because a Half is made there as a resource.
    base::Describe<Half>(u"tests").Maker();
    control->SetTemplate(As<const ControlTemplate>(Markup::Build(R"(
        <ControlTemplate xmlns="platform" xmlns:x="markup" xmlns:t="tests" TargetType="t:Panelled">
            <StackPanel>
                <StackPanel.Resources><t:Half x:Key="Half"/></StackPanel.Resources>
                <TextBlock x:Name="Text" Text="{TemplateBinding Tag}" FontSize="{TemplateBinding Tag}"/>
                <TextBlock x:Name="Halved" Width="{TemplateBinding MinWidth, Converter={StaticResource Half},
                                                   ConverterParameter=Left,Right}"/>
            </StackPanel>
        </ControlTemplate>)")));
    ASSERT_TRUE(control->ApplyTemplate());
    auto text = control->Part<TextBlock>(u"Text");
    EXPECT_EQ(text->Text(), u"") << "null is no text";
    // One number goes to two types of target: it becomes the text 7 for Text and the double 7 for
    // FontSize.
    control->SetTag(7);
    EXPECT_EQ(text->Text(), u"7");
    EXPECT_EQ(text->FontSize(), 7);

    // What corrects a value once does not end the binding.
    auto limit = text->RegisterPropertyChangedCallback(TextBlock::FontSizeProperty(), [&](auto&, auto& property) {
        // Corrects the value from within its own change notification. The 50 is cut to 20, and the
        // 12 that follows must still arrive, which shows that the binding has outlived the
        // correction.
        if (text->FontSize() > 20) text->GetBindingExpression(property)->Correct(20.0);
    });
    for (int size : {50, 12}) {
        control->SetTag(size);
        EXPECT_EQ(text->FontSize(), std::min(size, 20));
    }

    // An animation that has ended holds its value.
    auto writer = DependencyObject::NewOverlayWriter();
    text->BeginOverlay(TextBlock::FontSizeProperty(), writer);
    text->SetOverlay(TextBlock::FontSizeProperty(), 9.0, writer);
    // Held rather than ended, the overlay keeps its 9 in front of the binding, so the 14 does not
    // show.
    text->HoldOverlay(TextBlock::FontSizeProperty(), writer);
    control->SetTag(14);
    EXPECT_EQ(text->FontSize(), 9);

    control->SetMinWidth(30);
    EXPECT_EQ(control->Part<TextBlock>(u"Halved")->Width(), 15);
}

TEST_F(MarkupTemplates, StatesMayLeadToAnotherStateOrTemplate) {
    control->ApplyTemplate();
    auto frame = control->Part<Border>(u"Frame");
    // The callback acts while a state is still being applied. Large sets the width to 50, which at
    // once calls for Small; Huge sets it to 90, which replaces the template that the state belongs
    // to.
    auto widened = frame->RegisterPropertyChangedCallback(FrameworkElement::WidthProperty(), [&](auto&, auto&) {
        if (frame->Width() == 50) VisualStateManager::GoToState(*control, u"Small", true);
        if (frame->Width() == 90) control->SetTemplate(Make<ControlTemplate>([](TemplateScope&) { return Make<Grid>(); }));
    });
    auto background = frame->Background();
    VisualStateManager::GoToState(*control, u"Large", true);
    // Small has won, so nothing of Large may be left behind, including the background that comes
    // after the width in its setters.
    EXPECT_EQ(frame->Width(), 20);
    EXPECT_EQ(frame->Background(), background);

    VisualStateManager::GoToState(*control, u"Huge", true);
    EXPECT_TRUE(control->ApplyTemplate());
    // The grid of the new template is the only child, so the old parts have gone although they
    // were replaced in the middle of a state change.
    EXPECT_EQ(control->VisualChildren().size(), 1);
    EXPECT_EQ(control->Part<Border>(u"Frame"), nullptr);
}

TEST_F(MarkupTemplates, StatesOfAGroupReplaceEachOther) {
    HeadlessHost host;
    ViewContext::Scope window(host.View());
    host.SetContent(control);
    auto frame = control->Part<Border>(u"Frame");
    auto background = frame->Background();
    // A name that no group knows changes nothing and is reported by the result.
    EXPECT_FALSE(VisualStateManager::GoToState(*control, u"Tiny", true));
    EXPECT_TRUE(VisualStateManager::GoToState(*control, u"Large", true));
    EXPECT_EQ(frame->Width(), 50);
    // The brush that the state sets is a theme resource, so it follows the theme while the state
    // is active. The theme is then put back, so that the background can be compared with the one
    // kept at the start.
    control->SetRequestedTheme(ElementTheme::Dark);
    EXPECT_EQ(As<SolidColorBrush>(frame->Background())->Color(), Color::FromRgb(0x2979C9));
    control->SetRequestedTheme(ElementTheme::Default);

    EXPECT_TRUE(VisualStateManager::GoToState(*control, u"Huge", true));
    // Huge sets the width itself but not the background, which therefore has to return to the
    // template's value. The opacity is still 1, as its animation has only begun; 300 ms are more
    // than the 0.2 s it takes.
    EXPECT_EQ(frame->Width(), 90);
    EXPECT_EQ(frame->Background(), background);
    EXPECT_EQ(frame->Opacity(), 1);
    host.Advance(300ms);
    EXPECT_EQ(frame->Opacity(), 0.5);

    // Leaving the state also takes back the opacity that the finished animation was holding.
    // Without transitions, the return to Huge has the final value at once and no time needs to
    // pass.
    VisualStateManager::GoToState(*control, u"Small", true);
    EXPECT_EQ(frame->Width(), 20);
    EXPECT_EQ(frame->Opacity(), 1);
    VisualStateManager::GoToState(*control, u"Huge", false);
    EXPECT_EQ(frame->Opacity(), 0.5) << "at once";

    EXPECT_EQ(frame->MinHeight(), 0);
    // No call to GoToState is needed here: the trigger sees the control's width pass 100 and
    // activates its state, and lets go again at 20.
    control->SetWidth(200);
    EXPECT_EQ(frame->MinHeight(), 7) << "a trigger has become active";
    control->SetWidth(20);
    EXPECT_EQ(frame->MinHeight(), 0);
}

TEST_F(MarkupTemplates, StatesOfOtherGroupsCountAgain) {
    control->ApplyTemplate();
    auto frame = control->Part<Border>(u"Frame");
    VisualStateManager::GoToState(*control, u"Large", false);
    control->SetWidth(200);  // wide
    // The value is stored but stays hidden, as the active state of the other group comes before
    // what code sets.
    frame->SetMinHeight(1);
    EXPECT_EQ(frame->MinHeight(), 7);
    auto writer = DependencyObject::NewOverlayWriter();
    // An overlay covers the 50 of the state, and ending it uncovers that value again.
    frame->BeginOverlay(FrameworkElement::WidthProperty(), writer);
    frame->SetOverlay(FrameworkElement::WidthProperty(), 60.0, writer);
    EXPECT_EQ(frame->Width(), 60);
    frame->EndOverlay(FrameworkElement::WidthProperty(), writer);
    EXPECT_EQ(frame->Width(), 50);
    // Taking the property without giving a value keeps what shows at the moment. The change to
    // Small therefore stays hidden until the overlay ends, and only then does the template's 20
    // appear.
    frame->BeginOverlay(FrameworkElement::WidthProperty(), writer);
    VisualStateManager::GoToState(*control, u"Small", false);
    EXPECT_EQ(frame->Width(), 50) << "the other one has it";
    frame->EndOverlay(FrameworkElement::WidthProperty(), writer);
    EXPECT_EQ(frame->Width(), 20);
}

TEST_F(MarkupTemplates, ContentMovesToThePresenterThatTakesIt) {
    auto shown = Make<TextBlock>();
    control->SetContent(shown);
    EXPECT_EQ(shown->VisualParent(), nullptr) << "the template presents it, and does not exist yet";
    control->ApplyTemplate();
    EXPECT_NE(shown->VisualParent(), nullptr);
    // The presenter becomes the visual parent only; Parent stays null.
    EXPECT_EQ(shown->Parent(), nullptr);

    // The same element becomes the content of a second control. Its presenter takes the element
    // over, and the first presenter, which is the child of Frame, must be left empty, as an
    // element has one visual parent at a time.
    auto other = Make<Panelled>();
    other->SetStyle(control->Style());
    other->SetContent(shown);
    other->ApplyTemplate();
    EXPECT_TRUE(control->Part<Border>(u"Frame")->Child()->VisualChildren().empty());
    other->SetContent(nullptr);
    EXPECT_EQ(shown->VisualParent(), nullptr);
}

TEST_F(MarkupTemplates, DieWithTheirControl) {
    control->ApplyTemplate();
    // The animated state is entered on purpose, so that bindings, a trigger and a storyboard all
    // exist when the last reference is dropped. If one of them owned the control, the two would
    // keep each other alive and the weak references would not expire.
    VisualStateManager::GoToState(*control, u"Huge", true);
    WeakRef<Border> frame = control->Part<Border>(u"Frame");
    WeakRef<Panelled> watched = control;
    control.reset();
    EXPECT_TRUE(watched.expired());
    EXPECT_TRUE(frame.expired());
}

}  // namespace
}  // namespace veltramond::platform
