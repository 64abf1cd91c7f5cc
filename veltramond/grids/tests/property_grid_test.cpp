/*
 * Drives the property grid as a user would, by clicks, keys and typed text, and checks both what
 * its rows show and what reaches the edited objects. A change goes from an editor to the model of
 * a property and on to the object; changes of the object come back the same way, gathered until
 * the host is idle. Many tests therefore run the host before they look, and several count writes
 * to prove that showing, scrolling or rebuilding edits nothing. Later tests cover lists, nested
 * and circular objects, the choice of editors, sorting and a picture in each theme.
 */
#include "veltramond/grids/columns/column_header.h"
#include "veltramond/grids/properties/property_model_filters.h"
#include "veltramond/grids/tests/property_grid_fixture.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"

#include <gtest/gtest.h>

namespace veltramond::grids {
namespace {

TEST_F(Grid, ShowsWhatTheClassDescribes) {
    Show({options});
    // Properties without a group fall under Misc. Categories and the properties in them are sorted
    // by the names they display.
    EXPECT_EQ(Rows(), "Misc|Count|IsOn|Scale|Style|Words|Text|Tab size|Title");
    EXPECT_EQ(grid->SelectedItem(), Value(Model(u"Count"))) << "the first property, not its category";
    grid->SetIsCategorized(false);
    // Takes Count and Words away, as neither has a setter. Without categories the rest forms one
    // sorted list.
    grid->SetAreReadOnlyPropertiesBrowsable(false);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "IsOn|Scale|Style|Tab size|Title");
    grid->SetSelectedItem(Model(u"Title"));
    EXPECT_EQ(grid->SummaryText(), u"What it is called.");

    auto filter = Make<PropertyModelStringFilter>();
    // Matches "Tab size" only because case is ignored.
    filter->SetValue(u"tab");
    filter->SetStringComparison(base::StringComparison::OrdinalIgnoreCase);
    grid->SetDataFilter(filter);
    grid->SetIsFilterActive(true);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Tab size");
    auto choices = Make<PropertyModelBooleanFilter>();
    // Keeps the properties with a fixed set of values: a truth value and an enumeration.
    choices->SetSource(PropertyModelBooleanFilterSource::IsLimitedToStandardValues);
    grid->SetDataFilter(choices);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "IsOn|Style");
    Show({});
    EXPECT_EQ(Rows(), "");
    EXPECT_EQ(options->writes, 0);
}

// Three objects change one after another, but the model gathers the news and tells of its value
// once when the host is idle. Telling each time would read all the objects again for each of them.
TEST_F(Grid, ReadsManyObjectsOnceWhenTheyChangeTogether) {
    std::vector<Ref<Options>> objects;
    for (int i = 0; i < 3; ++i) objects.push_back(Make<Options>());
    Show(objects);
    int told = 0;
    auto changed = Model(u"TabSize")->PropertyChanged().Subscribe([&](auto&, const base::PropertyChangedEventArgs& change) {
        // Adds one for a change of Value and nothing for other properties.
        told += change.propertyName == u"Value";
    });
    for (const auto& each : objects) each->SetTabSize(8);
    host.RunUntilIdle();
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Editor<platform::TextBox>(u"TabSize")->Text(), u"8");
}

