/*
 * Tests what tips show and when they open, stay and close. TextOf flattens an element to a string
 * with marks for bold text and pictures, and Said applies it to the open session of a kind, so
 * that expectations are plain strings. The first tests check markup and previews by themselves.
 * The later ones drive an editor with pointer, keys and commands through quick info and parameter
 * info, and at the end check that popups close together with their editor.
 */
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/platform/elements/image.h"
#include "veltramond/platform/elements/inlines.h"
#include "veltramond/platform/elements/rich_text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <gtest/gtest.h>
#include <thread>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

/// The text of an element, with <b> around what is bold and ◻ for an image.
std::u16string TextOf(const platform::FrameworkElement& element) {
    // A RichTextBlock passes this cast too. Another kind of element throws std::bad_cast here
    // instead of giving an empty text.
    auto& block = dynamic_cast<const platform::TextBlock&>(element);
    std::u16string text;
    std::function<void(const platform::InlineCollection&)> add = [&](const auto& inlines) {
        for (const auto& part : inlines) {
            if (auto run = base::As<platform::Run>(part)) text += run->Text();
            if (base::As<platform::LineBreak>(part)) text += u'\n';
            if (base::As<platform::InlineUIContainer>(part)) text += u'◻';
            // A Bold is a Span as well: its content is added by the recursion, between the two
            // tags. Other spans, such as italic ones, leave no trace.
            bool isBold = base::As<platform::Bold>(part) != nullptr;
            if (isBold) text += u"<b>";
            if (auto span = base::As<platform::Span>(part)) add(span->Inlines());
            if (isBold) text += u"</b>";
        }
    };
    if (auto* rich = dynamic_cast<const platform::RichTextBlock*>(&element)) {
        for (const auto& paragraph : const_cast<platform::RichTextBlock*>(rich)->Blocks()) add(paragraph->Inlines());
        return text;
    }
    return block.Text();
}

TEST(Tips, ShowMarkup) {
    struct {
        std::u16string markup;
        std::u16string shown;
    } cases[] = {
        {u"a <B>b<i>c</i></B> d", u"a <b>bc</b> d"},
        {u"<font color=\"red\">x</font><br/>&nbsp;&lt;&#233;&#x41;", u"x\n\u00A0<éA"},
        {u"<img src=\"RESOURCE:methodpublic\" align=\"AbsBottom\"/><img src=\"MethodPublic\"/><img src=\"resource:No\"/>",
         u"◻"},
        {TipMarkup::Picture(u"Error") + u"a", u"◻ a"},
        {u"&#55357;&#56832;", u"😀"},
        {u"<b>a</b>&#55357;&#65535;", u"<b>a</b>\xFFFD\xFFFD"},
        {HtmlContentProvider::Escape(u"a<b & \"😀\"\r\né"), u"a<b & \"😀\"\né"},
        // What is no markup is shown all the same.
        {u"if (a < b && c) <b>x", u"if (a < b && c) x"},
        {u"&copy; <b>x</i>", u"&copy; x"},
    };
    TypingFixture editor(u"|");
    // 55357 and 56832 are 0xD83D and 0xDE00, the two halves of a surrogate pair, and together give
    // U+1F600. A half without its partner becomes U+FFFD, as 65535 does.
    for (const auto& each : cases) EXPECT_EQ(TextOf(*HtmlContentProvider(each.markup).GetContent()), each.shown);
    // The pair is written as one number: 0x1F600 is 128512.
    EXPECT_EQ(HtmlContentProvider::Escape(u"😀"), u"&#128512;");

    auto block = base::As<platform::RichTextBlock>(
        HtmlContentProvider(
            u"<span style=\"font-size: 12px; font-weight:650; color:#ff0000; x; font-family: 'A b', c\">x</span>")
            .GetContent());
    auto root = base::As<platform::Span>(block->Blocks()[0]->Inlines()[0]);
    auto span = root->Inlines()[0];
    // The 12 is taken as points: 12 * 96 / 72 = 16.
    EXPECT_EQ(span->FontSize(), 16);
    // Of the list of fonts the first one is taken, without its quotes. The stray `x;` before it
    // does not stop the later entries.
    EXPECT_EQ(span->FontFamily().source, u"A b");
    EXPECT_NE(span->FontWeight(), platform::FontWeight::Bold);
    EXPECT_EQ(base::As<platform::SolidColorBrush>(span->Foreground())->Color(), Color::FromRgb(0xFF0000));
}

