/*
 * Opens one kind of popup after another in an editor and saves a picture of each, in the light
 * theme and then in the dark. The checks only ask that each picture could be saved.
 */
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/tests/steps_fixture.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

/// All kinds of popups, for whoever looks at them.
TEST(Popups, AreDrawnInBothThemes) {
    for (auto theme : {platform::ElementTheme::Light, platform::ElementTheme::Dark}) {
        StepsFixture editor(StepsText, {760, 420});
        editor.corvanta->SetRequestedTheme(theme);
        std::string name = theme == platform::ElementTheme::Light ? "-light.png" : "-dark.png";
        auto save = [&](const char* kind) {
            // The rest comes before the picture, as a popup need not stand there right after the
            // input that asks for it.
            editor.Rest(std::chrono::milliseconds(600));
            EXPECT_TRUE(editor.host.SavePicture(testing::TempDir() + "popup-" + kind + name));
        };
        editor.host.Type(u"b");
        save("completion");
        editor.SetText(StepsText);
        editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarCompletionSession());
        save("suggestion");
        editor.SetText(StepsText);
        for (auto typed : {u"Bake", u"(", u"1", u", ", u"b"}) editor.host.Type(typed);
        save("parameters");
        editor.SetText(StepsText);
        editor.host.MovePointer(editor.PlaceOf(2, 11));
        save("tip");
        editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarInsertSnippetSession());
        editor.host.Type(u"t");
        save("snippets");
        // The text is not set anew here: Tab goes on from the snippet list pictured just before.
        editor.host.PressKey(platform::VirtualKey::Tab);
        save("fields");
    }
}

}  // namespace
}  // namespace veltramond::editor