TEST_F(Grid, EditsWithTheKeyboardAlone) {
    Show({options});
    // A click on the name selects the row without entering the editor; Tab then goes into it.
    host.Click(*Row(u"TabSize")->GetNameCellControl());
    host.PressKey(VirtualKey::Tab);
    auto box = Editor<platform::TextBox>(u"TabSize");
    ASSERT_EQ(host.View().Focus().FocusedElement(), box);
    // The old text is replaced and not extended, or the result would be 48.
    host.Type(u"8");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(options->TabSize(), 8);
    EXPECT_EQ(host.View().Focus().FocusedElement(), Row(u"TabSize"));

    host.PressKey(VirtualKey::Tab);
    host.Type(u"99");
    // Escape drops the typed 99, and the box shows the object's value again.
    host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(options->TabSize(), 8) << "given up";
    EXPECT_EQ(box->Text(), u"8");
    // The two fail at different places: "many" is no number, and 0 is turned down by the setter
    // with an exception. The outcome must be the same.
    for (auto* refused : {u"many", u"0"}) {
        host.PressKey(VirtualKey::Tab);
        host.Type(refused);
        host.PressKey(VirtualKey::Enter);
        EXPECT_EQ(options->TabSize(), 8);
        EXPECT_EQ(box->Text(), u"8") << "the box shows what is";
    }
    // Above Tab size come the category Text, then Words, then Style. Categories take part in
    // moving by keys.
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(grid->SelectedItem().Object()->GetType().Name(), u"CategoryModel");
    host.PressKey(VirtualKey::Up);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(grid->SelectedItem(), Value(Model(u"Style")));
    host.PressKey(VirtualKey::Tab);
    // With the focus in the box of choices, Down changes the value and no longer the row.
    host.PressKey(VirtualKey::Down);
    EXPECT_NE(options->Style(), platform::FontStyle::Normal);
}

// The category Text stands above Tab size and also begins with t, so the letters have to be taken
// together as one word.
TEST_F(Grid, FindsPropertiesByTheirFirstLetters) {
    Show({options});
    host.Click(*Row(u"IsOn")->GetNameCellControl());
    host.Type(u"tab");
    EXPECT_EQ(grid->SelectedItem(), Value(Model(u"TabSize")));
}

TEST_F(Grid, TellsAssistiveProgramsWhatIsEdited) {
    Show({options});
    // The name that is read aloud is the displayed one, not the name of the property in code.
    EXPECT_EQ(Editor<platform::TextBox>(u"TabSize")->GetOrCreateAutomationPeer()->GetName(), u"Tab size");
}

TEST_F(Grid, EditsWithTheMouseAlone) {
    Show({options});
    host.Click(*Editor<platform::CheckBox>(u"IsOn"));
    EXPECT_FALSE(options->IsOn());
    auto name = Row(u"Style")->GetNameCellControl();
    // Two clicks in one place make a double click, which moves Style on from Normal to the value
    // after it.
    host.Click(*name);
    host.Click(*name);
    EXPECT_EQ(options->Style(), platform::FontStyle::Oblique) << "a double click takes the next value";
    options->SetIsOn(true);
    host.RunUntilIdle();
    EXPECT_EQ(Editor<platform::CheckBox>(u"IsOn")->IsChecked(), true) << "it follows the object";

    double before = grid->NameColumn()->ActualWidth();
    // From the middle of the name cell half its width leads to the right edge; three less is still
    // inside the column, where the edge can be gripped.
    Point edge = host.CenterOf(*name) + Point{before / 2 - 3, 0};
    host.MovePointer(edge);
    host.PressPointer();
    host.MovePointer(edge - Point{40, 0});
    host.ReleasePointer();
    EXPECT_EQ(grid->NameColumn()->ActualWidth(), before - 40) << "the line between names and values moves";
}

TEST_F(Grid, ChangesNothingThatNobodyEdited) {
    auto other = Make<Options>();
    other->SetTitle(u"another");
    other->SetTabSize(2);
    other->SetIsOn(false);
    other->SetStyle(platform::FontStyle::Italic);
    // The setters above were counted, so the count starts over before the grid sees the object.
    other->writes = 0;
    Show({options, other});
    // The titles differ, so there is no common value: the model answers null and the box is empty.
    // That empty text must not be taken for input when the box is left.
    EXPECT_EQ(Model(u"Title")->Value(), Value());
    EXPECT_EQ(Editor<platform::TextBox>(u"Title")->Text(), u"");
    EXPECT_EQ(Model(u"Words")->ValueAsString(), std::nullopt) << "neither list is empty";
    // Into each editor and out again.
    for (auto* name : {u"Title", u"TabSize", u"Scale", u"Style", u"IsOn"}) {
        host.Click(*Row(name)->GetNameCellControl());
        host.PressKey(VirtualKey::Tab);
        host.PressKey(VirtualKey::Enter);
    }
    // In a low window rows leave and enter the view as the keys jump from end to end. Editors that
    // are taken down or filled again must not write on the way.
    host.Resize({400, 150});
    for (auto key : {VirtualKey::End, VirtualKey::Home, VirtualKey::End}) host.PressKey(key);
    Show({other});
    Show({});
    EXPECT_EQ(options->writes + other->writes, 0);

    host.Resize({400, 600});
    Show({options, other});
    // Refuses the value 5 alone, so the same handler lets the 6 below pass.
    auto cancelled = grid->PropertyValueChanging().Subscribe(
        [](auto&, auto& arguments) { arguments.cancel = arguments.value == Value(5); });
    Model(u"TabSize")->SetValue(5);
    EXPECT_EQ(options->writes + other->writes, 0) << "a change that is cancelled never reaches the object";
    // One edit writes to both objects, hence 6 + 6 = 12, and the box has a common value to show
    // again.
    Model(u"TabSize")->SetValue(6);
    EXPECT_EQ(options->TabSize() + other->TabSize(), 12);
    EXPECT_EQ(Editor<platform::TextBox>(u"TabSize")->Text(), u"6");
}

