/*
 * Keeps track of layout data still waiting for its window: it can be looked up by id or by name,
 * and is handed over once a matching window turns up.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/serialization/layout_nodes.h"

#include <algorithm>

namespace veltramond::docking {

bool DockSite::HasLazyLayoutData(const base::Guid& uniqueId, bool mustBeToolWindow) const {
    auto found = std::ranges::find(lazyLayoutData, uniqueId, [](const auto& data) { return data->uniqueId; });
    return found != lazyLayoutData.end() && (!mustBeToolWindow || base::As<XmlToolWindow>(*found));
}

/// By the names that the program gives to windows: the id of one that was made anew is another.
Ref<XmlDockingWindow> DockSite::GetLazyLayoutData(const DockingWindow& window) const {
    bool isDocument = dynamic_cast<const DocumentWindow*>(&window);
    for (const auto& data : lazyLayoutData) {
        bool isNamed = (!data->serializationId.empty() && data->serializationId == window.SerializationId()) ||
                       (!data->name.empty() && data->name == window.Name());
        // The kinds must match too, so a tool window does not take the data of a document with the
        // same name.
        if (isNamed && (base::As<XmlDocumentWindow>(data) != nullptr) == isDocument) return data;
    }
    return nullptr;
}

void DockSite::ApplyLazyLayoutData(const Ref<DockingWindow>& window) {
    auto data = GetLazyLayoutData(*window);
    if (!data) return;
    data->Deserialize(*window);
    // Removed only after Deserialize has returned; if that throws, the data stays in the list.
    std::erase(lazyLayoutData, data);
}

}  // namespace veltramond::docking
