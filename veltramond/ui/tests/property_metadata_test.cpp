/*
 * Checks the rules that a property can carry: validate refuses a value with an exception and
 * leaves the old one, while coerce replaces it with a permitted one. Both are tried with setters
 * and bindings, and validate also with styles and animations.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/notify.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/data/framework_property_metadata.h"
#include "veltramond/ui/data/validation_helper.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::ui {
namespace {

using platform::Affects;

// A Level above Maximum becomes Maximum, and changes collects what the callback is told. With
// nextLevel a test can write Level again from inside that callback.
class Gauge : public platform::DependencyObject {
    CLASS(Gauge, platform::DependencyObject)
public:
    PROPERTY(double, Share)
    PROPERTY(int, Level)
    PROPERTY(int, Maximum)

    std::vector<std::pair<int, int>> changes;
    int nextLevel = 0;  // set while the change is told

private:
    int CoerceLevel(int level) { return std::min(level, Maximum()); }
    void OnLevelChanged(int oldLevel, int newLevel) {
        changes.push_back({oldLevel, newLevel});
        // nextLevel is back at 0 before SetLevel runs, or the nested change would write again
        // without end.
        if (int next = std::exchange(nextLevel, 0)) SetLevel(next);
    }
};

DEFINE_PROPERTY(Gauge, Share, 0.5, Affects::Nothing,
                PropertyRules{.validate = &ValidationHelper::ValidateDoubleIsPercentage})
DEFINE_PROPERTY(Gauge, Maximum, 100)
DEFINE_PROPERTY(Gauge, Level, 0, Affects::Nothing,
                PropertyRules{.coerce = &Gauge::CoerceLevel, .changed = &Gauge::OnLevelChanged})

TEST(FrameworkPropertyMetadata, RefusesInvalidValues) {
    auto gauge = Make<Gauge>();
    gauge->SetShare(0.75);
    try {
        gauge->SetShare(2.5);
        FAIL();
    } catch (const base::ArgumentException& exception) {
        EXPECT_TRUE(exception.Message().starts_with(u"\"2.5\" is not a valid value for this property of Gauge."));
    }
    EXPECT_EQ(gauge->Share(), 0.75);

    // A binding outlives a bad value of its source.
    auto source = Make<Gauge>();
    gauge->SetBinding(Gauge::ShareProperty(), Make<platform::Binding>(platform::Binding::Settings{
                                                  .path = Gauge::LevelProperty(), .source = source}));
    source->SetLevel(1);
    // Level itself accepts 7, which is below its Maximum. Share refuses it, and the exception
    // comes out of the source's setter. Share keeps its 1 and the binding stays, so the 0 below
    // arrives.
    EXPECT_THROW(source->SetLevel(7), base::ArgumentException);
    EXPECT_EQ(gauge->Share(), 1);
    source->SetLevel(0);
    EXPECT_EQ(gauge->Share(), 0);
}

class Dial : public platform::FrameworkElement {
    CLASS(Dial, platform::FrameworkElement)
public:
    PROPERTY(double, Share)
};
DEFINE_PROPERTY(Dial, Share, 0.5, Affects::Nothing, PropertyRules{.validate = &ValidationHelper::ValidateDoubleIsPercentage})

TEST(FrameworkPropertyMetadata, RefusesInvalidValuesOfStylesAndAnimations) {
    auto styleOf = [](double share) {
        return Make<platform::Style>(Dial::StaticType(), std::vector<platform::Setter>{{Dial::ShareProperty(), share}});
    };
    auto dial = Make<Dial>();
    dial->SetStyle(styleOf(0.25));
    // The refused style leaves the value of the former one in place.
    EXPECT_THROW(dial->SetStyle(styleOf(2.5)), base::ArgumentException);
    EXPECT_EQ(dial->Share(), 0.25);

    auto animation = Make<platform::DoubleAnimation>();
    animation->SetTo(2.5);
    animation->SetDuration(std::chrono::seconds(1));
    platform::Storyboard::SetTarget(*animation, dial);
    platform::Storyboard::SetTargetProperty(*animation, u"Share");
    auto storyboard = Make<platform::Storyboard>();
    storyboard->Children().Add(animation);
    EXPECT_THROW(storyboard->Begin(), base::ArgumentException) << "without a window it ends at once";
    EXPECT_EQ(dial->Share(), 0.25);
    // The failed animation must not keep its hold on Share, so a value set directly still gets
    // through.
    dial->SetShare(0.75);
    EXPECT_EQ(dial->Share(), 0.75);
}

TEST(FrameworkPropertyMetadata, CorrectsValuesOutOfBounds) {
    auto gauge = Make<Gauge>();
    gauge->SetLevel(50);
    gauge->SetLevel(150);
    EXPECT_EQ(gauge->Level(), 100);
    // The write of 150 is told once, after the correction, with 150 as the old value and not the
    // earlier 50.
    EXPECT_EQ(gauge->changes, (std::vector<std::pair<int, int>>{{0, 50}, {150, 100}}));

    gauge->changes.clear();
    // While 200 is being corrected, the callback writes 500, and that nested write has to end at
    // Maximum as well.
    gauge->nextLevel = 500;
    gauge->SetLevel(200);
    EXPECT_EQ(gauge->Level(), 100);
}

TEST(FrameworkPropertyMetadata, CorrectsWhatABindingReadsWithoutEndingIt) {
    auto source = Make<Gauge>();
    auto gauge = Make<Gauge>();
    gauge->SetBinding(Gauge::LevelProperty(), Make<platform::Binding>(platform::Binding::Settings{
                                                  .path = Gauge::MaximumProperty(), .source = source}));
    // The limit is the gauge's own Maximum, still 100, and not the source's. After 150 was cut to
    // 100, the 50 arrives only if the binding outlived the correction.
    for (int value : {150, 50, 170}) {
        source->SetMaximum(value);
        EXPECT_EQ(gauge->Level(), std::min(value, 100));
    }
}

}  // namespace
}  // namespace veltramond::ui