TEST_F(Grid, AddsToListsAndTakesOut) {
    grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    grid->SetIsCategorized(false);
    Show({options});
    EXPECT_EQ(Model(u"Words")->ValueAsString(), u"2 items");
    // Adds an item at the end, which shows up as the row [2] once the host has run.
    Model(u"Words")->AddChildCommand()->Execute();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Count|IsOn|Scale|Style|Tab size|Title|Words|[0]|[1]|[2]");
    Model(u"[2]")->SetValueAsString(u"three");
    // Taking out the first moves the others up, so what was written to [2] is found under [1]
    // afterwards.
    Model(u"[0]")->RemoveCommand()->Execute();
    host.RunUntilIdle();
    EXPECT_EQ(std::vector(options->words->begin(), options->words->end()), (std::vector<std::u16string>{u"two", u"three"}));
    EXPECT_EQ(Model(u"[1]")->ValueAsString(), u"three");
}

/// A list of choices, beside which there is no text.
class Fonts : public base::Object {
    CLASS(Fonts, base::Object)
public:
    using List = base::ObservableCollection<platform::FontStyle>;
    Ref<List> Styles() const { return styles; }
    Ref<List> styles = Make<List>(std::vector{platform::FontStyle::Italic});
};

TEST_F(Grid, TakesItemsOutWhateverEditsThem) {
    base::Describe<Fonts>(u"tests").Property(u"Styles", &Fonts::Styles);
    // The list type is declared in this test, so the test itself makes it known to the helper for
    // collections.
    CollectionHelper::Register<Fonts::List>();
    grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    auto fonts = Make<Fonts>();
    grid->SetDataObject(fonts);
    host.RunUntilIdle();
    // A row can hold several buttons, so the one with the wanted command is looked for and really
    // clicked. Executing the command would not show that the button is there and can be reached.
    auto press = [&](std::u16string_view row, const Ref<ui::DelegateCommand>& command) {
        auto button = VisualTreeHelper::GetDescendant<platform::Button>(
            *Row(row), [&](const auto& each) { return each.Command() == command; });
        host.Click(*button);
        host.RunUntilIdle();
    };
    // The list goes from Italic to Italic and Normal; taking out [0] then leaves Normal alone.
    press(u"Styles", Model(u"Styles")->AddChildCommand());
    EXPECT_EQ(fonts->styles->Count(), 2);
    press(u"[0]", Model(u"[0]")->RemoveCommand());
    EXPECT_EQ(std::vector(fonts->styles->begin(), fonts->styles->end()), std::vector{platform::FontStyle::Normal});

    // Also in a page that has a style of its own for the cells.
    const auto& cell = TreeListViewItemCell::StaticType();
    // The first style has no base and brings the font size only, the second builds on the default
    // of the theme. The add button has to work with both, and the two rounds take the list from
    // one item to three.
    for (const auto& base : {Ref<const platform::Style>(), platform::Theme::FindDefaultStyle(cell, grid->ActualTheme())}) {
        std::vector<platform::Setter> setters{{platform::Control::FontSizeProperty(), 20.0}};
        grid->SetValueContainerStyle(Make<platform::Style>(cell, std::move(setters), base));
        host.RunUntilIdle();
        press(u"Styles", Model(u"Styles")->AddChildCommand());
        // The size set on the cell has to reach the editor inside it.
        EXPECT_EQ(VisualTreeHelper::GetDescendant<platform::ComboBox>(*Row(u"[0]"))->FontSize(), 20);
    }
    EXPECT_EQ(fonts->styles->Count(), 3);
}

