#include "veltramond/docking/serialization/layout_schema.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/string_table.h"

#include <algorithm>
#include <cmath>
#include <type_traits>

namespace veltramond::docking {

namespace {

/// Opens the texts that all stored nodes share.
class Texts : public XmlObjectBase {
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

[[noreturn]] void Refuse(std::u16string_view text, std::u16string_view kind) {
    throw base::FormatException(base::FormatText(u"\"{0}\" is no {1}.", {text, kind}));
}

/// 2026-12-31T23:59:59.1234567Z; with a distance to that time, it is counted in.
std::optional<base::DateTime> ParseDateTime(std::u16string_view text) {
    size_t place = 0;
    auto skip = [&](char16_t unit) { return place < text.size() && text[place] == unit && ++place; };
    auto number = [&](int digits) {
        int value = 0;
        for (int i = 0; i < digits; ++i, ++place) {
            if (place >= text.size() || text[place] < u'0' || text[place] > u'9') return -1;
            value = value * 10 + (text[place] - u'0');
        }
        return value;
    };
    int year = number(4);
    if (year < 1 || !skip(u'-')) return std::nullopt;
    int month = number(2);
    if (month < 1 || !skip(u'-')) return std::nullopt;
    int day = number(2);
    if (day < 1 || !skip(u'T')) return std::nullopt;
    int hours = number(2);
    if (hours < 0 || hours > 23 || !skip(u':')) return std::nullopt;
    int minutes = number(2);
    if (minutes < 0 || minutes > 59 || !skip(u':')) return std::nullopt;
    int seconds = number(2);
    if (seconds < 0 || seconds > 59) return std::nullopt;
    auto time = std::chrono::duration_cast<base::TimeSpan>(std::chrono::hours(hours) + std::chrono::minutes(minutes) +
                                                           std::chrono::seconds(seconds));
    if (skip(u'.')) {
        size_t first = place;
        for (int64_t unit = 1'000'000; place < text.size() && text[place] >= u'0' && text[place] <= u'9'; unit /= 10) {
            time += base::TimeSpan((text[place++] - u'0') * unit);
        }
        if (place == first) return std::nullopt;
    }

    auto kind = base::DateTimeKind::Unspecified;
    int distance = 0;
    if (skip(u'Z')) {
        kind = base::DateTimeKind::Utc;
    } else if (place < text.size()) {
        int sign = skip(u'-') ? -1 : skip(u'+') ? 1 : 0;
        int distanceHours = number(2);
        if (sign == 0 || distanceHours < 0 || !skip(u':')) return std::nullopt;
        int distanceMinutes = number(2);
        if (distanceMinutes < 0) return std::nullopt;
        kind = base::DateTimeKind::Utc;
        distance = sign * (distanceHours * 60 + distanceMinutes);
    }
    if (place != text.size()) return std::nullopt;
    try {
        return base::DateTime(year, month, day, time, kind).Add(-std::chrono::minutes(distance));
    } catch (const base::ArgumentException&) {
        return std::nullopt;
    }
}

// --- One value

template <class T>
std::optional<std::u16string> Format(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        return value ? u"true" : u"false";
    } else if constexpr (std::is_integral_v<T>) {
        return base::ToText(value);
    } else if constexpr (std::is_same_v<T, double>) {
        return base::FormatNumber(value, u"R", base::Culture::Invariant());
    } else if constexpr (std::is_enum_v<T>) {
        return base::TypeOf<T>().FormatMember(static_cast<int64_t>(value));
    } else if constexpr (std::is_same_v<T, base::Guid>) {
        return value.ToString();
    } else if constexpr (std::is_same_v<T, base::DateTime>) {
        return base::FormatDate(value, u"yyyy-MM-ddTHH:mm:ss.FFFFFFFK", base::Culture::Invariant());
    } else if constexpr (std::is_same_v<T, Size>) {
        return Texts::SizeToString(value);
    } else if constexpr (std::is_same_v<T, std::optional<Point>>) {
        return Texts::PointToString(value);
    } else if constexpr (std::is_same_v<T, std::optional<Rect>>) {
        bool isKnown = value && !value->IsEmpty() && std::isfinite(value->width) && std::isfinite(value->height);
        return isKnown ? Texts::RectToString(value) : std::nullopt;
    } else if constexpr (std::is_same_v<T, const Type*>) {
        return Texts::TypeToString(value);
    } else {
        return value;
    }
}

template <class T>
T Parse(std::u16string_view text) {
    if constexpr (std::is_same_v<T, bool>) {
        auto trimmed = base::Trim(text);
        if (trimmed == u"true" || trimmed == u"1") return true;
        if (trimmed == u"false" || trimmed == u"0") return false;
        Refuse(text, u"boolean value");
    } else if constexpr (std::is_integral_v<T>) {
        auto number = base::ParseInteger<T>(text, base::NumberStyles::Integer, base::Culture::Invariant());
        if (!number) Refuse(text, u"whole number");
        return *number;
    } else if constexpr (std::is_same_v<T, double>) {
        auto number = base::ParseDouble(text, base::NumberStyles::Float, base::Culture::Invariant());
        if (!number) Refuse(text, u"number");
        return *number;
    } else if constexpr (std::is_enum_v<T>) {
        const auto& type = base::TypeOf<T>();
        auto member = std::ranges::find(type.Members(), text, &base::EnumerationMember::name);
        if (member == type.Members().end()) Refuse(text, type.Name());
        return static_cast<T>(member->value);
    } else if constexpr (std::is_same_v<T, base::Guid>) {
        auto id = base::Guid::Parse(text);
        if (!id) Refuse(text, u"unique id");
        return *id;
    } else if constexpr (std::is_same_v<T, base::DateTime>) {
        auto date = ParseDateTime(text);
        if (!date) Refuse(text, u"date with a time");
        return *date;
    } else if constexpr (std::is_same_v<T, Size>) {
        auto size = Texts::StringToSize(text);
        if (!size) Refuse(text, u"size");
        return *size;
    } else if constexpr (std::is_same_v<T, std::optional<Point>>) {
        return Texts::StringToPoint(text);
    } else if constexpr (std::is_same_v<T, std::optional<Rect>>) {
        return Texts::StringToRect(text);
    } else if constexpr (std::is_same_v<T, const Type*>) {
        return Texts::StringToType(text);
    } else {
        return T(text);
    }
}

// --- One class

template <class Node>
class SchemaOf : public LayoutSchema {
public:
    explicit SchemaOf(std::u16string_view name)
        : LayoutSchema{name, &Node::StaticType(), []() -> Ref<XmlObjectBase> { return Make<Node>(); }, {}, {}} {}

