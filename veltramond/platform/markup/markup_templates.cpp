/*
 * Reads styles, templates and visual states. A style's values are worked out once, while it is
 * read; a template keeps a plan and a function that builds a fresh tree at each call. The content
 * of a template is read by an inner MarkupReader, which moves the same XML reader but collects its
 * own names and states. In a control template the states come last: ReadChild sets them aside, and
 * they are read with the complete list of names, so a setter may target a part wherever it stands.
 */
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/markup_reader.h"
#include "veltramond/platform/markup/state_trigger.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"

namespace veltramond::platform {

// --- Styles

Value MarkupReader::ReadStyle() {
    size_t offset = xml.Offset();
    AllowOnly({u"TargetType", u"BasedOn"});
    const Type& targetType = ReadTypeName(Required(u"TargetType"), offset);
    Ref<const Style> basedOn;
    if (auto base = xml.Attribute(u"BasedOn")) {
        // The base style is looked up at once, so its resource has to be there when this one is
        // read. What As refuses is reported with this place.
        auto value = ReadConstant(*base, Style::StaticType(), offset).value_or(Value());
        basedOn = Guarded(offset, [&] { return value.As<Ref<const Style>>(); });
    }
    std::vector<Setter> setters;
    for (int depth = xml.Depth(); xml.ReadChild(depth);) {
        if (xml.Name().localName != u"Setter") Fail(u"A Setter was expected.", xml.Offset());
        AllowOnly({u"Property", u"Value"});
        const auto& property = FindProperty(targetType, Required(u"Property"), xml.Offset());
        setters.push_back({property, ReadSetterValue(property)});
    }
    return Make<Style>(targetType, std::move(setters), std::move(basedOn));
}

Value MarkupReader::ReadSetterValue(const DependencyProperty& property) {
    size_t offset = xml.Offset();
    int depth = xml.Depth();
    if (auto text = xml.Attribute(u"Value")) {
        // Asking for a child is how a value given twice is noticed, once as an attribute and once
        // as content.
        if (xml.ReadChild(depth)) Fail(u"The setter has a value already.", xml.Offset());
        auto value = ReadConstant(*text, property.PropertyType(), offset);
        if (!value) Fail(u"A setter cannot bind.", offset);
        return Checked(*value, {&property}, offset);
    }
    if (!xml.ReadChild(depth)) Fail(u"The setter needs a value.", offset);
    // An object is built here, once, so whoever uses the setter is handed the same one.
    Value value = Checked(ReadResource(), {&property}, offset);
    if (xml.ReadChild(depth)) Fail(u"The setter has a value already.", xml.Offset());
    return value;
}

// --- Templates

std::shared_ptr<const ObjectPlan> MarkupReader::ReadTemplateRoot() {
    int depth = xml.Depth();
    // Null stands for an empty template. A DataTemplate may be one; the other two kinds refuse it.
    if (!xml.ReadChild(depth)) return nullptr;
    auto root = ReadObject();
    if (xml.ReadChild(depth)) Fail(u"A template has one element at its top.", xml.Offset());
    return root;
}

Value MarkupReader::ReadControlTemplate() {
    // Names, states and bindings belong to this template alone.
    AllowOnly({u"TargetType"});
    MarkupReader inner(xml, around);
    // Must be set before the root is read, because ReadChild accepts visual states only when there
    // is a templated type.
    inner.templatedType = &ReadTypeName(Required(u"TargetType"), xml.Offset());
    auto root = inner.ReadTemplateRoot();
    if (!root) Fail(u"The template is empty.", xml.Offset());

    std::vector<Ref<const VisualStateGroup>> groups;
    if (inner.stateGroups) {
        // This reader walks over the copy kept by ReadChild, so the place of the main reader does
        // not change. ReadStateSetter needs the names and their classes.
        MarkupReader states(*inner.stateGroups, around);
        states.templatedType = inner.templatedType;
        states.names = inner.names;
        for (int depth = states.xml.Depth(); states.xml.ReadChild(depth);) groups.push_back(states.ReadStateGroup());
    }
    // The plan and the groups are shared between the calls, while the tree is new each time. The
    // groups are added last, when the named parts are already in the scope.
    return Make<ControlTemplate>([root, groups](TemplateScope& scope) {
        BuildContext context(scope);
        auto built = As<UIElement>(root->Build(context));
        context.Finish();
        for (const auto& group : groups) scope.States().Add(group);
        return built;
    });
}

Value MarkupReader::ReadDataTemplate() {
    AllowOnly({u"DataType"});  // which tells people what it is for
    MarkupReader inner(xml, around);
    auto root = inner.ReadTemplateRoot();
    if (!root) return Make<DataTemplate>();
    return Make<DataTemplate>([root] {
        NameScope names;
        BuildContext context(names);
        context.SetIsForItem();
        auto built = As<UIElement>(root->Build(context));
        context.Finish();
        // The name scope ends with this call; what is left on the root lets elements inside find
        // each other by name.
        KnownNames::Leave(*built, names);
        return built;
    });
}

Value MarkupReader::ReadItemsPanelTemplate() {
    size_t offset = xml.Offset();
    AllowOnly({});
    MarkupReader inner(xml, around);
    auto root = inner.ReadTemplateRoot();
    // The class is checked while reading, so the cast to Panel below holds at each build.
    if (!root || !Panel::StaticType().IsAssignableFrom(root->ObjectType())) Fail(u"A panel was expected.", offset);
    return Make<ItemsPanelTemplate>([root] {
        NameScope names;
        BuildContext context(names);
        auto built = As<Panel>(root->Build(context));
        context.Finish();
        return built;
    });
}

// --- Visual states

static Ref<Storyboard> BuildStoryboard(const ObjectPlan& plan, TemplateScope& scope) {
    BuildContext context(scope);
    auto storyboard = std::static_pointer_cast<Storyboard>(plan.Build(context));
    for (const auto& animation : storyboard->Children()) {
        // Each scope has parts of its own, so the names are resolved for every storyboard made. A
        // missing part shows only here, when the storyboard is built, while the setters' parts are
        // checked on reading.
        auto name = Storyboard::GetTargetName(*animation);
        auto target = scope.Find(name);
        if (!target) throw base::InvalidOperationException(u"The template has no part \"" + name + u"\" to animate.");
        Storyboard::SetTarget(*animation, target);
    }
    return storyboard;
}

Ref<const VisualStateGroup> MarkupReader::ReadStateGroup() {
    auto nameOf = [&] {
        if (auto name = xml.Attribute(u"Name", MarkupNamespace)) return *name;
        Fail(u"The attribute \"x:Name\" is missing.", xml.Offset());
    };
    if (xml.Name().localName != u"VisualStateGroup") Fail(u"A VisualStateGroup was expected.", xml.Offset());
    AllowOnly({});
    auto groupName = nameOf();
    std::vector<VisualState> states;
    for (int depth = xml.Depth(); xml.ReadChild(depth);) {
        if (xml.Name().localName != u"VisualState") Fail(u"A VisualState was expected.", xml.Offset());
        AllowOnly({});
        // ReadState moves the reader into the children and does not fill in the name, so the name
        // is read before and set after.
        auto stateName = nameOf();
        states.push_back(ReadState());
        states.back().name = stateName;
    }
    return Make<VisualStateGroup>(std::move(groupName), std::move(states));
}

VisualState MarkupReader::ReadState() {
    VisualState state;
    for (int depth = xml.Depth(); xml.ReadChild(depth);) {
        size_t offset = xml.Offset();
        if (xml.Name().localName == u"Setter") {
            state.setters.push_back(ReadStateSetter());
            continue;
        }
        // What is not a Setter is read as an object first and then sorted by its class, so derived
        // classes of both kinds are accepted.
        auto plan = ReadObject();
        if (Storyboard::StaticType().IsAssignableFrom(plan->ObjectType())) {
            if (state.makeStoryboard) Fail(u"The state has a storyboard already.", offset);
            state.makeStoryboard = [plan](TemplateScope& scope) { return BuildStoryboard(*plan, scope); };
        } else if (StateTriggerBase::StaticType().IsAssignableFrom(plan->ObjectType())) {
            state.makeTriggers.push_back([plan](TemplateScope& scope) {
                BuildContext context(scope);
                auto trigger = std::static_pointer_cast<StateTriggerBase>(plan->Build(context));
                context.Finish();
                return trigger;
            });
        } else {
            Fail(u"A Setter, a Storyboard or a state trigger was expected.", offset);
        }
    }
    return state;
}

VisualState::Setter MarkupReader::ReadStateSetter() {
    size_t offset = xml.Offset();
    AllowOnly({u"Target", u"Value"});
    auto target = Required(u"Target");
    // For "Title.Text" point is 5: the part is "Title", the property "Text". "Title.Grid.Row" is
    // cut at the first point too, which leaves the attached property "Grid.Row". For "Title"
    // alone, npos becomes the length 5, so an unknown part is reported before a missing property.
    size_t point = std::min(target.find(u'.'), target.size());
    auto part = names.find(target.substr(0, point));
    if (part == names.end()) Fail(u"The template has no part \"" + target.substr(0, point) + u"\".", offset);
    if (point == target.size()) Fail(u"\"Part.Property\" was expected.", offset);
    const auto& property = FindProperty(*part->second, target.substr(point + 1), offset);
    return {part->first, &property, ReadSetterValue(property)};
}

}  // namespace veltramond::platform
