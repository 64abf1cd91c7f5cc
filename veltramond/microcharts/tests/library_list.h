/*
 * Builds a list view of made-up libraries with small charts in its cells, for use in tests. The
 * figures come from a seeded generator, so the same seed gives the same row on every run. Columns
 * are strings of markup that reach the figures through the names given in Register.
 * MakeLibraryList registers the types, builds the view from the columns and then hands it the rows
 * through an adapter.
 */
#pragma once

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/microcharts/names.h"
#include "veltramond/microcharts/register_types.h"
#include "veltramond/platform/markup/markup.h"

#include <cmath>
#include <random>

namespace veltramond::microcharts {

using Numbers = base::ObservableCollection<double>;

/// One row: what a library of a program has been through.
class LibraryFigures : public Object {
    CLASS(LibraryFigures, Object)
public:
    using List = base::ObservableCollection<Ref<LibraryFigures>>;

    LibraryFigures(std::u16string name, unsigned seed) : name(std::move(name)) {
        // The standard fixes the numbers of mt19937, but not those of its distributions, so pick
        // takes a remainder instead. The draws form one sequence: a new one in the middle changes
        // the figures after it.
        std::mt19937 random(seed);
        // Both ends count: for -40 to 50 the remainder by 91 is 0 to 90, which gives -40 to 50.
        auto pick = [&](int first, int last) {
            return first + static_cast<int>(random() % static_cast<unsigned>(last - first + 1));
        };
        double length = pick(4000, 40000);
        // A step changes the length by -4.0% to +5.0%. The first value in the list has already
        // taken one step.
        for (int i = 0; i < 24; ++i) lines->Add(length *= 1 + pick(-40, 50) / 1000.0);
        for (int i = 0; i < 16; ++i) builds->Add(pick(0, 9) < 7 ? 1 : -1);
        int usual = pick(20, 60);
        // Two draws spread the times by up to 30 either way, with values near the usual one more
        // likely than those far from it.
        for (int i = 0; i < 20; ++i) times->Add(usual + pick(-15, 15) + pick(-15, 15));
        covered = pick(55, 95);
        risk = pick(1, 4);
    }

    std::u16string Name() const { return name; }
    Ref<Numbers> Lines() const { return lines; }
    Ref<Numbers> Builds() const { return builds; }
    Ref<Numbers> Times() const { return times; }
    double Covered() const { return covered; }
    int Risk() const { return risk; }
    std::u16string Now() const { return base::FormatValue((*lines)[23], u"N0", base::Culture::Invariant()); }
    // Compares the last month with the one twelve before it, in percent with one decimal: a ratio
    // of 1.0834 gives 83.4, rounded to 83, and so 8.3.
    double Change() const { return std::round(((*lines)[23] / (*lines)[11] - 1) * 1000) / 10; }
    std::u16string ChangeText() const {
        // The three parts of the format are for values above, below and at zero; the second has a
        // real minus sign, not a hyphen.
        return base::FormatValue(Change(), u"+0.0;\u22120.0;0.0", base::Culture::Invariant()) + u"%";
    }

    static void Register() {
        base::Describe<LibraryFigures>(u"microcharts_tests")
            .Property(u"Name", &LibraryFigures::Name)
            .Property(u"Lines", &LibraryFigures::Lines)
            .Property(u"Builds", &LibraryFigures::Builds)
            .Property(u"Times", &LibraryFigures::Times)
            .Property(u"Covered", &LibraryFigures::Covered)
            .Property(u"Risk", &LibraryFigures::Risk)
            .Property(u"Now", &LibraryFigures::Now)
            .Property(u"Change", &LibraryFigures::Change)
            .Property(u"ChangeText", &LibraryFigures::ChangeText);
    }

private:
    std::u16string name;
    Ref<Numbers> lines = Make<Numbers>();
    Ref<Numbers> builds = Make<Numbers>();
    Ref<Numbers> times = Make<Numbers>();
    double covered;
    int risk;
};

/// The root is the list itself.
class LibraryAdapter : public grids::TreeListBoxItemAdapter {
    CLASS(LibraryAdapter, grids::TreeListBoxItemAdapter)
public:
    Value GetChildren(grids::TreeListBox&, const Value& item) override {
        // A row is not a list and gets an empty value, so the tree stays one level deep.
        return base::As<LibraryFigures::List>(item.Object()) ? item : Value();
    }
};

/// Libraries as rows, with charts in the columns that are given.
inline Ref<grids::TreeListView> MakeLibraryList(const Ref<LibraryFigures::List>& libraries, const std::string& columns) {
    // Markup and bindings go by names, so the types are registered before the build. This happens
    // again with each list, so registering must bear repetition.
    RegisterTypes();
    grids::RegisterTypes();
    LibraryFigures::Register();
    auto view = base::As<grids::TreeListView>(platform::Markup::Build(
        "<g:TreeListView xmlns='platform' xmlns:g='grids' xmlns:m='microcharts'><g:TreeListView.Columns>" + columns +
        "</g:TreeListView.Columns></g:TreeListView>"));
    view->SetItemAdapter(Make<LibraryAdapter>());
    view->SetRootItem(libraries);
    return view;
}

/// Those that the sheet and the measurement share.
inline std::string ChartColumn(const std::string& header, int width, const std::string& chart) {
    // The parts are pasted in unescaped: a header must not contain an apostrophe, and a chart can
    // use the prefixes that MakeLibraryList declares.
    return "<g:TreeListViewColumn Header='" + header + "' Width='" + std::to_string(width) +
           "'><g:TreeListViewColumn.CellTemplate><DataTemplate>" + chart +
           "</DataTemplate></g:TreeListViewColumn.CellTemplate></g:TreeListViewColumn>";
}

inline const std::string LinesColumn = ChartColumn("Lines, 24 months", 154,
                                                   "<m:MicroXYChart Height='16'><m:MicroLineSeries ItemsSource='{Binding "
                                                   "Lines}' MarkerVisibility='Last' MarkerStyleKinds='Last'/>"
                                                   "</m:MicroXYChart>");
inline const std::string BuildsColumn = ChartColumn(
    "Builds", 126, "<m:MicroXYChart Height='16'><m:MicroWinLossSeries ItemsSource='{Binding Builds}'/></m:MicroXYChart>");
// Covered lies between 55 and 95, so a row can end in any of the three ranges.
inline const std::string CoveredColumn = ChartColumn(
    "Tests covered", 144,
    "<m:MicroBulletGraph Height='16' Maximum='100' FeaturedMeasureValue='{Binding Covered}' ComparativeMeasureValue='85'>"
    "<m:MicroQualitativeRange Value='60'/><m:MicroQualitativeRange Value='80'/><m:MicroQualitativeRange Value='100'/>"
    "</m:MicroBulletGraph>");
// The longest time that can be drawn is 60 + 15 + 15 = 90, the end of this scale.
inline const std::string TimesColumn =
    ChartColumn("Time of a test", 143, "<m:MicroBoxPlot Height='12' Minimum='0' Maximum='90' Values='{Binding Times}'/>");

}  // namespace veltramond::microcharts
