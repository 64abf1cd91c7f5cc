#pragma once

#include "veltramond/platform/elements/ui_element.h"

#include <functional>

namespace veltramond::platform {

/// Lays out what is dirty in a tree, and nothing else. An element is measured anew because of its descendants only if one of
/// them wants another size than before, and then once for all of them.
class LayoutPass {
public:
    /// Rounds until nothing in the root's tree is dirty. The slot depends on what the root asks for. Answers false when the
    /// elements disturb each other for ever, and some of them are still dirty.
    using FindSlot = std::function<Rect(Size desired)>;
    static bool Settle(UIElement& root, Size available, const FindSlot& findSlot);
    /// For an element that nobody else lays out: as large as it wants, or where it was put by hand.
    static void SettleAlone(UIElement& element);
    /// Whether anything in the root's tree waits for its layout.
    static bool IsNeeded(const UIElement& root);

    /// Whether some element is being measured or arranged.
    static bool IsRunning() { return depth > 0; }
    /// Says so as long as it lives.
    class Scope {
    public:
        Scope() { ++depth; }
        ~Scope() { --depth; }
        Scope(const Scope&) = delete;
    };

private:
    static void MeasureBranch(UIElement& element);
    static void ArrangeBranch(UIElement& element);

    static inline thread_local int depth = 0;
};

}  // namespace veltramond::platform
