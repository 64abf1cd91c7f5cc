/*
 * Turns an XML language definition into a working language: it registers the classification types,
 * builds a dynamic lexer with its states, scopes and pattern groups, and attaches both lexer and
 * example text to the language as services. ReadInto sets the order, since the lexer part looks up
 * types that the first part registers. Elements may refer to other definitions, which nested
 * readers load with the same context, so that its map of languages can share them and notice
 * circles. Some faults are logged and skipped, others go through Fail.
 */
#include "veltramond/editor/highlighting/language_definition_reader.h"

#include "veltramond/base/log.h"
#include "veltramond/base/resource.h"
#include "veltramond/editor/editing/auto_corrector.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/string_helper.h"

#include <algorithm>

namespace veltramond::editor {
namespace {

constexpr std::u16string_view ExplicitGroup = u"ExplicitPatternGroup";
constexpr std::u16string_view RegexGroup = u"RegexPatternGroup";
constexpr std::u16string_view WordList = u"ExplicitPatterns";
constexpr std::u16string_view Blanks = u" \t\r\n";

/// "#FF0000FF,True": foreground, bold, italic, background, and whether that goes on behind the end of the line.
Ref<HighlightingStyle> ParseDefaultStyle(std::u16string_view text) {
    std::vector<std::u16string_view> fields(5);
    // Takes the text up to the next comma, then drops it with the comma. For "#FF0000FF,True" the
    // first round takes 9 characters and removes 10, the second takes "True" and removes min(4, 5)
    // = 4, and the last three fields stay empty. Anything behind a fifth field is ignored.
    for (std::u16string_view& field : fields) {
        field = text.substr(0, text.find(u','));
        text.remove_prefix(std::min(text.size(), field.size() + 1));
    }
    return Make<HighlightingStyle>(ParseColor(fields[0]), ParseColor(fields[3]), ParseBoolean(fields[1]),
                                   ParseBoolean(fields[2]), ui::LineKind::None, ParseBoolean(fields[4]).value_or(false));
}

}  // namespace

// The context's own registry comes first, then the ambient one. The result is null if neither
// knows the key.
Ref<text::IClassificationType> LanguageDefinitionContext::FindClassificationType(std::u16string_view key) const {
    auto type = registry ? registry->GetClassificationType(key) : nullptr;
    return type ? type : AmbientHighlightingStyleRegistry::Instance()->GetClassificationType(key);
}

LanguageDefinitionReader::LanguageDefinitionReader(LanguageDefinitionContext& context, std::string_view text,
                                                   std::u16string fileName)
    : context(context), file(text, std::move(fileName)) {}

// A wrong root is logged and the target stays untouched. The words are checked before anything is
// built. The language is set before the lexer is read, because the lexer takes its key from it,
// and the types come before the lexer, because a state or group that names a type not yet
// registered would get null.
void LanguageDefinitionReader::ReadInto(const Ref<text::SyntaxLanguage>& target) {
    if (!LanguageKey()) return base::Log(file.Name() + u" holds no <LanguageDefinition> with a LanguageKey.");
    CheckWords();
    language = target;
    ReadClassificationTypes();
    ReadLexer();
    ReadExampleText();
}

// Stricter than ReadInto: a referenced definition without a key is a failure, not just a log
// entry. The dereference below relies on Fail not returning.
Ref<text::SyntaxLanguage> LanguageDefinitionReader::ReadChildLanguage() {
    auto key = LanguageKey();
    if (!key) file.Fail(file.Root(), u"LanguageKey", u"<LanguageDefinition> with a LanguageKey was expected.");
    ReadInto(Make<text::SyntaxLanguage>(*key));
    return language;
}

// Both the element's name and its namespace have to match. Otherwise there is no key, whatever
// attributes the root has.
std::optional<std::u16string> LanguageDefinitionReader::LanguageKey() const {
    const base::XmlName& name = file.Root().name;
    bool isDefinition =
        name.localName == u"LanguageDefinition" && name.namespaceName == SyntaxLanguageDefinitionSerializer::NamespaceName;
    return isDefinition ? file.Text(file.Root(), u"LanguageKey") : std::nullopt;
}

// --- Elements

LanguageDefinitionReader::Elements LanguageDefinitionReader::ItemsOf(const Element& parent, std::u16string_view property,
                                                                     Names names) const {
    const std::u16string& ourNamespace = file.Root().name.namespaceName;
    // With a property, the items stand in an element named after parent and property: "Scopes" in
    // <State> means <State.Scopes>. With an empty property, the parent's own children are
    // searched.
    const Element* collection =
        property.empty() ? &parent : parent.Child({ourNamespace, parent.name.localName + u"." + std::u16string(property)});
    Elements items;
    if (!collection) return items;
    // Elements of other names or namespaces are passed over without a message. The result points
    // into the parsed file and keeps the order of the document.
    for (const Element& child : collection->children) {
        bool isWanted =
            child.name.namespaceName == ourNamespace && std::ranges::find(names, child.name.localName) != names.end();
        if (isWanted) items.push_back(&child);
    }
    return items;
}

LanguageDefinitionReader::Elements LanguageDefinitionReader::ItemsOrChildrenOf(const Element& parent,
                                                                               std::u16string_view property,
                                                                               Names names) const {
    // The wrapping property element may be left out. Direct children count only if the wrapper is
    // absent or holds nothing wanted.
    Elements items = ItemsOf(parent, property, names);
    return items.empty() ? ItemsOf(parent, {}, names) : items;
}

// --- Kinds of text

void LanguageDefinitionReader::ReadClassificationTypes() {
    const auto& registry = context.registry ? context.registry : AmbientHighlightingStyleRegistry::Instance();
    for (const Element* element : ItemsOf(file.Root(), u"ClassificationTypes", {u"ClassificationType"})) {
        auto key = file.Text(*element, u"Key");
        // The first definition of a key wins, including one from the ambient registry or from
        // further up in the same file. The style of a repeated one is not even read.
        if (!key || context.FindClassificationType(*key)) continue;
        auto description = element->Attribute(u"Description").value_or(text::StringHelper::CreateDescription(*key));
        registry->Register(Make<text::ClassificationType>(*key, description), ReadStyle(*element));
    }
}

Ref<HighlightingStyle> LanguageDefinitionReader::ReadStyle(const Element& classificationType) const {
    // The short text form goes before the nested element, which is looked at only when there is no
    // such text. An argument error in the text is reported with the element and attribute it came
    // from.
    if (auto text = file.Text(classificationType, u"DefaultStyle")) {
        try {
            return ParseDefaultStyle(*text);
        } catch (const base::ArgumentException& failure) {
            file.Fail(classificationType, u"DefaultStyle", failure.Message());
        }
    }
    const Element* element = FirstOf(ItemsOrChildrenOf(classificationType, u"DefaultStyle", {u"HighlightingStyle"}));
    // An empty style and not null, because Register throws on a null style.
    if (!element) return Make<HighlightingStyle>();
    return Make<HighlightingStyle>(file.Color(*element, u"Foreground"), file.Color(*element, u"Background"),
                                   file.Boolean(*element, u"Bold"), file.Boolean(*element, u"Italic"), ui::LineKind::None,
                                   file.Boolean(*element, u"BackgroundSpansVirtualSpace").value_or(false));
}

void LanguageDefinitionReader::ReadExampleText() {
    // Searches the root's children for the property element itself, since the example is that
    // element's text and not an item inside it.
    const Element* element = FirstOf(ItemsOf(file.Root(), {}, {u"LanguageDefinition.ExampleText"}));
    if (!element) return;
    language->RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(element->text));
}

