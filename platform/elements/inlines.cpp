/*
 * Carries changes of inlines to the text that shows them. A collection shares its callback with
 * its parts, which hold it weakly, so a part may outlive the collection and then tells nobody.
 */
#include "platform/elements/inlines.h"

#include "platform/drawing/brush.h"
#include "platform/elements/control.h"

namespace veltramond::platform {

DEFINE_SHARED_PROPERTY(Inline, Foreground, Control)
DEFINE_SHARED_PROPERTY(Inline, FontFamily, Control)
DEFINE_SHARED_PROPERTY(Inline, FontSize, Control)
DEFINE_SHARED_PROPERTY(Inline, FontWeight, Control)
DEFINE_SHARED_PROPERTY(Inline, FontStyle, Control)
DEFINE_PROPERTY(Run, Text, {})
DEFINE_PROPERTY(Hyperlink, Name, {})
DEFINE_PROPERTY(InlineUIContainer, Child, nullptr)

void Inline::OnPropertyChanged(const PropertyChange& change) {
    DependencyObject::OnPropertyChanged(change);
    TellOwner();
}

void Inline::TellOwner() const {
    if (auto changed = ownerChanged.lock()) (*changed)();
}

// The base receives its callback before the member exists, so it must not call it while being
// constructed. The callback holds this, which ties it to the collection's address.
InlineCollection::InlineCollection(std::function<void()> changed)
    : OwnedCollection([this] { Adopt(); }), changed(std::make_shared<const std::function<void()>>(std::move(changed))) {}

void InlineCollection::Adopt() {
    // Parts are linked before the owner hears of the change; the function must not be empty, since
    // it is called unchecked.
    for (const auto& part : *this) part->ownerChanged = changed;
    (*changed)();
}

Run::Run(std::u16string text) {
    SetText(std::move(text));
}

Bold::Bold() {
    SetFontWeight(FontWeight::Bold);
}

Italic::Italic() {
    SetFontStyle(FontStyle::Italic);
}

}  // namespace veltramond::platform
