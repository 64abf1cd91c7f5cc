/*
 * Holds the item properties of a dock site and the default steps by which an item gets a docking
 * window. The kind decides between tool window and document window throughout. An item that
 * already is such a window counts as its own container; for others a new window is made, and
 * preparing it makes the item its data context until clearing takes that away again.
 */
#include "docking/dock_site.h"
#include "platform/markup/data_template.h"
#include "platform/markup/style.h"

namespace veltramond::docking {

DEFINE_PROPERTY(DockSite, ToolItemsSource, nullptr)
DEFINE_PROPERTY(DockSite, ToolItemTemplate, nullptr)
DEFINE_PROPERTY(DockSite, ToolItemTemplateSelector, nullptr)
DEFINE_PROPERTY(DockSite, ToolItemContainerStyle, nullptr)
DEFINE_PROPERTY(DockSite, ToolItemContainerStyleSelector, nullptr)
DEFINE_PROPERTY(DockSite, DocumentItemsSource, nullptr)
DEFINE_PROPERTY(DockSite, DocumentItemTemplate, nullptr)
DEFINE_PROPERTY(DockSite, DocumentItemTemplateSelector, nullptr)
DEFINE_PROPERTY(DockSite, DocumentItemContainerStyle, nullptr)
DEFINE_PROPERTY(DockSite, DocumentItemContainerStyleSelector, nullptr)
DEFINE_PROPERTY(DockSite, CanUpdateItemsSourceOnUnregister, true)

bool DockSite::IsItemItsOwnContainerOverride(const Value& item, DockingWindowItemKind kind) const {
    if (kind == DockingWindowItemKind::Tool) return base::As<ToolWindow>(item.Object()) != nullptr;
    // Any kind other than Tool is tested against DocumentWindow. An item without an object of that
    // class gives false and so needs a container.
    return base::As<DocumentWindow>(item.Object()) != nullptr;
}

Ref<DockingWindow> DockSite::GetContainerForItemOverride(DockingWindowItemKind kind) {
    if (kind == DockingWindowItemKind::Tool) return Make<ToolWindow>(true);
    return Make<DocumentWindow>(true);
}

void DockSite::PrepareContainerForItemOverride(DockingWindow& container, const Value& item, DockingWindowItemKind) {
    container.SetDataContext(item);
}

void DockSite::ClearContainerForItemOverride(DockingWindow& container, const Value&, DockingWindowItemKind) {
    // Undoes what PrepareContainerForItemOverride() did, so that the window does not hold on to
    // the item.
    container.ClearValue(DataContextProperty());
}

}  // namespace veltramond::docking
