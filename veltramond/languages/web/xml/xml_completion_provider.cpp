/*
 * Offers what can stand at the caret in XML and puts the choice into the text. A typed character
 * or a command leads to RequestSession, which asks for the context of the caret, lets ItemList
 * collect items for it and opens a session on the range to replace. Without schemas there are
 * still comments, CDATA sections and end tags; elements, attributes and values need them. A
 * committed attribute requests the next list, that of its values, through the same provider.
 */
#include "veltramond/languages/web/xml/xml_completion_provider.h"

#include "veltramond/base/task.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/caret_actions.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/web/xml/xml_context.h"
#include "veltramond/languages/web/xml/xml_end_tag_auto_completer.h"
#include "veltramond/languages/web/xml/xml_quotes.h"
#include "veltramond/languages/web/xml/xml_schema_resolver.h"
#include "veltramond/languages/web/xml/xml_tip_markup.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

using editor::CommonImageKind;
using editor::CompletionItem;

/// "=" takes an attribute, and ">" an element or an end tag, if no other one fits what was typed, or the user has chosen it.
/// Whoever types one to its end wants no other end behind it.
class XmlCompletionSession final : public editor::CompletionSession {
    CLASS(XmlCompletionSession, editor::CompletionSession)
public:
    // A choice made by key holds until the text changes; after that the filter may have selected
    // something else.
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override {
        isChosenByKey = false;
        CompletionSession::NotifyDocumentTextChanged(corvanta, arguments);
        // Once "!--" is typed in full, a commit would add a second " -->" to the one the user is
        // about to type, so the list closes. The base call may have closed it already, hence the
        // check.
        if (IsOpen() && Selection() && Selection()->item->Text() == TypedText()) Cancel();
    }

protected:
    void OnConstructed() override {
        CompletionSession::OnConstructed();
        SetMatchOptions(editor::CompletionMatchOptions::TargetsDisplayText);
        SetCanFilterUnmatchedItems(true);
        // No character commits by itself. OnViewTextInput decides about "=" and ">", since they
        // count only at some places.
        SetCommitCharacters({});
        // These occur within items, as in "!--", "![CDATA[", "/a" or a name with a prefix, so
        // typing them has to go on filtering the list.
        for (char16_t character : std::u16string_view(u"![-:./")) AllowedCharacters().Add(character, character);
    }

    // A key that the session has handled counts as a choice. The flag is only added to, so a later
    // key that is not handled doesn't clear it.
    void OnViewKeyDown(editor::EditorView& view, platform::KeyRoutedEventArgs& arguments) override {
        CompletionSession::OnViewKeyDown(view, arguments);
        isChosenByKey |= arguments.Handled();
    }

    void OnViewTextInput(editor::EditorView& view, editor::TextCompositionEventArgs& arguments) override {
        // The list of values stays behind the first one.
        if (auto quotes = view.Corvanta().Document()->Language()->GetService<XmlQuotes>())
            quotes->NotifyTextInput(view, arguments);
        // The quotes come first and may have used up the character, which must not be typed again
        // then.
        if (arguments.handled) return;
        const auto* place = Context().TryGet<XmlContext>();
        // With "id" and "item" both left after an "i", a "=" is no choice between them and goes to
        // the base class, unless a key has picked one.
        bool isMeant = isChosenByKey || FilteredItems()->Count() == 1;
        bool isTaken = place && Selection() && Selection()->state == editor::CompletionSelectionState::Full && isMeant;
        bool isInAttribute = isTaken && place->type == XmlContextType::StartTagAttributeName;
        bool isInTag = isTaken && (place->type == XmlContextType::Default || place->type == XmlContextType::StartTagName);
        if (isInAttribute && arguments.text == u"=") {
            // The flag has to be set before Commit, because OnCommitted reads it.
            isBehindTypedSign = arguments.handled = true;
            // AddAttributes leaves out the text behind the caret where a "=" follows already. This
            // is read before Commit, which may drop the selection.
            bool isThere = !Selection()->item->AutoCompletePostText();
            Commit();
            if (isThere) StepOverSign(view);
        } else if (isInTag && arguments.text == u">" && !Selection()->item->AutoCompletePostText()) {
            // An end tag such as "/a>" brings its own ">", so the typed one is swallowed. The name
            // of an element brings none, and there the character is still to be typed. Comments
            // and CDATA sections have a text behind the caret and don't get here.
            arguments.handled = Selection()->item->AutoCompletePreText()->ends_with(u'>');
            Commit();
        } else {
            CompletionSession::OnViewTextInput(view, arguments);
        }
    }

