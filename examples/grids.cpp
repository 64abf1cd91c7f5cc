// The sun's planets and their moons as a tree with columns, and beside it a property grid, which edits the selected one.
//
//     example_grids

#include "veltramond/base/description.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/properties/property_attributes.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

using namespace veltramond;

enum class Matter { Rock, Ice, Gas };
ENUMERATION(Matter, u"Matter", {u"Rock", 0}, {u"Ice", 1}, {u"Gas", 2})

class Body : public base::ObservableObject {
    CLASS(Body, base::ObservableObject)
public:
    using List = std::vector<base::Ref<Body>>;

    Body(std::u16string name, ::Matter matter, double radius, double days, List moons = {})
        : name(std::move(name)), matter(matter), radius(radius), days(days), moons(std::move(moons)) {}

    std::u16string Name() const { return name; }
    void SetName(std::u16string value) { SetProperty(name, value, u"Name"); }
    ::Matter Matter() const { return matter; }
    void SetMatter(::Matter value) { SetProperty(matter, value, u"Matter"); }
    double Radius() const { return radius; }
    void SetRadius(double value) { SetProperty(radius, value, u"Radius"); }
    double Days() const { return days; }
    void SetDays(double value) { SetProperty(days, value, u"Days"); }
    auto Moons() const { return base::Make<base::ObservableCollection<base::Ref<Body>>>(moons); }

    static void Describe() {
        using grids::DisplayAttribute;
        base::Describe<Body>(u"example")
            .Property(u"Name", &Body::Name, &Body::SetName)
            .Property(u"Matter", &Body::Matter, &Body::SetMatter)
            .Attribute(DisplayAttribute{.description = u"What most of it is made of."})
            .Property(u"Radius", &Body::Radius, &Body::SetRadius)
            .Attribute(DisplayAttribute{.description = u"In kilometres.", .groupName = u"Numbers"})
            .Property(u"Days", &Body::Days, &Body::SetDays)
            .Attribute(DisplayAttribute{.description = u"How long it takes to go round.", .groupName = u"Numbers"})
            .Property(u"Moons", &Body::Moons);
    }

private:
    std::u16string name;
    ::Matter matter;
    double radius, days;
    List moons;
};

constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:x='markup' xmlns:g='grids' Margin='12'>
  <Grid.ColumnDefinitions><ColumnDefinition Width='3*'/><ColumnDefinition Width='2*'/></Grid.ColumnDefinitions>
  <g:TreeListView x:Name='Tree' RootItem='{Binding}'>
    <g:TreeListView.ItemAdapter>
      <g:TreeListBoxItemAdapter ChildrenBinding='{Binding Moons}' IsExpandedDefault='True'/>
    </g:TreeListView.ItemAdapter>
    <g:TreeListView.Columns>
      <g:TreeListViewColumn Header='Name' Width='*' DisplayMemberBinding='{Binding Name}'/>
      <g:TreeListViewColumn Header='Radius' Width='90' CellHorizontalAlignment='Right' DisplayMemberBinding='{Binding Radius}'/>
      <g:TreeListViewColumn Header='Days' Width='90' DisplayMemberBinding='{Binding Days}' CellHorizontalAlignment='Right'/>
    </g:TreeListView.Columns>
  </g:TreeListView>
  <g:PropertyGrid Grid.Column='1' Margin='12,0,0,0' AreReadOnlyPropertiesBrowsable='False' IsSummaryVisible='True'
                  DataObject='{Binding SelectedItem, ElementName=Tree}'/>
</Grid>)";

int main() {
    platform::MainWindow window(u"Planets", {760, 560});
    Body::Describe();
    auto body = [](auto&&... values) { return base::Make<Body>(values...); };
    using enum Matter;
    Body::List planets = {
        body(u"Mercury", Rock, 2440, 88),
        body(u"Venus", Rock, 6052, 225),
        body(u"Earth", Rock, 6371, 365.25, Body::List{body(u"Moon", Rock, 1737, 27.3)}),
        body(u"Mars", Rock, 3390, 687, Body::List{body(u"Phobos", Rock, 11, 0.32), body(u"Deimos", Rock, 6, 1.26)}),
        body(u"Jupiter", Gas, 69911, 4333,
             Body::List{body(u"Io", Rock, 1822, 1.77), body(u"Europa", Ice, 1561, 3.55), body(u"Ganymede", Ice, 2634, 7.15),
                        body(u"Callisto", Ice, 2410, 16.7)}),
        body(u"Saturn", Gas, 58232, 10759, Body::List{body(u"Titan", Ice, 2575, 15.9), body(u"Enceladus", Ice, 252, 1.37)}),
        body(u"Uranus", Ice, 25362, 30687, Body::List{body(u"Titania", Ice, 788, 8.71)}),
        body(u"Neptune", Ice, 24622, 60190, Body::List{body(u"Triton", Ice, 1353, 5.88)}),
    };
    auto page = platform::Markup::Build<platform::Grid>(Page);
    page->SetDataContext(body(u"Sun", Gas, 695700, 0, planets));
    return window.Run(page);
}
