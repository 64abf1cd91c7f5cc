#pragma once

#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/platform/properties/property.h"

#include <string>

namespace veltramond::platform {

class Brush;
class UIElement;

/// A part of a text with looks of its own. What it does not set comes from the part or the text block around it.
class Inline : public OwnedPart {
    CLASS(Inline, OwnedPart)
public:
    PROPERTY(Ref<Brush>, Foreground)
    PROPERTY(platform::FontFamily, FontFamily)
    PROPERTY(double, FontSize)
    PROPERTY(platform::FontWeight, FontWeight)
    PROPERTY(platform::FontStyle, FontStyle)

private:
    friend class InlineText;
};

using InlineCollection = OwnedCollection<Inline>;

class Run : public Inline {
    CLASS(Run, Inline)
public:
    Run() = default;
    explicit Run(std::u16string text);

    PROPERTY(std::u16string, Text)
};

class LineBreak : public Inline {
    CLASS(LineBreak, Inline)
};

/// Gives several inlines the same looks.
class Span : public Inline {
    CLASS(Span, Inline)
public:
    InlineCollection& Inlines() { return inlines; }
    const InlineCollection& Inlines() const { return inlines; }

private:
    InlineCollection inlines{[this] { TellOwner(); }};
};

class Bold : public Span {
    CLASS(Bold, Span)
public:
    Bold();
};

class Italic : public Span {
    CLASS(Italic, Span)
public:
    Italic();
};

class Underline : public Span {
    CLASS(Underline, Span)
};

/// Underlined text that can be clicked in a RichTextBlock.
class Hyperlink : public Underline {
    CLASS(Hyperlink, Underline)
public:
    PROPERTY(std::u16string, Name)
    Event<Hyperlink&, std::nullptr_t>& Click() { return click; }

private:
    Event<Hyperlink&, std::nullptr_t> click;
};

/// An element that stands on the baseline like a letter. For RichTextBlock only.
class InlineUIContainer : public Inline {
    CLASS(InlineUIContainer, Inline)
public:
    PROPERTY(Ref<UIElement>, Child)
};

}  // namespace veltramond::platform
