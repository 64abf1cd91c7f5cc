/*
 * Turns layout nodes, and values that can stand beside them, into XML text and back. Writer walks
 * a tree from the root and streams elements as it goes; Reader moves forward through a document
 * and builds the nodes from what it meets. Both follow the tables of LayoutSchema, so the two
 * directions agree on names, and add the described properties of the classes in customTypes. A
 * type mark is written where the place alone does not settle the class. Values that Reader cannot
 * interpret are kept as UnknownXml, which Writer puts back. The static methods at the end choose
 * the root name and start either walk.
 */
#include "veltramond/docking/serialization/layout_xml.h"

#include "veltramond/base/description.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/string_table.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_check.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/base/xml_writer.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/serialization/layout_schema.h"

#include <algorithm>
#include <set>

namespace veltramond::docking {

namespace {

using base::XmlName;

constexpr std::u16string_view InstanceNamespace = u"http://www.w3.org/2001/XMLSchema-instance";
constexpr std::u16string_view SchemaNamespace = u"http://www.w3.org/2001/XMLSchema";
constexpr std::u16string_view XmlNamespace = u"http://www.w3.org/XML/1998/namespace";
constexpr std::u16string_view Tag = u"Tag";
constexpr std::u16string_view RootNode = u"RootNode";

// Reader looks these marks up by namespace and local name, so a file may bind another prefix than
// "xsi" to that namespace.
const XmlName TypeMark{std::u16string(InstanceNamespace), u"type"};
const XmlName NilMark{std::u16string(InstanceNamespace), u"nil"};

// --- What can stand in a file

/// A class of nodes, of the library or of the application.
struct NodeClass {
    // Null means that no class was found, which is what the conversion to bool tests.
    const Type* type = nullptr;
    /// Of an application's class, that of its base, if there is one.
    const LayoutSchema* schema = nullptr;
    std::vector<const base::PropertyDescription*> properties = {};

