#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/text/model/ordering.h"

#include <string>
#include <vector>

namespace veltramond::editor {

class EditorView;
class TextViewDrawContext;

/// On which side of the text. Scrollable margins zoom with the text, fixed ones do not.
enum class EditorViewMarginPlacement {
    ScrollableLeft = 0,
    ScrollableTop = 1,
    ScrollableRight = 2,
    ScrollableBottom = 3,
    FixedLeft = 4,
    FixedTop = 5,
    FixedRight = 6,
    FixedBottom = 7,
};
constexpr bool IsFixed(EditorViewMarginPlacement placement) {
    return placement >= EditorViewMarginPlacement::FixedLeft;
}

namespace EditorViewMarginKeys {
inline constexpr std::u16string_view Indicator = u"Indicator";
inline constexpr std::u16string_view LineNumber = u"Line Number";
inline constexpr std::u16string_view Outlining = u"Outlining";
inline constexpr std::u16string_view Ruler = u"Ruler";
inline constexpr std::u16string_view Selection = u"Selection";
inline constexpr std::u16string_view WordWrapGlyph = u"Word-Wrap Glyph";
}  // namespace EditorViewMarginKeys

/// A strip beside the text. Its element has a size and takes the pointer; what it shows is drawn on the view's canvas with
/// everything else. Its view owns it, and drops all margins at once when it makes them anew.
class EditorViewMargin : public platform::Control, public text::IKeyedObject, public text::IOrderable {
    CLASS(EditorViewMargin, platform::Control)
public:
    EditorView& View() const { return view; }
    const std::u16string& Key() const override { return key; }
    /// On one side, a margin that comes after another one stands further from the text.
    const std::vector<text::Ordering>& Orderings() const override { return orderings; }
    EditorViewMarginPlacement Placement() const { return placement; }

    /// The context's bounds are those of the margin.
    virtual void Draw(TextViewDrawContext& /*context*/) {}
    /// The control's settings say anew whether the margin is shown.
    virtual void UpdateVisibility() {}

protected:
    EditorViewMargin(EditorView& view, std::u16string_view key, EditorViewMarginPlacement placement,
                     std::vector<text::Ordering> orderings = {});
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    EditorView& view;
    std::u16string key;
    EditorViewMarginPlacement placement;
    std::vector<text::Ordering> orderings;
};

/// Makes the margins of each view: a control has a list of these.
class IEditorViewMarginFactory {
    INTERFACE(IEditorViewMarginFactory)
public:
    virtual ~IEditorViewMarginFactory() = default;
    virtual std::vector<Ref<EditorViewMargin>> CreateMargins(EditorView& view) = 0;
};

/// Makes the editor's own margins.
class DefaultEditorViewMarginFactory final : public Object, public IEditorViewMarginFactory {
    CLASS(DefaultEditorViewMarginFactory, Object)
public:
    std::vector<Ref<EditorViewMargin>> CreateMargins(EditorView& view) override;
};

}  // namespace veltramond::editor
