#pragma once

#include "veltramond/editor/view/editor_settings.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/text/model/text_position.h"

#include <optional>

namespace veltramond::editor {

class Corvanta;
class ITextViewLine;

/// What the carets of a control look like, and whether they are to be seen at this moment. Part of its control; the views'
/// caret adornments show what it says.
class CaretManager {
public:
    explicit CaretManager(Corvanta& corvanta);

    /// The caret at a position of a line: x in text-area coordinates, y from the top of the line's text.
    platform::Rect GetCaretBounds(const ITextViewLine& viewLine, const text::TextPosition& position);
    const base::Ref<platform::Brush>& CaretBrush();
    bool IsOverwriteModeActive();
    /// The control's settings have changed.
    void Invalidate() { settings.reset(); }

    // Blinking
    bool IsVisible() const { return isVisible; }
    void SetIsVisible(bool value);
    bool IsBlinking() const { return !stopsAtNextTick && blinkTimer.IsEnabled(); }
    /// Shows the caret for a full interval, since something has happened to it.
    void RestartBlinkingIfActive();
    /// Blinks as long as the active view has the focus.
    void RestartTimer();
    void StopAtNextTick() { stopsAtNextTick = true; }

    // A caret that shows where dragged text would be dropped takes the place of all others.
    const std::optional<text::TextPosition>& DropCaretPosition() const { return dropCaretPosition; }
    void ShowDropCaretAt(const text::TextPosition& position);
    void HideDropCaret(bool restoresBlinking);

private:
    struct Settings {
        base::Ref<platform::Brush> brush;
        int blinkInterval;
        CaretKind kind;
        int width;
    };
    const Settings& GetSettings();
    void OnBlink();

    Corvanta& corvanta;
    std::optional<Settings> settings;
    Timer blinkTimer;
    bool isVisible = false;
    bool stopsAtNextTick = false;
    std::optional<text::TextPosition> dropCaretPosition;
};

}  // namespace veltramond::editor
