/*
 * Counts the modified documents for a badge on the program's icon and describes the open documents
 * as tile XML. Both read the workspace's collection through a reference, so it must outlive the
 * service, and the badge follows a change only when an update method is called. The XML grows from
 * the inside out: one line per document, the lines in one binding per tile shape, the bindings in
 * one visual.
 */
#include "app/core/services/live_tile_service.h"

#include "veltramond/base/number_text.h"
#include "veltramond/platform/native/launcher.h"

#include <algorithm>
#include <vector>

namespace veltramond::app {
namespace {

constexpr std::u16string_view DesktopFile = u"veltramond.desktop";

// Quotation marks are left as they are, so the result fits between tags but not into an attribute.
std::u16string Escape(std::u16string_view text) {
    std::u16string escaped;
    for (char16_t letter : text) {
        if (letter == u'&') {
            escaped += u"&amp;";
        } else if (letter == u'<') {
            escaped += u"&lt;";
        } else if (letter == u'>') {
            escaped += u"&gt;";
        } else {
            escaped += letter;
        }
    }
    return escaped;
}

std::u16string Line(size_t id, std::u16string_view text) {
    return u"<text id=\"" + base::ToText(static_cast<int64_t>(id)) + u"\">" + std::u16string(text) + u"</text>";
}

/// As many documents as fit. When there are more, the last line says how many.
std::u16string Lines(std::span<const base::Ref<Document>> documents, size_t limit, size_t firstId) {
    // The note about the rest takes a line itself, so one document fewer is shown: 6 documents
    // with a limit of 4 give three names and "+ 3 more", while exactly 4 give four names. The
    // limit must be at least 1, or the subtraction wraps around.
    size_t shown = documents.size() <= limit ? documents.size() : limit - 1;
    std::u16string lines;
    for (size_t i = 0; i < shown; ++i) {
        lines += Line(firstId + i, (documents[i]->IsModified() ? u"\u2717 " : u"\u2713 ") + Escape(documents[i]->Name()));
    }
    if (shown < documents.size()) {
        auto count = base::ToText(static_cast<int64_t>(documents.size() - shown));
        lines += Line(firstId + shown, u"+ " + count + u" more");
    }
    return lines;
}

std::u16string Binding(std::u16string_view shape, const std::u16string& lines) {
    return u"<binding template=\"" + std::u16string(shape) + u"\" branding=\"Logo\">" + lines + u"</binding>";
}

}  // namespace

std::u16string LiveTileService::DescribeTile(std::span<const base::Ref<Document>> documents) {
    if (documents.empty()) return {};
    size_t count = documents.size();
    // The template depends on the count: 4 documents still take TileWide310x150Text05, 5 take the
    // other one. In the largest shape the heading has id 1, so its documents begin at id 2.
    return u"<tile><visual version=\"2\">" + Binding(u"TileSquare150x150Text03", Lines(documents, 4, 1)) +
           Binding(count > 4 ? u"TileWide310x150Text06" : u"TileWide310x150Text05", Lines(documents, 8, 1)) +
           Binding(count > 9 ? u"TileSquare310x310Text02" : u"TileSquare310x310Text01",
                   Line(1, u"Veltramond") + Lines(documents, 18, 2)) +
           u"</visual></tile>";
}

std::u16string LiveTileService::Tile() const {
    // Copied because a span needs its elements side by side in memory.
    std::vector<base::Ref<Document>> all(documents.begin(), documents.end());
    return DescribeTile(all);
}

void LiveTileService::UpdateBadgeWithUnsavedDocumentCount() {
    auto isModified = [](const auto& document) { return document->IsModified(); };
    UpdateBadgeWithCount(static_cast<int>(std::ranges::count_if(documents, isModified)));
}

void LiveTileService::UpdateBadgeWithCount(int count) {
    count = std::clamp(count, 0, 100);
    // Stores the new count and compares it with the old one, so the launcher hears of changes
    // only. As the count is clamped first, going from 120 to 130 sends nothing.
    if (std::exchange(badge, count) != count) platform::Launcher::ShowCount(DesktopFile, count);
}

}  // namespace veltramond::app