    explicit operator bool() const { return type; }
    // The schema's name is used only when the schema is that of this very class. An application's
    // class carries the schema of a base, and under the base's name it would be read back as the
    // base.
    std::u16string_view Name() const { return schema && schema->type == type ? schema->name : type->Name(); }
};

/// Finds a class by its type or by its name.
template <class Key>
NodeClass FindClass(const Key& key, const LayoutXml::Types& customTypes) {
    // Schemas come first, and a class found here has no properties listed. A custom type whose
    // name equals that of a schema is therefore not reached by name.
    if (const auto* schema = LayoutSchema::Find(key)) return {schema->type, schema};
    auto isWanted = [&](const Type* type) {
        if constexpr (std::is_same_v<Key, Type>) {
            return *type == key;
        } else {
            return type->Name() == key;
        }
    };
    for (const auto* type : customTypes) {
        // A listed type that is no node, or that cannot be made, is passed over and the search
        // goes on, since Reader could not create an object of it.
        if (!isWanted(type) || !XmlObjectBase::StaticType().IsAssignableFrom(*type) || !base::CanMakeObject(*type)) continue;
        NodeClass found{type};
        // Climbs from the class itself to the nearest base with a schema. That base's attributes
        // and children are then stored together with the class's own properties. Without such a
        // base the schema stays null.
        for (const auto* each = type; each && !found.schema; each = each->BaseType())
            found.schema = LayoutSchema::Find(*each);
        // A property without a setter could not be restored. Tag is left out because Writer and
        // Reader handle it themselves for each node, and it would otherwise be stored twice.
        for (const auto* property : base::PropertiesOf(*type)) {
            if (property->set && property->name != Tag) found.properties.push_back(property);
        }
        return found;
    }
    return {};
}

/// The bases of the nodes have names, too, but no file can hold one.
bool IsAbstract(std::u16string_view name) {
    // A type mark with one of these names makes ReadKnown fail, whereas a name that is simply not
    // known lets the element be kept as unknown XML.
    constexpr std::u16string_view names[] = {
        u"XmlObjectBase",       u"XmlDockingObject",          u"XmlDockingWindow",
        u"XmlDockingWindowRef", u"XmlDockingWindowContainer", u"XmlSerializerBaseOfDockSiteXmlDockSiteLayout"};
    return std::ranges::find(names, name) != std::end(names);
}

// Writing and reading both take the root name from here, so a change affects the files that
// already exist.
std::u16string_view NameOfRoot(const Type& type) {
    if (const auto* schema = LayoutSchema::Find(type)) return schema->name;
    return type == XmlObjectBase::StaticType() ? u"XmlDockingObject" : type.Name();
}

/// The settings of a serializer, in the order in which they are written.
template <class Action>
void ForEachSetting(const Action& action) {
    using Serializer = DockSiteLayoutSerializer;
    // These strings are the element names in the file, and ReadSettings matches against them. The
    // order matters for writing only; reading takes the settings in whatever order they come.
    action(u"CanKeepExistingDocumentWindowsOpen", &Serializer::CanKeepExistingDocumentWindowsOpen,
           &Serializer::SetCanKeepExistingDocumentWindowsOpen);
    action(u"CanSerializeUnusedLazyLoadData", &Serializer::CanSerializeUnusedLazyLoadData,
           &Serializer::SetCanSerializeUnusedLazyLoadData);
    action(u"DocumentWindowDeserializationBehavior", &Serializer::DocumentWindowDeserializationBehavior,
           &Serializer::SetDocumentWindowDeserializationBehavior);
    action(u"SerializationBehavior", &Serializer::SerializationBehavior, &Serializer::SetSerializationBehavior);
    action(u"ToolWindowDeserializationBehavior", &Serializer::ToolWindowDeserializationBehavior,
           &Serializer::SetToolWindowDeserializationBehavior);
}

// --- Writing

class Writer {
public:
    // Keeps a reference to customTypes, which must outlive the Writer. The declaration has to be
    // written before the first element, hence here.
    Writer(std::string& target, const LayoutXml::Types& customTypes) : xml(target), customTypes(customTypes) {
        xml.WriteDeclaration();
    }

    void Write(std::u16string_view elementName, const XmlObjectBase& node, bool namesItsClass) {
        // Looks only at the nodes that enclose this one, by address. The same node may stand twice
        // side by side, but inside itself it would recurse without end.
        if (std::ranges::find(around, &node) != around.end()) {
            throw base::InvalidOperationException(u"A node of the layout stands inside itself.");
        }
        auto nodeClass = FindClass(node.GetType(), customTypes);
        if (!nodeClass) Refuse(node.GetType());
        Start(elementName);
        around.push_back(&node);
        // Attributes belong to the start tag, so the type mark and the schema's attributes must be
        // written before Tag and the children.
        if (namesItsClass) xml.WriteAttribute(TypeMark, nodeClass.Name());
        if (nodeClass.schema) {
            for (const auto& attribute : nodeClass.schema->attributes) {
                if (auto text = attribute.write(node)) xml.WriteAttribute(attribute.name, *text);
            }
        }
        // Anything may be in Tag, so its kind is named here; ReadValue depends on that mark to
        // interpret it.
        if (!node.Tag().IsNull()) WriteValue(Tag, node.Tag(), true);
        if (nodeClass.schema) {
            for (const auto& child : nodeClass.schema->children) WriteChildren(child, child.get(node));
        }
        for (const auto* property : nodeClass.properties) WriteProperty(*property, node);
        xml.EndElement();
        around.pop_back();
    }

