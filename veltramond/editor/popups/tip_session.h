#pragma once

#include "veltramond/editor/popups/vessimar_session.h"
#include "veltramond/platform/controls/placement_mode.h"

#include <memory>

namespace veltramond::platform {
class ContentControl;
class UIElement;
}  // namespace veltramond::platform

namespace veltramond::editor {

class SessionPopup;

/// What sessions have in common that show something to read beside the text: in its colours, and no wider than one reads.
class TipSessionBase : public VessimarSessionBase {
    CLASS(TipSessionBase, VessimarSessionBase)
public:
    /// No limit but the window.
    static constexpr double Unlimited = std::numeric_limits<double>::infinity();

    TipSessionBase();
    ~TipSessionBase() override;

    using VessimarSessionBase::Open;
    /// Beside a rectangle of some element, and not beside text: then no edit and no move of the caret closes it.
    void Open(EditorView& newView, platform::PlacementMode newPlacement, Ref<platform::UIElement> target,
              const Rect& rectangle);

    /// Usually the element that a content provider has made. A tip without content closes at once.
    const Value& Content() const { return content; }
    void SetContent(Value value);
    double MaxWidth() const { return maxWidth; }
    void SetMaxWidth(double value);
    /// While the Control key is held, one sees the text below.
    double ControlKeyDownOpacity() const { return controlKeyDownOpacity; }
    void SetControlKeyDownOpacity(double value);

    bool ClosesOnLostFocus() const override { return true; }
    std::optional<Rect> Bounds() const override;
    void Reposition() override;

protected:
    /// The control around the content.
    virtual Ref<platform::ContentControl> CreatePopupContent() = 0;
    /// What the tip stands beside, in the view's coordinates; Empty closes it.
    virtual Rect TextPlacementRectangle() const { return GetTextRangeBasedPlacementRectangle(false); }
    const Ref<platform::ContentControl>& PopupContent() const { return popupContent; }

    void OnOpened() override;
    void OnClosed(const ui::CancelableEventArgs& arguments) override;

private:
    void UpdateMaxWidth();

    Value content;
    double maxWidth = 1000;
    double controlKeyDownOpacity = 0.25;
    platform::PlacementMode placement = platform::PlacementMode::Bottom;
    Ref<platform::UIElement> placementTarget;  // as long as it is open; null for text
    Rect placementRectangle = Rect::Empty;
    Ref<platform::ContentControl> popupContent;
    std::shared_ptr<SessionPopup> popup;
};

}  // namespace veltramond::editor
