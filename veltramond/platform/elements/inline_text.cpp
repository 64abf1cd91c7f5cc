/*
 * Flattens a tree of inlines into one string plus ranges of looks and a list of embedded elements,
 * all tied together by character index. Add fills the three, Shorten may then cut the string, and
 * Lay turns the result into a text layout. The looks stand in the order of the walk, outer before
 * inner, and both Lay and LinkAt depend on that.
 */
#include "veltramond/platform/elements/inline_text.h"

#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/elements/ui_element.h"

#include <algorithm>
#include <ranges>

namespace veltramond::platform {

// Stands for an element in the text.
static constexpr char16_t ElementCharacter = 0xFFFC;

// Underline and link come from the type of the inline, not from a property. A Hyperlink is an
// Underline too, so it gets both.
InlineText::Looks InlineText::LooksOf(const Ref<Inline>& part) {
    // Nothing where the inline leaves it to the text around it.
    auto read = [&]<class T>(const DependencyProperty& property, std::optional<T>& target) {
        if (const Value* value = part->Own(property)) target = value->As<T>();
    };
    Looks own;
    read(Inline::ForegroundProperty(), own.foreground);
    read(Inline::FontFamilyProperty(), own.family);
    read(Inline::FontSizeProperty(), own.size);
    read(Inline::FontWeightProperty(), own.weight);
    read(Inline::FontStyleProperty(), own.style);
    own.isUnderlined = As<Underline>(part) != nullptr;
    own.link = As<Hyperlink>(part);
    return own;
}

void InlineText::Add(const InlineCollection& inlines) {
    for (const auto& part : inlines) {
        // An index rather than a reference, because the recursive call for a span appends to the
        // same vector and may move its items.
        size_t index = looks.size();
        looks.push_back(LooksOf(part));
        looks[index].start = static_cast<int>(text.size());
        if (auto run = As<Run>(part)) text += run->Text();
        if (As<LineBreak>(part)) AddLineBreak();
        if (auto span = As<Span>(part)) Add(span->Inlines());
        // A container without a child adds no character, so its range stays empty.
        if (auto container = As<InlineUIContainer>(part); container && container->Child()) {
            elements.push_back({static_cast<int>(text.size()), container->Child()});
            text += ElementCharacter;
        }
        looks[index].end = static_cast<int>(text.size());
    }
}

Ref<Hyperlink> InlineText::LinkAt(int index) const {
    auto holds = [&](const Looks& part) { return part.link && index >= part.start && index < part.end; };
    // From the back, since a nested link was added after the one around it.
    auto innermost = std::ranges::find_if(looks | std::views::reverse, holds);
    return innermost == looks.rend() ? nullptr : innermost->link;
}

void InlineText::Shorten(int start, int end) {
    text.replace(static_cast<size_t>(start), static_cast<size_t>(end - start), 1, u'\u2026');
    auto move = [&](int position) {
        // For Shorten(5, 9), position 3 stays, 7 becomes 6 and 12 becomes 9. A part from 3 to 7
        // thus keeps the ellipsis, while one from 7 to 8 ends up empty.
        return position <= start ? position : std::max(start + 1, position - (end - start) + 1);
    };
    for (Looks& part : looks) {
        part.start = move(part.start);
        part.end = move(part.end);
    }
}

CanvasTextLayout InlineText::Lay(const CanvasTextFormat& format, double requestedWidth) const {
    CanvasTextLayout layout(text, format, requestedWidth);
    // Inner parts are applied after the outer ones, so their settings come last for the characters
    // they share.
    for (const Looks& part : looks) {
        int count = part.end - part.start;
        if (part.foreground) layout.SetBrush(part.start, count, *part.foreground);
        if (part.family) layout.SetFontFamily(part.start, count, *part.family);
        if (part.size) layout.SetFontSize(part.start, count, *part.size);
        if (part.weight) layout.SetFontWeight(part.start, count, *part.weight);
        if (part.style) layout.SetFontStyle(part.start, count, *part.style);
        if (part.isUnderlined) layout.SetUnderline(part.start, count, true);
    }
    for (const auto& [index, element] : elements) {
        Size size = element->DesiredSize();
        // The baseline is put at the element's full height, so that it stands on the line with
        // nothing below.
        layout.SetInlineObject(index, {size, size.height});
    }
    return layout;
}

}  // namespace veltramond::platform
