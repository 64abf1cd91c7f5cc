/*
 * Gives the tests of the property grid an object to edit and a fixture that shows it in a headless
 * window. The fixture registers the types, opens the window and creates the grid in that order;
 * Show hands objects over and lets the layout finish. Tests then go from the name of a property to
 * its model, from there to its row and on to the editor inside the row. The object counts writes,
 * so a test can prove that looking at it changed nothing.
 */
#pragma once

#include "veltramond/base/description.h"
#include "veltramond/base/unicode.h"
#include "veltramond/grids/properties/property_attributes.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/properties/property_grid_item.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace veltramond::grids {

using platform::VirtualKey;
using platform::VisualTreeHelper;
using Texts = base::ObservableCollection<std::u16string>;

/// Something to edit that counts how often anybody writes to it.
class Options : public base::ObservableObject {
    CLASS(Options, base::ObservableObject)
public:
    int writes = 0;
    Ref<Texts> words = Make<Texts>(std::vector<std::u16string>{u"one", u"two"});

    const std::u16string& Title() const { return title; }
    void SetTitle(std::u16string value) { Set(title, std::move(value), u"Title"); }
    int TabSize() const { return tabSize; }
    // Refuses anything below 1 before it is counted, which gives the tests a value that parses as
    // a number and is still turned down.
    void SetTabSize(int value) {
        if (value < 1) throw base::ArgumentOutOfRangeException(u"value");
        Set(tabSize, value, u"TabSize");
    }
    double Scale() const { return scale; }
    void SetScale(double value) { Set(scale, value, u"Scale"); }
    bool IsOn() const { return isOn; }
    void SetIsOn(bool value) { Set(isOn, value, u"IsOn"); }
    platform::FontStyle Style() const { return style; }
    void SetStyle(platform::FontStyle value) { Set(style, value, u"Style"); }
    Ref<Texts> Words() const { return words; }
    int Count() const { return 7; }
    // Has no description in RegisterAll, so the grid shows no row for it.
    Color Ink() const { return Color::FromRgb(0x0F6CBD); }

private:
    // The type comes from the field alone, so a value that merely converts to it is accepted too.
    template <class T>
    void Set(T& field, std::type_identity_t<T> value, std::u16string_view name) {
        // Counted before the comparison: writing the same value again is a write as well.
        ++writes;
        SetProperty(field, std::move(value), name);
    }

    std::u16string title = u"untitled";
    int tabSize = 4;
    // One third has no finite decimal form. An editor that wrote its rounded text back would
    // change the number, and the count of writes would show it.
    double scale = 1.0 / 3;
    bool isOn = true;
    platform::FontStyle style = platform::FontStyle::Normal;
};

// Returns a value only so that a member of the fixture can be initialized with it. Default and
// Attribute belong to the property named just before them; a property without a setter, such as
// Count, is read-only.
inline bool RegisterAll() {
    RegisterTypes();
    base::Describe<Options>(u"tests")
        .Property(u"Title", &Options::Title, &Options::SetTitle)
        .Default(u"untitled")
        .Attribute(DisplayAttribute{.description = u"What it is called.", .groupName = u"Text"})
        .Property(u"TabSize", &Options::TabSize, &Options::SetTabSize)
        .Attribute(DisplayAttribute{.name = u"Tab size", .groupName = u"Text"})
        .Property(u"Scale", &Options::Scale, &Options::SetScale)
        .Property(u"IsOn", &Options::IsOn, &Options::SetIsOn)
        .Property(u"Style", &Options::Style, &Options::SetStyle)
        .Property(u"Words", &Options::Words)
        .Property(u"Count", &Options::Count);
    return true;
}

class Grid : public testing::Test {
protected:
    Grid() {
        // Leaves out what base classes describe, so the expected rows are those of the shown
        // class.
        grid->SetAreInheritedPropertiesBrowsable(false);
        host.SetContent(grid);
    }
    void Show(std::vector<Ref<Options>> objects) {
        using List = base::ObservableCollection<Value>;
        grid->SetDataObjects(Make<List>(std::vector<Value>(objects.begin(), objects.end())));
        host.RunUntilIdle();
    }
    // Joins the display names of the visible rows, categories included, so "Tab size" appears here
    // where Model wants "TabSize".
    std::string Rows() const {
        std::string text;
        auto& rows = grid->VisibleItems();
        for (int i = 0; i < rows.Count(); ++i) {
            text += (i ? "|" : "") + base::ToUtf8(static_cast<DataModelBase&>(*rows[i].Object()).DisplayName());
        }
        return text;
    }
    // Searches the visible rows only and returns the first with this name, or null. Categories are
    // no property models and are passed over, and below a closed parent nothing is found.
    Ref<PropertyModelBase> Model(std::u16string_view name) const {
        auto& rows = grid->VisibleItems();
        for (int i = 0; i < rows.Count(); ++i) {
            auto model = base::As<PropertyModelBase>(rows[i].Object());
            if (model && model->Name() == name) return model;
        }
        return nullptr;
    }
    // The container exists only for a row that has been laid out, so let the host run first after
    // a change. Editor dereferences the result.
    Ref<PropertyGridItem> Row(std::u16string_view name) const {
        return base::As<PropertyGridItem>(grid->ContainerFromItem(Model(name)));
    }
    template <class T>
    Ref<T> Editor(std::u16string_view name) const {
        return VisualTreeHelper::GetDescendant<T>(*Row(name));
    }

    // The order of these members matters. Types are registered before the grid is made, and the
    // view's scope is open while it lives; destruction runs the other way, so the grid goes before
    // the scope and the host.
    const bool types = RegisterAll();
    platform::HeadlessHost host{{400, 600}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<PropertyGrid> grid = Make<PropertyGrid>();
    Ref<Options> options = Make<Options>();
};

}  // namespace veltramond::grids
