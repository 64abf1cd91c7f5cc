#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::editor {

class CodeSnippetSelectionSession;

/// The control in the popup of a snippet selection: a label, the way through the folders, and what is typed. A press on a
/// folder leads back to where it was chosen.
class VessimarCodeSnippetSelector final : public platform::ItemsControl {
    CLASS(VessimarCodeSnippetSelector, platform::ItemsControl)
public:
    VessimarCodeSnippetSelector() = default;
    /// The session owns the control.
    explicit VessimarCodeSnippetSelector(const Ref<CodeSnippetSelectionSession>& session) : session(session) {}

    /// The way or the typed text has changed.
    void Update();
    double CurrentInputTextHorizontalOffset() const;

protected:
    void OnConstructed() override;

private:
    void AddText(std::u16string text, const platform::Thickness& margin);
    void AddFolder(size_t level);

    WeakRef<CodeSnippetSelectionSession> session;
    Ref<platform::FrameworkElement> input;  // the last of the way
    Ref<platform::FrameworkElement> caret;
    std::vector<Subscription> presses;
    Timer blinkTimer{[this] {
        caret->SetOpacity(1 - caret->Opacity());
        blinkTimer.Start(BlinkTime);
    }};
    static constexpr int BlinkTime = 500;  // milliseconds
};

}  // namespace veltramond::editor
