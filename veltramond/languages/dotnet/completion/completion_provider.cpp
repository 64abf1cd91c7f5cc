/*
 * Opens a completion list at the caret and fills it with what fits there. A typed character
 * arrives in NotifyDocumentTextChanged and may lead to Open, which a request reaches directly.
 * Open finds the context, has ListCode gather results, keywords and snippets in an ItemList, and
 * opens the session. From then on the session judges keys and typed text. The two halves share the
 * tag of an item, a number of Group that ItemList writes and the session reads.
 */
#include "veltramond/languages/dotnet/completion/completion_provider.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/code_snippet_provider.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/dotnet/completion/code_at_caret.h"
#include "veltramond/languages/dotnet/completion/documentation_tags.h"
#include "veltramond/languages/dotnet/completion/likely_items.h"
#include "veltramond/languages/dotnet/completion/result_content.h"
#include "veltramond/languages/dotnet/completion/string_resources.h"
#include "veltramond/languages/dotnet/resolution/expression_bounds.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/shared/completion_groups.h"

#include <array>
#include <unordered_map>

namespace veltramond::languages::dotnet {
namespace {

using base::Make;
using base::Ref;
using editor::CommonImageKind;
using editor::CommonImageSourceProvider;
using editor::CompletionItem;
using Location = DotNetContextLocation;

/// The groups that the buttons below the list filter by.
enum class Group { Variables, TypeMembers, Types, Namespaces, Keywords, CodeSnippets };

/// New names are written like known ones: only Tab, Enter and the pointer take an item. A name that is there already stays,
/// and gets the letters of its declaration where the language does not care about their case. Where a new name is as likely,
/// Enter takes only what somebody has chosen with the arrow keys, and so it does with namespaces everywhere.
class DotNetCompletionSession final : public editor::CompletionSession {
    CLASS(DotNetCompletionSession, editor::CompletionSession)
public:
    explicit DotNetCompletionSession(bool isCaseSensitive) : isCaseSensitive(isCaseSensitive) {}

    // Has to be set before the session opens, as Enter is judged by it from the first key on.
    void SetIsNewNameLikely(bool value) { isNewNameLikely = value; }

protected:
    void OnConstructed() override {
        CompletionSession::OnConstructed();
        SetMatchOptions(editor::CompletionMatchOptions::TargetsDisplayText | editor::CompletionMatchOptions::UseAcronyms);
        SetCanFilterUnmatchedItems(true);
        SetCommitCharacters({});
        // The matcher goes in front of those that the base class has set up, so the base has to be
        // constructed first.
        ItemMatchers().Insert(0, Make<RankedItemMatcher>(isCaseSensitive));
    }

    // The checks run from the most to the least certain: a word that is written in full, then
    // Enter without a choice, then the base class. Neither early return touches the arguments of
    // the key.
    void OnViewKeyDown(editor::EditorView& view, platform::KeyRoutedEventArgs& arguments) override {
        using platform::VirtualKey;
        VirtualKey key = arguments.Key();
        // False without a selection, so no group has to be checked for null below.
        auto isOf = [this](Group group) { return Selection() && Selection()->item->Tag() == base::Value(int(group)); };
        bool isSnippet = isOf(Group::CodeSnippets);
        // The line ends, or the snippet's own key takes it.
        bool goesOn = key == platform::VirtualKey::Enter || (key == platform::VirtualKey::Tab && isSnippet);
        if (goesOn && IsWritten()) return Leave();
        // In `class A : IFo` with `IFoo` selected, Enter closes the list and leaves `IFo` as it
        // is. After one press of Down it takes the item.
        bool needsChoice = isNewNameLikely || isOf(Group::Namespaces);
        if (key == VirtualKey::Enter && needsChoice && !isChosen) return Cancel();
        // Comes after the test of Enter, and stays set until text is typed.
        isChosen = isChosen || key == VirtualKey::Up || key == VirtualKey::Down || key == VirtualKey::PageUp ||
                   key == VirtualKey::PageDown;
        CompletionSession::OnViewKeyDown(view, arguments);
    }

