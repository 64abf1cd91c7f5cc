/*
 * Draws the stock controls into PNG files in the test's temporary directory, for a person to look
 * at. A ControlSheet gathers rows of cells, one cell for each state, and Page sets them on a
 * themed background that a HeadlessHost renders. Popups need an open window, so DrawPopups works
 * on a live host and opens them there. The tests check that the pictures could be saved, not what
 * they show. RegisterTypes has to run before either function, as both make controls at once.
 */
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/message_dialog.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/thumb.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/controls/tool_tip.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

/// Shows every stock control in all its states, side by side, as a picture to look at.
class ControlSheet {
public:
    explicit ControlSheet(ElementTheme theme) {
        sheet->SetRequestedTheme(theme);
        sheet->SetSpacing(12);
        sheet->SetMargin(Thickness(24));
        // The heading is a row like the others, with an empty label, so its names stand exactly
        // above the columns. Its order must match the list of states in AddStates.
        AddRow(u"", {u"Normal", u"Pointer over", u"Pressed", u"Focused", u"Disabled"},
               [](const std::u16string& name) { return Text(name); });
    }

    using MakeCell = std::function<Ref<UIElement>(const std::u16string&)>;
    // Calls make for each name before it returns and does not keep it, so callers may pass lambdas
    // that capture their locals by reference.
    void AddRow(std::u16string title, const std::vector<std::u16string>& names, const MakeCell& make) {
        auto row = Make<StackPanel>();
        row->SetOrientation(Orientation::Horizontal);
        row->SetSpacing(16);
        auto label = Text(title);
        label->SetWidth(112);
        row->Children().Add(label);
        for (const auto& name : names) {
            auto cell = Make<Grid>();
            // Five cells make a row 112 + 5 * (16 + 144) = 912 wide. With the margin of 24 on both
            // sides that is 960, the width of the window in Draw, so a wider cell or a sixth state
            // would no longer fit.
            cell->SetWidth(144);
            cell->Children().Add(make(name));
            row->Children().Add(cell);
        }
        sheet->Children().Add(row);
    }

    template <class T>
    void AddStates(std::u16string title, std::function<void(T&)> prepare, std::u16string_view prefix = u"") {
        // The states are set by name and not by real input, which lets one picture show a pressed
        // and a focused control together.
        AddRow(title, {u"Normal", u"PointerOver", u"Pressed", u"Focused", u"Disabled"}, [&](const std::u16string& state) {
            auto control = Make<T>();
            prepare(*control);
            control->SetIsEnabled(state != u"Disabled");
            // The visual states come with the template, so it has to be applied before GoToState
            // can find them.
            control->ApplyTemplate();
            // The prefix picks the states of a checked or undecided control: "Checked" and
            // "Pressed" give "CheckedPressed". Focused is left without it, because focus has the
            // same state name whatever the prefix. GoToState comes last so that nothing done
            // before it replaces the state to be shown.
            VisualStateManager::GoToState(*control, state == u"Focused" ? state : std::u16string(prefix) + state, false);
            return control;
        });
    }

    Ref<UIElement> Page() {
        auto page =
            As<Grid>(Markup::Build("<Grid xmlns='platform' Background='{ThemeResource PageBrush}'"
                                   " Control.Foreground='{ThemeResource TextBrush}'/>"));
        // The grid lies above the sheet and does not get its theme from there. Without this its
        // two brushes could come from another theme than the controls.
        page->SetRequestedTheme(sheet->RequestedTheme());
        page->Children().Add(sheet);
        return page;
    }

private:
    static Ref<TextBlock> Text(const std::u16string& text) {
        auto block = Make<TextBlock>();
        block->SetText(text);
        block->SetVerticalAlignment(VerticalAlignment::Center);
        return block;
    }

    // Made before the constructor's body runs, which already sets it up. Page puts this very panel
    // into the grid, not a copy, so rows have to be added with that in mind.
    Ref<StackPanel> sheet = Make<StackPanel>();
};

