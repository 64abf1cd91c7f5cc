/*
 * Turns the text of a path into steps and follows them from object to object. The parsed content
 * is shared and never changes; what a step means is settled anew for each object, by a
 * PropertyReference. That one takes an index, a dependency property or a described property, in
 * this order, and holds its object weakly. Reading a path goes through such references one after
 * the other and gives null where the chain breaks, while a single reference can also write and
 * subscribe.
 */
#include "veltramond/platform/properties/property_path.h"

#include "veltramond/base/log.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/properties/dependency_object.h"

#include <set>
#include <unordered_map>
#include <utility>

namespace veltramond::platform {

struct PropertyPath::Content {
    std::u16string path;
    std::vector<Step> steps;
};

namespace {

/// Reads "Name", "(Owner.Name)" and "[2]", with points between names.
class PathReader {
public:
    explicit PathReader(std::u16string_view path) : path(path) {}

    // An index follows a name directly, a name needs a point before it unless it comes first:
    // "(Grid.Row)[2].Name" gives Row with the owner Grid, index 2, then Name, while "[2]Name"
    // fails.
    std::vector<PropertyPath::Step> Read() {
        std::vector<PropertyPath::Step> steps;
        while (place < path.size()) {
            if (Skip(u'[')) {
                steps.push_back({.index = ReadIndex()});
            } else {
                if (!steps.empty() && !Skip(u'.')) Fail();
                steps.push_back(Skip(u'(') ? ReadOwned() : PropertyPath::Step{.name = ReadUntil(u".[")});
                // Catches ".A", "A..B", "A." and "A.[2]", which all leave nothing between two
                // marks.
                if (steps.back().name.empty()) Fail();
            }
        }
        return steps;
    }

private:
    PropertyPath::Step ReadOwned() {
        auto text = ReadUntil(u")");
        if (!Skip(u')')) Fail();
        // The last point divides, so an owner may have points of its own: "(a.b.Name)" gives "a.b"
        // and "Name".
        size_t point = text.rfind(u'.');
        if (point == text.npos) return {.name = text};
        return {.ownerName = text.substr(0, point), .name = text.substr(point + 1)};
    }

    int ReadIndex() {
        int index = 0;
        size_t start = place;
        // Nine digits always fit into an int. A tenth stays unread, and the missing bracket then
        // makes the path fail.
        while (place < path.size() && path[place] >= u'0' && path[place] <= u'9' && place - start < 9) {
            index = index * 10 + (path[place++] - u'0');
        }
        if (place == start || !Skip(u']')) Fail();
        return index;
    }

    std::u16string ReadUntil(std::u16string_view ends) {
        // Without any of the ends, the rest of the path is taken. The end itself stays for the
        // caller to skip.
        size_t end = std::min(path.find_first_of(ends, place), path.size());
        size_t start = std::exchange(place, end);
        return std::u16string(path.substr(start, end - start));
    }

    bool Skip(char16_t unit) {
        if (place >= path.size() || path[place] != unit) return false;
        ++place;
        return true;
    }

    [[noreturn]] void Fail() const {
        throw base::FormatException(u"\"" + std::u16string(path) + u"\" is no path to a property.");
    }

