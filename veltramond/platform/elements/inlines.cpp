/*
 * Defines the inlines' properties and the constructors that preset them; Underline needs no
 * preset, as InlineText knows it by its type.
 */
#include "veltramond/platform/elements/inlines.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/control.h"

namespace veltramond::platform {

DEFINE_SHARED_PROPERTY(Inline, Foreground, Control)
DEFINE_SHARED_PROPERTY(Inline, FontFamily, Control)
DEFINE_SHARED_PROPERTY(Inline, FontSize, Control)
DEFINE_SHARED_PROPERTY(Inline, FontWeight, Control)
DEFINE_SHARED_PROPERTY(Inline, FontStyle, Control)
DEFINE_PROPERTY(Run, Text, {})
DEFINE_PROPERTY(Hyperlink, Name, {})
DEFINE_PROPERTY(InlineUIContainer, Child, nullptr)

Run::Run(std::u16string text) {
    SetText(std::move(text));
}

// Set as an ordinary value of its own, so it reaches the nested inlines through InlineText unless
// they set another weight.
Bold::Bold() {
    SetFontWeight(FontWeight::Bold);
}

Italic::Italic() {
    SetFontStyle(FontStyle::Italic);
}

}  // namespace veltramond::platform