// --- Lexer

void LanguageDefinitionReader::CheckWords() const {
    using Piece = base::XmlReader::Piece;
    // The path of elements from the root to the current position. Level 0 in isIn is the innermost
    // element and level 1 its parent.
    std::vector<base::XmlName> open;
    auto isIn = [&](size_t level, std::u16string_view name) {
        return open.size() > level && open[open.size() - 1 - level].localName == name;
    };
    auto pieces = file.Pieces();
    while (pieces.Read() != Piece::End) {
        if (pieces.Current() == Piece::Element) open.push_back(pieces.Name());
        if (pieces.Current() == Piece::EndElement) open.pop_back();
        if (pieces.Current() != Piece::Text) continue;
        size_t start = pieces.Text().find_first_not_of(Blanks);
        // Matches what ReadPatterns takes up: words in <ExplicitPatterns> directly inside a
        // pattern group of either kind. Elsewhere in the lexer, words would be lost without
        // notice.
        bool isRead = isIn(0, WordList) && (isIn(1, ExplicitGroup) || isIn(1, RegexGroup));
        // open[0] is the root, so open[1] tells which part of the definition this is. Text outside
        // the lexer, such as the example text, is allowed.
        bool isInLexer = open.size() > 1 && open[1].localName == u"LanguageDefinition.Lexer";
        bool isOurs = open.back().namespaceName == file.Root().name.namespaceName;
        if (start == std::u16string::npos || isRead || !isInLexer || !isOurs) continue;
        // Adding start moves the reported position past leading blanks to the first word.
        pieces.Fail(u"No words were expected in <" + open.back().localName +
                        u">. Keywords stand in <ExplicitPatterns> inside an <ExplicitPatternGroup>.",
                    pieces.Offset() + start);
    }
}

