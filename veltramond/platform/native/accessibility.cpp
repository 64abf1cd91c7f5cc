/*
 * Presents the tree of automation peers to Qt's accessibility layer, through which screen readers
 * see it. Each window registers a root interface, and the peers below get theirs when first asked
 * for, stored in the peer so that both go together. Questions are answered from the peer at once,
 * while actions and new text wait for a turn of the window's dispatcher. In the other direction,
 * peer events are listened to while accessibility is active and become Qt events. Announcements
 * show up as notification objects that name the window as their parent.
 */
#include "veltramond/platform/native/accessibility.h"

#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/automation/text_content_provider.h"
#include "veltramond/platform/drawing/qt_values.h"
#include "veltramond/platform/native/accessible_text.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <QAccessible>
#include <QAccessibleObject>
#include <QWindow>
#include <QtDBus/QDBusConnection>
#include <QtDBus/QDBusMessage>
#include <QtDBus/QDBusVariant>
#include <algorithm>

namespace veltramond::platform {
namespace {

QAccessible::Role RoleOf(AutomationControlType type) {
    // There is no default case, so that a compiler can warn when a new control type lacks a role.
    // The return below serves values outside the enumeration.
    switch (type) {
        case AutomationControlType::Button:
            return QAccessible::Button;
        case AutomationControlType::CheckBox:
            return QAccessible::CheckBox;
        case AutomationControlType::RadioButton:
            return QAccessible::RadioButton;
        case AutomationControlType::ComboBox:
            return QAccessible::ComboBox;
        case AutomationControlType::Edit:
            return QAccessible::EditableText;
        case AutomationControlType::Group:
            return QAccessible::Grouping;
        case AutomationControlType::List:
            return QAccessible::List;
        case AutomationControlType::ListItem:
            return QAccessible::ListItem;
        case AutomationControlType::Menu:
            return QAccessible::PopupMenu;
        case AutomationControlType::MenuItem:
            return QAccessible::MenuItem;
        case AutomationControlType::ScrollBar:
            return QAccessible::ScrollBar;
        case AutomationControlType::Slider:
            return QAccessible::Slider;
        case AutomationControlType::Spinner:
            return QAccessible::SpinBox;
        case AutomationControlType::Tab:
            return QAccessible::PageTabList;
        case AutomationControlType::TabItem:
            return QAccessible::PageTab;
        case AutomationControlType::Text:
            return QAccessible::StaticText;
        case AutomationControlType::Thumb:
            return QAccessible::Indicator;
        case AutomationControlType::ToolTip:
            return QAccessible::ToolTip;
        case AutomationControlType::Tree:
            return QAccessible::Tree;
        case AutomationControlType::TreeItem:
            return QAccessible::ListItem;  // the desktop would call a tree's item the cell of a table
        case AutomationControlType::Custom:
            return QAccessible::Client;
        case AutomationControlType::Window:
            return QAccessible::Dialog;
        case AutomationControlType::Pane:
            return QAccessible::Pane;
    }
    return QAccessible::Client;
}

/// The window that shows what a peer stands for; null once it is gone.
platform::Window* WindowOf(const AutomationPeer& peer) {
    // Starts with the peer itself and climbs until one belongs to an element. A peer without an
    // element thus counts as being in its ancestor's window.
    for (auto place = std::static_pointer_cast<const AutomationPeer>(peer.shared_from_this()); place;
         place = place->GetParent()) {
        const auto* element = As<const FrameworkElementAutomationPeer>(place.get());
        // The first element found decides, even if it is in no view; the search doesn't go on
        // above it.
        if (element) return element->Owner()->View() ? &element->Owner()->View()->Window() : nullptr;
    }
    return nullptr;
}

QWindow* SystemWindowOf(platform::Window* window) {
    return window ? dynamic_cast<QWindow*>(&window->Native()) : nullptr;
}

// Declared early because the search by index and the interfaces themselves need it, while its
// definition needs both AccessiblePeer and Registration.
QAccessibleInterface* InterfaceOf(const Ref<AutomationPeer>& peer);

/// Without the parts that only a mouse needs, and the label of an empty text box, which is its name.
std::vector<Ref<AutomationPeer>> ChildrenOf(const AutomationPeer& peer) {
    if (peer.GetAutomationControlType() == AutomationControlType::ScrollBar) return {};
    // Indexes given to Qt count in the filtered list, not in this one. Child, childCount and
    // indexOfChild must therefore all come through this function, or they would disagree.
    auto children = peer.GetChildren();
    const auto* text = dynamic_cast<const ITextContentProvider*>(&peer);
    if (text && !text->IsMultiLine()) {
        std::erase_if(children,
                      [](const auto& child) { return child->GetAutomationControlType() == AutomationControlType::Text; });
    }
    return children;
}

/// The item that keys select while the focus is somewhere else. The desktop takes it for the focused one.
WeakRef<AutomationPeer>& SelectedFromAfar() {
    // Weak, so that remembering the item doesn't keep it alive. Tell sets and clears it, and
    // state() reads it to report the item as focused.
    static WeakRef<AutomationPeer> peer;
    return peer;
}

template <class Peers>
int IndexIn(const Peers& peers, const QAccessibleInterface* child) {
    // Compares interfaces, which works because a peer keeps the same one for life. The third of
    // four peers gives 2, and a stranger gives -1. Peers on the way that had no interface yet get
    // one.
    auto place = std::ranges::find(peers, child, [](const auto& peer) { return InterfaceOf(peer); });
    return place == peers.end() ? -1 : static_cast<int>(place - peers.begin());
}

/// One peer as the desktop sees it.
class AccessiblePeer final : public QAccessibleInterface, public QAccessibleActionInterface {
public:
    explicit AccessiblePeer(const Ref<AutomationPeer>& peer)
        : peer(peer), content(PresentText(peer, *this, [this](PeerAction action) { Do(std::move(action)); })) {}

