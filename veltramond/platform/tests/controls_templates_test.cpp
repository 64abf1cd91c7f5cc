/*
 * Goes through all keys of the theme's resources, in light and dark, and builds an element for
 * each style whose target type can be made. Controls also get their template applied and are sent
 * through every visual state.
 */
#include "veltramond/base/description.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

/// Builds what markup describes, so that a typing error there fails here and not on somebody's desk.
void BuildEverything(Control& control) {
    control.ApplyTemplate();
    auto* scope = control.TemplateScope();
    // A control without a template has no states to visit.
    if (!scope) return;
    for (const auto& group : scope->States().Groups()) {
        for (const auto& state : group->States()) {
            EXPECT_TRUE(VisualStateManager::GoToState(control, state.name, true));
        }
    }
}

TEST(Templates, OfAllControlsCanBeBuiltInBothThemes) {
    RegisterTypes();
    int built = 0;
    for (const Value& key : Theme::Resources().Keys()) {
        for (auto theme : {ElementTheme::Light, ElementTheme::Dark}) {
            try {
                auto style = As<const Style>(Theme::Find(key, theme)->Object());
                // Resources such as brushes are no styles and are passed over.
                if (!style || !base::CanMakeObject(style->TargetType())) continue;
                auto element = As<FrameworkElement>(base::MakeObject(style->TargetType()));
                ASSERT_TRUE(element);
                element->SetRequestedTheme(theme);
                element->SetStyle(style);
                // Other elements have no template; setting their style is the whole test.
                if (auto control = As<Control>(element)) BuildEverything(*control);
                ++built;
            } catch (const std::exception& exception) {
                // Caught for each key and theme, so one broken style does not hide the next.
                ADD_FAILURE() << exception.what();
            }
        }
    }
    // Fails if everything was skipped.
    EXPECT_GT(built, 0);
}

}  // namespace
}  // namespace veltramond::platform
