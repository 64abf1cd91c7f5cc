#include "veltramond/text/model/ordering.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

struct Thing : base::Object, IKeyedObject, IOrderable {
    Thing(std::u16string key, std::vector<Ordering> orderings) : key(std::move(key)), orderings(std::move(orderings)) {}
    const std::u16string& Key() const override { return key; }
    const std::vector<Ordering>& Orderings() const override { return orderings; }

    std::u16string key;
    std::vector<Ordering> orderings;
};

/// "B<A" is a thing B that goes before A, "C>A" one that goes after A; several orderings follow each other.
base::Ref<Thing> Parse(std::u16string_view text) {
    auto end = text.find_first_of(u"<>");
    std::u16string key(text.substr(0, end));
    std::vector<Ordering> orderings;
    while (end < text.size()) {
        auto placement = text[end] == u'<' ? OrderPlacement::Before : OrderPlacement::After;
        auto next = std::min(text.find_first_of(u"<>", end + 1), text.size());
        orderings.emplace_back(std::u16string(text.substr(end + 1, next - end - 1)), placement);
        end = next;
    }
    return base::Make<Thing>(std::move(key), std::move(orderings));
}

std::u16string KeysOf(const std::vector<base::Ref<Thing>>& things) {
    std::u16string keys;
    for (const auto& thing : things) keys += thing->key;
    return keys;
}

TEST(LanguageOrdering, RespectsConstraintsAndOtherwiseInputOrder) {
    struct Case {
        std::vector<std::u16string_view> things;
        std::u16string_view sorted;
    };
    const Case cases[] = {
        {{}, u""},
        {{u"A>A"}, u"A"},
        {{u"B", u"A"}, u"BA"},
        {{u"A", u"B<A", u"C>A", u"D>Z", u"E<C>B"}, u"BADEC"},
        {{u"X>Y", u"Y>X", u"W"}, u"WXY"},
        {{u"A<B", u"B<C", u"C<A", u"D>A"}, u"ABCD"},
        {{u"B>A", u"A<B"}, u"AB"},
        {{u"B>X", u"A<X"}, u"BA"},
        {{u"A<", u"B"}, u"AB"},
    };
    for (const auto& [texts, sorted] : cases) {
        std::vector<base::Ref<Thing>> things;
        for (auto text : texts) things.push_back(Parse(text));
        EXPECT_EQ(KeysOf(OrderableHelper::Sort(things)), sorted);
    }
}

TEST(LanguageOrdering, OrderingsBindToTheFirstOfTwoEqualKeys) {
    std::vector things{Parse(u"K"), Parse(u"K<K"), Parse(u"L<K")};
    auto sorted = OrderableHelper::Sort(things);
    EXPECT_EQ(sorted, (std::vector{things[1], things[2], things[0]}));
}

TEST(LanguageOrdering, ComparisonsDecideWhatConstraintsLeaveOpen) {
    std::vector things{Parse(u"C"), Parse(u"B"), Parse(u"A>B"), Parse(u"D<B")};
    auto byKey = [](const base::Ref<Thing>& left, const base::Ref<Thing>& right) { return left->key.compare(right->key); };
    EXPECT_EQ(KeysOf(OrderableHelper::Sort(things, nullptr, byKey)), u"CDBA");

    std::vector unordered{Parse(u"C"), Parse(u"A"), Parse(u"B")};
    EXPECT_EQ(KeysOf(OrderableHelper::Sort(unordered, byKey, nullptr)), u"ABC");
}

}  // namespace
}  // namespace veltramond::text
