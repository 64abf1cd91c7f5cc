/*
 * Carries inherited values such as theme and font from each holder to the parts that stand in it,
 * and holds them steady while the layout changes. StandIn notes a new holder at once, but during a
 * change it queues the part and leaves its source, the part whose values count, as it was.
 * InheritFromNewHolders works off the queue, and Hear passes on what differs from the value told
 * last. The two lists below are shared by all parts without a lock, so calls must come from one
 * thread.
 */
#include "veltramond/docking/layout/layout_part.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/docking/windows/document_window.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/binding.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace veltramond::docking {

/// Since the layout began to change: those that have another holder, and all that stood above them, whose values they have.
static std::vector<WeakRef<LayoutPart>> moved;
// Strong references, unlike those above: source is a plain pointer, so a holder dropped during the
// change has to live until the parts that still read from it have moved on.
static std::vector<Ref<LayoutPart>> formerHolders;

/// Whoever still inherits from here goes on with what was above, until somebody asks for its holder.
LayoutPart::~LayoutPart() {
    // A copy, since SetSource takes the heir out of the list that is being walked.
    for (auto* heir : std::vector(heirs)) {
        heir->SetSource(source);
        if (!source) heir->Forget();
        moved.push_back(heir->ThisPart());
    }
    // Otherwise the list of heirs above would keep a pointer to a dead part.
    SetSource(nullptr);
}

Ref<LayoutPart> LayoutPart::ThisPart() const {
    return std::dynamic_pointer_cast<LayoutPart>(std::const_pointer_cast<Object>(Self().weak_from_this().lock()));
}

void LayoutPart::Hold(const Ref<Object>& element) {
    if (auto* part = dynamic_cast<LayoutPart*>(element.get())) part->StandIn(ThisPart());
}

void LayoutPart::Release(const Ref<Object>& element) {
    auto* part = dynamic_cast<LayoutPart*>(element.get());
    if (part && part->holder.lock().get() == this) part->StandIn(nullptr);
}

void LayoutPart::StandIn(const Ref<LayoutPart>& newHolder) {
    holder = newHolder;
    // A part without a source has nothing to keep, so it takes the holder's values at once, even
    // in the middle of a change.
    if (source && HandlerFailures::IsInChange()) {
        moved.push_back(ThisPart());
        for (auto* above = source; above; above = above->source) formerHolders.push_back(above->ThisPart());
    } else {
        InheritFromHolder();
    }
}

Ref<LayoutPart> LayoutPart::Holder() const {
    auto present = holder.lock();
    return present ? present : Home();
}

/// Below the dock site; what has left the layout is deepest.
int LayoutPart::Depth() const {
    // Three steps up to a dock site make 3, and the site itself is 0; a chain that ends anywhere
    // else gives the largest int, and so sorts last.
    int depth = 0;
    const auto* part = this;
    for (auto above = Holder(); above; above = above->Holder()) {
        part = above.get();
        ++depth;
    }
    return dynamic_cast<const DockSite*>(part) ? depth : std::numeric_limits<int>::max();
}

/// From above, so that each finds its holder's values in force, and before those who have left lose theirs.
void LayoutPart::InheritFromNewHolders() {
    // Both lists are emptied before anything is told, so that parts moved by a handler queue for
    // the next call. This one is not read; it holds the former holders until the loop is done.
    auto keep = std::exchange(formerHolders, {});
    std::vector<std::pair<int, Ref<LayoutPart>>> parts;
    for (const auto& each : std::exchange(moved, {})) {
        if (auto part = each.lock()) parts.emplace_back(part->Depth(), part);
    }
    std::ranges::stable_sort(parts, {}, [](const auto& part) { return part.first; });
    for (const auto& [depth, part] : parts) part->InheritFromHolder();
}

void LayoutPart::InheritFromHolder() {
    auto next = Holder();
    if (next.get() == source) return;
    const auto& inherited = platform::DependencyProperty::Inherited();
    // On the first source, what applied until now is noted, so that Hear tells only of values that
    // differ from it.
    if (!source && heard.empty()) {
        for (const auto* property : inherited) heard[property] = ValueAbove(*property);
    }
    SetSource(next.get());
    // Whoever is moved on by a handler hears the rest there.
    for (size_t i = 0; i < inherited.size() && source == next.get(); ++i)
        HandlerFailures::Call([&] { Hear(*inherited[i]); });
    if (!source) heard.clear();
}

Value LayoutPart::ValueAbove(const platform::DependencyProperty& property) const {
    const auto* above = Above();
    return above ? above->GetValue(property) : property.DefaultValue();
}

void LayoutPart::Hear(const platform::DependencyProperty& property) {
    auto [known, isFirst] = heard.try_emplace(&property, property.DefaultValue());
    Value value = ValueAbove(property);
    if (!isFirst && known->second == value) return;
    // Stored before it is told: if the handler leads back here, the value is known and is not told
    // again.
    Value former = std::exchange(known->second, value);
    TellOfInherited({property, former, value});
}

void LayoutPart::Forget() {
    heard.clear();
    for (auto* heir : heirs) heir->Forget();
}

void LayoutPart::SetSource(LayoutPart* value) {
    if (source) std::erase(source->heirs, this);
    source = value;
    if (source) source->heirs.push_back(this);
}

void LayoutPart::TellHeirs(const platform::PropertyChange& change) {
    std::vector<Ref<LayoutPart>> told;
    // Strong references, as a handler may drop an heir while the rest are told.
    for (const auto* heir : heirs) told.push_back(heir->ThisPart());
    for (const auto& heir : told) {
        // Somebody may have moved it meanwhile.
        if (heir && heir->source == this) heir->Hear(change.property);
    }
}

static Ref<platform::Binding> ThemeBrush(std::u16string key) {
    return Make<platform::Binding>(platform::Binding::Settings{
        .path = platform::FrameworkElement::ActualThemeProperty(),
        .startsAtOwner = true,
        .converter = Make<platform::ThemeResource>(std::move(key), platform::Brush::StaticType())});
}

void LayoutPart::FollowTheme(platform::Control& control) {
    // One binding for each brush, shared by the controls, so that a binding set here can be told
    // by its address from one set by somebody else.
    static const auto text = ThemeBrush(u"TextBrush"), chrome = ThemeBrush(u"ChromeBrush"), page = ThemeBrush(u"PageBrush");
    auto follow = [&](const platform::DependencyProperty& property, const Ref<platform::Binding>& brush) {
        auto style = control.Style();
        auto present = control.GetBindingExpression(property);
        bool isOurs = present && &present->ParentBinding() == brush.get();
        // No theme begins here, or the style has its own value: our binding goes, since a local
        // value would hide the style's.
        if (control.RequestedTheme() == platform::ElementTheme::Default || (style && style->Find(property))) {
            if (isOurs) control.ClearValue(property);
        } else if (control.ReadLocalValue(property) == platform::DependencyProperty::UnsetValue()) {
            control.SetBinding(property, brush);
        }
    };
    follow(platform::Control::ForegroundProperty(), text);
    if (!dynamic_cast<DockingWindow*>(&control)) return;
    follow(platform::Control::BackgroundProperty(), dynamic_cast<DocumentWindow*>(&control) ? page : chrome);
}

}  // namespace veltramond::docking