    /// An attribute has its quotes now: what can stand between them comes next.
    void OnCommitted() override {
        CompletionSession::OnCommitted();
        const auto* place = Context().TryGet<XmlContext>();
        auto view = View();
        if (!view || !place || place->type != XmlContextType::StartTagAttributeName) return;
        // The quotes learn whether the user typed "=", in which case a quote may follow out of
        // habit although it is there.
        XmlQuotes::SetIsFirstExpected(*view, isBehindTypedSign);
        auto scheduler = base::Scheduler::Current();
        auto provider = view->Corvanta().Document()->Language()->GetService<editor::ICompletionProvider>();
        // The request is posted so that this session can finish first. The copies of view and
        // provider go along with it. A single value is not to be taken unasked, hence the false.
        if (scheduler && provider) scheduler->Post([view, provider] { provider->RequestSession(*view, false); });
    }

private:
    /// A name that is typed anew has its "=" already, perhaps behind blanks.
    static void StepOverSign(editor::EditorView& view) {
        // With the caret at 5, blanks at 5 and 6 and "=" at 7, three moves to the right lead to 8.
        // If something else follows the blanks, the caret stays.
        const auto& snapshot = view.CurrentSnapshot();
        int32_t caret = view.Selection().CaretOffset(), sign = caret;
        while (sign < snapshot->Length() && base::IsWhiteSpace((*snapshot)[sign])) ++sign;
        if (sign == snapshot->Length() || (*snapshot)[sign] != u'=') return;
        for (; caret <= sign; ++caret) view.ExecuteEditAction(*base::Make<editor::MoveRightAction>());
    }

    // The first is about the current selection and is reset with each change of text; the second
    // is set when "=" commits an attribute and kept for OnCommitted.
    bool isChosenByKey = false, isBehindTypedSign = false;
};

/// What can stand at a place.
class ItemList {
public:
    // The list keeps references to the context, the caret and the markup, so it must not outlive
    // them. The schemas may be null.
    ItemList(const XmlContext& context, const text::TextSnapshotOffset& caret, const XmlSchemaResolver* schemas,
             const XmlTipMarkup& markup)
        : context(context), caret(caret), schemas(schemas), markup(markup) {}

    std::vector<base::Ref<CompletionItem>> Find() {
        // Between tags an item has to bring its own "<". In a start tag it is there already, and
        // once a name has begun, only elements fit.
        switch (context.type) {
            case XmlContextType::Default:
                AddContent(u"<");
                break;
            case XmlContextType::StartTagName:
                context.initializationRange.Length() > 0 ? AddElements(u"") : AddContent(u"");
                break;
            case XmlContextType::StartTagAttributeName:
                AddAttributes();
                break;
            case XmlContextType::StartTagAttributeValue:
                AddValues();
                break;
            case XmlContextType::EndTagName:
                // The last of the hierarchy is the innermost element, the one that an end tag here
                // would close. "</" is in the text already, so only the name is added.
                if (!context.elementHierarchy.empty()) AddEndTag(u"", u"", context.elementHierarchy.back().name.text);
                break;
            default:
                break;
        }
        // The items are moved out, so a second call would not find them again.
        return std::move(items);
    }

private:
    // The first text is what the list shows, the next goes in before the caret and the optional
    // one behind it. The session treats an absent text behind the caret as a sign of its own, so
    // it is not the same as an empty one.
    void Add(std::u16string text, CommonImageKind image, std::u16string before, std::optional<std::u16string> after = {},
             std::u16string description = {}) {
        auto isSame = [&](const auto& item) { return item->Text() == text; };
        // The first item with a text wins, which makes the order of the calls matter. The check
        // has to come before the text is moved into the new item.
        if (std::ranges::any_of(items, isSame)) return;
        auto item = base::Make<CompletionItem>(std::move(text), editor::CommonImageSourceProvider::Of(image));
        item->SetAutoCompletePreText(std::move(before));
        item->SetAutoCompletePostText(std::move(after));
        if (!description.empty())
            item->SetDescriptionProvider(base::Make<editor::HtmlContentProvider>(std::move(description)));
        items.push_back(std::move(item));
    }
    // The list shows a value as it is, while the document gets it escaped.
    void AddFacets(const std::vector<XmlSchemaFacet>& values) {
        for (const auto& each : values)
            Add(each.value, CommonImageKind::ConstantPublic, EscapeValue(each.value), {}, markup.Describe(each));
    }

    // The null character past the end is no blank, letter, "=" or ">", so loops and tests need no
    // check of their own.
    char16_t CharacterAt(int32_t offset) const {
        return offset < caret.Snapshot()->Length() ? (*caret.Snapshot())[offset] : u'\0';
    }