    std::u16string_view path;
    size_t place = 0;
};

}  // namespace

PropertyPath::PropertyPath(std::u16string_view path) {
    if (path.empty()) return;
    // The same few paths are asked for again and again, by templates and storyboards.
    thread_local std::unordered_map<std::u16string, Ref<const Content>> known;
    // When reading throws, the entry stays null, so the same wrong path is read again next time
    // and throws again.
    auto& entry = known[std::u16string(path)];
    if (!entry) entry = std::make_shared<const Content>(Content{std::u16string(path), PathReader(path).Read()});
    content = entry;
}

// The step carries its property already, so no lookup by name is needed later.
PropertyPath::PropertyPath(const DependencyProperty& property)
    : content(std::make_shared<const Content>(Content{
          std::u16string(property.Name()), {Step{.name = std::u16string(property.Name()), .property = &property}}})) {}

const std::u16string& PropertyPath::Path() const {
    static const std::u16string none;
    return content ? content->path : none;
}

const std::vector<PropertyPath::Step>& PropertyPath::Steps() const {
    static const std::vector<Step> none;
    return content ? content->steps : none;
}

// A smaller stepCount stops early: for "A.B", 1 gives the value of A, the object that has B. With
// no steps, the start itself comes back.
Value PropertyPath::Read(const Value& start, size_t stepCount) const {
    Value value = start;
    for (size_t i = 0; i < std::min(stepCount, Steps().size()); ++i) {
        const auto& step = Steps()[i];
        // Keeps the object alive during the step, since the reference alone would not.
        auto object = value.Object();
        PropertyReference reference(object, step);
        if (!reference) {
            // Only a name missing on an existing object is logged; a null on the way is no mistake
            // in the path.
            if (object && step.index < 0) LogWrongStep(object->GetType(), step.name);
            return nullptr;
        }
        value = reference.Read();
        // An index past the end of its list arrives here.
        if (value == DependencyProperty::UnsetValue()) return nullptr;
    }
    return value;
}

void PropertyPath::LogWrongStep(const Type& type, const std::u16string& name) const {
    static std::set<std::pair<const Type*, std::u16string>> told;
    // Told once for each class and name, so the message shows the path that failed first.
    if (!told.emplace(&type, name).second) return;
    base::Log(std::u16string(type.Name()) + u" has no property \"" + name + u"\" for the binding \"" + Path() +
              u"\", or nobody has described it.");
}

/// Every list has it, whether its class is described or not.
static const base::PropertyDescription& CountOfLists() {
    static const base::PropertyDescription count{
        .name = u"Count", .type = &base::TypeOf<int>(), .get = [](const Object& list) -> Value {
            return dynamic_cast<const base::IReadOnlyList&>(list).Count();
        }};
    return count;
}

PropertyReference::PropertyReference(const Ref<Object>& object, const PropertyPath::Step& step)
    : object(object), property(step.property), index(step.index) {
    if (!object || index >= 0) return;
    const Type& type = object->GetType();
    // The type may have another property of the same name.
    if (!property && !step.ownerName.empty()) property = DependencyProperty::Find(step.ownerName, step.name);
    if (!property) property = DependencyProperty::Find(type, step.name);
    // An attached property can be found by its owner for any object. Dropping it here keeps the
    // cast in Cast valid and gives a described property of that name its chance.
    if (property && !DependencyObject::StaticType().IsAssignableFrom(type)) property = nullptr;
    if (!property) description = base::FindProperty(type, step.name);
    if (!property && !description && step.name == u"Count" && As<base::IReadOnlyList>(object)) description = &CountOfLists();
}

/// The target of a reference to a dependency property.
static DependencyObject& Cast(const Ref<Object>& target) {
    return static_cast<DependencyObject&>(*target);
}

PropertyReference::operator bool() const {
    auto target = object.lock();
    if (!target) return false;
    // Says only that there is a list. Whether the index lies within it is decided at each read, as
    // the list may grow or shrink.
    if (index >= 0) return As<base::IReadOnlyList>(target.get()) != nullptr;
    return property || description;
}

const Type& PropertyReference::ValueType() const {
    if (property) return property->PropertyType();
    return description ? *description->type : base::TypeOf<Value>();
}

// While the target lives, the reference must be true: the last line relies on a description.
Value PropertyReference::Read() const {
    auto target = object.lock();
    if (!target) return DependencyProperty::UnsetValue();
    if (index >= 0) {
        const auto& list = *As<base::IReadOnlyList>(target.get());
        // In a list of three, index 2 reads the last item and index 3 gives UnsetValue.
        return index < list.Count() ? list.ItemAt(index) : DependencyProperty::UnsetValue();
    }
    if (property) return Cast(target).GetValue(*property);
    return description->get(*target);
}

bool PropertyReference::CanWrite() const {
    return property ? property->Kind() != PropertyKind::ReadOnly : description && description->set;
}

bool PropertyReference::Accepts(const Value& value) const {
    if (property) return property->Accepts(value);
    const Type& type = ValueType();
    if (!value.IsNull() && type.IsAssignableFrom(*value.Type())) return true;
    if (value.IsNull() && (type == base::TypeOf<Value>() || (description && description->isOptional))) return true;
    if (!description) return false;
    // A type doesn't say whether it is that of references, and an interface not who implements it: what it holds does.
    Value held = Read();
    // An object held now, or a null in something not optional, shows that the property is one of
    // references.
    bool holdsReferences = held.Object() || (held.IsNull() && !description->isOptional);
    // Null then fits. An object gets through only where the type has no base, as with an
    // interface; for other types the check with IsAssignableFrom has already decided.
    return holdsReferences && (value.IsNull() || (value.Object() && !type.BaseType()));
}

void PropertyReference::Write(const Value& value) const {
    auto target = object.lock();
    // CanWrite also covers an index, which has no description to write through.
    if (!target || !CanWrite()) return;
    if (property) {
        Cast(target).ChangeValue(*property, value);
    } else {
        description->set(*target, value);
    }
}

Subscription PropertyReference::Subscribe(std::function<void()> changed) const {
    auto target = object.lock();
    if (!target) return {};
    if (property) {
        return Cast(target).RegisterPropertyChangedCallback(
            *property, [changed](DependencyObject&, const DependencyProperty&) { changed(); });
    }
    auto* notifying = As<base::INotifyPropertyChanged>(target.get());
    // Such an object can still be read, but the empty subscription means that changes go
    // unnoticed.
    if (!notifying) return {};
    // Lists announce changed items under this one name, so a reference to one index hears of
    // changes at others too.
    std::u16string name = index >= 0 ? u"Item[]" : description->name;
    return notifying->PropertyChanged().Subscribe([name, changed](Object&, const base::PropertyChangedEventArgs& arguments) {
        // An empty name means that any property may have changed.
        if (arguments.propertyName.empty() || arguments.propertyName == name) changed();
    });
}

}  // namespace veltramond::platform
