/*
 * Checks what a Corvanta does as its document is exchanged, bound, styled and edited, and which
 * events it raises in which order. The pattern is to subscribe, write down what is heard, make the
 * change and compare. Work that is put off, such as layout, news from another thread or the slow
 * updates, is brought on with RunUntilIdle or Advance. Two tests drop the last reference they hold
 * and see through a WeakRef that the control is really gone.
 */
#include "veltramond/base/log.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/parsing/parse_data.h"

#include <gtest/gtest.h>
#include <thread>

namespace veltramond::editor {
namespace {

using text::TextChangeTypes;

TEST(ControlDocument, IsExchangedAtOnce) {
    TypingFixture editor(u"old|");
    auto former = editor.corvanta->Document();
    auto next = Make<EditorDocument>();
    next->SetText(u"new text");
    next->SetIsReadOnly(true);
    std::vector<std::u16string> heard;
    auto documents = editor.corvanta->DocumentChanged().Subscribe(
        [&](auto&, const EditorDocumentChangedEventArgs& arguments) { heard.push_back(arguments.newValue->Text()); });
    auto texts = editor.corvanta->DocumentTextChanged().Subscribe(
        [&](auto&, auto& arguments) { heard.push_back(arguments.newSnapshot->Text()); });
    editor.corvanta->SetDocument(next);
    // Setting the same document again is no change, so new text is heard only once.
    editor.corvanta->SetDocument(next);
    EXPECT_TRUE(editor.corvanta->IsDocumentReadOnly());
    EXPECT_EQ(editor.View().CurrentSnapshot(), next->CurrentSnapshot());
    EXPECT_EQ(editor.Selection().CaretOffset(), 0);

    former->SetText(u"nobody listens");
    // Read-only does not hold back a change made by the program. The new document is heard, the
    // former one no longer.
    next->InsertText(TextChangeTypes::Typing, 0, u"a ");
    // Null puts an empty document in place, so the listener can still dereference newValue, and
    // the read-only state goes with the old one.
    editor.corvanta->SetDocument(nullptr);
    EXPECT_EQ(heard, (std::vector<std::u16string>{u"new text", u"a new text", u""}));
    EXPECT_FALSE(editor.corvanta->IsDocumentReadOnly());
}

TEST(ControlDocument, IsNeverMissing) {
    TypingFixture editor(u"source|");
    auto follower = Make<Corvanta>();
    follower->SetBinding(Corvanta::DocumentProperty(),
                         Make<platform::Binding>(
                             platform::Binding::Settings{.path = Corvanta::DocumentProperty(), .source = editor.corvanta}));
    EXPECT_EQ(follower->Document()->Text(), u"source");
    // Null given through the property also turns into an empty document, so the follower has a
    // document to show here too.
    editor.corvanta->SetValue(Corvanta::DocumentProperty(), nullptr);
    EXPECT_EQ(follower->Document()->Text(), u"");
    auto next = Make<EditorDocument>();
    editor.corvanta->SetDocument(next);
    EXPECT_EQ(follower->Document(), next);
}

/// What the control makes of a value is no reason to change it.
TEST(ControlDocument, ShowingATextLeavesItsSourceAlone) {
    TypingFixture editor(u"");
    auto source = Make<Corvanta>();
    source->SetIsTextDataBindingEnabled(true);
    auto bind = [&] {
        editor.corvanta->SetBinding(
            Corvanta::TextProperty(),
            Make<platform::Binding>(platform::Binding::Settings{
                .path = Corvanta::TextProperty(), .source = source, .mode = platform::BindingMode::TwoWay}));
    };
    // Without this, typed text does not get back to the source, as
    // TellsOfABindingThatLosesWhatIsTyped shows.
    editor.corvanta->SetIsTextDataBindingEnabled(true);
    editor.corvanta->SetIsMultiLine(false);
    source->SetText(u"one\r\ntwo");
    bind();
    editor.host.RunUntilIdle();
    // A single line keeps only what comes before the first line break, and that cut is not written
    // back.
    EXPECT_EQ(editor.Document().Text(), u"one");
    EXPECT_EQ(source->Text(), u"one\r\ntwo");
    editor.host.Type(u"x");
    // Typing does write back, and it sends the whole shown text, so the second line of the source
    // is lost.
    EXPECT_EQ(source->Text(), u"xone");

    auto refusal = editor.Document().AddTextChangingEventHandler(
        [](auto&, text::TextSnapshotChangingEventArgs& arguments) { arguments.cancel = true; },
        text::EventHandlerPriority::Medium);
    // The handler cancels the change in the control alone: the source keeps its new value and the
    // two now differ.
    source->SetText(u"refused");
    EXPECT_EQ(editor.Document().Text(), u"xone");
    EXPECT_EQ(source->Text(), u"refused");
}

TEST(ControlDocument, TellsOfABindingThatLosesWhatIsTyped) {
    TypingFixture editor(u"");
    auto source = Make<Corvanta>();
    std::vector<std::u16string> told;
    base::LogListener listener([&](const std::u16string& line) { told.push_back(line); });
    for (auto mode : {platform::BindingMode::OneWay, platform::BindingMode::TwoWay}) {
        editor.corvanta->SetBinding(Corvanta::TextProperty(),
                                    Make<platform::Binding>(platform::Binding::Settings{
                                        .path = Corvanta::TextProperty(), .source = source, .mode = mode}));
        source->SetText(u"from the source");
        // Still zero in the second round, so the one-way binding reported nothing. The two-way one
        // is reported, once for two letters.
        EXPECT_EQ(told.size(), 0u);
        editor.host.Type(u"x");
        editor.host.Type(u"y");
    }
    EXPECT_EQ(told.size(), 1u);
}

TEST(ControlDocument, MayBeReplacedByWhoeverHearsOfIt) {
    TypingFixture editor(u"old|");
    auto refused = Make<EditorDocument>();
    auto chosen = Make<EditorDocument>();
    auto changed = editor.corvanta->DocumentChanged().Subscribe([&](auto&, const EditorDocumentChangedEventArgs& arguments) {
        // The nested SetDocument raises the event again with chosen, and the condition stops it
        // there. Once the outer call returns, chosen must stand and the control must no longer
        // listen to refused.
        if (arguments.newValue == refused) editor.corvanta->SetDocument(chosen);
    });
    editor.corvanta->SetDocument(refused);
    int changes = 0;
    auto texts = editor.corvanta->DocumentTextChanged().Subscribe([&](auto&, auto&) { ++changes; });
    refused->SetText(u"nobody listens");
    chosen->SetText(u"new");
    EXPECT_EQ(changes, 1);
}

class TestParseData final : public Object, public text::parsing::IParseData {};

TEST(ControlDocument, IsParsedOnOtherThreads) {
    TypingFixture editor(u"a");
    std::vector<std::thread::id> heard;
    auto changed = editor.corvanta->DocumentParseDataChanged().Subscribe(
        [&](auto&, auto&) { heard.push_back(std::this_thread::get_id()); });
    auto parse = [&] {
        // The thread is joined first, so the data is already set when the host runs and the event
        // is raised on this thread.
        std::thread([&] { editor.Document().SetParseData(Make<TestParseData>()); }).join();
        editor.host.RunUntilIdle();
    };
    parse();
    // The editor may be out of sight, as behind another tab.
    editor.host.SetContent(nullptr);
    parse();
    EXPECT_EQ(heard, std::vector(2, std::this_thread::get_id()));
}

/// Writes down what it hears, and may end the round or prevent the change.
class TestSink final : public Object, public IEditorDocumentTextChangeEventSink, public ITextViewLifecycleEventSink {
public:
    // The string is kept by reference and shared by the sinks, so it shows their order and must
    // outlive them.
    explicit TestSink(std::string& heard, char name) : heard(heard), name(name) {}
    bool handles = false;
    bool cancels = false;

