/*
 * Gives the answers that hold for elements in general, which the peers of single controls refine
 * by overriding the Core methods. The peer holds its element weakly and reaches it through
 * Owner(), which throws once the element is gone. The peer tree is derived from the visual tree on
 * each request, with elements that have no peer skipped in both directions. Changes of watched
 * properties are passed on as automation events.
 */
#include "veltramond/platform/automation/framework_element_automation_peer.h"

#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"

#include <ranges>
#include <utility>

namespace veltramond::platform {

// shared_from_this needs an element that a shared pointer already owns, and throws
// std::bad_weak_ptr otherwise, so a peer cannot be made within the element's own constructor.
FrameworkElementAutomationPeer::FrameworkElementAutomationPeer(FrameworkElement& owner, AutomationControlType controlType)
    : owner(std::static_pointer_cast<FrameworkElement>(owner.shared_from_this())), controlType(controlType) {}

Ref<FrameworkElement> FrameworkElementAutomationPeer::Owner() const {
    if (auto element = owner.lock()) return element;
    throw base::InvalidOperationException(u"The element is gone.");
}

void FrameworkElementAutomationPeer::OnConstructed() {
    AutomationPeer::OnConstructed();
    Watch(AutomationProperties::NameProperty(), AutomationProperty::Name);
    Watch(Control::IsEnabledProperty(), AutomationProperty::IsEnabled);
}

void FrameworkElementAutomationPeer::Watch(const DependencyProperty& property, AutomationProperty meaning) {
    // The callback is not given the former value, so the closure remembers it in last, beginning
    // with the value at registration. If IsEnabled goes from true to false, it reports true and
    // false and keeps false for the next change.
    auto tell = [this, meaning, last = Owner()->GetValue(property)](DependencyObject& element,
                                                                    const DependencyProperty& changed) mutable {
        Value former = std::exchange(last, element.GetValue(changed));
        RaisePropertyChangedEvent(meaning, former, last);
    };
    watched.push_back(Owner()->RegisterPropertyChangedCallback(property, std::move(tell)));
}

// --- Texts

std::u16string FrameworkElementAutomationPeer::GetNameCore() const {
    return AutomationProperties::GetName(*Owner());
}

std::u16string FrameworkElementAutomationPeer::GetClassNameCore() const {
    return std::u16string(Owner()->GetType().Name());
}

std::u16string FrameworkElementAutomationPeer::GetAutomationIdCore() const {
    auto id = AutomationProperties::GetAutomationId(*Owner());
    return id.empty() ? Owner()->Name() : id;
}

std::u16string FrameworkElementAutomationPeer::GetHelpTextCore() const {
    auto text = AutomationProperties::GetHelpText(*Owner());
    if (!text.empty()) return text;
    Value tip = ToolTipService::GetToolTip(*Owner());
    // Only a tool tip that is a plain string can serve as help text; one made of other content
    // gives an empty text.
    return tip.TryGet<std::u16string>() ? tip.As<std::u16string>() : u"";
}

std::u16string FrameworkElementAutomationPeer::GetItemStatusCore() const {
    return AutomationProperties::GetItemStatus(*Owner());
}

// --- Family

static void AddPeer(const Ref<UIElement>& element, std::vector<Ref<AutomationPeer>>& peers) {
    if (!element || element->Visibility() == Visibility::Collapsed) return;
    // An element with a peer ends the descent, since what lies below it belongs to that peer's own
    // children. One without a peer is replaced by the peers found beneath it.
    if (auto peer = element->GetOrCreateAutomationPeer()) {
        peers.push_back(peer);
        return;
    }
    // The content of an open popup is looked up by way of Child(), ahead of the visual children.
    if (auto* popup = As<Popup>(element.get()); popup && popup->IsOpen()) AddPeer(popup->Child(), peers);
    for (const auto& child : element->VisualChildren()) AddPeer(child, peers);
}

std::vector<Ref<AutomationPeer>> FrameworkElementAutomationPeer::PeersOf(const std::vector<Ref<UIElement>>& elements) {
    std::vector<Ref<AutomationPeer>> peers;
    for (const auto& element : elements) AddPeer(element, peers);
    return peers;
}

std::vector<Ref<AutomationPeer>> FrameworkElementAutomationPeer::GetChildrenCore() const {
    return PeersOf(Owner()->VisualChildren());
}

Ref<AutomationPeer> FrameworkElementAutomationPeer::GetParentCore() const {
    auto route = EventRoute::OfKeys(*Owner());
    // The route begins with the owner itself, which must be dropped or the peer would become its
    // own parent.
    for (const auto& element : route.Elements() | std::views::drop(1)) {
        if (auto peer = element->GetOrCreateAutomationPeer()) return peer;
    }
    return nullptr;
}

// --- Place

Rect FrameworkElementAutomationPeer::GetBoundingRectangleCore() const {
    auto element = Owner();
    if (!element->View()) return Rect::Empty;
    return element->TransformToVisual(nullptr).TransformBounds(Rect({}, element->RenderSize()));
}

bool FrameworkElementAutomationPeer::IsOffscreenCore() const {
    auto element = Owner();
    if (!element->View()) return true;
    for (UIElement* around = element.get(); around; around = around->VisualParent()) {
        if (around->Visibility() == Visibility::Collapsed) return true;
        auto clip = around->Clip();
        if (!clip) continue;
        // Compares in the coordinates of the clipping element: a row 20 high at y 250 under a clip
        // from 0 to 200 has no overlap and is off screen. The walk begins at the element, so its
        // own clip counts too.
        Rect place = element->TransformToVisual(around).TransformBounds(Rect({}, element->RenderSize()));
        if (place.Intersect(clip->Bounds()).IsEmpty()) return true;
    }
    return false;
}

// --- State

bool FrameworkElementAutomationPeer::IsEnabledCore() const {
    // Read through the property, because the owner need not be a Control.
    return Owner()->Get<bool>(Control::IsEnabledProperty());
}

bool FrameworkElementAutomationPeer::IsKeyboardFocusableCore() const {
    auto control = As<Control>(Owner());
    return control && control->IsTabStop() && control->IsEnabled();
}

bool FrameworkElementAutomationPeer::HasKeyboardFocusCore() const {
    return Owner()->FocusState() != FocusState::Unfocused;
}

void FrameworkElementAutomationPeer::SetFocusCore() {
    Owner()->Focus(FocusState::Programmatic);
}

}  // namespace veltramond::platform