    // Most answers below use the peer without asking and need it alive. What may be called later
    // than that has to check here first, as window() and Do do.
    bool isValid() const override { return !peer.expired(); }
    QObject* object() const override { return nullptr; }
    QWindow* window() const override { return isValid() ? SystemWindowOf(WindowOf(*Peer())) : nullptr; }

    // Family
    QAccessibleInterface* parent() const override {
        if (auto parent = Peer()->GetParent()) return InterfaceOf(parent);
        // A peer without a parent hangs directly below its window, whose interface was registered
        // in PresentToAssistants.
        return window() ? QAccessible::queryAccessibleInterface(window()) : nullptr;
    }
    QAccessibleInterface* child(int index) const override {
        auto children = ChildrenOf(*Peer());
        return index >= 0 && index < static_cast<int>(children.size()) ? InterfaceOf(children[index]) : nullptr;
    }
    int childCount() const override { return static_cast<int>(ChildrenOf(*Peer()).size()); }
    int indexOfChild(const QAccessibleInterface* child) const override { return IndexIn(ChildrenOf(*Peer()), child); }
    // Takes screen coordinates, as rect() gives them, and answers with a direct child only. Where
    // children overlap, the first in order wins.
    QAccessibleInterface* childAt(int x, int y) const override {
        for (const auto& child : ChildrenOf(*Peer())) {
            auto* shown = InterfaceOf(child);
            if (shown->rect().contains(x, y)) return shown;
        }
        return nullptr;
    }
    // Searches depth first, and looks at a child before what is inside it. An item that is merely
    // selected from afar is not found here, since only the real keyboard focus counts.
    QAccessibleInterface* focusChild() const override {
        for (const auto& child : ChildrenOf(*Peer())) {
            if (child->HasKeyboardFocus()) return InterfaceOf(child);
            if (auto* inside = InterfaceOf(child)->focusChild()) return inside;
        }
        return nullptr;
    }

