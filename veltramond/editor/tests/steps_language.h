/*
 * Turns a text of groups and tasks into ParseData and builds the services of an editor on it.
 * Parser drives a Reader word by word and stores names, comments and offsets with the snapshot
 * they belong to. Completion, tips and parameter info get that data through ParseData::Of and use
 * tasks by name; symbols and folding use the stored ranges, which hold for the parsed snapshot.
 * The data is null before the first parse, so the services test for that. MakeLanguage loads the
 * definition and registers the services.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/marks/parse_error_tagger.h"
#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/editor/popups/code_snippet_provider.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/navigable_symbol.h"
#include "veltramond/editor/popups/parameter_info_provider.h"
#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/popups/quick_info_provider.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/popups/tag_quick_info_providers.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/parsing/parse_error.h"
#include "veltramond/text/parsing/parse_request.h"

/// A small language with everything that the editor does for one. Read from top to bottom, this is how such services are
/// written. Each is a class of its own; the last function registers them.
///
///     group Kitchen {
///         # Bakes until it is brown.
///         task Bake(dough, minutes) {
///             Heat(180)
///         }
///     }
namespace veltramond::editor::steps {

// 1. What there is in a text: groups of tasks. The parser runs on its own thread, so what it hands over never changes.
// Offsets are those of the text that was parsed: whoever uses them translates them to the present one.

struct Task {
    std::u16string name;
    std::u16string comment;
    std::vector<std::u16string> parameters;
    text::TextRange range;
    // Start of the name, not of the range: for `task Bake()` at offset 0 it is 5. Symbols
    // navigates to it.
    int32_t nameOffset = 0;
};

struct Group {
    std::u16string name;
    // From the word `group` to just behind its closing brace, or to the end of the text when that
    // is missing. Symbols also recognises a group by it.
    text::TextRange range;
    std::vector<Task> tasks;
};

class ParseData final : public Object, public text::parsing::IParseData, public text::parsing::IParseErrorProvider {
    CLASS(ParseData, Object)
public:
    explicit ParseData(Ref<text::TextSnapshot> snapshot) : snapshot(std::move(snapshot)) {}

    std::vector<Group> groups;
    std::vector<text::parsing::ParseError> errors;

    /// Of a document; null before it was parsed.
    static Ref<ParseData> Of(const text::TextDocument& document) {
        // The cast to a reference throws std::bad_cast for a document that is no CodeDocument, so
        // callers have just null to test for.
        return base::As<ParseData>(dynamic_cast<const text::CodeDocument&>(document).ParseData());
    }
    // Searches in the order of the text, so of two tasks with the same name the first one wins.
    // The pointer leads into this object: hold the Ref while using it, or copy the task.
    const Task* FindTask(std::u16string_view name) const {
        for (const auto& group : groups)
            for (const auto& task : group.tasks)
                if (task.name == name) return &task;
        return nullptr;
    }

    // The editor marks these.
    const std::vector<text::parsing::ParseError>& Errors() const override { return errors; }
    Ref<text::TextSnapshot> Snapshot() const override { return snapshot; }

private:
    Ref<text::TextSnapshot> snapshot;
};

// 2. The parser. This one reads words; text/tests/parsing_json.h shows how to write a grammar.

class Parser final : public text::parsing::ParserBase {
    CLASS(Parser, text::parsing::ParserBase)
public:
    Parser() : ParserBase(u"Steps") {}
    Ref<text::parsing::IParseData> Parse(text::parsing::ParseRequest& request) override;
};

/// One word, sign or comment after another.
class Reader {
public:
    explicit Reader(std::u16string text) : text(std::move(text)) { Next(); }

    const std::u16string& Current() const { return current; }
    bool IsWord() const { return !current.empty() && base::IsLetterOrDigit(current[0]); }
    bool IsAtEnd() const { return current.empty(); }
    /// The comment in front of the current word.
    const std::u16string& Comment() const { return comment; }
    // `place` stands right behind the current word, so its start lies one word length back. At the
    // end of the text the word is empty and both offsets equal the text's length.
    int32_t Start() const { return static_cast<int32_t>(place - current.size()); }
    int32_t End() const { return static_cast<int32_t>(place); }

    void Next() {
        // A comment belongs to the word directly behind it. Whoever wants it must read Comment()
        // before moving on.
        comment.clear();
        // Passes white space and comments in any mix. Of several comment lines in a row the last
        // one remains, as each replaces the one before.
        while (place < text.size() && (base::IsWhiteSpace(text[place]) || text[place] == u'#')) {
            if (text[place++] != u'#') continue;
            // find gives npos when the last line has no line end; the minimum turns that into the
            // end of the text.
            size_t lineEnd = std::min(text.find(u'\n', place), text.size());
            comment = base::Trim(std::u16string_view(text).substr(place, lineEnd - place));
            place = lineEnd;
        }
        size_t start = place;
        while (place < text.size() && base::IsLetterOrDigit(text[place])) ++place;
        // A sign becomes a word of one character: `Heat(180)` is read as `Heat`, `(`, `180`, `)`.
        // Without this step `place` would stand still at a sign and the parser's loops would not
        // end.
        if (place == start && place < text.size()) ++place;
        current = text.substr(start, place - start);
    }
    // Stays where it is when something else stands here. Callers that ignore the result thereby
    // tolerate a missing comma or brace.
    bool Skip(std::u16string_view expected) {
        bool isThere = current == expected;
        if (isThere) Next();
        return isThere;
    }
    std::u16string TakeWord() {
        // A copy, because Next() overwrites `current`. At a sign the result is empty and nothing
        // is passed, so a missing name swallows nothing.
        std::u16string word = IsWord() ? current : u"";
        if (!word.empty()) Next();
        return word;
    }

private:
    std::u16string text;
    size_t place = 0;
    std::u16string current;
    std::u16string comment;
};

// Expects the reader on the word `task` and leaves it behind the closing brace. Missing parts stay
// empty and are not reported.
inline Task ReadTask(Reader& reader) {
    Task task;
    task.range.startOffset = reader.Start();
    task.comment = reader.Comment();
    reader.Next();
    task.nameOffset = reader.Start();
    task.name = reader.TakeWord();
    if (reader.Skip(u"(")) {
        // Ends at the first word that is a sign, after an optional comma: `(a b)` gives two
        // parameters just as `(a, b)` does.
        while (reader.IsWord()) {
            task.parameters.push_back(reader.TakeWord());
            reader.Skip(u",");
        }
        reader.Skip(u")");
    }
    // Finds the end of the body by counting braces. In `{ Heat(180) }` depth goes to 1 and back to
    // 0, which ends the loop. A `}` without a `{` before it makes depth -1 and ends the task too;
    // an unclosed body runs to the end of the text.
    for (int depth = 0; !reader.IsAtEnd(); reader.Next()) {
        if (reader.Current() == u"{") ++depth;
        if (reader.Current() == u"}" && --depth <= 0) break;
    }
    // Taken while the closing brace is still the current word, so that the range includes it.
    task.range.endOffset = reader.End();
    reader.Next();
    return task;
}

inline Ref<text::parsing::IParseData> Parser::Parse(text::parsing::ParseRequest& request) {
    auto snapshot = request.Snapshot();
    auto data = Make<ParseData>(snapshot);
    // Reader ends a comment at '\n', hence this line terminator. Its offsets are used on the
    // snapshot as they are.
    Reader reader(snapshot->GetText(text::LineTerminator::Newline));
    while (!reader.IsAtEnd()) {
        // Each word outside a group gets an error of its own: `x y` gives two. The parser moves on
        // after each, so the loop ends and later groups are still found.
        if (reader.Current() != u"group") {
            text::parsing::ParseError error(text::parsing::ParseErrorLevel::Error, u"Only a group can stand here.",
                                            snapshot->TextRangeToPositionRange({reader.Start(), reader.End()}));
            data->errors.push_back(error);
            reader.Next();
            continue;
        }
        Group group;
        group.range.startOffset = reader.Start();
        reader.Next();
        group.name = reader.TakeWord();
        reader.Skip(u"{");
        // ReadTask passes the braces of its task, so a `}` seen here closes the group. Other words
        // between tasks are skipped without an error.
        while (!reader.IsAtEnd() && reader.Current() != u"}") {
            reader.Current() == u"task" ? group.tasks.push_back(ReadTask(reader)) : reader.Next();
        }
        group.range.endOffset = reader.End();
        reader.Next();
        data->groups.push_back(std::move(group));
    }
    return data;
}

// 3. Colours and tokens come from a definition, as in app/core/languages/.

inline constexpr std::string_view Definition = R"(
<LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Steps">
  <LanguageDefinition.ClassificationTypes>
    <ClassificationType Key="Comment" DefaultStyle="#FF57A64A"/>
    <ClassificationType Key="Keyword" DefaultStyle="#FF569CD6"/>
  </LanguageDefinition.ClassificationTypes>
  <LanguageDefinition.Lexer>
    <DynamicLexer>
      <State Key="Default">
        <ExplicitPatternGroup TokenKey="Keyword" ClassificationTypeKey="Keyword" LookAheadPattern="{NonWordMacro}|\z">
          <ExplicitPatterns>group task</ExplicitPatterns>
        </ExplicitPatternGroup>
        <RegexPatternGroup TokenKey="Word" Pattern="{WordMacro}+"/>
        <RegexPatternGroup TokenKey="Comment" ClassificationTypeKey="Comment" Pattern="# .*"/>
      </State>
    </DynamicLexer>
  </LanguageDefinition.Lexer>
</LanguageDefinition>)";

// 4. What tips say about a task. Text from a document is escaped, or it would be taken for markup. The text is made when
// somebody looks, and not for every task that a list might show.

class TaskContent final : public Object, public IContentProvider, public IParameterizedContentProvider {
    CLASS(TaskContent, Object)
public:
    // Keeps a copy of the task, so the content stays usable when a later parse replaces the data
    // it came from.
    TaskContent(const EditorView& view, Task task) : registry(view.HighlightingStyleRegistry()), task(std::move(task)) {}

    /// The argument that is being typed.
    std::optional<int> ParameterIndex() const override { return parameterIndex; }
    void SetParameterIndex(std::optional<int> value) override { parameterIndex = value; }

    Ref<platform::FrameworkElement> GetContent() override {
        std::vector<std::u16string> parameters;
        for (const auto& name : task.parameters) parameters.push_back(HtmlContentProvider::Escape(name));
        std::u16string markup = HtmlContentProvider::Escape(task.name) + u"(" +
                                TipMarkup::Parameters(parameters, parameterIndex) + u")" +
                                TipMarkup(registry).Documentation(task.comment);
        return HtmlContentProvider(markup).GetContent();
    }

private:
    Ref<HighlightingStyleRegistry> registry;
    Task task;
    std::optional<int> parameterIndex;
};

// 5. Completion. Ctrl+Space asks for it, and the first letter of a word: that is what the sink is for.

class CompletionProvider final : public CompletionProviderBase, public IEditorDocumentTextChangeEventSink {
    CLASS(CompletionProvider, CompletionProviderBase)
public:
    CompletionProvider() : CompletionProviderBase(u"Steps") {}

    bool RequestSession(EditorView& view, bool canCommitWithoutPopup) override {
        auto reader = view.CurrentSnapshot()->GetReader(view.Selection().EndOffset());
        auto token = reader.PeekTokenReverse();
        // No list inside a comment. Without a token before the caret, as in an empty text, the
        // list does open.
        if (token && token->Key() == u"Comment") return false;

        auto session = Make<CompletionSession>();
        std::vector<Ref<CompletionItem>> items;
        for (auto keyword : {u"group", u"task"}) {
            items.push_back(
                Make<CompletionItem>(std::u16string(keyword), CommonImageSourceProvider::Of(CommonImageKind::Keyword)));
        }
        // Without parsed data the list still offers the keywords. Offsets play no part here, so
        // data from an earlier text needs no translation.
        if (auto data = ParseData::Of(*view.Corvanta().Document())) {
            for (const auto& group : data->groups) {
                for (const auto& task : group.tasks) {
                    items.push_back(Make<CompletionItem>(task.name,
                                                         CommonImageSourceProvider::Of(CommonImageKind::MethodPublic),
                                                         Make<TaskContent>(view, task)));
                }
            }
        }
        session->Items().AddRange(std::move(items));
        session->SortItems();
        session->SetMatchOptions(CompletionMatchOptions::UseAcronyms);
        session->SetCanFilterUnmatchedItems(true);
        session->SetCanCommitWithoutPopup(canCommitWithoutPopup);
        session->Open(view);
        return true;
    }

    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override {
        // Another control may show the same document.
        bool isTypedHere = arguments.IsTypedWordStart() && arguments.IsTypedIn(corvanta);
        bool isOpen = corvanta.Vessimar().Sessions().Contains(VessimarSessionTypes::Completion);
        if (isTypedHere && !isOpen) RequestSession(*corvanta.ActiveView(), false);
    }
};

// 6. Tips on what the pointer rests on. The context says what that is; as long as it is equal, the tip stays.

struct TaskContext {
    // The word with its snapshot. Positions inside one word yield equal contexts, for instance the
    // `a` and the `e` of `Bake`.
    text::TextSnapshotRange word;
    bool operator==(const TaskContext&) const = default;
};

}  // namespace veltramond::editor::steps

// Lets a TaskContext be held in a Value, as TaskTips needs below. The macro takes the qualified
// name at global scope, so the namespace is closed around it.
VALUE_TYPE(veltramond::editor::steps::TaskContext, u"TaskContext")

namespace veltramond::editor::steps {

// GetContext decides whether there is a tip at an offset, and Open shows it. The context carries
// just the word, so both look the task up by its text.
class TaskTips final : public QuickInfoProvider<TaskContext> {
    CLASS(TaskTips, QuickInfoProvider<TaskContext>)
public:
    TaskTips() : QuickInfoProvider(u"Steps") {}

    using QuickInfoProviderBase::GetContext;
    // The using declaration above keeps the base's other overloads visible, which this one would
    // hide. An empty Value means no tip.
    Value GetContext(EditorView& view, int32_t offset) override {
        const auto& snapshot = view.CurrentSnapshot();
        text::TextSnapshotRange word(snapshot, snapshot->GetWordTextRange(offset));
        return FindTask(word) ? Value(TaskContext{word}) : Value();
    }

protected:
    bool Open(EditorView& view, const TaskContext& context) override {
        auto session = Make<QuickInfoSession>();
        session->SetContext(context);
        session->SetContent(Value(TaskContent(view, *FindTask(context.word)).GetContent()));
        session->Open(view, context.word.TextRange());
        return session->IsOpen();
    }

private:
    static std::optional<Task> FindTask(const text::TextSnapshotRange& word) {
        // Whatever word equals a task's name counts, so a call and a declaration get the same tip.
        // The result is a copy because `data` is released on return and the pointer leads into it.
        auto data = ParseData::Of(*word.Snapshot()->Document());
        const Task* task = data ? data->FindTask(word.GetText(text::LineTerminator::Newline)) : nullptr;
        return task ? std::optional(*task) : std::nullopt;
    }
};

// 7. The parameters of the call that is being typed. The base follows the caret: it marks the current argument, and closes
// the tip when the call is left.

class ParameterTips final : public CaretParameterInfoProvider {
    CLASS(ParameterTips, CaretParameterInfoProvider)
public:
    ParameterTips() : CaretParameterInfoProvider(u"Steps") {}

protected:
    struct Call final : CallAtCaret {
        std::u16string name;
        int32_t offset = 0;
        int argument = 0;

        text::TextRange TextRange() const override { return text::TextRange(offset); }
        std::vector<Ref<SignatureItem>> FindSignatures(EditorView& view) const override {
            auto data = ParseData::Of(*view.Corvanta().Document());
            const Task* task = data ? data->FindTask(name) : nullptr;
            if (!task) return {};
            return {Make<SignatureItem>(Make<TaskContent>(view, *task))};
        }
        std::optional<int> FindParameter(const SignatureItem&) const override { return argument; }
    };

    /// Calls stand in one line.
    std::unique_ptr<CallAtCaret> FindCall(EditorView& view) const override {
        // Reads backwards from the caret and counts commas up to the opening parenthesis. In
        // `Bake(1,|` it passes `,`, which makes argument 1, then `1`, then `(`, and takes the word
        // before that. Whether such a task exists is left to FindSignatures.
        auto call = std::make_unique<Call>();
        auto reader = view.CurrentSnapshot()->GetReader(view.Selection().EndOffset());
        while (!reader.IsAtSnapshotLineStart()) {
            char16_t character = reader.ReadCharacterReverse();
            if (character == u')') return nullptr;
            if (character == u',') ++call->argument;
            if (character != u'(') continue;
            // The reader now stands at the `(`, so one less is the last letter of the name. With
            // `Bake(` at offset 0 the `(` is at 4, and the word at 3 is `Bake`.
            auto word = view.CurrentSnapshot()->GetWordTextRange(reader.Offset() - 1);
            call->offset = word.startOffset;
            call->name = view.CurrentSnapshot()->GetSubstring(word);
            return call;
        }
        return nullptr;
    }
};

// 8. The symbols above the text.

class Symbols final : public Object, public INavigableSymbolProvider {
    CLASS(Symbols, Object)
public:
    // Without a parent this gives the groups, with a group as parent its tasks. For a task as
    // parent the set stays empty, since its range equals that of no group.
    NavigableSymbolSet GetSymbols(const NavigableRequestContext&, const text::TextSnapshotOffset& snapshotOffset,
                                  const Ref<NavigableSymbol>& parentSymbol) override {
        NavigableSymbolSet set;
        auto data = ParseData::Of(*snapshotOffset.Snapshot()->Document());
        if (!data) return set;
        auto add = [&](const std::u16string& name, const text::TextRange& range, std::u16string_view picture) {
            std::u16string markup = TipMarkup::Picture(picture) + HtmlContentProvider::Escape(name);
            set.symbols.push_back(
                Make<NavigableSymbol>(text::TextSnapshotRange(data->Snapshot(), range), Make<HtmlContentProvider>(markup)));
        };
        for (const auto& group : data->groups) {
            if (!parentSymbol) add(group.name, group.range, u"ClassPublic");
            // The parent is matched by its range, so it must come from data with the same offsets.
            if (!parentSymbol || parentSymbol->SnapshotRange().TextRange() != group.range) continue;
            for (const auto& task : group.tasks) {
                add(task.name, task.range, u"MethodPublic");
                // `back()` is the symbol that `add` has just appended. Navigation goes to the name
                // instead of the word `task`.
                set.symbols.back()->SetNavigationSnapshotOffset({data->Snapshot(), task.nameOffset});
            }
        }
        return set;
    }
};

// 9. Folding: the regions of the parsed text, moved to the present one.

class Regions final : public RangeOutliningSourceBase {
    CLASS(Regions, RangeOutliningSourceBase)
public:
    // The offsets belong to the parsed snapshot, which the base is given here. Nodes follow the
    // order of the text, a group before its tasks.
    explicit Regions(const ParseData& data) : RangeOutliningSourceBase(data.Snapshot()) {
        static const auto definition = Make<OutliningNodeDefinition>(u"Steps");
        for (const auto& group : data.groups) {
            AddNode(group.range, definition);
            for (const auto& task : group.tasks) AddNode(task.range, definition);
        }
    }
};

class Outliner final : public Object, public IOutliner {
    CLASS(Outliner, Object)
public:
    // The regions come from parsed data, so a change of text brings nothing new until the parser
    // is done.
    AutomaticOutliningUpdateTrigger UpdateTrigger() const override {
        return AutomaticOutliningUpdateTrigger::ParseDataChanged;
    }
    Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const override {
        auto document = snapshot->Document();
        auto data = document ? ParseData::Of(*document) : nullptr;
        if (!data) return nullptr;
        auto regions = Make<Regions>(*data);
        // The text may have changed since the parse, so the ranges are moved from the parsed
        // snapshot to the requested one.
        regions->TranslateTo(snapshot);
        return regions;
    }
};

// 10. Snippets: a shortcut and Tab, or the list of "Insert Snippet". They may as well come from files.

inline Ref<CodeSnippetProvider> MakeSnippets() {
    auto snippet = Make<CodeSnippet>();
    snippet->title = u"Task";
    snippet->shortcut = u"t";
    snippet->description = u"A task that does itself";
    snippet->snippetTypes = CodeSnippetTypes::Expansion | CodeSnippetTypes::SurroundsWith;
    // `$name$` and `$what$` stand twice each and are declared below; `$selected$` and `$end$` have
    // no declaration. With the defaults the first line reads `task Work(thing) {` and the call in
    // the body `Work(thing)`.
    snippet->codeText = u"task $name$($what$) {\n\t$selected$$end$\n\t$name$($what$)\n}";
    snippet->declarations = {{.id = u"name", .defaultText = u"Work", .toolTip = u"What to call it"},
                             {.id = u"what", .defaultText = u"thing"}};
    auto folder = Make<CodeSnippetFolder>(u"Steps");
    folder->items.push_back(snippet);
    auto provider = Make<CodeSnippetProvider>(u"Steps");
    provider->SetRootFolder(folder);
    return provider;
}

// 11. All of it together. One language serves all documents: `document->SetLanguage(MakeLanguage())`.

/// What helps the user in popups.
inline void RegisterHelp(text::SyntaxLanguage& language) {
    language.RegisterService<text::parsing::IParser>(Make<Parser>());
    language.RegisterService<ICompletionProvider>(Make<CompletionProvider>());
    language.RegisterService<IQuickInfoProvider>(Make<TaskTips>());
    language.RegisterService<IParameterInfoProvider>(Make<ParameterTips>());
    language.RegisterService<INavigableSymbolProvider>(Make<Symbols>());
    language.RegisterService<ICodeSnippetProvider>(MakeSnippets());
}

inline Ref<text::SyntaxLanguage> MakeLanguage() {
    auto language = Make<text::SyntaxLanguage>(u"Steps");
    // Token keys come from here too: CompletionProvider relies on the key `Comment` to stay quiet
    // in comments.
    SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, Definition);
    RegisterHelp(*language);
    language->RegisterService<IOutliner>(Make<Outliner>());

    // What the editor does by itself for every language that wants it: it marks the parser's errors, and says in tips what
    // is wrong and what a folded region hides.
    const Type* errors = &base::TypeOf<ParseErrorTagger>();
    language->RegisterService(errors, Make<text::CodeDocumentTaggerProvider<ParseErrorTagger>>(errors));
    // Both are registered under their own types and so stand beside TaskTips, whose key is
    // IQuickInfoProvider.
    language->RegisterService<SquiggleTagQuickInfoProvider>(Make<SquiggleTagQuickInfoProvider>());
    language->RegisterService<CollapsedRegionQuickInfoProvider>(Make<CollapsedRegionQuickInfoProvider>());
    return language;
}

}  // namespace veltramond::editor::steps
