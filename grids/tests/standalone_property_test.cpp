/*
 * Tests a property grid whose properties are written in markup instead of being derived from an
 * object. The fixture builds the grid, gives it the options object as data context and puts it
 * into the host, so Gap holds a value of its own while IsOn and Title are bound both ways to that
 * object. The tests drive the editors with clicks and keys, and compare the model, the object and
 * the editor.
 */
#include "grids/tests/property_grid_fixture.h"
#include "platform/controls/text_box.h"
#include "platform/controls/toggle_button.h"
#include "platform/markup/markup.h"

namespace veltramond::grids {
namespace {

/// Properties that a page declares, of no object or bound to one.
class StandaloneProperties : public Grid {
protected:
    StandaloneProperties() {
        grid = base::As<PropertyGrid>(platform::Markup::Build(R"(
            <PropertyGrid xmlns="grids" xmlns:x="markup" IsCategorized="False">
                <PropertyGrid.Properties>
                    <PropertyModel Name="Gap" ValueType="{x:Type x:Double}" Value="4.5" CanResetValue="True" DefaultValue="1"/>
                    <PropertyModel Name="IsOn" DisplayName="Is on" Value="{Binding IsOn, Mode=TwoWay}"/>
                    <PropertyModel Name="Title" Value="{Binding Title, Mode=TwoWay}" ValueTemplateKind="ImmediateString"/>
                </PropertyGrid.Properties>
            </PropertyGrid>)"));
        grid->SetDataContext(options);
        host.SetContent(grid);
        host.RunUntilIdle();
    }
};

TEST_F(StandaloneProperties, AreEditedLikeOthers) {
    EXPECT_EQ(Rows(), "Gap|Is on|Title");
    // Setting up two-way bindings must read from the object without writing back to it.
    EXPECT_EQ(options->writes, 0);
    EXPECT_EQ(Model(u"Gap")->Value(), Value(4.5));
    grid->SetSelectedItem(Model(u"Gap"));
    auto gap = Editor<platform::TextBox>(u"Gap");
    host.Click(*gap);
    gap->SelectAll();
    host.Type(u"7");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(Model(u"Gap")->Value(), Value(7.0));

    host.Click(*Editor<platform::CheckBox>(u"IsOn"));
    EXPECT_FALSE(options->IsOn());
    options->SetIsOn(true);
    host.RunUntilIdle();
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), true) << "the row follows the object";
    host.Click(*Editor<platform::TextBox>(u"Title"));
    host.Type(u"x");
    EXPECT_NE(options->Title().find(u'x'), std::u16string::npos) << "with each letter";
}

TEST_F(StandaloneProperties, KeepWhatAListenerRefuses) {
    // Counted before the click, so that the comparison below sees just what the refused edit would
    // have written.
    int writes = options->writes;
    auto refusing = grid->PropertyValueChanging().Subscribe([](auto&, auto& change) { change.cancel = true; });
    host.Click(*Editor<platform::CheckBox>(u"IsOn"));
    EXPECT_TRUE(options->IsOn());
    EXPECT_EQ(options->writes, writes);
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), true);
    options->SetIsOn(false);
    host.RunUntilIdle();
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), false) << "what the object does itself is no question";
    // A value set in code passes the listener too. Gap has no object behind it, and so keeps the
    // 4.5 of the markup.
    Model(u"Gap")->SetValueAsString(u"9");
    EXPECT_EQ(Model(u"Gap")->Value(), Value(4.5));
}

}  // namespace
}  // namespace veltramond::grids
