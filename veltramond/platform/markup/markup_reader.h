#pragma once

#include "veltramond/base/description.h"
#include "veltramond/platform/markup/markup_extension.h"
#include "veltramond/platform/markup/object_plan.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/properties/binding.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace veltramond::platform {

class Style;

/// Turns markup into plans, from the place where a reader stands. Everything that can be known before an object is built is
/// checked and looked up here, once.
class MarkupReader {
public:
    /// Where {StaticResource} looks first, the innermost dictionary last. In a theme's own dictionary its theme counts too.
    struct Surroundings {
        std::vector<WeakRef<ResourceDictionary>> dictionaries;
        std::optional<ElementTheme> theme;
    };

    MarkupReader(base::XmlReader& xml, Surroundings around);

    /// Adds the entries of the current element to a dictionary, to be read later.
    static void ReadDictionary(base::XmlReader& xml, const Ref<ResourceDictionary>& into, Surroundings around);
    /// What the current element stands for as a resource.
    Value ReadResource();
    std::shared_ptr<const ObjectPlan> ReadObject();

private:
    /// Of what belongs to markup itself: `x:Name`, `x:Key`, `x:Null`.
    static constexpr std::u16string_view MarkupNamespace = u"markup";

    static void ReadThemeDictionaries(base::XmlReader& xml, const Ref<ResourceDictionary>& into, Surroundings around);
    Value ReadKey();

    /// A property by its name in markup: one of the two is there.
    struct Member {
        const DependencyProperty* property = nullptr;
        const base::PropertyDescription* description = nullptr;

        const Type& ValueType() const { return property ? property->PropertyType() : *description->type; }
        std::u16string_view Name() const { return property ? property->Name() : description->name; }
        bool IsCollection() const { return description && !description->set; }
        void Set(Object& object, const Value& value) const;
    };
    /// What an element gives to a property: one shared value, or a new object each time.
    struct Content {
        Value value;
        std::shared_ptr<const ObjectPlan> plan;

        Value Make(BuildContext& context) const { return plan ? Value(plan->Build(context)) : value; }
    };

    // Objects
    void ReadAttribute(ObjectPlan& plan, const base::XmlAttribute& attribute);
    void ReadChild(ObjectPlan& plan);
    void ReadPropertyElement(ObjectPlan& plan, const Member& member);
    void AddContent(ObjectPlan& plan, const Member& member, Content content);
    /// Markup gives a member one value, unless that is a collection.
    void Claim(ObjectPlan& plan, const Member& member, size_t offset);
    Content ReadContent();

    // Members and values
    Member FindMember(const Type& owner, const base::XmlName& name, size_t offset);
    const Type& FindType(const base::XmlName& name, size_t offset);
    const Type& ReadTypeName(std::u16string_view qualifiedName, size_t offset);
    const DependencyProperty& FindProperty(const Type& owner, std::u16string_view name, size_t offset);
    /// A value that is the same for every object; none for a binding.
    std::optional<Value> ReadConstant(std::u16string_view text, const Type& type, size_t offset);
    Value ReadConstantExtension(const MarkupExtension& extension, const Type& type, size_t offset);
    Value ReadString(std::u16string_view qualifiedName, size_t offset);
    Value FindResource(const Value& key, size_t offset);
    Value Parse(std::u16string_view text, const Type& type, size_t offset);
    Value Checked(Value value, const Member& member, size_t offset);

    // Bindings
    struct BindingText {
        Binding::Settings settings;
        std::u16string elementName;
        std::u16string relativeSource;
    };
    BindingText ReadBindingText(const MarkupExtension& extension, size_t offset);
    /// For a property that holds the binding itself, and reads it on each item.
    Value ReadBindingValue(const MarkupExtension& extension, size_t offset);
    ObjectPlan::Step ReadBinding(const MarkupExtension& extension, const DependencyProperty& target, size_t offset);
    ObjectPlan::Step ReadTemplateBinding(const MarkupExtension& extension, const DependencyProperty& target, size_t offset);
    /// What both kinds know. False for another name.
    bool ReadConversion(Binding::Settings& settings, std::u16string_view name, std::u16string_view text, size_t offset);
    static ObjectPlan::Step FollowTheme(Ref<Object> resource, const DependencyProperty& target);

    // Styles and templates
    Value ReadStyle();
    Value ReadControlTemplate();
    Value ReadDataTemplate();
    Value ReadItemsPanelTemplate();
    std::shared_ptr<const ObjectPlan> ReadTemplateRoot();
    Value ReadSetterValue(const DependencyProperty& property);

    // Visual states
    Ref<const VisualStateGroup> ReadStateGroup();
    VisualState ReadState();
    VisualState::Setter ReadStateSetter();

    std::u16string Required(std::u16string_view attribute);
    /// Refuses all attributes of the current element but these, and those with a prefix.
    void AllowOnly(std::initializer_list<std::u16string_view> attributes) const;
    template <class Read>
    auto Guarded(size_t offset, Read read);
    [[noreturn]] void Fail(std::u16string_view message, size_t offset) const { xml.Fail(message, offset); }

    base::XmlReader& xml;
    std::shared_ptr<const base::XmlReader> file;
    Surroundings around;

    // Inside a control template
    const Type* templatedType = nullptr;
    std::map<std::u16string, const Type*, std::less<>> names;
    std::optional<base::XmlReader> stateGroups;  // read at the end, when all names are known
};

/// Runs something that may throw anything, and names the place.
template <class Read>
auto MarkupReader::Guarded(size_t offset, Read read) {
    try {
        return read();
    } catch (const base::MarkupException&) {
        throw;
    } catch (const std::exception&) {
        auto reason = std::current_exception();
        xml.Fail(base::DescribeException(reason), offset, reason);
    }
}

}  // namespace veltramond::platform