    // Looks
    QAccessible::Role role() const override {
        // Comes before the control type, because whatever has text to move in must have a role
        // that fits its text interface.
        if (content) return QAccessible::EditableText;
        // What has its text in a part of its own is only the frame of that.
        auto type = Peer()->GetAutomationControlType();
        // An edit control without a value of its own is such a frame, and becomes a pane.
        bool isFrame = type == AutomationControlType::Edit && !Has<IValueProvider>();
        // The desktop says of plain buttons nothing about being switched on.
        if (type == AutomationControlType::Button && Has<IToggleProvider>()) return QAccessible::CheckBox;
        return isFrame ? QAccessible::Pane : RoleOf(type);
    }
    QRect rect() const override {
        Rect bounds = Peer()->GetBoundingRectangle();
        auto* system = window();
        if (bounds.IsEmpty() || !system) return {};
        // The peer's bounds are relative to the window, and the window's origin on the screen is
        // added. Rounding goes outwards: from 10.4 to 30.6 becomes 10 to 31, so nothing shown is
        // cut off.
        return ToQt(bounds).toAlignedRect().translated(system->mapToGlobal(QPoint()));
    }
    QString text(QAccessible::Text kind) const override {
        switch (kind) {
            case QAccessible::Name: {
                auto name = Peer()->GetName();
                if (Peer()->GetAutomationControlType() != AutomationControlType::ComboBox) return ToQt(name);
                // The desktop reads nothing but names of what has neither text nor numbers.
                auto value = Peer()->GetPattern<IValueProvider>();
                if (!value) return ToQt(name);
                // A box named "Size" with the value "12" is read as "Size: 12", and without a name
                // just as "12".
                return ToQt(name.empty() ? value->Value() : name + u": " + value->Value());
            }
            case QAccessible::Description: {
                // It is read out after the name.
                auto help = Peer()->GetHelpText();
                // Help that repeats the name would be heard twice, so it gives way to the kind of
                // control.
                if (!help.empty() && help != Peer()->GetName()) return ToQt(help);
                return ToQt(OwnKind());
            }
            case QAccessible::Help:
                return ToQt(Peer()->GetHelpText());
            case QAccessible::Value: {
                // Text content goes before the value pattern, so that this answer agrees with the
                // text interface.
                if (content) return content->text(0, -1);
                auto value = Peer()->GetPattern<IValueProvider>();
                return value ? ToQt(value->Value()) : QString();
            }
            default:
                return {};
        }
    }
    void setText(QAccessible::Text kind, const QString& text) override {
        if (kind != QAccessible::Value) return;
        // Whether the value may be written is asked in the queued turn, because the control can
        // become read-only in between.
        Do([value = FromQt(text)](AutomationPeer& target) {
            auto provider = target.GetPattern<IValueProvider>();
            if (provider && !provider->IsReadOnly()) provider->SetValue(value);
        });
    }
    QAccessible::State state() const override;