TEST(Tips, HavePicturesForTheTheme) {
    TypingFixture editor(u"|");
    auto root = Make<platform::ContentControl>();
    root->SetContent(Value(HtmlContentProvider(u"<img src=\"resource:MethodPublic\"/>").GetContent()));
    editor.host.SetContent(root);
    // The content stays the same while the theme changes, so the picture has to follow. It is
    // searched for again in each round, after the host has settled.
    for (auto [theme, set] : {std::pair(platform::ElementTheme::Dark, CommonImageSet::MetroDark),
                              std::pair(platform::ElementTheme::Light, CommonImageSet::MetroLight)}) {
        root->SetRequestedTheme(theme);
        editor.host.RunUntilIdle();
        auto image = platform::VisualTreeHelper::GetDescendant<platform::Image>(*root);
        ASSERT_TRUE(image);
        EXPECT_EQ(image->Source(), CommonImageSourceProvider(CommonImageKind::MethodPublic).GetImageSource(set));
    }
}

TEST(Tips, ShowTextThatLooksLikeMarkup) {
    TypingFixture editor(u"|");
    TipMarkup markup(nullptr);
    // Keyword, Remark and Documentation escape what they get, so `&lt;` is shown as those four
    // characters. Code takes markup, so Bold works inside it. Documentation starts a new line, but
    // adds nothing for an empty text.
    std::u16string tip = TipMarkup::Picture(u"ClassPublic") + markup.Keyword(u"a<b") + markup.Remark(u"&lt;") +
                         markup.Code(TipMarkup::Bold(u"\"c\"")) + markup.Documentation(u"</b>\né") +
                         markup.Documentation(u"");
    EXPECT_EQ(TextOf(*HtmlContentProvider(tip).GetContent()), u"◻ a<b&lt;<b>\"c\"</b>\n</b>\né");
}

TEST(Tips, PreviewPiecesOfADocument) {
    TypingFixture editor(u"    if (x) {\n\t    a<b;\n    }\n  y\nz|");
    const auto& snapshot = editor.View().CurrentSnapshot();
    auto range = [&](int start, int end) { return text::TextSnapshotRange(snapshot, start, end); };
    // Offset 4 is the `i` of `if` and 34 the end of the text. The first line's indentation of 4
    // columns is taken off the others: a tab and four spaces reach column 8 and leave four spaces,
    // while `y` has just two to lose.
    EXPECT_EQ(PlainTextContentProvider::FromSnapshotRange(range(4, 34), 25, 1000)->Text(), u"if (x) {\n    a<b;\n}\ny\nz");
    EXPECT_EQ(PlainTextContentProvider::FromSnapshotRange(range(4, 34), 2, 1000)->Text(), u"if (x) {\n    a<b;...");
    // With room for 4 characters `if (` remains; the dots are not counted.
    EXPECT_EQ(PlainTextContentProvider::FromSnapshotRange(range(4, 34), 25, 4)->Text(), u"if (...");
    auto html = HtmlContentProvider::FromSnapshotRange(nullptr, range(4, 34), 2, 1000);
    EXPECT_EQ(TextOf(*html->GetContent()), u"if (x) {\n    a<b;...");
}

/// What the tip of a kind says; nothing when there is none.
std::u16string Said(StepsFixture& editor, const VessimarSessionType& type) {
    auto session = base::As<TipSessionBase>(editor.Sessions().Find(type));
    return session ? TextOf(*session->Content().As<Ref<platform::FrameworkElement>>()) : u"";
}