    template <class T, class Class>
    SchemaOf& Always(std::u16string_view attribute, T Class::*member) {
        return Add(attribute, member, [](const T&) { return true; });
    }
    template <class T, class Class>
    SchemaOf& UnlessDefault(std::u16string_view attribute, T Class::*member) {
        // As it will be read again: sizes are written without the last of their digits.
        return Add(attribute, member, [former = Format(Node().*member)](const T& value) { return Format(value) != former; });
    }

    template <class T, class Class>
    SchemaOf& One(std::u16string_view element, Ref<T> Class::*member) {
        children.push_back({element,
                            {},
                            TypeOfChild<T>(),
                            true,
                            [member](const XmlObjectBase& node) {
                                const auto& child = AsNode(node).*member;
                                return child ? std::vector<Ref<XmlObjectBase>>{child} : std::vector<Ref<XmlObjectBase>>();
                            },
                            [member](XmlObjectBase& node, const Ref<XmlObjectBase>& child) {
                                AsNode(node).*member = std::static_pointer_cast<T>(child);
                            }});
        return *this;
    }
    /// With an element around them when their own have another name.
    template <class T, class Class>
    SchemaOf& Many(std::u16string_view element, std::vector<Ref<T>> Class::*member, std::u16string_view itemName = {}) {
        children.push_back({element, itemName, TypeOfChild<T>(), false,
                            [member](const XmlObjectBase& node) {
                                const auto& list = AsNode(node).*member;
                                return std::vector<Ref<XmlObjectBase>>(list.begin(), list.end());
                            },
                            [member](XmlObjectBase& node, const Ref<XmlObjectBase>& child) {
                                (AsNode(node).*member).push_back(std::static_pointer_cast<T>(child));
                            }});
        return *this;
    }

private:
    static const Node& AsNode(const XmlObjectBase& node) { return static_cast<const Node&>(node); }
    static Node& AsNode(XmlObjectBase& node) { return static_cast<Node&>(node); }
    template <class T>
    static const Type* TypeOfChild() {
        return std::is_same_v<T, XmlObjectBase> ? nullptr : &T::StaticType();
    }