    // Actions
    void* interface_cast(QAccessible::InterfaceType type) override {
        // Hands out plain pointers to this object or its content, which keep their owner; the
        // caller must not delete them.
        if (type == QAccessible::ActionInterface) return static_cast<QAccessibleActionInterface*>(this);
        if (type == QAccessible::TextInterface) return content.get();
        // Editing is offered only while the state says editable, so a read-only text can be read
        // and moved in but not changed.
        bool isEditable = type == QAccessible::EditableTextInterface && content && isValid() && state().editable;
        return isEditable ? dynamic_cast<QAccessibleEditableTextInterface*>(content.get()) : nullptr;
    }
    QStringList actionNames() const override {
        QStringList names;
        // Invoking and selecting share one name, so a peer that can do both still offers a single
        // press.
        if (Has<IInvokeProvider>() || Has<ISelectionItemProvider>()) names += pressAction();
        if (Has<IToggleProvider>()) names += toggleAction();
        if (Has<IExpandCollapseProvider>()) names += showMenuAction();
        if (Peer()->IsKeyboardFocusable()) names += setFocusAction();
        return names;
    }
    void doAction(const QString& name) override;
    QStringList keyBindingsForAction(const QString&) const override { return {}; }

private:
    /// What the control is called, where its role does not say that: "month calendar". A list says it for its items.
    std::u16string OwnKind() const {
        auto type = Peer()->GetAutomationControlType();
        bool isItem = type == AutomationControlType::ListItem || type == AutomationControlType::TreeItem;
        auto words = Peer()->GetLocalizedControlType();
        // Empty for text, for items, and where the words are just the usual ones for the type.
        // Only a control with words of its own is described by them.
        return content || isItem || words == AutomationPeer::WordsFor(type) ? u"" : words;
    }
    // The result holds the peer for as long as the caller keeps it, and is null once the peer is
    // gone.
    Ref<AutomationPeer> Peer() const { return peer.lock(); }
    template <class Provider>
    bool Has() const {
        return Peer()->GetPattern<Provider>() != nullptr;
    }
    /// In the window's own turn, as everything that changes something.
    void Do(PeerAction action) const {
        // Without a window there is no dispatcher to run in, and the action is dropped.
        auto* shownIn = isValid() ? WindowOf(*Peer()) : nullptr;
        if (!shownIn) return;
        // The caller doesn't wait, so the action has usually not happened when this returns. The
        // captured strong reference keeps the peer alive until it has.
        shownIn->Dispatcher()
            .RunAsync(CoreDispatcherPriority::Normal, [action = std::move(action), target = Peer()] { action(*target); })
            .Forget();
    }

    // Must stay weak: the peer owns its registration, and with it this interface. A strong
    // reference back would keep both alive for good.
    WeakRef<AutomationPeer> peer;
    std::unique_ptr<QAccessibleTextInterface> content;  // null for what has no text to move in
};

QAccessible::State AccessiblePeer::state() const {
    auto shown = Peer();
    QAccessible::State state;
    state.disabled = !shown->IsEnabled();
    state.offscreen = shown->IsOffscreen();
    state.focusable = shown->IsKeyboardFocusable();
    // While typing in one box selects items in a list, both the box and the selected item call
    // themselves focused.
    state.focused = shown->HasKeyboardFocus() || shown == SelectedFromAfar().lock();
    if (auto toggle = shown->GetPattern<IToggleProvider>()) {
        state.checkable = true;
        state.checked = toggle->ToggleState() == ToggleState::On;
        // The third state reports mixed and not checked, since only On counts as checked.
        state.checkStateMixed = toggle->ToggleState() == ToggleState::Indeterminate;
    }
    if (auto item = shown->GetPattern<ISelectionItemProvider>()) {
        state.selectable = true;
        state.selected = item->IsSelected();
    }
    if (auto list = shown->GetPattern<ISelectionProvider>()) state.multiSelectable = list->CanSelectMultiple();
    if (auto expanding = shown->GetPattern<IExpandCollapseProvider>()) {
        auto expansion = expanding->ExpandCollapseState();
        // A leaf has nothing to open, so it is neither expandable nor expanded nor collapsed.
        state.expandable = expansion != ExpandCollapseState::LeafNode;
        state.expanded = expansion == ExpandCollapseState::Expanded;
        state.collapsed = expansion == ExpandCollapseState::Collapsed;
    }
    if (const auto* text = dynamic_cast<const ITextContentProvider*>(shown.get())) {
        state.multiLine = text->IsMultiLine();
        state.selectableText = true;
    }
    // Without a value pattern both flags stay false, and interface_cast then refuses the editing
    // interface.
    if (auto value = shown->GetPattern<IValueProvider>()) {
        state.readOnly = value->IsReadOnly();
        state.editable = !value->IsReadOnly();
    }
    return state;
}

void AccessiblePeer::doAction(const QString& name) {
    // The name is copied into the action, which runs after this call has returned.
    Do([name](AutomationPeer& target) {
        if (name == setFocusAction()) return target.SetFocus();
        // Apart from the focus, the name doesn't choose the deed: the first pattern present does,
        // in the order invoke, toggle, select, expand. A control that can only expand is opened
        // when collapsed and closed when expanded.
        if (auto invoke = target.GetPattern<IInvokeProvider>()) return invoke->Invoke();
        if (auto toggle = target.GetPattern<IToggleProvider>()) return toggle->Toggle();
        if (auto item = target.GetPattern<ISelectionItemProvider>()) return item->Select();
        auto expanding = target.GetPattern<IExpandCollapseProvider>();
        if (!expanding) return;
        if (expanding->ExpandCollapseState() == ExpandCollapseState::Expanded) {
            expanding->Collapse();
        } else {
            expanding->Expand();
        }
    });
}

/// Qt owns its interfaces and knows them by number. This one goes with its peer.
struct Registration {
    explicit Registration(QAccessibleInterface* shown) : id(QAccessible::registerAccessibleInterface(shown)) {}
    ~Registration() { QAccessible::deleteAccessibleInterface(id); }
    // A copy would delete the same interface a second time.
    Registration(const Registration&) = delete;

