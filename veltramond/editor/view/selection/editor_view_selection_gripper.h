#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/tap_counter.h"

#include <memory>

namespace veltramond::ui {
class InputAdapter;
class InputPointerButtonEventArgs;
}  // namespace veltramond::ui

namespace veltramond::editor {

/// The handle at one end of the selection, for fingers. Dragged, it moves that end; tapped twice, it selects the word. Its
/// round part hangs below the line of the text, inside the padding. Its view says when and where it is shown.
class EditorViewSelectionGripper final : public platform::Control {
    CLASS(EditorViewSelectionGripper, platform::Control)
public:
    explicit EditorViewSelectionGripper(bool isForSelectionEnd = false) : isForSelectionEnd(isForSelectionEnd) {}
    ~EditorViewSelectionGripper() override;

    bool IsForSelectionEnd() const { return isForSelectionEnd; }
    /// The top left corner in the panel around it.
    Point Location() const { return location; }
    void SetLocation(Point value);
    /// Stands under a place in the text, such as the lower end of a caret.
    void HangBelow(Point place);

protected:
    void OnConstructed() override;

private:
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);

    bool isForSelectionEnd;
    Point location;
    platform::TapCounter presses;
    std::unique_ptr<ui::InputAdapter> input;
    Subscription pressed;
    Subscription dragged;
};

}  // namespace veltramond::editor
