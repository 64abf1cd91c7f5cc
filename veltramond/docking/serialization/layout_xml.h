#pragma once

#include "veltramond/docking/serialization/layout_nodes.h"

#include <string_view>
#include <type_traits>

namespace veltramond::docking {

/// Layouts as XML documents. What a file holds besides the layout is skipped; what does not fit is a MarkupException, and
/// nothing of the file is used.
///
/// Any part of a layout can be a document of its own, and so can a list of them, an enumeration, and a serializer with its
/// settings:
///
///     auto text = LayoutXml::Write(std::vector<Ref<XmlToolWindow>>{first, second});
///     auto windows = LayoutXml::Read<std::vector<Ref<XmlToolWindow>>>(text);
class LayoutXml {
public:
    /// Nodes of the application, which may stand wherever any node may. They are registered with a maker, and their
    /// described properties are stored.
    using Types = std::vector<const Type*>;

    /// UTF-8.
    static std::string Write(const XmlObjectBase& node, const Types& customTypes = {});
    /// The document is named after the type that is given here, which may be a base of what it holds.
    template <class T>
    requires(!std::is_base_of_v<base::Object, T>) static std::string Write(const T& value, const Types& customTypes = {}) {
        return Write(base::TypeOf<T>(), value, customTypes);
    }

    /// Null for a document that says so. The name of the file is for messages.
    template <class T = XmlDockSiteLayout>
    static auto Read(std::string_view document, const Types& customTypes = {}, const std::u16string& file = {}) {
        using Result = std::conditional_t<std::is_base_of_v<base::Object, T>, Ref<T>, T>;
        auto value = Read(base::TypeOf<T>(), document, customTypes, file);
        return value.IsNull() ? Result() : value.template As<Result>();
    }

private:
    static std::string Write(const Type& type, const Value& value, const Types& customTypes);
    static Value Read(const Type& type, std::string_view document, const Types& customTypes, const std::u16string& file);
};

}  // namespace veltramond::docking