    QAccessible::Id id;
};

QAccessibleInterface* InterfaceOf(const Ref<AutomationPeer>& peer) {
    auto& presentation = peer->Presentation();
    // Made on first request and kept in the peer, so later calls find the same number and the same
    // interface. Qt deletes the interface when the peer lets go of the registration.
    if (!presentation) presentation = std::make_shared<Registration>(new AccessiblePeer(peer));
    return QAccessible::accessibleInterface(std::static_pointer_cast<Registration>(presentation)->id);
}

// --- Events

/// Qt tells the desktop of some changed states only, and not of this one. Its connection has that name.
void TellExpansion(QAccessibleInterface& shown) {
    // Looks up a connection that exists under this name and opens none. Without it nobody is there
    // to be told.
    QDBusConnection assistants(QStringLiteral("a11y"));
    if (!assistants.isConnected()) return;
    // Objects on that bus are addressed by the number Qt registered them under, so the path must
    // be built from the same id.
    auto path = QStringLiteral("/org/a11y/atspi/accessible/%1").arg(QAccessible::uniqueId(&shown));
    auto change = QDBusMessage::createSignal(path, "org.a11y.atspi.Event.Object", "StateChanged");
    // The receiver expects exactly these types in this order: a text, two integers, a variant and
    // a map. Hence the cast, as a bool would travel as another type. Opening sends 1, closing
    // sends 0.
    change << "expanded" << int(shown.state().expanded) << 0 << QVariant::fromValue(QDBusVariant(0)) << QVariantMap();
    assistants.send(change);
}

// Kinds with a Qt event of their own return from the first switch. Only a changed property goes on
// to the second.
void Tell(AutomationPeer& peer, const AutomationEventArgs& arguments) {
    auto* shown = InterfaceOf(std::static_pointer_cast<AutomationPeer>(peer.shared_from_this()));
    auto tell = [&](QAccessible::Event kind) {
        QAccessibleEvent event(shown, kind);
        QAccessible::updateAccessibility(&event);
    };
    // The flags say which states changed, not what they are now; the present value is read from
    // state(). Unchecking a box therefore sets the checked flag here just as checking it does.
    auto tellState = [&](auto setChanged) {
        QAccessible::State changed;
        setChanged(changed);
        QAccessibleStateChangeEvent event(shown, changed);
        QAccessible::updateAccessibility(&event);
    };
    switch (arguments.kind) {
        case AutomationEvents::Invoked:
            return;
        case AutomationEvents::SelectionInvalidated:
            return tell(QAccessible::SelectionWithin);
        case AutomationEvents::ElementSelected:
            tell(QAccessible::Selection);
            // An item that has the focus needs no more than the selection event. Otherwise it is
            // remembered first and then announced as focused, because state() is asked in answer
            // to the event.
            if (peer.HasKeyboardFocus()) return;
            SelectedFromAfar() = std::static_pointer_cast<AutomationPeer>(peer.shared_from_this());
            return tell(QAccessible::Focus);
        case AutomationEvents::FocusChanged: {
            SelectedFromAfar().reset();
            static WeakRef<Object> former;
            // It shows something else now, and assistants have kept its name.
            bool isSame = former.lock().get() == &peer;
            // Replaced only after the comparison above. It is weak, and a former peer that is gone
            // compares as null, which equals no peer.
            former = peer.shared_from_this();
            if (isSame) tell(QAccessible::NameChanged);
            return tell(QAccessible::Focus);
        }
        case AutomationEvents::StructureChanged:
            return tell(QAccessible::ObjectReorder);
        case AutomationEvents::PropertyChanged:
            break;
    }
    switch (arguments.property) {
        case AutomationProperty::Value: {
            QAccessibleValueChangeEvent event(shown, shown->text(QAccessible::Value));
            QAccessible::updateAccessibility(&event);
            // The name of a combo box contains its value, so a new value is also a new name.
            return peer.GetAutomationControlType() == AutomationControlType::ComboBox ? tell(QAccessible::NameChanged)
                                                                                      : void();
        }
        case AutomationProperty::IsEnabled:
            return tellState([](QAccessible::State& state) { state.disabled = true; });
        case AutomationProperty::ValueIsReadOnly:
            return tellState([](QAccessible::State& state) { state.readOnly = true; });
        case AutomationProperty::ToggleState:
            return tellState([](QAccessible::State& state) { state.checked = true; });
        case AutomationProperty::ExpandCollapseState:
            return TellExpansion(*shown);
        case AutomationProperty::IsSelected:
            return tellState([](QAccessible::State& state) { state.selected = true; });
        case AutomationProperty::All:
        case AutomationProperty::Name:
            return tell(QAccessible::NameChanged);
        case AutomationProperty::CurrentView:
        case AutomationProperty::SupportedViews:
        case AutomationProperty::CanMaximize:
        case AutomationProperty::CanMinimize:
        case AutomationProperty::IsTopmost:
        case AutomationProperty::WindowVisualState:
            return;
    }
}

/// Listens to the controls as long as somebody listens here.
class Messenger final : QAccessible::ActivationObserver {
public:
    Messenger() {
        QAccessible::installActivationObserver(this);
        // The observer hears of changes only. If accessibility is on already, this call makes the
        // subscriptions.
        accessibilityActiveChanged(QAccessible::isActive());
    }
    ~Messenger() { QAccessible::removeActivationObserver(this); }
    Messenger(const Messenger&) = delete;
    Messenger& operator=(const Messenger&) = delete;

private:
    void accessibilityActiveChanged(bool isActive) override {
        // Dropping the old subscriptions first keeps a repeated activation from telling everything
        // twice, and is all there is to do when accessibility goes off.
        events.clear();
        if (!isActive) return;
        events.push_back(AutomationPeer::EventRaised().Subscribe(&Tell));
        events.push_back(
            ITextContentProvider::ContentChanged().Subscribe([](AutomationPeer& peer, const TextReplacement* replacement) {
                // Text that changes where the focus really is takes the attention back from an
                // item selected from afar.
                if (peer.HasKeyboardFocus()) SelectedFromAfar().reset();
                TellOfText(*InterfaceOf(std::static_pointer_cast<AutomationPeer>(peer.shared_from_this())), replacement);
            }));
    }