    // Between tags in "<a>", the item "/a" inserts "</a>", or "</a" if a ">" follows the range
    // already.
    void AddEndTag(std::u16string_view before, std::u16string_view slash, const std::u16string& name) {
        std::u16string text = std::u16string(slash) + name;
        bool hasEnd = CharacterAt(context.initializationRange.EndOffset()) == u'>';
        Add(text, CommonImageKind::XmlTag, std::u16string(before) + text + (hasEnd ? u"" : u">"));
    }

    void AddContent(std::u16string before) {
        const auto& elements = context.elementHierarchy;
        const auto* element = schemas ? schemas->Find(elements).element : nullptr;
        // Where the schema lists the values of an element, they are all that is offered between
        // its tags. Behind a typed "<" the usual items remain.
        if (element && !element->values.empty() && before == u"<") return AddFacets(element->values);
        Add(u"!--", CommonImageKind::XmlComment, before + u"!-- ", u" -->",
            markup.Describe(u"<!-- -->", web::SRName::VessimarPopupContentComment));
        // An element that no schema knows may hold text. CDATA sections are left out at the top
        // level, where no element is open.
        bool canHoldText = !element || element->contentType == XmlSchemaContentType::TextOnly ||
                           element->contentType == XmlSchemaContentType::Mixed;
        if (!elements.empty() && canHoldText) {
            Add(u"![CDATA[", CommonImageKind::XmlCDataSection, before + u"![CDATA[", u"]]>",
                markup.Describe(u"<![CDATA[ ]]>", web::SRName::VessimarPopupContentCDataSection));
        }
        std::u16string name = FindMissingEndTag(context, caret);
        if (!name.empty()) AddEndTag(before, u"/", name);
        AddElements(before);
    }

    void AddElements(const std::u16string& before) {
        if (!schemas || !schemas->SchemaSet()) return;
        const auto* parent = schemas->Find(context.elementHierarchy).nearest;
        // Without a known element around the caret, the global elements of the schemas are
        // offered.
        for (const auto* element : parent ? parent->children : schemas->SchemaSet()->GlobalElements()) {
            const std::u16string& uri = element->name.namespaceUri;
            auto prefix = FindPrefix(uri, true);
            std::u16string name = prefix.value_or(u"") + element->name.localName;
            // For the namespace "n" without a prefix, the element "item" brings its declaration
            // along and becomes item xmlns="n". With the prefix "p" declared for it, p:item is
            // enough.
            std::u16string declaration = prefix ? std::u16string() : u" xmlns=\"" + EscapeValue(uri) + u"\"";
            Add(name, CommonImageKind::XmlTag, before + name + declaration, {}, markup.Describe(*element));
        }
    }

    /// With its colon; none for a namespace that was not declared.
    std::optional<std::u16string> FindPrefix(const std::u16string& uri, bool canBeDefault) const {
        const auto& declared = context.namespaceDeclarations;
        auto byDefault = declared.find(u"");
        // Without a default declaration, names that have no prefix belong to no namespace, so only
        // an empty one matches.
        bool isDefault = byDefault == declared.end() ? uri.empty() : byDefault->second == uri;
        // Attributes pass false here: the default namespace does not apply to them, so one that
        // has a namespace needs a real prefix.
        if (canBeDefault && isDefault) return u"";
        for (const auto& [prefix, known] : declared)
            if (known == uri && !prefix.empty()) return prefix + u":";
        return std::nullopt;
    }

    void AddAttributes() {
        if (!schemas || !context.targetElement) return;
        const auto* element = schemas->Find(context.elementHierarchy, &*context.targetElement).element;
        if (!element) return;
        int32_t next = context.initializationRange.EndOffset();
        while (base::IsWhiteSpace(CharacterAt(next))) ++next;
        bool hasValue = context.targetAttribute && CharacterAt(next) == u'=';
        // The next attribute may stand right behind.
        int32_t end = context.initializationRange.EndOffset();
        // A letter right behind the range would run into the closing quote, so a blank goes
        // between them.
        std::u16string closing = next == end && base::IsLetter(CharacterAt(end)) ? u"\" " : u"\"";
        for (const auto& attribute : element->attributes) {
            auto prefix = attribute.name.namespaceUri.empty() ? u"" : FindPrefix(attribute.name.namespaceUri, false);
            // An attribute whose namespace has no prefix here is left out, while an element would
            // declare it.
            if (!prefix) continue;
            std::u16string name = *prefix + attribute.name.localName;
            // An attribute can stand in a tag only once. The one at the caret does not count, or
            // its own name would be missing from the list while it is retyped.
            auto isThere = [&](const XmlAttributeContext& other) {
                return other.name.text == name && other.name.range != context.initializationRange.TextRange();
            };
            if (std::ranges::any_of(context.targetElement->attributes, isThere)) continue;
            // With a "=" behind the name, only the name is replaced and the old value stays.
            Add(name, CommonImageKind::XmlAttribute, hasValue ? name : name + u"=\"",
                hasValue ? std::nullopt : std::optional(closing), markup.Describe(attribute));
        }
    }

