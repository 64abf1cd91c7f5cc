/*
 * Plays random clicks, drags, keys, texts and changes against a window without a screen, filled
 * with edit boxes, pickers, a tree list and a property grid. After each step it checks rules that
 * hold whatever was done: popups stay inside, bound boxes agree, boxes show their values,
 * read-only ones keep theirs, and now and then that the picture is fresh. The random numbers of a
 * step come from the seed and the step's number alone, so a step can be left out without changing
 * the draws of the others. The test uses this to shorten a failing run, and prints the story that
 * remains with the settings to play it again.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/description.h"
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/mdi_host.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/register_types.h"
#include "veltramond/docking/windows/document_window.h"
#include "veltramond/docking/windows/tool_window.h"
#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/gridboxes/property_editors.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/controls/embedded_text_box.h"

#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>
#include <numeric>
#include <random>
#include <sstream>

namespace veltramond::app {
namespace {

using namespace std::chrono_literals;
using base::Make;
using base::Ref;
using base::Value;
using editboxes::PartEditBoxBase;
using platform::Point;
using platform::UIElement;
using platform::VirtualKey;
using platform::VisualTreeHelper;

// Each text becomes a document window of its own. The page with the twins must stay the last, and
// its boxes must come in pairs, because the constructor takes neighbours on the last page as bound
// to each other.
constexpr const char* Pages[] = {
    R"(
<ScrollViewer xmlns='platform' xmlns:x='markup' xmlns:e='editboxes'><StackPanel Spacing='8' Margin='8'>
  <e:AutoCompleteBox PlaceholderText='Search'/>
  <e:EnumEditBox EnumType='{x:Type HorizontalAlignment}' Header='Alignment'/>
  <e:EnumEditBox EnumType='{x:Type HorizontalAlignment}' IsEditable='False'/>
  <e:EnumEditBox EnumType='{x:Type e:PartEditBoxCommitTriggers}' IsNullAllowed='True'/>
  <e:CountryComboBox SelectedValue='SE'/>
  <e:Int32EditBox Format='N0' Value='1024'/>
  <e:DoubleEditBox Value='12.5'/>
  <e:PointEditBox/>
  <e:RectEditBox/>
  <e:ThicknessEditBox/>
  <e:CornerRadiusEditBox/>
  <e:GuidEditBox/>
  <e:MaskedTextBox Mask='+49 30 ### ####' MaskKind='Wildcard' PromptChar='_' PromptVisibility='Always'/>
</StackPanel></ScrollViewer>)",
    R"(
<ScrollViewer xmlns='platform' xmlns:x='markup' xmlns:e='editboxes'><StackPanel Spacing='8' Margin='8'>
  <e:DateTimeEditBox/>
  <e:DateEditBox IsReadOnly='True'/>
  <e:TimeEditBox IsNullAllowed='True'/>
  <e:TimeSpanEditBox Value='1:30:00'/>
  <e:ColorEditBox Value='#0F6CBD' IsAlphaEnabled='False'/>
  <e:ColorEditBox IsNullAllowed='True'/>
  <e:BrushEditBox Value='Green'/>
  <e:Rating Value='3'/>
  <e:DoublePicker Minimum='0' Maximum='100' Value='35'/>
  <e:MonthCalendar IsWeekNumberColumnVisible='True' IsClearButtonVisible='True' SelectionMode='Extended'/>
</StackPanel></ScrollViewer>)",
    R"(
<ScrollViewer xmlns='platform' xmlns:x='markup' xmlns:e='editboxes'><StackPanel Spacing='8' Margin='8'>
  <e:Calculator Value='1234.5'/>
  <e:TimePicker/>
  <e:DateTimePicker/>
  <e:ColorPicker Value='#0F6CBD' IsComparisonValueVisible='True'/>
  <e:BrushPicker/>
</StackPanel></ScrollViewer>)",
    // Twins: the second one is bound to the first.
    R"(
<ScrollViewer xmlns='platform' xmlns:x='markup' xmlns:e='editboxes'><StackPanel Spacing='8' Margin='8'>
  <e:DoubleEditBox x:Name='Weight' Value='12.5'/>
  <e:DoubleEditBox Value='{Binding Value, ElementName=Weight, Mode=TwoWay}'/>
  <e:ThicknessEditBox x:Name='Edge' Value='1,2,3,4'/>
  <e:ThicknessEditBox Value='{Binding Value, ElementName=Edge, Mode=TwoWay}'/>
  <e:DateTimeEditBox x:Name='Start'/>
  <e:DateEditBox CanRetainTime='True' Value='{Binding Value, ElementName=Start, Mode=TwoWay}'/>
  <e:TimeSpanEditBox x:Name='Length' Value='1:30:00'/>
  <e:TimeSpanEditBox Format='hh:mm' Value='{Binding Value, ElementName=Length, Mode=TwoWay}'/>
  <e:BrushEditBox x:Name='Fill' Value='Green'/>
  <e:BrushEditBox IsGradientAllowed='False' Value='{Binding Value, ElementName=Fill, Mode=TwoWay}'/>
  <e:EnumEditBox x:Name='Side' EnumType='{x:Type HorizontalAlignment}'/>
  <e:EnumEditBox EnumType='{x:Type HorizontalAlignment}' Value='{Binding Value, ElementName=Side, Mode=TwoWay}'/>
</StackPanel></ScrollViewer>)",
};

/// Somebody who uses every control of one window, and never as it was meant. What happens in a step depends on the seed, on
/// the step's number and on what was done before it.
class ControlsUser {
public:
    ControlsUser(unsigned seed, std::string& story) : seed(seed), story(story) {
        // What a former user copied would be pasted by this one, and the same seed would then tell
        // another story.
        platform::Clipboard::SetContent(nullptr);
        auto workspace = Make<docking::Workspace>();
        workspace->SetContent(Make<docking::TabbedMdiHost>());
        site->SetChild(workspace);
        site->SetCanDocumentWindowsFloat(true);
        host.SetContent(site);
        int number = 0;
        for (auto* page : Pages) {
            auto content = base::As<platform::ScrollViewer>(platform::Markup::Build(page));
            panels.push_back(base::As<platform::StackPanel>(content->Content().Object()));
            // Titles run from "boxes1" on. The digit is made by adding to a single character,
            // which works for up to nine pages.
            Document(std::u16string(u"boxes") + static_cast<char16_t>(u'1' + number++), content);
        }
        auto boxes = panels.back()->Children();
        // Children 0 and 1 make the first pair, 2 and 3 the second, so the twelve boxes give six
        // pairs. The bound i + 1 keeps a last box without a partner out.
        for (int i = 0; i + 1 < boxes.Count(); i += 2) {
            twins.emplace_back(base::As<PartEditBoxBase>(boxes[i]), base::As<PartEditBoxBase>(boxes[i + 1]));
        }
        columns = base::As<grids::TreeListView>(platform::Markup::Build(
            "<TreeListView xmlns='grids' CanColumnsReorder='True' SelectionMode='Extended'><TreeListView.Columns>"
            "<TreeListViewColumn Header='Name' Width='1*' SortDirection='Ascending'/>"
            "<TreeListViewColumn Header='Size' Width='80' CellHorizontalAlignment='Right'/>"
            "<TreeListViewColumn Header='Changed'/></TreeListView.Columns></TreeListView>"));
        for (const auto& column : columns->Columns()) {
            // All three columns show the Name of an item, which the test has to describe before
            // the first user is made.
            column->SetDisplayMemberBinding(Make<platform::Binding>(platform::Binding::Settings{.path = u"Name"}));
        }
        columns->SetItemAdapter(Make<grids::ItemAdapter>());
        tree = grids::Tree(u"a(b(c d e(f g)) h) i(j k l m n o p) q r s t u v w x y z(1 2 3(4 5 6 7 8 9 0))");
        columns->SetRootItem(tree);
        gridboxes::BuiltinPropertyEditors::SetIsEnabled(*properties, true);
        ShowProperties();
        Tool(u"columns", columns, docking::Side::Left);
        Tool(u"properties", properties, docking::Side::Right);
        // The window comes to rest before the first step, so that step does not get mixed up with
        // the building.
        host.RunUntilIdle();
    }

    void Do(int step) {
        // The generator is seeded anew for each step from both numbers. Step 17 draws the same
        // numbers whether or not step 16 was played. What they lead to still depends on the state
        // of the window.
        std::seed_seq numbers{seed, static_cast<unsigned>(step)};
        random.seed(numbers);
        story += std::to_string(step);
        try {
            // The values are taken before the user acts and compared after everything has settled.
            auto fixed = ReadOnlyValues();
            Act();
            host.RunUntilIdle();
            // One time in three some time passes, so both what happens at once and what waits for
            // a timer get checked.
            if (Below(3) == 0) host.Advance(300ms);
            Check();
            for (const auto& [box, value] : fixed) {
                Expect(box->GetValue(box->ValueKey()) == value,
                       "a read-only box has changed: " + base::ToUtf8(box->GetType().Name()));
            }
            // Looking at the picture paints the whole window again, so it is done only one time in
            // twelve.
            if (Below(12) == 0) CheckPicture();
        } catch (const std::exception& exception) {
            // An exception out of a control is a fault like any other and ends the run with its
            // message.
            Expect(false, exception.what());
        }
        story += '\n';
    }
    const std::string& Fault() const { return fault; }

private:
    void Document(const std::u16string& title, const Ref<UIElement>& content) {
        docking::DocumentWindow::Create(site, title, title, nullptr, content)->Activate();
    }
    void Tool(const std::u16string& title, const Ref<UIElement>& content, docking::Side side) {
        docking::ToolWindow::Create(site, title, title, nullptr, content)->Dock(site, side);
    }
    // Gives 0 to count - 1, so count must not be 0. The generator's numbers are fixed by the
    // standard and the remainder is too, while std::uniform_int_distribution may give others with
    // another library.
    int Below(size_t count) { return static_cast<int>(random() % count); }
    template <class List>
    decltype(auto) AnyOf(const List& list) {
        // The list must not be empty. Where the list gives a reference, this passes it on, so it
        // lives no longer than the list does.
        return list[Below(std::size(list))];
    }
    void Note(const std::string& what) { story += " " + what; }
    void Expect(bool isTrue, std::string_view otherwise) {
        // Only the first fault is kept, since later ones may just follow from it.
        if (!isTrue && fault.empty()) fault = otherwise;
    }

    // --- What the user sees

    std::vector<Ref<UIElement>> Roots() {
        // The window's own content comes first and the popups follow in the order of the view, so
        // the last root is the popup on top, or the site when none is open.
        std::vector<Ref<UIElement>> roots{site};
        for (const auto& popup : host.View().OpenPopups()) {
            if (popup->Child()) roots.push_back(popup->Child());
        }
        return roots;
    }
    /// Mostly of what came up last.
    Ref<UIElement> AnyElement() {
        auto roots = Roots();
        // Three times in four it is the last root, and otherwise any of them, the last included. A
        // popup that just came up thus gets most of the attention before something closes it.
        auto& root = Below(4) ? roots.back() : AnyOf(roots);
        auto all = VisualTreeHelper::GetAllDescendants<platform::Control>(*root);
        // Controls without width or visibility cannot be hit. If none is left, the root itself is
        // taken.
        std::erase_if(all, [](const auto& each) { return each->ActualWidth() == 0 || !VisualTreeHelper::IsVisible(*each); });
        return all.empty() ? root : Ref<UIElement>(AnyOf(all));
    }
    Point AnyPlace() {
        // One time in five the place has nothing to do with any control. It lies between -20 and
        // 1279 across and -20 and 879 down, so in a window of 1200 by 800 it may also be outside.
        if (Below(5) == 0) return Point(Below(1300) - 20, Below(900) - 20);
        auto element = AnyElement();
        Note(base::ToUtf8(element->GetType().Name()));
        auto size = element->RenderSize();
        // The place is given in hundredths of the size, 0 and 100 included, so the very edges are
        // hit as well. At a width of 200, a draw of 25 gives 50.
        return element->TransformToVisual(nullptr).Transform(
            {size.width * Below(101) / 100, size.height * Below(101) / 100});
    }
    /// Without those that are a part of another control, which decides for them.
    std::vector<Ref<PartEditBoxBase>> Boxes() {
        std::vector<Ref<PartEditBoxBase>> boxes;
        for (const auto& panel : panels) {
            for (const auto& child : panel->Children()) {
                // Children of other kinds on the pages, such as the calendar, give null here and
                // are left out.
                if (auto box = base::As<PartEditBoxBase>(child)) boxes.push_back(box);
            }
        }
        return boxes;
    }
    Ref<PartEditBoxBase> AnyBox() {
        auto all = Boxes();
        // There may be no box left when all have been taken out, so callers have to check for
        // null.
        return all.empty() ? nullptr : AnyOf(all);
    }

    // --- What the user does

    void Act() {
        using enum platform::VirtualKeyModifiers;
        // Out of a hundred steps about 35 click, 10 drag, 7 turn the wheel, 23 press keys, 13
        // type, 3 resize and 9 meddle. Any change to the draws in here gives every seed another
        // story, and steps noted before no longer lead to the same fault.
        int what = Below(100);
        if (what < 35) {
            Note("click");
            host.MovePointer(AnyPlace());
            bool isRight = Below(12) == 0;
            // One time in five the button is pressed twice with no time between, which makes a
            // double click.
            for (int times = Below(5) ? 1 : 2; times > 0; --times) {
                host.PressPointer(isRight ? platform::PointerUpdateKind::RightButtonPressed
                                          : platform::PointerUpdateKind::LeftButtonPressed);
                host.ReleasePointer(isRight ? platform::PointerUpdateKind::RightButtonReleased
                                            : platform::PointerUpdateKind::LeftButtonReleased);
            }
        } else if (what < 45) {
            Note("drag");
            host.MovePointer(AnyPlace());
            host.PressPointer();
            // Up to four places are visited with the button down. The program may change controls
            // in the middle of this, so a control can be taken out or disabled while it is being
            // dragged.
            for (int moves = Below(5); moves > 0; --moves) {
                host.MovePointer(AnyPlace());
                if (Below(3) == 0) host.Advance(50ms);
                if (Below(20) == 0) Meddle();
            }
            // Escape comes before the release, so a drag that was called off still gets the button
            // going up.
            if (Below(10) == 0) host.PressKey(VirtualKey::Escape);
            host.ReleasePointer();
        } else if (what < 52) {
            Note("wheel");
            host.MovePointer(AnyPlace());
            for (int turns = 1 + Below(4); turns > 0; --turns)
                host.Wheel((Below(2) ? 1 : -1) * (1 + Below(300)), Below(5) == 0);
        } else if (what < 75) {
            constexpr VirtualKey Keys[] = {VirtualKey::Tab,    VirtualKey::Enter,    VirtualKey::Escape, VirtualKey::Up,
                                           VirtualKey::Down,   VirtualKey::Left,     VirtualKey::Right,  VirtualKey::Home,
                                           VirtualKey::End,    VirtualKey::PageUp,   VirtualKey::Back,   VirtualKey::Space,
                                           VirtualKey::Delete, VirtualKey::PageDown, VirtualKey::F2,     VirtualKey::A,
                                           VirtualKey::C,      VirtualKey::V,        VirtualKey::X,      VirtualKey::Z,
                                           VirtualKey::F4};
            // None stands here four times, so four keys out of seven come without a modifier.
            constexpr platform::VirtualKeyModifiers Modifiers[] = {None, None, None, None, Shift, Control, Menu};
            for (int presses = 1 + Below(4); presses > 0; --presses) {
                auto key = AnyOf(Keys);
                auto modifiers = AnyOf(Modifiers);
                Note("key " + std::to_string(static_cast<int>(key)) + "/" + std::to_string(static_cast<int>(modifiers)));
                host.PressKey(key, modifiers);
            }
        } else if (what < 88) {
            // Each text suits some boxes and not others: "99999999999" does not fit into 32 bits,
            // "2,5;3,5" has commas for decimals, and there are digits of another script and a
            // character that takes two units of UTF-16.
            constexpr std::u16string_view Texts[] = {u"1",           u"0",        u"-",          u",",   u".",    u"12",
                                                     u"99999999999", u"a",        u"p",          u" ",   u"red",  u"#12345",
                                                     u"1:30",        u"1/2/2021", u"NaN",        u"1e9", u"Left", u"Auto",
                                                     u"∞",           u"(",        u"\U0001F600", u"١٢",  u"-1",   u"2,5;3,5",
                                                     u"23:59:59.9",  u"inherit",  u"*",          u"/0="};
            auto text = AnyOf(Texts);
            Note("type " + base::ToUtf8(text));
            // One time in four everything is selected first, so the text replaces the old one.
            // Otherwise it goes in at the caret and often makes something that cannot be read.
            if (Below(4) == 0) host.PressKey(VirtualKey::A, Control);
            host.Type(std::u16string(text));
        } else if (what < 91) {
            // Mostly the window is 300 to 1299 wide and 200 to 899 high. One time in six, drawn
            // for each side by itself, it shrinks to at most 100 or 60.
            platform::Size size(Below(6) ? 300 + Below(1000) : 1 + Below(100), Below(6) ? 200 + Below(700) : 1 + Below(60));
            Note("resize " + std::to_string(size.width) + " " + std::to_string(size.height));
            host.Resize(size);
            // Three times in four the window gets its first size back at once. Otherwise later
            // steps go on in the odd size, where much is out of reach.
            if (Below(4)) host.Resize({1200, 800});
        } else {
            Meddle();
        }
    }

    /// One control, or what several have in common.
    void ShowProperties() {
        examined.clear();
        // Picks one to three elements, as the count runs down to 0 inclusive. The same element may
        // be picked twice, and a panel that is empty adds nothing.
        for (int count = Below(3); count >= 0; --count) {
            auto children = AnyOf(panels)->Children();
            if (children.Count() > 0) examined.push_back(children[Below(children.Count())]);
        }
        properties->SetDataObjects(Make<base::ObservableCollection<Ref<UIElement>>>(examined));
    }

    /// The program goes on meanwhile.
    void Meddle() {
        auto panel = AnyOf(panels);
        auto children = panel->Children();
        // Putting back has two of the twelve numbers and taking out has one, so the pages do not
        // run empty in a long story.
        switch (Below(12)) {
            case 0:
                if (children.Count() == 0) break;
                Note("take out");
                // The element is noted with its panel first and then removed by way of that note,
                // so a single draw decides for both.
                removed.emplace_back(panel, children[Below(children.Count())]);
                children.Remove(*removed.back().second);
                break;
            case 1:
            case 2:
                if (removed.empty()) break;
                Note("put back");
                // It goes to the front and not to its old place, so the order on the page changes
                // over time. The twins are held as pairs from the beginning and do not depend on
                // it.
                removed.back().first->Children().Insert(0, removed.back().second);
                removed.pop_back();
                break;
            case 3:
                if (auto box = AnyBox()) {
                    Note("read-only");
                    box->SetIsReadOnly(!box->IsReadOnly());
                }
                break;
            case 4:
                if (auto box = AnyBox()) {
                    Note("editable");
                    box->SetIsEditable(!box->IsEditable());
                }
                break;
            case 5:
                if (auto box = AnyBox()) {
                    Note("null");
                    box->SetIsNullAllowed(!box->IsNullAllowed());
                }
                break;
            case 6:
                if (auto control = base::As<platform::Control>(AnyElement())) {
                    Note("enabled " + base::ToUtf8(control->GetType().Name()));
                    control->SetIsEnabled(!control->IsEnabled());
                    // The control is noted whether it was switched off or on, and perhaps more
                    // than once. That does no harm, because "enable all" switches everything noted
                    // on.
                    disabled.push_back(control);
                }
                break;
            case 7:
                Note("enable all");
                for (const auto& control : disabled) control->SetIsEnabled(true);
                disabled.clear();
                break;
            case 8:
                Note("show properties");
                ShowProperties();
                break;
            case 9: {
                Note("change the tree");
                auto& items = *tree->children;
                if (items.Count() > 0 && Below(2)) {
                    items.RemoveAt(Below(items.Count()));
                } else {
                    // One more than the count is allowed, so the new item can also go behind the
                    // last one.
                    items.Insert(Below(items.Count() + 1), Make<grids::Item>(u"new"));
                }
                break;
            }
            case 10: {
                auto window = AnyOf(site->AllDockingWindows());
                Note("window " + base::ToUtf8(*window->Title()));
                int way = Below(4);
                if (way == 0) window->Close();
                if (way == 1) window->Activate();
                if (way == 2) window->Float();
                if (way == 3) window->Open();
                break;
            }
            default:
                Note("inactive");
                // The window loses its activation and gets it back within one step, which is when
                // popups and unfinished entries have to decide what becomes of them.
                host.SetActive(false);
                host.SetActive(true);
        }
    }

    // --- What must be true

    void Check() {
        auto size = host.Window().Bounds();
        for (const auto& root : Roots()) {
            // The site is the window's content and no popup, and menus are left out. A window
            // below 500 in either direction may be too small to hold a popup, so nothing is asked
            // of it there.
            if (root == site || base::As<platform::MenuFlyoutPresenter>(root) || size.width < 500 || size.height < 500)
                continue;
            auto bounds = root->TransformToVisual(nullptr).TransformBounds(platform::Rect({}, root->RenderSize()));
            // One pixel of slack on each side allows for borders and rounding.
            Expect(bounds.x > -1 && bounds.y > -1 && bounds.Right() < size.width + 1 && bounds.Bottom() < size.height + 1,
                   "a popup leaves the window: " + base::ToUtf8(root->GetType().Name()) + " " + std::to_string(bounds.x) +
                       ", " + std::to_string(bounds.y) + " to " + std::to_string(bounds.Right()) + ", " +
                       std::to_string(bounds.Bottom()));
        }
        for (const auto& [one, other] : twins) {
            // A box that was taken out of its page has no parent, and the two need not agree for
            // that time. They have to again once both are back.
            bool areBoth = one->VisualParent() && other->VisualParent();
            Expect(!areBoth || one->GetValue(one->ValueKey()) == other->GetValue(other->ValueKey()),
                   "bound boxes hold " + base::ToUtf8(one->ValueText()) + " and " + base::ToUtf8(other->ValueText()) + ": " +
                       base::ToUtf8(one->GetType().Name()));
        }
        auto focused = platform::FocusManager::GetFocusedElement();
        for (const auto& box : VisualTreeHelper::GetAllDescendants<PartEditBoxBase>(*site)) {
            auto text = VisualTreeHelper::GetDescendant<ui::EmbeddedTextBox>(*box);
            // The box with the focus may hold text that is not finished yet, so it is allowed to
            // differ from the value. Boxes without a text box inside have nothing to compare.
            if (!text || text == focused) continue;
            Expect(text->Text() == box->ValueText(), "a box shows " + base::ToUtf8(text->Text()) + " for " +
                                                         base::ToUtf8(box->ValueText()) + ": " +
                                                         base::ToUtf8(box->GetType().Name()));
        }
    }

    // Gathers the boxes whose value no step may change. A box shown in the property grid is left
    // out, because the grid can set its value past the box's own input, and so are boxes without a
    // value.
    std::vector<std::pair<Ref<PartEditBoxBase>, Value>> ReadOnlyValues() {
        std::vector<std::pair<Ref<PartEditBoxBase>, Value>> values;
        for (const auto& box : Boxes()) {
            auto value = box->GetValue(box->ValueKey());
            bool isExamined = std::ranges::find(examined, box) != examined.end();
            // Its twin may be edited.
            isExamined |=
                std::ranges::any_of(twins, [&](const auto& pair) { return pair.first == box || pair.second == box; });
            if (box->IsReadOnly() && !value.IsNull() && !isExamined) values.emplace_back(box, value);
        }
        return values;
    }

    /// What is on the screen must be what a window shows that lays out and paints everything anew.
    void CheckPicture() {
        Note("look");
        // The pointer leaves and three seconds pass, so that highlights and animations have ended.
        // Otherwise the second picture could differ just because it was taken later.
        host.MovePointer({-1, -1});
        host.Advance(3s);
        // Places and pixels must both be taken before anything is invalidated, since they are the
        // state under test.
        auto places = Places();
        auto pixels = Pixels();
        for (const auto& root : Roots()) {
            // Every element below every root is told to measure, arrange and paint again, so
            // nothing remembered from earlier can help the second picture.
            for (const auto& element : VisualTreeHelper::GetAllDescendants<UIElement>(*root)) {
                element->InvalidateMeasure();
                element->InvalidateArrange();
                element->InvalidateRender();
            }
        }
        host.RunUntilIdle();
        auto fresh = Places();
        // Finds the first element that is elsewhere or of another size now. This is only a hint
        // for the message: a difference in places alone is no fault as long as the pixels agree.
        auto [former, place] = std::ranges::mismatch(places, fresh);
        std::string moved = former != places.end() && place != fresh.end() ? *former + " is now " + *place : "";
        // Gradients and letters may be rounded otherwise at the edge of what is painted.
        auto now = Pixels();
        auto isSame = [](platform::Color one, platform::Color other) {
            // The largest difference among the three colours counts. 100 against 123 is the same,
            // and 100 against 124 is not.
            return std::max({std::abs(one.r - other.r), std::abs(one.g - other.g), std::abs(one.b - other.b)}) < 24;
        };
        int width = host.Picture().PixelWidth();
        int different = 0;
        for (size_t i = 0; i < std::min(now.size(), pixels.size()); ++i) {
            // Nineteen different pixels are let pass and the twentieth is the fault. The count
            // goes up only for pixels that differ, because the second half is not evaluated for
            // the others.
            if (isSame(now[i], pixels[i]) || ++different < 20) continue;
            auto pixel = static_cast<int>(i);
            // The index is turned back into a place, as Pixels goes row by row: at a width of
            // 1200, index 2405 is 5 across and 2 down.
            return Expect(false, "the picture was stale at " + std::to_string(pixel % width) + ", " +
                                     std::to_string(pixel / width) + "; " + moved);
        }
    }
    std::vector<platform::Color> Pixels() {
        std::vector<platform::Color> pixels;
        const auto& picture = host.Picture();
        for (int y = 0; y < picture.PixelHeight(); ++y) {
            for (int x = 0; x < picture.PixelWidth(); ++x) pixels.push_back(picture.PixelAt(x, y));
        }
        return pixels;
    }
    std::vector<std::string> Places() {
        std::vector<std::string> places;
        for (const auto& root : Roots()) {
            for (const auto& element : VisualTreeHelper::GetAllDescendants<UIElement>(*root)) {
                if (!VisualTreeHelper::IsVisible(*element)) continue;
                // The element's own origin is carried into the window's coordinates, so two lists
                // can be compared without regard to parents. Rounding to tenths keeps tiny
                // differences of the sums out.
                auto place = element->TransformToVisual(nullptr).Transform({});
                std::ostringstream text;
                text << base::ToUtf8(element->GetType().Name()) << " " << std::round(place.x * 10) / 10 << " "
                     << std::round(place.y * 10) / 10 << " " << element->RenderSize().width << " x "
                     << element->RenderSize().height;
                places.push_back(text.str());
            }
        }
        return places;
    }

    unsigned seed;
    std::mt19937 random;
    // Belongs to the caller, who still reads it after this user is gone.
    std::string& story;
    // Empty as long as nothing went wrong. It is declared before the listener below, which writes
    // to it and is destroyed first.
    std::string fault;
    // What a control refuses in the property grid is told there, and is no fault.
    base::LogListener log{
        [this](const std::u16string& line) { Expect(line.starts_with(u"Changing "), base::ToUtf8(line)); }};
    // Numbers and dates are read and written as in this culture on any machine, so a seed means
    // the same everywhere. It stands before the controls because they are built under it.
    base::CultureScope english{u"en-US"};

    // The order from here on matters. Controls are made while the host's view is the current one,
    // so host and scope come before the site and the rest, and are destroyed after them.
    platform::HeadlessHost host{{1200, 800}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<docking::DockSite> site = Make<docking::DockSite>();
    std::vector<Ref<platform::StackPanel>> panels;
    std::vector<std::pair<Ref<PartEditBoxBase>, Ref<PartEditBoxBase>>> twins;
    // Each element with the panel it came from. The last one taken out is the first to be put
    // back.
    std::vector<std::pair<Ref<platform::StackPanel>, Ref<UIElement>>> removed;
    std::vector<Ref<platform::Control>> disabled;
    Ref<grids::TreeListView> columns;
    Ref<grids::Item> tree;
    Ref<grids::PropertyGrid> properties = Make<grids::PropertyGrid>();
    std::vector<Ref<UIElement>> examined;  // in the property grid, which may change them
};

/// By hand: CONTROLS_USER_SEED for where to begin, CONTROLS_USER_SEEDS for how many, CONTROLS_USER_STEPS to tell one story
/// again, all of it or some steps.
TEST(RandomControlsUser, DoesNoHarm) {
    // The markup of the pages names types by their short names, so they must be registered before
    // a user is made.
    docking::RegisterTypes();
    gridboxes::RegisterTypes();
    base::Describe<grids::Item>(u"tests").Property(u"Name", &grids::Item::Name);
    auto setting = [](const char* name, int otherwise) {
        const char* value = std::getenv(name);
        // Text that is not a number gives 0. For the number of seeds this means that no round is
        // played at all.
        return value ? std::atoi(value) : otherwise;
    };
    // Without a choice the steps are 1 to 150.
    std::vector<int> all(150);
    std::iota(all.begin(), all.end(), 1);
    const char* chosen = std::getenv("CONTROLS_USER_STEPS");
    if (chosen) {
        std::istringstream numbers(chosen);
        // Reads numbers parted by blanks, such as "3 17 42", up to the first thing that is none.
        // The failure message prints them in just this form.
        all.assign(std::istream_iterator<int>(numbers), {});
    }
    std::string story;
    // Plays the steps with a new user in a new window and gives the first fault, or an empty text.
    // The story starts over each time, so it tells of the latest run only. On a fault the list is
    // cut behind the step that showed it, as the later ones had no part in it.
    auto work = [&](unsigned seed, std::vector<int>& steps) -> std::string {
        story = "CONTROLS_USER_SEED=" + std::to_string(seed) + "\n";
        ControlsUser user(seed, story);
        for (size_t i = 0; i < steps.size(); ++i) {
            user.Do(steps[i]);
            if (user.Fault().empty()) continue;
            steps.resize(i + 1);
            return user.Fault();
        }
        return {};
    };
    auto seed = static_cast<unsigned>(setting("CONTROLS_USER_SEED", 1));
    for (int count = setting("CONTROLS_USER_SEEDS", 1); count > 0; --count, ++seed) {
        // A copy for each seed, because playing and shortening both change the list.
        auto steps = all;
        auto fault = work(seed, steps);
        if (fault.empty()) continue;
        // Without the steps that it does not need
        for (size_t length = chosen ? 0 : steps.size() / 2; length > 0; length /= 2) {
            for (size_t start = 0; start < steps.size();) {
                auto rest = steps;
                // The last block may be shorter than the others, and the minimum keeps its end
                // inside the list.
                rest.erase(rest.begin() + start, rest.begin() + std::min(start + length, rest.size()));
                auto found = work(seed, rest);
                if (found.empty()) {
                    // Without this block the fault is gone, so the block stays and the next one is
                    // tried.
                    start += length;
                } else {
                    // A fault is still there, so the shorter list is kept. The start stays where
                    // it is, because the steps behind the block have moved up to it. Any fault
                    // counts, even if it is another than the first, and so the message is taken
                    // over too.
                    steps = rest;
                    fault = found;
                }
            }
        }
        // The latest try may have been one without a fault, so the final list is played once more
        // to get its story.
        work(seed, steps);
        std::ostringstream numbers;
        for (int step : steps) numbers << step << ' ';
        ADD_FAILURE() << fault << "\n" << story << "CONTROLS_USER_STEPS=\"" << numbers.str() << "\"";
        // Chosen steps were meant for one seed, so one report is enough.
        if (chosen) return;
    }
}

}  // namespace
}  // namespace veltramond::app
