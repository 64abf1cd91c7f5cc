#pragma once

#include <bitset>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace veltramond::ui {
class TextLayout;
}

namespace veltramond::editor {

class TextView;

/// Measures lines without looking at their words. Where every character is as wide as the next, whatever its style, a line
/// is known by its length and its tabs: all that look alike share one layout, until they are seen and need their colours.
/// Part of its view, which makes another one when a font or a style changes.
class LineShapes {
public:
    using Layout = std::shared_ptr<ui::TextLayout>;

    explicit LineShapes(TextView& view);

    /// What the layouts depend on, beside their text.
    struct Settings {
        int tabSize;
        bool isWrapping;
        double wrappingWidth;

        bool operator==(const Settings&) const = default;
    };
    /// Whether all characters are equally wide, and no style changes that.
    bool IsEven(std::u16string_view text) const;
    /// A layout of one row in which each character stands where it does in an even text. Null when that wraps: where rows
    /// end depends on the words. A new shape is laid out by the function.
    Layout Find(std::u16string text, const Settings& settings, const std::function<Layout(std::u16string)>& layOut);

private:
    /// From here on, characters may run to the left.
    static constexpr size_t CharacterCount = 0x590;

    std::bitset<CharacterCount> isOnGrid;
    Settings settings{};
    std::unordered_map<std::u16string, Layout> layouts;
};

}  // namespace veltramond::editor
