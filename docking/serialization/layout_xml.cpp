/*
 * Turns a tree of layout nodes into an XML document and back. LayoutSchema drives both directions:
 * it lists the attributes and children of each class along with the functions that get, set and
 * make them, so nothing here is specific to one class. Writing walks the tree and throws on
 * anything a layout cannot hold. Reading checks the text first and passes over names it does not
 * know, but fails with a place in the file where a value or class does not fit.
 */
#include "docking/serialization/layout_xml.h"

#include "base/string_table.h"
#include "base/xml_check.h"
#include "base/xml_reader.h"
#include "base/xml_writer.h"
#include "docking/serialization/layout_schema.h"

#include <algorithm>
#include <set>

namespace veltramond::docking {

namespace {

constexpr std::u16string_view InstanceNamespace = u"http://www.w3.org/2001/XMLSchema-instance";
constexpr std::u16string_view SchemaNamespace = u"http://www.w3.org/2001/XMLSchema";
constexpr std::u16string_view Tag = u"Tag";

const base::XmlName& TypeMark() {
    static const base::XmlName name{std::u16string(InstanceNamespace), u"type"};
    return name;
}

// --- Writing

class Writer {
public:
    explicit Writer(std::string& target) : xml(target) { xml.WriteDeclaration(); }

    // The class is named only where the reader could not tell it from the element: for children
    // whose schema entry has no type, and for tags.
    void Write(std::u16string_view elementName, const XmlObjectBase& node, bool namesItsClass) {
        // Only the nodes that are open right now are searched. A node that hangs in two branches
        // is written twice, but one inside itself would recurse without end.
        if (std::ranges::find(around, &node) != around.end()) {
            throw base::InvalidOperationException(u"A node of the layout stands inside itself.");
        }
        const auto* schema = LayoutSchema::Find(node.GetType());
        if (!schema) {
            throw base::InvalidOperationException(base::FormatText(u"A layout cannot hold a {0}.", {node.GetType().Name()}));
        }
        xml.StartElement({{}, std::u16string(elementName)});
        // The outermost element declares the prefixes, which then hold for everything inside it.
        if (around.empty()) {
            xml.DeclareNamespace(u"xsi", InstanceNamespace);
            xml.DeclareNamespace(u"xsd", SchemaNamespace);
        }
        around.push_back(&node);
        if (namesItsClass) xml.WriteAttribute(TypeMark(), schema->name);
        for (const auto& attribute : schema->attributes) {
            // An attribute whose function yields no text is left out altogether.
            if (auto text = attribute.write(node)) xml.WriteAttribute(attribute.name, *text);
        }
        WriteTag(node.Tag());
        for (const auto& child : schema->children) WriteChildren(child, child.get(node));
        xml.EndElement();
        around.pop_back();
    }

private:
    void WriteChildren(const LayoutSchema::Child& child, const std::vector<Ref<XmlObjectBase>>& nodes) {
        // Without an item name, nodes stand directly under the parent. With one they share a list
        // element: a child "Items" with item name "Item" and two nodes gives one Items holding two
        // Item elements. An empty list leaves no element.
        bool isInList = !child.itemName.empty() && !nodes.empty();
        if (isInList) xml.StartElement({{}, std::u16string(child.name)});
        for (const auto& node : nodes) {
            if (node) Write(isInList ? child.itemName : child.name, *node, !child.type);
        }
        if (isInList) xml.EndElement();
    }

    void WriteTag(const Value& value) {
        if (value.IsNull()) return;
        if (auto node = base::As<XmlObjectBase>(value.Object())) return Write(Tag, *node, true);
        auto tag = TagText::Write(value);
        if (!tag) {
            throw base::InvalidOperationException(
                base::FormatText(u"A layout cannot hold the tag, which is a {0}.", {value.Type()->Name()}));
        }
        xml.StartElement({{}, std::u16string(Tag)});
        // The prefix tells the two families of types apart: a type named "int" becomes "xsd:int",
        // while the layouts' own types have no prefix. ReadTag() decides by the same difference.
        xml.WriteAttribute(TypeMark(), (tag->isOfLayouts ? u"" : u"xsd:") + tag->typeName);
        xml.WriteText(tag->text);
        xml.EndElement();
    }

    base::XmlWriter xml;
    std::vector<const XmlObjectBase*> around;
};

// --- Reading

class Reader {
public:
    explicit Reader(base::XmlReader& xml) : xml(xml) {}