    void NotifyDocumentTextChanging(Corvanta&, EditorSnapshotChangingEventArgs& arguments) override {
        heard += name;
        // The handled flag is overwritten, while cancel is only added to, so a refusal from an
        // earlier sink stays.
        arguments.handled = handles;
        arguments.cancel |= cancels;
    }
    void NotifyViewAttached(EditorView&) override { heard += '+'; }
    void NotifyViewDetached(EditorView&) override { heard += '-'; }

private:
    std::string& heard;
    char name;
};

TEST(ControlDocument, ServicesOfTheLanguageHaveASayInChanges) {
    TypingFixture editor(u"a|");
    std::string heard;
    auto first = Make<TestSink>(heard, '1');
    auto second = Make<TestSink>(heard, '2');
    auto language = Make<text::SyntaxLanguage>(u"Test");
    language->RegisterService<IEditorDocumentTextChangeEventSink>(first);
    editor.Document().SetLanguage(language);
    // Registered under a plain key instead of its interface, second is still found by what it
    // implements.
    language->RegisterService(Value(u"Another"), second);
    auto type = [&] { return editor.Document().InsertText(TextChangeTypes::Typing, 0, u"x"); };

    EXPECT_TRUE(type());
    first->handles = true;
    EXPECT_TRUE(type());
    first->cancels = true;
    EXPECT_FALSE(type());
    // The plus comes from first on attaching; second was registered later and gets none. Then 12
    // is the full round, 1 the round ended by handles, and the last 1 the one that also cancels.
    EXPECT_EQ(heard, "+1211");

    editor.Document().SetLanguage(text::SyntaxLanguage::PlainText());
    EXPECT_TRUE(type());
    // Both sinks are told of the detaching, second too, which never heard of an attaching. The
    // insertion adds nothing more.
    EXPECT_EQ(heard, "+1211--");
}

// In these cases a word starts where a single typed letter touches no other letter: between two
// blanks it does, behind or before ab it does not. The digit 1 and the pair xy start none, and a
// paste has no typed text at all.
TEST(ControlDocument, KnowsWhatWasTyped) {
    struct {
        std::u16string_view text;
        int32_t offset;
        std::u16string_view typed;
        const text::TextChangeType& type;
        std::optional<std::u16string> typedText;
        bool isWordStart;
    } cases[] = {
        {u"  ", 1, u"x", TextChangeTypes::Typing, u"x", true},  {u"ab", 2, u"x", TextChangeTypes::Typing, u"x", false},
        {u"ab", 0, u"x", TextChangeTypes::Typing, u"x", false}, {u"", 0, u"1", TextChangeTypes::Typing, u"1", false},
        {u"", 0, u"xy", TextChangeTypes::Typing, u"xy", false}, {u"", 0, u"x", TextChangeTypes::Paste, {}, false},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.text);
        std::optional<std::u16string> typedText;
        bool isWordStart = false;
        auto changed = editor.corvanta->DocumentTextChanged().Subscribe([&](auto&, auto& arguments) {
            typedText = arguments.TypedText();
            isWordStart = arguments.IsTypedWordStart();
        });
        editor.Document().InsertText(each.type, each.offset, each.typed);
        EXPECT_EQ(typedText, each.typedText);
        EXPECT_EQ(isWordStart, each.isWordStart);
        editor.Document().UndoHistory().Undo();
        EXPECT_EQ(typedText, std::nullopt);
    }
}

TEST(ControlDocument, SlowUpdatesWaitForTheEndOfABurst) {
    TypingFixture editor(u"");
    editor.host.Advance(std::chrono::seconds(2));
    int updates = 0;
    auto update = editor.corvanta->UserInterfaceUpdate().Subscribe([&](auto&, auto&) { ++updates; });
    for (int i = 0; i < 5; ++i) {
        editor.host.Type(u"x");
        // Each pause of 800 milliseconds is shorter than the wait, and the next letter starts the
        // wait anew, so 4 seconds go by with no update.
        editor.host.Advance(std::chrono::milliseconds(800));
    }
    EXPECT_EQ(updates, 0);
    editor.host.Advance(std::chrono::seconds(2));
    EXPECT_EQ(updates, 1);
}

TEST(ControlDocument, ACrowdOfStylesIsOneLayout) {
    TypingFixture editor(u"a");
    auto registry = Make<HighlightingStyleRegistry>();
    editor.corvanta->SetHighlightingStyleRegistry(registry);
    editor.host.RunUntilIdle();
    int layouts = 0;
    auto layout = editor.View().TextAreaLayout().Subscribe([&](auto&, auto&) { ++layouts; });
    // Three registrations in a row must share one layout. PlainText also sets the default
    // foreground of the view.
    for (const char16_t* key : {u"A", u"B", u"PlainText"}) {
        registry->Register(Make<text::ClassificationType>(key), Make<HighlightingStyle>(platform::Colors::Gray));
    }
    editor.host.RunUntilIdle();
    EXPECT_EQ(layouts, 1);
    EXPECT_EQ(editor.View().DefaultForegroundColor(), platform::Colors::Gray);
}

TEST(ControlDocument, FollowsStylesFromWindowToWindow) {
    TypingFixture editor(u"a");
    auto registry = Make<HighlightingStyleRegistry>();
    editor.corvanta->SetHighlightingStyleRegistry(registry);
    auto plainText = Make<text::ClassificationType>(u"PlainText");
    {
        platform::HeadlessHost closing;
        platform::ViewContext::Scope scope(closing.View());
        editor.host.SetContent(nullptr);
        closing.SetContent(editor.corvanta);
        // No idle run follows, so whatever this puts off ends with the window, and the control has
        // to catch up in the next one.
        registry->Register(plainText, Make<HighlightingStyle>(platform::Colors::Gray));
    }
    editor.host.SetContent(editor.corvanta);
    EXPECT_EQ(editor.View().DefaultForegroundColor(), platform::Colors::Gray);
    registry->Register(plainText, Make<HighlightingStyle>(platform::Colors::White), true);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().DefaultForegroundColor(), platform::Colors::White);
}