    void WriteValue(std::u16string_view elementName, const Value& value, bool namesItsKind) {
        // Nodes are tested first and go through Write, which checks for cycles. The later branches
        // each open the element themselves and share the EndElement at the bottom.
        if (auto node = base::As<XmlObjectBase>(value.Object())) return Write(elementName, *node, namesItsKind);
        auto start = [&](const std::u16string& kind) {
            Start(elementName);
            if (namesItsKind) xml.WriteAttribute(TypeMark, kind);
        };
        if (value.IsNull()) return WriteNil(elementName);
        // No type mark is added: if the element had one in the file, it is among the attributes
        // that WriteContent puts back.
        if (const auto* unknown = value.TryGet<UnknownXml>()) {
            Start(elementName);
            WriteContent(*unknown);
        } else if (auto serializer = base::As<DockSiteLayoutSerializer>(value.Object())) {
            start(std::u16string(DockSiteLayoutSerializer::StaticType().Name()));
            WriteSettings(*serializer);
        } else if (auto tag = TagText::Write(value)) {
            // Names of layout types stand without a namespace, the others under the schema prefix:
            // "boolean" becomes "xsd:boolean". ReadKnown uses the same distinction.
            start((tag->isOfLayouts ? u"" : u"xsd:") + tag->typeName);
            xml.WriteText(tag->text);
        } else {
            // Each kind of list is asked whether the value is its own. When none answers, nothing
            // has been started yet and the value is refused.
            auto list =
                std::ranges::find_if(LayoutList::All(), [&](const auto& each) { return each.get(value).has_value(); });
            if (list == LayoutList::All().end()) Refuse(*value.Type());
            start(std::u16string(list->name));
            const auto nodes = *list->get(value);
            // Without a fixed type for the items, any node may stand there, so each item must name
            // its class.
            for (const auto& node : nodes) WriteItem(list->itemName, node, !list->type);
        }
        xml.EndElement();
    }

private:
    [[noreturn]] static void Refuse(const Type& type) {
        throw base::InvalidOperationException(base::FormatText(u"A layout cannot hold a {0}.", {type.Name()}));
    }

    void Start(std::u16string_view elementName) {
        xml.StartElement({{}, std::u16string(elementName)});
        // The exchange gives back the old value, so only the first element declares the prefixes.
        // Declared on the root, they hold for the type and nil marks everywhere below, also for
        // "xsd:" inside attribute values.
        if (std::exchange(hasRoot, true)) return;
        xml.DeclareNamespace(u"xsi", InstanceNamespace);
        xml.DeclareNamespace(u"xsd", SchemaNamespace);
    }

    void WriteNil(std::u16string_view elementName) {
        Start(elementName);
        xml.WriteAttribute(NilMark, u"true");
        xml.EndElement();
    }

    /// A list keeps its empty entries.
    void WriteItem(std::u16string_view elementName, const Ref<XmlObjectBase>& node, bool namesItsClass) {
        if (!node) return WriteNil(elementName);
        Write(elementName, *node, namesItsClass);
    }

    void WriteChildren(const LayoutSchema::Child& child, const std::vector<Ref<XmlObjectBase>>& nodes) {
        // An empty list leaves no element at all. With an itemName, two nodes give one outer
        // element with two inside; without one, each node stands directly under the child's name
        // and a null is left out.
        bool isInList = !child.itemName.empty() && !nodes.empty();
        if (isInList) xml.StartElement({{}, std::u16string(child.name)});
        for (const auto& node : nodes) {
            if (isInList) {
                WriteItem(child.itemName, node, !child.type);
            } else if (node) {
                Write(child.name, *node, !child.type);
            }
        }
        if (isInList) xml.EndElement();
    }

    void WriteProperty(const base::PropertyDescription& property, const XmlObjectBase& node) {
        auto value = property.get(node);
        // A value equal to its default is left out, so reading keeps whatever a newly made object
        // has. Changing a default therefore changes what older files mean.
        bool isDefault = property.defaultValue && value == property.defaultValue();
        if (value.IsNull() || isDefault || (property.shouldSerialize && !property.shouldSerialize(node))) return;
        // A type with members is an enumeration and is written as the member's name without a type
        // mark, because ReadProperty knows the type from the property. Other values must name
        // their kind.
        if (property.type->Members().empty()) return WriteValue(property.name, value, true);
        xml.WriteElement({{}, property.name}, property.type->FormatMember(*value.ToInteger()));
    }

