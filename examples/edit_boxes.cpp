// A form that books a room: each box knows its kind of value, and writes it to an object of one's own.
//
//     example_edit_boxes

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/date_time.h"
#include "veltramond/base/description.h"
#include "veltramond/base/notify.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

using namespace veltramond;
using base::DateTime;

class Booking : public base::ObservableObject {
    CLASS(Booking, base::ObservableObject)
public:
    DateTime Arrival() const { return arrival; }
    void SetArrival(DateTime value) { Change(arrival, value, u"Arrival"); }
    int Nights() const { return nights; }
    void SetNights(int value) { Change(nights, value, u"Nights"); }
    double Price() const { return price; }
    void SetPrice(double value) { Change(price, value, u"Price"); }
    std::u16string Summary() const {
        const auto& culture = base::Culture::Current();
        return u"You leave on " + base::FormatValue(arrival.AddDays(nights), u"D", culture) + u" and pay " +
               base::FormatValue(nights * price, u"N2", culture) + u".";
    }

private:
    template <class T>
    void Change(T& field, T value, std::u16string_view name) {
        if (SetProperty(field, value, name)) OnPropertyChanged(u"Summary");
    }

    DateTime arrival = DateTime(2026, 6, 19);
    int nights = 3;
    double price = 84.5;
};

constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:e='editboxes' Margin='24'>
  <Grid.RowDefinitions><RowDefinition/><RowDefinition Height='Auto'/></Grid.RowDefinitions>
  <Grid.ColumnDefinitions><ColumnDefinition/><ColumnDefinition/></Grid.ColumnDefinitions>
  <StackPanel Margin='0,0,24,0' Spacing='12'>
    <e:DateEditBox Header='Arrival' Value='{Binding Arrival, Mode=TwoWay}'/>
    <e:Int32EditBox Header='Nights' Minimum='1' Maximum='60' Value='{Binding Nights, Mode=TwoWay}'/>
    <e:DoubleEditBox Header='Price of a night' Format='N2' Minimum='0' Value='{Binding Price, Mode=TwoWay}'/>
    <TextBlock Text='Where you come from'/>
    <e:CountryComboBox HorizontalAlignment='Stretch' SelectedValue='SE'/>
    <TextBlock Text='Telephone'/>
    <e:MaskedTextBox Mask='+## ### ### ####' MaskKind='Wildcard' PromptChar='_' PromptVisibility='Always'/>
    <TextBlock Text='Your last stay'/>
    <e:Rating Value='4' HorizontalAlignment='Left'/>
  </StackPanel>
  <e:MonthCalendar Grid.Column='1' VerticalAlignment='Top' SelectedDate='{Binding Arrival, Mode=TwoWay}'/>
  <TextBlock Grid.Row='1' Grid.ColumnSpan='2' FontSize='16' Text='{Binding Summary}'/>
</Grid>)";

int main() {
    platform::MainWindow window(u"A room by the sea", {560, 500});
    base::Describe<Booking>(u"example")
        .Property(u"Arrival", &Booking::Arrival, &Booking::SetArrival)
        .Property(u"Nights", &Booking::Nights, &Booking::SetNights)
        .Property(u"Price", &Booking::Price, &Booking::SetPrice)
        .Property(u"Summary", &Booking::Summary);
    auto page = platform::Markup::Build<platform::Grid>(Page);
    page->SetDataContext(base::Make<Booking>());
    return window.Run(page);
}
