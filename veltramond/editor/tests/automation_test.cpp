/*
 * Checks the editor as assistive programs see it, through automation peers and the patterns they
 * offer. The tests walk the tree of peers, switch views, read and write text, ask for offsets and
 * places, scroll, and fold regions. Changes made through a peer are looked up in the editor, and
 * changes made in the editor are awaited as events or asked from the peer. Events are raised for
 * all peers together, so listeners filter by sender or by property.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/editor/view/automation/text_range_provider.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/automation/text_content_provider.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace veltramond::editor {
namespace {

using namespace platform;
using Range = Ref<ITextRangeProvider>;
using text::TextRange;

/// The first peer below another one that calls itself so.
Ref<AutomationPeer> Find(const Ref<AutomationPeer>& peer, std::u16string_view localizedControlType) {
    if (peer->GetLocalizedControlType() == localizedControlType) return peer;
    // Looks depth first, so a match inside an earlier child wins over a later sibling. The result
    // is null when nothing below matches.
    for (const auto& child : peer->GetChildren()) {
        if (auto found = Find(child, localizedControlType)) return found;
    }
    return nullptr;
}

TEST(EditorAutomation, NamesTheParts) {
    TypingFixture editor(u"|");
    editor.corvanta->SetIsLineNumberMarginVisible(true);
    editor.host.RunUntilIdle();
    auto peer = editor.corvanta->GetOrCreateAutomationPeer();
    EXPECT_EQ(peer->GetAutomationControlType(), AutomationControlType::Edit);
    EXPECT_EQ(peer->GetClassName(), u"Corvanta");
    for (auto name : {u"corvanta", u"editor view", u"text area", u"line number margin", u"outlining margin"}) {
        EXPECT_TRUE(Find(peer, name)) << base::ToUtf8(name);
    }
    // Without a split the one view that exists counts as the lower one.
    EXPECT_EQ(Find(peer, u"editor view")->GetAutomationId(), u"Lower");
}

TEST(EditorAutomation, SwitchesBetweenViews) {
    TypingFixture editor(u"|");
    auto peer = editor.corvanta->GetOrCreateAutomationPeer();
    auto views = peer->GetPattern<IMultipleViewProvider>();
    ASSERT_TRUE(views);
    EXPECT_EQ(views->GetSupportedViews(), std::vector{1});
    EXPECT_EQ(views->GetViewName(1), u"Default");
    std::vector<AutomationProperty> told;
    auto listening = AutomationPeer::EventRaised().Subscribe([&](AutomationPeer& from, const AutomationEventArgs& event) {
        // The event is shared by all peers, so those of views and margins are left out here.
        if (&from == peer.get()) told.push_back(event.property);
    });
    editor.corvanta->SetHasHorizontalSplit(true);
    EXPECT_EQ(views->GetSupportedViews(), (std::vector{1, 2}));
    EXPECT_EQ(views->GetViewName(2), u"Upper");
    views->SetCurrentView(2);
    EXPECT_EQ(views->CurrentView(), 2);
    EXPECT_EQ(editor.corvanta->ActiveView()->Placement(), EditorViewPlacement::Upper);
    // An identifier that was never a view is an error, unlike 2 further down, which is merely
    // absent without a split and changes nothing.
    EXPECT_THROW(views->SetCurrentView(3), base::ArgumentException);
    views->SetCurrentView(1);
    editor.corvanta->SetHasHorizontalSplit(false);
    views->SetCurrentView(2);
    EXPECT_EQ(views->CurrentView(), 1);
    using enum AutomationProperty;
    // One entry each for the split, the two switches and the end of the split. The request for the
    // absent view tells nothing.
    EXPECT_EQ(told, (std::vector{SupportedViews, CurrentView, CurrentView, SupportedViews}));
}

TEST(EditorAutomation, ReadsAndWritesTheText) {
    TypingFixture editor(u"one\ntwo| three");
    auto peer = editor.View().GetOrCreateAutomationPeer();
    auto value = peer->GetPattern<IValueProvider>();
    EXPECT_EQ(value->Value(), u"one\r\ntwo three");
    auto text = std::dynamic_pointer_cast<ITextProvider2>(peer->GetPattern(PatternInterface::Text2));
    ASSERT_TRUE(text);
    auto lines = text->GetVisibleRanges();
    ASSERT_EQ(lines.size(), 2u);
    // Minus one stands for no limit, and anything below it is refused. The line comes without its
    // break.
    EXPECT_EQ(lines[1]->GetText(-1), u"two three");
    EXPECT_EQ(lines[1]->GetText(3), u"two");
    EXPECT_THROW(lines[1]->GetText(-2), base::ArgumentOutOfRangeException);
    auto caret = text->GetCaretRange();
    EXPECT_TRUE(caret.isActive);
    // The caret is at 7 and the line starts at 4. The answer is the sign of the difference, not
    // the distance of 3.
    EXPECT_EQ(caret.range->CompareEndpoints(TextPatternRangeEndpoint::Start, lines[1], TextPatternRangeEndpoint::Start), 1);

    int changes = 0;
    auto listening = AutomationPeer::EventRaised().Subscribe(
        [&](auto&, const AutomationEventArgs& event) { changes += event.property == AutomationProperty::ValueIsReadOnly; });
    editor.Document().SetIsReadOnly(true);
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(value->IsReadOnly());
    // Writing to a read-only document throws and leaves the text as it was.
    EXPECT_THROW(value->SetValue(u"x"), base::InvalidOperationException);
    EXPECT_EQ(editor.Document().Text(), u"one\r\ntwo three");
    editor.Document().SetIsReadOnly(false);
    value->SetValue(u"x");
    EXPECT_EQ(editor.Document().Text(), u"x");
}

TEST(EditorAutomation, AnswersByOffsets) {
    StepsFixture editor(u"group Kitchen {\n    task Bake() {\n    }\n}\nend|");
    auto peer = editor.View().GetOrCreateAutomationPeer();
    auto* text = dynamic_cast<ITextContentProvider*>(peer.get());
    ASSERT_TRUE(text);
    auto lineAt = [&](int offset) { return text->TextIn(text->LineAt(offset)); };
    EXPECT_EQ(lineAt(20), u"    task Bake() {\n");
    EXPECT_EQ(lineAt(text->TextLength()), u"end");
    EXPECT_EQ(text->CaretOffset(), text->TextLength());
    Rect place = text->CharacterArea(20);
    EXPECT_NEAR(place.width, editor.View().DefaultCharacterWidth(), 0.1);
    EXPECT_EQ(text->OffsetAt(place.Center()), 20);
    // A point outside of the text has no offset.
    EXPECT_EQ(text->OffsetAt({-1, -1}), -1);

    // What is folded is in no line with what is to be seen.
    editor.Document().OutliningManager()->SetActiveMode(OutliningMode::Manual);
    auto snapshot = editor.Document().CurrentSnapshot();
    editor.Document().OutliningManager()->AddManualNode({snapshot, TextRange(14, 40)});
    editor.host.RunUntilIdle();
    EXPECT_EQ(lineAt(3), u"group Kitchen ");
    EXPECT_TRUE(text->CharacterArea(20).IsEmpty());

    std::vector<std::u16string> heard;
    auto listening = ITextContentProvider::ContentChanged().Subscribe([&](auto& from, const TextReplacement* change) {
        if (&from != peer.get()) return;
        // Writes a change as start, removed and inserted text. A null change means that only the
        // selection moved.
        heard.push_back(change ? base::ToText(change->start) + u"-" + change->removed + u"+" + change->inserted : u"moved");
    });
    editor.SetText(u"|one\ntwo");
    heard.clear();
    editor.Selection().SelectRanges({{{0, 0}, {0, 0}}, {{1, 0}, {1, 1}}});
    // The first range is empty and the second holds one character; together they give one span.
    EXPECT_EQ(text->SelectedSpans().size(), 1u);
    EXPECT_EQ(heard, (std::vector<std::u16string>{u"moved"}));
    heard.clear();
    editor.host.Type(u"x");
    ASSERT_GE(heard.size(), 3u);
    heard.resize(3);
    // The changes are told one by one. The t was at 4, but the x at the front has already gone in,
    // so it is replaced at 5. More events may follow, hence the cut to three.
    EXPECT_EQ(heard, (std::vector<std::u16string>{u"0-+x", u"5-t+x", u"moved"}));
    text->ReplaceSpan({0, 4}, u"");
    EXPECT_EQ(text->TextIn({0, text->TextLength()}), u"\nxwo");
    editor.Document().SetIsReadOnly(true);
    // On a read-only document this call is passed over without an error, so the four characters
    // stay.
    text->ReplaceSpan({0, 1}, u"");
    EXPECT_EQ(text->TextLength(), 4);
}

TEST(EditorAutomation, RangesFollowTheText) {
    TypingFixture editor(u"one Two three two|");
    auto rangeOf = [&](int start, int end) { return Make<TextRangeProvider>(editor.View(), TextRange(start, end)); };
    auto all = rangeOf(0, 17), three = rangeOf(8, 13);
    auto find = [&](std::u16string_view what, bool isBackward, bool ignoreCase) {
        return all->FindText(what, isBackward, ignoreCase);
    };
    // Ignoring case, the first match is "Two" at 4. With case, or searching from the end, it is
    // the one at 14. No match gives null.
    EXPECT_TRUE(find(u"two", false, true)->Compare(rangeOf(4, 7)));
    EXPECT_TRUE(find(u"two", false, false)->Compare(rangeOf(14, 17)));
    EXPECT_TRUE(find(u"two", true, true)->Compare(rangeOf(14, 17)));
    EXPECT_FALSE(find(u"four", false, true));

    editor.SetText(u"|one Two three two");
    // Made again, because the text has been set anew.
    three = rangeOf(8, 13);
    editor.host.Type(u"__");
    // Two characters typed in front move the range from 8 to 10, and it still reads "three".
    EXPECT_TRUE(three->Compare(rangeOf(10, 15)));
    EXPECT_EQ(three->GetText(-1), u"three");
    auto places = three->GetBoundingRectangles();
    ASSERT_EQ(places.size(), 1u);
    EXPECT_NEAR(places[0].width, 5 * editor.View().DefaultCharacterWidth(), 1);
    three->Select();
    EXPECT_EQ(editor.View().SelectedText(), u"three");

    TypingFixture other(u"one|");
    auto elsewhere = Make<TextRangeProvider>(other.View(), TextRange(0, 3));
    // Ranges of different views are merely unequal, but their ends have no common order, so
    // comparing those throws.
    EXPECT_FALSE(three->Compare(elsewhere));
    EXPECT_THROW(three->CompareEndpoints(TextPatternRangeEndpoint::Start, elsewhere, TextPatternRangeEndpoint::Start),
                 base::ArgumentException);
    EXPECT_THROW(three->Compare(nullptr), base::ArgumentNullException);
}

TEST(EditorAutomation, Scrolls) {
    TypingFixture editor(std::u16string(999, u'\n') + u"|");
    auto scroll = editor.View().GetOrCreateAutomationPeer()->GetPattern<IScrollProvider>();
    scroll->SetScrollPercent(0, 50);
    editor.host.RunUntilIdle();
    EXPECT_NEAR(scroll->VerticalScrollPercent(), 50, 0.2);
    double size = scroll->VerticalViewSize();
    // There are 1000 lines, so the share in view, as a percentage, is the number of visible lines
    // divided by 10.
    EXPECT_NEAR(size, editor.View().VisibleViewLines().Count() / 10.0, 0.3);
    // A small step is one line, 0.1 percent. A large one is checked to go beyond half a view from
    // the middle.
    scroll->Scroll(ScrollAmount::NoAmount, ScrollAmount::SmallDecrement);
    EXPECT_NEAR(scroll->VerticalScrollPercent(), 49.9, 0.2);
    scroll->Scroll(ScrollAmount::NoAmount, ScrollAmount::LargeIncrement);
    EXPECT_GT(scroll->VerticalScrollPercent(), 50 + size / 2);
}

TEST(EditorAutomation, FoldsRegions) {
    StepsFixture editor(u"group Kitchen {\n    task Bake() {\n    }\n}\n|");
    auto margin = Find(editor.View().GetOrCreateAutomationPeer(), u"outlining margin");
    ASSERT_TRUE(margin);
    // The regions may come from a worker.
    auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    // Each round lets the host take in what a worker may have finished. The deadline of 20 seconds
    // ends the wait if no region comes.
    while (margin->GetChildren().empty() && std::chrono::steady_clock::now() < deadline) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        editor.host.RunUntilIdle();
    }
    auto buttons = margin->GetChildren();
    ASSERT_EQ(buttons.size(), 2u);
    EXPECT_EQ(buttons[1]->GetAutomationId(), u"ToggleButton-L2");
    EXPECT_EQ(buttons[1]->GetItemStatus(), u"2,5-3,6");
    EXPECT_GT(buttons[1]->GetBoundingRectangle().y, buttons[0]->GetBoundingRectangle().y);
    auto region = buttons[1]->GetPattern<IExpandCollapseProvider>();
    EXPECT_EQ(region->ExpandCollapseState(), ExpandCollapseState::Expanded);
    region->Collapse();
    EXPECT_EQ(region->ExpandCollapseState(), ExpandCollapseState::Collapsed);
    region->Expand();
    EXPECT_EQ(region->ExpandCollapseState(), ExpandCollapseState::Expanded);

    // Assistive programs have only weak links to the buttons, and come back to them.
    WeakRef<AutomationPeer> shown = buttons[1];
    // The test gives up its own strong references first, so that the peer can only be alive
    // because the editor holds it.
    region.reset();
    buttons.clear();
    ASSERT_FALSE(shown.expired());
    editor.Document().ReplaceText(text::TextChangeTypes::Custom, 0, 0, u"\n");
    editor.host.RunUntilIdle();
    ASSERT_EQ(margin->GetChildren().size(), 2u);
    ASSERT_FALSE(shown.expired());
    EXPECT_EQ(shown.lock()->GetAutomationId(), u"ToggleButton-L3");
}

}  // namespace
}  // namespace veltramond::editor
