#pragma once

#include "veltramond/platform/elements/paint_areas.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/input/drag_router.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/input/input_event.h"
#include "veltramond/platform/input/keyboard_router.h"
#include "veltramond/platform/input/pointer_router.h"
#include "veltramond/platform/windows/core_dispatcher.h"

#include <deque>
#include <memory>
#include <vector>

namespace veltramond::platform {

class Popup;
class Storyboard;
class Window;

/// All that is "current" while the code of one window runs: its queue, focus, keys and pointers, and the element trees that
/// it shows. Every event, timer, queued call and awaited operation of the window runs within it.
class ViewContext {
    struct KeyPauses {
        int count;
        /// Null once it has ended.
        ViewContext* view;
    };

public:
    explicit ViewContext(platform::Window& window);
    ~ViewContext();
    ViewContext(const ViewContext&) = delete;

    /// Null on a worker thread, and outside any window's code.
    static ViewContext* Current();
    /// Puts a view in force as long as it lives.
    class Scope {
    public:
        explicit Scope(ViewContext& view);
        ~Scope();
        Scope(const Scope&) = delete;

    private:
        ViewContext* former;
        base::Scheduler::Scope scheduler;
    };

    platform::Window& Window() { return window; }
    CoreDispatcher& Dispatcher() { return *dispatcher; }
    const std::shared_ptr<CoreDispatcher>& SharedDispatcher() const { return dispatcher; }
    platform::CoreWindow& CoreWindow() { return coreWindow; }
    FocusManager& Focus() { return focus; }
    PointerRouter& Pointers() { return pointers; }
    DragRouter& Drags() { return drags; }

    /// Waiting moves of one pointer count as one.
    void Post(InputEvent input);
    /// As long as one lives, keys wait, and what follows them too: what they are meant for is not there yet. Only a dialog
    /// gets its keys all the same. It may outlive the view.
    class KeyPause {
    public:
        explicit KeyPause(ViewContext& view) : pauses(view.keyPauses) { ++pauses->count; }
        ~KeyPause() {
            --pauses->count;
            if (pauses->view) pauses->view->Wake();
        }
        KeyPause(const KeyPause&) = delete;

    private:
        std::shared_ptr<KeyPauses> pauses;
    };
    /// Everything that waits, once, in the order that all code relies on.
    void RunTurn();
    /// The number of the running or last turn. No two turns share one, in whichever view.
    int64_t Turn() const { return turn; }
    /// Asks for a turn. From any thread.
    void Wake();
    /// Whether something is left for the next turn, apart from timers and animations.
    bool HasWork() const;

    /// The window's content lies lowest, then come the contents of popups in the order of their opening.
    void SetContent(Ref<UIElement> content);
    void Add(Ref<Popup> popup);
    void Remove(Popup& popup);
    const Ref<UIElement>& Content() const { return content; }
    /// Nothing opens any more.
    bool IsClosing() const { return isClosing; }
    /// The last one lies on top.
    const std::vector<Ref<Popup>>& OpenPopups() const { return popups; }
    std::vector<Ref<UIElement>> Roots() const;
    /// Whether the user is asked something, and reaches nothing else.
    bool HasDialog() const;
    /// What lies topmost at a place of the window; null for nothing.
    Ref<UIElement> HitTest(Point position) const;
    /// Lays out one of the roots now.
    void LayOut(UIElement& root);

    // What elements tell their view.
    void OnDirty();
    void OnRenderDirty(const Rect& windowArea);
    void OnEntered(Ref<UIElement> element);
    void OnLeft(Ref<UIElement> element);
    void OnSizeChanged(UIElement& element, Size previousSize);

    /// Runs a storyboard, one step a turn, until it says that it has ended.
    void Animate(Ref<Storyboard> storyboard);

private:
    struct Resized {
        Ref<UIElement> element;
        Size previousSize;
    };

    /// From input to paint.
    void RunStages();
    bool HasInput() const;
    void ProcessNextInput();
    void AdvanceAnimations();
    /// Rounds of layout, each followed by the events that it caused, until nothing is dirty.
    void Settle();
    bool NeedsLayout() const;
    /// Paints those elements again that draw with something that has changed.
    void FollowDrawnResources();
    void LayOutAll();
    void RaiseLayoutEvents();
    void Paint();
    void ScheduleNextTurn();
    /// What still runs goes on in other views.
    void LeaveAnimations();

    platform::Window& window;
    std::shared_ptr<CoreDispatcher> dispatcher;
    platform::CoreWindow coreWindow;
    FocusManager focus;
    PointerRouter pointers;
    DragRouter drags;
    KeyboardRouter keyboard;

    Ref<UIElement> content;
    std::vector<Ref<Popup>> popups;
    std::deque<InputEvent> inputs;
    std::shared_ptr<KeyPauses> keyPauses = std::make_shared<KeyPauses>(KeyPauses{0, this});
    std::vector<Ref<Storyboard>> running;
    base::Clock::Steady lastStep;
    base::Clock::Steady nextStep;

    // What the events after a layout will tell.
    std::vector<Ref<UIElement>> entered;
    std::vector<Ref<UIElement>> left;
    std::vector<Resized> resized;
    bool wasLaidOut = false;
    bool isUnsettled = false;      // the rest of the layout waits for the next turn
    bool haveThingsMoved = false;  // below pointers that rest

    PaintAreas paintAreas;
    DrawnResource::ChangeNumber lastSeenChange = 0;
    int64_t turn = 0;
    int turnDepth = 0;
    bool isClosing = false;
};

}  // namespace veltramond::platform