    void OnViewTextInput(editor::EditorView& view, editor::TextCompositionEventArgs& arguments) override {
        // A new name is followed by neither.
        isChosen = false;
        // The word in front of either sign is finished, so its item is settled before the sign
        // goes any further.
        bool isUse = arguments.text == u"." || arguments.text == u"(";
        if (isUse && IsWritten()) return Leave();
        CompletionSession::OnViewTextInput(view, arguments);
    }

private:
    // False without a selection. Leave reads the selection unchecked and relies on this having
    // been asked first.
    bool IsWritten() const {
        if (!Selection()) return false;
        std::u16string typed = TypedText();
        std::u16string_view text = InsertedText(*Selection()->item);
        return isCaseSensitive ? typed == text : base::EqualsIgnoreCase(typed, text);
    }
    // With `Console` in the list, a typed `Console` cancels, as there is nothing to change, and a
    // typed `console` commits to get the letters of the declaration. In a case-sensitive language
    // IsWritten has already asked for equal text, so this cancels there.
    void Leave() { TypedText() == InsertedText(*Selection()->item) ? Cancel() : Commit(); }

    bool isCaseSensitive;
    bool isNewNameLikely = false;
    // Set by the arrow and page keys, and cleared by typed text, because the selection may then
    // move to an item that nobody has picked.
    bool isChosen = false;
};

// The entries stand in the order of Group, whose numbers are the tags of the items. A new group
// has to take the same position in both.
std::array<CompletionGroup, 6> Groups() {
    return {{
        {u"Variables", SR::GetString(SRName::VessimarCompletionFilterButtonVariablesToolTip), CommonImageKind::Parameter},
        {u"TypeMembers", SR::GetString(SRName::VessimarCompletionFilterButtonTypeMembersToolTip),
         CommonImageKind::MethodPublic},
        {u"Types", SR::GetString(SRName::VessimarCompletionFilterButtonTypesToolTip), CommonImageKind::ClassPublic},
        {u"Namespaces", SR::GetString(SRName::VessimarCompletionFilterButtonNamespacesToolTip), CommonImageKind::Namespace},
        {u"Keywords", SR::GetString(SRName::VessimarCompletionFilterButtonKeywordsToolTip), CommonImageKind::Keyword},
        {u"CodeSnippets", SR::GetString(SRName::VessimarCompletionFilterButtonCodeSnippetsToolTip),
         CommonImageKind::CodeSnippet},
    }};
}

Group GroupOf(ResolverResultKind kind) {
    switch (kind) {
        case ResolverResultKind::Namespace:
            return Group::Namespaces;
        case ResolverResultKind::Type:
            return Group::Types;
        case ResolverResultKind::TypeMember:
            return Group::TypeMembers;
        // Parameters and variables end here, and so does any kind without a case of its own.
        default:
            return Group::Variables;
    }
}

// Returns a set of KeywordPlace bits, and AddKeywords takes each group that shares a bit with it.
// ReturnType gives 1 | 8 = 9, which lets in the words for types and `void`, while 9 & 2 = 0 keeps
// out those for expressions.
int PlacesOf(Location location) {
    using enum KeywordPlace;
    switch (location) {
        case Location::None:
            // Sets the bits of all places. No other case contains Elsewhere, so words of that
            // group are offered here alone.
            return 0xFF;
        case Location::ExpressionStart:
            return int(Type) | int(Expression);
        case Location::ObjectCreationExpressionType:
        case Location::Type:
            return int(Type);
        case Location::LocalVariableType:
            return int(Type) | int(ImplicitType);
        case Location::ReturnType:
            return int(Type) | int(Void);
        case Location::Select:
            return int(Case);
        case Location::EventSource:
            return int(EventSource);
        default:
            // No bit is set, so no keyword is listed.
            return 0;
    }
}

/// Whether another constructor can be called there, as the first thing that this one does.
bool CanCallConstructor(const DotNetContext& context) {
    // The own object comes in two forms, as a member access of the kind `this` or base, or as an
    // instance expression. Without a target both casts give null and the answer is false.
    const auto* access = dynamic_cast<const MemberAccess*>(context.targetExpression);
    bool isOwnObject = access ? access->kind == MemberAccessKind::BaseType || access->kind == MemberAccessKind::ThisType
                              : dynamic_cast<const InstanceExpression*>(context.targetExpression) != nullptr;
    // For any other target the walk starts at null and ends at once. Otherwise it climbs to the
    // nearest constructor, however deep the caret is inside it.
    const auto* node = isOwnObject ? context.containingAstNode : nullptr;
    while (node && node->Id() != DotNetAstNodeId::ConstructorDeclaration) node = node->Parent();
    // A static constructor has no object on which another one could run.
    return node && !Has(static_cast<const ConstructorDeclaration*>(node)->modifiers, Modifiers::Static);
}

/// The items of one list, one for each text. Of several results with one name, the first is the nearest.
class ItemList {
public:
    /// The token is the one in front of the typed word.
    ItemList(const CompletionTable& table, Ref<ResolvedPlace> place, CaretToken before, Wanted wanted)
        : table(table), place(std::move(place)), ranking(table, this->place->Context(), before, wanted) {}

