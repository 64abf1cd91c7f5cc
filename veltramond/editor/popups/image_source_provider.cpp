/*
 * Draws the small symbols for members, types and messages from path data, and hands them out as
 * image sources. A CommonImageSourceProvider turns a background hint into an image set, then looks
 * in a shared cache, where MakeImage fills a gap. MakeImage splits the name of a kind into a
 * drawing and an access level, and SymbolImage paints both in colours of the light or the dark
 * theme. Providers and images are kept in static maps, so repeated requests for a kind give the
 * same objects.
 */
#include "veltramond/editor/popups/image_source_provider.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>

namespace veltramond::editor {
namespace {

/// One drawing on a grid of 16 by 16: lines, filled parts, and what colours them.
struct SymbolDrawing {
    // The name of a CommonImageKind member without its access ending. MakeImage finds the drawing
    // by it.
    std::u16string_view name;
    // Path data that is stroked, not filled, with round ends and joins.
    std::u16string_view lines;
    // Path data for solid parts such as dots; empty where the symbol is made of lines alone.
    std::u16string_view fill;
    // A key in the theme and not a colour, so that one drawing serves both the light and the dark
    // theme.
    std::u16string_view brush;
};

// Every kind needs an entry here under its name without the access ending, because MakeImage uses
// the search result directly. Very short lines are dots: "M3.5 4.5h.01" has almost no length, but
// its round ends show as a spot as wide as the pen.
constexpr SymbolDrawing Drawings[] = {
    {u"Assembly", u"M2.5 5 8 2.5 13.5 5 8 7.5zM2.5 8 8 10.5 13.5 8M2.5 11 8 13.5 13.5 11", u"", u"SecondaryTextBrush"},
    {u"Class", u"M3.5 2.5h9a1 1 0 0 1 1 1v9a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-9a1 1 0 0 1 1-1zM2.5 6.5h11", u"",
     u"SymbolTypeBrush"},
    {u"CodeSnippet",
     u"M3.5 2.5h9a1 1 0 0 1 1 1v6M2.5 9.5v-6a1 1 0 0 1 1-1M2.5 13.5h1.5M7.25 13.5h1.5M12 13.5h1.5M5.5 6h5M5.5 9h3", u"",
     u"SecondaryTextBrush"},
    {u"Constant", u"M3.5 3.5h9a1 1 0 0 1 1 1v7a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-7a1 1 0 0 1 1-1zM5.5 6.5h5M5.5 9.5h5", u"",
     u"SymbolDataBrush"},
    {u"Delegate", u"M8.5 13.5h-5a1 1 0 0 1-1-1v-9a1 1 0 0 1 1-1h9a1 1 0 0 1 1 1v3M2.5 6.5h11M7.5 10h6M11.5 8l2 2-2 2", u"",
     u"SymbolTypeBrush"},
    {u"EnumerationItem", u"M6.5 8h7M3.5 4.5h.01M3.5 11.5h.01", u"M2.25 8a1.25 1.25 0 1 0 2.5 0a1.25 1.25 0 1 0 -2.5 0z",
     u"SymbolDataBrush"},
    {u"Enumeration", u"M6.5 4.5h7M6.5 8h7M6.5 11.5h7",
     u"M2.5 4.5a1 1 0 1 0 2 0a1 1 0 1 0 -2 0zM2.5 8a1 1 0 1 0 2 0a1 1 0 1 0 -2 0zM2.5 11.5a1 1 0 1 0 2 0a1 1 0 1 0 -2 0z",
     u"SymbolTypeBrush"},
    {u"Event", u"M9 2.25 3.75 9H7.5l-.75 4.75L12.25 7H8.5z", u"", u"SymbolMethodBrush"},
    {u"ExtensionMethod", u"M8 13.75 3 11V5l5-2.75L13 5v2M3 5l5 2.75L13 5M8 7.75v6M11.5 9v4.5M9.75 11.75l1.75 1.75 1.75-1.75",
     u"", u"SymbolMethodBrush"},
    {u"Field", u"M3.5 4.5h9a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1z", u"", u"SymbolDataBrush"},
    {u"FolderClosed", u"M2.5 4.5a1 1 0 0 1 1-1h2.8l1.5 1.5h4.7a1 1 0 0 1 1 1v5.5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1z", u"",
     u"SecondaryTextBrush"},
    {u"GenericArgument", u"M5 4 2 8l3 4M11 4l3 4-3 4M6.5 6h3M8 6v4.25", u"", u"SymbolTypeBrush"},
    {u"Interface", u"M9 8a3.25 3.25 0 1 1-6.5 0A3.25 3.25 0 0 1 9 8zM9 8h4.5M13.5 5.5v5", u"", u"SymbolTypeBrush"},
    {u"Keyword", u"M5 7v5M12 4.5h-.75a1.75 1.75 0 0 0-1.75 1.75V12M7.75 7.5h3.75",
     u"M4.15 4.4a0.85 0.85 0 1 0 1.7 0a0.85 0.85 0 1 0 -1.7 0z", u"SecondaryTextBrush"},
    {u"Method", u"M8 2.25l5 2.75v6L8 13.75 3 11V5zM3 5l5 2.75L13 5M8 7.75v6", u"", u"SymbolMethodBrush"},
    {u"Namespace",
     u"M6 2.5H5.5a1.5 1.5 0 0 0-1.5 1.5v2.5A1.5 1.5 0 0 1 2.5 8 1.5 1.5 0 0 1 4 9.5V12a1.5 1.5 0 0 0 1.5 1.5H6M10 "
     u"2.5h.5A1.5 1.5 0 0 1 12 4v2.5A1.5 1.5 0 0 0 13.5 8 1.5 1.5 0 0 0 12 9.5V12a1.5 1.5 0 0 1-1.5 1.5H10",
     u"", u"SecondaryTextBrush"},
    {u"Operator", u"M2.5 5h5M5 2.5v5M8.5 11h5M12.5 3 3.5 13", u"", u"SecondaryTextBrush"},
    {u"Parameter", u"M5.5 2.5C3.2 5.5 3.2 10.5 5.5 13.5M10.5 2.5c2.3 3 2.3 8 0 11",
     u"M6.75 8a1.25 1.25 0 1 0 2.5 0a1.25 1.25 0 1 0 -2.5 0z", u"SymbolDataBrush"},
    {u"Property", u"M3.5 4.5h9a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1zM5.5 8h5", u"",
     u"SymbolDataBrush"},
    {u"StandardModule", u"M5.5 2.5h5M5.5 13.5h5M3.5 4.5h9a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1z",
     u"", u"SymbolTypeBrush"},
    {u"Structure", u"M3.5 2.5h9a1 1 0 0 1 1 1v9a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-9a1 1 0 0 1 1-1zM2.5 6.5h11M8 6.5v7", u"",
     u"SymbolTypeBrush"},
    {u"XmlAttribute", u"M6 6v4.5M6 8.25a1.9 2.25 0 1 1-3.8 0 1.9 2.25 0 0 1 3.8 0zM9 7h5M9 9.5h5", u"", u"SymbolDataBrush"},
    {u"XmlCDataSection", u"M5.5 3.5h-3v9h3M10.5 3.5h3v9h-3M6 6.5h4M6 9.5h4", u"", u"SecondaryTextBrush"},
    {u"XmlComment", u"M5 4.5 1.75 8 5 11.5M11 4.5 14.25 8 11 11.5M6.5 8h3", u"", u"SecondaryTextBrush"},
    {u"XmlDeclaration", u"M5 4.5 1.75 8 5 11.5M11 4.5 14.25 8 11 11.5M6.75 6.5a1.25 1.25 0 1 1 1.9 1c-.4.25-.65.45-.65.9",
     u"M7.3 10.3a0.7 0.7 0 1 0 1.4 0a0.7 0.7 0 1 0 -1.4 0z", u"SecondaryTextBrush"},
    {u"XmlProcessingInstruction", u"M5 4.5 1.75 8 5 11.5M11 4.5 14.25 8 11 11.5M8 6v2.5",
     u"M7.3 10.4a0.7 0.7 0 1 0 1.4 0a0.7 0.7 0 1 0 -1.4 0z", u"SecondaryTextBrush"},
    {u"XmlTag", u"M5 4.5 1.75 8 5 11.5M11 4.5 14.25 8 11 11.5M9.25 3.5l-2.5 9", u"", u"SymbolTypeBrush"},
    {u"Warning", u"M7.1 3.2a1 1 0 0 1 1.8 0l4.7 8.8a1 1 0 0 1-.9 1.5H3.3a1 1 0 0 1-.9-1.5zM8 6.5v3",
     u"M7.2 11.4a0.8 0.8 0 1 0 1.6 0a0.8 0.8 0 1 0 -1.6 0z", u"WarningBrush"},
    {u"Error", u"M13.5 8a5.5 5.5 0 1 1-11 0 5.5 5.5 0 0 1 11 0zM6 6l4 4M10 6l-4 4", u"", u"ErrorBrush"},
};

// None also stands for public symbols, which carry no mark.
enum class Access { None, Private, Internal, Protected };

Color FindColor(std::u16string_view brushKey, platform::ElementTheme theme) {
    auto brush = platform::Theme::Find(Value(brushKey), theme);
    auto* solid = brush ? base::As<platform::SolidColorBrush>(brush->Object().get()) : nullptr;
    // A missing key, or a brush that is not one solid colour, gives a medium grey, so the symbol
    // still shows.
    return solid ? solid->Color() : Color::FromRgb(0x808080);
}

/// The drawing of a symbol, with a small mark for who may use it.
class SymbolImage final : public platform::ImageSource {
    CLASS(SymbolImage, platform::ImageSource)
public:
    // Paths are parsed and colours looked up once, here. Draw only reads the results, so one image
    // can be drawn in many places; another theme takes another object.
    SymbolImage(const SymbolDrawing& drawing, Access access, platform::ElementTheme theme)
        : lines(Outline(drawing.lines)),
          fill(Outline(drawing.fill)),
          access(access),
          color(FindColor(drawing.brush, theme)),
          markColor(FindColor(u"TextBrush", theme)) {}