    std::vector<Subscription> events;
};

/// From the first window on, to the end of the program.
void Listen() {
    // Built by the first call; further windows find it there and add no second set of
    // subscriptions.
    static Messenger messenger;
}

// --- The window

/// A text that is read out because it appears. Every screen reader speaks of notifications, and few know more than that.
class Announcement final : public QAccessibleInterface {
public:
    // Refers to the window's interface without owning it. That interface holds the registration of
    // its announcement, so the announcement goes first.
    Announcement(QAccessibleInterface& around, const std::u16string& text) : around(around), said(ToQt(text)) {}

    bool isValid() const override { return true; }
    QObject* object() const override { return nullptr; }
    QWindow* window() const override { return around.window(); }
    // Names the window as parent, though the window doesn't count it among its children, which are
    // peers only.
    QAccessibleInterface* parent() const override { return &around; }
    QAccessibleInterface* child(int) const override { return nullptr; }
    QAccessibleInterface* childAt(int, int) const override { return nullptr; }
    int childCount() const override { return 0; }
    int indexOfChild(const QAccessibleInterface*) const override { return -1; }

    QAccessible::Role role() const override { return QAccessible::Notification; }
    QString text(QAccessible::Text kind) const override { return kind == QAccessible::Name ? said : QString(); }
    void setText(QAccessible::Text, const QString&) override {}
    QRect rect() const override { return {}; }
    QAccessible::State state() const override { return {}; }

private:
    QAccessibleInterface& around;
    const QString said;
};

/// The top of the tree: what the page shows, and above it what opened without a place in it.
class AccessibleWindow final : public QAccessibleObject {
public:
    AccessibleWindow(QWindow& system, platform::Window& shown) : QAccessibleObject(&system), shown(shown) {}

