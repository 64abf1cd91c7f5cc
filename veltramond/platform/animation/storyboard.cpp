/*
 * Runs a group of animations against the steady clock and writes their values to properties as
 * overlays. Begin resolves each live target and its path into a Part, notes the start and
 * registers with a view; Advance turns the time into an elapsed span, which Apply folds and hands
 * to the parts. A Part takes its overlay only when its own delay is over, and its writer number
 * tells whether that overlay is still its own. Property callbacks may call back in, so Advance
 * looks at isRunning again after Apply.
 */
#include "veltramond/platform/animation/storyboard.h"

#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/properties/property_path.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_ATTACHED_PROPERTY(Storyboard, TargetName, {})
DEFINE_ATTACHED_PROPERTY(Storyboard, TargetProperty, {})

/// One animation on its way.
struct Storyboard::Part {
    Ref<Animation> animation;
    WeakRef<Object> target;
    const DependencyProperty& property;
    DependencyObject::OverlayWriter writer = 0;  // none until the delay is over
    Value start;
    bool isOver = false;

    Ref<DependencyObject> Target() const { return std::static_pointer_cast<DependencyObject>(target.lock()); }

    void Apply(TimeSpan elapsed, bool mayEnd) {
        auto object = Target();
        elapsed -= animation->BeginTime();
        isOver |= !object || (writer && !object->HasOverlay(property, writer));  // dead, or taken over by another animation
        if (isOver || elapsed.count() < 0) return;
        if (!writer) {
            writer = DependencyObject::NewOverlayWriter();
            // Read before the overlay goes up: an animation without From continues from this
            // value.
            start = object->GetValue(property);
            object->BeginOverlay(property, writer, true);
        }
        Value value = animation->ValueAt(animation->Fold(elapsed), start);
        object->SetOverlay(property, ConvertTo(property.PropertyType(), value), writer);

        // A part can end before the storyboard does: beside one of 3 s, a part of 1 s ends here at
        // 1 s, by its own FillBehavior.
        if (mayEnd && !animation->RepeatForever() && elapsed >= animation->TotalLength()) End(animation->FillBehavior());
    }

    /// Its value stays as it is now, or goes.
    void End(platform::FillBehavior behavior) {
        isOver = true;
        auto object = Target();
        if (!object || !writer) return;
        if (behavior == FillBehavior::Stop) {
            object->EndOverlay(property, writer);
        } else {
            object->HoldOverlay(property, writer);
        }
    }
};

Storyboard::Storyboard() = default;
Storyboard::~Storyboard() = default;

void Storyboard::SetTarget(Animation& animation, const Ref<DependencyObject>& target) {
    animation.target = target;
}

TimeSpan Storyboard::NaturalLength() const {
    TimeSpan length{};
    for (const auto& animation : children) length = std::max(length, animation->BeginTime() + animation->TotalLength());
    return length;
}

bool Storyboard::RunsForEver() const {
    // A Duration set on the storyboard bounds the run even if a child repeats for ever.
    return RepeatForever() || (!Duration().HasTimeSpan() && std::ranges::any_of(children, &Animation::RepeatForever));
}

bool Storyboard::IsSeen() const {
    return std::ranges::any_of(children, [](const Ref<Animation>& animation) {
        auto target = animation->target.lock();
        auto* element = As<UIElement>(target.get());
        // A target that is no UIElement cannot be asked for visibility and counts as seen; a dead
        // one does not.
        return target && (!element || VisualTreeHelper::IsVisible(*element));
    });
}

ViewContext* Storyboard::TargetView() const {
    for (const auto& animation : children) {
        auto target = animation->target.lock();
        auto* element = As<UIElement>(target.get());
        if (element && element->View()) return element->View();
    }
    return nullptr;
}

