/*
 * Reads XML elements into resource values and into plans from which objects are built later. A
 * dictionary entry is kept as a copy of the reader and read on demand; an element of a class that
 * can be made becomes an ObjectPlan, with steps from its attributes first and its children after.
 * Both go through FindMember, Claim and AddContent, so classes, members and constants are settled
 * while reading, and the steps apply them to each object. The XML reader is held by reference and
 * moves forward, so an element's attributes have to be taken before its children are entered.
 */
#include "veltramond/platform/markup/markup_reader.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/string_table.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/windows/application.h"

#include <algorithm>

namespace veltramond::platform {

using base::XmlAttribute;
using base::XmlName;
using base::XmlReader;

static std::u16string Quoted(std::u16string_view text) {
    return u"\"" + std::u16string(text) + u"\"";
}

// The caller's reader moves along as this one reads. The copy in file stays where it was made and
// is handed to each plan along with an offset.
MarkupReader::MarkupReader(XmlReader& xml, Surroundings around)
    : xml(xml), file(std::make_shared<const XmlReader>(xml)), around(std::move(around)) {}

std::u16string MarkupReader::Required(std::u16string_view attribute) {
    if (auto value = xml.Attribute(attribute)) return *value;
    Fail(std::u16string(xml.Name().localName) + u" needs the attribute " + Quoted(attribute) + u".", xml.Offset());
}

void MarkupReader::AllowOnly(std::initializer_list<std::u16string_view> attributes) const {
    for (const auto& [name, text, offset] : xml.Attributes()) {
        // Those with a prefix, such as xml:space, are for others who read the file.
        bool isKnown = !name.namespaceName.empty() || std::ranges::find(attributes, name.localName) != attributes.end();
        if (!isKnown) Fail(xml.Name().localName + u" has no attribute " + Quoted(name.localName) + u".", offset);
    }
}

// --- Dictionaries

void MarkupReader::ReadDictionary(XmlReader& xml, const Ref<ResourceDictionary>& into, Surroundings around) {
    MarkupReader(xml, around).AllowOnly({});
    // An entry looks in its own dictionary first. The list holds weak references, so an entry that
    // keeps the list does not keep alive the dictionary it lies in.
    around.dictionaries.push_back(into);
    for (int depth = xml.Depth(); xml.ReadChild(depth);) {
        if (xml.Name().localName == u"ResourceDictionary.ThemeDictionaries") {
            ReadThemeDictionaries(xml, into, around);
            continue;
        }
        Value key = MarkupReader(xml, around).ReadKey();
        if (into->Contains(key)) xml.Fail(u"There is another resource with this key.");
        // The captured copy stays at this element and a second copy does the moving, so the entry
        // can be read from its start whenever it is asked for. Since nothing is looked up until
        // then, an entry may use one that stands below it.
        into->InsertLazy(std::move(key), [from = xml, around] {
            XmlReader entry = from;
            return MarkupReader(entry, around).ReadResource();
        });
    }
}

void MarkupReader::ReadThemeDictionaries(XmlReader& xml, const Ref<ResourceDictionary>& into, Surroundings around) {
    const Type& themes = base::TypeOf<ElementTheme>();
    for (int depth = xml.Depth(); xml.ReadChild(depth);) {
        auto theme = themes.ParseMember(xml.Attribute(u"Key", MarkupNamespace).value_or(u""));
        if (!theme) xml.Fail(u"\"x:Key\" must name a theme: Light or Dark.");
        // The next pass overwrites the theme, and ReadDictionary works on a copy of the
        // surroundings, so the Light dictionary is not in the list when Dark is read.
        around.theme = static_cast<ElementTheme>(*theme);
        // It belongs to the dictionary around it, and lives as long.
        ReadDictionary(xml, Ref<ResourceDictionary>(into, &into->ThemeDictionary(*around.theme)), around);
    }
}

Value MarkupReader::ReadKey() {
    // An explicit key comes first: a Style with x:Key is stored under that text and not under its
    // class.
    if (auto key = xml.Attribute(u"Key", MarkupNamespace)) return *key;
    // The default style of a class stands under the class.
    auto target = xml.Attribute(u"TargetType");
    if (!target || xml.Name().localName != u"Style") Fail(u"A resource needs the attribute \"x:Key\".", xml.Offset());
    return &ReadTypeName(*target, xml.Offset());
}

Value MarkupReader::ReadResource() {
    auto content = ReadContent();
    // Plain values have no plan. An object is built once, here, with a name scope of its own.
    if (!content.plan) return content.value;
    NameScope names;
    BuildContext context(names);
    Value made = content.Make(context);
    context.Finish();
    // The scope ends with this method, so its names are left on the root, where
    // KnownNames::FindAround can look them up.
    if (auto root = As<DependencyObject>(made.Object())) KnownNames::Leave(*root, names);
    return made;
}

// --- Objects

MarkupReader::Content MarkupReader::ReadContent() {
    const auto& [library, name] = xml.Name();
    if (name == u"Style") return {ReadStyle()};
    if (name == u"ControlTemplate") return {ReadControlTemplate()};
    if (name == u"DataTemplate") return {ReadDataTemplate()};
    if (name == u"ItemsPanelTemplate") return {ReadItemsPanelTemplate()};
    if (name == u"ResourceDictionary") {
        auto dictionary = Make<ResourceDictionary>();
        ReadDictionary(xml, dictionary, around);
        return {Value(dictionary)};
    }
    if (name == u"Null" && library == MarkupNamespace) {
        AllowOnly({});
        if (xml.ReadChild(xml.Depth())) Fail(u"Null has no content.", xml.Offset());
        // An empty Content has neither value nor plan, and its Make returns the empty Value.
        return {};
    }
    const Type& type = FindType(xml.Name(), xml.Offset());
    if (base::CanMakeObject(type)) return {{}, ReadObject()};
    AllowOnly({});
    size_t offset = xml.Offset();
    return {Parse(xml.ReadText(), type, offset)};
}

std::shared_ptr<const ObjectPlan> MarkupReader::ReadObject() {
    size_t offset = xml.Offset();
    const Type& type = FindType(xml.Name(), offset);
    if (!base::CanMakeObject(type)) Fail(u"A " + std::u16string(type.Name()) + u" cannot be made in markup.", offset);
    auto plan = std::make_shared<ObjectPlan>(type, file, offset);
    for (const auto& attribute : std::vector(xml.Attributes())) ReadAttribute(*plan, attribute);
    for (int depth = xml.Depth(); xml.ReadChild(depth);) ReadChild(*plan);
    return plan;
}

void MarkupReader::ReadAttribute(ObjectPlan& plan, const XmlAttribute& attribute) {
    const auto& [name, text, offset] = attribute;
    if (name.namespaceName == MarkupNamespace && name.localName == u"Name") {
        // The class is kept with the name so that a state's setter can find the property of a part
        // before the part exists.
        if (!names.emplace(text, &plan.ObjectType()).second) Fail(u"There is another " + Quoted(text) + u".", offset);
        plan.Add([text = text](const Ref<Object>& object, BuildContext& context) {
            if (auto element = As<FrameworkElement>(object)) element->SetName(text);
            context.Names().Add(text, As<DependencyObject>(object));
        });
        return;
    }
    if (name.namespaceName == MarkupNamespace && name.localName == u"Key") return;

    auto member = FindMember(plan.ObjectType(), name, offset);
    Claim(plan, member, offset);
    if (auto constant = ReadConstant(text, member.ValueType(), offset)) {
        AddContent(plan, member, {Checked(*constant, member, offset)});
        return;
    }
    // ReadConstant gives none only for Binding and TemplateBinding, so the text is known to hold
    // an extension here and the optional is not empty.
    auto extension = *MarkupExtension::Parse(text);
    if (member.ValueType() == Binding::StaticType()) {
        AddContent(plan, member, {ReadBindingValue(extension, offset)});
        return;
    }
    // A binding step needs a DependencyProperty as its target, which a member known by its
    // description alone does not have.
    if (!member.property) Fail(Quoted(member.Name()) + u" cannot be bound.", offset);
    plan.Add(extension.name == u"TemplateBinding" ? ReadTemplateBinding(extension, *member.property, offset)
                                                  : ReadBinding(extension, *member.property, offset));
}

void MarkupReader::ReadChild(ObjectPlan& plan) {
    size_t offset = xml.Offset();
    const auto& name = xml.Name().localName;
    if (name == u"VisualStateManager.VisualStateGroups") {
        if (!templatedType || stateGroups) Fail(u"Visual states belong at the top of a control's template.", offset);
        // Just the place is kept: the loop in ReadObject goes on past the groups, and
        // ReadControlTemplate returns to them with this copy.
        stateGroups = xml;
        return;
    }
    if (name.find(u'.') != name.npos) {
        ReadPropertyElement(plan, FindMember(plan.ObjectType(), xml.Name(), offset));
        return;
    }
    auto contentProperty = Markup::ContentProperty(plan.ObjectType());
    if (contentProperty.empty()) Fail(std::u16string(plan.ObjectType().Name()) + u" has no content.", offset);
    auto member = FindMember(plan.ObjectType(), {{}, std::u16string(contentProperty)}, offset);
    Claim(plan, member, offset);
    AddContent(plan, member, ReadContent());
}

void MarkupReader::ReadPropertyElement(ObjectPlan& plan, const Member& member) {
    AllowOnly({});
    // The property element stands for the dictionary itself, and its children are entries. The
    // dictionary is made once, while reading, and objects built from this plan are handed the same
    // one.
    if (member.ValueType() == ResourceDictionary::StaticType()) {
        Claim(plan, member, xml.Offset());
        auto dictionary = Make<ResourceDictionary>();
        ReadDictionary(xml, dictionary, around);
        // What stands further down may use them already.
        around.dictionaries.push_back(dictionary);
        AddContent(plan, member, {Value(dictionary)});
        return;
    }
    // With no child inside, the member is neither claimed nor set.
    for (int depth = xml.Depth(); xml.ReadChild(depth);) {
        Claim(plan, member, xml.Offset());
        AddContent(plan, member, ReadContent());
    }
}

void MarkupReader::Claim(ObjectPlan& plan, const Member& member, size_t offset) {
    // An attribute and a property element for the same member lead to the same pointer, so a Text
    // attribute beside a TextBlock.Text element is refused. Collections are let through before
    // anything is claimed.
    const void* identity = member.property ? static_cast<const void*>(member.property) : member.description;
    if (member.IsCollection() || plan.Claim(identity)) return;
    Fail(Quoted(member.Name()) + u" has its value already: a " + std::u16string(plan.ObjectType().Name()) +
             u" has room for one only.",
         offset);
}

void MarkupReader::AddContent(ObjectPlan& plan, const Member& member, Content content) {
    // A theme resource is followed, not stored. For attributes, Checked has already made sure that
    // there is a property.
    if (auto resource = As<ThemeResource>(content.value.Object())) {
        plan.Add(FollowTheme(resource, *member.property));
    } else if (member.IsCollection()) {
        // A member without a setter owns its collection, so the step fetches it from the new
        // object and adds to it. Whether it is a collection at all shows only when the object is
        // built.
        plan.Add([member, content](const Ref<Object>& object, BuildContext& context) {
            auto collection = As<IItemCollection>(member.description->get(*object).Object());
            if (!collection) throw base::InvalidOperationException(Quoted(member.Name()) + u" can only be read.");
            collection->AddItem(content.Make(context));
        });
    } else {
        plan.Add([member, content](const Ref<Object>& object, BuildContext& context) {
            member.Set(*object, content.Make(context));
        });
    }
}

void MarkupReader::Member::Set(Object& object, const Value& value) const {
    if (property) {
        // The cast is not checked, so a member with a property may be set on a DependencyObject
        // only.
        static_cast<DependencyObject&>(object).SetValue(*property, value);
    } else {
        description->set(object, value);
    }
}

// --- Names

const Type& MarkupReader::FindType(const XmlName& name, size_t offset) {
    if (const auto* type = base::FindType(name.namespaceName, name.localName)) return *type;
    // A library with resources under its name counts as linked, so a misspelt class is told apart
    // from a library that is not in the program.
    bool isLinked = !base::ResourceNames(base::ToUtf8(name.namespaceName)).empty();
    Fail(u"The library " + Quoted(name.namespaceName) + u" has no class " + Quoted(name.localName) + u"." +
             (isLinked ? u"" : u" Is the program linked with it?"),
         offset);
}

const Type& MarkupReader::ReadTypeName(std::u16string_view qualifiedName, size_t offset) {
    return FindType(Guarded(offset, [&] { return xml.ResolveName(qualifiedName); }), offset);
}

const DependencyProperty& MarkupReader::FindProperty(const Type& owner, std::u16string_view name, size_t offset) {
    size_t point = name.find(u'.');
    const auto* property = point == name.npos ? DependencyProperty::Find(owner, name)
                                              : DependencyProperty::Find(name.substr(0, point), name.substr(point + 1));
    if (property) return *property;
    Fail(std::u16string(owner.Name()) + u" has no property " + Quoted(name) + u".", offset);
}

MarkupReader::Member MarkupReader::FindMember(const Type& owner, const XmlName& name, size_t offset) {
    auto memberName = std::u16string_view(name.localName);
    // <Border.Child> inside a Border names its own member; any other owner is that of an attached property.
    size_t point = memberName.find(u'.');
    // Inside a Border, "Border.Child" matches at once: point is 6, seven characters are dropped,
    // and "Child" is left without a point, which ends the loop. "Grid.Row" matches neither Border
    // nor its bases, keeps its point and goes to FindProperty as an attached property. Base
    // classes count, so a member may also be written with the name of a class further up.
    for (const Type* type = &owner; type && point != memberName.npos; type = type->BaseType()) {
        if (type->Name() == memberName.substr(0, point)) {
            memberName.remove_prefix(point + 1);
            point = memberName.npos;
        }
    }
    if (point == memberName.npos) {
        // A DependencyProperty wins over a description of the same name. When both are missing,
        // FindProperty below raises the error.
        if (const auto* property = DependencyProperty::Find(owner, memberName)) return {property};
        if (const auto* description = base::FindProperty(owner, memberName)) return {nullptr, description};
    }
    return {&FindProperty(owner, memberName, offset)};
}

// --- Values

std::optional<Value> MarkupReader::ReadConstant(std::u16string_view text, const Type& type, size_t offset) {
    auto extension = Guarded(offset, [&] { return MarkupExtension::Parse(text); });
    // A leading "{}" marks plain text and is dropped: "{}{0} items" gives "{0} items".
    if (!extension) return Parse(text.starts_with(u"{}") ? text.substr(2) : text, type, offset);
    if (extension->name == u"Binding" || extension->name == u"TemplateBinding") return std::nullopt;
    return ReadConstantExtension(*extension, type, offset);
}

Value MarkupReader::ReadConstantExtension(const MarkupExtension& extension, const Type& type, size_t offset) {
    if (extension.name == u"x:Null") return {};
    if (extension.name == u"x:Type") return &ReadTypeName(extension.argument, offset);
    if (extension.name == u"x:String") return ReadString(extension.argument, offset);
    if (extension.name == u"StaticResource") {
        // The key is read as a constant in turn: {x:Type Button} asks for the default style of a
        // class, and plain text stays text because the type wanted is Value.
        return FindResource(ReadConstant(extension.argument, base::TypeOf<Value>(), offset).value_or(Value()), offset);
    }
    if (extension.name == u"ThemeResource") {
        auto resource = Make<ThemeResource>(extension.argument, type, around.dictionaries);
        // One that both themes lack, or that does not fit, shows here and not when it is first used.
        for (auto theme : {ElementTheme::Light, ElementTheme::Dark}) Guarded(offset, [&] { return resource->In(theme); });
        return resource;
    }
    Fail(u"\"{" + extension.name + u"}\" is no kind of value.", offset);
}

Value MarkupReader::ReadString(std::u16string_view qualifiedName, size_t offset) {
    auto [library, key] = Guarded(offset, [&] { return xml.ResolveName(qualifiedName); });
    const auto* table = base::StringTable::Of(library);
    if (auto text = table ? table->Find(key) : std::nullopt) return *text;
    Fail(u"The library " + Quoted(library) + u" has no text " + Quoted(key) + u".", offset);
}

Value MarkupReader::FindResource(const Value& key, size_t offset) {
    return Guarded(offset, [&] {
        // A dictionary that is gone, or an application without resources, counts as one that lacks
        // the key.
        auto find = [&](const Ref<ResourceDictionary>& dictionary) {
            if (!dictionary) return std::optional<Value>();
            return around.theme ? dictionary->Find(key, *around.theme) : dictionary->Find(key);
        };
        // The innermost dictionary comes first, then the application, then the theme, so the
        // nearest definition wins. An entry may be read only now; a MarkupException from it keeps
        // its own place, as Guarded passes it on.
        for (auto place = around.dictionaries.rbegin(); place != around.dictionaries.rend(); ++place) {
            if (auto value = find(place->lock())) return *value;
        }
        auto shared = find(Application::Current().Resources());
        return shared ? *shared : Theme::Resources()[key];
    });
}

Value MarkupReader::Parse(std::u16string_view text, const Type& type, size_t offset) {
    if (type == base::TypeOf<Value>()) return text;
    return Guarded(offset, [&] { return base::ParseValue(type, text); });
}

Value MarkupReader::Checked(Value value, const Member& member, size_t offset) {
    // The value depends on the theme, so there is none to convert here; ReadConstantExtension has
    // tried both themes.
    if (As<ThemeResource>(value.Object())) {
        if (!member.property) Fail(Quoted(member.Name()) + u" cannot follow the theme.", offset);
        return value;
    }
    // A resource found by its key comes in its own type, whatever the member wants, and is
    // converted here. Accepts then has the last word for a DependencyProperty.
    value = Guarded(offset, [&] { return ConvertTo(member.ValueType(), value); });
    if (member.property && !member.property->Accepts(value)) {
        Fail(Quoted(member.Name()) + u" must be of type " + std::u16string(member.ValueType().Name()) + u".", offset);
    }
    return value;
}

}  // namespace veltramond::platform
