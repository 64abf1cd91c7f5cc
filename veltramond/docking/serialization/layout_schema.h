#pragma once

#include "veltramond/base/xml_reader.h"
#include "veltramond/docking/serialization/layout_nodes.h"

#include <functional>
#include <string_view>

namespace veltramond::docking {

/// How the nodes of one class stand in a file: their attributes, then their elements, in the order in which they are
/// written.
struct LayoutSchema {
    struct Attribute {
        std::u16string_view name;
        /// None when the file says nothing about it.
        std::function<std::optional<std::u16string>(const XmlObjectBase&)> write;
        /// Text that does not fit is a FormatException.
        std::function<void(XmlObjectBase&, std::u16string_view)> read;
    };
    struct Child {
        std::u16string_view name;
        /// The elements stand inside one of their own, with this name each.
        std::u16string_view itemName;
        /// Null when any node may stand there. The file then names its class.
        const Type* type;
        bool isSingle;
        std::function<std::vector<Ref<XmlObjectBase>>(const XmlObjectBase&)> get;
        std::function<void(XmlObjectBase&, const Ref<XmlObjectBase>&)> add;
    };

    std::u16string_view name;
    const Type* type;
    Ref<XmlObjectBase> (*make)();
    std::vector<Attribute> attributes;
    std::vector<Child> children;

    /// Null for a class that no file can hold.
    static const LayoutSchema* Find(const Type& type);
    static const LayoutSchema* Find(std::u16string_view name);
};

/// The lists of nodes that can stand alone. They are values: std::vector<Ref<XmlToolWindow>>.
struct LayoutList {
    std::u16string_view name;
    std::u16string_view itemName;
    /// Null when any node may stand there.
    const Type* type;
    /// None for another value.
    std::optional<std::vector<Ref<XmlObjectBase>>> (*get)(const Value&);
    Value (*make)(const std::vector<Ref<XmlObjectBase>>&);

    static const std::vector<LayoutList>& All();
};

/// Plain values that the application has put on a node, with the names of their types. None for others.
struct TagText {
    /// One of layouts, or one that every schema knows.
    bool isOfLayouts;
    std::u16string typeName;
    std::u16string text;

    static std::optional<TagText> Write(const Value& value);
    static bool IsKnown(bool isOfLayouts, std::u16string_view typeName);
    static Value Read(bool isOfLayouts, std::u16string_view typeName, std::u16string_view text);
};

/// What a file says about a node in a way that nobody here knows, so that it is still there when the file is saved again.
struct UnknownXml {
    struct Attribute {
        base::XmlName name;
        std::u16string value;
        /// The value is a name, too, in this namespace.
        std::optional<std::u16string> valueNamespace;

        bool operator==(const Attribute&) const = default;
    };

    /// Without one, this is a text.
    base::XmlName name;
    std::u16string text;
    std::vector<Attribute> attributes;
    std::vector<UnknownXml> children;

    bool operator==(const UnknownXml& other) const {
        return name == other.name && text == other.text && attributes == other.attributes && children == other.children;
    }
};

}  // namespace veltramond::docking

VALUE_TYPE(veltramond::docking::UnknownXml, u"UnknownXml")