    void WriteSettings(const DockSiteLayoutSerializer& serializer) {
        // The class need not be named: ReadSettings asks for exactly XmlDockSiteLayout in this
        // place.
        if (serializer.RootNode()) Write(RootNode, *serializer.RootNode(), false);
        ForEachSetting([&](std::u16string_view name, auto get, auto) {
            // The result is used unchecked, so the type of each setting must be one that TagText
            // can write. Defaults are written as well.
            xml.WriteElement({{}, std::u16string(name)}, TagText::Write((serializer.*get)())->text);
        });
    }

    // Of the element that was just started
    void WriteContent(const UnknownXml& unknown, bool isInText = false) {
        // Starts empty for each element, so a nested element numbers its prefixes from n0 again
        // and may bind n0 to another namespace than its parent does.
        std::vector<std::u16string> declared;
        auto prefixOf = [&](const std::u16string& namespaceName) -> std::u16string {
            if (namespaceName == InstanceNamespace) return u"xsi";
            if (namespaceName == SchemaNamespace) return u"xsd";
            auto place = std::ranges::find(declared, namespaceName);
            // A new namespace gets the next index: the first becomes n0, the second n1. XML
            // reserves "xml" for its own namespace, so that one may not get a number. The prefix
            // is made before push_back, which can invalidate place.
            auto prefix = namespaceName == XmlNamespace ? u"xml" : u"n" + base::ToText(place - declared.begin());
            if (place == declared.end()) {
                declared.push_back(namespaceName);
                xml.DeclareNamespace(prefix, namespaceName);
            }
            return prefix;
        };
        for (const auto& attribute : unknown.attributes) {
            // Called only for its effect: the namespace needs a prefix before the attribute is
            // written.
            if (!attribute.name.namespaceName.empty()) prefixOf(attribute.name.namespaceName);
            // Such a value was split into namespace and local name on reading, because the file's
            // prefix need not exist here. A mark "p:Point" from some foreign namespace comes out
            // as "n0:Point" if that is the first one declared.
            bool isInNamespace = attribute.valueNamespace && !attribute.valueNamespace->empty();
            auto prefix = isInNamespace ? prefixOf(*attribute.valueNamespace) + u":" : u"";
            xml.WriteAttribute(attribute.name, prefix + attribute.value);
        }
        // Beside text, even blanks matter: none are added.
        auto isText = [](const UnknownXml& child) { return child.name.localName.empty(); };
        // Passed down to the children, so everything below an element with text counts as text
        // too, however deep.
        isInText = isInText || std::ranges::any_of(unknown.children, isText);
        if (isInText && !unknown.children.empty()) xml.WriteText({});
        for (const auto& child : unknown.children) {
            if (isText(child)) {
                xml.WriteText(child.text);
                continue;
            }
            xml.StartElement(child.name);
            WriteContent(child, isInText);
            xml.EndElement();
        }
    }

    base::XmlWriter xml;
    const LayoutXml::Types& customTypes;
    // The path from the root to the node being written, not all nodes written so far. Write pushes
    // and pops in pairs.
    std::vector<const XmlObjectBase*> around;
    bool hasRoot = false;
};

// --- Reading

class Reader {
public:
    Reader(base::XmlReader& xml, const LayoutXml::Types& customTypes) : xml(xml), customTypes(customTypes) {}

