/*
 * Builds the completion list at the caret from resolved names and, where they fit, keywords.
 * RequestSession waits for the syntax tree and calls Open, which fills an ItemList, moves it into
 * a session and shows what is known at once. If packages are still unread, Open starts
 * FillWhenRead, which waits for them and calls Open again while the caret is in the same place.
 * Each round has one wait fewer than the last, so the rounds come to an end.
 */
#include "veltramond/languages/python/modules/python_completion_provider.h"

#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/python/modules/package_repository.h"
#include "veltramond/languages/python/syntax/string_resources.h"
#include "veltramond/languages/shared/completion_groups.h"
#include "veltramond/languages/shared/wait_for_tree.h"

#include <array>

namespace veltramond::languages::python {
namespace {

using editor::CommonImageKind;
using editor::CompletionFilter;
using editor::CompletionFilterDisplayMode;
using editor::CompletionFilterResult;
using editor::CompletionItem;

/// A module may need others that nobody has read either.
constexpr int MostWaitsForPackages = 5;

/// New names are written like known ones: only Tab, Enter and the pointer take an item, and Enter none that is there
/// already.
class PythonCompletionSession final : public editor::CompletionSession {
    CLASS(PythonCompletionSession, editor::CompletionSession)
protected:
    void OnConstructed() override {
        // The base goes first, so that the settings below have the last word.
        CompletionSession::OnConstructed();
        SetMatchOptions(editor::CompletionMatchOptions::TargetsDisplayText | editor::CompletionMatchOptions::UseAcronyms);
        SetCanFilterUnmatchedItems(true);
        // With no such characters, a space after the new name `co` does not turn it into
        // `continue`.
        SetCommitCharacters({});
    }
    void OnViewKeyDown(editor::EditorView& view, platform::KeyRoutedEventArgs& arguments) override {
        bool isEnter = arguments.Key() == platform::VirtualKey::Enter;
        // The comparison is exact: for a typed `Print` with `print` selected, Enter still goes to
        // the base. On a match, the key is not marked as handled here.
        if (isEnter && Selection() && Selection()->item->Text() == TypedText()) return Cancel();
        CompletionSession::OnViewKeyDown(view, arguments);
    }
};

/// The groups that the buttons below the list filter by.
enum class Group { Variables, Functions, Classes, Modules, Packages, Keywords };

// In the order of Group, since an item's tag is the number of its group: Classes is 2 and stands
// third here.
std::array<CompletionGroup, 6> Groups() {
    return {{
        {u"Variables", SR::GetString(SRName::VessimarCompletionFilterButtonVariablesToolTip), CommonImageKind::Parameter},
        {u"Functions", SR::GetString(SRName::VessimarCompletionFilterButtonFunctionsToolTip), CommonImageKind::MethodPublic},
        {u"Classes", SR::GetString(SRName::VessimarCompletionFilterButtonClassesToolTip), CommonImageKind::ClassPublic},
        {u"Modules", SR::GetString(SRName::VessimarCompletionFilterButtonModulesToolTip),
         CommonImageKind::StandardModulePublic},
        {u"Packages", SR::GetString(SRName::VessimarCompletionFilterButtonPackagesToolTip), CommonImageKind::Assembly},
        {u"Keywords", SR::GetString(SRName::VessimarCompletionFilterButtonKeywordsToolTip), CommonImageKind::Keyword},
    }};
}

// Keywords never comes out of this, as they are not resolved but added by Open itself. All kinds
// without a case of their own count as variables.
Group GroupOf(ResolverResultKind kind) {
    switch (kind) {
        case ResolverResultKind::Package:
            return Group::Packages;
        case ResolverResultKind::Module:
            return Group::Modules;
        case ResolverResultKind::Type:
            return Group::Classes;
        case ResolverResultKind::Function:
            return Group::Functions;
        default:
            return Group::Variables;
    }
}

struct Keyword {
    std::u16string_view text;
    PythonVersionRange versions = PythonVersionRange::All;
};
constexpr auto Only2 = PythonVersionRange::Version2Only, Only3 = PythonVersionRange::Version3OrLater;
// Open leaves out what the project's version does not have. `print` is only here for version 2; in
// version 3 it is a function.
constexpr Keyword Keywords[] = {
    {u"and"},          {u"as"},           {u"assert"},          {u"async", Only3}, {u"await", Only3}, {u"break"},
    {u"case", Only3},  {u"class"},        {u"continue"},        {u"def"},          {u"del"},          {u"elif"},
    {u"else"},         {u"except"},       {u"exec", Only2},     {u"finally"},      {u"for"},          {u"from"},
    {u"global"},       {u"if"},           {u"import"},          {u"in"},           {u"is"},           {u"lambda"},
    {u"lazy", Only3},  {u"match", Only3}, {u"nonlocal", Only3}, {u"not"},          {u"or"},           {u"pass"},
    {u"print", Only2}, {u"raise"},        {u"return"},          {u"try"},          {u"type", Only3},  {u"while"},
    {u"with"},         {u"yield"},
};

/// The items of one list, with the buttons and tabs that suit them.
class ItemList {
public:
    void Add(std::u16string_view text, CommonImageKind image, Group group, base::Ref<editor::IContentProvider> description) {
        auto item = base::Make<CompletionItem>(std::u16string(text), editor::CommonImageSourceProvider::Of(image),
                                               std::move(description));
        // Ties the item to its button by the group's number.
        item->SetTag(base::Value(static_cast<int>(group)));
        (text.starts_with(u'_') ? hasPrivateNames : hasPublicNames) = true;
        items.push_back(std::move(item));
    }
    bool IsEmpty() const { return items.empty(); }

