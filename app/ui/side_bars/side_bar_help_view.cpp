#include "app/ui/side_bars/side_bar_help_view.h"

#include "app/core/application_view_model.h"
#include "app/core/services/navigation_service.h"
#include "app/ui/side_bars/side_bar_view_models.h"
#include "platform/controls/hyperlink_button.h"
#include "platform/elements/panel.h"

#include <map>

namespace veltramond::app {

using base::As;

static std::u16string AddressOf(std::u16string_view link) {
    static const std::map<std::u16string_view, std::u16string_view> places = {
        {u"docsConceptHyperlink", u"#concept"},   {u"docsLiveTileHyperlink", u"#live-tile"},
        {u"docsEditorHyperlink", u"#editor"},     {u"docsSavingHyperlink", u"#saving"},
        {u"docsUndoHyperlink", u"#undo"},         {u"docsCommandsHyperlink", u"#commands"},
        {u"docsExplorerHyperlink", u"#explorer"}, {u"docsSearchHyperlink", u"#search"},
        {u"docsPrintHyperlink", u"#print"},       {u"docsShareHyperlink", u"#share"},
        {u"docsEditingHyperlink", u"#editing"},   {u"docsSettingsHyperlink", u"#settings"},
        {u"docsHelpHyperlink", u"#help"},         {u"docsShortcutsHyperlink", u"#shortcuts"},
        {u"docsProtocolHyperlink", u"#protocol"}, {u"docsFileTypesHyperlink", u"#file-types"},
        {u"docsNotesHyperlink", u"#notes"},
    };
    auto place = places.find(link);
    std::u16string address(NavigationService::StartDocument);
    return place == places.end() ? address : address.append(place->second);
}

void SideBarHelpView::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    subscriptions.clear();
    auto help = As<SideBarHelpViewModel>(DataContext().Object());
    auto links = GetTemplateChild<platform::Panel>(u"PART_Documentation");
    if (!help || !links) return;
    for (const auto& child : links->Children()) {
        auto link = As<platform::HyperlinkButton>(child);
        if (!link) continue;
        subscriptions.push_back(link->Click().Subscribe([help, link = link.get()](auto&, auto) {
            help->Application().Navigation().DocumentViewerPage->Execute(AddressOf(link->Name()));
        }));
    }
}

}  // namespace veltramond::app