void Storyboard::FindTargets() {
    parts.clear();
    for (const auto& animation : children) {
        auto target = animation->target.lock();
        if (!target) continue;
        PropertyPath path(GetTargetProperty(*animation));
        PropertyReference reference;
        for (const auto& step : path.Steps()) {
            // The first step starts at the target, each later one at the object that the step
            // before it reads.
            reference = PropertyReference(reference ? reference.Read().Object() : target, step);
            if (!reference) break;
        }
        if (!reference || !reference.Property()) {
            throw base::InvalidOperationException(u"A " + std::u16string(target->GetType().Name()) + u" has no property \"" +
                                                  path.Path() + u"\" to animate.");
        }
        parts.push_back(std::make_shared<Part>(Part{animation, reference.Target(), *reference.Property()}));
    }
}

void Storyboard::Begin() {
    FindTargets();
    begun = base::Clock::Current().SteadyNow();
    auto* view = TargetView();
    if (!view) view = ViewContext::Current();
    if (!view) return Apply(TotalLength());  // nobody can see it run
    begunInTurn = view->Turn();
    isRunning = true;
    view->Animate(RefTo(this));
    // With a delay of 1 s this passes -1 s and Apply returns at once; without one the first values
    // stand before Begin returns.
    Apply(TimeSpan(0) - BeginTime());
}

void Storyboard::SkipToFill() {
    if (!isRunning || RunsForEver()) return;
    // Moves the start back so that later steps also find the run at its end. With a delay of 1 s
    // and a length of 2 s it goes back 3 s, and Advance then gets at least 3 - 1 = 2 s.
    begun -= std::chrono::duration_cast<base::Clock::Steady::duration>(BeginTime() + TotalLength());
    Apply(TotalLength());
}

void Storyboard::Stop() {
    isRunning = false;
    // The list is emptied first, so that a loop in Apply that is still under way finds its parts
    // gone and skips them.
    for (const auto& part : std::exchange(parts, {})) {
        if (auto target = part->Target()) target->EndOverlay(part->property, part->writer);
    }
}

bool Storyboard::Advance(base::Clock::Steady now) {
    if (!isRunning) return false;
    auto elapsed = std::chrono::duration_cast<TimeSpan>(now - begun) - BeginTime();
    Apply(elapsed);
    // Without an end there is no Completed; the run goes on while at least one part is not over.
    if (RunsForEver()) return !std::ranges::all_of(parts, &Part::isOver);
    // Completed waits for a turn after that of Begin, even if the length is 0, so a listener can
    // still be added after the call.
    if (!isRunning || elapsed < TotalLength() || begunInTurn == ViewContext::Current()->Turn()) return isRunning;
    isRunning = false;
    completed.Raise(*this, nullptr);
    return isRunning;  // a listener may have begun it again
}

void Storyboard::Apply(TimeSpan elapsed) {
    if (elapsed.count() < 0) return;
    bool isLimited = RepeatForever() || AutoReverse() || Duration().HasTimeSpan();
    bool isAtEnd = !RunsForEver() && elapsed >= TotalLength();
    TimeSpan place = isLimited ? Fold(elapsed) : elapsed;
    // Under AutoReverse no part may end before the way back is done. With a length of 1 s, 1.2 s
    // folds to 0.8 s, and a part that had ended at 1 s would no longer follow.
    bool mayEnd = !RepeatForever() && elapsed >= (AutoReverse() ? TotalLength() : TimeSpan(0));
    // A callback of an animated property may begin or stop this very storyboard.
    try {
        // Walks a copy, because a callback may change the list; the copy also keeps each Part
        // alive during its own call.
        for (const auto& part : std::vector(parts)) {
            if (std::ranges::find(parts, part) != parts.end()) part->Apply(place, mayEnd);
        }
        for (const auto& part : isAtEnd ? std::vector(parts) : decltype(parts)()) {
            bool isGone = std::ranges::find(parts, part) == parts.end();
            // A part that is over keeps what its own FillBehavior left, unless the storyboard's is
            // Stop, which takes held values away too.
            if (!isGone && (!part->isOver || FillBehavior() == FillBehavior::Stop)) part->End(FillBehavior());
        }
    } catch (...) {
        Stop();  // or nobody would ever take its values back
        throw;
    }
}

}  // namespace veltramond::platform