    /// The current element, up to its end. Without a class, or with one that is only a base, the element names it.
    Ref<XmlObjectBase> Read(const Type* expected) {
        auto nodeClass = ReadClass(expected);
        // An application's class may carry the schema of its base, whose maker would create the
        // base. Only a class with a schema of its own uses that maker.
        bool isOwn = nodeClass.schema && nodeClass.schema->type == nodeClass.type;
        auto node = isOwn ? nodeClass.schema->make() : base::As<XmlObjectBase>(base::MakeObject(*nodeClass.type));
        // Stands in for a missing schema, so that the searches below run over empty lists instead
        // of testing for null.
        static const LayoutSchema none{};
        const auto& schema = nodeClass.schema ? *nodeClass.schema : none;
        for (const auto& attribute : xml.Attributes()) {
            // Attributes in a namespace, such as the type mark, and those with unknown names are
            // passed over.
            auto found = std::ranges::find(schema.attributes, attribute.name.localName, &LayoutSchema::Attribute::name);
            if (!attribute.name.namespaceName.empty() || found == schema.attributes.end()) continue;
            Guarded(attribute.offset, [&] { found->read(*node, attribute.value); });
        }
        // The file may say things twice: what it says first counts.
        std::set<std::u16string> known;
        // The depth is taken once, before the loop moves the reader. ReadChild needs it to find
        // the next direct child, even when the body left the current one unread.
        for (int depth = xml.Depth(); ReadChild(depth);) {
            if (!xml.Name().namespaceName.empty()) continue;
            const std::u16string name = xml.Name().localName;
            if (name == Tag) {
                if (known.insert(name).second) node->SetTag(ReadValue());
                continue;
            }
            auto child = std::ranges::find(schema.children, name, &LayoutSchema::Child::name);
            if (child == schema.children.end()) {
                auto property = std::ranges::find(nodeClass.properties, name, &base::PropertyDescription::name);
                // The name is recorded only if there is such a property. A second element with the
                // same name is not read, and the next ReadChild skips it.
                if (property != nodeClass.properties.end() && known.insert(name).second) ReadProperty(**property, *node);
                continue;
            }
            // Only single children are limited to the first. A list may be spread over several
            // elements: one with two items and another with one add three nodes.
            if (child->isSingle && !known.insert(name).second) continue;
            if (child->itemName.empty()) {
                child->add(*node, Read(child->type));
            } else if (!IsNil()) {
                ReadItems(child->itemName, child->type, [&](const auto& item) { child->add(*node, item); });
            }
        }
        return node;
    }

    /// The root of a document, named after that type.
    Value ReadRoot(const Type& type) {
        // An empty value here becomes a null reference or a default value in the public Read.
        if (IsNil()) return {};
        if (XmlObjectBase::StaticType().IsAssignableFrom(type)) return Read(&type);
        // For a list, an enumeration or a serializer the kind comes from the requested type, so
        // the root needs no type mark.
        return ReadKnown({{}, std::u16string(type.Name())});
    }

private:
    bool IsNil() const {
        auto nil = xml.Attribute(NilMark.localName, InstanceNamespace);
        // XML Schema allows both spellings of true.
        return nil == u"true" || nil == u"1";
    }

    /// Text between the elements does not matter.
    bool ReadChild(int depth) {
        // Passes over whatever is left of the previous child, including its descendants. This is
        // what lets callers ignore an element simply by not reading it.
        xml.SkipTo(depth + 1);
        auto piece = xml.Read();
        while (piece == base::XmlReader::Piece::Text) piece = xml.Read();
        return piece == base::XmlReader::Piece::Element;
    }

    template <class Add>
    void ReadItems(std::u16string_view itemName, const Type* type, const Add& add) {
        for (int depth = xml.Depth(); ReadChild(depth);) {
            // Elements under another name are ignored, with everything in them.
            if (xml.Name() == XmlName{{}, std::u16string(itemName)} && !IsNil()) add(Read(type));
        }
    }

    std::optional<XmlName> ReadTypeMark() const {
        auto mark = xml.Attribute(TypeMark.localName, InstanceNamespace);
        // The prefix is resolved where the mark stands, as it means only what the file has bound
        // it to there.
        return mark ? std::optional(xml.ResolveName(*mark)) : std::nullopt;
    }

