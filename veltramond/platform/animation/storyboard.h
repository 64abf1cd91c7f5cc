#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/animation/timeline.h"
#include "veltramond/platform/properties/owned_collection.h"

#include <string>
#include <vector>

namespace veltramond::platform {

class ViewContext;

/// Runs animations together. Their targets are held weakly: one that dies ends its part.
class Storyboard : public Timeline {
    CLASS(Storyboard, Timeline)
public:
    Storyboard();
    ~Storyboard() override;

    OwnedCollection<Animation>& Children() { return children; }

    // What an animation changes: the object, or in markup its name, and the way from there to the property.
    static void SetTarget(Animation& animation, const Ref<DependencyObject>& target);
    ATTACHED_PROPERTY(std::u16string, TargetName)
    ATTACHED_PROPERTY(std::u16string, TargetProperty)

    /// A duration of 0 has ended when the call returns. A property that another animation holds is taken over.
    void Begin();
    /// Goes to the end at once, unless there is none.
    void SkipToFill();
    /// Uncovers the values below the animated ones.
    void Stop();
    /// Once for each run that ends by itself, in a later turn. Never after Stop.
    Event<Storyboard&, std::nullptr_t>& Completed() { return completed; }

protected:
    TimeSpan NaturalLength() const override;

private:
    friend class ViewContext;

    struct Part;

    void FindTargets();
    /// One step. Answers whether there will be another.
    bool Advance(base::Clock::Steady now);
    void Apply(TimeSpan elapsed);
    bool RunsForEver() const;
    /// Whether anything that it animates is visible in a window, or may be.
    bool IsSeen() const;
    /// The view of the first animated element that stands in one, or null.
    ViewContext* TargetView() const;

    OwnedCollection<Animation> children{[] {}};
    std::vector<std::shared_ptr<Part>> parts;  // of the last run, until Stop
    base::Clock::Steady begun;
    int64_t begunInTurn = 0;
    bool isRunning = false;
    Event<Storyboard&, std::nullptr_t> completed;
};

}  // namespace veltramond::platform
