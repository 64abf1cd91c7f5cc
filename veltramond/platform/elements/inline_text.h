#pragma once

#include "veltramond/platform/elements/inlines.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {

class CanvasTextLayout;
struct CanvasTextFormat;

/// A text as one string, with the looks of its parts.
class InlineText {
public:
    /// An element that takes the place of one character.
    struct Element {
        int index;
        Ref<UIElement> element;
    };

    InlineText() = default;
    explicit InlineText(std::u16string text) : text(std::move(text)) {}
    explicit InlineText(const InlineCollection& inlines) { Add(inlines); }

    void Add(const InlineCollection& inlines);
    void AddLineBreak() { text += u'\n'; }

    const std::u16string& Text() const { return text; }
    const std::vector<Element>& Elements() const { return elements; }
    /// The link that a character belongs to, or null.
    Ref<Hyperlink> LinkAt(int index) const;

    /// An ellipsis takes the place of some characters.
    void Shorten(int start, int end);
    /// The elements must be measured.
    CanvasTextLayout Lay(const CanvasTextFormat& format, double requestedWidth) const;

private:
    /// What one inline sets for its part of the text.
    struct Looks {
        int start = 0;
        int end = 0;
        std::optional<Ref<Brush>> foreground;
        std::optional<FontFamily> family;
        std::optional<double> size;
        std::optional<FontWeight> weight;
        std::optional<FontStyle> style;
        bool isUnderlined = false;
        Ref<Hyperlink> link;
    };

    static Looks LooksOf(const Ref<Inline>& part);

    std::u16string text;
    std::vector<Looks> looks;  // outer ones first
    std::vector<Element> elements;
};

}  // namespace veltramond::platform