    template <class T, class Class, class Condition>
    SchemaOf& Add(std::u16string_view attribute, T Class::*member, Condition isWritten) {
        attributes.push_back(
            {attribute,
             [member, isWritten](const XmlObjectBase& node) {
                 const T& value = AsNode(node).*member;
                 return isWritten(value) ? Format(value) : std::nullopt;
             },
             [member](XmlObjectBase& node, std::u16string_view text) { AsNode(node).*member = Parse<T>(text); }});
        return *this;
    }
};

template <class Window>
SchemaOf<Window> WindowSchema(std::u16string_view name) {
    return SchemaOf<Window>(name)
        .UnlessDefault(u"UniqueId", &Window::uniqueId)
        .UnlessDefault(u"SerializationId", &Window::serializationId)
        .UnlessDefault(u"Name", &Window::name)
        .UnlessDefault(u"ContainerDockedSize", &Window::containerDockedSize)
        .Always(u"IsOpen", &Window::isOpen)
        .UnlessDefault(u"LastActiveDateTime", &Window::lastActiveDateTime)
        .UnlessDefault(u"StandardMdiBounds", &Window::standardMdiBounds)
        .UnlessDefault(u"StandardMdiRestoreBounds", &Window::standardMdiRestoreBounds)
        .UnlessDefault(u"StandardMdiWindowState", &Window::standardMdiWindowState)
        .Always(u"State", &Window::state)
        .UnlessDefault(u"TabbedMdiLayoutKind", &Window::tabbedMdiLayoutKind)
        .UnlessDefault(u"Type", &Window::type);
}

template <class Container>
SchemaOf<Container> ContainerSchema(std::u16string_view name) {
    return SchemaOf<Container>(name)
        .UnlessDefault(u"DockedSize", &Container::dockedSize)
        .UnlessDefault(u"SelectedWindowUniqueId", &Container::selectedWindowUniqueId)
        .Many(u"UIElement", &Container::children);
}

const std::vector<LayoutSchema>& AllSchemas() {
    static const std::vector<LayoutSchema> schemas{
        SchemaOf<XmlDockSiteLayout>(u"DockSiteLayout")
            .Always(u"SerializationFormat", &XmlDockSiteLayout::serializationFormat)
            .Always(u"Version", &XmlDockSiteLayout::version)
            .One(u"AutoHideHost", &XmlDockSiteLayout::autoHideHost)
            .One(u"Content", &XmlDockSiteLayout::content)
            .Many(u"DocumentWindows", &XmlDockSiteLayout::documentWindows, u"DocumentWindow")
            .Many(u"RaftingHosts", &XmlDockSiteLayout::raftingHosts, u"RaftingHost")
            .Many(u"ToolWindows", &XmlDockSiteLayout::toolWindows, u"ToolWindow"),
        WindowSchema<XmlToolWindow>(u"ToolWindow")
            .UnlessDefault(u"ContainerAutoHideSize", &XmlToolWindow::containerAutoHideSize),
        WindowSchema<XmlDocumentWindow>(u"DocumentWindow").UnlessDefault(u"FileName", &XmlDocumentWindow::fileName),
        SchemaOf<XmlRaftingHost>(u"RaftingHost")
            .UnlessDefault(u"UniqueId", &XmlRaftingHost::uniqueId)
            .Always(u"Location", &XmlRaftingHost::location)
            .Always(u"Size", &XmlRaftingHost::size)
            .Always(u"WindowState", &XmlRaftingHost::windowState)
            .One(u"AutoHideHost", &XmlRaftingHost::autoHideHost)
            .One(u"Content", &XmlRaftingHost::content),
        SchemaOf<XmlAutoHideHost>(u"AutoHideHost").Many(u"AutoHideTabStrip", &XmlAutoHideHost::children),
        SchemaOf<XmlAutoHideTabStrip>(u"AutoHideTabStrip")
            .Always(u"Side", &XmlAutoHideTabStrip::side)
            .Many(u"ToolWindowContainer", &XmlAutoHideTabStrip::children),
        ContainerSchema<XmlToolWindowContainer>(u"ToolWindowContainer"),
        ContainerSchema<XmlTabbedMdiContainer>(u"TabbedMdiContainer"),
        ContainerSchema<XmlRaftedDocumentWindowContainer>(u"RaftedDocumentWindowContainer"),
        SchemaOf<XmlSplitContainer>(u"SplitContainer")
            .Always(u"Orientation", &XmlSplitContainer::orientation)
            .UnlessDefault(u"DockedSize", &XmlSplitContainer::dockedSize)
            .Many(u"UIElement", &XmlSplitContainer::children),
        SchemaOf<XmlWorkspace>(u"Workspace").One(u"Content", &XmlWorkspace::content),
        SchemaOf<XmlTabbedMdiHost>(u"TabbedMdiHost").One(u"Content", &XmlTabbedMdiHost::content),
        SchemaOf<XmlStandardMdiHost>(u"StandardMdiHost")
            .Always(u"AreWindowsMaximized", &XmlStandardMdiHost::areWindowsMaximized)
            .Many(u"UIElement", &XmlStandardMdiHost::children),
        SchemaOf<XmlToolWindowRef>(u"ToolWindowRef").UnlessDefault(u"UniqueId", &XmlToolWindowRef::uniqueId),
        SchemaOf<XmlDocumentWindowRef>(u"DocumentWindowRef").UnlessDefault(u"UniqueId", &XmlDocumentWindowRef::uniqueId),
        SchemaOf<XmlTrack>(u"Track")
            .UnlessDefault(u"ContainerDockedSize", &XmlTrack::containerDockedSize)
            .Always(u"CreationDateTime", &XmlTrack::creationDateTime)
            .UnlessDefault(u"UniqueId", &XmlTrack::uniqueId),
    };
    return schemas;
}

}  // namespace

const LayoutSchema* LayoutSchema::Find(const Type& type) {
    auto found = std::ranges::find(AllSchemas(), &type, &LayoutSchema::type);
    return found == AllSchemas().end() ? nullptr : &*found;
}

const LayoutSchema* LayoutSchema::Find(std::u16string_view name) {
    auto found = std::ranges::find(AllSchemas(), name, &LayoutSchema::name);
    return found == AllSchemas().end() ? nullptr : &*found;
}

// --- Lists

template <class Node>
static LayoutList ListOf(std::u16string_view itemName) {
    using List = std::vector<Ref<Node>>;
    return {base::TypeOf<List>().Name(), itemName, std::is_same_v<Node, XmlObjectBase> ? nullptr : &Node::StaticType(),
            [](const Value& value) -> std::optional<std::vector<Ref<XmlObjectBase>>> {
                const auto* list = value.TryGet<List>();
                if (!list) return std::nullopt;
                return std::vector<Ref<XmlObjectBase>>(list->begin(), list->end());
            },
            [](const std::vector<Ref<XmlObjectBase>>& nodes) {
                List list;
                for (const auto& node : nodes) list.push_back(std::static_pointer_cast<Node>(node));
                return Value(std::move(list));
            }};
}

const std::vector<LayoutList>& LayoutList::All() {
    static const std::vector<LayoutList> lists{
        ListOf<XmlToolWindow>(u"ToolWindow"),
        ListOf<XmlDocumentWindow>(u"DocumentWindow"),
        ListOf<XmlRaftingHost>(u"RaftingHost"),
        ListOf<XmlAutoHideTabStrip>(u"AutoHideTabStrip"),
        ListOf<XmlToolWindowContainer>(u"ToolWindowContainer"),
        ListOf<XmlObjectBase>(u"XmlObjectBase"),
    };
    return lists;
}

// --- Plain values

/// Asks about each type of them, until the answer is yes.
template <class Question>
static bool AskTypes(const Question& question) {
    auto ask = [&]<class... T>(std::type_identity<T>... types) {
        return (question(types, true, base::TypeOf<T>().Name()) || ...);
    };
    return question(std::type_identity<std::u16string>(), false, u"string") ||
           question(std::type_identity<bool>(), false, u"boolean") || question(std::type_identity<int>(), false, u"int") ||
           question(std::type_identity<int64_t>(), false, u"long") ||
           question(std::type_identity<double>(), false, u"double") ||
           question(std::type_identity<base::DateTime>(), false, u"dateTime") ||
           ask(std::type_identity<DockSiteSerializationBehavior>(),
               std::type_identity<DockingWindowDeserializationBehavior>(), std::type_identity<XmlDockingWindowState>(),
               std::type_identity<WindowState>(), std::type_identity<TabLayoutKind>(), std::type_identity<Side>(),
               std::type_identity<platform::Orientation>());
}

std::optional<TagText> TagText::Write(const Value& value) {
    std::optional<TagText> result;
    AskTypes([&]<class T>(std::type_identity<T>, bool isOfLayouts, std::u16string_view name) {
        const T* found = value.TryGet<T>();
        if (found) result = TagText{isOfLayouts, std::u16string(name), Format(*found).value_or(u"")};
        return found != nullptr;
    });
    return result;
}

bool TagText::IsKnown(bool isOfLayouts, std::u16string_view typeName) {
    return AskTypes([&](auto, bool isOne, std::u16string_view name) { return isOne == isOfLayouts && name == typeName; });
}

Value TagText::Read(bool isOfLayouts, std::u16string_view typeName, std::u16string_view text) {
    Value value;
    AskTypes([&]<class T>(std::type_identity<T>, bool isOne, std::u16string_view name) {
        if (isOne != isOfLayouts || name != typeName) return false;
        value = Parse<T>(isOfLayouts ? base::Trim(text) : text);
        return true;
    });
    return value;
}

}  // namespace veltramond::docking
