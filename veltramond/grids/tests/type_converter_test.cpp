/*
 * Checks how a property grid uses type converters: one that lets the objects in a list be opened,
 * and one whose values depend on the object being edited. The fixture registers the converters and
 * describes the properties, then each test gives the grid an object, lets the host settle and
 * looks at the rows or at the editor of a property. The two classes with the places serve as that
 * data.
 */
#include "veltramond/grids/tests/property_grid_fixture.h"
#include "veltramond/platform/controls/combo_box.h"

namespace veltramond::grids {
namespace {

class Place : public base::ObservableObject {
    CLASS(Place, base::ObservableObject)
public:
    const std::u16string& Country() const { return country; }
    // Reports the change, which is what lets the grid choose the editor of City again when the
    // country is another one.
    void SetCountry(std::u16string value) { SetProperty(country, std::move(value), u"Country"); }
    const std::u16string& City() const { return city; }
    void SetCity(std::u16string value) { SetProperty(city, std::move(value), u"City"); }

private:
    std::u16string country = u"Atlantis", city = u"Posidonia";
};

/// Offers the cities of the country.
class CityConverter : public TypeConverter {
    CLASS(CityConverter, TypeConverter)
public:
    std::vector<Value> GetStandardValues(const PropertyModelBase& property) const override {
        // The cast is unchecked, so this converter belongs on properties of Place. For a country
        // other than Norway, such as the initial one, it offers nothing, and the grid then shows
        // no combo box.
        if (std::static_pointer_cast<Place>(property.Target())->Country() != u"Norway") return {};
        return {u"Bergen", u"Oslo"};
    }
    bool GetStandardValuesExclusive(const PropertyModelBase&) const override { return true; }
};

class Trip : public base::Object {
    CLASS(Trip, base::Object)
public:
    using List = base::ObservableCollection<Ref<Place>>;
    Ref<List> Places() const { return places; }
    // Starts with a single place, which the grid shows as "[0]".
    Ref<List> places = Make<List>(std::vector{Make<Place>()});
};

class Converters : public Grid {
protected:
    Converters() {
        // Without this the entry "[0]" would have no rows for City and Country below it. The
        // constructor runs anew for each test.
        TypeConverter::Register<Place>(Make<ExpandableObjectConverter>());
        base::Describe<Place>(u"tests")
            .Property(u"Country", &Place::Country, &Place::SetCountry)
            .Property(u"City", &Place::City, &Place::SetCity)
            .Attribute(Make<CityConverter>());
        base::Describe<Trip>(u"tests").Property(u"Places", &Trip::Places);
        grid->SetIsCategorized(false);
        grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    }
    Ref<Trip> trip = Make<Trip>();
};

TEST_F(Converters, OpenTheObjectsOfAList) {
    // The same rows are expected with and without the list type registered. The unregistered round
    // has to come first, as the registration is not taken back.
    for (bool isKnown : {false, true}) {
        if (isKnown) CollectionHelper::Register<Trip::List>();
        // Both rounds use the same trip, so the grid is emptied in between to make it build its
        // rows again.
        grid->SetDataObject(nullptr);
        grid->SetDataObject(trip);
        host.RunUntilIdle();
        grid->ExpandAll();
        host.RunUntilIdle();
        EXPECT_EQ(Rows(), "Places|[0]|City|Country") << isKnown;
    }
}

TEST_F(Converters, OfferWhatFitsTheObject) {
    auto place = trip->places->ItemAt(0).As<Ref<Place>>();
    grid->SetDataObject(place);
    host.RunUntilIdle();
    EXPECT_FALSE(Editor<platform::ComboBox>(u"City"));
    // Changes the country while the object is on display; City has to get a combo box although it
    // was not touched itself.
    place->SetCountry(u"Norway");
    host.RunUntilIdle();
    auto list = Editor<platform::ComboBox>(u"City");
    ASSERT_TRUE(list);
    // Index 1 of Bergen and Oslo, so choosing in the editor has to write Oslo back to the object.
    list->SetSelectedIndex(1);
    EXPECT_EQ(place->City(), u"Oslo");
}

}  // namespace
}  // namespace veltramond::grids