void Draw(ElementTheme theme, double scale, const std::string& name) {
    ControlSheet sheet(theme);
    sheet.AddStates<Button>(u"Button", [](Button& button) { button.SetContent(u"Save as…"); });
    sheet.AddStates<ToggleButton>(u"Toggle button", [](ToggleButton& button) { button.SetContent(u"Match case"); });
    sheet.AddStates<ToggleButton>(
        u"Checked",
        [](ToggleButton& button) {
            button.SetContent(u"Match case");
            button.SetIsChecked(true);
        },
        u"Checked");
    sheet.AddStates<CheckBox>(u"Check box", [](CheckBox& box) { box.SetContent(u"Wrap lines"); });
    sheet.AddStates<CheckBox>(
        u"Checked",
        [](CheckBox& box) {
            box.SetContent(u"Wrap lines");
            box.SetIsChecked(true);
        },
        u"Checked");
    // nullopt is the third value of a check box, neither checked nor unchecked, and its states are
    // called "IndeterminateNormal" and so on.
    sheet.AddStates<CheckBox>(
        u"Neither",
        [](CheckBox& box) {
            box.SetContent(u"Wrap lines");
            box.SetIsChecked(std::nullopt);
        },
        u"Indeterminate");
    sheet.AddRow(u"Scroll bar", {u"Normal", u"PointerOver", u"Pressed"}, [](const std::u16string& state) {
        auto bar = Make<ScrollBar>();
        bar->SetOrientation(Orientation::Horizontal);
        bar->SetMaximum(100);
        bar->SetValue(30);
        bar->SetViewportSize(60);
        bar->ApplyTemplate();
        // The states to show belong to the thumb and not to the bar. The thumb exists only once
        // the bar's template is applied, and needs its own template before it has states.
        auto thumb = VisualTreeHelper::GetDescendant<Thumb>(*bar);
        thumb->ApplyTemplate();
        VisualStateManager::GoToState(*thumb, state, false);
        return bar;
    });
    sheet.AddRow(u"Scroll viewer", {u"Vertical", u"Both"}, [&](const std::u16string& name) {
        bool isWrapped = name == u"Vertical";
        auto text = Make<TextBlock>();
        text->SetText(u"Shows a part of something that is larger than the room there is.\nIts bars tell which part.");
        text->SetTextWrapping(isWrapped ? TextWrapping::Wrap : TextWrapping::NoWrap);
        auto viewer = Make<ScrollViewer>();
        viewer->SetContent(text);
        viewer->SetHeight(isWrapped ? 64 : 48);
        // Without a horizontal bar the text is held to the viewer's width and wraps downwards. In
        // the other cell it keeps its long lines, and both bars may appear.
        ScrollViewer::SetHorizontalScrollBarVisibility(
            *viewer, isWrapped ? ScrollBarVisibility::Disabled : ScrollBarVisibility::Auto);
        return viewer;
    });
    // One collection serves all the list boxes and combo boxes below.
    auto names = Make<base::ObservableCollection<std::u16string>>(
        std::vector<std::u16string>{u"Plain text", u"C++", u"Markdown", u"Python", u"Rust", u"SQL"});
    sheet.AddRow(u"List box", {u"Normal", u"Long", u"Disabled"}, [&](const std::u16string& name) {
        auto list = Make<ListBox>();
        list->SetItemsSource(names);
        list->SetSelectedIndex(1);
        // 104 is meant to be too low for the six names, so that the list has to scroll; Auto
        // leaves the height to the content.
        list->SetHeight(name == u"Long" ? 104 : Auto);
        list->SetIsEnabled(name != u"Disabled");
        list->SetVerticalAlignment(VerticalAlignment::Top);
        return list;
    });
    sheet.AddStates<ComboBox>(u"Combo box", [&](ComboBox& box) {
        box.SetItemsSource(names);
        box.SetSelectedIndex(2);
        box.SetWidth(128);
    });
    sheet.AddStates<TextBox>(u"Text box", [](TextBox& box) { box.SetText(u"main.cpp"); });
    sheet.AddStates<TextBox>(u"Empty", [](TextBox& box) { box.SetPlaceholderText(u"Search"); });
    HeadlessHost host({960, 720}, scale);
    host.SetContent(sheet.Page());
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

/// Shows what opens above the page.
void DrawPopups(ElementTheme theme, double scale, const std::string& name) {
    HeadlessHost host({640, 400}, scale);
    // Keeps the host's view in force while the popups are made and opened; it is declared after
    // the host because it needs the view.
    ViewContext::Scope window(host.View());
    auto page =
        As<Grid>(Markup::Build("<Grid xmlns='platform' Background='{ThemeResource PageBrush}'"
                               " Control.Foreground='{ThemeResource TextBrush}'/>"));
    page->SetRequestedTheme(theme);
    auto box = Make<ComboBox>();
    for (auto item : {u"Plain text", u"C++", u"Markdown", u"Python", u"Rust", u"SQL"}) box->Items().Add(item);
    box->SetSelectedIndex(1);
    box->SetWidth(144);
    box->SetMargin(Thickness(24));
    box->SetVerticalAlignment(VerticalAlignment::Top);
    page->Children().Add(box);
    host.SetContent(page);

    auto menu = Make<MenuFlyout>();
    // Returns the item with its own type, so that a call can go on with SetIsEnabled or
    // SetIsChecked. The separator has no text and is added directly.
    auto add = [&](std::u16string text, auto item) {
        item->SetText(std::move(text));
        menu->Items().Add(item);
        return item;
    };
    add(u"Undo", Make<MenuFlyoutItem>());
    add(u"Redo", Make<MenuFlyoutItem>())->SetIsEnabled(false);
    menu->Items().Add(Make<MenuFlyoutSeparator>());
    add(u"Cut", Make<MenuFlyoutItem>());
    add(u"Copy", Make<MenuFlyoutItem>());
    add(u"Wrap lines", Make<ToggleMenuFlyoutItem>())->SetIsChecked(true);
    box->SetIsDropDownOpen(true);
    menu->ShowAt(*page, {208, 52});
    // End goes to the last entry and Up one back, so that the picture shows a marked entry.
    host.PressKey(VirtualKey::End);
    host.PressKey(VirtualKey::Up);

    auto tip = Make<ToolTip>();
    tip->SetContent(u"Replaces all that was found");
    tip->SetPlacementTarget(page);
    tip->SetHorizontalOffset(400);
    tip->SetVerticalOffset(52);
    tip->SetPlacement(PlacementMode::Left);
    tip->SetIsOpen(true);
    host.RunUntilIdle();
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));

    auto dialog = Make<MessageDialog>(u"Veltramond has searched the whole document and found nothing.", u"Find");
    // Nobody presses a button here, so waiting for the answer would never end.
    dialog->ShowAsync().Forget();
    host.RunUntilIdle();
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + "-message.png"));
}

TEST(ControlSheet, IsDrawnInBothThemesAtEveryScale) {
    RegisterTypes();
    // Every call has a name of its own, since the name becomes the file's and a repeated one would
    // replace an earlier picture.
    Draw(ElementTheme::Light, 1, "controls-light");
    Draw(ElementTheme::Dark, 1.25, "controls-dark-125");
    Draw(ElementTheme::Light, 2, "controls-light-200");
    DrawPopups(ElementTheme::Light, 1, "popups-light");
    DrawPopups(ElementTheme::Dark, 1.25, "popups-dark-125");
}

}  // namespace
}  // namespace veltramond::platform
