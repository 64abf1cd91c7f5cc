/*
 * Chooses the language that colors the server code of a page and puts it into the lexer of the
 * page's language. The parser reads the name from the start of the page, looks it up in the tables
 * and hands the entry on as parse data. When the document reports new parse data, the switch
 * compares the entry with the language in use, and only on a difference loads a definition and
 * redirects the lexer's transitions. Parser and switch are registered with the same PageKind, so
 * the languages that are found belong to the states that are changed.
 */
#include "app/core/languages/asp_language.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/platform/windows/control_thread.h"
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/parsing/parse_request.h"

#include <algorithm>
#include <span>

namespace veltramond::app {
namespace {

/// A language for server code, and what pages call it.
struct ServerLanguage {
    // What the page writes, compared without regard to case.
    std::u16string_view name;
    // The key of the language object, by which the switch sees whether this language is already in
    // use.
    std::u16string_view key;
    // The name of the definition's resource, without folder and ending.
    std::string_view definition;
};

/// The first language is that of pages that name none of these.
struct PageKind {
    std::u16string_view key;
    std::span<const ServerLanguage> languages;
    /// The lexer's states for server code.
    std::span<const std::u16string_view> states;
};

constexpr ServerLanguage AspLanguages[] = {{u"VBScript", u"VBScript", "vbscript"},
                                           {u"JScript", u"JavaScript", "javascript"}};
constexpr std::u16string_view AspStates[] = {u"AspEmbeddedCode"};
// Name and definition may differ: J# is colored by the JavaScript definition.
constexpr ServerLanguage AspNetLanguages[] = {
    {u"VB", u"VB", "vb"}, {u"C#", u"CSharp", "csharp"}, {u"J#", u"JavaScript", "javascript"}};
constexpr std::u16string_view AspNetStates[] = {u"AspOutputExpression", u"AspEncodedOutputExpression",
                                                u"AspDataBindingExpression", u"AspEmbeddedCode"};
constexpr PageKind PageKinds[] = {{u"ASP", AspLanguages, AspStates}, {u"ASP.NET", AspNetLanguages, AspNetStates}};

struct AspParseData final : base::Object, text::parsing::IParseData {
    CLASS(AspParseData, base::Object)
public:
    explicit AspParseData(const ServerLanguage& serverLanguage) : serverLanguage(serverLanguage) {}
    // Points into the constant tables above, so it stays valid however long the parse data is
    // kept.
    const ServerLanguage& serverLanguage;
};

/// Reads the page's first directive, and nothing behind it.
class AspParser final : public text::parsing::ParserBase {
    CLASS(AspParser, text::parsing::ParserBase)
public:
    explicit AspParser(const PageKind& kind) : ParserBase(std::u16string(kind.key)), kind(kind) {}

    base::Ref<text::parsing::IParseData> Parse(text::parsing::ParseRequest& request) override {
        std::u16string name = request.Snapshot() ? ReadLanguageName(request.Snapshot()) : std::u16string();
        auto isNamed = [&](const ServerLanguage& language) {
            return base::EqualsText(language.name, name, base::StringComparison::OrdinalIgnoreCase);
        };
        auto place = std::ranges::find_if(kind.languages, isNamed);
        // In an ASP.NET page "c#" finds CSharp, while "F#", or no name at all, gives the first
        // entry, VB.
        return base::Make<AspParseData>(place == kind.languages.end() ? kind.languages.front() : *place);
    }

private:
    // Walks over tokens from the start of the page until an attribute called "language" turns up,
    // and returns the trimmed text of its value. The result is empty when something other than a
    // directive comes first or the page ends.
    static std::u16string ReadLanguageName(const base::Ref<text::TextSnapshot>& snapshot) {
        constexpr std::u16string_view Ignored[] = {u"Whitespace",
                                                   u"AspDirectiveStartDelimiter",
                                                   u"AspDirectiveText",
                                                   u"ProcessingInstructionStartDelimiter",
                                                   u"ProcessingInstructionText",
                                                   u"ProcessingInstructionEndDelimiter"};
        text::TextSnapshotReader reader(snapshot, 0);
        auto textOf = [&](const std::optional<text::Token>& token) {
            auto text = token ? snapshot->GetSubstring(token->TextRange(), text::LineTerminator::Newline) : std::u16string();
            return std::u16string(base::Trim(text));
        };
        // Set when the token just read was the attribute's name, so that the next round looks at
        // what follows it.
        bool isLanguage = false;
        while (!reader.IsAtSnapshotEnd()) {
            auto token = reader.ReadToken();
            if (!token) continue;
            std::u16string_view key = token->Key();
            // The token right after the name must open the value, and the one behind that is the
            // answer. Anything else gives an empty name, and with it the default language.
            if (isLanguage) return key.ends_with(u"ValueStartDelimiter") ? textOf(reader.ReadToken()) : std::u16string();
            if (key == u"StartTagAttribute") {
                isLanguage = base::EqualsText(textOf(token), u"language", base::StringComparison::OrdinalIgnoreCase);
                continue;
            }
            // Of the attributes before the language.
            bool isIgnored = key.starts_with(u"StartTagAttribute") || std::ranges::find(Ignored, key) != std::end(Ignored) ||
                             textOf(token).empty();
            // The first token that is neither blank nor part of a directive ends the search, so a
            // long page without a directive is not read to its end.
            if (!isIgnored) break;
        }
        return {};
    }