    platform::Size Size() const override { return {16, 16}; }

    void Draw(platform::DrawingSession& session, Point position) const override {
        {
            constexpr double MarkStart = 9;  // the drawing ends there, so that the mark stands by itself
            // Without a mark, the first rectangle covers the whole grid. With one, the two form an
            // L: 16 by 9 at the top and 9 by 7 below it on the left, which leaves a 7 by 7 corner
            // free at the lower right.
            double end = access == Access::None ? 16 : MarkStart;
            Rect above(position.x, position.y, 16, end);
            Rect left(position.x, position.y + MarkStart, end, 16 - MarkStart);
            platform::CanvasGeometry parts[] = {platform::CanvasGeometry::Rectangle(above),
                                                platform::CanvasGeometry::Rectangle(left)};
            // Nonzero matters when there is no mark: the rectangles then overlap in the lower
            // part, and a rule that alternates would cut a hole there. The layer lasts to the end
            // of this block, so the mark drawn after it is not clipped.
            auto clip = session.CreateLayer(1, platform::CanvasGeometry::Group(parts, platform::FillRule::Nonzero));
            session.DrawGeometry(lines, position, color, 1.25,
                                 {.lineCap = platform::PenLineCap::Round, .lineJoin = platform::PenLineJoin::Round});
            session.FillGeometry(fill, position, color);
        }
        if (access == Access::None) return;
        // From 10.5 to 14.5 in both directions, inside the free corner that begins at 9.
        Rect mark(position.x + 10.5, position.y + 10.5, 4, 4);
        session.DrawRectangle(mark, markColor);
        // Private is a full square, protected has its lower half filled, and internal is the bare
        // outline.
        if (access == Access::Private) session.FillRectangle(mark, markColor);
        if (access == Access::Protected) session.FillRectangle({mark.x, mark.y + 2, 4, 2}, markColor);
    }

private:
    static platform::CanvasGeometry Outline(std::u16string_view path) {
        // Many drawings have no filled parts. Their empty path is not parsed but becomes an empty
        // geometry.
        return path.empty() ? platform::CanvasGeometry() : platform::Geometry::Parse(path)->Outline();
    }

