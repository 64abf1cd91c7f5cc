// Whatever a host does while a popup opens.
#include "veltramond/editor/popups/code_snippet_selection_session.h"
#include "veltramond/editor/popups/code_snippet_template_session.h"
#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/search/search_overlay_pane.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/platform/elements/ui_element.h"

#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>

namespace veltramond::editor {
namespace {

/// Closes all sessions at one of the moments when somebody else is told of something.
class ImpatientHost {
public:
    // Each event calls Tell, so the given moment counts calls over all of them together. The
    // handlers hold a pointer to this object, which must therefore stay in place while they are
    // subscribed.
    ImpatientHost(StepsFixture& editor, int moment) : editor(editor), moment(moment) {
        auto tell = [this](auto&, auto&) { Tell(); };
        Corvanta& corvanta = *editor.corvanta;
        subscriptions.push_back(corvanta.DocumentTextChanged().Subscribe(tell));
        subscriptions.push_back(corvanta.ViewSelectionChanged().Subscribe(tell));
        subscriptions.push_back(editor.View().TextAreaLayout().Subscribe(tell));
        // Others listen as well.
        for (int i = 0; i < 2; ++i) subscriptions.push_back(editor.Sessions().ItemAdded().Subscribe(tell));
        subscriptions.push_back(editor.Sessions().ItemRemoved().Subscribe(tell));
        subscriptions.push_back(
            editor.Sessions().ItemRemoved().Subscribe([](auto&, auto& arguments) { arguments.item->Close(true); }));
        subscriptions.push_back(platform::UIElement::LayoutUpdated().Subscribe([this](auto&, auto) { Tell(); }));
    }
    // Must be called before the session is opened, or the events of opening are missed.
    void Follow(VessimarSessionBase& newSession) {
        session = &newSession;
        subscriptions.push_back(session->Opened().Subscribe([this](auto&, auto&) { Tell(); }));
        subscriptions.push_back(session->Closed().Subscribe([this](auto&, auto&) { ++closedCount; }));
        subscriptions.push_back(session->PropertyChanged().Subscribe([this](auto&&, auto&&) { Tell(); }));
        if (auto* completion = dynamic_cast<CompletionSession*>(session))
            subscriptions.push_back(completion->SelectionChanged().Subscribe([this](auto&, auto&) { Tell(); }));
    }
    // The count goes below zero in the very call that closes the sessions.
    bool HasClosed() const { return moment < 0; }
    int ClosedCount() const { return closedCount; }

private:
    void Tell() {
        // Counts down and acts only on the call that finds 0: with moment 2, the third one. Later
        // calls find negative numbers and do nothing, including those that the closing itself
        // causes.
        if (moment-- != 0) return;
        editor.Sessions().CloseAllSessions();
        // The session is also closed directly, whether or not the collection holds it at this
        // moment. It is null until Follow is called.
        if (session) session->Close(true);
    }