TEST(QuickInfo, FollowsThePointer) {
    StepsFixture editor(u"group Kitchen {\n task Bake(dough) {\n  Bake(1) x|\n }\n}");
    auto said = [&] { return Said(editor, VessimarSessionTypes::QuickInfo); };
    editor.host.MovePointer(editor.PlaceOf(2, 3));
    EXPECT_EQ(said(), u"");
    editor.Rest();
    EXPECT_EQ(said(), u"Bake(dough)");
    auto tip = editor.Sessions().Find(VessimarSessionTypes::QuickInfo);
    // Still the same word, so the context is equal and the session remains the very same object.
    editor.host.MovePointer(editor.PlaceOf(2, 5));
    editor.Rest();
    EXPECT_EQ(editor.Sessions().Find(VessimarSessionTypes::QuickInfo), tip);
    editor.host.MovePointer(editor.PlaceOf(0, 2));
    EXPECT_EQ(said(), u"");
    // Nobody who types wants one over the text.
    editor.host.MovePointer(editor.PlaceOf(2, 3));
    editor.host.Type(u"y");
    editor.Rest();
    EXPECT_EQ(said(), u"");

    // One that was asked for by key stays where the pointer goes elsewhere, and goes with the Escape key.
    editor.SetText(u"group Kitchen {\n task Bake(dough) {\n  Ba|ke(1)\n }\n}");
    // The caret is inside Bake, and this time the tip is for the caret, not for the pointer.
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarQuickInfoSession());
    EXPECT_EQ(said(), u"Bake(dough)");
    editor.host.MovePointer(editor.PlaceOf(0, 4));
    editor.Rest();
    EXPECT_EQ(said(), u"Bake(dough)");
    editor.host.PressKey(VirtualKey::Right);
    EXPECT_EQ(said(), u"Bake(dough)");
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(said(), u"");
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarQuickInfoSession());
    // Takes the caret out of the word, which closes the tip.
    editor.host.PressKey(VirtualKey::Down);
    EXPECT_EQ(said(), u"");
    // It gives way to a list.
    editor.host.PressKey(VirtualKey::Up);
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarQuickInfoSession());
    EXPECT_EQ(said(), u"Bake(dough)");
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarCompletionSession());
    EXPECT_EQ(said(), u"");
}

TEST(QuickInfo, ExplainsMarksAndFolds) {
    StepsFixture editor(u"x\ngroup Kitchen {\n    task Bake() {\n    }\n}|");
    auto said = [&](int line, int character) {
        editor.host.MovePointer(editor.PlaceOf(line, character));
        editor.Rest(std::chrono::milliseconds(1000));
        return Said(editor, VessimarSessionTypes::QuickInfo);
    };
    EXPECT_EQ(said(0, 0), u"◻ Only a group can stand here.");
    EXPECT_EQ(said(1, 2), u"");
    // The regions may come from a worker.
    auto& outlining = *editor.Document().OutliningManager();
    auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    // Polls until the regions are there; RunUntilIdle lets this thread handle what has arrived.
    // The deadline keeps a failure from hanging the test: the last expectation then fails instead.
    while (outlining.GetStartingNodes(editor.View().CurrentSnapshot()->SnapshotRange()).empty() &&
           std::chrono::steady_clock::now() < deadline) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        editor.host.RunUntilIdle();
    }
    outlining.ToggleAllOutliningExpansion();
    editor.Rest();
    // The group is folded now, so its tip shows the whole hidden text over several lines.
    EXPECT_EQ(said(1, 1), u"group Kitchen {\n    task Bake() {\n    }\n}");
}

TEST(ParameterInfo, MarksAnotherParameterInEachSignature) {
    StepsFixture editor;
    auto said = [&] { return Said(editor, VessimarSessionTypes::ParameterInfo); };
    auto session = Make<ParameterInfoSession>();
    session->Items().Add(Make<SignatureItem>(Make<PlainTextContentProvider>(u"f()")));
    for (int shift : {0, 1}) {
        steps::Task task{.name = u"f", .parameters = {u"a", u"b"}};
        // The shift is the item's tag. MarkParameters reads it below as the index, so the same
        // task is marked at `a` for 0 and at `b` for 1.
        session->Items().Add(Make<SignatureItem>(Make<steps::TaskContent>(editor.View(), task), shift));
    }
    session->Open(editor.View(), text::TextRange(1));
    session->MarkParameters([](const SignatureItem& item) { return item.Tag().As<int>(); });
    EXPECT_EQ(said(), u"f()");
    session->SelectNext();
    EXPECT_EQ(said(), u"f(<b>a</b>, b)");
    session->SelectNext();
    EXPECT_EQ(said(), u"f(a, <b>b</b>)");
    session->MarkParameters([](const auto&) { return std::nullopt; });
    EXPECT_EQ(said(), u"f(a, b)");
}