    NodeClass ReadClass(const Type* expected) const {
        auto mark = ReadTypeMark();
        // There are three cases. If files can hold the expected class, the mark may be missing but
        // must otherwise name exactly that class, not a derived one. If it is only a base, such as
        // XmlDockingWindow, the mark is required and must name a class assignable to it. With
        // null, the mark is required and any class will do.
        bool isExact = expected && FindClass(*expected, customTypes);
        NodeClass found;
        if (mark && mark->namespaceName.empty()) found = FindClass(std::u16string_view(mark->localName), customTypes);
        if (!mark && isExact) found = FindClass(*expected, customTypes);
        if (found && (!expected || (isExact ? found.type == expected : expected->IsAssignableFrom(*found.type))))
            return found;
        if (!mark) xml.Fail(u"The element does not say what it is: \"xsi:type\" is missing.");
        xml.Fail(base::FormatText(u"\"{0}\" cannot stand here.", {mark->localName}));
    }

    void ReadProperty(const base::PropertyDescription& property, XmlObjectBase& node) {
        // Taken before reading, which moves past the element; a setter that refuses the value is
        // then reported where the value begins.
        size_t offset = xml.Offset();
        auto value = property.type->Members().empty() ? ReadValue() : Value(xml.ReadText());
        Guarded(offset, [&] {
            bool isMember = !property.type->Members().empty();
            property.set(node, isMember ? base::ParseValue(*property.type, value.As<std::u16string>()) : value);
        });
    }

    /// Whatever the application has put there. What nobody here knows is kept as it stands.
    Value ReadValue() {
        auto mark = ReadTypeMark();
        auto value = mark ? ReadKnown(*mark) : Value();
        // A null from ReadKnown means that nothing was consumed, so the element is still current
        // and can be read again from its start as unknown XML.
        if (!value.IsNull()) return value;
        auto unknown = ReadUnknown();
        DropLayout(unknown);
        return unknown;
    }

    /// The current element as a value of that kind. Null, and nothing is read, when there is no such kind.
    Value ReadKnown(const XmlName& kind) {
        bool isOfLayouts = kind.namespaceName.empty();
        if (!isOfLayouts && kind.namespaceName != SchemaNamespace) return {};
        if (TagText::IsKnown(isOfLayouts, kind.localName)) {
            size_t offset = xml.Offset();
            Value value;
            auto text = xml.ReadText();
            Guarded(offset, [&] { value = TagText::Read(isOfLayouts, kind.localName, text); });
            return value;
        }
        if (!isOfLayouts) return {};
        if (IsAbstract(kind.localName)) xml.Fail(base::FormatText(u"\"{0}\" cannot stand here.", {kind.localName}));
        // Read looks at the type mark again and, with no class expected, takes the class from it.
        if (FindClass(std::u16string_view(kind.localName), customTypes)) return Read(nullptr);
        if (kind.localName == DockSiteLayoutSerializer::StaticType().Name()) return ReadSettings();
        auto list = std::ranges::find(LayoutList::All(), kind.localName, &LayoutList::name);
        if (list == LayoutList::All().end()) return {};
        std::vector<Ref<XmlObjectBase>> nodes;
        ReadItems(list->itemName, list->type, [&](const auto& item) { nodes.push_back(item); });
        return list->make(nodes);
    }

    Ref<DockSiteLayoutSerializer> ReadSettings() {
        auto serializer = Make<DockSiteLayoutSerializer>();
        std::set<std::u16string> known;
        for (int depth = xml.Depth(); ReadChild(depth);) {
            const auto name = xml.Name().localName;
            // The first element of a name counts. Settings that the file leaves out keep the
            // values of a new serializer.
            if (!xml.Name().namespaceName.empty() || !known.insert(name).second) continue;
            if (name == RootNode) {
                serializer->SetRootNode(base::As<XmlDockSiteLayout>(Read(&XmlDockSiteLayout::StaticType())));
                continue;
            }
            ForEachSetting([&](std::u16string_view setting, auto get, auto set) {
                if (setting != name) return;
                using T = decltype((*serializer.*get)());
                constexpr bool isMember = std::is_enum_v<T>;
                // The getter's return type decides how the text is read: an enumeration under its
                // own type name, everything else as a boolean. A setting of another type needs a
                // case of its own here.
                auto value = ReadKnown(isMember ? XmlName{{}, std::u16string(base::TypeOf<T>().Name())}
                                                : XmlName{std::u16string(SchemaNamespace), u"boolean"});
                (*serializer.*set)(value.template As<T>());
            });
        }
        return serializer;
    }

