#pragma once

#include "veltramond/platform/properties/dependency_object.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::platform {

class Control;
class StateTriggerBase;
class Storyboard;
class TemplateScope;

/// One look of a control, such as "PointerOver": values for parts of its template, and an animation.
struct VisualState {
    struct Setter {
        std::u16string target;
        const DependencyProperty* property;
        /// May be a ThemeResource.
        Value value;
    };

    std::u16string name;
    std::vector<Setter> setters;
    /// Empty when there is none.
    std::function<Ref<Storyboard>(TemplateScope&)> makeStoryboard;
    std::vector<std::function<Ref<StateTriggerBase>(TemplateScope&)>> makeTriggers;
};

/// States that exclude each other.
class VisualStateGroup : public Object {
    CLASS(VisualStateGroup, Object)
public:
    VisualStateGroup(std::u16string name, std::vector<VisualState> states)
        : name(std::move(name)), states(std::move(states)) {}

    const std::u16string& Name() const { return name; }
    const std::vector<VisualState>& States() const { return states; }

private:
    std::u16string name;
    std::vector<VisualState> states;
};

/// The states that one control is in: one of each group, none at first.
class VisualStates {
public:
    explicit VisualStates(TemplateScope& scope);
    ~VisualStates();

    void Add(Ref<const VisualStateGroup> group);
    bool GoTo(std::u16string_view name, bool useTransitions);
    /// Looks up the colours of the current states again.
    void OnThemeChanged();
    std::u16string_view CurrentState(std::u16string_view group) const;
    std::vector<Ref<const VisualStateGroup>> Groups() const;

private:
    struct Group;

    void Enter(Group& group, const VisualState* state, bool useTransitions);
    void Apply(Group& group, const VisualState& state, bool useTransitions);
    void Leave(Group& group);
    void MakeTriggers(size_t groupIndex);
    void FollowTriggers(Group& group);
    Value ValueOf(const VisualState::Setter& setter) const;

    TemplateScope& scope;
    std::vector<Group> groups;
};

class VisualStateManager {
public:
    /// Leaves the group's former state, and undoes what it had set. False when the control's template knows no such state.
    /// Without transitions an animation that ends has ended when the call returns.
    static bool GoToState(Control& control, std::u16string_view state, bool useTransitions);
};

}  // namespace veltramond::platform
