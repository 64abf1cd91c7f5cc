#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/qt_values.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/native/accessibility.h"
#include "veltramond/platform/native/cursors.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/native/drag_transfer.h"
#include "veltramond/platform/native/input_translation.h"
#include "veltramond/platform/windows/window.h"

#include <QAccessible>
#include <QBackingStore>
#include <QBasicTimer>
#include <QCursor>
#include <QDropEvent>
#include <QGuiApplication>
#include <QImage>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <QScreen>
#include <QStyleHints>
#include <QWindow>
#include <algorithm>
#include <atomic>
#include <utility>

namespace veltramond::platform {

namespace {

const auto WakeEvent = static_cast<QEvent::Type>(QEvent::registerEventType());

/// A window of the system, painted in memory and copied to the screen. It sleeps until it is woken, by input, by other
/// threads, or at the time that its view has asked for.
class DesktopWindow final : public QWindow, public NativeWindow {
public:
    explicit DesktopWindow(Size clientSize) : pixels(this) {
        setSurfaceType(QSurface::RasterSurface);
        SetClientSize(clientSize);
        const auto* keyboard = QGuiApplication::inputMethod();
        connect(keyboard, &QInputMethod::keyboardRectangleChanged, this, &DesktopWindow::UpdateInputPane);
        connect(keyboard, &QInputMethod::visibleChanged, this, &DesktopWindow::UpdateInputPane);
    }

    /// The window that this one shows. It owns this one.
    void SetOwner(platform::Window& value) { owner = &value; }

    void Wake() override {
        if (!isWakePosted.exchange(true)) QCoreApplication::postEvent(this, new QEvent(WakeEvent));
    }
    void WakeAt(base::Clock::Steady time) override {
        auto wait = std::chrono::ceil<std::chrono::milliseconds>(time - base::Clock::Current().SteadyNow());
        turnTimer.start(std::max(0, static_cast<int>(wait.count())), Qt::PreciseTimer, this);
    }

    bool IsFrameDue() const override {
        isFrameWanted = true;
        return isExposed() && !frameTimer.isActive();
    }
    void Paint(std::span<const Rect> areas, const std::function<void(DrawingSession&)>& draw) override;
    base::Task<DataPackageOperation> Drag(DragContent content) override {
        auto* page = As<FrameworkElement>(owner->Content().get());
        auto result = CarryData(*this, content, page ? page->ActualTheme() : ElementTheme::Light);
        owner->CoreWindow().ReleaseAllKeys();
        co_return result;
    }

    /// Qt's composer of dead keys would go on sending its text to a window that is gone.
    ~DesktopWindow() override {
        // A keyboard on the screen goes with the focus, and the owner has gone before.
        disconnect(QGuiApplication::inputMethod(), nullptr, this, nullptr);
        QObject* focus = QGuiApplication::focusObject();
        emit focusObjectChanged(focus == this ? nullptr : focus);
    }

    Size ClientSize() const override { return Size(width(), height()); }
    double Scale() const override { return devicePixelRatio(); }
    void SetClientSize(Size size) override { resize(static_cast<int>(size.width), static_cast<int>(size.height)); }
    void SetTitle(const std::u16string& title) override { setTitle(ToQt(title)); }
    void SetCursor(const CoreCursor* cursor) override {
        contentCursor = MakeCursor(cursor);
        if (!edges) setCursor(contentCursor);
    }
    void ResetInputMethod() override { QGuiApplication::inputMethod()->reset(); }
    void Show() override { setVisible(true); }  // maximized if it is to be, which show() forgets
    void Activate() override {
        setWindowStates(windowStates() & ~Qt::WindowMinimized);
        requestActivate();
    }
    void Close() override {
        isClosing = true;
        close();
        isClosing = false;
    }

    void SetHasSystemFrame(bool value) override { setFlag(Qt::FramelessWindowHint, !value); }
    void StartMove() override {
        if (startSystemMove()) GiveUpPointer();
    }
    void Minimize() override { setWindowStates(windowStates() | Qt::WindowMinimized); }  // maximized when it comes back
    bool IsMaximized() const override { return windowStates().testFlag(Qt::WindowMaximized); }
    void SetIsMaximized(bool value) override { value ? showMaximized() : showNormal(); }

    Desktop::WindowPlace Place() const;
    void SetPlace(const Desktop::WindowPlace& place);
    Event<platform::Window&, std::nullptr_t>& PlaceChanged() { return placeChanged; }

