/*
 * Checks the order in which a control is built: the OnConstructed steps from base to derived, then
 * the default style, which takes Turn from 1 to 5 and so calls OnTurnChanged.
 */
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

/// Writes down what holds at each step of its construction.
class Dial : public Control {
    CLASS(Dial, Control)
public:
    READ_ONLY_PROPERTY(double, Turn)
    std::vector<std::string> steps;

protected:
    void OnConstructed() override {
        Control::OnConstructed();
        steps.push_back("Dial turned by " + std::to_string(static_cast<int>(Turn())));
    }

private:
    void OnTurnChanged(double, double now) { steps.push_back("turned by " + std::to_string(static_cast<int>(now))); }
};
DEFINE_READ_ONLY_PROPERTY(Dial, Turn, 1.0, Affects::Nothing, &Dial::OnTurnChanged)

class FineDial : public Dial {
    CLASS(FineDial, Dial)
protected:
    void OnConstructed() override {
        Dial::OnConstructed();
        steps.push_back("FineDial turned by " + std::to_string(static_cast<int>(Turn())));
    }
};

TEST(Construction, RunsEachClassAfterItsBaseAndThenAppliesTheDefaultStyle) {
    // The style is filed under Dial alone. FineDial keeps its own type as key, so the lookup has
    // to go on to the base class to find it.
    Theme::Resources().Insert(&Dial::StaticType(),
                              Make<Style>(Dial::StaticType(), std::vector<Setter>{{Dial::TurnProperty(), 5.0}}));
    auto dial = Make<FineDial>();
    EXPECT_EQ(dial->steps, (std::vector<std::string>{"Dial turned by 1", "FineDial turned by 1", "turned by 5"}));
    EXPECT_EQ(dial->DefaultStyleKey(), FineDial::StaticType());
    EXPECT_EQ(dial->ReadLocalValue(Dial::TurnProperty()), DependencyProperty::UnsetValue());

    // Under this key no setter for Turn applies, and with no local value either it falls back to
    // its default of 1.
    dial->SetDefaultStyleKey(Control::StaticType());
    EXPECT_EQ(dial->Turn(), 1);
}

}  // namespace
}  // namespace veltramond::platform
