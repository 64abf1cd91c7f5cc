/*
 * Holds what automation peers have in common: the links from child to parent, words for control
 * types, the lookup of patterns and the raising of events. A peer offers a pattern by deriving
 * from its interface, which is found at run time. The events of all peers go through one static
 * event, with the peer as sender, so a single listener hears the whole program.
 */
#include "veltramond/platform/automation/automation_peer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/platform/automation/automation_providers.h"

namespace veltramond::platform {

std::vector<Ref<AutomationPeer>> AutomationPeer::GetChildren() const {
    auto children = GetChildrenCore();
    // GetParentCore answers from this link, so by default a child has no parent until it has been
    // listed here. The link is weak, so a child does not keep its parent alive. GetChildrenCore
    // must not return null entries.
    for (const auto& child : children) child->parent = WeakRefTo(const_cast<AutomationPeer*>(this));
    return children;
}

std::u16string AutomationPeer::GetLocalizedControlTypeCore() const {
    return WordsFor(GetAutomationControlType());
}

std::u16string AutomationPeer::WordsFor(AutomationControlType type) {
    // The name of the type, word by word: ListItem is a "list item".
    std::u16string words;
    for (char16_t letter : base::TypeOf<AutomationControlType>().FormatMember(static_cast<int64_t>(type))) {
        char16_t small = base::ToLower(letter);
        // A capital starts a new word, except at the very beginning: CheckBox becomes "check box".
        if (small != letter && !words.empty()) words += u' ';
        words += small;
    }
    return words;
}

// --- Patterns

template <class Provider>
static bool Has(const AutomationPeer& peer) {
    return dynamic_cast<const Provider*>(&peer) != nullptr;
}

static bool Has(const AutomationPeer& peer, PatternInterface pattern) {
    // A new PatternInterface member needs a case here, or it is answered with false.
    switch (pattern) {
        case PatternInterface::ExpandCollapse:
            return Has<IExpandCollapseProvider>(peer);
        case PatternInterface::Invoke:
            return Has<IInvokeProvider>(peer);
        case PatternInterface::Scroll:
            return Has<IScrollProvider>(peer);
        case PatternInterface::Selection:
            return Has<ISelectionProvider>(peer);
        case PatternInterface::SelectionItem:
            return Has<ISelectionItemProvider>(peer);
        case PatternInterface::Text:
            return Has<ITextProvider>(peer);
        case PatternInterface::Text2:
            return Has<ITextProvider2>(peer);
        case PatternInterface::Toggle:
            return Has<IToggleProvider>(peer);
        case PatternInterface::Value:
            return Has<IValueProvider>(peer);
        case PatternInterface::MultipleView:
            return Has<IMultipleViewProvider>(peer);
        case PatternInterface::Transform:
            return Has<ITransformProvider>(peer);
        case PatternInterface::Window:
            return Has<IWindowProvider>(peer);
    }
    return false;
}

Ref<Object> AutomationPeer::GetPatternCore(PatternInterface pattern) const {
    // The peer itself is the provider; the GetPattern template casts it to the interface. Override
    // this if another object does the work.
    return Has(*this, pattern) ? RefTo(const_cast<AutomationPeer*>(this)) : nullptr;
}

// --- Events

Event<AutomationPeer&, const AutomationEventArgs&>& AutomationPeer::EventRaised() {
    static Event<AutomationPeer&, const AutomationEventArgs&> eventRaised;
    return eventRaised;
}

void AutomationPeer::RaisePropertyChangedEvent(AutomationProperty property, const Value& oldValue, const Value& newValue) {
    // InvalidatePeer goes straight to Raise, since its two empty values would be equal and stop
    // here.
    if (oldValue == newValue) return;
    Raise({AutomationEvents::PropertyChanged, property, oldValue, newValue});
}

void AutomationPeer::RaiseStructureChangedEvent(AutomationStructureChangeType change) {
    Raise({.kind = AutomationEvents::StructureChanged, .structureChange = change});
}

void AutomationPeer::Raise(const AutomationEventArgs& arguments) {
    EventRaised().Raise(*this, arguments);
}

}  // namespace veltramond::platform