    /// What is written in front of each name.
    void AddResults(std::u16string_view prefix) {
        // The results have to be added in their given order, because Add keeps the first item of
        // each text.
        for (const ResolverResult& result : place->Results()) AddResult(result, prefix);
        std::u16string_view constructor = table.contexts.rules.constructorName;
        if (!constructor.empty() && CanCallConstructor(place->Context()))
            Add(constructor, constructor, CommonImageKind::MethodPublic, Group::TypeMembers, 0);
    }

    /// All that can stand there, or only what is common. None follows itself.
    void AddKeywords(bool onlyCommon, std::u16string_view wordBefore) {
        // Hides the member of the same name inside this method. Add still works with the member.
        int places = PlacesOf(place->Context().location);
        for (const KeywordGroup& group : table.keywords) {
            if ((places & int(group.place)) == 0) continue;
            for (std::u16string_view word : group.words) {
                // Behind `public` the list does not offer `public` again.
                if ((onlyCommon && !ranking.IsCommon(word)) || base::EqualsIgnoreCase(word, wordBefore)) continue;
                // A word that names a type, such as `int`, gets the picture and the description of
                // that type. Any other gets the keyword picture and no description.
                const ResolverResult* type = place->FindNativeType(word);
                auto image = type ? ImageOf(*type) : std::nullopt;
                Add(word, word, image.value_or(CommonImageKind::Keyword), Group::Keywords, ranking.OfWord(word), type);
            }
        }
    }

    /// They take the place of keywords with the same text.
    void AddSnippets(editor::EditorView& view, const Ref<editor::CodeSnippetFolder>& folder) {
        // Folders are walked recursively, and a null one, be it the root or an inner one, ends its
        // branch.
        if (!folder) return;
        for (const auto& snippet : folder->items) {
            if (snippet->shortcut.empty()) continue;
            auto description = Make<SnippetContent>(snippet, view.ReadableStyles());
            const auto& image = CommonImageSourceProvider::Of(CommonImageKind::CodeSnippet);
            auto item =
                Make<RankedItem>(ranking.OfWord(snippet->shortcut), snippet->shortcut, image, std::move(description));
            item->SetTag(base::Value(int(Group::CodeSnippets)));
            // The index is taken before anything is pushed, so it is right for a new item. A known
            // text keeps its index and only its item is exchanged: if `for` is at 12, the snippet
            // `for` goes to 12. This holds for any item with that text, also for an earlier
            // snippet, so here the last one wins, unlike in Add.
            auto [known, isNew] = places.try_emplace(item->Text(), items.size());
            isNew ? items.push_back(std::move(item)) : void(items[known->second] = std::move(item));
        }
        for (const auto& inner : folder->folders) AddSnippets(view, inner);
    }

