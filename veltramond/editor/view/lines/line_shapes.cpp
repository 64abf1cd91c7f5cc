/*
 * Finds the characters that are equally wide in the fonts that styles can lead to, and shares
 * layouts between lines of one shape. The constructor fills the table of characters once; IsEven
 * reads it, and Find keeps a map from shape to layout. IsEven has to be asked first, as Find
 * replaces characters without a check.
 */
#include "veltramond/editor/view/lines/line_shapes.h"

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/platform/drawing/font_face.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <vector>

namespace veltramond::editor {

using platform::Font;
using platform::FontFace;

/// All fonts that styles can make of the view's own, one on top of the other. None unless they share a grid.
static std::vector<const FontFace*> FindFaces(TextView& view) {
    std::vector<const FontFace*> faces{&FontFace::For(view.DefaultFont())};
    const FontFace& plain = *faces.front();
    bool areAlike = plain.GridWidth() > 0 && !plain.HasLigatures();
    // The count is taken first, so that a change is not applied to what it has just added. Bold
    // and then italic turn one face into four: plain, bold, italic and both.
    auto vary = [&](const auto& change) {
        for (size_t i = 0, count = faces.size(); i < count && areAlike; ++i) {
            Font font = faces[i]->Wanted();
            change(font);
            const FontFace& face = FontFace::For(font);
            if (std::ranges::find(faces, &face) != faces.end()) continue;
            faces.push_back(&face);
            areAlike = face.GridWidth() == plain.GridWidth() && face.LineHeight() == plain.LineHeight() &&
                       face.Baseline() == plain.Baseline() && !face.HasLigatures();
        }
    };
    auto registry = view.HighlightingStyleRegistry();
    if (!registry) return {};
    for (const auto& [type, style] : registry->Entries()) {
        if (auto isBold = style->Bold())
            vary([&](Font& font) { font.weight = *isBold ? platform::FontWeight::Bold : platform::FontWeight::Normal; });
        if (auto isItalic = style->Italic())
            vary([&](Font& font) { font.style = *isItalic ? platform::FontStyle::Italic : platform::FontStyle::Normal; });
        if (style->FontFamilyName() && !style->FontFamilyName()->empty())
            vary([&](Font& font) { font.family = {*style->FontFamilyName()}; });
        if (style->FontSize() > 0) vary([&](Font& font) { font.size = style->FontSize(); });
    }
    return areAlike ? faces : std::vector<const FontFace*>();
}

LineShapes::LineShapes(TextView& view) {
    auto faces = FindFaces(view);
    // The table then stays empty and IsEven is false. Without this return, all_of on an empty list
    // would mark every character.
    if (faces.empty()) return;
    for (size_t character = 0; character < CharacterCount; ++character) {
        isOnGrid[character] = std::ranges::all_of(
            faces, [&](const FontFace* face) { return face->GridGlyph(static_cast<char16_t>(character)) != 0; });
    }
}

/// What shapes are made of, beside tabs and line breaks.
static constexpr char16_t AnyCharacter = u'a';

static bool IsTabOrLineBreak(char16_t character) {
    return character == u'\t' || character == u'\n';
}

// The character that shapes are made of must be on the grid too. The comparison comes before the
// lookup, as the table ends at CharacterCount.
bool LineShapes::IsEven(std::u16string_view text) const {
    return isOnGrid[AnyCharacter] && std::ranges::all_of(text, [this](char16_t character) {
               return IsTabOrLineBreak(character) || (character < CharacterCount && isOnGrid[character]);
           });
}

LineShapes::Layout LineShapes::Find(std::u16string text, const Settings& newSettings,
                                    const std::function<Layout(std::u16string)>& layOut) {
    // "if", a tab and "x" become "aa", a tab and "a", the same shape as "do", a tab and "y".
    std::ranges::replace_if(text, std::not_fn(IsTabOrLineBreak), AnyCharacter);
    constexpr size_t MostLayouts = 1000;
    // At the limit all layouts go, even if this text is among them.
    if (settings != newSettings || layouts.size() == MostLayouts) layouts.clear();
    settings = newSettings;
    Layout& layout = layouts[text];
    // The function must return a layout, and must not call Find, which could clear the map under
    // this reference. A wrapped layout is kept too, so asking again costs no new one.
    if (!layout) layout = layOut(text);
    return layout->Lines().size() == 1 ? layout : nullptr;
}

}  // namespace veltramond::editor
