/*
 * Turns bindings in markup into steps that are run for each object built from the plan. Names,
 * modes and paths are read once, so mistakes in them show up while reading; what depends on the
 * object, its names or its template waits for the step. Steps hold properties by reference, so
 * these must outlive the plan.
 */
#include "platform/elements/control.h"
#include "platform/markup/markup_reader.h"
#include "platform/markup/template_scope.h"
#include "platform/markup/theme.h"
#include "platform/properties/binding.h"

namespace veltramond::platform {

ObjectPlan::Step MarkupReader::ReadTemplateBinding(std::u16string_view name, const DependencyProperty& target,
                                                   size_t offset) {
    // The type is needed at once, to look the source property up by name; the control itself is
    // known only when the step runs.
    if (!templatedType) Fail(u"A {TemplateBinding} belongs in the template of a control.", offset);
    const auto& source = FindProperty(*templatedType, name, offset);
    return [&source, &target](const Ref<Object>& object, BuildContext& context) {
        context.Template()->Follow(source, As<DependencyObject>(object), target);
    };
}

ObjectPlan::Step MarkupReader::ReadBinding(const MarkupExtension& extension, const DependencyProperty& target,
                                           size_t offset) {
    Binding::Settings settings;
    // The unnamed argument is the path unless Path is given: {Binding Title} and {Binding
    // Path=Title} mean the same.
    std::u16string path = extension.argument;
    std::u16string elementName;
    std::u16string relativeSource;
    for (const auto& [name, text] : extension.named) {
        if (name == u"Path") {
            path = text;
        } else if (name == u"ElementName") {
            elementName = text;
        } else if (name == u"RelativeSource") {
            relativeSource = text;
        } else if (name == u"Mode") {
            settings.mode = Parse(text, base::TypeOf<BindingMode>(), offset).As<BindingMode>();
        } else if (name == u"UpdateSourceTrigger") {
            settings.updateSourceTrigger =
                Parse(text, base::TypeOf<UpdateSourceTrigger>(), offset).As<UpdateSourceTrigger>();
        } else if (name == u"Converter") {
            auto converter = ReadConstant(text, base::TypeOf<Value>(), offset).value_or(Value());
            settings.converter = Guarded(offset, [&] { return converter.As<Ref<IValueConverter>>(); });
        } else if (name == u"ConverterParameter") {
            settings.converterParameter = ReadConstant(text, base::TypeOf<Value>(), offset).value_or(Value());
        } else {
            Fail(u"A {Binding} has no \"" + name + u"\".", offset);
        }
    }
    settings.path = Guarded(offset, [&] { return PropertyPath(path); });

    // Looked at before RelativeSource, so an element's name decides the source when both are
    // given.
    if (!elementName.empty()) {
        return [settings, elementName, &target](const Ref<Object>& object, BuildContext& context) {
            // The element may stand later in the markup than the binding, so the search waits
            // until everything is built. The callback keeps the object and its own copy of the
            // settings, but the names only by reference, so they must live until it has run.
            context.WhenBuilt([settings, elementName, &target, object, &names = context.Names()]() mutable {
                settings.source = names.Find(elementName);
                if (!settings.source)
                    throw base::InvalidOperationException(u"There is no element \"" + elementName + u"\".");
                As<DependencyObject>(object.get())->SetBinding(target, Make<Binding>(settings));
            });
        };
    }
    if (relativeSource == u"Self") {
        return [settings, &target](const Ref<Object>& object, BuildContext&) {
            // The step may run for many objects, so each gets its own copy of the settings with
            // itself as the source.
            auto own = settings;
            own.source = object;
            As<DependencyObject>(object.get())->SetBinding(target, Make<Binding>(own));
        };
    }
    if (relativeSource == u"TemplatedParent") {
        // Checked while reading, so the steps below can count on a template in their context.
        if (!templatedType) Fail(u"A templated parent exists in the template of a control only.", offset);
        return [settings, &target](const Ref<Object>& object, BuildContext& context) {
            auto own = settings;
            own.source = context.Template()->Control().shared_from_this();
            As<DependencyObject>(object.get())->SetBinding(target, Make<Binding>(own));
        };
    }
    if (!relativeSource.empty())
        Fail(u"\"" + relativeSource + u"\" is no source: Self or TemplatedParent was expected.", offset);
    // These settings name no source, so one binding is made here and shared by all objects of the
    // plan; the element of the context goes along with each use.
    return [binding = Make<Binding>(settings), &target](const Ref<Object>& object, BuildContext& context) {
        As<DependencyObject>(object.get())->SetBinding(target, binding, context.Element());
    };
}

ObjectPlan::Step MarkupReader::FollowTheme(Ref<Object> resource, const DependencyProperty& target) {
    // The element's actual theme is the bound value and the resource is its converter, so the
    // target gets what the resource makes of the theme.
    Binding::Settings settings{.path = FrameworkElement::ActualThemeProperty(), .converter = As<IValueConverter>(resource)};
    return [settings, &target](const Ref<Object>& object, BuildContext& context) {
        if (!context.Element())
            throw base::InvalidOperationException(u"Only elements, and what belongs to them, follow the theme.");
        auto own = settings;
        // The source is the element, not the object that gets the binding, since the object may be
        // something without a theme that merely belongs to an element.
        own.source = context.Element()->shared_from_this();
        As<DependencyObject>(object.get())->SetBinding(target, Make<Binding>(own));
    };
}

}  // namespace veltramond::platform