// The edge lies above the description, so dragging it up by 20 makes the description 20 higher,
// from 78 to 98. A height that is set afterwards replaces the dragged one.
TEST_F(Grid, KeepsTheHeightOfItsDescription) {
    Show({options});
    auto summary = VisualTreeHelper::GetDescendant<PropertyGridSummaryContentControl>(*grid);
    auto edge = VisualTreeHelper::GetDescendant<PropertyGridSummaryResizeGripper>(*summary);
    Point start = host.CenterOf(*edge);
    host.MovePointer(start);
    host.PressPointer();
    host.MovePointer(start - Point{0, 20});
    host.ReleasePointer();
    EXPECT_EQ(grid->SummaryHeight(), 98);
    grid->SetSummaryHeight(60);
    host.RunUntilIdle();
    EXPECT_EQ(summary->ActualHeight(), 60);
}

TEST_F(Grid, IsReadOnlyAsAWhole) {
    Show({options});
    grid->SetIsReadOnly(true);
    // Shown again with a second object, so that models made after the switch are covered too.
    Show({options, Make<Options>()});
    for (auto* name : {u"Title", u"IsOn"}) EXPECT_TRUE(Model(name)->IsReadOnly());
    EXPECT_FALSE(Editor<platform::CheckBox>(u"IsOn")->IsEnabled());
    EXPECT_FALSE(Model(u"Title")->ResetValueCommand()->CanExecute());
    grid->SetIsReadOnly(false);
    host.RunUntilIdle();
    // The same rows become editable again without new objects being shown.
    EXPECT_TRUE(Editor<platform::CheckBox>(u"IsOn")->IsEnabled());
    Show({options});
    Model(u"Title")->SetValue(u"other");
    // Modified means different from the described default, "untitled", and resetting goes back to
    // that.
    EXPECT_TRUE(Model(u"Title")->IsModified());
    Model(u"Title")->ResetValueCommand()->Execute();
    EXPECT_EQ(options->Title(), u"untitled");
}

TEST_F(Grid, EditsWhatItIsBoundToAfterEachSelection) {
    auto second = Make<Options>();
    grid->SetDataContext(options);
    // A binding without a path stands for the data context itself, so a new context gives the grid
    // a new object.
    grid->SetBinding(PropertyGrid::DataObjectProperty(), Make<platform::Binding>(platform::Binding::Settings{}));
    // Runs the host before it looks for the row, as a new object brings new rows and an old row
    // would edit the old object.
    auto rename = [&](std::u16string text) {
        host.RunUntilIdle();
        host.Click(*Row(u"Title")->GetNameCellControl());
        host.PressKey(VirtualKey::Tab);
        host.Type(std::move(text));
        host.PressKey(VirtualKey::Enter);
    };
    rename(u"first");
    grid->SetDataContext(second);
    // The second round shows that no editor still holds on to the first object, which must keep
    // "first".
    rename(u"second");
    EXPECT_EQ(options->Title(), u"first");
    EXPECT_EQ(second->Title(), u"second");
}

TEST_F(Grid, KeepsAValueThatIsNoneOfTheChoices) {
    // A number outside the enumeration, as a stored file might hold. It has no name, so the box
    // shows the number.
    auto anything = static_cast<platform::FontStyle>(7);
    options->SetStyle(anything);
    options->writes = 0;
    Show({options});
    auto box = Editor<platform::ComboBox>(u"Style");
    EXPECT_EQ(box->SelectionBoxItem(), Value(u"7"));
    // Lists that are made again drop their choice.
    Model(u"Style")->Refresh(PropertyRefreshReason::StandardValuesChanged);
    box->SetItemsSource(nullptr);
    box->SetSelectedItem(nullptr);
    host.RunUntilIdle();
    EXPECT_EQ(options->Style(), anything);
    EXPECT_EQ(options->writes, 0);
}

