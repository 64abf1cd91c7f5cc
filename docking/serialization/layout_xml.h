#pragma once

#include "docking/serialization/layout_nodes.h"

#include <string_view>

namespace veltramond::docking {

/// Layouts as XML documents. What a file holds besides the layout is skipped; what does not fit is a MarkupException, and
/// nothing of the file is used.
class LayoutXml {
public:
    /// UTF-8. Any part of a layout can be a document of its own.
    static std::string Write(const XmlObjectBase& node);
    /// Null for a document that says so. The name of the file is for messages.
    template <class Node = XmlDockSiteLayout>
    static Ref<Node> Read(std::string_view document, const std::u16string& file = {}) {
        return std::static_pointer_cast<Node>(Read(Node::StaticType(), document, file));
    }

private:
    static Ref<XmlObjectBase> Read(const Type& type, std::string_view document, const std::u16string& file);
};

}  // namespace veltramond::docking