TEST(ControlDocument, TakesItsFirstTextFromAStyle) {
    TypingFixture editor(u"");
    auto style = [](std::u16string text) {
        return Make<platform::Style>(Corvanta::StaticType(),
                                     std::vector<platform::Setter>{{Corvanta::TextProperty(), std::move(text)}});
    };
    editor.corvanta->SetStyle(style(u"one"));
    EXPECT_EQ(editor.Document().Text(), u"one");
    editor.host.Type(u"x");
    editor.corvanta->SetStyle(style(u"two"));
    // Once something has been typed, a new style no longer sets the text.
    EXPECT_EQ(editor.Document().Text(), u"xone");
}

TEST(ControlDocument, TrimsReplacedTextWhenAsked) {
    auto document = Make<EditorDocument>();
    document->SetWhitespaceTrimModes(WhitespaceTrimModes::TrailingOnTextReplacement);
    // Both lines lose their trailing blanks, the last one too, although no line break follows it.
    // The mode applies here because the change is of the TextReplacement type.
    document->SetText(TextChangeTypes::TextReplacement, u"a  \nb\t");
    EXPECT_EQ(document->CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"a\nb");
}

TEST(ControlDocument, IsAnnouncedBeforeItsSelection) {
    TypingFixture editor(u"abc|");
    std::string heard;
    auto documents = editor.corvanta->DocumentChanged().Subscribe([&](auto&, auto&) { heard += 'd'; });
    // The letter is r only if the control already shows the new, read-only document when the
    // selection event comes. The caret at 3 has to move to 0, which raises it.
    auto selections = editor.corvanta->ViewSelectionChanged().Subscribe(
        [&](Corvanta& control, auto&) { heard += control.IsDocumentReadOnly() ? 'r' : 's'; });
    auto next = Make<EditorDocument>();
    next->SetIsReadOnly(true);
    editor.corvanta->SetDocument(next);
    EXPECT_EQ(heard, "dr");
}