    QAccessibleInterface* accessibleRoot() const override {
        return QAccessible::queryAccessibleInterface(const_cast<DesktopWindow*>(this));
    }

protected:
    bool event(QEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void exposeEvent(QExposeEvent*) override { Wake(); }
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent*) override {
        NotePlace();
        owner->OnClientSizeChanged();
        if (HasKeyboardOnScreen()) UpdateInputPane();
    }
    void moveEvent(QMoveEvent*) override {
        NotePlace();
        if (HasKeyboardOnScreen()) UpdateInputPane();
    }
    void focusInEvent(QFocusEvent*) override { Post(ActivationInput{true}); }
    void focusOutEvent(QFocusEvent*) override { Post(ActivationInput{false}); }

    void keyPressEvent(QKeyEvent* event) override {
        ReleaseMissedKeys(event->modifiers(), event->key());
        Post(ToKeyInput(*event));
    }
    void keyReleaseEvent(QKeyEvent* event) override {
        // A held key repeats as presses only.
        if (!event->isAutoRepeat()) Post(ToKeyInput(*event));
    }
    void mouseMoveEvent(QMouseEvent* event) override {
        if (!event->buttons()) ShowEdges(EdgesAt(event->position()));
        Post(ToPointerInput(*event));
    }
    // A double click is two presses. Taps are counted by whoever receives them.
    void mousePressEvent(QMouseEvent* event) override {
        ReleaseMissedKeys(event->modifiers());
        auto pressed = event->button() == Qt::LeftButton ? EdgesAt(event->position()) : Qt::Edges();
        if (!pressed || !startSystemResize(pressed)) Post(ToPointerInput(*event));
    }
    void mouseReleaseEvent(QMouseEvent* event) override { Post(ToPointerInput(*event)); }
    void wheelEvent(QWheelEvent* event) override {
        for (auto& input : wheel.Translate(*event)) Post(std::move(input));
    }
    void touchEvent(QTouchEvent* event) override {
        for (auto& input : ToPointerInputs(*event)) Post(std::move(input));
        if (event->type() != QEvent::TouchEnd || event->pointCount() != 1 || !wantsKeyboard) return;
        // Somebody who has sent the keyboard away taps the text again to type.
        const auto& finger = event->points().front();
        double way = (finger.position() - finger.pressPosition()).manhattanLength();
        if (way < QGuiApplication::styleHints()->startDragDistance()) QGuiApplication::inputMethod()->show();
    }

private:
    void Post(InputEvent input) { owner->View().Post(std::move(input)); }
    void RunTurn();
    void ReleaseMissedKeys(Qt::KeyboardModifiers held, int pressedKey = 0);
    using DragStep = DataPackageOperation (DragRouter::*)(Point, const base::Ref<DataPackageView>&);
    void OnDrag(QDropEvent& event, DragStep step);
    void AnswerInputMethod(QInputMethodQueryEvent& query) const;
    /// Tells it where somebody types now, or that nobody does.
    void UpdateInputMethod();
    /// An editor may take text and want no keyboard on the screen: to assistants it can only be read.
    bool WantsKeyboard() const;
    /// Only the window with the focus has one. On a desktop without a seat that is none, and Qt would crash when asked.
    bool HasKeyboardOnScreen() const {
        return QGuiApplication::focusWindow() == this && QGuiApplication::inputMethod()->isVisible();
    }
    /// A keyboard has come or gone, or covers something else.
    void UpdateInputPane();
    /// Those that a press there would move: none while the system draws the frame.
    Qt::Edges EdgesAt(QPointF position) const;
    void ShowEdges(Qt::Edges value);
    void NotePlace();
    /// The window system has taken the pointer, and will not tell of its release.
    void GiveUpPointer();