    void MoveTo(editor::CompletionSession& session, platform::Color background) {
        // Leaves this list without its items, so it can be moved only once.
        session.Items().AddRange(std::move(items));
        AddGroupButtons(session, Groups(), background);
        AddTabs(session.Filters());
        // Sorted last, because results and keywords were added one after the other.
        session.SortItems();
    }

private:
    void AddTabs(editor::CompletionFilterCollection& filters) {
        // With names of one kind only, the Public tab would show everything or nothing. Any
        // leading underscore counts as private, so `__init__` does too.
        if (!hasPrivateNames || !hasPublicNames) return;
        auto isPublic = [](const auto&, const CompletionItem& item) {
            return item.Text().starts_with(u'_') ? CompletionFilterResult::Excluded : CompletionFilterResult::Included;
        };
        AddTab(filters, u"Public", isPublic, CompletionFilterDisplayMode::Tab,
               SRName::VessimarCompletionFilterTabPublicText);
        // No predicate: this tab has nothing to leave out.
        AddTab(filters, u"All", nullptr, CompletionFilterDisplayMode::AllTab, SRName::VessimarCompletionFilterTabAllText);
    }
    static void AddTab(editor::CompletionFilterCollection& filters, std::u16string key,
                       CompletionFilter::Predicate predicate, CompletionFilterDisplayMode mode, SRName text) {
        auto tab = base::Make<CompletionFilter>(std::move(key), std::move(predicate));
        tab->SetDisplayMode(mode);
        tab->SetContent(base::Value(SR::GetString(text)));
        filters.Add(tab);
    }

    std::vector<base::Ref<CompletionItem>> items;
    bool hasPrivateNames = false;
    bool hasPublicNames = false;
};

/// Nothing in texts and comments.
std::optional<PythonContext> FindContext(editor::EditorView& view) {
    // With this kind, a number is reported as a literal string, so the dot in `1.` opens no list
    // either.
    auto context = CreateContext({view.CurrentSnapshot(), view.Selection().EndOffset()}, PythonContextKind::SelfAndSiblings);
    bool isText = context && (context->location == PythonContextLocation::Comment ||
                              context->location == PythonContextLocation::LiteralString);
    return isText ? std::nullopt : std::move(context);
}

}  // namespace

bool PythonCompletionProvider::RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) {
    // Who ends a sentence in a comment waits for nothing.
    if (!FindContext(view)) return false;
    // Open looks for the context again after this wait and does not use the one checked above.
    WaitForTree(view);
    return Open(view, canCommitWithoutPopup, MostWaitsForPackages);
}