TEST(ControlDocument, KeepsTheCaretVisibleOnEveryBackground) {
    TypingFixture editor(u"a");
    for (double split : {0.0, 0.5}) {
        editor.corvanta->SetHorizontalSplitPercentage(split);
        // Black comes twice, so the caret must also change back and not only once.
        for (platform::Color background : {platform::Colors::Black, platform::Colors::White, platform::Colors::Black}) {
            editor.corvanta->SetBackground(Make<platform::SolidColorBrush>(background));
            auto caret = TextView::GetColor(editor.corvanta->CaretManager().CaretBrush());
            EXPECT_NE(caret, background) << split;
        }
    }
}

TEST(ControlDocument, MayLoseTheControlThatHearsOfIt) {
    TypingFixture editor(u"");
    auto document = Make<EditorDocument>();
    Ref<Corvanta> control;
    auto letGo = [&](auto&, auto&) { control.reset(); };
    // The subscriptions are wrapped in functions because control is still null when the table is
    // built.
    const std::pair<std::function<Subscription()>, std::function<void()>> cases[] = {
        {[&] { return control->DocumentLanguageChanged().Subscribe(letGo); },
         [&] { document->SetLanguage(Make<text::SyntaxLanguage>(u"Other")); }},
        {[&] { return control->DocumentIsModifiedChanged().Subscribe(letGo); },
         [&] { document->SetIsModified(!document->IsModified()); }},
        {[&] { return control->DocumentTextChanged().Subscribe(letGo); },
         [&] { document->InsertText(TextChangeTypes::Typing, 0, u"x"); }},
    };
    for (const auto& [listen, change] : cases) {
        control = Make<Corvanta>();
        control->SetDocument(document);
        WeakRef<Corvanta> former = control;
        auto listener = listen();
        // The listener drops the last reference in the middle of this call, so the control has to
        // last until its own event is done.
        change();
        EXPECT_TRUE(former.expired());
    }
}