    // Has to be the last call. The items are moved out while the map keeps its indexes, which then
    // point to nothing.
    void MoveTo(editor::CompletionSession& session, editor::EditorView& view) {
        session.Items().AddRange(std::move(items));
        AddGroupButtons(session, Groups(), view.DefaultBackgroundColor());
        session.SortItems();
    }

private:
    void AddResult(const ResolverResult& result, std::u16string_view prefix) {
        std::u16string text(result.name);
        bool isGeneric = false;
        if (result.kind == ResolverResultKind::Type) {
            constexpr std::u16string_view Suffix = u"Attribute";
            bool isAttribute = place->Context().location == Location::Attribute;
            // `SerializableAttribute` has 21 characters and is cut by 9 to `Serializable`. A type
            // that is called just `Attribute` keeps its name, as nothing would be left of it.
            if (isAttribute && text.size() > Suffix.size() && text.ends_with(Suffix))
                text.resize(text.size() - Suffix.size());
            const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
            // A type parameter is not marked as generic.
            isGeneric = type && type->form != TypeForm::Parameter && !type->typeParameters.empty();
        } else if (result.member) {
            isGeneric = !result.member->typeParameters.empty();
        }
        if (text.empty()) return;
        bool isAlone = !place->Context().targetExpression;
        // Brackets are left out behind a target, where a word of the language cannot be meant.
        // They go into the inserted text, so `next` may be listed as it is and written as
        // `[next]`.
        std::u16string inserted = isAlone && table.needsBrackets(text) && !IsNativeType(result) ? u"[" + text + u"]" : text;
        // Added after the inserted text was formed, so C# shows `List<>` and inserts `List`. It
        // also keeps `Task` and `Task<>` apart as two items, while generic types that differ only
        // in the number of their parameters share one.
        if (isGeneric) text += table.genericMark;
        inserted.insert(0, prefix);
        Add(text, inserted, ImageOf(result), GroupOf(result.kind), ranking.Of(result), &result);
    }

    // Looks for exactly the namespace `System`; types in `System.IO` do not count.
    static bool IsNativeType(const ResolverResult& result) {
        const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
        return result.kind == ResolverResultKind::Type && type && type->namespaceName == u"System";
    }

    // Drops an item whose text is already listed, even if it would insert something else or belong
    // to another group.
    void Add(std::u16string_view text, std::u16string_view inserted, std::optional<CommonImageKind> image, Group group,
             int rank, const ResolverResult* described = nullptr) {
        // Reserves the index that the item gets in the last line, so nothing else may be pushed in
        // between.
        if (!places.try_emplace(std::u16string(text), items.size()).second) return;
        auto description = described ? Make<ResultContent>(place, *described, false) : nullptr;
        auto picture = image ? CommonImageSourceProvider::Of(*image) : nullptr;
        auto item = Make<RankedItem>(rank, std::u16string(text), std::move(picture), std::move(description));
        if (inserted != text) item->SetAutoCompletePreText(std::u16string(inserted));
        item->SetTag(base::Value(int(group)));
        items.push_back(std::move(item));
    }

