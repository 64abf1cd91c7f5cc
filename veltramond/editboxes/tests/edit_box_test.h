/*
 * Gives the tests of edit boxes a common ground: a headless window with a panel, helpers that add
 * a box and drive it by focus and keys, and helpers that read back what its inner text box shows.
 * A test adds a box, enters something, leaves it and then looks at its value. The random tests
 * take their seed and their number of rounds from the environment, so that a run can be repeated
 * or prolonged without a rebuild.
 */
#pragma once

#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/register_types.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace veltramond::editboxes {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

/// For tests with random values. By hand: RANDOM_BOXES_SEED for others, and RANDOM_BOXES_ROUNDS for so many times as many.
inline unsigned RandomSetting(const char* name, unsigned usual) {
    const char* value = std::getenv(name);
    // A text that doesn't start with a number counts as 0.
    return value ? static_cast<unsigned>(std::atoi(value)) : usual;
}
inline unsigned Seed() {
    return RandomSetting("RANDOM_BOXES_SEED", 1);
}
inline int Rounds(int usual) {
    return usual * static_cast<int>(RandomSetting("RANDOM_BOXES_ROUNDS", 1));
}

/// Edit boxes in a window without a screen, with another box to send the focus to.
class EditBoxTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }

    EditBoxTest() {
        panel->SetWidth(300);
        panel->SetSpacing(8);
        panel->Children().Add(other);
        host.SetContent(panel);
    }

    template <class Box>
    Ref<Box> Add(const std::function<void(Box&)>& prepare = nullptr) {
        auto box = Make<Box>();
        // Runs before the box joins the panel, so the box enters the window with its settings
        // made.
        if (prepare) prepare(*box);
        panel->Children().Add(box);
        host.RunUntilIdle();
        return box;
    }

    static ui::EmbeddedTextBox& TextOf(const platform::UIElement& box) {
        // The result is dereferenced unchecked, so the inner text box must exist already; Add
        // waits for idle before it returns the box.
        return *ui::VisualTreeHelperExtended::GetDescendant<ui::EmbeddedTextBox>(box);
    }
    static std::string Shown(const platform::UIElement& box) { return base::ToUtf8(TextOf(box).Text()); }
    /// The part that is selected.
    static std::string Selected(const platform::UIElement& box) { return base::ToUtf8(TextOf(box).SelectedText()); }
    /// Replaces the whole text, as somebody types it.
    void Enter(platform::UIElement& box, std::u16string text) {
        TextOf(box).Focus(platform::FocusState::Pointer);
        host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
        host.PressKey(VirtualKey::Delete);
        // An empty text just clears the box.
        if (!text.empty()) host.Type(std::move(text));
    }
    void Leave() {
        other->Focus(platform::FocusState::Keyboard);
        host.RunUntilIdle();
    }

    // The order of these members matters: the elements are created inside the scope, and the scope
    // needs the view of the host.
    platform::HeadlessHost host{{400, 600}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<platform::StackPanel> panel = Make<platform::StackPanel>();
    Ref<platform::TextBox> other = Make<platform::TextBox>();
};

}  // namespace veltramond::editboxes
