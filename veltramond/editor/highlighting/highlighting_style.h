/*
 * Describes the look of text as a set of mostly optional fields, where an empty one means that
 * nothing is said about that aspect. Setters pass the field, the new value and the property's name
 * to SetProperty, the base class's route for changes, and the style registry subscribes to
 * PropertyChanged to pass such changes on. The Has... questions are worked out from the fields at
 * each call, so there is no cached state to keep in step.
 */
#pragma once

#include "veltramond/base/notify.h"
#include "veltramond/base/value.h"
#include "veltramond/editor/names.h"
#include "veltramond/ui/drawing/pen.h"

#include <optional>
#include <string>

namespace veltramond::editor {

// The numbers are repeated in the ENUMERATION entry at the end, and both have to agree.
enum class HighlightingStyleBorderCornerKind { Square = 0, Rounded = 1 };

/// How one kind of text, or one part of the editor, looks. Whatever a style leaves open is as in plain text.
class HighlightingStyle : public base::ObservableObject {
    CLASS(HighlightingStyle, base::ObservableObject)
public:
    using OptionalColor = std::optional<platform::Color>;
    using CornerKind = HighlightingStyleBorderCornerKind;

    // Leaves everything open, so HasDefaultFormatting is true for such a style.
    HighlightingStyle() = default;
    // Explicit, so that a lone colour does not silently turn into a style. Font, strikethrough and
    // border have no parameter here and are set afterwards.
    explicit HighlightingStyle(OptionalColor foreground, OptionalColor background = {}, std::optional<bool> bold = {},
                               std::optional<bool> italic = {}, ui::LineKind underlineKind = ui::LineKind::None,
                               bool backgroundSpansVirtualSpace = false);

    OptionalColor Foreground() const { return foreground; }
    // The name given here is what listeners see, so it has to stay in step with the accessor's
    // name.
    void SetForeground(OptionalColor value) { SetProperty(foreground, value, u"Foreground"); }
    OptionalColor Background() const { return background; }
    void SetBackground(OptionalColor value) { SetProperty(background, value, u"Background"); }
    /// Whether the background goes on behind the end of the line.
    bool BackgroundSpansVirtualSpace() const { return backgroundSpansVirtualSpace; }
    void SetBackgroundSpansVirtualSpace(bool value) {
        SetProperty(backgroundSpansVirtualSpace, value, u"BackgroundSpansVirtualSpace");
    }

    // There are three states: empty leaves the weight open, true asks for bold, and false asks for
    // text that is not bold.
    std::optional<bool> Bold() const { return bold; }
    void SetBold(std::optional<bool> value) { SetProperty(bold, value, u"Bold"); }
    std::optional<bool> Italic() const { return italic; }
    void SetItalic(std::optional<bool> value) { SetProperty(italic, value, u"Italic"); }
    const std::optional<std::u16string>& FontFamilyName() const { return fontFamilyName; }
    void SetFontFamilyName(std::optional<std::u16string> value) {
        SetProperty(fontFamilyName, std::move(value), u"FontFamilyName");
    }
    /// 0 is no size of its own.
    double FontSize() const { return fontSize; }
    // The value is not checked. HasFontChange takes zero and negative sizes alike as no size.
    void SetFontSize(double value) { SetProperty(fontSize, value, u"FontSize"); }

    ui::LineKind UnderlineKind() const { return underlineKind; }
    void SetUnderlineKind(ui::LineKind value) { SetProperty(underlineKind, value, u"UnderlineKind"); }
    ui::LineKind StrikethroughKind() const { return strikethroughKind; }
    void SetStrikethroughKind(ui::LineKind value) { SetProperty(strikethroughKind, value, u"StrikethroughKind"); }

