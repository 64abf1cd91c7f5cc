/*
 * Checks the rules of dependency properties: when a change is reported, which values count as
 * different, what is set locally, how properties are found and described, and how values are
 * inherited down the tree. Gauge is a small object with three properties; its Level callback first
 * records the change and then runs a hook that a test may set, which lets tests set again or throw
 * from inside a change. The inheritance tests use panels and note what a leaf hears from
 * DataContextChanged.
 */
#include "veltramond/platform/properties/property.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/stack_panel.h"

#include <gtest/gtest.h>
#include <map>

namespace veltramond::platform {
namespace {

/// Records what its callback hears.
class Gauge : public DependencyObject {
    CLASS(Gauge, DependencyObject)
public:
    // Each PROPERTY provides the accessors used below, such as Level(), SetLevel() and
    // LevelProperty(). The matching DEFINE_PROPERTY after the class gives the default value.
    PROPERTY(double, Level)
    PROPERTY(Value, Anything)
    PROPERTY(std::optional<std::u16string>, Label)

    std::vector<std::pair<double, double>> changes;
    // May be empty, in which case changes are merely recorded.
    std::function<void(Gauge&)> onLevel;

private:
    // Records before it calls the hook, so a set made inside the hook appears after the one that
    // caused it.
    void OnLevelChanged(double oldLevel, double newLevel) {
        changes.emplace_back(oldLevel, newLevel);
        if (onLevel) onLevel(*this);
    }
};

DEFINE_PROPERTY(Gauge, Level, 0.0, Affects::Nothing, &Gauge::OnLevelChanged)
DEFINE_PROPERTY(Gauge, Anything, nullptr)
DEFINE_PROPERTY(Gauge, Label, std::nullopt)

using Changes = std::vector<std::pair<double, double>>;

TEST(Property, TellsItsCallbackOnceAndInsideTheSet) {
    auto gauge = Make<Gauge>();
    gauge->SetLevel(1);
    // Set after the first change, which would not pass this check. The hook sees the new value
    // already in place.
    gauge->onLevel = [](Gauge& changed) { EXPECT_EQ(changed.Level(), 2); };
    gauge->SetLevel(2);
    gauge->SetLevel(2);
    EXPECT_EQ(gauge->changes, (Changes{{0, 1}, {1, 2}}));
}

TEST(Property, KeepsWhatItsCallbackSets) {
    auto gauge = Make<Gauge>();
    // 150 is recorded as (0, 150), then the hook sets 100, recorded as (150, 100). 100 is not
    // above 100, so it stops there.
    gauge->onLevel = [](Gauge& changed) {
        if (changed.Level() > 100) changed.SetLevel(100);
    };
    gauge->SetLevel(150);
    EXPECT_EQ(gauge->Level(), 100);
    EXPECT_EQ(gauge->changes, (Changes{{0, 150}, {150, 100}}));
}

TEST(Property, StaysChangedWhenItsCallbackFails) {
    auto gauge = Make<Gauge>();
    int heard = 0;
    auto observer = gauge->RegisterPropertyChangedCallback(Gauge::LevelProperty(), [&](auto&, auto&) { ++heard; });
    gauge->onLevel = [](Gauge&) { throw base::InvalidOperationException(u"no"); };
    // The failure reaches whoever sets the value, but the value stays and the observer is still
    // told.
    EXPECT_THROW(gauge->SetLevel(2), base::InvalidOperationException);
    EXPECT_EQ(gauge->Level(), 2);
    EXPECT_EQ(heard, 1);
}

TEST(Property, ChangesOnlyToADifferentValue) {
    auto shared = Make<Gauge>();
    struct Case {
        const char* what;
        Value before;
        Value after;
        bool isChange;
    };
    // Each row sets before, then after, and says whether the second set is a change. NaN equals
    // itself here, unlike in C++, and 1 differs from 1.0 because the types differ.
    const Case cases[] = {
        {"NaN is NaN", std::nan(""), std::nan(""), false},
        {"null is null", nullptr, nullptr, false},
        {"nothing is no empty text", nullptr, u"", true},
        {"texts by content", u"a", std::u16string(u"a"), false},
        {"numbers of another type", 1, 1.0, true},
        {"the same object", shared, shared, false},
        {"an equal object that is another one", shared, Make<Gauge>(), true},
    };
    for (const auto& [what, before, after, isChange] : cases) {
        auto gauge = Make<Gauge>();
        gauge->SetAnything(before);
        bool hasChanged = false;
        // Subscribed after the first value is set, so it hears nothing but the second set.
        auto observer =
            gauge->RegisterPropertyChangedCallback(Gauge::AnythingProperty(), [&](auto&, auto&) { hasChanged = true; });
        gauge->SetAnything(after);
        EXPECT_EQ(hasChanged, isChange) << what;
    }
}

TEST(Property, TellsWhatWasSetOnTheObjectItself) {
    auto gauge = Make<Gauge>();
    // UnsetValue is a marker of its own and differs from the default 0, which is how a value set
    // to the default can be told from none.
    EXPECT_EQ(gauge->ReadLocalValue(Gauge::LevelProperty()), DependencyProperty::UnsetValue());
    gauge->SetLevel(0);  // the default, but set
    EXPECT_EQ(gauge->ReadLocalValue(Gauge::LevelProperty()), Value(0.0));
    gauge->ClearValue(Gauge::LevelProperty());
    EXPECT_EQ(gauge->ReadLocalValue(Gauge::LevelProperty()), DependencyProperty::UnsetValue());
}

TEST(Property, RefusesAValueOfAnotherType) {
    auto gauge = Make<Gauge>();
    EXPECT_THROW(gauge->SetValue(Gauge::LevelProperty(), u"high"), base::InvalidCastException);
    // A double has no way to be null, while the optional Label below takes null as "no value".
    EXPECT_THROW(gauge->SetValue(Gauge::LevelProperty(), nullptr), base::InvalidCastException);
    gauge->SetLabel(u"x");
    gauge->SetValue(Gauge::LabelProperty(), nullptr);
    EXPECT_EQ(gauge->Label(), std::nullopt);
}

TEST(Property, IsFoundByNameAlongTheClassChain) {
    // Compares addresses: the name must lead to the one property object of the base class, not to
    // a copy.
    EXPECT_EQ(DependencyProperty::Find(StackPanel::StaticType(), u"Width"), &FrameworkElement::WidthProperty());
    EXPECT_EQ(DependencyProperty::Find(u"Canvas", u"Left"), &Canvas::LeftProperty());
    EXPECT_EQ(DependencyProperty::Find(StackPanel::StaticType(), u"Nothing"), nullptr);
}

TEST(Property, IsListedAndDescribedForEditors) {
    auto button = Make<Button>();
    std::map<std::u16string, const base::PropertyDescription*> all;
    for (const auto* property : base::PropertiesOf(button->GetType())) all[property->name] = property;
    EXPECT_FALSE(all.contains(u"Left")) << "of a canvas, for others";
    ASSERT_TRUE(all.contains(u"Content") && all.contains(u"Margin") && all.contains(u"ActualTheme"));
    // An empty setter marks a property that can only be read.
    EXPECT_FALSE(all[u"ActualTheme"]->set);

    const auto& width = *all[u"Width"];
    EXPECT_EQ(width.type, &base::TypeOf<double>());
    EXPECT_EQ(width.componentType, &FrameworkElement::StaticType());
    // NaN is not equal to itself, so the default has to be tested with isnan.
    EXPECT_TRUE(std::isnan(width.defaultValue().As<double>()));
    // Nothing is set on the button yet, so there is nothing to save. This turns true after set and
    // would turn back with reset.
    EXPECT_FALSE(width.shouldSerialize(*button));
    int changes = 0;
    auto changed = width.subscribe(*button, [&] { ++changes; });
    width.set(*button, 30.0);
    EXPECT_EQ(button->Width(), 30);
    EXPECT_EQ(width.get(*button), Value(30.0));
    EXPECT_TRUE(width.shouldSerialize(*button));
    width.reset(*button);
    EXPECT_TRUE(std::isnan(button->Width()));
    // One change to 30 and one back to NaN.
    EXPECT_EQ(changes, 2);
}

TEST(Property, IsInheritedFromTheNearestAncestorThatHasOne) {
    auto outer = Make<StackPanel>();
    auto inner = Make<StackPanel>();
    auto leaf = Make<StackPanel>();
    inner->Children().Add(leaf);

    std::vector<Value> heard;
    auto observer = leaf->DataContextChanged().Subscribe([&](UIElement& element, const PropertyChange&) {
        heard.push_back(static_cast<StackPanel&>(element).DataContext());
    });
    // Not heard, as the leaf is not below outer yet. Then it hears 1 on joining, 2 from outer, and
    // null from inner, which hides the 3. Clearing inner's value lets 3 through, and leaving outer
    // ends with null.
    outer->SetDataContext(1);
    outer->Children().Add(inner);
    outer->SetDataContext(2);
    inner->SetDataContext(nullptr);  // stops it
    outer->SetDataContext(3);
    inner->ClearValue(FrameworkElement::DataContextProperty());
    outer->Children().Clear();
    EXPECT_EQ(heard, (std::vector<Value>{1, 2, nullptr, 3, nullptr}));
}

TEST(Property, TellsDescendantsLastWhatHolds) {
    auto outer = Make<StackPanel>();
    auto leaf = Make<StackPanel>();
    outer->Children().Add(leaf);
    // Changes 1 to 2 while the change to 1 is still being reported. The leaf must hear 2 once and
    // never the outdated 1.
    auto corrects = outer->DataContextChanged().Subscribe([](UIElement& element, const PropertyChange& change) {
        if (change.newValue == Value(1)) static_cast<StackPanel&>(element).SetDataContext(2);
    });
    std::vector<Value> heard;
    auto observer = leaf->DataContextChanged().Subscribe(
        [&](UIElement&, const PropertyChange& change) { heard.push_back(change.newValue); });
    outer->SetDataContext(1);
    EXPECT_EQ(heard, (std::vector<Value>{2}));
}

}  // namespace
}  // namespace veltramond::platform
