// What markup of a program reaches in an editor.
#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::Binding;
using platform::PropertyPath;

TEST(Bindings, AStatusBarFollowsTheCaret) {
    TypingFixture editor(u"ab\ncd|");
    // The path starts at the editor control and not at a view, so it also goes through ActiveView.
    auto show = [&](std::u16string_view path) {
        auto block = Make<platform::TextBlock>();
        block->SetBinding(platform::TextBlock::TextProperty(),
                          Make<Binding>(Binding::Settings{.path = PropertyPath(path), .source = editor.corvanta}));
        return block;
    };
    auto line = show(u"ActiveView.Selection.CaretDisplayLine");
    auto column = show(u"ActiveView.Selection.CaretDisplayCharacterColumn");
    auto mode = show(u"ActiveView.Selection.Mode");
    EXPECT_EQ(line->Text() + u":" + column->Text() + u" " + mode->Text(), u"2:3 ContinuousStream");
    // The second position is where the caret ends up. The block runs upwards from {1, 0} to {0,
    // 1}, so the caret shows as 1:2. Nothing refreshes the blocks, so their texts have to follow
    // from change notifications.
    editor.SelectBlock({1, 0}, {0, 1});
    EXPECT_EQ(line->Text() + u":" + column->Text() + u" " + mode->Text(), u"1:2 Block");
}

TEST(Bindings, ABoxEditsAStyle) {
    auto style = Make<HighlightingStyle>();
    auto box = Make<platform::ToggleButton>();
    box->SetBinding(platform::ToggleButton::IsCheckedProperty(),
                    Make<Binding>(Binding::Settings{
                        .path = PropertyPath(u"Bold"), .source = style, .mode = platform::BindingMode::TwoWay}));
    // One change goes from the style to the button and one back. The second needs TwoWay.
    style->SetBold(true);
    EXPECT_EQ(box->IsChecked(), true);
    box->SetIsChecked(false);
    EXPECT_EQ(style->Bold(), false);
}

TEST(Bindings, RowsHaveTexts) {
    TypingFixture editor(u"|");
    // The last case reads the first entry of the undo stack, so something must have been typed
    // before the cases are built.
    editor.host.Type(u"x");
    auto registry = Make<HighlightingStyleRegistry>();
    registry->GetOrRegister(u"Word", u"Any word", Make<HighlightingStyle>());
    auto settings = Make<PrintSettings>();
    settings->documentTitle = u"Title";
    struct {
        Value source;
        std::u16string_view path;
        std::u16string text;
    } cases[] = {
        {Value(registry), u"ClassificationTypes[0].Description", u"Any word"},
        {Value(settings), u"DocumentTitle", u"Title"},
        {Value(Make<EditorSearchOptions>()), u"PatternProvider.Key", u"Normal"},
        {Value(editor.Document().UndoHistory().UndoStack().GetTextChange(0)), u"Description",
         editor.Document().UndoHistory().UndoStack().GetTextChange(0)->Description()},
    };
    // Paths are read directly here, without a binding or a target element, through an index, a
    // nested object and plain fields.
    for (const auto& each : cases)
        EXPECT_EQ(PropertyPath(each.path).Read(each.source), Value(each.text)) << base::ToUtf8(each.path);
}

}  // namespace
}  // namespace veltramond::editor
