#include "veltramond/platform/input/drag_router.h"

#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>

namespace veltramond::platform {

using namespace std::chrono_literals;

// While the pointer rests, targets hear of it again, so that they can scroll or open what lies below.
static constexpr auto RepeatTime = 50ms;

DragRouter::DragRouter(ViewContext& view) : view(view), repeatTimer(RepeatTime) {
    repeating = repeatTimer.Tick().Subscribe([this](auto&, auto) { Repeat(); });
}

// --- Sources

base::Task<DataPackageOperation> DragRouter::Start(Ref<UIElement> source) {
    auto starting = Make<DragStartingEventArgs>(source);
    EventRoute::Only(*source).Raise(RoutedEvents::DragStarting, *starting);
    auto window = view.Window().weak_from_this();  // it may close before the data are there
    co_await starting->Deferrals().Complete();

    // The desktop's own loop may run from here on: never inside the handler that asked for the drag.
    if (!starting->Cancel()) co_await source->Dispatcher()->RunAsync(CoreDispatcherPriority::Normal, [] {});
    auto result = DataPackageOperation::None;
    if (!starting->Cancel() && !window.expired()) {
        // With a name, since the compiler frees unnamed aggregates in awaited expressions twice.
        DragContent content{starting->Data().GetView(), starting->DragUI().Content()};
        result = co_await view.Window().Native().Drag(content);
    }
    auto completed = Make<DropCompletedEventArgs>(source, result);
    EventRoute::Only(*source).Raise(RoutedEvents::DropCompleted, *completed);
    co_return result;
}

// --- Targets

/// The desktop waits for the answer: a failure of a handler must not get in its way.
template <class Arguments>
static void Tell(const EventRoute& route, const RoutedEventKind<Arguments>& kind, Arguments& arguments) {
    Application::Current().Guard(u"Drag and drop", [&] { route.Raise(kind, arguments); });
}

std::vector<Ref<UIElement>> DragRouter::FindTargets(Point place) const {
    auto below = view.HitTest(place);
    if (!below) return {};
    auto targets = EventRoute::OfPointer(*below).Elements();
    std::erase_if(targets, [](const Ref<UIElement>& element) { return !element->AllowDrop(); });
    return targets;
}

Ref<DragEventArgs> DragRouter::Describe(const Ref<UIElement>& source) const {
    auto arguments = Make<DragEventArgs>(source, dragged, position);
    arguments->SetAcceptedOperation(accepted);  // what was said stays, until somebody says otherwise
    return arguments;
}

void DragRouter::Enter(const std::vector<Ref<UIElement>>& now) {
    std::vector<Ref<UIElement>> before;
    for (const auto& link : entered) {
        if (auto element = link.lock()) before.push_back(std::move(element));
    }
    entered.assign(now.begin(), now.end());
    auto isIn = [](const auto& list, const Ref<UIElement>& element) {
        return std::ranges::find(list, element) != list.end();
    };
    for (const auto& element : before) {
        if (!isIn(now, element)) Tell(EventRoute::Only(*element), RoutedEvents::DragLeave, *Describe(element));
    }
    bool isSameTarget = !now.empty() && !before.empty() && now.front() == before.front();
    if (!isSameTarget) accepted = DataPackageOperation::None;
    for (const auto& element : now) {
        if (isIn(before, element)) continue;
        auto arguments = Describe(element);
        Tell(EventRoute::Only(*element), RoutedEvents::DragEnter, *arguments);
        TakeAnswer(arguments).Forget();
    }
}

base::Task<> DragRouter::TakeAnswer(Ref<DragEventArgs> arguments) {
    auto window = view.Window().weak_from_this();
    co_await arguments->Deferrals().Complete();
    if (window.expired()) co_return;
    // A late answer means nothing once the data have gone on to another target.
    auto isSource = [&](const WeakRef<UIElement>& element) { return element.lock() == arguments->OriginalSource(); };
    if (std::ranges::any_of(entered, isSource)) accepted = arguments->AcceptedOperation();
}

DataPackageOperation DragRouter::Over(Point place, const Ref<DataPackageView>& data) {
    ViewContext::Scope scope(view);
    position = place;
    dragged = data;
    repeatTimer.Start();
    Repeat();
    return accepted;
}

void DragRouter::Repeat() {
    auto targets = FindTargets(position);
    Enter(targets);
    if (targets.empty()) return;
    auto arguments = Describe(targets.front());
    Tell(EventRoute(targets), RoutedEvents::DragOver, *arguments);
    TakeAnswer(arguments).Forget();
}

DataPackageOperation DragRouter::Drop(Point place, const Ref<DataPackageView>& data) {
    ViewContext::Scope scope(view);
    // What has shown that it takes the data gets them, even if it has scrolled on since.
    std::vector<Ref<UIElement>> targets;
    for (const auto& link : entered) {
        auto element = position == place ? link.lock() : nullptr;
        if (element && element->View() == &view) targets.push_back(std::move(element));
    }
    if (targets.size() != entered.size() || targets.empty()) targets = FindTargets(place);
    position = place;
    dragged = data;
    repeatTimer.Stop();
    Enter(targets);
    entered.clear();
    if (targets.empty()) return DataPackageOperation::None;
    auto arguments = Describe(targets.front());
    Tell(EventRoute(targets), RoutedEvents::Drop, *arguments);
    dragged = nullptr;
    return arguments->AcceptedOperation();
}

void DragRouter::Leave() {
    ViewContext::Scope scope(view);
    repeatTimer.Stop();
    Enter({});
    dragged = nullptr;
}

}  // namespace veltramond::platform
