/*
 * Makes the editor's classes known to the type descriptions and the theme. RegisterTypes may be
 * called any number of times; its first call runs RegisterAll, which registers the ui library
 * before the editor's own classes and adds the theme library last.
 */
#include "editor/register_types.h"

#include "base/description.h"
#include "editor/view/corvanta.h"
#include "editor/view/editor_view_host.h"
#include "editor/view/margins/editor_line_number_margin.h"
#include "editor/view/margins/editor_ruler_margin.h"
#include "editor/view/margins/editor_selection_margin.h"
#include "editor/view/margins/editor_word_wrap_glyph_margin.h"
#include "editor/view/text_style_preview.h"
#include "platform/markup/theme.h"
#include "ui/register_types.h"

namespace veltramond::editor {
namespace {

constexpr std::u16string_view Library = u"editor";

// The fold over the comma operator goes from left to right, so the classes are described in the
// order of the list.
template <class... Classes>
void DescribeAll() {
    (base::Describe<Classes>(Library).Maker(), ...);
}

/// Classes whose objects others make: they only have styles.
template <class... Classes>
void RegisterAllTypes() {
    (base::RegisterType(Library, Classes::StaticType()), ...);
}

bool RegisterAll() {
    ui::RegisterTypes();
    DescribeAll<Corvanta, EditorViewHost, EditorViewSplitter, ScrollBarSplitter, ScrollBarTray, ScrollBarBlock,
                TextStylePreview>();
    RegisterAllTypes<EditorView, EditorViewMargin, EditorLineNumberMargin, EditorRulerMargin, EditorSelectionMargin,
                     EditorWordWrapGlyphMargin>();
    platform::Theme::AddLibrary("editor");
    return true;
}

}  // namespace

void RegisterTypes() {
    // A local static is initialised by the first call alone, and threads that arrive meanwhile
    // wait for it, so nothing is registered twice.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::editor
