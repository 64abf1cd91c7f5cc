/*
 * Checks filters that answer with one of several results instead of yes or no: alone, combined in
 * groups and built from markup. Two small classes make the text and boolean bases usable by
 * passing an item to the comparison and its outcome to ResultFor. An item that fails is by default
 * IncludedByDescendants and not Excluded, which leaves the decision to the items below it. Groups
 * merge the results of their enabled children and pass on their change events.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/ui/data/string_filter.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using enum DataFilterResult;
using Text = StringFilterBase::Text;

// Makes FilterByString public, so that the tests can call it with a test text of their own instead
// of the filter's value.
class TextFilter : public StringFilterBase {
    CLASS(TextFilter, StringFilterBase)
public:
    using StringFilterBase::FilterByString;
    DataFilterResult Filter(const base::Value& item, const base::Value&) const override {
        return ResultFor(FilterByString(item.As<std::u16string>(), Value()));
    }
};

class FlagFilter : public BooleanFilterBase {
    CLASS(FlagFilter, BooleanFilterBase)
public:
    DataFilterResult Filter(const base::Value& item, const base::Value&) const override {
        return ResultFor(FilterByBoolean(item.As<bool>()));
    }
};

// The predicate passes each item, so the filter gives the wanted result whatever it is asked
// about, even Excluded.
Ref<PredicateFilter> Answer(DataFilterResult result) {
    auto filter = Make<PredicateFilter>([](const Value&) { return true; });
    filter->SetIncludedFilterResult(result);
    return filter;
}

// And takes the weakest result and Or the strongest, in the order Excluded, IncludedByDescendants,
// Included, IncludedWithDescendants. A group without enabled children gives IncludedByDescendants
// for both operations.
TEST(DataFilterGroup, CombinesItsChildren) {
    struct {
        DataFilterGroupOperation operation;
        std::vector<DataFilterResult> children;
        DataFilterResult result;
    } cases[] = {
        {DataFilterGroupOperation::And, {Included, IncludedWithDescendants}, Included},
        {DataFilterGroupOperation::And, {Included, IncludedByDescendants}, IncludedByDescendants},
        {DataFilterGroupOperation::And, {IncludedByDescendants, Excluded}, Excluded},
        {DataFilterGroupOperation::And, {}, IncludedByDescendants},
        {DataFilterGroupOperation::Or, {IncludedByDescendants, Included}, Included},
        {DataFilterGroupOperation::Or, {IncludedByDescendants, Excluded}, IncludedByDescendants},
        {DataFilterGroupOperation::Or, {Excluded}, Excluded},
        {DataFilterGroupOperation::Or, {}, IncludedByDescendants},
    };
    for (const auto& [operation, children, result] : cases) {
        auto group = Make<DataFilterGroup>();
        group->SetOperation(operation);
        // Would decide the outcome if it were counted: Or with a single Excluded child would
        // become Included.
        auto disabled = Answer(operation == DataFilterGroupOperation::And ? Excluded : Included);
        disabled->SetIsEnabled(false);
        group->Children().Add(disabled);
        for (auto child : children) group->Children().Add(Answer(child));
        EXPECT_EQ(group->Filter(1, nullptr), result);
    }
}

TEST(DataFilterGroup, TellsOfChangesInside) {
    auto group = Make<DataFilterGroup>();
    auto child = Make<TextFilter>();
    group->Children().Add(child);
    int changes = 0;
    auto changed = group->FilterChanged().Subscribe([&](auto&, auto) { ++changes; });
    child->SetValue(u"a");
    EXPECT_EQ(changes, 1);
    child->SetIsEnabled(false);
    EXPECT_EQ(changes, 2);
    // A disabled child has no say in the result, so its new value is no change for the group.
    child->SetValue(u"b");
    EXPECT_EQ(changes, 2);
    child->SetIsEnabled(true);
    group->Children().Clear();
    // Enabling the child and clearing the group may have told of changes, which do not belong to
    // the next check: a removed child is no longer listened to.
    changes = 0;
    child->SetValue(u"c");
    EXPECT_EQ(changes, 0);
    group->SetIsEnabled(false);
    EXPECT_EQ(changes, 1);
}

TEST(BooleanFilter, ComparesWithItsValue) {
    auto filter = Make<FlagFilter>();
    EXPECT_EQ(filter->Filter(true, nullptr), Included);
    EXPECT_EQ(filter->Filter(false, nullptr), IncludedByDescendants);
    // The filter's value is true without being set: false Xor true passes, just as true passed
    // above.
    filter->SetOperation(BooleanFilterOperation::Xor);
    EXPECT_EQ(filter->Filter(false, nullptr), Included);
}

// Braces stand for a missing text, which differs from an empty one: Equals fails for the two. A
// missing test text is contained in each source, while a missing source contains nothing. Letter
// case is ignored, also in patterns. A broken pattern such as "(a" matches nothing instead of
// throwing, so NotRegexMatch passes it.
TEST(StringFilter, PassesTexts) {
    base::CultureScope english(u"en-US");
    using enum StringFilterOperation;
    struct {
        StringFilterOperation operation;
        Text source;
        Text test;
        bool passes;
    } cases[] = {
        {Contains, u"xAby", u"ab", true},
        {Contains, u"xAby", {}, true},
        {Contains, {}, u"ab", false},
        {NotContains, u"xAby", {}, false},
        {NotContains, {}, u"ab", true},
        {StartsWith, u"abc", u"AB", true},
        {NotEndsWith, u"abc", u"bc", false},
        {Equals, {}, {}, true},
        {Equals, u"", {}, false},
        {NotEquals, {}, {}, false},
        {RegexMatch, u"xab", u"A.$", true},
        {RegexMatch, u"xab", {}, false},
        {RegexMatch, u"xab", u"(a", false},
        {NotRegexMatch, u"xab", u"(a", true},
    };
    auto filter = Make<TextFilter>();
    for (const auto& [operation, source, test, passes] : cases) {
        filter->SetOperation(operation);
        EXPECT_EQ(filter->FilterByString(source, test), passes) << static_cast<int>(operation);
    }
}

// Captures are places in the source, counted in UTF-16 units. In the accented case c, a and f take
// 0 to 2, and the e with its combining accent is found at 3 with length 2. A pattern gives the
// whole match first and then its groups, with {0, 0} for a group that took no part, such as (b)?
// here. What does not match gives an empty list.
TEST(StringFilter, ShowsWhatItFound) {
    base::CultureScope english(u"en-US");
    using enum StringFilterOperation;
    struct {
        StringFilterOperation operation;
        std::u16string_view source;
        std::u16string_view test;
        std::vector<StringFilterCapture> captures;
    } cases[] = {
        {Contains, u"xAby", u"ab", {{1, 2}}},
        {Contains, u"xAby", u"q", {}},
        {Contains, u"cafe\u0301", u"É", {{3, 2}}},  // longer than what was typed
        {NotContains, u"xAby", u"q", {}},
        {EndsWith, u"abab", u"AB", {{2, 2}}},
        {Equals, u"ab", u"AB", {{0, 2}}},
        {RegexMatch, u"xa", u"(a)(b)?", {{1, 1}, {1, 1}, {0, 0}}},
        {RegexMatch, u"xa", u"(a", {}},
        {RegexMatch, u"xa", u"q", {}},
    };
    auto filter = Make<TextFilter>();
    for (const auto& [operation, source, test, captures] : cases) {
        filter->SetOperation(operation);
        EXPECT_EQ(filter->GetCaptures(source, test), captures) << base::ToUtf8(test);
    }
    EXPECT_EQ((StringFilterCapture{1, 2}).ToString(), u"{Index=1,Length=2}");
    // The captures are attached to another object, and the filter merely serves as one here.
    StringFilterCapture::SetCaptures(*filter, {{1, 2}});
    EXPECT_EQ(StringFilterCapture::GetCaptures(*filter).size(), 1);
}

TEST(DataFilter, CanBeWrittenInMarkup) {
    // The reader has to know the types before it meets their names in the markup.
    RegisterTypes();
    auto group = base::As<DataFilterGroup>(platform::Markup::Build(R"(
        <ui:DataFilterGroup xmlns:ui="ui" Operation="Or"><ui:PredicateFilter IsEnabled="False"/></ui:DataFilterGroup>)"));
    ASSERT_EQ(group->Children().Count(), 1);
    EXPECT_FALSE(group->Children()[0]->IsEnabled());

    auto resources = Make<platform::ResourceDictionary>();
    // StaticResource looks the key up while the markup is read, so the predicate has to be in the
    // dictionary before.
    resources->Insert(u"IsSeven", Make<Predicate>([](const Value& item) { return item == Value(7); }));
    platform::Markup::ReadResources(R"(
        <ResourceDictionary xmlns="platform" xmlns:x="markup" xmlns:ui="ui">
            <ui:PredicateFilter x:Key="Filter" Predicate="{StaticResource IsSeven}"/>
        </ResourceDictionary>)",
                                    u"tests.xaml", *resources);
    auto filter = (*resources)[u"Filter"].As<Ref<PredicateFilter>>();
    EXPECT_EQ(filter->Filter(7, nullptr), DataFilterResult::Included);
    EXPECT_EQ(filter->Filter(8, nullptr), DataFilterResult::IncludedByDescendants);
}

}  // namespace
}  // namespace veltramond::ui