    platform::CanvasGeometry lines;
    platform::CanvasGeometry fill;
    Access access;
    Color color;
    Color markColor;
};

Ref<platform::ImageSource> MakeImage(CommonImageKind kind, platform::ElementTheme theme) {
    std::u16string name = base::TypeOf<CommonImageKind>().FormatMember(static_cast<int64_t>(kind));
    constexpr std::pair<std::u16string_view, Access> Endings[] = {{u"Private", Access::Private},
                                                                  {u"Internal", Access::Internal},
                                                                  {u"Protected", Access::Protected},
                                                                  {u"Public", Access::None}};
    // "MethodPrivate" is split into the drawing "Method" and a private mark. "MethodPublic" loses
    // its ending too but gets no mark, and a name such as "Warning" has no ending and stays whole.
    auto ending = std::ranges::find_if(Endings, [&](const auto& each) { return name.ends_with(each.first); });
    Access access = ending == std::end(Endings) ? Access::None : ending->second;
    if (ending != std::end(Endings)) name.resize(name.size() - ending->first.size());
    // The name must be cut before this search, as the table knows only names without endings.
    return Make<SymbolImage>(*std::ranges::find(Drawings, name, &SymbolDrawing::name), access, theme);
}

}  // namespace

const Ref<IImageSourceProvider>& CommonImageSourceProvider::Of(CommonImageKind imageKind) {
    static std::map<CommonImageKind, Ref<IImageSourceProvider>> providers;
    // Makes an empty entry for a new kind, which the next line fills. Entries of a std::map do not
    // move when others are added, so the returned reference stays good.
    auto& provider = providers[imageKind];
    if (!provider) provider = Make<CommonImageSourceProvider>(imageKind);
    return provider;
}

Ref<platform::ImageSource> CommonImageSourceProvider::GetImageSource(std::optional<Color> backgroundColorHint) {
    CommonImageSet imageSet = defaultImageSet;
    // The classic set ignores the hint. Otherwise a light background selects MetroLight and a dark
    // one MetroDark; without a hint, the default set stays as it is.
    if (imageSet != CommonImageSet::Classic && backgroundColorHint) {
        imageSet = ui::UIColor(*backgroundColorHint).IsLight() ? CommonImageSet::MetroLight : CommonImageSet::MetroDark;
    }
    return GetImageSource(imageSet);
}

Ref<platform::ImageSource> CommonImageSourceProvider::GetImageSource(CommonImageSet imageSet) const {
    // The key holds only whether the image is dark, so Classic and MetroLight share one. The
    // colours are those that the theme gave at the first request.
    static std::map<std::pair<CommonImageKind, bool>, Ref<platform::ImageSource>> images;
    bool isDark = imageSet == CommonImageSet::MetroDark;
    auto& image = images[{imageKind, isDark}];
    if (!image) image = MakeImage(imageKind, isDark ? platform::ElementTheme::Dark : platform::ElementTheme::Light);
    return image;
}

}  // namespace veltramond::editor
