/*
 * Drives the controls and flyouts of the program's pages in a headless window of 600 by 500,
 * mostly by keys, and checks what they chose, ran or laid out. The tests share a fixture whose
 * root grid is the window's content; controls are added to it and the host runs until idle before
 * a test relies on their templates, containers or focus. Commands write into local variables of a
 * test, so the order of key presses can be read from the result.
 */
#include "app/core/models/options.h"
#include "app/core/services/known_file_types.h"
#include "app/register_types.h"
#include "app/ui/controls/file_type_items_control.h"
#include "app/ui/controls/key_binding_watcher.h"
#include "app/ui/controls/option_combo_boxes.h"
#include "app/ui/controls/status_presenter.h"
#include "app/ui/flyouts/menu_flyout_items.h"
#include "app/ui/flyouts/vertical_flyout.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/input/delegate_command.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

using base::Make;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

// The order of the fields matters, since they are initialised from top to bottom: types are
// registered first, then the host exists, then its view is in scope, and only then is the first
// element made. The constructor's body runs after all of them, so root is ready when it becomes
// the content.
class PageControlsTest : public testing::Test {
protected:
    PageControlsTest() { host.SetContent(root); }

    template <class T>
    base::Ref<T> Show() {
        // Running until idle lets the new element be loaded and laid out, so that a test gets it
        // in the state a user would meet.
        auto element = Make<T>();
        root->Children().Add(element);
        host.RunUntilIdle();
        return element;
    }

    // The comma expression calls RegisterTypes for its effect and stores 0; the field exists to
    // run the call before the host is built.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host{{600, 500}};
    platform::ViewContext::Scope scope{host.View()};
    base::Ref<platform::Grid> root = Make<platform::Grid>();
};

TEST_F(PageControlsTest, StatusKeepsItsLastMessage) {
    auto status = Show<StatusPresenter>();
    EXPECT_TRUE(status->IsReady());
    status->SetMessage(u"saved");
    EXPECT_FALSE(status->IsReady());
    // An empty message makes the status ready again but does not replace the stored one, so
    // CustomMessage still gives "saved".
    status->SetMessage(u"");
    EXPECT_TRUE(status->IsReady());
    EXPECT_EQ(status->CustomMessage(), u"saved");
}

