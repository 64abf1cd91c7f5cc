#pragma once

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/input/input_event.h"
#include "veltramond/platform/input/manipulation_recognizer.h"
#include "veltramond/platform/input/tap_recognizer.h"

#include <map>
#include <vector>

namespace veltramond::platform {

/// Turns what pointers do into events of elements: finds what lies below, tells who was entered and left, and follows
/// captures.
class PointerRouter {
public:
    explicit PointerRouter(ViewContext& view) : view(view) {}

    void Process(const PointerInput& input);
    /// Finds out anew what lies below the pointers, since things have moved.
    void Refresh();

    /// False for a pointer that is not there any more.
    bool Capture(const Pointer& pointer, UIElement& element);
    void Release(const Pointer& pointer, const UIElement& element);
    void ReleaseAll(const UIElement& element);
    std::vector<Pointer> CapturesOf(const UIElement& element) const;

private:
    /// One pointer, from when it is first seen; a finger until it is lifted.
    struct Contact {
        PointerInput last;
        std::vector<WeakRef<UIElement>> entered;  // the innermost first
        WeakRef<UIElement> captor;
        TapRecognizer taps;
    };
    struct LostCapture {
        WeakRef<UIElement> element;
        Pointer pointer;
    };

    Ref<UIElement> FindTarget(Point position) const;
    void UpdateEntered(Contact& contact, const Ref<UIElement>& below);
    void Press(Contact& contact, const Ref<UIElement>& below);
    void Lift(Contact& contact, const Ref<UIElement>& below);
    void Wheel(Contact& contact, const Ref<UIElement>& target);
    /// A press outside a popup that closes by it does nothing else.
    bool DismissPopup(const Ref<UIElement>& below);
    void EndCapture(Contact& contact);
    void TellLostCaptures();
    static Ref<PointerRoutedEventArgs> Describe(const Contact& contact, const Ref<UIElement>& source);

    ViewContext& view;
    std::map<uint32_t, Contact> contacts;
    std::vector<LostCapture> lostCaptures;
    TapCounter tapCounter;
    ManipulationRecognizer manipulations;
    int running = 0;
};

}  // namespace veltramond::platform
