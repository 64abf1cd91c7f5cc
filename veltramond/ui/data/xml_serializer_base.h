#pragma once

#include "veltramond/ui/data/xml_object_base.h"

#include <vector>

namespace veltramond::ui {

/// A living object and the node that stands for it in the file.
struct ItemSerializationEventArgs {
    Ref<Object> item;
    Ref<XmlObjectBase> node;
};

/// The base of what turns a graph of living objects into a tree of nodes, and back: XmlSerializerBase<DockSite,
/// XmlDockSiteLayout>.
template <class RootObject, class RootNodeType>
class XmlSerializerBase : public Object {
    CLASS(XmlSerializerBase, Object)
public:
    using ItemEvent = Event<Object&, const ItemSerializationEventArgs&>;

    XmlSerializerBase() = default;
    explicit XmlSerializerBase(Ref<RootNodeType> rootNode) : rootNode(std::move(rootNode)) {}

    const Ref<RootNodeType>& RootNode() const { return rootNode; }
    void SetRootNode(Ref<RootNodeType> value) { rootNode = std::move(value); }
    /// Nodes of the application that a file may hold besides the library's own. Subclasses look here for each file.
    std::vector<const Type*>& CustomTypes() { return customTypes; }

    virtual Ref<RootNodeType> CreateRootNodeFor(RootObject& object) = 0;
    /// Brings the object into the state that the root node describes.
    virtual void ApplyTo(RootObject& object) = 0;

    ItemEvent& ObjectSerialized() { return objectSerialized; }
    ItemEvent& ObjectDeserialized() { return objectDeserialized; }

protected:
    virtual void RaiseObjectSerialized(const ItemSerializationEventArgs& arguments) {
        objectSerialized.Raise(*this, arguments);
    }
    virtual void RaiseObjectDeserialized(const ItemSerializationEventArgs& arguments) {
        objectDeserialized.Raise(*this, arguments);
    }

private:
    Ref<RootNodeType> rootNode;
    std::vector<const Type*> customTypes;
    ItemEvent objectSerialized;
    ItemEvent objectDeserialized;
};

}  // namespace veltramond::ui
