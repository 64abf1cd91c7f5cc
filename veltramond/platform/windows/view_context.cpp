/*
 * Does the work of one window's content in turns. RunTurn takes one input, runs queued work, due
 * timers and animation steps, settles the layout, paints, and then asks the native window for the
 * next turn. Elements report what happened to them through OnEntered, OnLeft, OnSizeChanged and
 * OnRenderDirty, which note it for later; Settle lays out and raises the events from these notes,
 * round after round, until nothing is left. Handlers may run a turn inside a turn, so state is
 * brought in order before they are called.
 */
#include "veltramond/platform/windows/view_context.h"

#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/controls/modal_dialog.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/hit_tester.h"
#include "veltramond/platform/elements/layout_pass.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {
namespace {

thread_local ViewContext* currentView = nullptr;

constexpr auto FrameTime = std::chrono::microseconds(16'667);
// What a turn cannot settle in that many rounds waits for the next one.
constexpr int MaximumRounds = 100;

template <class Function>
void Guard(std::u16string_view where, const Function& function) {
    Application::Current().Guard(where, function);
}

}  // namespace

ViewContext::ViewContext(platform::Window& window)
    : window(window),
      dispatcher(std::make_shared<CoreDispatcher>(this)),
      coreWindow(window),
      focus(*this),
      pointers(*this),
      drags(*this),
      keyboard(*this) {
    LinkedLibrary::RegisterAll();
    dispatcher->Open();
}

ViewContext::~ViewContext() {
    Scope scope(*this);
    // Makes Popup::Open refuse, so that no popup comes back while the loop below waits for the
    // list to become empty.
    isClosing = true;
    while (!popups.empty()) {
        Guard(u"Popup", [this] { popups.back()->ChangeValue(Popup::IsOpenProperty(), false); });
    }
    SetContent(nullptr);
    RaiseLayoutEvents();  // whoever was loaded hears that it no longer is
    LeaveAnimations();
    dispatcher->Close();
    keyPauses->view = nullptr;
}

ViewContext* ViewContext::Current() {
    return currentView;
}

ViewContext::Scope::Scope(ViewContext& view) : former(std::exchange(currentView, &view)), scheduler(view.dispatcher) {}

ViewContext::Scope::~Scope() {
    currentView = former;
}

// --- The turn

void ViewContext::RunTurn() {
    Scope scope(*this);
    {
        // While the depth is above 0, OnDirty asks for no turn; ScheduleNextTurn looks at the end
        // for what is left.
        base::Temporarily deeper(turnDepth, turnDepth + 1);
        RunStages();
    }
    // A turn inside a handler, as dialogs run them, must not free what the handler still uses.
    if (turnDepth == 0) dispatcher->ReleaseLeaving();
    ScheduleNextTurn();
}

void ViewContext::RunStages() {
    static int64_t latestTurn = 0;
    turn = ++latestTurn;
    isUnsettled = false;
    ProcessNextInput();
    // Work, timers and animations come before the layout, so that what they change is laid out and
    // painted in the same turn. Low work runs after it and finds sizes and places settled; what it
    // changes is settled again.
    dispatcher->Run(CoreDispatcherPriority::High);
    dispatcher->Run(CoreDispatcherPriority::Normal);
    dispatcher->RunDueTimers();
    AdvanceAnimations();
    Settle();
    dispatcher->Run(CoreDispatcherPriority::Low);
    Settle();
    if (std::exchange(haveThingsMoved, false)) {
        // What lies beneath a pointer at rest may have changed with the layout. The handlers this
        // calls may change things too, hence one more Settle.
        Guard(u"Input", [&] { pointers.Refresh(); });
        Settle();
    }
    Paint();
    if (!HasWork()) dispatcher->Run(CoreDispatcherPriority::Idle);
    // A drawn resource changed in this turn may be in use in other windows, which are told here
    // rather than at their own next turn.
    for (const auto& open : CoreDispatcher::AllOpen()) {
        if (open != dispatcher) open->view->FollowDrawnResources();
    }
}

void ViewContext::Wake() {
    window.Native().Wake();
}

void ViewContext::OnDirty() {
    if (turnDepth == 0) Wake();  // a running turn looks for itself what it has left
}

bool ViewContext::HasWork() const {
    // Idle work is left out, since RunStages asks this to learn whether idle work may run.
    return HasInput() || dispatcher->HasWork(CoreDispatcherPriority::Low) || NeedsLayout();
}

void ViewContext::ScheduleNextTurn() {
    bool needsPaint = !paintAreas.IsEmpty() || std::ranges::any_of(Roots(), [](const Ref<UIElement>& root) {
        return ElementPainter::IsNeeded(*root);
    });
    bool canPaint = needsPaint && window.Native().IsFrameDue();
    if (canPaint || HasWork() || dispatcher->HasWork(CoreDispatcherPriority::Idle)) {
        Wake();
        return;
    }
    auto next = dispatcher->NextTimer();
    // One that never ends needs no frames that nobody sees. When the screen cannot take any, the window says when it can.
    auto needsFrames = [&](const Ref<Storyboard>& storyboard) {
        return !storyboard->RunsForEver() || (!needsPaint && storyboard->IsSeen());
    };
    if (std::ranges::any_of(running, needsFrames)) {
        // The earlier one counts, since WakeAt replaces the time set before: a timer in 100 ms and
        // a step in 16 give 16.
        next = next ? std::min(*next, nextStep) : nextStep;
    }
    if (next) window.Native().WakeAt(*next);
}

// --- Input

void ViewContext::Post(InputEvent input) {
    const auto* next = std::get_if<PointerInput>(&input);
    auto* last = inputs.empty() ? nullptr : std::get_if<PointerInput>(&inputs.back());
    // Waiting moves to x = 10, 20 and 30 become one to 30. Only the last entry is compared, so
    // move, press, move stay three, in their order.
    bool isSameMove = next && last && next->kind == PointerInput::Kind::Moved && last->kind == next->kind &&
                      next->pointer == last->pointer;
    if (isSameMove) {
        *last = *next;
    } else {
        inputs.push_back(std::move(input));
    }
    Wake();
}

bool ViewContext::HasInput() const {
    if (inputs.empty()) return false;
    const auto& next = inputs.front();
    // Whoever got a key may have it released at once, and then the mouse is not kept waiting.
    const auto* key = std::get_if<KeyInput>(&next);
    bool isTyped = (key && key->isDown) || std::holds_alternative<TextInput>(next);
    // Only the first input is looked at, so a key that is held back holds all behind it and the
    // order is kept. An open dialog still gets its keys, or a pause that waits for its answer
    // could not end.
    return !isTyped || keyPauses->count == 0 || HasDialog();
}

void ViewContext::ProcessNextInput() {
    if (!HasInput()) return;
    auto input = std::move(inputs.front());
    // Taken out before it is processed, since a handler may run a turn of its own, which takes the
    // next one.
    inputs.pop_front();
    Guard(u"Input", [&] {
        if (const auto* pointer = std::get_if<PointerInput>(&input)) {
            pointers.Process(*pointer);
        } else if (const auto* key = std::get_if<KeyInput>(&input)) {
            keyboard.Process(*key);
        } else if (const auto* text = std::get_if<TextInput>(&input)) {
            keyboard.Process(*text);
        } else if (const auto* activation = std::get_if<ActivationInput>(&input)) {
            window.OnActivated(activation->isActive);
        } else {
            window.OnCloseInput();
        }
    });
}

bool ViewContext::HasDialog() const {
    return std::ranges::any_of(popups, [](const Ref<Popup>& popup) { return As<ModalDialog>(popup->Child()) != nullptr; });
}

Ref<UIElement> ViewContext::HitTest(Point position) const {
    auto roots = Roots();
    // From the last root to the first: later popups lie above earlier ones, and all of them above
    // the content.
    for (auto root = roots.rbegin(); root != roots.rend(); ++root) {
        if (auto element = HitTester::FindTopmost(**root, position)) return element;
    }
    return nullptr;
}

// --- Animations

void ViewContext::Animate(Ref<Storyboard> storyboard) {
    if (std::ranges::find(running, storyboard) != running.end()) return;
    running.push_back(std::move(storyboard));
    Wake();
}

void ViewContext::LeaveAnimations() {
    for (const auto& storyboard : std::exchange(running, {})) {
        // The posted work outlives this view: once the dispatcher has closed, it runs in another
        // one, and the storyboard joins the view of its target, or the current one if the target
        // has none.
        dispatcher->Post([storyboard] {
            auto* view = storyboard->TargetView();
            (view ? view : Current())->Animate(storyboard);
        });
    }
}

void ViewContext::AdvanceAnimations() {
    lastStep = base::Clock::Current().SteadyNow();
    // A frame that comes late does not delay all that follow.
    bool isLate = lastStep >= nextStep && lastStep < nextStep + FrameTime;
    // With a step due at 100 ms, a turn at 105 sets the next to 116.667, in the same rhythm; one
    // at 130 is more than a frame late and starts anew with 146.667. A turn at 90 leaves it at
    // 100, though the storyboards still move on.
    if (lastStep >= nextStep) nextStep = (isLate ? nextStep : lastStep) + FrameTime;
    // Those that begin meanwhile have taken their first step already.
    for (const auto& storyboard : std::vector(running)) {
        // Stays false if Advance fails, so such a storyboard is dropped instead of failing again
        // at each frame.
        bool isRunning = false;
        Guard(u"Animation", [&] { isRunning = storyboard->Advance(lastStep); });
        if (!isRunning) std::erase(running, storyboard);
    }
}

// --- Trees

void ViewContext::SetContent(Ref<UIElement> value) {
    if (value == content) return;
    if (value && value->VisualParent()) throw base::InvalidOperationException(u"The element already has a parent.");
    if (content) focus.Leave(*content);
    auto former = std::exchange(content, std::move(value));
    if (former) {
        former->SetView(nullptr);
        dispatcher->ReleaseLater(former);
        focus.Leave(*former);
    }
    if (content) content->SetView(this);
    Wake();
}

void ViewContext::Add(Ref<Popup> popup) {
    popups.push_back(std::move(popup));
}

void ViewContext::Remove(Popup& popup) {
    // The popup must be in the list, as it is between Show and Hide. Its reference goes to the
    // dispatcher, so that the popup outlives the Close that is running.
    auto place = std::ranges::find(popups, &popup, &Ref<Popup>::get);
    dispatcher->ReleaseLater(std::move(*place));
    popups.erase(place);
}

std::vector<Ref<UIElement>> ViewContext::Roots() const {
    std::vector<Ref<UIElement>> roots;
    if (content) roots.push_back(content);
    for (const auto& popup : popups) {
        if (popup->Child()) roots.push_back(popup->Child());
    }
    return roots;
}

void ViewContext::OnRenderDirty(const Rect& windowArea) {
    paintAreas.Add(windowArea);
    OnDirty();
}

void ViewContext::OnEntered(Ref<UIElement> element) {
    entered.push_back(std::move(element));
}

void ViewContext::OnLeft(Ref<UIElement> element) {
    // An element that was never loaded gets no Unloaded, and hasLeft keeps one that leaves twice
    // from being listed twice.
    if (!element->isLoaded || std::exchange(element->hasLeft, true)) return;
    left.push_back(std::move(element));
}

void ViewContext::OnSizeChanged(UIElement& element, Size previousSize) {
    if (!element.events || !element.events->sizeChanged.HasHandlers()) return;
    auto isSame = [&](const Resized& other) { return other.element.get() == &element; };
    // The first size counts: 100, 120, 140 within a round give one event from 100 to 140, and 100,
    // 120, 100 give none.
    if (std::ranges::any_of(resized, isSame)) return;
    resized.push_back({RefOf(element), previousSize});
}

// --- Layout

void ViewContext::LayOut(UIElement& root) {
    // Popup::Show calls this outside Settle too; the flag then stays set until the next Settle
    // raises the events.
    wasLaidOut = true;
    auto popup = std::ranges::find_if(popups, [&](const Ref<Popup>& open) { return open->Child().get() == &root; });
    if (popup == popups.end()) {
        Rect bounds = window.Bounds();
        isUnsettled |= !LayoutPass::Settle(root, bounds.Size(), [&](Size) { return bounds; });
    } else {
        auto findSlot = [&](Size desired) { return (*popup)->FindSlot(desired); };
        isUnsettled |= !LayoutPass::Settle(root, {Infinity, Infinity}, findSlot);
    }
}

bool ViewContext::NeedsLayout() const {
    if (!entered.empty() || !left.empty() || !resized.empty()) return true;
    return std::ranges::any_of(Roots(), [](const Ref<UIElement>& root) { return LayoutPass::IsNeeded(*root); });
}

void ViewContext::FollowDrawnResources() {
    // Read before the roots are told, so that a change made meanwhile counts as new next time.
    auto latest = DrawnResource::LatestChange();
    if (latest == lastSeenChange) return;
    for (const auto& root : Roots()) ElementPainter::TellOfChangedResources(*root, lastSeenChange);
    lastSeenChange = latest;
}

void ViewContext::LayOutAll() {
    FollowDrawnResources();
    for (size_t i = 0; i < entered.size(); ++i) {
        // A Loading handler may add elements: the index and the copied reference survive the
        // growth of the list, and the newcomers are reached by this same loop.
        auto element = entered[i];
        // One that comes from another place has not been told yet that it left.
        bool isNew = !element->isLoaded || element->hasLeft;
        if (element->View() == this && isNew && element->events) {
            Guard(u"Loading", [&] { element->events->loading.Raise(*element, nullptr); });
        }
    }
    for (const auto& root : Roots()) {
        if (LayoutPass::IsNeeded(*root)) Guard(u"Layout", [&] { LayOut(*root); });
    }
    // Popups follow the elements that they belong to.
    for (const auto& popup : std::vector(popups)) {
        Guard(u"Layout", [&] { popup->CloseWithOwner(); });
        popup->FollowPlace();
    }
}

void ViewContext::Settle() {
    for (int round = 0; !isUnsettled; ++round) {
        LayOutAll();
        if (!wasLaidOut && !NeedsLayout()) return;
        RaiseLayoutEvents();
        if (round < MaximumRounds) continue;
        base::Log(u"The events after a layout call for another one for ever.");
        // Rounds 0 to 99 go on, and the 101st ends here. The flag makes later Settle calls of this
        // turn return at once; RunStages clears it in the next.
        isUnsettled = true;
    }
}

void ViewContext::RaiseLayoutEvents() {
    auto raiseUnloaded = [](UIElement& element) {
        if (!std::exchange(element.hasLeft, false)) return;
        element.isLoaded = false;
        if (element.events) Guard(u"Unloaded", [&] { element.events->unloaded.Raise(element, nullptr); });
    };
    // Each list is emptied before its handlers run, so what they add waits for the next round.
    // Unloaded comes before Loaded, as an element moved within the window is in both lists.
    for (const auto& element : std::exchange(left, {})) raiseUnloaded(*element);

    for (const auto& [element, previousSize] : std::exchange(resized, {})) {
        if (element->RenderSize() == previousSize) continue;
        Guard(u"SizeChanged", [&] {
            element->events->sizeChanged.Raise(*element, SizeChangedEventArgs{previousSize, element->RenderSize()});
        });
    }
    if (std::exchange(wasLaidOut, false)) {
        haveThingsMoved = true;
        Guard(u"LayoutUpdated", [&] { UIElement::LayoutUpdated().Raise(*this, nullptr); });
    }
    for (const auto& element : std::exchange(entered, {})) {
        if (element->View() != this) continue;
        // This clears hasLeft, so the other window finds nothing more to raise for it.
        raiseUnloaded(*element);  // it came from another window, whose turn is still to come
        // An element that entered twice hears of it once. The mark is set even without handlers,
        // since OnLeft goes by it.
        if (std::exchange(element->isLoaded, true) || !element->events) continue;
        Guard(u"Loaded", [&] { element->events->loaded.Raise(*element, nullptr); });
    }
}

// --- Paint

void ViewContext::Paint() {
    auto roots = Roots();
    for (const auto& root : roots) ElementPainter::CollectAreas(*root, paintAreas);
    // When no frame is due, the areas stay in paintAreas for a later turn.
    if (paintAreas.IsEmpty() || !window.Native().IsFrameDue()) return;
    auto areas = paintAreas.Take(window.Bounds());
    if (areas.empty()) return;
    window.Native().Paint(areas, [&](DrawingSession& session) {
        ElementPainter painter(session, areas);
        painter.Clear(Colors::White, roots);
        for (const auto& root : roots) painter.Paint(*root);
    });
}

}  // namespace veltramond::platform
