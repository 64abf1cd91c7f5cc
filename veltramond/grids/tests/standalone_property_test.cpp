/*
 * Drives a property grid through its rendered editors and compares the rows, the models and the
 * edited object. The first fixture builds a grid from markup whose properties are declared by the
 * page, some with a value of their own and some bound to the data context. The later tests use the
 * plain grid fixture to change how rows come about: by value templates, by category editors that
 * join properties, and by a data factory. Changes reach the rows when the host runs until idle, so
 * tests do that before they look up rows and editors.
 */
#include "veltramond/grids/properties/property_model_filters.h"
#include "veltramond/grids/tests/property_grid_fixture.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::grids {
namespace {

/// Properties that a page declares, of no object or bound to one.
class StandaloneProperties : public Grid {
protected:
    // Replaces the grid of the base fixture. The data context gives the two bindings their source,
    // while Gap needs none: it holds 4.5 and names its type itself.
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
    // Bringing up two-way bindings must read the object without writing the same values back to
    // it.
    EXPECT_EQ(options->writes, 0);
    EXPECT_EQ(Model(u"Gap")->Value(), Value(4.5));
    grid->SetSelectedItem(Model(u"Gap"));
    auto gap = Editor<platform::TextBox>(u"Gap");
    host.Click(*gap);
    gap->SelectAll();
    host.Type(u"7");
    // An ordinary text editor hands over its text on Enter. The 7 becomes a Double, as the
    // declared ValueType asks.
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(Model(u"Gap")->Value(), Value(7.0));

    host.Click(*Editor<platform::CheckBox>(u"IsOn"));
    EXPECT_FALSE(options->IsOn());
    options->SetIsOn(true);
    host.RunUntilIdle();
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), true) << "the row follows the object";
    // Neither Enter nor a change of focus follows, so the x can reach the object only through the
    // immediate editor. Where the caret stands does not matter to the check.
    host.Click(*Editor<platform::TextBox>(u"Title"));
    host.Type(u"x");
    EXPECT_NE(options->Title().find(u'x'), std::u16string::npos) << "with each letter";
}

TEST_F(StandaloneProperties, LeaveTextAloneWhileItIsTyped) {
    auto zoom = Make<PropertyModel>(u"Zoom", Value(1.0), base::TypeOf<double>());
    zoom->SetValueTemplateKind(DefaultValueTemplateKind::ImmediateString);
    grid->Properties().Add(zoom);
    host.RunUntilIdle();
    auto box = Editor<platform::TextBox>(u"Zoom");
    host.Click(*box);
    box->SelectAll();
    // Several steps are no finished number, such as "-" and "-2.". After "-2.0" the value is -2,
    // and were the box rewritten from it, the remaining letters would give "-250" instead of
    // "-2.050".
    for (auto* letter : {u"-", u"2", u".", u"0", u"5", u"0"}) host.Type(letter);
    EXPECT_EQ(zoom->Value(), Value(-2.05));
    EXPECT_EQ(box->Text(), u"-2.050");
    // Once focus leaves the box, its text is formed anew from the value, which drops the last
    // zero.
    grid->Focus(platform::FocusState::Keyboard);
    EXPECT_EQ(box->Text(), u"-2.05");
}

TEST_F(StandaloneProperties, KeepWhatAListenerRefuses) {
    // Taken after the grid is set up, so the comparison below concerns the click alone.
    int writes = options->writes;
    // Turns down each change that the grid asks about. It stays subscribed to the end of the test,
    // so the later steps meet it too.
    auto refusing = grid->PropertyValueChanging().Subscribe([](auto&, auto& change) { change.cancel = true; });
    host.Click(*Editor<platform::CheckBox>(u"IsOn"));
    EXPECT_TRUE(options->IsOn());
    EXPECT_EQ(options->writes, writes);
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), true);
    // The listener still refuses, but a change that starts in the object is not put to it, so the
    // row has to follow.
    options->SetIsOn(false);
    host.RunUntilIdle();
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), false) << "what the object does itself is no question";
    // Setting a value from code asks the listener as an editor does, so Gap keeps its 4.5.
    Model(u"Gap")->SetValueAsString(u"9");
    EXPECT_EQ(Model(u"Gap")->Value(), Value(4.5));
}