TEST(ControlDocument, EndsWithAControlWhoseListenersFail) {
    auto control = Make<Corvanta>();
    auto closed = control->ActiveView()->Closed().Subscribe([](auto&, auto&&) { throw std::runtime_error("no end"); });
    int lines = 0;
    base::LogListener log([&](auto&) { ++lines; });
    // Destroying the control closes its view, and the listener throws. The exception must not
    // leave the destructor, which would end the program; it becomes one line in the log.
    control.reset();
    EXPECT_EQ(lines, 1);
}

TEST(ControlDocument, MayGoBeforeTheMenuOfItsView) {
    TypingFixture editor(u"a|b");
    auto document = editor.corvanta->Document();
    auto other = Make<Corvanta>();
    other->SetDocument(document);
    Ref<platform::MenuFlyout> menu;
    {
        auto requested = editor.corvanta->MenuRequested().Subscribe([&](auto&, auto& arguments) { menu = arguments.menu; });
        editor.host.PressKey(platform::VirtualKey::Application);
    }
    auto item = base::As<platform::MenuFlyoutItem>(menu->Items()[menu->Items().Count() - 1]);
    EXPECT_TRUE(item->IsEnabled());

    WeakRef<Corvanta> control = editor.corvanta;
    editor.host.SetContent(other);
    editor.corvanta.reset();
    // The menu and its item are still held here, so neither may keep the control alive.
    EXPECT_TRUE(control.expired());
    document->InsertText(TextChangeTypes::Typing, 0, u"x");
    editor.host.RunUntilIdle();
    // Invoking an item without its control must pass quietly, and CanExecute then says no to the
    // same parameter.
    item->Invoke();
    EXPECT_FALSE(item->Command()->CanExecute(item->CommandParameter()));
}

}  // namespace
}  // namespace veltramond::editor