    const CompletionTable& table;
    // Has to be declared before the ranking: the constructor moves its argument in here and then
    // reads the context from it, and members are initialized in this order.
    Ref<ResolvedPlace> place;
    Ranking ranking;
    std::vector<Ref<CompletionItem>> items;
    // The position in the items for each shown text, including the generic mark.
    std::unordered_map<std::u16string, size_t> places;
};

/// Whether the next member of an enumeration gets its name there.
bool IsNewMember(const DotNetContext& context) {
    // Climbs from a name through its member declaration to the body of the enumeration. Any other
    // node on the way gives false.
    const auto* node = context.location == Location::None ? context.containingAstNode : nullptr;
    while (node &&
           (node->Id() == DotNetAstNodeId::SimpleName || node->Id() == DotNetAstNodeId::EnumerationMemberDeclaration))
        node = node->Parent();
    return node && node->Id() == DotNetAstNodeId::EnumerationBody;
}

// Methods are no values here, as a generic one can be followed by type arguments.
bool HasValue(const ResolverResult& result) {
    bool isMember = result.kind == ResolverResultKind::TypeMember;
    return isMember ? result.member->kind == TypeMemberDefinitionKind::Field ||
                          result.member->kind == TypeMemberDefinitionKind::Property
                    : result.kind == ResolverResultKind::Parameter || result.kind == ResolverResultKind::Variable;
}

/// Whether a type stands there, between `<` and `>` behind a name. What is less than something else is a value.
bool IsTypeArgument(ExpressionBounds& bounds, int32_t start, const DotNetContext& context) {
    // Goes back to the `<` that is still open. In `Dictionary<List<Item>, ` the `>` raises the
    // depth to 1, the `<` behind `List` lowers it to 0, and the next `<` is the one that counts.
    text::BackwardSteps steps = bounds.StepsFrom(start);
    int depth = 0;
    while (auto step = steps.Next()) {
        switch (bounds.KindOf(step)) {
            case CaretToken::CloseAngle:
                ++depth;
                break;
            case CaretToken::OpenAngle: {
                if (depth-- > 0) break;
                auto name = steps.Peek();
                // The name has to touch the sign, so `a < b` is taken for a comparison without
                // resolving anything.
                bool isBehindName = bounds.KindOf(name) == CaretToken::Name && name->endOffset == step->startOffset;
                auto owner = isBehindName ? DotNetContext::Find({context.snapshotOffset.Snapshot(), name->startOffset},
                                                                DotNetContextKind::Self, *context.table)
                                          : std::nullopt;
                if (!owner) return false;
                // The context was found from the text position alone, so it gets the project in
                // which the name is to be resolved.
                owner->project = context.project;
                // For a variable `i`, `i<` is a comparison. A name without results counts as a
                // type.
                return std::ranges::none_of(owner->Resolve()->Results(), HasValue);
            }
            case CaretToken::CloseRound:
            case CaretToken::CloseSquare:
            case CaretToken::Comma:
            case CaretToken::Dot:
            case CaretToken::Name:
            case CaretToken::Qualifier:
            case CaretToken::QuestionMark:
            case CaretToken::Value:
                break;
            default:
                // Such a token cannot stand between type arguments, so the search need not go on.
                return false;
        }
    }
    return false;
}

/// Whether a node lies among the items of a new object, a collection or a pattern.
bool IsInItems(const text::parsing::IAstNode* node) {
    // The node itself is tested first. A statement or a type ends the climb, so the body of a
    // lambda inside an initializer is not among its items.
    while (node && node->Id() != DotNetAstNodeId::InitializerExpression && node->Id() != DotNetAstNodeId::CompoundPattern) {
        if (FamilyOf(*node) == NodeFamily::Statement || FamilyOf(*node) == NodeFamily::Type) return false;
        node = node->Parent();
    }
    return node != nullptr;
}

/// Whether a comma belongs to what begins there.
bool BeginsList(CaretToken token) {
    switch (token) {
        case CaretToken::LineEnd:
        case CaretToken::OpenCurly:
        case CaretToken::OpenRound:
        case CaretToken::OpenSquare:
        case CaretToken::Semicolon:
            return true;
        default:
            return false;
    }
}

bool IsText(Location location) {
    return location == Location::Comment || location == Location::LiteralCharacter || location == Location::LiteralString ||
           location == Location::PreprocessorDirective;
}

bool IsNumber(const Expression* expression) {
    const auto* literal = dynamic_cast<const LiteralExpression*>(expression);
    // Relies on the number kinds lying side by side in the enumeration, from the decimal integer
    // to the real.
    return literal && literal->kind >= LiteralExpressionKind::DecimalInteger && literal->kind <= LiteralExpressionKind::Real;
}

}  // namespace

bool DotNetCompletionProvider::Open(editor::EditorView& view, bool canCommitWithoutPopup, bool isAutomatic) {
    CodeAtCaret code(view, table);
    // The tree has to know the character just typed before the context is looked for.
    code.UpdateTree(view);
    auto context = code.Find(DotNetContextKind::SelfAndSiblings);
    if (!context || (isAutomatic && IsNewMember(*context))) return false;
    auto session = Make<DotNetCompletionSession>(table.contexts.rules.isCaseSensitive);
    session->SetCanCommitWithoutPopup(canCommitWithoutPopup);
    if (context->location == Location::DocumentationComment) {
        // These signs occur in `<!--` and `<![CDATA[`, so typing such a beginning has to be
        // possible while the list is open.
        for (char16_t sign : {u'!', u'[', u'-'}) session->AllowedCharacters().Add(sign, sign);
        session->Items().AddRange(ListDocumentationTags(view.Selection().EndSnapshotOffset(), table));
        session->SortItems();
    } else if (!IsText(context->location) && !IsNumber(context->targetExpression)) {
        ListCode(*session, view, *std::move(context), isAutomatic);
    }
    // Text, numbers and an unknown target in front of a dot all end here, because nothing was
    // added for them.
    if (session->Items().Count() == 0) return false;
    view.Scroller().ScrollToCaret();
    // The context may have been moved into ListCode by now, so the base list is looked for from
    // the caret with a new reader.
    text::TextSnapshotReader reader(view.CurrentSnapshot(), view.Selection().EndOffset());
    ExpressionBounds bounds(reader, table.contexts);
    session->SetIsNewNameLikely(table.isInBaseList(bounds.StepsFrom(reader.Offset())));
    session->Open(view);
    // The session may already be closed after opening, so that is asked first.
    if (session->IsOpen() && !session->HasSomethingToOffer()) session->Cancel();
    return session->IsOpen();
}

void DotNetCompletionProvider::ListCode(editor::CompletionSession& session, editor::EditorView& view, DotNetContext context,
                                        bool isAutomatic) const {
    text::TextSnapshotReader reader(context.snapshotOffset.Snapshot(), context.snapshotOffset.Offset());
    ExpressionBounds bounds(reader, table.contexts);
    // The start of the typed word; the step before it, which is empty at the beginning of the
    // document, decides much of what follows.
    int32_t start = context.initializationSnapshotRange->StartOffset();
    auto last = bounds.StepBefore(start);
    CaretToken before = bounds.KindOf(last);
    bool isBehindDot = before == CaretToken::Dot;
    bool isAlone = !context.targetExpression;
    bool isOfNewObject = context.location == Location::ObjectCreationExpressionMemberName;
    // Nobody knows what stands before the dot.
    if (isBehindDot && isAlone && !isOfNewObject) return;
    // Has to happen before the place is built, since the location decides which keywords are
    // listed.
    if (context.location == Location::None && IsTypeArgument(bounds, start, context)) context.location = Location::Type;
    // Where members may begin with a dot, choosing `Name` writes `.Name`, unless the dot is
    // already there.
    bool needsDot = isOfNewObject && table.contexts.canBeginWithDot && !isBehindDot;
    Wanted wanted = FindWanted(*context.snapshotOffset.Snapshot(), bounds.StepsFrom(start));
    // The context is moved away here, so all that is needed of it has been read above.
    ItemList items(table, Make<ResolvedPlace>(view, table, std::move(context)), before, wanted);
    bool isNewName = isAutomatic && last && table.isBeforeNewName(last->id);
    // `End If`
    bool isBlock = wanted == Wanted::Block && !table.commonWords.behindEnd.empty();
    // For a new name or the end of a block just the common keywords follow. If there is a target
    // as well, the list stays empty and does not open.
    if (!isNewName && !isBlock) items.AddResults(needsDot ? u"." : u"");
    if (isAlone && !isOfNewObject) {
        std::u16string wordBefore;
        if (before == CaretToken::Keyword)
            wordBefore = reader.Snapshot()->GetSubstring(last->startOffset, last->endOffset - last->startOffset,
                                                         text::LineTerminator::Newline);
        items.AddKeywords(isNewName || isBlock, wordBefore);
        if (isNewName || isBlock) return items.MoveTo(session, view);
        // Snippets come after the keywords, whose items they replace.
        for (const auto& provider : view.Corvanta().Document()->GetServices<editor::ICodeSnippetProvider>())
            items.AddSnippets(view, provider->RootFolder());
    }
    items.MoveTo(session, view);
}

// Judges by the tokens in front of a letter just typed, going from cheap tests to those that need
// a context. False means that the letter probably begins a new name.
bool DotNetCompletionProvider::IsKnownNameLikely(editor::EditorView& view) const {
    CodeAtCaret code(view, table);
    // The rules below are for code. What can be listed in text is left to Open.
    if (code.IsInText()) return true;
    auto reader = view.CurrentSnapshot()->GetReader(view.Selection().EndOffset());
    auto word = reader.ReadTokenReverse();
    // A longer token means that the letter went on with a word, for which no list is to open.
    bool isFirstLetter = word && word->EndOffset() - word->StartOffset() == 1;
    if (!isFirstLetter || table.contexts.kindOf(word->Id()) != CaretToken::Name) return false;
    ExpressionBounds bounds(reader, table.contexts);
    text::BackwardSteps steps = bounds.StepsFrom(word->StartOffset());
    auto step = steps.Next();
    // Skips attributes, so that for `[Obsolete] p` the token in front of the bracket decides.
    while (step && table.contexts.findAttributes) {
        auto attributes = table.contexts.findAttributes(view.CurrentSnapshot(), step->endOffset);
        if (!attributes) break;
        // The result is not needed. The call sets the reader that the steps share, so the next one
        // continues in front of the attributes.
        bounds.StepsFrom(*attributes);
        step = steps.Next();
    }
    if (!step) return true;
    bool isNumber = table.beginsNumber && step->endOffset == word->StartOffset() &&
                    table.beginsNumber(step->id, view.CurrentSnapshot()->GetSubstring(word->TextRange())[0]);
    if (isNumber) return false;
    CaretToken kind = bounds.KindOf(step);
    if (kind == CaretToken::Comma) {
        if (table.isInBaseList(bounds.StepsFrom(step->endOffset))) return true;
        // The search for a base list has moved the shared reader, so it is put back in front of
        // the comma for the loop below.
        bounds.StepsFrom(step->startOffset);
    }
    // `a ? b : c`, but not `int? a`
    if (kind == CaretToken::QuestionMark) return !steps.Peek() || steps.Peek()->endOffset < step->startOffset;
    // `Sub Save(path`
    bool isList = kind == CaretToken::OpenRound || kind == CaretToken::Comma;
    // Where names come before their types, a name behind `(` or a comma of a declaration is a new
    // parameter.
    if (isList && !table.notation.isTypeFirst) {
        auto context = code.Find(DotNetContextKind::SelfAndSiblings);
        if (context && IsInDeclaration(context->containingAstNode)) return false;
    }
    // `List<int> numbers`
    if (kind == CaretToken::CloseAngle && bounds.FindStart(step->endOffset)) return false;
    // Below this line the token in front of the word is a comma.
    if (kind != CaretToken::Comma) return kind == CaretToken::Dot || table.isBeforeKnownName(step->id);
    if (auto context = code.Find(DotNetContextKind::SelfAndSiblings);
        context &&
        (context->location == DotNetContextLocation::Attribute || context->location == DotNetContextLocation::EventSource))
        return true;
    // It stands between arguments, but also between new names.
    int depth = 0;
    // Looks for what the comma belongs to. In `Dictionary<Key, V` an open `<` is met at depth 0,
    // so a type is wanted. If the document ends first, the last kind begins no list and the answer
    // is false.
    for (; step && !BeginsList(kind = bounds.KindOf(step)); step = steps.Next()) {
        if (kind == CaretToken::CloseAngle) ++depth;
        if (kind == CaretToken::OpenAngle && depth-- == 0) return true;
    }
    // Separates `new[] { a, b`, which holds known names, from bodies such as that of an
    // enumeration, which hold new ones.
    if (kind == CaretToken::OpenCurly) {
        auto context = code.Find(DotNetContextKind::SelfAndSiblings);
        return context &&
               (context->location == Location::ObjectCreationExpressionMemberName || IsInItems(context->containingAstNode));
    }
    // A comma in an index is followed by a known name. At a semicolon or a line end it belongs to
    // a declaration such as `int a, b`.
    if (kind != CaretToken::OpenRound) return kind == CaretToken::OpenSquare;
    // Where types stand first, new names do not follow a comma.
    if (table.notation.isTypeFirst) return true;
    // What remains is a language with names first, where the brackets have to be those of a call.
    auto call = code.Find(DotNetContextKind::ContainingInvocation);
    return call && call->targetExpression;
}

void DotNetCompletionProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                         editor::EditorSnapshotChangedEventArgs& arguments) {
    auto typed = !arguments.handled && arguments.IsTypedIn(corvanta) ? arguments.TypedText() : std::nullopt;
    if (!typed) return;
    auto& view = *corvanta.ActiveView();
    bool opens = false;
    if (*typed == u".") {
        // Asks for the kind of the token, as a dot inside a string or a number is not one that a
        // member follows.
        opens = CodeAtCaret(view, table).Before() == CaretToken::Dot;
    } else if (*typed == u"<") {
        auto token = view.CurrentSnapshot()->GetReader(view.Selection().EndOffset()).PeekTokenReverse();
        // Only the `<` of a documentation comment opens the list; in code it does nothing.
        opens = token && token->Id() == table.commentTagTokenId;
    } else {
        bool isOpen = corvanta.Vessimar().Sessions().Contains(editor::VessimarSessionTypes::Completion);
        // Many private names begin with an underscore.
        bool isWordStart = arguments.IsTypedWordStart() || *typed == u"_";
        // The tokens are read last, after the tests that cost little. An open list just goes on
        // with the word.
        opens = !isOpen && canShowOnTypedWordStart && isWordStart && IsKnownNameLikely(view);
    }
    if (opens) Open(view, false, true);
}

}  // namespace veltramond::languages::dotnet