    /// Without a colour of its own, a border has that of the text.
    OptionalColor BorderColor() const { return borderColor; }
    void SetBorderColor(OptionalColor value) { SetProperty(borderColor, value, u"BorderColor"); }
    ui::LineKind BorderKind() const { return borderKind; }
    void SetBorderKind(ui::LineKind value) { SetProperty(borderKind, value, u"BorderKind"); }
    CornerKind BorderCornerKind() const { return borderCornerKind; }
    void SetBorderCornerKind(CornerKind value) { SetProperty(borderCornerKind, value, u"BorderCornerKind"); }

    // What there is to draw.
    bool HasBackground() const { return background.has_value(); }
    // A kind alone is not enough. With neither a border colour nor a foreground there is nothing
    // to draw the border in, and the answer is false.
    bool HasBorder() const { return borderKind != ui::LineKind::None && (foreground || borderColor); }
    // True as soon as a family name is present, even an empty one, or the size is above 0.
    bool HasFontChange() const { return fontFamilyName || fontSize > 0; }
    bool HasUnderline() const { return underlineKind != ui::LineKind::None; }
    bool HasStrikethrough() const { return strikethroughKind != ui::LineKind::None; }
    /// Whether text in this style looks like plain text.
    bool HasDefaultFormatting() const;

    // Which parts a user may change. The style itself does not care.
    bool IsForegroundEditable() const { return isForegroundEditable; }
    // The flags are information for an editing interface. SetForeground and its siblings do not
    // look at them.
    void SetIsForegroundEditable(bool value) { SetProperty(isForegroundEditable, value, u"IsForegroundEditable"); }
    bool IsBackgroundEditable() const { return isBackgroundEditable; }
    void SetIsBackgroundEditable(bool value) { SetProperty(isBackgroundEditable, value, u"IsBackgroundEditable"); }
    bool IsBoldEditable() const { return isBoldEditable; }
    void SetIsBoldEditable(bool value) { SetProperty(isBoldEditable, value, u"IsBoldEditable"); }
    bool IsItalicEditable() const { return isItalicEditable; }
    void SetIsItalicEditable(bool value) { SetProperty(isItalicEditable, value, u"IsItalicEditable"); }
    bool IsBorderEditable() const { return isBorderEditable; }
    void SetIsBorderEditable(bool value) { SetProperty(isBorderEditable, value, u"IsBorderEditable"); }

    const Value& Tag() const { return tag; }
    // Data for whoever uses the style. It plays no part in HasDefaultFormatting or ToString.
    void SetTag(Value value) { SetProperty(tag, std::move(value), u"Tag"); }

    /// "HighlightingStyle[#FF008000]"
    std::u16string ToString() const;

private:
    // Members are initialised in the order they are declared, which the constructor's initialiser
    // list follows. Move both together.
    OptionalColor foreground;
    OptionalColor background;
    bool backgroundSpansVirtualSpace = false;
    std::optional<bool> bold;
    std::optional<bool> italic;
    std::optional<std::u16string> fontFamilyName;
    double fontSize = 0;
    ui::LineKind underlineKind = ui::LineKind::None;
    ui::LineKind strikethroughKind = ui::LineKind::None;
    OptionalColor borderColor;
    ui::LineKind borderKind = ui::LineKind::None;
    // Square is the neutral value: HasDefaultFormatting counts any other corner as formatting,
    // even while the border kind is None.
    CornerKind borderCornerKind = CornerKind::Square;
    bool isForegroundEditable = true;
    bool isBackgroundEditable = true;
    bool isBoldEditable = true;
    bool isItalicEditable = true;
    // Unlike the other parts, the border has to be opened for editing explicitly.
    bool isBorderEditable = false;
    Value tag;
};

}  // namespace veltramond::editor

// Stands outside the namespace and therefore names the type in full. A new corner kind needs an
// entry here as well as in the enum.
ENUMERATION(veltramond::editor::HighlightingStyleBorderCornerKind, u"HighlightingStyleBorderCornerKind", {u"Square", 0},
            {u"Rounded", 1})
