/*
 * Checks how XmlObjectBase turns places and types into text and back, and how a serializer built
 * on XmlSerializerBase reports the objects it handles. The conversions answer text they can't read
 * with an empty optional or null instead of an exception. ListSerializer is a minimal serializer
 * that makes one node for a list.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/description.h"
#include "veltramond/ui/data/xml_serializer_base.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

// The using declarations make the inherited conversion helpers callable from the tests.
class WindowNode : public XmlObjectBase {
    CLASS(WindowNode, XmlObjectBase)
public:
    using XmlObjectBase::PointToString;
    using XmlObjectBase::RectToString;
    using XmlObjectBase::SizeToString;
    using XmlObjectBase::StringToPoint;
    using XmlObjectBase::StringToRect;
    using XmlObjectBase::StringToSize;
    using XmlObjectBase::StringToType;
    using XmlObjectBase::TypeToString;
};

// Left undescribed on purpose: the type test expects no name for it and no way to find it by name.
class SecretNode : public XmlObjectBase {
    CLASS(SecretNode, XmlObjectBase)
};

TEST(XmlObjectBase, StoresPlaces) {
    base::CultureScope german(u"de-DE");
    // Sizes are written as whole numbers, so 300.6 becomes 301 and 200.4 becomes 200. The comma
    // separates the values, whatever the German culture uses it for.
    EXPECT_EQ(WindowNode::SizeToString(Size(300.6, 200.4)), u"301,200");
    EXPECT_EQ(WindowNode::RectToString(Rect(-1, 2, 3000, 4)), u"-1,2,3000,4");
    EXPECT_EQ(WindowNode::PointToString(std::nullopt), std::nullopt);

    EXPECT_EQ(WindowNode::StringToSize(u"10.5 , 20"), Size(10.5, 20));
    EXPECT_EQ(WindowNode::StringToPoint(u"-1,2"), (Point{-1, 2}));
    EXPECT_EQ(WindowNode::StringToRect(u"1,2,3,4"), Rect(1, 2, 3, 4));
    // A size needs exactly two numbers parted by a comma, neither of them negative or NaN.
    for (auto text : {u"", u"10", u"10;20", u"10,", u"10,x", u"10,20,30", u"10,-20", u"NaN,20"}) {
        EXPECT_EQ(WindowNode::StringToSize(text), std::nullopt);
    }
    EXPECT_EQ(WindowNode::StringToRect(u"1,2,3"), std::nullopt);
    // An empty rectangle can be written, but its text is not read back as a rectangle.
    EXPECT_EQ(WindowNode::StringToRect(*WindowNode::RectToString(Rect::Empty)), std::nullopt);
}

TEST(XmlObjectBase, NamesRegisteredTypesOnly) {
    // Describing the type gives it the name and the group docking, so this has to precede the
    // lookups.
    base::Describe<WindowNode>(u"docking").Maker();
    EXPECT_EQ(WindowNode::TypeToString(&WindowNode::StaticType()), u"WindowNode, docking");
    EXPECT_EQ(WindowNode::StringToType(u"WindowNode, docking"), &WindowNode::StaticType());
    EXPECT_EQ(WindowNode::StringToType(u"WindowNode"), &WindowNode::StaticType());
    EXPECT_EQ(WindowNode::TypeToString(&SecretNode::StaticType()), std::nullopt);
    EXPECT_EQ(WindowNode::StringToType(u"SecretNode"), nullptr);
}

/// Stores how many items a list has.
class ListSerializer : public XmlSerializerBase<std::vector<int>, WindowNode> {
public:
    // Only the count goes into the node's tag, so the values of the items are not kept.
    Ref<WindowNode> CreateRootNodeFor(std::vector<int>& list) override {
        auto node = Make<WindowNode>();
        node->SetTag(static_cast<int>(list.size()));
        RaiseObjectSerialized({nullptr, node});
        return node;
    }
    void ApplyTo(std::vector<int>& list) override {
        list.resize(RootNode()->Tag().As<int>());
        RaiseObjectDeserialized({nullptr, RootNode()});
    }
};

TEST(XmlSerializerBase, TellsOfEachObject) {
    auto serializer = Make<ListSerializer>();
    std::vector<const Object*> nodes;
    auto collect = [&](auto&, const ItemSerializationEventArgs& arguments) { nodes.push_back(arguments.node.get()); };
    auto serialized = serializer->ObjectSerialized().Subscribe(collect);
    auto deserialized = serializer->ObjectDeserialized().Subscribe(collect);
    std::vector<int> list(3);
    auto node = serializer->CreateRootNodeFor(list);
    // ApplyTo reads the root node, and CreateRootNodeFor does not set it.
    serializer->SetRootNode(node);
    // Emptied so that the size of 3 can come only from the node.
    list.clear();
    serializer->ApplyTo(list);
    EXPECT_EQ(list.size(), 3);
    EXPECT_EQ(nodes, (std::vector<const Object*>{node.get(), node.get()}));
}

}  // namespace
}  // namespace veltramond::ui