    // The cast holds because the constructor accepts nothing but a QWindow as the object.
    QWindow* window() const override { return static_cast<QWindow*>(object()); }
    QAccessibleInterface* parent() const override { return QAccessible::queryAccessibleInterface(qApp); }
    QAccessibleInterface* child(int index) const override {
        auto children = Children();
        return index >= 0 && index < static_cast<int>(children.size()) ? InterfaceOf(children[index]) : nullptr;
    }
    int childCount() const override { return static_cast<int>(Children().size()); }
    int indexOfChild(const QAccessibleInterface* child) const override { return IndexIn(Children(), child); }

    QAccessible::Role role() const override { return QAccessible::Window; }
    QString text(QAccessible::Text kind) const override {
        return kind == QAccessible::Name ? ToQt(shown.Title()) : QString();
    }
    QAccessible::State state() const override {
        QAccessible::State state;
        state.active = window()->isActive();
        state.invisible = !window()->isVisible();
        return state;
    }

private:
    std::vector<Ref<AutomationPeer>> Children() const {
        std::vector<Ref<UIElement>> roots;
        if (shown.Content()) roots.push_back(shown.Content());
        for (const auto& popup : shown.View().OpenPopups()) {
            // A popup that is in a view is reached through its place in the page, and adding it
            // here would show it twice. With one such popup and one without a place, the roots are
            // the content and the second popup's child.
            if (!popup->View()) roots.push_back(popup->Child());
        }
        return FrameworkElementAutomationPeer::PeersOf(roots);
    }

    // The latest announcement stays registered until the next one replaces it, or the window's
    // interface goes.
    void Say(const std::u16string& text) {
        // Readers remember what an object was called, and ask for it a little later.
        announcement = std::make_unique<Registration>(new Announcement(*this, text));
        QAccessibleEvent event(QAccessible::accessibleInterface(announcement->id), QAccessible::ObjectShow);
        QAccessible::updateAccessibility(&event);
    }

    platform::Window& shown;
    std::unique_ptr<Registration> announcement;
    // Announcements of all windows arrive here, so those of others are passed over. Being the last
    // member, the subscription is destroyed first, before the announcement it would replace.
    Subscription announced = Announced().Subscribe([this](platform::Window& source, const std::u16string& text) {
        if (&source == &shown && QAccessible::isActive()) Say(text);
    });
};

}  // namespace

void PresentToAssistants(QWindow& system, Window& window) {
    Listen();
    // Qt owns the interface from here on and finds it again by its window object, which is how
    // peers without a parent reach it. It keeps a plain reference to the window, which must live
    // as long.
    QAccessible::registerAccessibleInterface(new AccessibleWindow(system, window));
}

}  // namespace veltramond::platform