TEST_F(StandaloneProperties, OfferObjectsByTheirNames) {
    auto small = Make<Options>(), wide = Make<Options>();
    small->SetTitle(u"small");
    small->SetTabSize(2);
    wide->SetTitle(u"wide");
    wide->SetTabSize(8);
    // Title is what the list shows and TabSize is what the property takes. The value 8 therefore
    // appears as "wide", though the text of the value stays "8".
    auto size = base::As<PropertyModel>(platform::Markup::Build(R"(
        <PropertyModel xmlns="grids" xmlns:x="markup" Name="Size" ValueType="{x:Type x:Int32}" Value="8"
                       StandardValuesDisplayMemberPath="Title" StandardValuesSelectedValuePath="TabSize"/>)"));
    size->SetStandardValues({small, wide}, true);
    grid->Properties().Add(size);
    host.RunUntilIdle();
    auto list = Editor<platform::ComboBox>(u"Size");
    EXPECT_EQ(list->SelectedItem(), Value(u"wide"));
    EXPECT_EQ(size->ValueAsString(), u"8");
    // Index 0 is the object titled "small", whose TabSize of 2 becomes the value.
    list->SetSelectedIndex(0);
    EXPECT_EQ(size->Value(), Value(2));
    // Cycling goes through the same objects: from 2 the next one is "wide", so the value is 8 and
    // the list follows.
    EXPECT_TRUE(size->CycleToNextStandardValue());
    EXPECT_EQ(size->Value(), Value(8));
    EXPECT_EQ(list->SelectedItem(), Value(u"wide"));
}

TEST_F(StandaloneProperties, TakeTheEditorsOfTheClassTheyName) {
    auto gap = base::As<PropertyModel>(Model(u"Gap"));
    // Matches by the class of the target and the name of the property. A standalone model has no
    // target, so the equal name alone gives no match.
    PropertyMatch ofOptions{.objectType = &Options::StaticType(), .propertyName = u"Gap"};
    EXPECT_EQ(ofOptions.GetMatchScore(*gap), PropertyMatch::NoMatchScore);
    // The base class is named because models have a SetValue of their own that takes just the
    // property's value.
    gap->DependencyObject::SetValue(PropertyModel::TargetTypeProperty(), &Options::StaticType());
    EXPECT_EQ(ofOptions.GetMatchScore(*gap), 1000);
    // Even with this property set, Target() stays empty, so the model still stands for no object.
    gap->DependencyObject::SetValue(PropertyModel::TargetProperty(), options);
    EXPECT_FALSE(gap->Target());
}

/// What a page says about the rows that it declares.
class Rules : public base::ObservableObject {
    CLASS(Rules, base::ObservableObject)
public:
    Ref<PropertyEditor> Editor() const { return editor; }
    void SetEditor(Ref<PropertyEditor> value) { SetProperty(editor, std::move(value), u"Editor"); }
    bool IsOpen() const { return isOpen; }
    void SetIsOpen(bool value) { SetProperty(isOpen, value, u"IsOpen"); }
    // Has no setter, and makes a new list on each call. The entries are texts that the Size
    // property has to turn into numbers.
    Ref<Texts> Sizes() const { return Make<Texts>(std::vector<std::u16string>{u"9", u"12"}); }

private:
    Ref<PropertyEditor> editor;
    bool isOpen = false;
};

TEST_F(StandaloneProperties, TakeTheirSettingsFromBindings) {
    // Bindings find these members by name, so the class is described before the markup that refers
    // to them is built.
    base::Describe<Rules>(u"tests")
        .Property(u"Editor", &Rules::Editor, &Rules::SetEditor)
        .Property(u"IsOpen", &Rules::IsOpen, &Rules::SetIsOpen)
        .Property(u"Sizes", &Rules::Sizes);
    // With display names left out of the comparison, the rows keep the order of their declaration.
    // By name, Flag would come first and Size last.
    grid = platform::Markup::Build<PropertyGrid>(R"(
        <PropertyGrid xmlns="grids" xmlns:x="markup" IsCategorized="False" PropertyExpandability="ForceSimple">
            <PropertyGrid.SortComparer><DataModelSortComparer CanCompareDisplayName="False"/></PropertyGrid.SortComparer>
            <PropertyGrid.Properties>
                <PropertyModel Name="Size" ValueType="{x:Type x:Int32}" StandardValuesAsStrings="{Binding Sizes}"/>
                <PropertyModel Name="Rules" Value="{Binding}" IsExpanded="{Binding IsOpen, Mode=TwoWay}"/>
                <PropertyModel Name="Flag" Value="text" ValuePropertyEditor="{Binding Editor}"/>
            </PropertyGrid.Properties>
        </PropertyGrid>)");
    // The grid is shown without a data context at first, so its bindings have no source until
    // SetDataContext below. Rows and editors have to catch up then, not just at their creation.
    host.SetContent(grid);
    host.RunUntilIdle();
    auto rules = Make<Rules>();
    grid->SetDataContext(rules);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Size|Rules|Flag") << "in their own order";
    // The texts "9" and "12" arrive as integers because the property declares Int32.
    EXPECT_EQ(Model(u"Size")->StandardValues(), (std::vector<Value>{9, 12}));
    EXPECT_TRUE(Editor<platform::ComboBox>(u"Size")) << "there was nothing to choose from at first";

    // The object opens the row through the binding, and the three properties of Rules appear
    // between it and Flag.
    rules->SetIsOpen(true);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Size|Rules|Editor|IsOpen|Sizes|Flag");
    host.Click(*Row(u"Rules")->GetNameCellControl());
    // Left on the name cell closes the row, and the two-way binding carries that back to the
    // object.
    host.PressKey(VirtualKey::Left);
    EXPECT_FALSE(rules->IsOpen());

    EXPECT_FALSE(Editor<platform::CheckBox>(u"Flag"));
    // Flag holds a text, so it has no check box by itself. The editor that arrives through the
    // binding overrides this and must replace an editor already on show.
    rules->SetEditor(Make<PropertyEditor>(PropertyMatch(), DefaultValueTemplateKind::Boolean));
    host.RunUntilIdle();
    EXPECT_TRUE(Editor<platform::CheckBox>(u"Flag"));
}

TEST_F(Grid, LetsTemplatesReadItsModels) {
    // The list box serves as a probe: each of its bound properties shows one thing that a template
    // can read from the model. IsEnabled is bound to the read-only state, so it is the read-only
    // grid that leaves the list enabled.
    grid->SetValueTemplate(platform::Markup::Build<platform::DataTemplate>(R"(
        <DataTemplate xmlns="platform" xmlns:grids="grids" xmlns:x="markup">
            <Grid>
                <Grid.Resources><grids:PropertyValueConverter x:Key="ToTarget"/></Grid.Resources>
                <ListBox Background="{Binding Value, Converter={StaticResource ToTarget}}" ItemsSource="{Binding StandardValues}"
                         IsEnabled="{Binding IsHostReadOnly}" Tag="{Binding IsSelected}"/>
            </Grid>
        </DataTemplate>)"));
    grid->SetIsReadOnly(true);
    Show({options});
    auto list = Editor<platform::ListBox>(u"Style");
    EXPECT_EQ(list->Items().Count(), 3);
    EXPECT_FALSE(list->Background()) << "a style is no brush";
    EXPECT_TRUE(list->IsEnabled());
    EXPECT_EQ(list->Tag(), Value(false));
    grid->SetSelectedItem(Model(u"Style"));
    // The same list box is asked again, so the binding must have followed the selection without
    // the row being built anew.
    EXPECT_EQ(list->Tag(), Value(true));
}

/// A category whose properties share a row, as a page declares it.
TEST_F(Grid, EditsPropertiesTogetherInOneRow) {
    // Children[0] and Children[1] follow the order of the CategoryEditorProperty entries, so the
    // first box edits Title and the second TabSize. Swapping the entries would swap the boxes.
    grid = base::As<PropertyGrid>(platform::Markup::Build(R"(
        <PropertyGrid xmlns="grids" xmlns:p="platform" AreInheritedPropertiesBrowsable="False">
            <PropertyGrid.CategoryEditors>
                <CategoryEditor Category="Text" DisplayName="Heading" Description="Both at once.">
                    <CategoryEditor.EditorTemplate>
                        <p:DataTemplate>
                            <p:StackPanel>
                                <p:TextBox Text="{Binding Children[0].ValueAsString, Mode=TwoWay}"/>
                                <p:TextBox Text="{Binding Children[1].ValueAsString, Mode=TwoWay}"/>
                            </p:StackPanel>
                        </p:DataTemplate>
                    </CategoryEditor.EditorTemplate>
                    <CategoryEditorProperty PropertyName="Title"/>
                    <CategoryEditorProperty PropertyName="TabSize"/>
                </CategoryEditor>
            </PropertyGrid.CategoryEditors>
        </PropertyGrid>)"));
    host.SetContent(grid);
    Show({options});
    // Title and TabSize have no rows of their own any more. Counting from 0 with Misc, Heading is
    // row 7, the index used below.
    EXPECT_EQ(Rows(), "Misc|Count|IsOn|Scale|Style|Words|Text|Heading");
    auto row = grid->ContainerFromIndex(7);
    auto boxes = VisualTreeHelper::GetAllDescendants<platform::TextBox>(*row);
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_EQ(boxes[0]->Text(), u"untitled");
    // A click into a box inside the row also selects the row, which brings its description into
    // the summary.
    host.Click(*boxes[0]);
    EXPECT_EQ(grid->SummaryText(), u"Both at once.");
    boxes[0]->SelectAll();
    host.Type(u"a b");
    // Moving to the second box hands over the text of the first. The second hands over its own
    // when the grid takes the focus.
    host.Click(*boxes[1]);
    boxes[1]->SelectAll();
    host.Type(u"8");
    grid->Focus(platform::FocusState::Keyboard);
    EXPECT_EQ(options->Title(), u"a b");
    EXPECT_EQ(options->TabSize(), 8);
    host.Click(*boxes[0]);
    host.PressKey(VirtualKey::End);
    // A row that took Space or the minus key for itself would leave the text short of "a b -".
    host.KeyDown(VirtualKey::Space, u" ");
    host.KeyDown(VirtualKey::Subtract, u"-");
    EXPECT_EQ(boxes[0]->Text(), u"a b -");
    // Escape drops the unfinished text and gives the focus to the row, not to the grid as a whole.
    host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(options->Title(), u"a b") << "given up";
    EXPECT_EQ(host.View().Focus().FocusedElement(), row);

    auto filter = Make<PropertyModelStringFilter>();
    // This is the display name of TabSize, one of the two joined properties. The Heading row has
    // to stay although its own name does not match.
    filter->SetValue(u"Tab size");
    grid->SetDataFilter(filter);
    grid->SetIsFilterActive(true);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Text|Heading") << "it shows what was searched for";
    // The filter has to be off again, since the indexes below count the full list of rows.
    grid->SetIsFilterActive(false);
    host.RunUntilIdle();

    // Assistive programs hear what each row is.
    auto typeOf = [&](int index) {
        auto peer = grid->ContainerFromIndex(index)->GetOrCreateAutomationPeer();
        return base::ToUtf8(peer->GetName() + u": " + peer->GetItemType());
    };
    EXPECT_EQ(typeOf(0), "Misc: Category");
    EXPECT_EQ(typeOf(1), "Count: Property");
    EXPECT_EQ(typeOf(7), "Heading: Category Editor");
}

/// Puts a category first, and leaves a property out.
class OwnFactory : public TypeReflectionFactory {
    CLASS(OwnFactory, TypeReflectionFactory)
protected:
    Ref<CategoryModel> CreateCategoryModel(const std::u16string& name, const DataFactoryRequest& request) override {
        auto category = TypeReflectionFactory::CreateCategoryModel(name, request);
        // Lower numbers come first, so Text with -1 precedes Misc with 0. The choice goes by the
        // category's name, which the new display name leaves alone.
        category->SetSortOrder(name == u"Text" ? -1 : 0);
        // The source of a request is the grid that asks, so one factory can answer differently for
        // different grids.
        if (request.source.As<Ref<PropertyGrid>>()->IsReadOnly()) category->SetDisplayName(u"Read " + name);
        return category;
    }
    Ref<PropertyModelBase> CreatePropertyModel(const Ref<Object>& target,
                                               const Ref<const ui::PropertyDescriptor>& propertyDescriptor,
                                               const DataFactoryRequest& request) override {
        // A null model leaves the property without a row.
        if (propertyDescriptor->Name() == u"Words") return nullptr;
        return TypeReflectionFactory::CreatePropertyModel(target, propertyDescriptor, request);
    }
};

TEST_F(Grid, LeavesItsRowsToAFactory) {
    grid->SetDataFactory(Make<OwnFactory>());
    auto other = Make<Options>();
    // Two objects of one class share their properties, so each row stands for both.
    Show({options, other});
    EXPECT_EQ(Rows(), "Text|Tab size|Title|Misc|Count|IsOn|Scale|Style");
    auto tabSize = Model(u"TabSize");
    // The target of a shared row is a list of the objects, in the order in which they were shown.
    EXPECT_EQ(base::As<base::IReadOnlyList>(tabSize->Target().get())->ItemAt(1), Value(other));
    tabSize->SetValue(u"6");  // a text that stands for a number
    // 6 + 6: the one value was written to both objects.
    EXPECT_EQ(options->TabSize() + other->TabSize(), 12);
    // A null among the objects has no properties to share, so no rows are left.
    Show({options, nullptr});
    EXPECT_EQ(Rows(), "") << "nothing in common";
    grid->SetIsReadOnly(true);
    Show({options});
    EXPECT_EQ(Rows(), "Read Text|Tab size|Title|Read Misc|Count|IsOn|Scale|Style");
    grid->SetIsReadOnly(false);
    // Without a factory nobody makes models, so the same object yields no rows.
    grid->SetDataFactory(nullptr);
    Show({options});
    EXPECT_EQ(Rows(), "");
}

}  // namespace
}  // namespace veltramond::grids