    UnknownXml ReadUnknown() {
        using Piece = base::XmlReader::Piece;
        UnknownXml element{xml.Name(), {}, {}, {}};
        for (const auto& attribute : xml.Attributes()) {
            element.attributes.push_back({attribute.name, attribute.value, {}});
            // Only the type mark is known to hold a name with a prefix, so only its value is
            // resolved; other attribute values are kept as plain text.
            if (attribute.name != TypeMark) continue;
            auto name = xml.ResolveName(attribute.value);
            element.attributes.back() = {attribute.name, name.localName, name.namespaceName};
        }
        // Each nested call consumes its own end, so the EndElement seen here is that of this
        // element.
        for (auto piece = xml.Read(); piece != Piece::EndElement; piece = xml.Read()) {
            element.children.push_back(piece == Piece::Element ? ReadUnknown() : UnknownXml{{}, xml.Text(), {}, {}});
        }
        return element;
    }

    /// Blanks between elements are how the file is laid out, unless there is text beside them.
    static void DropLayout(UnknownXml& element) {
        auto isText = [](const UnknownXml& child) { return child.name.localName.empty(); };
        auto isBlank = [&](const UnknownXml& child) { return isText(child) && base::Trim(child.text).empty(); };
        auto& children = element.children;
        // An element with nothing but text keeps it, even if it is blank. Line breaks around a
        // lone child element go, but in "x <b/> y" all stays, and nothing below is touched either.
        bool hasElements = !std::ranges::all_of(children, isText);
        bool hasText = std::ranges::any_of(children, [&](const auto& child) { return isText(child) && !isBlank(child); });
        if (!hasElements || hasText) return;
        std::erase_if(children, isBlank);
        for (auto& child : children) DropLayout(child);
    }

    /// Says where in the file the value stands that does not fit.
    template <class Action>
    void Guarded(size_t offset, const Action& action) const {
        // Turns a failure to convert or set a value into one with a position in the file, and
        // passes the original exception along. Other exception types go through unchanged.
        try {
            action();
        } catch (const base::Exception& exception) {
            xml.Fail(exception.Message(), offset, std::current_exception());
        }
    }

    base::XmlReader& xml;
    const LayoutXml::Types& customTypes;
};

}  // namespace

std::string LayoutXml::Write(const XmlObjectBase& node, const Types& customTypes) {
    std::string document;
    // The root is named after the node's own class, so no type mark is needed.
    Writer(document, customTypes).Write(NameOfRoot(node.GetType()), node, false);
    return document;
}

std::string LayoutXml::Write(const Type& type, const Value& value, const Types& customTypes) {
    std::string document;
    // True when a reference to a base holds a derived node. A reference to XmlObjectBase gives a
    // root named XmlDockingObject, and only the mark then tells which class to make. Values that
    // are no objects never need it.
    bool isNamedAfterBase = value.Object() && value.Object()->GetType() != type;
    Writer(document, customTypes).WriteValue(NameOfRoot(type), value, isNamedAfterBase);
    return document;
}

Value LayoutXml::Read(const Type& type, std::string_view document, const Types& customTypes, const std::u16string& file) {
    auto checked = base::CheckXml(document, file);
    base::XmlReader xml(checked, file);
    xml.Read();
    auto wanted = NameOfRoot(type);
    // The root must match the requested type and have no namespace; the check comes before any
    // node is made.
    if (!xml.Name().namespaceName.empty() || xml.Name().localName != wanted) {
        xml.Fail(base::FormatText(u"\"{0}\" was expected in place of \"{1}\".", {wanted, xml.Name().localName}));
    }
    return Reader(xml, customTypes).ReadRoot(type);
}

}  // namespace veltramond::docking
