/*
 * Turns the looks of a tab, written for a strip at the top, into the background, border and
 * corners that it shows. A change in a property runs the handler for the shape, the brushes or the
 * flash. Flashing has no drawing of its own: a storyboard animates TintColor, whose changes go
 * through UpdateBrushes. The brushes are made from the untinted ones again, so tints do not pile
 * up.
 */
#include "veltramond/docking/tabs/tab_item_border.h"

#include "veltramond/docking/tabs/brush_helper.h"
#include "veltramond/platform/animation/key_frames.h"
#include "veltramond/platform/animation/storyboard.h"

#include <chrono>

namespace veltramond::docking {

using platform::Affects;
using platform::SolidColorBrush;
using platform::Thickness;
using namespace std::chrono_literals;

DEFINE_PROPERTY(TabItemBorder, TabStripPlacement, Side::Top, Affects::Nothing, &TabItemBorder::UpdateShape)
DEFINE_PROPERTY(TabItemBorder, UnrotatedCornerRadius, {}, Affects::Nothing, &TabItemBorder::UpdateShape)
DEFINE_PROPERTY(TabItemBorder, UnrotatedBorderThickness, {}, Affects::Nothing, &TabItemBorder::UpdateShape)
DEFINE_PROPERTY(TabItemBorder, UntintedBackground, nullptr, Affects::Nothing, &TabItemBorder::UpdateBrushes)
DEFINE_PROPERTY(TabItemBorder, UntintedBorderBrush, nullptr, Affects::Nothing, &TabItemBorder::UpdateBrushes)
DEFINE_PROPERTY(TabItemBorder, TintColor, platform::Colors::Transparent, Affects::Nothing, &TabItemBorder::UpdateBrushes)
DEFINE_PROPERTY(TabItemBorder, FlashColor, Color::FromArgb(0x80FFA000), Affects::Nothing, &TabItemBorder::UpdateFlash)
DEFINE_PROPERTY(TabItemBorder, FlashMode, TabFlashMode::None, Affects::Nothing, &TabItemBorder::UpdateFlash)

/// The tab is mirrored, so that its outer corners stay outside and its first end comes first.
void TabItemBorder::UpdateShape() {
    auto [left, top, right, bottom] = UnrotatedBorderThickness();
    // One width for the whole outline leaves the side towards the content open: 1,1,1,1 becomes
    // 1,1,1,0. Widths that differ are taken as they are, even with a bottom.
    if (left == top && top == right && right == bottom) bottom = 0;
    auto [topLeft, topRight, bottomRight, bottomLeft] = UnrotatedCornerRadius();
    switch (TabStripPlacement()) {
        case Side::Left:
            // Left and top change places, and so do right and bottom. Corners of 4,4,0,0 become
            // 4,0,0,4: round at the left, where the outer side is now.
            SetBorderThickness({top, left, bottom, right});
            return SetCornerRadius({topLeft, bottomLeft, bottomRight, topRight});
        case Side::Right:
            SetBorderThickness({bottom, left, top, right});
            return SetCornerRadius({bottomLeft, topLeft, topRight, bottomRight});
        case Side::Bottom:
            SetBorderThickness({left, bottom, right, top});
            return SetCornerRadius({bottomLeft, bottomRight, topRight, topLeft});
        default:
            SetBorderThickness({left, top, right, bottom});
            return SetCornerRadius(UnrotatedCornerRadius());
    }
}

void TabItemBorder::UpdateBrushes() {
    Color tint = TintColor();
    auto background = UntintedBackground();
    auto border = UntintedBorderBrush();
    if (tint.a > 0) {
        bool isFlashing = FlashMode() != TabFlashMode::None;
        auto isEmpty = [](const Ref<platform::Brush>& brush) {
            auto solid = base::As<SolidColorBrush>(brush);
            return !brush || (solid && solid->Color() == platform::Colors::Transparent);
        };
        // A flash starts from its own colour without alpha, a steady tint from a grey of about a
        // quarter opacity.
        if (isEmpty(background) && isEmpty(border)) {
            // Something must show the tint.
            Color ground = isFlashing ? tint.WithAlpha(0) : Color::FromArgb(0x40808080);
            background = border = Make<SolidColorBrush>(BrushHelper::Tint(ground, tint, isFlashing));
        } else {
            if (!isEmpty(background)) background = BrushHelper::Tint(background, tint, isFlashing);
            if (!isEmpty(border)) border = BrushHelper::Tint(border, tint, isFlashing);
        }
    }
    SetBackground(background);
    SetBorderBrush(border);
}

void TabItemBorder::UpdateFlash() {
    // The running storyboard has to end before another one animates the same property.
    if (flash) flash->Stop();
    flash = nullptr;
    Color on = FlashColor();
    // The same colour without alpha, 0x00FFA000 for the default, so that a pulse changes its
    // opacity and not its hue. At alpha 0 UpdateBrushes uses the untinted brushes.
    Color off = on.WithAlpha(0);
    Ref<platform::Animation> animation;
    if (FlashMode() == TabFlashMode::Smooth) {
        auto pulse = Make<platform::ColorAnimation>();
        pulse->SetFrom(off);
        pulse->SetTo(on);
        pulse->SetDuration(750ms);
        animation = pulse;
    } else if (FlashMode() == TabFlashMode::Blink) {
        auto blink = Make<platform::KeyFrameAnimation>();
        // Off from the start, on from 500 ms, with no blending. The duration of 1 s gives both
        // halves the same time.
        for (auto [time, color] : {std::pair(0ms, off), std::pair(500ms, on)}) {
            auto frame = Make<platform::KeyFrame>();
            frame->SetKeyTime(time);
            frame->SetValue(Value(color));
            frame->SetIsDiscrete(true);
            blink->KeyFrames().Add(frame);
        }
        blink->SetDuration(1s);
        animation = blink;
    } else {
        // No storyboard will change TintColor now, so the brushes are brought up to date here.
        return UpdateBrushes();
    }
    flash = Make<platform::Storyboard>();
    // A pulse goes back the way it came, 1.5 s for both ways; a blink just starts over.
    flash->SetAutoReverse(FlashMode() == TabFlashMode::Smooth);
    flash->SetRepeatForever(true);
    platform::Storyboard::SetTarget(*animation, RefOf(this));
    platform::Storyboard::SetTargetProperty(*animation, u"TintColor");
    flash->Children().Add(animation);
    flash->Begin();
}

}  // namespace veltramond::docking