// A lower score is a closer match. An exact owner, name and value type give 0, and one step up to
// the base class costs 5. The steps of 1000 rank which parts were given, so no near base class can
// outweigh a missing part. Names must match in case. An owner alone matches nothing, while an
// empty match fits any property as the last resort.
TEST_F(Grid, TakesTheBestEditor) {
    struct Case {
        PropertyMatch match;
        int score;
    };
    Show({options});
    auto model = Model(u"TabSize");
    const auto* number = &base::TypeOf<int>();
    const auto* type = &Options::StaticType();
    const auto* parent = &base::ObservableObject::StaticType();
    constexpr int None = PropertyMatch::NoMatchScore;
    const Case cases[] = {{{type, u"TabSize", number}, 0},
                          {{parent, u"TabSize", number}, 5},
                          {{type, u"TabSize"}, 1000},
                          {{type, u"", number}, 2000},
                          {{type}, None},
                          {{nullptr, u"TabSize", number}, 3000},
                          {{nullptr, u"TabSize"}, 4000},
                          {{nullptr, u"tabsize"}, None},
                          {{nullptr, u"", number}, 5000},
                          {{}, 6000}};
    for (const auto& each : cases) EXPECT_EQ(each.match.GetMatchScore(*model), each.score);

    auto editor = Make<PropertyEditor>(PropertyMatch{.propertyName = u"TabSize"});
    // A check box is an odd editor for a number, which is the point: finding one proves that the
    // added editor won over the default.
    editor->SetValueTemplate(Make<platform::DataTemplate>([] { return Make<platform::CheckBox>(); }));
    grid->PropertyEditors().Add(editor);
    auto together = Make<CategoryEditor>();
    together->SetCategory(u"Misc");
    together->SetDisplayName(u"Look");
    // Scale and Style are handed to the shared editor, so they lose their own rows, and Look
    // stands first below Misc, at index 1.
    for (auto* name : {u"Scale", u"Style"}) {
        together->Properties().Add(Make<CategoryEditorProperty>(PropertyMatch{.propertyName = name}));
    }
    together->SetEditorTemplate(Make<platform::DataTemplate>([] { return Make<platform::ComboBox>(); }));
    grid->CategoryEditors().Add(together);
    host.RunUntilIdle();
    EXPECT_TRUE(VisualTreeHelper::GetDescendant<platform::ComboBox>(*grid->ContainerFromIndex(1)));
    EXPECT_TRUE(Editor<platform::CheckBox>(u"TabSize"));
    EXPECT_EQ(Rows(), "Misc|Look|Count|IsOn|Words|Text|Tab size|Title");
}

/// Holds options, as a file type holds its own.
class Holder : public base::ObservableObject {
    CLASS(Holder, base::ObservableObject)
public:
    Ref<Options> options = Make<Options>();
    Ref<Options> Inner() const { return options; }
    int Other() const { return 1; }
};

TEST_F(Grid, OpensObjectsInsideOthers) {
    base::Describe<Holder>(u"tests")
        .Property(u"Inner", &Holder::Inner)
        .Attribute(EditorBrowsableAttribute())
        .Property(u"Other", &Holder::Other);
    auto holder = Make<Holder>();
    grid->SetIsCategorized(false);
    // Lets an object open into rows of its own properties although its class has asked for nothing
    // of the kind.
    grid->SetPropertyExpandability(PropertyExpandability::ForceSimple);
    grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    grid->SetDataObject(holder);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Inner|Other");
    EXPECT_FALSE(Model(u"Inner")->IsTextEditable()) << "nobody can type an object";
    grid->ExpandAll();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Inner|Count|IsOn|Scale|Style|Tab size|Title|Words|[0]|[1]|Other");
    host.Click(*Editor<platform::CheckBox>(u"IsOn"));
    EXPECT_FALSE(holder->options->IsOn());
    // Inner, its seven properties, the two words and Other make 11. An edit inside must not
    // rebuild and so close them.
    EXPECT_EQ(grid->VisibleItems().Count(), 11) << "editing inside leaves the rows alone";

    // Only properties that carry an equal attribute stay. Other has none, and Inner is closed
    // again.
    grid->SetBrowsableAttributes({Value(EditorBrowsableAttribute())});
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Inner");
}