    /// The current element, up to its end. Without a class, the element names it.
    Ref<XmlObjectBase> Read(const Type* expected) {
        // Comes first, because the schema decides which class is made and which names count below.
        const auto* schema = FindSchema(expected);
        auto node = schema->make();
        // The file may say things twice: what it says first counts.
        std::set<std::u16string_view> known;
        for (const auto& attribute : xml.Attributes()) {
            auto found = std::ranges::find(schema->attributes, attribute.name.localName, &LayoutSchema::Attribute::name);
            // Attributes in a namespace, such as xsi:type, are not data of the node. Unknown ones
            // are skipped without an error.
            if (!attribute.name.namespaceName.empty() || found == schema->attributes.end()) continue;
            Guarded(attribute.offset, [&] { found->read(*node, attribute.value); });
        }
        for (int depth = xml.Depth(); ReadChild(depth);) {
            if (!xml.Name().namespaceName.empty()) continue;
            const std::u16string name = xml.Name().localName;
            if (name == Tag) {
                if (known.insert(Tag).second) ReadTag(*node);
                continue;
            }
            auto child = std::ranges::find(schema->children, name, &LayoutSchema::Child::name);
            if (child == schema->children.end()) continue;
            // The set holds views, so it is given the schema's name and not the local copy, which
            // dies with this pass. A child that is not single may come again and is then added to
            // what is there.
            if (child->isSingle && !known.insert(child->name).second) continue;
            if (child->itemName.empty()) {
                child->add(*node, Read(child->type));
                continue;
            }
            for (int listDepth = xml.Depth(); ReadChild(listDepth);) {
                // Items that are marked as nil or have another name are passed over; the next
                // ReadChild() skips their content.
                if (xml.Name() == base::XmlName{{}, std::u16string(child->itemName)} && !IsNil()) {
                    child->add(*node, Read(child->type));
                }
            }
        }
        return node;
    }

    bool IsNil() const {
        auto nil = xml.Attribute(u"nil", InstanceNamespace);
        return nil == u"true" || nil == u"1";
    }

private:
    /// Text between the elements does not matter.
    bool ReadChild(int depth) {
        // Drops whatever is left of the previous child, so the loops above may continue without
        // having read it to its end. A depth of 2 moves on among the children at depth 3.
        xml.SkipTo(depth + 1);
        auto piece = xml.Read();
        while (piece == base::XmlReader::Piece::Text) piece = xml.Read();
        return piece == base::XmlReader::Piece::Element;
    }

    std::optional<base::XmlName> ReadTypeMark() const {
        auto mark = xml.Attribute(TypeMark().localName, InstanceNamespace);
        return mark ? std::optional(xml.ResolveName(*mark)) : std::nullopt;
    }

    const LayoutSchema* FindSchema(const Type* expected) const {
        auto mark = ReadTypeMark();
        // A mark takes precedence over the expected class, and has to be without a namespace to
        // name a layout class.
        const auto* schema = mark && mark->namespaceName.empty() ? LayoutSchema::Find(mark->localName) : nullptr;
        if (!mark && expected) schema = LayoutSchema::Find(*expected);
        // The class must match exactly: a mark that names a derived class is refused where its
        // base is expected.
        if (schema && (!expected || schema->type == expected)) return schema;
        if (!mark) xml.Fail(u"The element does not say what it is: \"xsi:type\" is missing.");
        xml.Fail(base::FormatText(u"\"{0}\" cannot stand here.", {mark->localName}));
    }

    /// Of a kind that nobody here knows, it is left out.
    void ReadTag(XmlObjectBase& node) {
        // Without a mark the tag stays unset. A mark without a namespace names either a layout
        // class, read as a node, or one of the layouts' own text types; a mark from the schema
        // namespace is read as text as well. Other namespaces are ignored.
        auto mark = ReadTypeMark();
        if (!mark) return;
        if (mark->namespaceName.empty() && LayoutSchema::Find(mark->localName)) {
            node.SetTag(Read(nullptr));
        } else if (mark->namespaceName.empty() || mark->namespaceName == SchemaNamespace) {
            // Noted before the text is read, so that an error points to the value and not behind
            // it.
            size_t offset = xml.Offset();
            auto text = xml.ReadText();
            Guarded(offset, [&] { node.SetTag(TagText::Read(mark->namespaceName.empty(), mark->localName, text)); });
        }
    }

    /// Says where in the file the value stands that does not fit.
    template <class Action>
    void Guarded(size_t offset, const Action& action) const {
        // Wraps only the conversion of a single value, never a nested Read(), so an error does not
        // get a second place on its way out. The first exception is passed along as the cause.
        try {
            action();
        } catch (const base::Exception& exception) {
            xml.Fail(exception.Message(), offset, std::current_exception());
        }
    }

    base::XmlReader& xml;
};

}  // namespace

std::string LayoutXml::Write(const XmlObjectBase& node) {
    std::string document;
    const auto* schema = LayoutSchema::Find(node.GetType());
    // For a class without a schema the name does not matter, since Writer::Write() looks the class
    // up again and throws before it starts an element.
    Writer(document).Write(schema ? schema->name : Tag, node, false);
    return document;
}

Ref<XmlObjectBase> LayoutXml::Read(const Type& type, std::string_view document, const std::u16string& file) {
    auto checked = base::CheckXml(document, file);
    base::XmlReader xml(checked, file);
    xml.Read();
    // The schema must know the class that is asked for, as the result is used without a check.
    auto wanted = LayoutSchema::Find(type)->name;
    if (!xml.Name().namespaceName.empty() || xml.Name().localName != wanted) {
        xml.Fail(base::FormatText(u"\"{0}\" was expected in place of \"{1}\".", {wanted, xml.Name().localName}));
    }
    Reader reader(xml);
    // A root marked as nil is a valid document that holds nothing, so callers have to expect null.
    if (reader.IsNil()) return nullptr;
    return reader.Read(&type);
}

}  // namespace veltramond::docking