void LanguageDefinitionReader::ReadLexer() {
    const Element* element = FirstOf(ItemsOf(file.Root(), u"Lexer", {u"DynamicLexer"}));
    // A definition without a lexer is valid. The language then gets none of the services below
    // from here.
    if (!element) return;
    lexer = Make<text::DynamicLexer>();
    if (!language->Key().empty()) lexer->SetKey(language->Key());
    for (const Element* macro : ItemsOf(*element, u"Macros", {u"Macro"})) {
        auto key = file.Text(*macro, u"Key");
        auto pattern = file.Text(*macro, u"Pattern");
        if (key && pattern) lexer->LexicalMacros().Add(Make<text::DynamicLexicalMacro>(*key, *pattern));
    }
    // Two passes: every state with a key has to exist before references between states are
    // resolved, or a reference to a later state would find nothing.
    Elements states = ItemsOrChildrenOf(*element, u"States", {u"State"});
    for (const Element* state : states) ReadState(*state);
    for (const Element* state : states) ReadChildStates(*state);

    language->RegisterService<text::IMergableLexer>(lexer);
    language->RegisterService<text::TokenTaggerProvider<>>(Make<text::TokenTaggerProvider<>>());
    // Has to come after the states, because reading them and their pattern groups is what sets the
    // flag.
    if (correctsLetterCase) language->RegisterService<AutoCorrectorBase>(Make<AutoCaseCorrector>());
}

void LanguageDefinitionReader::ReadState(const Element& element) {
    auto key = file.Text(element, u"Key");
    if (!key) return;
    // A key that the lexer already knows leads to the existing state. Its scopes and groups are
    // then added to, while the default token key and case sensitivity are set anew.
    if (!lexer->FindLexicalState(*key)) lexer->LexicalStates().Add(Make<text::DynamicLexicalState>(*key));
    text::DynamicLexicalState& state = *lexer->FindLexicalState(*key);

    if (auto id = file.Integer(element, u"Id")) state.SetId(*id);
    if (auto id = file.Integer(element, u"DefaultTokenId")) state.SetDefaultTokenId(*id);
    state.SetDefaultTokenKey(element.Attribute(u"DefaultTokenKey").value_or(std::u16string()));
    if (auto typeKey = file.Text(element, u"DefaultClassificationTypeKey"))
        state.SetDefaultClassificationType(context.FindClassificationType(*typeKey));
    state.SetDefaultCaseSensitivity(
        file.Member<text::CaseSensitivity>(element, u"DefaultCaseSensitivity").value_or(text::CaseSensitivity::Insensitive));
    // Gathers over all states and groups, so that a single one with AutoCorrect is enough for
    // ReadLexer to register the corrector.
    correctsLetterCase |= state.DefaultCaseSensitivity() == text::CaseSensitivity::AutoCorrect;

    // Scopes are taken only from <State.Scopes>, while pattern groups and the transition may also
    // stand directly in the state.
    for (const Element* scope : ItemsOf(element, u"Scopes", {u"Scope"})) state.LexicalScopes().Add(ReadScope(*scope));
    for (const Element* group : ItemsOrChildrenOf(element, u"PatternGroups", {ExplicitGroup, RegexGroup}))
        state.LexicalPatternGroups().Add(ReadPatternGroup(*group));
    if (const Element* transition = FirstOf(ItemsOrChildrenOf(element, u"Transition", {u"StateTransition"})))
        state.SetTransition(ReadTransition(*transition));
}