/// One of two that know each other.
class Partner : public base::ObservableObject {
    CLASS(Partner, base::ObservableObject)
public:
    // Weak, because two strong references in a circle would keep both objects alive for good.
    WeakRef<Partner> other;
    Ref<Partner> Other() const { return other.lock(); }
    int Age() const { return 1; }
};

TEST_F(Grid, ComesToAnEndWhereObjectsReferToEachOther) {
    base::Describe<Partner>(u"tests").Property(u"Other", &Partner::Other).Property(u"Age", &Partner::Age);
    auto one = Make<Partner>(), two = Make<Partner>();
    one->other = two;
    two->other = one;
    grid->SetIsCategorized(false);
    grid->SetPropertyExpandability(PropertyExpandability::ForceSimple);
    grid->SetAutoExpandItemsOnFilter(true);
    grid->SetDataObject(one);
    host.RunUntilIdle();
    grid->ExpandAll();
    // The second Other leads back to the object the grid began with, so it has a row but does not
    // open.
    EXPECT_EQ(Rows(), "Age|Other|Age|Other");
    auto filter = Make<PropertyModelStringFilter>();
    filter->SetValue(u"Age");
    grid->SetDataFilter(filter);
    grid->SetIsFilterActive(true);
    host.RunUntilIdle();
    // The outer Other does not match the filter but stays, as an Age below it does. The inner one
    // has nothing to open and goes.
    EXPECT_EQ(Rows(), "Age|Other|Age");
    grid->SetIsFilterActive(false);
    // A third way to open rows, after the command and the filter, and it must stop at the same
    // place.
    grid->SetArePropertiesAutoExpanded(true);
    grid->RequestRefresh();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Age|Other|Age|Other");
}

/// One of many that all know each other.
class Guest : public Object {
    CLASS(Guest, Object)
public:
    using List = base::ObservableCollection<Ref<Guest>>;
    // Strong references in both directions, so the test has to clear these lists at its end.
    Ref<List> others = Make<List>();
    Ref<List> Others() const { return others; }
    int Age() const { return 1; }
};

TEST_F(Grid, ComesToAnEndWhereAllKnowEachOther) {
    base::Describe<Guest>(u"tests").Property(u"Others", &Guest::Others).Property(u"Age", &Guest::Age);
    // Each of the 18 guests knows the other 17. Stopping only where a guest repeats on its own
    // path would allow 17 * 16 * 15 and so on rows, so the grid needs a tighter limit.
    std::vector<Ref<Guest>> guests(18);
    for (auto& guest : guests) guest = Make<Guest>();
    for (const auto& guest : guests) {
        for (const auto& other : guests) {
            if (other != guest) guest->others->Add(other);
        }
    }
    grid->SetIsCategorized(false);
    grid->SetPropertyExpandability(PropertyExpandability::ForceSimple);
    grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    grid->SetAutoExpandItemsOnFilter(true);
    auto filter = Make<PropertyModelStringFilter>();
    filter->SetValue(u"Age");
    grid->SetDataFilter(filter);
    // Asks for more than 36 rows, so that guests really opened, and for fewer than 50,000, so that
    // opening came to an end. The exact number is left free.
    auto hasOpenedAll = [&] {
        host.RunUntilIdle();
        int count = grid->VisibleItems().Count();
        return count > 18 * 2 && count < 50'000;
    };
    for (bool isFiltered : {false, true}) {
        // Passing through null drops the rows opened in the round before; handing over the same
        // guest again might change nothing.
        grid->SetDataObject(nullptr);
        grid->SetDataObject(guests[0]);
        host.RunUntilIdle();
        isFiltered ? grid->SetIsFilterActive(true) : grid->ExpandAll();
        EXPECT_TRUE(hasOpenedAll()) << grid->VisibleItems().Count();
    }
    grid->SetIsFilterActive(false);
    grid->SetArePropertiesAutoExpanded(true);
    grid->RequestRefresh();
    EXPECT_TRUE(hasOpenedAll()) << grid->VisibleItems().Count();
    // Breaks the circles of references, without which no guest would be released.
    for (const auto& guest : guests) guest->others->Clear();
}