    StepsFixture& editor;
    int moment;
    VessimarSessionBase* session = nullptr;
    int closedCount = 0;
    std::vector<Subscription> subscriptions;
};

// Opens each kind of session again and again, with the host closing everything one event later
// each time. Whatever the moment, the session must end up closed, the collection empty, and Closed
// raised once.
TEST(Sessions, StayClosedWhenAHostClosesThemWhileTheyOpen) {
    auto makeSnippet = [] {
        auto snippet = Make<CodeSnippet>();
        snippet->codeText = u"$a$ $a$ $b$";
        snippet->declarations = {{.id = u"a", .defaultText = u"x"}, {.id = u"b", .defaultText = u"y"}};
        return snippet;
    };
    auto folder = Make<CodeSnippetFolder>(u"All");
    auto named = makeSnippet();
    named->title = u"Pair";
    folder->items = {named};
    // These are functions because each run needs sessions of its own, one to be replaced and one
    // to be followed.
    std::vector<std::function<Ref<VessimarSessionBase>()>> makers = {
        [] {
            auto session = Make<CompletionSession>();
            for (auto text : {u"apple", u"ape"}) session->Items().Add(Make<CompletionItem>(text));
            return session;
        },
        [] {
            auto session = Make<ParameterInfoSession>();
            session->Items().Add(Make<SignatureItem>(Make<HtmlContentProvider>(u"a")));
            return session;
        },
        [&] { return Make<CodeSnippetTemplateSession>(makeSnippet()); },
        [&] { return Make<CodeSnippetSelectionSession>(folder, u"Insert"); },
    };
    for (size_t kind = 0; kind < makers.size(); ++kind) {
        bool hasClosed = true;
        // Ends with the first moment that opening doesn't reach. If opening makes five calls,
        // moments 0 to 4 close the session and moment 5 leaves it open, so the number of events
        // needn't be known here.
        for (int moment = 0; hasClosed; ++moment) {
            SCOPED_TRACE(std::to_string(kind) + ", moment " + std::to_string(moment));
            StepsFixture editor(u"ap|");
            // The new one closes it.
            makers[kind]()->Open(editor.View(), {0, 2});
            ImpatientHost host(editor, moment);
            auto session = makers[kind]();
            host.Follow(*session);
            session->Open(editor.View(), {0, 2});
            hasClosed = host.HasClosed();
            EXPECT_EQ(session->IsOpen(), !hasClosed);
            EXPECT_EQ(editor.Sessions().Count() == 0, hasClosed);
            // Closing is asked for several times, by the host and by the listener to ItemRemoved,
            // but is told only once.
            EXPECT_EQ(host.ClosedCount(), hasClosed ? 1 : 0);
            // Work that was queued while opening still runs, now that the session may be gone.
            editor.host.RunUntilIdle();
        }
    }
}

// The panes are cleared from inside AddSearch, at one of two events. The pane is still returned,
// but it must not get a view, neither at once nor after a while.
TEST(Sessions, PanesStayClosedAsWell) {
    for (int moment = 0; moment < 2; ++moment) {
        StepsFixture editor(u"|a");
        auto& panes = editor.View().OverlayPanes();
        auto clear = [&](auto&, auto&) { panes.Clear(); };
        auto closing =
            moment == 0 ? panes.CollectionChanged().Subscribe(clear) : editor.corvanta->OverlayPaneOpened().Subscribe(clear);
        auto pane = panes.AddSearch(false);
        EXPECT_EQ(panes.Count(), 0);
        editor.Rest();
        EXPECT_FALSE(pane->View());
    }
}

TEST(Sessions, CloseWhateverTheirListenersDo) {
    StepsFixture editor(u"ap|");
    auto session = Make<CompletionSession>();
    for (auto text : {u"apple", u"ape"}) session->Items().Add(Make<CompletionItem>(text));
    session->Open(editor.View(), {0, 2});
    // The exception reaches the caller of Close, but the session must be closed by then, without
    // bounds left over.
    auto failing = editor.Sessions().ItemRemoved().Subscribe([](auto&, auto&) { throw std::runtime_error("no news"); });
    EXPECT_THROW(session->Close(true), std::runtime_error);
    EXPECT_FALSE(session->IsOpen() || session->Bounds());
}

// Opens a list of two items that share one description. The session is returned as it is after
// opening.
Ref<CompletionSession> OpenList(EditorView& view, const Ref<IContentProvider>& description = nullptr) {
    auto session = Make<CompletionSession>();
    session->SetCanCommitWithoutPopup(false);
    for (auto text : {u"apple", u"ape"}) {
        auto item = Make<CompletionItem>(text);
        item->SetDescriptionProvider(description);
        session->Items().Add(item);
    }
    session->Open(view);
    return session;
}

TEST(Sessions, MayBeClosedByTheirOwnDescriptions) {
    struct Description final : Object, IContentProvider {
        Ref<platform::FrameworkElement> GetContent() override {
            // Closes the sessions before the content is returned, so whoever asked gets content
            // for a list that is gone.
            close();
            return Make<PlainTextContentProvider>(u"A fruit")->GetContent();
        }
        std::function<void()> close;
    };
    StepsFixture editor(u"ap|");
    auto description = Make<Description>();
    bool wasAsked = false;
    description->close = [&] {
        wasAsked = true;
        editor.Sessions().CloseAllSessions();
    };
    auto session = OpenList(editor.View(), description);
    // The description is only asked for after some time. The check of wasAsked makes sure that
    // this time was long enough, as the test would otherwise show nothing.
    editor.Rest(std::chrono::seconds(2));
    EXPECT_TRUE(wasAsked);
    EXPECT_EQ(editor.Sessions().Count(), 0);
}

// While the former document tells of its change, a listener puts another document in its place and
// opens a list there. The rest of that news must not close the new list.
TEST(Sessions, HearNothingOfATextThatIsNoLongerShown) {
    StepsFixture editor(u"ap|");
    auto former = editor.corvanta->Document();
    Ref<CompletionSession> session;
    auto moved = editor.corvanta->ViewSelectionChanged().Subscribe([&](auto&, auto&) {
        // The steps below can raise the same event again. The session set first, before the
        // document is exchanged, ends such inner calls here, and the list replaces it at the end.
        if (editor.corvanta->Document() != former || session) return;
        session = Make<CompletionSession>();
        editor.corvanta->SetDocument(Make<EditorDocument>());
        editor.Document().SetText(u"ap");
        session = OpenList(editor.View());
    });
    EXPECT_NO_THROW(former->SetText(u"other"));
    EXPECT_TRUE(session->IsOpen());
}

}  // namespace
}  // namespace veltramond::editor