/// States may name others that stand further down.
void LanguageDefinitionReader::ReadChildStates(const Element& element) {
    auto key = file.Text(element, u"Key");
    if (!key) return;
    // Not null, because ReadState has already run for this element and added a state under the
    // same key.
    text::DynamicLexicalState& state = *lexer->FindLexicalState(*key);
    for (const Element* reference : ItemsOf(element, u"ChildStates", {u"StateRef"})) {
        auto child = lexer->LexicalStates().Find(file.Text(*reference, u"Key").value_or(std::u16string()));
        // A reference to an unknown state is left out without a message.
        if (child) state.ChildLexicalStates().Add(child);
    }
}

Ref<text::DynamicLexicalScope> LanguageDefinitionReader::ReadScope(const Element& element) {
    auto scope = Make<text::DynamicLexicalScope>();
    // Set only when the definition says something, so that the scope's own default holds
    // otherwise.
    if (auto isEnabled = file.Boolean(element, u"IsAncestorEndScopeCheckEnabled"))
        scope->SetIsAncestorEndScopeCheckEnabled(*isEnabled);
    scope->SetRememberedPattern(element.Attribute(u"RememberedPattern").value_or(std::u16string()));
    // At most one group is used for the start and one for the end. If several are given, the first
    // counts.
    if (const Element* group = FirstOf(ItemsOf(element, u"StartPatternGroup", {ExplicitGroup, RegexGroup})))
        scope->SetStartLexicalPatternGroup(ReadPatternGroup(*group));
    if (const Element* group = FirstOf(ItemsOf(element, u"EndPatternGroup", {ExplicitGroup, RegexGroup})))
        scope->SetEndLexicalPatternGroup(ReadPatternGroup(*group));
    if (const Element* transition = FirstOf(ItemsOf(element, u"Transition", {u"StateTransition"})))
        scope->SetTransition(ReadTransition(*transition));
    return scope;
}

Ref<text::DynamicLexicalPatternGroup> LanguageDefinitionReader::ReadPatternGroup(const Element& element) {
    // Callers pass only elements of the two group names, so whatever is not explicit is a regex
    // group.
    auto type = element.name.localName == ExplicitGroup ? text::DynamicLexicalPatternType::Explicit
                                                        : text::DynamicLexicalPatternType::Regex;
    auto typeKey = file.Text(element, u"ClassificationTypeKey");
    // An unknown type key gives the group a null type and no error.
    auto group = Make<text::DynamicLexicalPatternGroup>(type, element.Attribute(u"TokenKey"),
                                                        typeKey ? context.FindClassificationType(*typeKey) : nullptr);
    group->SetKey(element.Attribute(u"Key").value_or(std::u16string()));
    if (auto id = file.Integer(element, u"TokenId")) group->SetTokenId(*id);
    group->SetLookBehindPattern(element.Attribute(u"LookBehindPattern").value_or(std::u16string()));
    group->SetLookAheadPattern(element.Attribute(u"LookAheadPattern").value_or(std::u16string()));
    try {
        // An unreadable value raises an argument error, which is turned into a failure that names
        // this element.
        group->SetCaseSensitivity(file.Member<text::CaseSensitivity>(element, u"CaseSensitivity"));
    } catch (const base::ArgumentException& failure) {
        file.Fail(element, u"CaseSensitivity", failure.Message());
    }
    correctsLetterCase |= group->CaseSensitivity() == text::CaseSensitivity::AutoCorrect;
    ReadPatterns(element, group->Patterns());
    return group;
}

