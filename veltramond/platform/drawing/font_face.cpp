/*
 * Turns a font description into the Qt fonts, measures and glyph tables that drawing needs, and
 * keeps the results. FontFace::For is the way in: it builds one face for each distinct
 * description, and the constructor makes the fonts first, then the measures, then the test for a
 * grid of equal widths. Glyph pages and grid fonts for a scale are made when they are first asked
 * for. ScaledFont keeps a separate store that all fonts share.
 */
#include "veltramond/platform/drawing/font_face.h"

#include "veltramond/platform/drawing/grid_font.h"
#include "veltramond/platform/drawing/qt_values.h"
#include "veltramond/platform/native/desktop.h"

#include <QFont>
#include <QFontDatabase>
#include <QGlyphRun>
#include <QRawFont>
#include <QTextLayout>
#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <vector>

namespace veltramond::platform {

namespace {

struct FontHash {
    // Covers the same five fields that Font compares, so equal fonts land in the same bucket. A
    // field added to Font belongs here too.
    size_t operator()(const Font& font) const {
        size_t hash = std::hash<std::u16string>()(font.family.source);
        for (size_t part : {std::hash<double>()(font.size), static_cast<size_t>(font.weight),
                            static_cast<size_t>(font.style), static_cast<size_t>(font.stretch)}) {
            hash = hash * 31 + part;
        }
        return hash;
    }
};

// What a stand-in for a missing family must be like, as far as the name tells.
QFont::StyleHint StyleHintFor(const QString& family) {
    // Looks for a part of the name in any case: "Consolas" contains "consol" and so counts as
    // monospace.
    for (const char* word : {"mono", "consol", "courier", "code", "typewriter", "fixed", "terminal", "menlo", "monaco"}) {
        if (family.contains(QLatin1String(word), Qt::CaseInsensitive)) return QFont::Monospace;
    }
    return QFont::SansSerif;
}

QFont::Style SlantOf(FontStyle style) {
    switch (style) {
        case FontStyle::Oblique:
            return QFont::StyleOblique;
        case FontStyle::Italic:
            return QFont::StyleItalic;
        default:
            return QFont::StyleNormal;
    }
}

QFont MakeQtFont(const Font& font) {
    // Indexed by FontStretch, so the order must follow the enumeration: Undefined (0) and Normal
    // (5) both give 100, UltraExpanded (9) gives 200.
    static constexpr int StretchPercents[] = {100, 50, 62, 75, 87, 100, 112, 125, 150, 200};

    QFont result;
    // The interface font sets no family, which leaves Qt's default font in place.
    if (font.family != FontFamily::Interface) {
        QString family = ToQt(font.family.source);
        QFont::StyleHint kind = StyleHintFor(family);
        // Comes with the program, for code whose own font is missing.
        static const QString CodeStandIn = QStringLiteral("Hack");
        result.setFamilies(kind == QFont::Monospace ? QStringList{family, CodeStandIn} : QStringList{family});
        result.setStyleHint(kind);
    }
    // A point is 4/3 pixels on every screen (see Desktop), and may have fractions. Somebody may type any number.
    constexpr double Largest = 10'000;
    // Written so that zero, negative numbers and NaN all end at 1, since Qt wants a size above
    // zero. The default 13 becomes 9.75 points.
    result.setPointSizeF((font.size > 1 ? std::min(font.size, Largest) : 1) * 0.75);
    result.setWeight(static_cast<QFont::Weight>(font.weight));
    result.setStyle(SlantOf(font.style));
    result.setStretch(StretchPercents[static_cast<size_t>(font.stretch)]);
    // Horizontal strokes fall on whole pixels, while letters keep their shape and their distance. Coloured edges would not
    // survive on the transparent pictures that canvases keep.
    result.setHintingPreference(QFont::PreferVerticalHinting);
    result.setStyleStrategy(QFont::NoSubpixelAntialias);
    return result;
}

// Combining marks, joiners and whatever else changes with its neighbours is left to the shaper.
bool StandsAlone(char16_t character) {
    struct Range {
        char16_t first, last;
    };
    // The gaps matter: 0xAD is the soft hyphen, 0x483 to 0x489 are Cyrillic combining marks, and
    // 0x2028 to 0x202F hold separators and direction controls.
    static constexpr Range Ranges[] = {
        {0x20, 0x7E},     {0xA0, 0xAC},     {0xAE, 0x24F},    {0x370, 0x482},   {0x48A, 0x52F},
        {0x2010, 0x2027}, {0x2030, 0x205E}, {0x20A0, 0x20BF}, {0x2190, 0x23FF}, {0x2500, 0x25FF},
    };
    return std::ranges::any_of(Ranges, [&](Range range) { return character >= range.first && character <= range.last; });
}

}  // namespace

static std::vector<FontFamily> FindFamilies(bool areFixedWidth) {
    std::vector<FontFamily> families;
    for (const QString& name : QFontDatabase::families(QFontDatabase::Latin)) {
        if (QFontDatabase::isFixedPitch(name) != areFixedWidth || QFontDatabase::isPrivateFamily(name)) continue;
        // Where several makers have the same font, it is listed for each: "Nimbus Sans [urw]".
        FontFamily family{FromQt(name.section(QStringLiteral(" ["), 0, 0))};
        if (std::ranges::count(families, family) == 0) families.push_back(std::move(family));
    }
    return families;
}

std::vector<FontFamily> FontFamily::FixedWidthFamilies() {
    // Must come before the font database is asked, which needs Qt's application object.
    Desktop::Start();
    return FindFamilies(true);
}

std::vector<FontFamily> Desktop::FontFamilies() {
    auto families = FontFamily::FixedWidthFamilies();
    for (auto& family : FindFamilies(false)) families.push_back(std::move(family));
    return families;
}

const FontFace& FontFace::For(const Font& font) {
    // Never freed: Qt's fonts end before static objects do.
    static auto& faces = *new std::unordered_map<Font, std::unique_ptr<const FontFace>, FontHash>;
    // Adds an empty entry for a new font, filled right after. The face lives on the heap and is
    // never removed, so the reference stays good when the map grows.
    auto& face = faces[font];
    if (!face) face.reset(new FontFace(font));
    return *face;
}

FontFace::FontFace(const Font& wanted) : wanted(wanted) {
    Desktop::Start();
    font = std::make_unique<QFont>(MakeQtFont(wanted));
    gridFont = std::make_unique<QFont>(*font);
    glyphFont = std::make_unique<QRawFont>(QRawFont::fromFont(*font));

    baseline = std::round(glyphFont->ascent());
    // Up to a quarter of a pixel is dropped instead of costing a whole row: 15.2 gives 15, but
    // 15.3 gives 16.
    lineHeight = std::ceil(glyphFont->ascent() + glyphFont->descent() + glyphFont->leading() - 0.25);
    lineThickness = std::max(1.0, std::round(glyphFont->lineThickness()));
    underlineOffset = std::max(1.0, std::round(glyphFont->underlinePosition()));
    // Negative because it lies above the baseline, while the underline's offset is positive.
    strikethroughOffset = -std::round(glyphFont->xHeight() / 2);
    FindGrid();
    spaceWidth =
        gridWidth > 0 ? gridWidth : glyphFont->advancesForGlyphIndexes(glyphFont->glyphIndexesForString(" "))[0].x();
}

FontFace::~FontFace() = default;

void FontFace::FindGrid() {
    // Narrow and wide characters and the space must advance by exactly the same width, otherwise
    // the face gets no grid.
    auto advances = glyphFont->advancesForGlyphIndexes(glyphFont->glyphIndexesForString("i.MW "));
    double width = advances[0].x();
    if (width <= 0 || std::ranges::any_of(advances, [&](QPointF advance) { return advance.x() != width; })) return;

    // In tiny text, whole pixels would change the width too much.
    gridWidth = wanted.size < 8 ? width : std::round(width);
    // Spreads the rounding over the letters: a width of 7.8 becomes 8, with 0.2 added after each.
    // This precedes FindLigatures, which lays out text with this very font.
    gridFont->setLetterSpacing(QFont::AbsoluteSpacing, gridWidth - width);
    hasLigatures = FindLigatures();
}

// Shapes typical code sequences and compares the glyphs with those of the single characters. Any
// difference counts, also a text split into several runs because another font had to help out.
bool FontFace::FindLigatures() const {
    QString probe = "-> => != == === <= >= :: && || www fi ffl /* */";
    QTextLayout layout(probe, *gridFont);
    layout.beginLayout();
    layout.createLine();
    layout.endLayout();
    auto runs = layout.glyphRuns();
    return runs.size() != 1 || runs[0].glyphIndexes() != glyphFont->glyphIndexesForString(probe);
}

// The number is the character's high byte: 0x2190 is slot 0x90 of page 0x21. Slots stay 0 where
// the character needs the shaper or the font lacks it.
const FontFace::GlyphPage& FontFace::Page(int number) const {
    auto& page = pages[static_cast<size_t>(number)];
    if (!page) {
        page = std::make_unique<GlyphPage>();
        for (int low = 0; low < 256; ++low) {
            QChar character(number << 8 | low);
            // Qt reads this as the room for glyphs and overwrites it with the number found, so it
            // starts anew for each character.
            int count = 1;
            quint32 glyph = 0;
            if (StandsAlone(character.unicode()) && glyphFont->glyphIndexesForChars(&character, 1, &glyph, &count)) {
                (*page)[static_cast<size_t>(low)] = glyph;
            }
        }
    }
    return *page;
}

const GridFont& FontFace::GridFontAt(double scale) const {
    static constexpr size_t Capacity = 8;
    auto found = std::ranges::find(gridFonts, scale, &GridFont::Scale);
    if (found != gridFonts.end()) return **found;
    // Drops the one made first, even if it was just used. A reference from here therefore holds
    // only until the eighth new scale after it.
    if (gridFonts.size() == Capacity) gridFonts.erase(gridFonts.begin());
    return *gridFonts.emplace_back(std::make_unique<GridFont>(*glyphFont, scale));
}

// At scale 1 the result is the argument itself. Otherwise it points into the vector, so it holds
// only until a call adds another entry; copy the font to keep it longer.
const QRawFont& ScaledFont(const QRawFont& font, double scale) {
    if (scale == 1) return font;

    struct Entry {
        QRawFont original;
        double scale;
        QRawFont scaled;
    };
    static constexpr size_t Capacity = 64;
    static auto& entries = *new std::vector<Entry>;
    auto found =
        std::ranges::find_if(entries, [&](const Entry& entry) { return entry.scale == scale && entry.original == font; });
    if (found == entries.end()) {
        if (entries.size() == Capacity) entries.erase(entries.begin(), entries.begin() + Capacity / 2);
        QRawFont scaled = font;
        // The boxes for characters that no font has do not tell their size, but are as high as it.
        double size = font.pixelSize() > 0 ? font.pixelSize() : font.ascent();
        scaled.setPixelSize(size * scale);
        entries.push_back({font, scale, std::move(scaled)});
        // Adding may have moved the entries, so the earlier iterator is no longer usable.
        found = entries.end() - 1;
    }
    return found->scaled;
}

}  // namespace veltramond::platform
