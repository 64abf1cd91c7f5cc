#pragma once

#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/elements/inline_text.h"

#include <memory>
#include <string>
#include <utility>

namespace veltramond::platform {

struct CanvasLineMetrics;

enum class TextAlignment { Center = 0, Left = 1, Right = 2 };
enum class TextWrapping { NoWrap = 1, Wrap = 2 };
/// Where the ellipsis stands; at the end unless it says something else.
enum class TextTrimming { None = 0, CharacterEllipsis = 1, WordEllipsis = 2, MiddleEllipsis = 3, StartEllipsis = 4 };
enum class TextDecorations { None = 0, Underline = 1, Strikethrough = 2 };
constexpr bool Has(TextDecorations set, TextDecorations any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}
/// Whether the room below the last baseline counts as the text's height.
enum class TextLineBounds { Full = 0, TrimToBaseline = 2 };

/// Shows text that nobody edits. Its size and its baseline can be read after Measure alone, in no tree.
class TextBlock : public FrameworkElement {
    CLASS(TextBlock, FrameworkElement)
public:
    TextBlock();
    explicit TextBlock(std::u16string text);
    ~TextBlock() override;

    /// Takes the place of all inlines.
    PROPERTY(std::u16string, Text)
    /// Parts with looks of their own. As soon as there is one, they count and not the text.
    InlineCollection& Inlines();

    PROPERTY(platform::TextAlignment, TextAlignment)
    PROPERTY(platform::TextWrapping, TextWrapping)
    PROPERTY(platform::TextTrimming, TextTrimming)
    PROPERTY(platform::TextDecorations, TextDecorations)
    PROPERTY(platform::TextLineBounds, TextLineBounds)
    PROPERTY(Thickness, Padding)

    // Taken over from the control around it.
    PROPERTY(Ref<Brush>, Foreground)
    PROPERTY(platform::FontFamily, FontFamily)
    PROPERTY(double, FontSize)
    PROPERTY(platform::FontWeight, FontWeight)
    PROPERTY(platform::FontStyle, FontStyle)
    PROPERTY(platform::FontStretch, FontStretch)

    /// All that is shown, with the looks of its parts.
    virtual InlineText Content() const;
    /// From the top of the element to the first baseline.
    double BaselineOffset() const;
    /// What the text takes when nothing cuts or wraps it.
    double NaturalWidth() const;
    /// Whether an ellipsis stands for some of the text.
    bool IsTextTrimmed() const { return trimmed != nullptr; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(DrawingSession& session) override;
    bool HitsOwnContent(Point point) const override { return Rect({}, RenderSize()).Contains(point); }
    Rect RenderBounds() const override;
    void OnPropertyChanged(const PropertyChange& change) override;
    void FollowDrawnResources(DrawnResource::ChangeNumber since) override;

    /// Null before the first Measure, and after a change.
    const CanvasTextLayout* Layout() const { return layout.get(); }
    void OnContentChanged();
    void ForgetLayout();

private:
    void OnTextChanged();
    double StartOf(double lineWidth) const;
    CanvasTextLayout Lay(const InlineText& text, double width) const;
    /// The text with an ellipsis in each line that is too long.
    void Trim(double width);
    /// The first character that has no room, and the one behind the last such.
    std::pair<int, int> FindTrimmed(const CanvasLineMetrics& line, double room) const;

    std::unique_ptr<InlineCollection> inlines;  // made when asked for: most text has none
    std::unique_ptr<CanvasTextLayout> layout;   // null when the text or its looks have changed
    std::unique_ptr<CanvasTextLayout> trimmed;
    Size textSize;  // may be more than there is room for
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::TextAlignment, u"TextAlignment", {u"Center", 0}, {u"Left", 1}, {u"Right", 2})
ENUMERATION(veltramond::platform::TextWrapping, u"TextWrapping", {u"NoWrap", 1}, {u"Wrap", 2})
ENUMERATION(veltramond::platform::TextTrimming, u"TextTrimming", {u"None", 0}, {u"CharacterEllipsis", 1},
            {u"WordEllipsis", 2}, {u"MiddleEllipsis", 3}, {u"StartEllipsis", 4})
FLAGS(veltramond::platform::TextDecorations, u"TextDecorations", {u"None", 0}, {u"Underline", 1}, {u"Strikethrough", 2})
ENUMERATION(veltramond::platform::TextLineBounds, u"TextLineBounds", {u"Full", 0}, {u"TrimToBaseline", 2})
