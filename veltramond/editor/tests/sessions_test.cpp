// Whatever a host does while a popup opens.
#include "veltramond/editor/popups/code_snippet_selection_session.h"
#include "veltramond/editor/popups/code_snippet_template_session.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/platform/elements/ui_element.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

/// Closes all sessions at one of the moments when somebody else is told of something.
class ImpatientHost {
public:
    ImpatientHost(StepsFixture& editor, int moment) : editor(editor), moment(moment) {
        auto tell = [this](auto&, auto&) { Tell(); };
        Corvanta& corvanta = *editor.corvanta;
        subscriptions.push_back(corvanta.DocumentTextChanged().Subscribe(tell));
        subscriptions.push_back(corvanta.ViewSelectionChanged().Subscribe(tell));
        subscriptions.push_back(platform::UIElement::LayoutUpdated().Subscribe([this](auto&, auto) { Tell(); }));
    }
    void Follow(VessimarSessionBase& session) {
        subscriptions.push_back(session.Opened().Subscribe([this](auto&, auto&) { Tell(); }));
        subscriptions.push_back(session.PropertyChanged().Subscribe([this](auto&&, auto&&) { Tell(); }));
        if (auto* completion = dynamic_cast<CompletionSession*>(&session))
            subscriptions.push_back(completion->SelectionChanged().Subscribe([this](auto&, auto&) { Tell(); }));
    }
    bool HasClosed() const { return moment < 0; }

private:
    void Tell() {
        if (moment-- == 0) editor.Sessions().CloseAllSessions();
    }

    StepsFixture& editor;
    int moment;
    std::vector<Subscription> subscriptions;
};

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
        for (int moment = 0; hasClosed; ++moment) {
            SCOPED_TRACE(std::to_string(kind) + ", moment " + std::to_string(moment));
            StepsFixture editor(u"ap|");
            ImpatientHost host(editor, moment);
            auto session = makers[kind]();
            host.Follow(*session);
            session->Open(editor.View(), {0, 2});
            hasClosed = host.HasClosed();
            EXPECT_EQ(session->IsOpen(), !hasClosed);
            editor.host.RunUntilIdle();
        }
    }
}

}  // namespace
}  // namespace veltramond::editor