TEST(ParameterInfo, MarksTheArgumentThatIsTyped) {
    StepsFixture editor;
    auto said = [&] { return Said(editor, VessimarSessionTypes::ParameterInfo); };
    editor.host.Type(u"Bake");
    editor.host.Type(u"(");
    EXPECT_EQ(said(), u"Bake(<b>dough</b>, minutes)\nBakes until it is brown.");
    editor.host.Type(u"1");
    // The comma raises the argument that FindCall counts from 0 to 1; going left of it brings back
    // 0.
    editor.host.Type(u",");
    EXPECT_EQ(said(), u"Bake(dough, <b>minutes</b>)\nBakes until it is brown.");
    editor.host.PressKey(VirtualKey::Left);
    EXPECT_EQ(said(), u"Bake(<b>dough</b>, minutes)\nBakes until it is brown.");
    editor.host.PressKey(VirtualKey::Right);
    // Reading back from the caret, FindCall now meets the `)` first, so there is no call and the
    // tip closes.
    editor.host.Type(u")");
    EXPECT_EQ(said(), u"");
    editor.host.PressKey(VirtualKey::Left);
    editor.host.PressKey(VirtualKey::Space, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    EXPECT_NE(said(), u"");
    // A list stands clear of it.
    auto tip = editor.Sessions().Find(VessimarSessionTypes::ParameterInfo);
    // The `b` starts a word, so the completion list opens while the parameter tip stays.
    editor.host.Type(u" b");
    editor.host.RunUntilIdle();
    ASSERT_TRUE(editor.Completion());
    EXPECT_FALSE(editor.Completion()->Bounds()->IntersectsWith(*tip->Bounds()));
    // Escape closes one popup at a time, the list before the tip.
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(tip->IsOpen());
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(tip->IsOpen());
}

TEST(ParameterInfo, StepsThroughSignatures) {
    TypingFixture editor(u"\nf(|\n");
    auto session = Make<ParameterInfoSession>();
    for (auto text : {u"f()", u"f(a)", u"f(a, b)"})
        session->Items().Add(Make<SignatureItem>(Make<PlainTextContentProvider>(text)));
    session->Open(editor.View(), text::TextRange(1));
    EXPECT_EQ(session->DisplaySelectedIndex(), 1);
    // Shown positions count from 1 to 3. Up from 1 goes round to 3, and Down from 3 goes round to
    // 1.
    int expected[] = {3, 2, 3, 1};
    VirtualKey keys[] = {VirtualKey::Up, VirtualKey::Up, VirtualKey::Down, VirtualKey::Down};
    for (int i = 0; i < 4; ++i) {
        editor.host.PressKey(keys[i]);
        EXPECT_EQ(session->DisplaySelectedIndex(), expected[i]);
    }
    EXPECT_TRUE(session->HasSelectionChanged());
    // With a single one, the keys are the editor's.
    session->Items().RemoveAt(2);
    session->Items().RemoveAt(1);
    editor.host.PressKey(VirtualKey::Up);
    EXPECT_EQ(editor.Text(), u"|\nf(\n");
    EXPECT_TRUE(session->IsOpen());
    editor.host.Click({400, 300});
    EXPECT_FALSE(session->IsOpen());
}

TEST(Popups, CloseWithTheirEditor) {
    StepsFixture editor;
    auto open = [&] {
        editor.corvanta->Focus(platform::FocusState::Keyboard);
        editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarCompletionSession());
        editor.host.RunUntilIdle();
        // In a lambda, ASSERT_EQ leaves the lambda and not the test, which goes on with the next
        // step.
        ASSERT_EQ(editor.Sessions().Count(), 1);
        EXPECT_EQ(editor.host.View().OpenPopups().size(), 1u);
    };
    auto expectClosed = [&] {
        EXPECT_EQ(editor.Sessions().Count(), 0);
        EXPECT_TRUE(editor.host.View().OpenPopups().empty());
    };
    open();
    editor.host.SetActive(false);
    expectClosed();
    editor.host.SetActive(true);
    open();
    // The 200 line ends give the wheel something to scroll.
    editor.SetText(u"|" + std::u16string(200, u'\n'));
    open();
    // The wheel acts where the pointer is, so that is placed first. One notch is 120, which makes
    // this twenty notches downwards.
    editor.host.MovePointer({400, 300});
    editor.host.Wheel(-120 * 20);
    expectClosed();
    open();
    // Kept because the document is taken away next. What Document() gives afterwards gets the
    // language back, so that completion is possible again.
    auto language = editor.Document().Language();
    editor.corvanta->SetDocument(nullptr);
    expectClosed();
    editor.Document().SetLanguage(language);
    open();
    editor.host.SetContent(nullptr);
    expectClosed();
}

}  // namespace
}  // namespace veltramond::editor
