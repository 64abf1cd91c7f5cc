#pragma once

#include "veltramond/docking/layout/dock_host.h"
#include "veltramond/platform/elements/content_control.h"

#include <optional>

namespace veltramond::docking {

class DockGuideBase;

/// Where the windows will go when they are dropped now.
struct DockGuideTargetResult {
    /// The one under the pointer; null over tabs.
    Ref<DockGuideBase> dockGuide;
    Ref<IDragDockTarget> target;
    /// As tabs without one.
    std::optional<Side> side;

    bool operator==(const DockGuideTargetResult&) const = default;
};

/// A sign that somebody can drop windows on. Its template shows whether it is selected.
class DockGuideBase : public platform::ContentControl {
    CLASS(DockGuideBase, platform::ContentControl)
public:
    PROPERTY(bool, IsSelected)
    const Ref<IDragDockTarget>& Target() const { return target; }
    void SetTarget(const Ref<IDragDockTarget>& value) { target = value; }

    virtual DockGuideKinds Kind() const = 0;
    std::optional<docking::Side> Side() const;

private:
    Ref<IDragDockTarget> target;
};

#define DOCK_GUIDE(Name)                                                      \
    class DockGuide##Name : public DockGuideBase {                            \
        CLASS(DockGuide##Name, DockGuideBase)                                 \
    public:                                                                   \
        DockGuideKinds Kind() const override { return DockGuideKinds::Name; } \
    };

DOCK_GUIDE(OuterLeft)
DOCK_GUIDE(OuterTop)
DOCK_GUIDE(OuterRight)
DOCK_GUIDE(OuterBottom)
DOCK_GUIDE(InnerLeft)
DOCK_GUIDE(InnerTop)
DOCK_GUIDE(InnerRight)
DOCK_GUIDE(InnerBottom)
DOCK_GUIDE(Center)

#undef DOCK_GUIDE

/// The guides over the container under the pointer. Template parts: "PART_OuterLeftDockGuide", "PART_InnerLeftDockGuide" and
/// those of the other sides, "PART_CenterDockGuide".
class DockGuideCross : public platform::Control {
    CLASS(DockGuideCross, platform::Control)
public:
    struct Targets {
        Ref<IDragDockTarget> outer;
        Ref<IDragDockTarget> inner;
        Ref<IDragDockTarget> center;
        DockGuideKinds kinds = DockGuideKinds::None;
    };
    void SetDockGuideTargets(Targets value);
    const std::vector<Ref<DockGuideBase>>& Guides() const { return guides; }

protected:
    void OnApplyTemplate() override;

private:
    void UpdateDockGuides();

    Targets targets;
    std::vector<Ref<DockGuideBase>> guides;
};

}  // namespace veltramond::docking
