#pragma once

#include "veltramond/platform/controls/text_boundaries.h"
#include "veltramond/platform/controls/text_history.h"
#include "veltramond/platform/elements/text_block.h"

#include <memory>
#include <string>
#include <string_view>

namespace veltramond::platform {

class CanvasTextLayout;
class Rectangle;

/// What a text box takes of a longer text: several lines become one, with blanks between them.
std::u16string JoinLines(std::u16string_view text);

/// The line of text in a text box, with its selection and caret. Scrolls sideways to keep the caret in view.
class TextBoxView : public FrameworkElement {
    CLASS(TextBoxView, FrameworkElement)
public:
    TextBoxView();
    ~TextBoxView() override;

    PROPERTY(std::u16string, Text)
    PROPERTY(platform::TextAlignment, TextAlignment)
    PROPERTY(Ref<Brush>, SelectionBrush)

    void SetSelection(const TextSelection& value);
    /// What is not a part of the text yet.
    void SetUnderlined(TextSpan value);
    /// The selection shows only then.
    void SetActive(bool value);
    /// For blinking.
    void SetCaretVisible(bool value);

    /// The place of the caret nearest to a point.
    int PlaceAt(Point point) const;
    /// The character under a point.
    int CharacterAt(Point point) const;
    /// Whether the text around the place runs to the left.
    bool IsRightToLeftAt(int place) const;
    Rect CaretArea() const;
    /// Empty when it is scrolled away.
    Rect CharacterArea(int place) const;
    const TextSelection& Selection() const { return selection; }

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(DrawingSession& session) override;
    bool HitsOwnContent(Point) const override { return true; }

private:
    void OnTextChanged();
    const CanvasTextLayout& Layout() const;
    double CaretPosition() const;

    mutable std::unique_ptr<CanvasTextLayout> layout;  // made when it is first needed
    Ref<Rectangle> caret;
    TextSelection selection;
    TextSpan underlined{0, 0};
    bool isActive = false;
    double textStart = 0;  // moved so that the caret is in view
};

}  // namespace veltramond::platform
