/*
 * Switches a control between the looks of its template by laying setter values over its parts and
 * taking them off again. GoTo and the state triggers both end in Enter, which applies the new
 * state under a fresh writer number before Leave removes what the former writer had set. A theme
 * change writes the values of the current states again without entering them anew.
 */
#include "veltramond/platform/markup/visual_state.h"

#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/state_trigger.h"
#include "veltramond/platform/markup/template_scope.h"
#include "veltramond/platform/markup/theme.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

struct VisualStates::Group {
    // Keeps alive the states that current and the triggers point into.
    Ref<const VisualStateGroup> plan;
    const VisualState* current = nullptr;
    DependencyObject::OverlayWriter writer = 0;
    Ref<Storyboard> storyboard;

    struct Trigger {
        const VisualState* state;
        Ref<StateTriggerBase> object;
    };
    std::vector<Trigger> triggers = {};
    std::vector<Subscription> triggerChanges = {};
};

VisualStates::VisualStates(TemplateScope& scope) : scope(scope) {}
VisualStates::~VisualStates() = default;

void VisualStates::Add(Ref<const VisualStateGroup> group) {
    groups.push_back({std::move(group)});
    MakeTriggers(groups.size() - 1);
}

void VisualStates::MakeTriggers(size_t groupIndex) {
    Group& group = groups[groupIndex];
    for (const auto& state : group.plan->States()) {
        for (const auto& make : state.makeTriggers) {
            // The subscription captures the index, not the group, because a later Add can move the
            // groups to other memory.
            auto trigger = make(scope);
            group.triggerChanges.push_back(trigger->IsActiveChanged().Subscribe(
                [this, groupIndex](auto&, auto) { FollowTriggers(groups[groupIndex]); }));
            group.triggers.push_back({&state, std::move(trigger)});
        }
    }
    if (!group.triggers.empty()) FollowTriggers(group);
}

// The first active trigger wins, in the order of the states: if the first and third are active,
// the first one's state is entered. With none active the group is left without a state.
void VisualStates::FollowTriggers(Group& group) {
    auto active = std::ranges::find_if(group.triggers, [](const auto& trigger) { return trigger.object->IsActive(); });
    Enter(group, active == group.triggers.end() ? nullptr : active->state, true);
}

std::vector<Ref<const VisualStateGroup>> VisualStates::Groups() const {
    std::vector<Ref<const VisualStateGroup>> plans;
    for (const auto& group : groups) plans.push_back(group.plan);
    return plans;
}

// The view points into the group's plan. It is empty for an unknown group as well as for one
// without a state.
std::u16string_view VisualStates::CurrentState(std::u16string_view groupName) const {
    auto group = std::ranges::find(
        groups, groupName, [](const Group& candidate) -> const auto& { return candidate.plan->Name(); });
    return group == groups.end() || !group->current ? std::u16string_view() : group->current->name;
}

// Only the first group that knows the name changes. The result is true even if that state was
// current already.
bool VisualStates::GoTo(std::u16string_view name, bool useTransitions) {
    for (auto& group : groups) {
        auto state = std::ranges::find(group.plan->States(), name, &VisualState::name);
        if (state == group.plan->States().end()) continue;
        Enter(group, &*state, useTransitions);
        return true;
    }
    return false;
}

void VisualStates::Enter(Group& group, const VisualState* state, bool useTransitions) {
    if (group.current == state) return;
    auto keep = scope.shared_from_this();  // any value may lead to another template
    // The group must describe the new state before any setter runs, since a setter may enter yet
    // another one. What Leave needs is therefore set aside here.
    Group former{group.plan, group.current, group.writer, std::exchange(group.storyboard, nullptr)};
    group.current = state;
    group.writer = DependencyObject::NewOverlayWriter();

    // The new values take over from the old ones, so that what both states set never shows anything else in between.
    std::exception_ptr failure;
    try {
        if (state) Apply(group, *state, useTransitions);
    } catch (...) {
        // A failure waits until the former state is left, or its overlays and storyboard would
        // stay behind.
        failure = std::current_exception();
    }
    Leave(former);
    if (failure) std::rethrow_exception(failure);
}

void VisualStates::Apply(Group& group, const VisualState& state, bool useTransitions) {
    auto writer = group.writer;
    for (const auto& setter : state.setters) {
        auto part = scope.Find(setter.target);
        part->BeginOverlay(*setter.property, writer);
        part->SetOverlay(*setter.property, ValueOf(setter), writer);
        // The value may have led to another state or template.
        if (group.writer != writer || scope.Control().TemplateScope() != &scope) return;
    }
    if (!state.makeStoryboard) return;
    group.storyboard = state.makeStoryboard(scope);
    // This second reference keeps the storyboard alive if Begin leads to another state, which
    // takes it out of the group.
    auto storyboard = group.storyboard;
    storyboard->Begin();
    if (!useTransitions) storyboard->SkipToFill();
}

Value VisualStates::ValueOf(const VisualState::Setter& setter) const {
    // A theme resource is resolved at each use, so that OnThemeChanged gets the new theme's value
    // from the same setter.
    auto resource = As<ThemeResource>(setter.value.Object());
    return resource ? resource->In(scope.Control().ActualTheme()) : setter.value;
}

void VisualStates::Leave(Group& group) {
    if (group.storyboard) group.storyboard->Stop();
    if (!group.current) return;
    for (const auto& setter : group.current->setters) {
        // Ending by writer spares the successor: if writer 7 took over a property from writer 6,
        // only the overlay of 6 ends here.
        scope.Find(setter.target)->EndOverlay(*setter.property, group.writer);
    }
}

void VisualStates::OnThemeChanged() {
    for (const auto& group : groups) {
        const auto* state = group.current;
        auto writer = group.writer;
        if (!state) continue;
        for (const auto& setter : state->setters) {
            scope.Find(setter.target)->SetOverlay(*setter.property, ValueOf(setter), writer);
        }
    }
}

bool VisualStateManager::GoToState(Control& control, std::u16string_view state, bool useTransitions) {
    auto* scope = control.TemplateScope();
    return scope && scope->States().GoTo(state, useTransitions);
}

}  // namespace veltramond::platform
