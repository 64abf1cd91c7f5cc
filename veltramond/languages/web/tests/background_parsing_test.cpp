/*
 * Stresses documents that are shared between threads. A dispatcher parses in the background, a
 * second thread folds and unfolds regions without pause, and the test's own thread makes and
 * destroys editors on the same document. The test passes if all of this ends without a crash and
 * nothing was logged.
 */
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/web/javascript/javascript_language.h"
#include "veltramond/languages/web/json/json_language.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace veltramond::languages {
namespace {

using text::parsing::AmbientParseRequestDispatcherProvider;

/// Parses on a thread of its own while it lives, as the program does.
struct BackgroundParsing {
    BackgroundParsing() {
        AmbientParseRequestDispatcherProvider::SetDispatcher(base::Make<text::parsing::ParseRequestDispatcher>());
    }
    // Without this, later tests in the same program would go on parsing in the background.
    ~BackgroundParsing() { AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr); }
};

/// Other threads tell of regions and mistakes at any time, also while an editor is being destroyed.
TEST(BackgroundParsing, EditorsMayEndWhileOthersTellOfTheirDocument) {
    editor::RegisterTypes();
    std::u16string logged;
    base::LogListener listener([&](const std::u16string& line) { logged += line + u"\n"; });
    platform::HeadlessHost host;  // its clock is the parser's, too
    // Made after the host and so destroyed before it, while the clock is still there.
    BackgroundParsing parsing;
    // Each text has nested regions and one mistake, so both kinds of news reach the editors.
    struct {
        base::Ref<text::SyntaxLanguage> language;
        std::u16string_view text;
    } cases[] = {
        {base::Make<javascript::JavaScriptSyntaxLanguage>(), u"function a() {\n  if (b) {\n    c(;\n  }\n}\n"},
        {base::Make<json::JsonSyntaxLanguage>(), u"[\n  {\n    \"a\": [\n      1 2\n    ]\n  }\n]\n"},
        {base::Make<xml::XmlSyntaxLanguage>(), u"<a>\n  <b>\n    <c d=>\n  </b>\n</a>\n"},
    };
    for (const auto& [language, text] : cases) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetLanguage(language);
        // Declared after the document, so it is stopped and joined before this reference to the
        // document goes.
        std::jthread folding([&](const std::stop_token& token) {
            while (!token.stop_requested()) {
                document->OutliningManager()->ToggleAllOutliningExpansion();
                std::this_thread::sleep_for(std::chrono::microseconds(20));  // others want the regions, too
            }
        });
        // Each round ends with its window and editor being destroyed while the document lives on
        // and the other thread keeps folding.
        for (int i = 0; i < 10; ++i) {
            platform::HeadlessHost window;
            platform::ViewContext::Scope scope(window.View());
            auto corvanta = base::Make<editor::Corvanta>();
            corvanta->SetDocument(document);
            corvanta->SetIsOutliningMarginVisible(true);
            // Sets the text anew in each round, which gives the parser fresh work.
            document->SetText(text);
            window.Window().SetContent(std::move(corvanta));
            window.RunTurn();  // there is always more to do
        }
    }
    EXPECT_EQ(base::ToUtf8(logged), "");
}

}  // namespace
}  // namespace veltramond::languages