// The edited object is itself a control with many inherited properties. Texts have to become
// brushes and enumeration values, and case does not matter, as "extended" shows.
TEST_F(Grid, EditsAControlWhileItIsShown) {
    auto list = Make<TreeListView>();
    list->SetBackground(Make<platform::SolidColorBrush>(Color::FromRgb(0x102030)));
    grid->SetAreInheritedPropertiesBrowsable(true);
    grid->SetIsCategorized(false);
    grid->SetDataObject(list);
    host.RunUntilIdle();
    EXPECT_GT(grid->VisibleItems().Count(), 50);
    // Selects the row and lets the layout finish before the text goes in, as for a user who edits
    // the row in front of him.
    auto edit = [&](std::u16string_view name, std::u16string_view text) {
        grid->SetSelectedItem(Model(name));
        host.RunUntilIdle();
        Model(name)->SetEditedText(std::u16string(text));
    };
    EXPECT_EQ(Model(u"Background")->ValueAsString(), u"#FF102030");
    edit(u"Background", u"red");
    EXPECT_EQ(base::As<platform::SolidColorBrush>(list->Background())->Color(), Color::FromRgb(0xFF0000));
    edit(u"SelectionMode", u"extended");
    EXPECT_EQ(list->SelectionMode(), platform::SelectionMode::Extended);
    // The control changes by itself, and the model has the new number at once, without the host
    // running in between.
    list->SetFrozenColumnCount(3);
    EXPECT_EQ(Model(u"FrozenColumnCount")->ValueAsString(), u"3");
}

// Numbers in brackets compare as numbers, so [9] comes before [10]. Comparing [1a] with them as
// text would make a circle: [10] before [1a], [1a] before [9], [9] before [10]. It therefore
// follows both, and a comes before B whatever the case.
TEST(SortComparer, IsAnOrder) {
    const std::u16string names[] = {u"[9]", u"[10]", u"[1a]", u"a", u"B"};
    std::vector<Ref<DataModelBase>> models;
    for (const auto& name : names) models.push_back(Make<CategoryModel>(name));
    // The same models in mixed order; the list above is already in the order expected.
    auto sorted = Make<DataModelSortComparer>()->Sort({models[4], models[2], models[1], models[3], models[0]});
    EXPECT_EQ(sorted, models);
}

// Draws the grid on a page in the given theme, with a row selected, and saves a picture to the
// test folder. Only the saving is checked; the look is for people. It stands outside the fixture,
// so it registers the types and sets up host and scope itself.
void Draw(platform::ElementTheme theme, const std::string& name) {
    RegisterAll();
    platform::HeadlessHost host({320, 400});
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Panel>(
        platform::Markup::Build("<Grid xmlns='platform' Background='{ThemeResource ChromeBrush}'/>"));
    page->SetRequestedTheme(theme);
    auto grid = Make<PropertyGrid>();
    grid->SetAreInheritedPropertiesBrowsable(false);
    grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    page->Children().Add(grid);
    host.SetContent(page);
    grid->SetDataObject(Make<Options>());
    host.RunUntilIdle();
    // Opens the rows that exist after the first layout; the second run lays out the new ones
    // before the click needs them.
    grid->ExpandAll();
    host.RunUntilIdle();
    // 13 + 26 * 4 = 117, the middle of the fifth strip of 26 from the top.
    host.Click({50, 13 + 26 * 4});
    host.PressKey(VirtualKey::Down);
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(GridSheet, IsDrawn) {
    Draw(platform::ElementTheme::Light, "property_grid_light");
    Draw(platform::ElementTheme::Dark, "property_grid_dark");
}

}  // namespace
}  // namespace veltramond::grids
