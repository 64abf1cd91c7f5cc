/*
 * Gives each element that has a tip a watcher, kept in a property of the element. It opens the tip
 * half a second after the pointer came in, and closes it when the pointer leaves or the element is
 * unloaded. Setting a tip makes a watcher or updates the one that is there; null drops it. All
 * watchers share one weak reference to the current one, through which a new one or Dismiss can
 * stop it.
 */
#include "veltramond/platform/controls/tool_tip_service.h"

#include "veltramond/platform/controls/tool_tip.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

namespace veltramond::platform {

using namespace std::chrono_literals;

namespace {

/// Opens the tip of one element when the pointer has rested there for a while. Belongs to the element.
class ToolTipWatcher : public Object {
    CLASS(ToolTipWatcher, Object)
public:
    explicit ToolTipWatcher(FrameworkElement& element) : element(element) {}
    ~ToolTipWatcher() override {
        Application::Current().Guard(u"Tool tip", [this] { Stop(); });
    }
    /// The element has another tip.
    void Update() {
        // Nothing to refresh: Show reads the tip anew when its time comes.
        if (!shown) return;
        Value content = ToolTipService::GetToolTip(element);
        // Only a tip made here may get other content. A ToolTip that was set whole is shown
        // itself, never inside another one.
        bool isText = isMadeHere && !As<ToolTip>(content.Object()) && content != Value(u"");
        if (isText) return shown->SetContent(content);
        // The pointer has rested already, so the new tip opens without a second wait.
        Stop();
        Show();
    }
    static void StopCurrent() {
        if (auto watcher = current.lock()) watcher->Stop();
    }

protected:
    void OnConstructed() override {
        subscriptions.push_back(element.PointerEntered().Subscribe([this](auto&, auto&) { Start(); }));
        subscriptions.push_back(element.PointerExited().Subscribe([this](auto&, auto&) { Stop(); }));
        subscriptions.push_back(element.Unloaded().Subscribe([this](auto&, auto) { Stop(); }));
        subscriptions.push_back(resting.Tick().Subscribe([this](auto&, auto) { Show(); }));
    }

private:
    void Start() {
        // Of two elements inside each other the inner one is entered last, and its tip is the one to show.
        StopCurrent();
        current = RefTo(this);
        if (!ToolTipService::Rest::IsOn()) return resting.Start();
        // Here the wait begins with the first move. Later moves do not start it again, because the
        // subscription ends itself.
        moved = element.PointerMoved().Subscribe([this](auto&, auto&) {
            resting.Start();
            moved.End();
        });
    }

    void Stop() {
        resting.Stop();
        moved.End();
        if (shown) shown->ChangeValue(ToolTip::IsOpenProperty(), false);
        shown = nullptr;
    }

    void Show() {
        // One tick is enough; another would open the tip again.
        resting.Stop();
        Value content = ToolTipService::GetToolTip(element);
        if (content == Value(u"")) return;  // a bound text that has nothing to say
        shown = As<ToolTip>(content.Object());
        isMadeHere = !shown;
        if (isMadeHere) {
            shown = Make<ToolTip>();
            shown->SetContent(content);
            shown->SetPlacement(ToolTipService::GetPlacement(element));
        }
        // Has to come before opening, because the tip looks for its target then.
        shown->SetOwner(element);
        shown->ChangeValue(ToolTip::IsOpenProperty(), true);
    }

    static inline WeakRef<ToolTipWatcher> current;

    // A plain reference, since the element holds the watcher: a counted one back would keep both
    // alive for good.
    FrameworkElement& element;
    DispatcherTimer resting{500ms};
    Ref<ToolTip> shown;
    bool isMadeHere = false;
    Subscription moved;
    std::vector<Subscription> subscriptions;
};

/// Where an element keeps its watcher.
const DependencyProperty& WatcherProperty() {
    static const auto& property =
        DependencyProperty::Register(u"Watcher", ToolTipWatcher::StaticType(), ToolTipService::StaticType());
    return property;
}

}  // namespace

DEFINE_ATTACHED_PROPERTY(ToolTipService, ToolTip, nullptr, Affects::Nothing, &ToolTipService::OnToolTipChanged)
DEFINE_ATTACHED_PROPERTY(ToolTipService, Placement, PlacementMode::Mouse)

void ToolTipService::Dismiss() {
    ToolTipWatcher::StopCurrent();
}

void ToolTipService::OnToolTipChanged(DependencyObject& object) {
    auto* element = As<FrameworkElement>(&object);
    if (!element) throw base::InvalidCastException(u"Only elements have tool tips.");
    auto watcher = object.Get<Ref<ToolTipWatcher>>(WatcherProperty());
    if (watcher && !GetToolTip(object).IsNull()) return watcher->Update();
    // Replacing the watcher with null releases it, and its destructor closes a tip that still
    // shows.
    object.SetValue(WatcherProperty(), GetToolTip(object).IsNull() ? nullptr : Make<ToolTipWatcher>(*element));
}

}  // namespace veltramond::platform