    platform::Window* owner = nullptr;
    bool isClosing = false;
    QBackingStore pixels;
    std::atomic<bool> isWakePosted = false;
    QBasicTimer turnTimer;
    QBasicTimer frameTimer;  // runs until the screen can take another frame
    base::Clock::Steady nextFrame;
    double paintedScale = 0;
    mutable bool isFrameWanted = false;
    WheelTranslator wheel;
    bool takesText = false;
    bool wantsKeyboard = false;
    InputScopeNameValue inputScope = InputScopeNameValue::Default;
    Rect caretArea;
    QCursor contentCursor;
    Qt::Edges edges;    // under the pointer
    QRect normalPlace;  // while not maximized
    Event<platform::Window&, std::nullptr_t> placeChanged;
};

/// Keeps a window until Qt is through with the event that it is in.
struct LeavingWindow final : QObject {
    explicit LeavingWindow(Ref<Object> window) : window(std::move(window)) { deleteLater(); }
    const Ref<Object> window;
};

void DesktopWindow::RunTurn() {
    turnTimer.stop();
    // On a screen of another scale, nothing of the picture can stay.
    if (paintedScale != 0 && paintedScale != Scale()) owner->View().OnRenderDirty(owner->Bounds());
    // The owner may close, and drop, the window during the turn.
    auto keep = owner->shared_from_this();
    owner->View().RunTurn();
    UpdateInputMethod();
    if (keep.use_count() == 1) new LeavingWindow(std::move(keep));
}

/// The desktop keeps a shortcut of its own to itself, and with it the release of the keys.
void DesktopWindow::ReleaseMissedKeys(Qt::KeyboardModifiers held, int pressedKey) {
    struct Modifier {
        Qt::KeyboardModifier modifier;
        int key;
        VirtualKey left;
        VirtualKey right;
    };
    static constexpr Modifier modifiers[] = {
        {Qt::ShiftModifier, Qt::Key_Shift, VirtualKey::LeftShift, VirtualKey::RightShift},
        {Qt::ControlModifier, Qt::Key_Control, VirtualKey::LeftControl, VirtualKey::RightControl},
        {Qt::AltModifier, Qt::Key_Alt, VirtualKey::LeftMenu, VirtualKey::RightMenu}};
    for (const auto& [modifier, key, left, right] : modifiers) {
        if (held.testFlag(modifier) || key == pressedKey) continue;
        for (auto side : {left, right}) {
            bool isDown = owner->CoreWindow().GetKeyState(side) == CoreVirtualKeyStates::Down;
            if (isDown) Post(KeyInput{.isDown = false, .key = side});
        }
    }
}

Qt::Edges DesktopWindow::EdgesAt(QPointF position) const {
    constexpr double Reach = 4;
    if (!flags().testFlag(Qt::FramelessWindowHint) || windowState() != Qt::WindowNoState) return {};
    Qt::Edges result;
    result.setFlag(Qt::LeftEdge, position.x() < Reach);
    result.setFlag(Qt::TopEdge, position.y() < Reach);
    result.setFlag(Qt::RightEdge, position.x() >= width() - Reach);
    result.setFlag(Qt::BottomEdge, position.y() >= height() - Reach);
    return result;
}

void DesktopWindow::NotePlace() {
    // The size of a maximized window may come before the news that it is one.
    bool fillsScreen = screen() && geometry().contains(screen()->availableGeometry());
    if (windowState() == Qt::WindowNoState && !fillsScreen) normalPlace = geometry();
    if (owner) placeChanged.Raise(*owner, nullptr);
}

Desktop::WindowPlace DesktopWindow::Place() const {
    QRect area = normalPlace.isValid() ? normalPlace : geometry();
    return {Point(area.x(), area.y()), Size(area.width(), area.height()), IsMaximized()};
}

void DesktopWindow::SetPlace(const Desktop::WindowPlace& place) {
    constexpr QSize Smallest(400, 300);
    QSize wanted = QSize(static_cast<int>(place.size.width), static_cast<int>(place.size.height))
                       .expandedTo(Smallest)
                       .expandedTo(minimumSize());
    QRect area(place.position ? ToQt(*place.position).toPoint() : QPoint(), wanted);
    auto* target = place.position ? QGuiApplication::screenAt(area.center()) : nullptr;
    // A screen that is gone leaves the position to the desktop.
    QRect room = (target ? target : QGuiApplication::primaryScreen())->availableGeometry();
    area.setSize(area.size().boundedTo(room.size()));
    if (target) {
        area.moveTo(std::clamp(area.x(), room.x(), room.x() + room.width() - area.width()),
                    std::clamp(area.y(), room.y(), room.y() + room.height() - area.height()));
        setGeometry(area);
    } else {
        resize(area.size());
    }
    normalPlace = geometry();
    if (place.isMaximized) setWindowState(Qt::WindowMaximized);
}

void DesktopWindow::ShowEdges(Qt::Edges value) {
    if (std::exchange(edges, value) == value) return;
    bool isDownwards = value == (Qt::LeftEdge | Qt::TopEdge) || value == (Qt::RightEdge | Qt::BottomEdge);
    bool isUpwards = value == (Qt::RightEdge | Qt::TopEdge) || value == (Qt::LeftEdge | Qt::BottomEdge);
    if (!value) {
        setCursor(contentCursor);
    } else if (isDownwards || isUpwards) {
        setCursor(isDownwards ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor);
    } else {
        setCursor(value & (Qt::LeftEdge | Qt::RightEdge) ? Qt::SizeHorCursor : Qt::SizeVerCursor);
    }
}

void DesktopWindow::GiveUpPointer() {
    PointerInput input;
    input.kind = PointerInput::Kind::Canceled;
    input.position = FromQt(QPointF(mapFromGlobal(QCursor::pos())));
    Post(std::move(input));
}

bool DesktopWindow::event(QEvent* event) {
    switch (event->type()) {
        case QEvent::WindowStateChange:
            owner->OnStateChanged();
            placeChanged.Raise(*owner, nullptr);
            break;
        case QEvent::Close:
            if (isClosing) break;
            // What was typed before comes first.
            owner->Close();
            event->ignore();
            return true;
        case QEvent::Leave: {
            PointerInput input;
            input.kind = PointerInput::Kind::Left;
            input.position = FromQt(QPointF(mapFromGlobal(QCursor::pos())));
            Post(std::move(input));
            return true;
        }
        case QEvent::DragEnter:
        case QEvent::DragMove:
            OnDrag(static_cast<QDropEvent&>(*event), &DragRouter::Over);
            return true;
        case QEvent::Drop:
            OnDrag(static_cast<QDropEvent&>(*event), &DragRouter::Drop);
            owner->CoreWindow().ReleaseAllKeys();
            return true;
        case QEvent::DragLeave:
            owner->View().Drags().Leave();
            owner->CoreWindow().ReleaseAllKeys();
            return true;
        case QEvent::InputMethod:
            Post(ToTextInput(static_cast<QInputMethodEvent&>(*event)));
            return true;
        case QEvent::InputMethodQuery:
            AnswerInputMethod(static_cast<QInputMethodQueryEvent&>(*event));
            return true;
        default:
            break;
    }
    if (event->type() == WakeEvent) {
        isWakePosted = false;
        RunTurn();
        return true;
    }
    return QWindow::event(event);
}

void DesktopWindow::timerEvent(QTimerEvent* event) {
    if (event->timerId() == frameTimer.timerId()) {
        frameTimer.stop();
        if (isFrameWanted) Wake();
    } else if (event->timerId() == turnTimer.timerId()) {
        RunTurn();
    }
}

void DesktopWindow::paintEvent(QPaintEvent* event) {
    for (const QRect& area : event->region()) owner->View().OnRenderDirty(FromQt(QRectF(area)));
    // At once, so that a window that is being resized never shows an unpainted edge.
    frameTimer.stop();
    RunTurn();
}

void DesktopWindow::Paint(std::span<const Rect> areas, const std::function<void(DrawingSession&)>& draw) {
    auto start = base::Clock::Current().SteadyNow();
    if (pixels.size() != size() || paintedScale != Scale()) pixels.resize(size());
    paintedScale = Scale();
    QRegion region;
    for (const Rect& area : areas) region += ToQt(area).toAlignedRect();

    pixels.beginPaint(region);
    {
        // The session scales by itself, so it gets the same pixels without their ratio.
        const auto& image = static_cast<const QImage&>(*pixels.paintDevice());
        QImage target(const_cast<uchar*>(image.constBits()), image.width(), image.height(), image.bytesPerLine(),
                      image.format());
        DrawingSession session(target, Scale(), areas);
        draw(session);
    }
    pixels.endPaint();
    pixels.flush(region);

    // Counted from frame to frame, however long one takes to paint. After a pause, two may follow each other: a letter does
    // not wait because the caret has just blinked.
    isFrameWanted = false;
    double rate = screen() ? std::clamp(screen()->refreshRate(), 30.0, 240.0) : 60;
    auto frameTime = std::chrono::round<base::Clock::Steady::duration>(std::chrono::duration<double>(1 / rate));
    nextFrame = std::max(nextFrame, start - frameTime) + frameTime;
    auto wait = std::chrono::ceil<std::chrono::milliseconds>(nextFrame - base::Clock::Current().SteadyNow());
    if (wait.count() > 0) frameTimer.start(static_cast<int>(wait.count()), Qt::PreciseTimer, this);
}

void DesktopWindow::OnDrag(QDropEvent& event, DragStep step) {
    // As long as a drag lasts, the desktop keeps the keys to itself.
    auto& keys = owner->CoreWindow();
    keys.SetKeyState(VirtualKey::LeftShift, event.modifiers().testFlag(Qt::ShiftModifier));
    keys.SetKeyState(VirtualKey::LeftControl, event.modifiers().testFlag(Qt::ControlModifier));
    keys.SetKeyState(VirtualKey::LeftMenu, event.modifiers().testFlag(Qt::AltModifier));
    auto data = DataOf(event);
    Answer(event, data ? (owner->View().Drags().*step)(FromQt(event.position()), data) : DataPackageOperation::None);
}

void DesktopWindow::UpdateInputMethod() {
    auto& window = owner->CoreWindow();
    bool wasOn = std::exchange(takesText, window.TakesText());
    bool wantedKeyboard = std::exchange(wantsKeyboard, WantsKeyboard());
    Rect formerArea = std::exchange(caretArea, window.CaretArea());
    auto formerScope = std::exchange(inputScope, window.InputScope());
    if (QGuiApplication::focusObject() != this) return;  // it will ask when this window has the focus
    // Some input methods look only when the focus changes.
    if (wasOn != takesText) emit focusObjectChanged(this);
    if (wasOn != takesText || wantedKeyboard != wantsKeyboard) QGuiApplication::inputMethod()->setVisible(wantsKeyboard);
    if (formerScope != inputScope) QGuiApplication::inputMethod()->update(Qt::ImHints);
    if (formerArea != caretArea) QGuiApplication::inputMethod()->update(Qt::ImCursorRectangle);
}

bool DesktopWindow::WantsKeyboard() const {
    auto focused = owner->View().Focus().FocusedElement();
    auto peer = takesText && focused ? focused->GetOrCreateAutomationPeer() : nullptr;
    auto value = peer ? peer->GetPattern<IValueProvider>() : nullptr;
    return takesText && !(value && value->IsReadOnly());
}

void DesktopWindow::UpdateInputPane() {
    if (!owner) return;
    const auto* keyboard = QGuiApplication::inputMethod();
    Rect covered = HasKeyboardOnScreen() ? owner->Bounds().Intersect(FromQt(keyboard->keyboardRectangle())) : Rect::Empty;
    auto tell = [this, covered] { owner->CoreWindow().InputPane().SetOccludedRect(covered); };
    owner->Dispatcher().RunAsync(CoreDispatcherPriority::Normal, tell, owner->shared_from_this()).Forget();
}

static Qt::InputMethodHints HintsFor(InputScopeNameValue scope) {
    switch (scope) {
        case InputScopeNameValue::Url:
            return Qt::ImhUrlCharactersOnly | Qt::ImhNoAutoUppercase | Qt::ImhNoPredictiveText;
        case InputScopeNameValue::Digits:
            return Qt::ImhDigitsOnly;
        case InputScopeNameValue::Number:
            return Qt::ImhFormattedNumbersOnly;
        case InputScopeNameValue::TelephoneNumber:
            return Qt::ImhDialableCharactersOnly;
        case InputScopeNameValue::Default:
        case InputScopeNameValue::Text:
            break;
    }
    return Qt::ImhNone;
}

void DesktopWindow::AnswerInputMethod(QInputMethodQueryEvent& query) const {
    if (query.queries().testFlag(Qt::ImEnabled)) query.setValue(Qt::ImEnabled, takesText);
    if (query.queries().testFlag(Qt::ImCursorRectangle)) query.setValue(Qt::ImCursorRectangle, ToQt(caretArea));
    if (query.queries().testFlag(Qt::ImHints)) query.setValue(Qt::ImHints, static_cast<int>(HintsFor(inputScope)));
    query.accept();
}

}  // namespace

Desktop::WindowPlace Desktop::PlaceOf(Window& window) {
    return dynamic_cast<DesktopWindow&>(window.Native()).Place();
}

base::Event<Window&, std::nullptr_t>& Desktop::PlaceChanged(Window& window) {
    return dynamic_cast<DesktopWindow&>(window.Native()).PlaceChanged();
}

void Desktop::SetPlace(Window& window, const WindowPlace& place) {
    dynamic_cast<DesktopWindow&>(window.Native()).SetPlace(place);
}

void Desktop::SetMinimumSize(Window& window, Size clientSize) {
    dynamic_cast<DesktopWindow&>(window.Native())
        .setMinimumSize({static_cast<int>(clientSize.width), static_cast<int>(clientSize.height)});
}

base::Ref<Window> Desktop::MakeWindow(Size clientSize) {
    Start();
    auto native = std::make_unique<DesktopWindow>(clientSize);
    DesktopWindow& shown = *native;
    auto window = base::Make<Window>(std::move(native));
    shown.SetOwner(*window);
    PresentToAssistants(shown, *window);
    return window;
}

}  // namespace veltramond::platform
