/*
 * Checks how a Value compares, hashes, shares ownership and casts, and how a type reads and writes
 * the members of an enumeration. The sample types cover a flags enumeration, a plain struct, and a
 * class with both a base class and an interface. They are registered by macros at global scope,
 * hence the qualified names there, before the tests put them into values.
 */
#include "veltramond/base/value.h"

#include <gtest/gtest.h>
#include <limits>

using namespace std::string_view_literals;
using veltramond::base::As;
using veltramond::base::InvalidCastException;
using veltramond::base::Make;
using veltramond::base::Object;
using veltramond::base::Ref;
using veltramond::base::TypeOf;
using veltramond::base::Value;

namespace sample {

// Both is Left | Right, 1 | 2 = 3, so the combination has a name of its own.
enum class Side { None = 0, Left = 1, Right = 2, Both = 3 };

struct Span {
    double start, end, step;
    bool operator==(const Span&) const = default;
};

class IShape {
    INTERFACE(IShape)
public:
    virtual ~IShape() = default;
};

class Shape : public Object {
    CLASS(Shape, Object)
};

// The IShape part lies at another address than the Shape part, so references through either one
// put the equality of objects to the test.
class Circle : public Shape, public IShape {
    CLASS(Circle, Shape)
public:
    bool isReady = false;

protected:
    // Becomes true only if a reference to the object can already be taken at this point, and leads
    // to the same object.
    void OnConstructed() override { isReady = RefTo(this).get() == this; }
};

}  // namespace sample

FLAGS(sample::Side, u"Side", {u"None", 0}, {u"Left", 1}, {u"Right", 2}, {u"Both", 3})
VALUE_TYPE(sample::Span, u"Span")

using namespace sample;

TEST(Value, EqualityFollowsTypeAndValue) {
    // A plain double NaN differs from itself. Two Values that hold it must be equal, and hash
    // alike.
    double nan = std::numeric_limits<double>::quiet_NaN();
    auto circle = Make<Circle>();
    struct {
        Value left, right;
        bool equal;
    } cases[] = {
        {Value(), Value(nullptr), true},
        {Value(), Value(u""), false},
        {1, 1, true},
        {1, 1.0, false},
        {nan, nan, true},
        {u"text", std::u16string(u"text"), true},
        {Span{1, 2, 3}, Span{1, 2, 3}, true},
        {Span{1, 2, 3}, Span{1, 2, 4}, false},
        {circle, Ref<Object>(circle), true},
        {circle, Ref<IShape>(circle), true},
        {circle, Make<Circle>(), false},
        {std::optional<int>(), nullptr, true},
        {std::optional<int>(3), 3, true},
    };
    for (int i = 0; const auto& [left, right, equal] : cases) {
        EXPECT_EQ(left == right, equal) << "case " << i;
        // Only equal values owe each other the same hash; different ones may collide, so nothing
        // is asked of them.
        if (equal) {
            EXPECT_EQ(left.Hash(), right.Hash()) << "case " << i;
        }
        ++i;
    }
}

TEST(Value, GivesBackWhatItHolds) {
    auto circle = Make<Circle>();
    EXPECT_TRUE(circle->isReady);
    Value value = circle;
    Value copy = value;
    Value moved = std::move(value);
    // Moving from a Value leaves it null, so it no longer counts as an owner below.
    EXPECT_TRUE(value.IsNull());
    EXPECT_EQ(moved.As<Ref<IShape>>(), circle);
    EXPECT_EQ(copy.Type()->Name(), u"Circle"sv);
    EXPECT_TRUE(TypeOf<Shape>().IsAssignableFrom(*copy.Type()));
    EXPECT_FALSE(TypeOf<Circle>().IsAssignableFrom(TypeOf<Shape>()));
    // Null casts to a null reference, whereas a value of another type throws.
    EXPECT_EQ(Value().As<Ref<Shape>>(), nullptr);
    EXPECT_THROW(Value(1).As<Ref<Shape>>(), InvalidCastException);
    // A cast does not convert numbers: an int is not given back as a double.
    EXPECT_THROW(Value(1).As<double>(), InvalidCastException);
    // The three owners are circle, copy and moved.
    EXPECT_EQ(circle.use_count(), 3);
    copy = 5;
    // Overwriting both values releases their references, which leaves circle as the only owner.
    moved = copy;
    EXPECT_EQ(circle.use_count(), 1);
    EXPECT_EQ(moved.As<int>(), 5);
}

TEST(Type, ReadsAndWritesMembersOfEnumerations) {
    const auto& type = TypeOf<Side>();
    EXPECT_EQ(type.ParseMember(u"Left, Right"), 3);
    // The second argument makes case irrelevant; without it "left" finds no member. The leading
    // space does no harm.
    EXPECT_EQ(type.ParseMember(u" left", true), 1);
    EXPECT_EQ(type.ParseMember(u"left"), std::nullopt);
    EXPECT_EQ(type.FormatMember(2), u"Right");
    // 4 is neither a member nor made of members, so its number is written.
    EXPECT_EQ(type.FormatMember(4), u"4");
    EXPECT_EQ(type.MakeMember(2), Value(Side::Right));
    EXPECT_EQ(Value(Side::Both).ToInteger(), 3);
}
