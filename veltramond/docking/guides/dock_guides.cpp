/*
 * Maps guide kinds to sides and spreads the targets over the guides of the cross. Targets and
 * template can arrive in either order: both SetDockGuideTargets and OnApplyTemplate end in
 * UpdateDockGuides, which works on what is there.
 */
#include "veltramond/docking/guides/dock_guides.h"

#include "veltramond/platform/elements/canvas.h"

namespace veltramond::docking {

using enum DockGuideKinds;

DEFINE_PROPERTY(DockGuideBase, IsSelected, false)

std::optional<Side> DockGuideBase::Side() const {
    switch (Kind()) {
        case OuterLeft:
        case InnerLeft:
            return docking::Side::Left;
        case OuterTop:
        case InnerTop:
            return docking::Side::Top;
        case OuterRight:
        case InnerRight:
            return docking::Side::Right;
        case OuterBottom:
        case InnerBottom:
            return docking::Side::Bottom;
        default:
            // The center has no side, which means that the windows are attached as tabs.
            return std::nullopt;
    }
}

void DockGuideCross::SetDockGuideTargets(Targets value) {
    targets = std::move(value);
    UpdateDockGuides();
}

void DockGuideCross::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // A new template brings new guides, so the old ones go. Parts that the template lacks are left
    // out.
    guides.clear();
    for (auto name : {u"PART_OuterLeftDockGuide", u"PART_OuterTopDockGuide", u"PART_OuterRightDockGuide",
                      u"PART_OuterBottomDockGuide", u"PART_InnerLeftDockGuide", u"PART_InnerTopDockGuide",
                      u"PART_InnerRightDockGuide", u"PART_InnerBottomDockGuide", u"PART_CenterDockGuide"}) {
        if (auto guide = GetTemplateChild<DockGuideBase>(name)) guides.push_back(guide);
    }
    UpdateDockGuides();
}

void DockGuideCross::UpdateDockGuides() {
    for (const auto& guide : guides) {
        bool isOuter = (guide->Kind() & Outer) != None;
        bool isCenter = guide->Kind() == Center;
        guide->SetTarget(isOuter ? targets.outer : isCenter ? targets.center : targets.inner);
        // The target belongs to the whole group, so the guide's own kind is checked too.
        bool isOffered = guide->Target() && (targets.kinds & guide->Kind()) != None;
        guide->SetVisibility(isOffered ? platform::Visibility::Visible : platform::Visibility::Collapsed);
        // Where guides overlap, outer ones lie above inner ones and those above the center.
        platform::Canvas::SetZIndex(*guide, !isOffered ? 0 : isOuter ? 3 : isCenter ? 1 : 2);
    }
}

}  // namespace veltramond::docking
