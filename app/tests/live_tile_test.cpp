/*
 * Describes 4 to 19 documents as tile XML, reads that XML back and checks its three bindings: how
 * many lines each has, and for the last one also its template and closing line. The types are
 * registered and a view is in scope before any document is made.
 */
#include "app/core/services/known_file_types.h"
#include "app/core/services/live_tile_service.h"
#include "app/register_types.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_element.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

TEST(LiveTiles, ListAsManyDocumentsAsFit) {
    RegisterTypes();
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    KnownFileTypeService types;
    auto options = base::Make<EditorOptions>();
    // With 19 documents the last binding ends in "+ 2 more": 17 names, that line and one further
    // line make its 19.
    struct {
        size_t documents;
        const char16_t* largeTemplate;
        size_t lines[3];
        const char16_t* lastLine;
    } cases[] = {
        {4, u"TileSquare310x310Text01", {4, 4, 5}, u"\u2713 <a&b>"},
        {5, u"TileSquare310x310Text01", {4, 5, 6}, u"\u2713 <a&b>"},
        {10, u"TileSquare310x310Text02", {4, 8, 11}, u"\u2713 <a&b>"},
        {19, u"TileSquare310x310Text02", {4, 8, 19}, u"+ 2 more"},
    };
    for (const auto& [count, largeTemplate, lines, lastLine] : cases) {
        std::vector<base::Ref<Document>> documents;
        for (size_t i = 0; i < count; ++i) {
            documents.push_back(base::Make<Document>(Document::Settings{types.Text(), u"<a&b>", {}, options, {}}));
        }
        // The name holds <, & and >, so it comes back whole only if DescribeTile escapes it.
        auto tile = base::XmlElement::Read(base::ToUtf8(LiveTileService::DescribeTile(documents)));
        auto bindings = tile.Descendants({u"", u"binding"});
        ASSERT_EQ(bindings.size(), 3u);
        for (size_t i = 0; i < 3; ++i) EXPECT_EQ(bindings[i]->children.size(), lines[i]) << count << " " << i;
        EXPECT_EQ(bindings[2]->Attribute(u"template"), largeTemplate);
        EXPECT_EQ(bindings[2]->children.back().text, lastLine);
    }
    // No documents give an empty string, not a tile without lines.
    EXPECT_EQ(LiveTileService::DescribeTile({}), u"");
}

}  // namespace
}  // namespace veltramond::app