void LanguageDefinitionReader::ReadPatterns(const Element& element, text::DynamicLexicalPatternCollection& patterns) const {
    // Patterns may come from three places, which add up: the group's own Pattern, single pattern
    // elements with a Value, and word lists.
    if (auto pattern = file.Text(element, u"Pattern")) patterns.Add(*pattern);
    for (const Element& child : element.children) {
        if (child.name.localName == u"ExplicitPattern" || child.name.localName == u"RegexPattern") {
            if (auto pattern = file.Text(child, u"Value")) patterns.Add(*pattern);
        } else if (child.name.localName == WordList) {
            std::u16string_view words = child.text;
            // Each round skips blanks and cuts one word. In " int  long", the first word runs from
            // 1 to 4 and the second from 6 to the end, where find_first_of finds nothing and min
            // turns that into the size, 10. A pattern with a blank in it therefore cannot stand in
            // a word list and needs an element with a Value.
            for (size_t start = 0; (start = words.find_first_not_of(Blanks, start)) != words.npos;) {
                size_t end = std::min(words.find_first_of(Blanks, start), words.size());
                patterns.Add(std::u16string(words.substr(start, end - start)));
                start = end;
            }
        }
    }
}

// --- Other languages inside this one

Ref<text::LexicalStateTransition> LanguageDefinitionReader::ReadTransition(const Element& element) {
    using Link = text::LexicalStateTransition::ChildLanguageLink;
    const Element* reference = FirstOf(ItemsOrChildrenOf(element, u"ChildLanguage", {u"LanguageRef"}));
    // Without a reference, the transition leads back into the language that is being read.
    auto child = reference ? ReadLanguageRef(*reference) : language;
    if (!child) return nullptr;
    // For the language itself the member is used, because the lexer is registered as a service
    // only when ReadLexer is done.
    auto childLexer = reference ? child->GetService<text::IMergableLexer>() : lexer;
    // A transition needs a state to start in. Without one, null is returned and the caller sets no
    // transition.
    if (!childLexer || !childLexer->DefaultLexicalState()) return nullptr;

    Ref<text::DynamicLexicalScope> scope;
    if (const Element* scopeElement = FirstOf(ItemsOrChildrenOf(element, u"ChildScope", {u"Scope"}))) {
        scope = ReadScope(*scopeElement);
        // The transition starts it.
        scope->SetStartLexicalPatternGroup(nullptr);
        // ReadScope may have read a transition for this scope as well. It is dropped here.
        scope->SetTransition(nullptr);
    }
    auto state = base::As<text::LexicalState>(childLexer->DefaultLexicalState()->shared_from_this());
    // The link to another language is owning, so the transition keeps it alive. The one back to
    // its own language is weak: that language holds the lexer, which holds this transition, and an
    // owning link would close a circle that is never released.
    return Make<text::LexicalStateTransition>(child, state, scope, reference ? Link::Owning : Link::Weak);
}

Ref<text::SyntaxLanguage> LanguageDefinitionReader::ReadLanguageRef(const Element& element) {
    auto name = file.Text(element, u"ManifestResourceStreamName");
    if (!name) return nullptr;
    auto assembly = file.Text(element, u"AssemblyName").value_or(std::u16string());
    auto definition = base::Resource(base::ToUtf8(assembly), base::ToUtf8(*name));
    // A missing resource is only logged. The transition is then left out and the rest of the
    // definition is still read.
    if (!definition) {
        base::Log(file.Name() + u" includes the language definition " + *name + u", which does not exist.");
        return nullptr;
    }
    // The key is the address of the resource's text, so references that reach the same data share
    // one language.
    auto [place, isNew] = context.languages.try_emplace(definition->data());
    if (isNew) {
        // Until this assignment the entry is null, which marks the language as being read. If B
        // includes C and C includes B, the reader of C finds B's entry still null and fails
        // instead of recursing forever. Nested readers may add entries meanwhile, so place has to
        // stay valid across insertions.
        place->second = LanguageDefinitionReader(context, *definition, *name).ReadChildLanguage();
    } else if (!place->second) {
        file.Fail(element, u"ManifestResourceStreamName",
                  u"Another language was expected: " + *name + u" leads back to itself.");
    }
    return place->second;
}

}  // namespace veltramond::editor
