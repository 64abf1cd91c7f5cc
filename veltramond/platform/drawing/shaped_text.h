#pragma once

#include <memory>
#include <string_view>
#include <vector>

class QFont;
class QString;
class QTextLayout;

namespace veltramond::platform {

/// Text in one font and one direction whose glyphs depend on their neighbours: joined, combined, kerned, or taken from
/// another font.
class ShapedText {
public:
    ShapedText(std::u16string_view text, const QFont& font, bool isRightToLeft);
    ~ShapedText();

    /// From the side where reading starts to the character's leading edge; that of the text's length is the whole width.
    double Offset(int index) const { return offsets[static_cast<size_t>(index)]; }
    /// Whether a caret may stand in front of the character, and not only of the group that it belongs to.
    bool IsGroupStart(int index) const { return isGroupStart[static_cast<size_t>(index)]; }

    /// For drawing: what holds the glyphs, and where some of them start in it.
    const QTextLayout& Layout() const { return *layout; }
    int PlaceInLayout(int index) const { return places.empty() ? index : places[static_cast<size_t>(index)]; }
    double LeftInLayout(int first, int last) const;
    double BaselineInLayout() const { return baseline; }

private:
    /// A mark that the font lacks would come from another one, and stand beside its letter. So a letter that exists with its
    /// mark is laid out as one character.
    QString ComposeMarks(std::u16string_view text);

    std::vector<int> places;  // of the text's units in the layout; empty when they are the same
    std::unique_ptr<QTextLayout> layout;
    bool isRightToLeft;
    double leadingEdge;
    double baseline;
    std::vector<float> offsets;
    std::vector<bool> isGroupStart;
};

}  // namespace veltramond::platform
