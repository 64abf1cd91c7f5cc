/*
 * Works out the look and bounds of carets, blinks them and keeps the place where dragged text
 * would be dropped. GetSettings gathers the control's settings once, and the other methods read
 * them from there. One visibility flag serves the blinking and the drop caret alike, and changing
 * it invalidates line layouts. Each tick starts the timer for the next one, so blinking goes on
 * only as long as OnBlink renews it.
 */
#include "veltramond/editor/view/selection/caret_manager.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/corvanta.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {

CaretManager::CaretManager(Corvanta& corvanta) : corvanta(corvanta), blinkTimer([this] { OnBlink(); }) {}

// What carets look like

const CaretManager::Settings& CaretManager::GetSettings() {
    if (settings) return *settings;
    Settings current;
    current.brush = corvanta.CaretBrush();
    if (!current.brush) {
        auto view = corvanta.ActiveView();
        // Without an active view the background counts as light, and the caret becomes black.
        bool isBackgroundDark = view && !view->IsDefaultBackgroundColorLight();
        current.brush =
            Make<platform::SolidColorBrush>(isBackgroundDark ? platform::Colors::White : platform::Colors::Black);
    }
    current.blinkInterval = corvanta.CaretBlinkInterval();
    bool isOverwriting = IsOverwriteModeActive();
    current.kind = isOverwriting ? corvanta.CaretOverwriteKind() : corvanta.CaretInsertKind();
    current.width = isOverwriting ? corvanta.CaretOverwriteWidth() : corvanta.CaretInsertWidth();
    return settings.emplace(std::move(current));
}

const Ref<platform::Brush>& CaretManager::CaretBrush() {
    return GetSettings().brush;
}

bool CaretManager::IsOverwriteModeActive() {
    return corvanta.IsOverwriteModeActive();
}

/// The cell that a vertical caret stands at. Where the text changes its direction, that is the one of the character before.
static TextBounds GetCaretCell(const ITextViewLine& viewLine, const text::TextPosition& position) {
    TextBounds cell = viewLine.GetCharacterBounds(position);
    if (position.character == 0 || position > viewLine.EndPosition()) return cell;
    TextBounds previous = viewLine.GetCharacterBounds(text::TextPosition{position.line, position.character - 1});
    // Only the rectangle is replaced; the direction stays that of the character at the position. A
    // left-to-right character at 10–18 before a right-to-left one thus puts a caret of width 2 at
    // 16, the end of the earlier character.
    if (previous.IsYValid() && previous.isRightToLeft != cell.isRightToLeft) cell.rect = previous.rect;
    return cell;
}

/// A caret of one pixel stays visible in a view that is zoomed out.
static double GetWidth(int settingsWidth, double zoomLevel) {
    constexpr int MostWidth = 8;
    constexpr double LeastZoomLevel = 0.25;
    double width = std::clamp(settingsWidth, 1, MostWidth);
    // At zoom 0.5 a width of 1 becomes 2. At 0.1 the lower limit of 0.25 applies and gives 4.
    // Other widths are left as they are.
    return width == 1 && zoomLevel < 1 ? std::ceil(1 / std::max(LeastZoomLevel, zoomLevel)) : width;
}

platform::Rect CaretManager::GetCaretBounds(const ITextViewLine& viewLine, const text::TextPosition& position) {
    double width = GetWidth(GetSettings().width, viewLine.View().ZoomLevel());
    Rect cell = viewLine.GetCharacterBounds(position).rect;
    Rect caret(cell.x, 0, cell.width, cell.height);
    if (GetSettings().kind == CaretKind::HorizontalUnderline) {
        caret.y = cell.height - width;
        caret.height = width;
    } else if (GetSettings().kind != CaretKind::Block) {
        TextBounds edge = GetCaretCell(viewLine, position);
        caret = {edge.isRightToLeft ? edge.rect.Right() - width : edge.rect.x, 0, width, edge.rect.height};
    }
    caret.x = base::RoundHalfAwayFromZero(caret.x);
    caret.width = base::RoundHalfAwayFromZero(caret.width);
    return caret;
}

// Blinking

void CaretManager::SetIsVisible(bool value) {
    // The exchange yields the old value, so layouts are invalidated only on a real change.
    if (std::exchange(isVisible, value) != value) {
        corvanta.InvalidateLineLayouts(EditorViewInvalidationKinds::CaretVisibility);
    }
}

void CaretManager::RestartBlinkingIfActive() {
    if (!IsBlinking()) return;
    SetIsVisible(true);
    RestartTimer();
}

void CaretManager::RestartTimer() {
    // A stop still pending would swallow the first tick, and the blinking would end there.
    stopsAtNextTick = false;
    auto view = corvanta.ActiveView();
    bool canBlink = GetSettings().blinkInterval > 0 && view && view->ContainsFocus();
    canBlink ? blinkTimer.Start(GetSettings().blinkInterval) : blinkTimer.Stop();
}

void CaretManager::OnBlink() {
    // A pending stop uses up this tick: the caret stays as it is and the timer is not started
    // again.
    if (std::exchange(stopsAtNextTick, false)) return;
    SetIsVisible(!isVisible);
    if (GetSettings().blinkInterval > 0) blinkTimer.Start(GetSettings().blinkInterval);
}

// Where dragged text would be dropped

void CaretManager::ShowDropCaretAt(const text::TextPosition& position) {
    // A drag reports the same position many times; only a new one changes the caret locations.
    if (dropCaretPosition != position) {
        dropCaretPosition = position;
        corvanta.InvalidateLineLayouts(EditorViewInvalidationKinds::CaretLocations);
    }
    StopAtNextTick();
    SetIsVisible(true);
}

void CaretManager::HideDropCaret(bool restoresBlinking) {
    if (dropCaretPosition) {
        dropCaretPosition.reset();
        corvanta.InvalidateLineLayouts(EditorViewInvalidationKinds::CaretLocations);
    }
    StopAtNextTick();
    // Hidden first, for the case that returns early. Only a view that has the focus gets its caret
    // back, shown at once and with a fresh interval.
    SetIsVisible(false);
    auto view = corvanta.ActiveView();
    if (!restoresBlinking || !view || !view->HasFocus()) return;
    SetIsVisible(true);
    RestartTimer();
}

}  // namespace veltramond::editor
