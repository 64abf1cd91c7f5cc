/*
 * Gives the links in two panels their addresses, chosen by the name of each link. Links in the
 * documentation panel run the command for the document viewer, those in the web panel the command
 * for the browser. Both go through one local function, which works out the address when the
 * template is applied and stores it in the click handler.
 */
#include "app/ui/side_bars/side_bar_help_view.h"

#include "app/core/application_view_model.h"
#include "app/core/services/navigation_service.h"
#include "app/ui/side_bars/side_bar_view_models.h"
#include "veltramond/platform/controls/hyperlink_button.h"
#include "veltramond/platform/elements/panel.h"

#include <map>

namespace veltramond::app {

using base::As;

// Appends the place to the start document, so "docsUndoHyperlink" gives its address followed by
// "#undo". A name that is not in the table gives the start document itself.
static std::u16string AddressOf(std::u16string_view link) {
    // Built once, at the first call. The views stay valid because they refer to string literals.
    static const std::map<std::u16string_view, std::u16string_view> places = {
        {u"docsConceptHyperlink", u"#concept"},      {u"docsLiveTileHyperlink", u"#live-tile"},
        {u"docsEditorHyperlink", u"#editor"},        {u"docsCompletionHyperlink", u"#completion"},
        {u"docsSavingHyperlink", u"#saving"},        {u"docsUndoHyperlink", u"#undo"},
        {u"docsCommandsHyperlink", u"#commands"},    {u"docsExplorerHyperlink", u"#explorer"},
        {u"docsSearchHyperlink", u"#search"},        {u"docsPrintHyperlink", u"#print"},
        {u"docsShareHyperlink", u"#share"},          {u"docsEditingHyperlink", u"#editing"},
        {u"docsSettingsHyperlink", u"#settings"},    {u"docsHelpHyperlink", u"#help"},
        {u"docsShortcutsHyperlink", u"#shortcuts"},  {u"docsProtocolHyperlink", u"#protocol"},
        {u"docsFileTypesHyperlink", u"#file-types"}, {u"docsNotesHyperlink", u"#notes"},
    };
    auto place = places.find(link);
    std::u16string address(NavigationService::StartDocument);
    return place == places.end() ? address : address.append(place->second);
}

/// Below the address of the web site.
static std::u16string_view PageOf(std::u16string_view link) {
    if (link == u"releaseHistoryLink") return u"/releases";
    if (link == u"communityLink") return u"/community";
    if (link == u"supportLink") return u"/support";
    // Any other link leads to the site's own address, as nothing is appended.
    return u"";
}

void SideBarHelpView::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    subscriptions.clear();
    auto help = As<SideBarHelpViewModel>(DataContext().Object());
    if (!help) return;
    auto& navigation = help->Application().Navigation();
    // Children that are not hyperlink buttons are passed over. The command and the finished
    // address are copied into each handler, which therefore needs nothing local once this method
    // has returned.
    auto connect = [&](const auto& panel, const auto& command, auto addressOf) {
        for (const auto& child : panel->Children()) {
            auto link = As<platform::HyperlinkButton>(child);
            if (!link) continue;
            subscriptions.push_back(link->Click().Subscribe(
                [command, address = addressOf(link->Name())](auto&, auto) { command->Execute(address); }));
        }
    };
    if (auto links = GetTemplateChild<platform::Panel>(u"PART_Documentation")) {
        connect(links, navigation.DocumentViewerPage, AddressOf);
    }
    // Slashes at the end are removed because each page begins with one: a site ending in "//"
    // loses both, and "/support" then joins with a single slash. A setting of nothing but slashes
    // ends up empty and counts as no site.
    std::u16string site = help->Application().GeneralOptions()->ProductSite();
    while (site.ends_with(u'/')) site.pop_back();
    auto links = GetTemplateChild<platform::Panel>(u"PART_Web");
    if (!links || site.empty()) return;
    // Reached only with a site to link to; otherwise the panel keeps the visibility its template
    // gave it.
    links->SetVisibility(platform::Visibility::Visible);
    // May refer to the local site, since connect calls it at once and does not keep it.
    connect(links, navigation.BrowserUri, [&](std::u16string_view link) { return site + std::u16string(PageOf(link)); });
}

}  // namespace veltramond::app