    void AddValues() {
        if (!schemas || !context.targetElement || !context.targetAttribute) return;
        auto place = schemas->Find(context.elementHierarchy, &*context.targetElement);
        // Only attributes with listed values give items; for others the list stays empty and no
        // session opens.
        if (const auto* attribute = place.FindAttribute(context.targetAttribute->name)) AddFacets(attribute->values);
    }

    const XmlContext& context;
    const text::TextSnapshotOffset& caret;
    const XmlSchemaResolver* schemas;
    const XmlTipMarkup& markup;
    std::vector<base::Ref<CompletionItem>> items;
};

/// While the closing quote is missing, a value seems to reach far into what follows.
text::TextRange FindRange(const XmlContext& context, const text::TextSnapshotOffset& caret) {
    text::TextRange range = context.initializationRange.TextRange();
    if (context.type != XmlContextType::StartTagAttributeValue) return range;
    // In b="on|ce" the rest is "ce" and gets replaced too. In b="| followed by <c d="1"> the rest
    // holds a "<", so the range ends at the caret and the next tag is spared.
    std::u16string rest = caret.Snapshot()->GetSubstring({caret.Offset(), range.endOffset}, text::LineTerminator::Newline);
    if (rest.find_first_of(u"<>=") != rest.npos) range.endOffset = caret.Offset();
    return range;
}

}  // namespace

bool XmlCompletionProvider::RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) {
    text::TextSnapshotOffset caret(view.CurrentSnapshot(), view.Selection().EndOffset());
    auto context = XmlContextFactory::CreateContext(caret);
    if (!context || context->initializationRange.IsDeleted()) return false;
    auto schemas = view.Corvanta().Document()->Language()->GetService<XmlSchemaResolver>();
    // The markup is a temporary that lives to the end of this statement, which is why Find is
    // called within it.
    auto items =
        ItemList(*context, caret, schemas.get(), XmlTipMarkup(view.ReadableStyles(), view.DefaultFont().family)).Find();
    if (items.empty()) return false;
    auto session = base::Make<XmlCompletionSession>();
    session->SetCanCommitWithoutPopup(canCommitWithoutPopup);
    session->Items().AddRange(std::move(items));
    session->SortItems();
    text::TextRange range = FindRange(*context, caret);
    // This and the range are read before the context moves into the session.
    bool isEndTag = context->type == XmlContextType::EndTagName;
    session->SetContext(base::Value(*std::move(context)));
    view.Scroller().ScrollToCaret();
    session->Open(view, range);
    // An end tag has just one possible name, so it is committed at once, whatever
    // canCommitWithoutPopup says.
    if (isEndTag && session->IsOpen()) {
        session->SetSelection(editor::CompletionSelection{session->Items()[0], editor::CompletionSelectionState::Full});
        session->Commit();
    }
    return true;
}

void XmlCompletionProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                      editor::EditorSnapshotChangedEventArgs& arguments) {
    auto typed = arguments.TypedText();
    // Only a single typed character opens a list, not a longer insertion.
    if (!arguments.IsTypedIn(corvanta) || !typed || typed->size() != 1) return;
    // An open list filters itself as the user types; a second one would get in its way.
    if (corvanta.Vessimar().Sessions().Contains(editor::VessimarSessionTypes::Completion)) return;
    auto& view = *corvanta.ActiveView();
    // This works without schemas, as comments and end tags need none.
    if (*typed == u"<") {
        RequestSession(view, false);
        return;
    }
    // The rest needs schemas: a new attribute, and its value.
    bool isBlank = *typed == u" ", isQuote = *typed == u"\"" || *typed == u"'", isLetter = base::IsLetter((*typed)[0]);
    if ((!isBlank && !isQuote && !isLetter) || !corvanta.Document()->Language()->GetService<XmlSchemaResolver>()) return;
    auto context = XmlContextFactory::CreateContext({arguments.newSnapshot, view.Selection().EndOffset()});
    if (!context) return;
    // A blank must leave an empty name, and a letter must be the first of its name: "i" in "<a i"
    // opens the list, while a second letter makes the length 2 and does not. A quote has to have
    // begun a value, since a closing one leaves it.
    bool isWanted = isQuote ? context->type == XmlContextType::StartTagAttributeValue
                            : context->type == XmlContextType::StartTagAttributeName &&
                                  context->initializationRange.Length() == (isLetter ? 1 : 0);
    if (isWanted) RequestSession(view, false);
}

}  // namespace veltramond::languages::xml