// Tells whether a list opened now. After false, one may still appear once missing packages have
// been read.
bool PythonCompletionProvider::Open(editor::EditorView& view, bool canCommitWithoutPopup, int remainingWaits) {
    auto context = FindContext(view);
    if (!context) return false;
    auto set = Resolve(*context, project);
    editor::TipMarkup markup(view.ReadableStyles(), view.DefaultFont().family);
    ItemList items;
    for (const auto& result : set->Results()) {
        auto content = base::Make<ResultContent>(set, result, markup, docstrings, false);
        items.Add(result.name, ImageOf(result), GroupOf(result.kind), std::move(content));
    }
    // Behind a dot there is a target, and imports have locations of their own; no keyword is
    // offered in either.
    if (context->location == PythonContextLocation::Code && context->target.empty()) {
        for (const auto& keyword : Keywords)
            if (keyword.versions.Contains(project->Version()))
                items.Add(keyword.text, CommonImageKind::Keyword, Group::Keywords, nullptr);
    }
    // Asked before MoveTo takes the items away, since the result is needed again at the end.
    bool hasItems = !items.IsEmpty();
    if (hasItems) {
        auto session = base::Make<PythonCompletionSession>();
        session->SetCanCommitWithoutPopup(canCommitWithoutPopup);
        items.MoveTo(*session, view.DefaultBackgroundColor());
        // A copy is stored here, because the context itself is moved into FillWhenRead below.
        session->SetContext(base::Value(*context));
        // Before the list opens, so that it opens at a caret that can be seen.
        view.Scroller().ScrollToCaret();
        session->Open(view, context->initializationRange.TextRange());
    }
    auto missing = set->MissingPackages();
    // A request begins with 5 waits, and each later round gets one fewer. At 0 no other round
    // starts, even if packages are still missing.
    if (!missing.empty() && remainingWaits > 0) {
        FillWhenRead(RefTo(this), base::As<editor::EditorView>(view.shared_from_this()), *std::move(context),
                     {missing.begin(), missing.end()}, remainingWaits - 1)
            .Forget();
    }
    return hasItems;
}

// Static, with its arguments by value, because it goes on after Open has returned: self keeps the
// provider alive, and the folders are copies. The view is held weakly, so that waiting does not
// keep a closed one alive.
base::Task<> PythonCompletionProvider::FillWhenRead(base::Ref<PythonCompletionProvider> self,
                                                    base::WeakRef<editor::EditorView> weakView, PythonContext context,
                                                    std::vector<std::u16string> folders, int remainingWaits) {
    auto repository = AmbientPackageRepositoryProvider::Repository();
    auto isListOpen = [&](const base::Ref<editor::EditorView>& view) {
        return view && view->Corvanta().Vessimar().Sessions().Contains(editor::VessimarSessionTypes::Completion);
    };
    // Remembered because a missing list means something only if there was one: then it was closed,
    // otherwise there had been nothing to show.
    bool wasOpen = isListOpen(weakView.lock()), hasMore = false;
    for (const auto& folder : folders) {
        if (!repository) co_return;
        auto version = self->project->Version();
        co_await repository->WhenRead(version, folder);
        // One package that can now be had is enough; if reading brought none, the list would be
        // the same as before.
        hasMore = hasMore || repository->GetPackageDefinition(version, folder);
    }
    // Locked only after all waits, so no strong reference to the view is held during them.
    auto view = weakView.lock();
    // The user may have closed the list, or gone on.
    if (!view || !hasMore || (wasOpen && !isListOpen(view))) co_return;
    auto now = CreateContext({view->CurrentSnapshot(), view->Selection().EndOffset()}, PythonContextKind::SelfAndSiblings);
    // The word is not compared, so typing on does no harm. Behind `shapes.` the range starts at 7;
    // after `Ci` the caret is at 9, but the start is still 7 and the target still `shapes`.
    bool isSamePlace = now && now->initializationRange.StartOffset() == context.initializationRange.StartOffset() &&
                       now->target == context.target && now->location == context.location;
    // This list comes unasked while the user may be typing, so it must not commit an item by
    // itself.
    if (isSamePlace) self->Open(*view, false, remainingWaits);
}

void PythonCompletionProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                         editor::EditorSnapshotChangedEventArgs& arguments) {
    // Only a dot that was typed and that nobody else has handled counts. RequestSession turns away
    // those in texts, comments and numbers.
    if (!arguments.handled && arguments.IsTypedIn(corvanta) && arguments.TypedText() == u".")
        RequestSession(*corvanta.ActiveView(), false);
}

}  // namespace veltramond::languages::python