    const PageKind& kind;
};

/// Gives the page's lexer another language for server code when the page names one.
class ServerLanguageSwitch final : public base::Object, public text::ICodeDocumentPropertyChangeEventSink {
    CLASS(ServerLanguageSwitch, base::Object)
public:
    explicit ServerLanguageSwitch(const PageKind& kind) : kind(kind) {}

    void NotifyFileNameChanged(text::CodeDocument&, const text::StringPropertyChangedEventArgs&) override {}
    void NotifyParseDataChanged(text::CodeDocument& document,
                                const text::parsing::ParseDataPropertyChangedEventArgs& arguments) override {
        auto parsed = base::As<AspParseData>(arguments.newValue);
        // Parse data of another type, or none, leaves the lexer as it is.
        if (!parsed) return;
        // A language that is read registers its kinds of text, which belong to this thread.
        thread.Invoke(document.weak_from_this(), [self = RefTo(this), &document, &language = parsed->serverLanguage] {
            self->SwitchTo(document, language);
        });
    }

private:
    // Raises the change only after the lexer has really changed. It covers the whole snapshot,
    // since server code may stand anywhere in the page.
    void SwitchTo(text::CodeDocument& document, const ServerLanguage& serverLanguage) const {
        auto lexer = base::As<text::DynamicLexer>(document.Language()->GetService<text::IMergableLexer>());
        if (!lexer || !SwitchTo(serverLanguage, lexer)) return;
        auto tagger = document.Properties().TryGetValue<base::Ref<text::Tagger>>(text::TokenTaggerKey());
        if (tagger) (*tagger)->TagsChanged().Raise(**tagger, {document.CurrentSnapshot()->SnapshotRange()});
    }
    // Returns whether the lexer was changed. On false nothing has been touched, and the caller
    // need not have the page colored again.
    bool SwitchTo(const ServerLanguage& serverLanguage, const base::Ref<text::DynamicLexer>& lexer) const {
        // The first state stands for all of them, because they are always switched together.
        const auto* first = lexer->FindLexicalState(kind.states.front());
        auto current = first && first->Transition() ? first->Transition()->ChildLanguage() : nullptr;
        // Without this comparison each new parse result would load the definition again, even if
        // the page still names the same language.
        if (!current || current->Key() == serverLanguage.key) return false;

        auto language = base::Make<text::SyntaxLanguage>(std::u16string(serverLanguage.key));
        // For C# this gives "core/languages/csharp.langdef".
        std::string resource = "core/languages/" + std::string(serverLanguage.definition) + ".langdef";
        editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, *base::Resource("app", resource),
                                                                          base::FromUtf8(resource));
        // Server code starts in the default state of the new language.
        auto* state = language->GetService<text::IMergableLexer>()->DefaultLexicalState();
        auto transitionWith = [&](const base::Ref<text::LexicalScope>& childScope) {
            return base::Make<text::LexicalStateTransition>(
                language, base::As<text::LexicalState>(state->shared_from_this()), childScope);
        };
        // Lives until this function returns, so it spans all the transitions set below and is over
        // before the caller raises TagsChanged.
        text::MergableLexerBase::Batch batch(lexer);
        for (std::u16string_view key : kind.states) {
            auto* code = lexer->FindLexicalState(key);
            // A state without a transition does not lead into another language and stays so.
            if (code && code->Transition()) code->SetTransition(transitionWith(nullptr));
        }
        auto* script = lexer->FindLexicalState(u"ServerScriptStartTag");
        // Still true, because the states above have already been given the new language.
        if (!script || script->LexicalScopes().Count() == 0) return true;
        auto& scope = *script->LexicalScopes()[0];
        // The child scope is taken over from the old transition; only the language and its
        // starting state are replaced.
        if (scope.Transition()) scope.SetTransition(transitionWith(scope.Transition()->ChildLexicalScope()));
        return true;
    }

    // An element of PageKinds, which outlives every language object that holds this service.
    const PageKind& kind;
    const platform::ControlThread thread;
};

}  // namespace

void RegisterServerLanguageServices(text::SyntaxLanguage& language) {
    // Languages with any other key get neither service, so this may be called for each of them.
    auto kind = std::ranges::find(PageKinds, language.Key(), &PageKind::key);
    if (kind == std::end(PageKinds)) return;
    language.RegisterService<text::parsing::IParser>(base::Make<AspParser>(*kind));
    language.RegisterService<text::ICodeDocumentPropertyChangeEventSink>(base::Make<ServerLanguageSwitch>(*kind));
}

}  // namespace veltramond::app
