// Charts of the size of a word, in a list with columns: a year's weather in towns around the world.
//
//     example_micro_charts

#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

using namespace veltramond;

/// One row. Series of numbers may be text, as here, or any list.
class Town : public base::Object {
    CLASS(Town, base::Object)
public:
    Town(std::u16string name, std::u16string degrees, std::u16string rain, int sun)
        : name(std::move(name)), degrees(std::move(degrees)), rain(std::move(rain)), sun(sun) {}

    std::u16string Name() const { return name; }
    std::u16string Degrees() const { return degrees; }
    std::u16string Rain() const { return rain; }
    double HoursOfSun() const { return sun; }

private:
    std::u16string name, degrees, rain;
    int sun;
};

constexpr auto Page = R"(
<g:TreeListView xmlns='platform' xmlns:g='grids' xmlns:m='microcharts' Margin='12' RootItem='{Binding}' TopLevelIndent='0'>
  <g:TreeListView.Columns>
    <g:TreeListViewColumn Header='Town' Width='130' DisplayMemberBinding='{Binding Name}'/>
    <g:TreeListViewColumn Header='Degrees' Width='200'>
      <g:TreeListViewColumn.CellTemplate><DataTemplate>
        <m:MicroXYChart Height='16' YAxisMinimum='-5' YAxisMaximum='30'>
          <m:MicroLineSeries ItemsSource='{Binding Degrees}'/>
        </m:MicroXYChart>
      </DataTemplate></g:TreeListViewColumn.CellTemplate>
    </g:TreeListViewColumn>
    <g:TreeListViewColumn Header='Rain' Width='160'>
      <g:TreeListViewColumn.CellTemplate><DataTemplate>
        <m:MicroXYChart Height='16' YAxisMinimum='0' YAxisMaximum='340'>
          <m:MicroBarSeries ItemsSource='{Binding Rain}'/>
        </m:MicroXYChart>
      </DataTemplate></g:TreeListViewColumn.CellTemplate>
    </g:TreeListViewColumn>
    <g:TreeListViewColumn Header='Hours of sun' Width='*'>
      <g:TreeListViewColumn.CellTemplate><DataTemplate>
        <m:MicroBulletGraph Height='16' Maximum='4000' FeaturedMeasureValue='{Binding HoursOfSun}'>
          <m:MicroQualitativeRange Value='1500'/><m:MicroQualitativeRange Value='2500'/><m:MicroQualitativeRange Value='4000'/>
        </m:MicroBulletGraph>
      </DataTemplate></g:TreeListViewColumn.CellTemplate>
    </g:TreeListViewColumn>
  </g:TreeListView.Columns>
</g:TreeListView>)";

int main() {
    platform::MainWindow window(u"Weather", {700, 380});
    base::Describe<Town>(u"example")
        .Property(u"Name", &Town::Name)
        .Property(u"Degrees", &Town::Degrees)
        .Property(u"Rain", &Town::Rain)
        .Property(u"HoursOfSun", &Town::HoursOfSun);
    auto towns = base::Make<base::ObservableCollection<base::Ref<Town>>>();
    auto add = [&](auto... values) { towns->Add(base::Make<Town>(values...)); };
    add(u"Buenos Aires", u"25;24;22;18;15;12;11;13;15;18;21;24", u"139;127;140;119;92;59;61;64;78;139;131;103", 2520);
    add(u"Cairo", u"14;15;18;22;26;28;29;29;27;25;20;15", u"5;4;4;1;0;0;0;0;0;1;4;6", 3450);
    add(u"Cape Town", u"21;21;20;18;15;13;13;13;14;17;18;20", u"15;17;20;41;69;93;82;77;40;30;14;17", 3090);
    add(u"Chicago", u"-4;-2;4;10;16;21;24;23;19;12;5;-1", u"51;50;63;95;114;104;94;107;82;88;63;54", 2510);
    add(u"Lima", u"23;24;23;21;19;18;17;16;17;18;19;21", u"1;0;0;0;1;2;1;2;1;0;0;0", 1280);
    add(u"Nairobi", u"19;20;20;20;19;18;17;17;19;20;19;19", u"64;57;93;219;177;35;18;24;28;55;154;102", 2490);
    add(u"Reykjavík", u"1;1;1;4;7;10;12;11;9;5;2;1", u"83;86;81;56;53;44;52;67;74;78;78;91", 1330);
    add(u"Rome", u"8;9;11;14;18;22;25;25;21;17;13;9", u"67;74;62;68;49;34;19;37;73;113;115;81", 2470);
    add(u"Singapore", u"27;27;28;28;29;28;28;28;28;28;27;27", u"235;113;170;154;171;131;155;149;156;155;254;332", 2060);
    add(u"Stockholm", u"-1;-1;2;6;12;16;19;18;13;8;4;1", u"39;27;26;30;30;45;72;66;55;50;53;46", 1980);
    add(u"Sydney", u"24;24;22;19;16;13;13;14;17;19;20;22", u"92;134;158;116;100;145;86;76;60;68;89;73", 2640);
    add(u"Tokyo", u"5;6;9;14;19;22;26;27;23;18;13;8", u"60;57;116;134;140;168;156;155;225;235;96;58", 1930);

    auto list = platform::Markup::Build<grids::TreeListView>(Page);
    list->SetDataContext(towns);
    return window.Run(list);
}