TEST_F(PageControlsTest, KeysRunTheFirstBindingThatFits) {
    auto button = Show<platform::Button>();
    std::u16string done;
    // The commands hold done by reference and text as a view, so done must outlive the watcher and
    // text must be a literal.
    auto note = [&](std::u16string_view text, bool isPossible = true) {
        return Make<ui::DelegateCommand>([&done, text](auto&) { done += text; }, [isPossible](auto&) { return isPossible; });
    };
    // Two bindings share Ctrl+S and two share F3, so that order decides. The first match ends the
    // search even if its command cannot run: F3 meets "never ", which is not possible, and "too
    // late " is not tried in its place.
    KeyBindingWatcher watcher(*root, {{note(u"save "), VirtualKey::S, VirtualKeyModifiers::Control},
                                      {note(u"again "), VirtualKey::S, VirtualKeyModifiers::Control},
                                      {note(u"never ", false), VirtualKey::F3, VirtualKeyModifiers::None},
                                      {note(u"too late "), VirtualKey::F3, VirtualKeyModifiers::None},
                                      {note(u"plain "), VirtualKey::F5, VirtualKeyModifiers::None}});
    // The watcher listens at root while the keys arrive at a button inside it.
    button->Focus(platform::FocusState::Keyboard);
    host.PressKey(VirtualKey::S, VirtualKeyModifiers::Control);
    // Modifiers must match exactly: with Shift added, neither binding for Ctrl+S runs.
    host.PressKey(VirtualKey::S, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    host.PressKey(VirtualKey::F3);
    host.KeyDown(VirtualKey::RightMenu);  // types other characters on some keyboards
    // F5 is bound without modifiers and still runs while the right Alt key is held.
    host.PressKey(VirtualKey::F5);
    host.KeyUp(VirtualKey::RightMenu);
    EXPECT_EQ(done, u"save plain ");
}

TEST_F(PageControlsTest, AnOptionKeepsAValueThatIsNotInTheList) {
    auto box = Show<FontFamilyComboBox>();
    base::Value unknown(platform::FontFamily{u"No such font"});
    // A value outside the list selects nothing, index -1, but must not be lost or replaced by a
    // listed one. Index 0 stands for the default.
    box->SetOption(unknown);
    EXPECT_EQ(box->SelectedIndex(), -1);
    EXPECT_EQ(box->Option(), unknown);
    box->SetSelectedIndex(0);
    EXPECT_EQ(box->Option(), EditorOptions::FontFamilyProperty().DefaultValue()) << "there is a way back";
}

TEST_F(PageControlsTest, AllFontsForTextsCanBeChosen) {
    const auto& families = EditorOptions::FontFamilies();
    auto placeOf = [&](const char16_t* name) { return std::ranges::find(families, platform::FontFamily{name}); };
    EXPECT_LT(placeOf(u"DejaVu Sans Mono"), placeOf(u"DejaVu Sans"));
    // A missing font is placed at end(), which would satisfy the comparison above too, so its
    // presence is checked separately.
    EXPECT_NE(placeOf(u"DejaVu Sans"), families.end());
    EXPECT_EQ(placeOf(u"Noto Color Emoji"), families.end());
    auto namesMaker = [](const platform::FontFamily& family) { return family.source.ends_with(u']'); };
    EXPECT_TRUE(std::ranges::none_of(families, namesMaker)) << "the same font once for each of its makers";
}

TEST_F(PageControlsTest, AnOptionFollowsItsSourceAlsoAfterSomebodyHasChosen) {
    auto box = Show<ThemeComboBox>();
    auto options = Make<EditorOptions>();
    box->SetBinding(OptionComboBox::OptionProperty(),
                    Make<platform::Binding>(platform::Binding::Settings{.path = u"Theme", .source = options}));
    // Choosing an entry sets Option on the box itself. That must not cut the binding: the later
    // change of the source has to arrive and move the selection from 2 to 1.
    box->SetSelectedIndex(2);
    EXPECT_EQ(box->Option(), base::Value(ThemeName::Obsidian));
    options->SetTheme(ThemeName::Light);
    EXPECT_EQ(box->SelectedIndex(), 1);
}

TEST_F(PageControlsTest, FileTypesAreWalkedByTheArrowsAndRunOneCommand) {
    auto tiles = Make<FileTypeItemsControl>();
    std::u16string chosen;
    tiles->SetItemCommand(Make<ui::DelegateCommand>([&](const base::Value& item) { chosen = item.As<std::u16string>(); }));
    tiles->SetItemsSource(
        Make<base::ObservableCollection<std::u16string>>(std::vector<std::u16string>{u"a", u"b", u"c", u"d", u"e"}));
    // The rows are a b, c d and e. Down goes from a to c, Right to d, and Enter runs the command
    // with d.
    tiles->SetWidth(200);  // two in a row
    root->Children().Add(tiles);
    host.RunUntilIdle();
    base::As<platform::Control>(tiles->ContainerFromIndex(0))->Focus(platform::FocusState::Keyboard);
    for (auto key : {VirtualKey::Down, VirtualKey::Right, VirtualKey::Enter}) host.PressKey(key);
    EXPECT_EQ(chosen, u"d");
}

TEST_F(PageControlsTest, FileTypesAreFoundByTyping) {
    auto types = Make<KnownFileTypeService>()->All();
    auto tiles = Make<FileTypeItemsControl>();
    base::Value chosen;
    tiles->SetItemCommand(Make<ui::DelegateCommand>([&](const base::Value& item) { chosen = item; }));
    tiles->SetItemsSource(Make<base::ObservableCollection<base::Ref<FileType>>>(std::move(types)));
    root->Children().Add(tiles);
    host.RunUntilIdle();
    base::As<platform::Control>(tiles->ContainerFromIndex(2))->Focus(platform::FocusState::Keyboard);
    // Enter runs the command for the tile that typing has reached. The two seconds afterwards end
    // the typed word, so the next call starts a new one; without them "javas" and "xm" would be
    // read as one. The focus is not put back between calls, so their order matters.
    auto find = [&](std::u16string typed) {
        host.Type(typed);
        host.PressKey(VirtualKey::Enter);
        host.Advance(std::chrono::seconds(2));
        return base::As<FileType>(chosen.Object())->Name();
    };
    EXPECT_EQ(find(u"javas"), u"JavaScript");
    EXPECT_EQ(find(u"xm"), u"XML");
    EXPECT_EQ(find(u"p"), u"Perl");
    EXPECT_EQ(find(u"pp"), u"PHP") << "the same letter again goes on";
    EXPECT_EQ(find(u"js"), u"JavaScript") << "as its button says";
    // The first two letters already fit JavaScript, as the line before shows, and the longer word
    // must still move on to JSON.
    EXPECT_EQ(find(u"json"), u"JSON");
    EXPECT_EQ(find(u"cpp"), u"C++");
    EXPECT_EQ(find(u"md"), u"Markdown");
    EXPECT_EQ(find(u"c"), u"C");
}

TEST_F(PageControlsTest, PicturesStandInRows) {
    auto panel = Make<GalleryFlyoutPresenterPanel>();
    auto add = [&](auto item, double width) {
        item->SetWidth(width);
        item->SetHeight(50);
        panel->Children().Add(item);
        return item;
    };
    // The four pictures share a row as columns of the widest one: 4 times 100 gives the desired
    // width of 400, where their own widths add up to 340. The ordinary item takes the second row
    // alone, and the last two pictures share the third, which makes three rows of 50.
    for (double width : {70, 80, 90, 100}) add(Make<GalleryFlyoutItem>(), width);
    auto item = add(Make<platform::MenuFlyoutItem>(), 120);
    auto stretched = add(Make<GalleryFlyoutItem>(), platform::Auto);
    auto second = add(Make<GalleryFlyoutItem>(), platform::Auto);
    panel->Measure({1000, 1000});
    EXPECT_EQ(panel->DesiredSize(), platform::Size(400, 150));
    panel->Arrange({0, 0, 400, 150});
    EXPECT_EQ(item->ActualWidth(), 120);
    // Without a width of their own, two pictures split the 400 evenly, so the second starts at x
    // 200, and at y 100 below two rows.
    EXPECT_EQ(stretched->ActualWidth(), 200);
    EXPECT_EQ(second->TransformToVisual(panel.get()).Transform({}), platform::Point(200, 100));
}

/// A menu of two rows of pictures around an ordinary item.
TEST_F(PageControlsTest, MenusAreWalkedRowByRowAndChosenByLetter) {
    std::u16string chosen;
    // Keeps the presenter of an ordinary menu and exchanges just the panel for its items, so that
    // keys and access keys are tested together with the layout in rows.
    class GalleryMenu : public platform::MenuFlyout {
        base::Ref<platform::FrameworkElement> CreatePresenter() override {
            auto presenter = MenuFlyout::CreatePresenter();
            base::As<platform::ItemsControl>(presenter)->SetItemsPanel(Make<platform::ItemsPanelTemplate>(
                []() -> base::Ref<platform::Panel> { return Make<GalleryFlyoutPresenterPanel>(); }));
            return presenter;
        }
    };
    auto menu = Make<GalleryMenu>();
    // One name serves as text, as access key and as what the command appends. It is captured by
    // value because the parameter is gone when the command runs.
    auto add = [&](auto item, std::u16string name) {
        item->SetText(name);
        item->SetAccessKey(name);
        item->SetCommand(Make<ui::DelegateCommand>([&chosen, name](auto&) { chosen += name; }));
        menu->Items().Add(item);
    };
    add(Make<GalleryFlyoutItem>(), u"A");
    add(Make<GalleryFlyoutItem>(), u"B");
    add(Make<KeyBindingMenuFlyoutItem>(), u"C");
    menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
    add(Make<GalleryFlyoutItem>(), u"D");
    add(Make<GalleryFlyoutItem>(), u"E");
    // Each walk opens the menu anew and starts at A. Its last key has to choose something, as the
    // menu is expected to be closed afterwards.
    auto walk = [&](std::initializer_list<VirtualKey> keys) {
        menu->ShowAt(*root);
        host.RunUntilIdle();
        base::As<platform::Control>(menu->Items()[0])->Focus(platform::FocusState::Keyboard);
        for (auto key : keys) host.PressKey(key);
        EXPECT_FALSE(menu->IsOpen());
    };
    // The rows are A B, then C, then D E below the separator. Right reaches B, Down reaches C, a
    // second Down skips the separator to D, and the letter E chooses without any walking.
    walk({VirtualKey::Right, VirtualKey::Enter});
    walk({VirtualKey::Down, VirtualKey::Enter});
    walk({VirtualKey::Down, VirtualKey::Down, VirtualKey::Enter});
    walk({VirtualKey::E});
    EXPECT_EQ(chosen, u"BCDE");
}

TEST_F(PageControlsTest, FlyoutsPointToWhatTheyBelongTo) {
    auto target = Make<platform::Button>();
    target->SetWidth(40);
    target->SetHeight(20);
    target->SetHorizontalAlignment(platform::HorizontalAlignment::Right);
    target->SetVerticalAlignment(platform::VerticalAlignment::Top);
    root->Children().Add(target);
    host.RunUntilIdle();
    auto content = Make<platform::Border>();
    content->SetWidth(200);
    content->SetHeight(50);
    auto flyout = Make<VerticalFlyout>(u"data");
    flyout->SetContent(content);
    flyout->SetPlacementTarget(target);
    flyout->SetCanClearDataContextOnClose(true);
    flyout->ShowAt(*target);
    // ShowAt hands the flyout's data to the content, and closing takes it away again because
    // clearing was asked for above.
    EXPECT_EQ(content->DataContext(), base::Value(u"data"));
    // Closes the flyout without a reference to it. The same content is put into another flyout
    // below, so this one has to be closed first.
    VerticalFlyout::EnsureLastFlyoutClosed();
    EXPECT_FALSE(flyout->IsOpen());
    EXPECT_TRUE(content->DataContext().IsNull());

    // Without one, it stands in the middle of the page.
    auto centered = Make<VerticalFlyout>();
    centered->SetContent(content);
    centered->ShowAt(*root);
    host.RunUntilIdle();
    auto place = content->TransformToVisual(nullptr).Transform({});
    // Centred, content 200 wide starts at (600 - 200) / 2 = 200.
    EXPECT_NEAR(place.x, 200, 1);
    EXPECT_GE(place.y, 20);
    centered->Hide();
}

}  // namespace
}  // namespace veltramond::app
