#pragma once

#include "app/ui/editor_page_view_model.h"
#include "base/text_comparison.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::app {

/// A row of the command palette: a choice, a hint, or the heading of the choices below it.
class PaletteItem : public base::Object {
    CLASS(PaletteItem, base::Object)
public:
    enum class Kind { Choice, Hint, Heading };

    PaletteItem(Kind kind, std::u16string name) : kind(kind), name(std::move(name)) {}

    const Kind kind;
    const std::u16string name;
    /// The parts of the name that the user typed, in their order and apart from each other.
    std::vector<base::TextMatch> matches;
    /// Keys, a folder, or what marks the current one.
    std::u16string description;
    /// The description belongs beside the name, and not at the far end.
    bool isDescriptionNear = false;

    /// What choosing does; nothing when that is impossible now.
    std::function<void()> run;
    /// Choosing goes on in the palette, with this text.
    std::optional<std::u16string> nextText;
    bool CanBeChosen() const { return run || nextText; }
};

/// What the command palette shows for a text. The items are for the page as it is now.
struct PaletteContent {
    /// In the first four modes the beginning of the text decides on the mode. The three others keep theirs.
    PaletteContent(EditorPageViewModel& page, PaletteMode mode, std::u16string_view typed);

    PaletteMode mode;
    /// What was typed, without what cannot stand there.
    std::u16string text;
    std::vector<base::Ref<PaletteItem>> items;
    /// What Enter chooses, or -1.
    int selectedIndex = -1;

    /// The text that leads to a mode.
    static std::u16string_view Prefix(PaletteMode mode);
    static std::u16string_view Placeholder(PaletteMode mode);
};

}  // namespace veltramond::app
