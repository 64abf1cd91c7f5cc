#pragma once

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/serialization/layout_nodes.h"
#include "veltramond/ui/data/xml_serializer_base.h"

namespace veltramond::docking {

struct DockingWindowDeserializingEventArgs {
    Ref<XmlDockingWindow> node;
    /// The dock site's window for it. Handlers may bring another.
    Ref<DockingWindow> window;
};

/// Remembers how the windows of a dock site are arranged, and brings them back there:
///
///     auto serializer = Make<DockSiteLayoutSerializer>();
///     std::string layout = serializer->SaveToText(*dockSite);
///     serializer->LoadFromText(layout, *dockSite);
///
/// Windows are found again by their SerializationId or their name. A layout that cannot be read or that does not fit is an
/// exception, and the present one stays.
class DockSiteLayoutSerializer : public ui::XmlSerializerBase<DockSite, XmlDockSiteLayout> {
    CLASS(DockSiteLayoutSerializer, Object)
public:
    using XmlSerializerBase::XmlSerializerBase;

    /// Documents are restored when both this and the layout say so. Else they stay where they are.
    DockSiteSerializationBehavior SerializationBehavior() const { return serializationBehavior; }
    void SetSerializationBehavior(DockSiteSerializationBehavior value) { serializationBehavior = value; }
    DockingWindowDeserializationBehavior DocumentWindowDeserializationBehavior() const { return documentBehavior; }
    void SetDocumentWindowDeserializationBehavior(DockingWindowDeserializationBehavior value) { documentBehavior = value; }
    DockingWindowDeserializationBehavior ToolWindowDeserializationBehavior() const { return toolBehavior; }
    void SetToolWindowDeserializationBehavior(DockingWindowDeserializationBehavior value) { toolBehavior = value; }
    /// Documents that the restored layout does not know stay open.
    bool CanKeepExistingDocumentWindowsOpen() const { return canKeepExistingDocumentWindowsOpen; }
    void SetCanKeepExistingDocumentWindowsOpen(bool value) { canKeepExistingDocumentWindowsOpen = value; }
    /// What still waits for windows is saved again.
    bool CanSerializeUnusedLazyLoadData() const { return canSerializeUnusedLazyLoadData; }
    void SetCanSerializeUnusedLazyLoadData(bool value) { canSerializeUnusedLazyLoadData = value; }

    std::string SaveToText(DockSite& dockSite);
    void LoadFromText(std::string_view text, DockSite& dockSite);
    Ref<XmlDockSiteLayout> CreateRootNodeFor(DockSite& dockSite) override;
    void ApplyTo(DockSite& dockSite) override;

    /// For each window of a layout that is being restored.
    Event<DockSiteLayoutSerializer&, DockingWindowDeserializingEventArgs&>& DockingWindowDeserializing() {
        return dockingWindowDeserializing;
    }

private:
    class Capture;
    class Restore;

    DockSiteSerializationBehavior serializationBehavior = DockSiteSerializationBehavior::ToolWindowsOnly;
    DockingWindowDeserializationBehavior documentBehavior = DockingWindowDeserializationBehavior::Discard;
    DockingWindowDeserializationBehavior toolBehavior = DockingWindowDeserializationBehavior::Discard;
    bool canKeepExistingDocumentWindowsOpen = false;
    bool canSerializeUnusedLazyLoadData = false;
    Event<DockSiteLayoutSerializer&, DockingWindowDeserializingEventArgs&> dockingWindowDeserializing;
};

}  // namespace veltramond::docking
