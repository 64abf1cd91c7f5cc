/*
 * Turns the binding and theme expressions of attributes into steps that run whenever an object is
 * built. The text is taken apart once, while reading, so mistakes in its form show up there and
 * not at each build. Most steps hold a finished Binding and share it among the objects they run
 * for. ElementName differs: its element may not exist yet, so that step waits for the whole tree
 * and makes a new Binding each time.
 */
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/markup_reader.h"
#include "veltramond/platform/markup/template_scope.h"
#include "veltramond/platform/markup/theme.h"

namespace veltramond::platform {

/// Whatever has a property that can be bound.
static DependencyObject& TargetOf(const Ref<Object>& object) {
    // The cast is not checked, so a step may run only on objects that derive from
    // DependencyObject.
    return static_cast<DependencyObject&>(*object);
}

// Takes the settings that both kinds of binding know. False means that the name is none of them,
// and leaves it to the caller to fail with its own message.
bool MarkupReader::ReadConversion(Binding::Settings& settings, std::u16string_view name, std::u16string_view text,
                                  size_t offset) {
    auto read = [&] { return ReadConstant(text, base::TypeOf<Value>(), offset).value_or(Value()); };
    if (name == u"Converter") {
        settings.converter = Guarded(offset, [&] { return read().As<Ref<IValueConverter>>(); });
    } else if (name == u"ConverterParameter") {
        settings.converterParameter = read();
    } else if (name == u"ConverterLanguage") {
        settings.converterLanguage = text;
    } else {
        return false;
    }
    return true;
}

ObjectPlan::Step MarkupReader::ReadTemplateBinding(const MarkupExtension& extension, const DependencyProperty& target,
                                                   size_t offset) {
    if (!templatedType) Fail(u"A {TemplateBinding} belongs in the template of a control.", offset);
    // The source property is looked up on the templated class while reading, so without that class
    // there is nothing to search.
    const auto& source = FindProperty(*templatedType, extension.argument, offset);
    // The control tells the scope of its changes.
    Binding::Settings settings{.path = source, .startsAtOwner = true, .mode = BindingMode::OneTime};
    for (const auto& [name, text] : extension.named) {
        if (!ReadConversion(settings, name, text, offset)) Fail(u"A {TemplateBinding} has no \"" + name + u"\".", offset);
    }
    // Both properties are held by reference and must outlive the plan.
    return [&source, &target, binding = Make<Binding>(settings)](const Ref<Object>& object, BuildContext& context) {
        context.Template()->Follow(source, TargetOf(object), target, binding);
    };
}

MarkupReader::BindingText MarkupReader::ReadBindingText(const MarkupExtension& extension, size_t offset) {
    BindingText read;
    auto& settings = read.settings;
    // The leading argument is only the default: {Binding Name} and {Binding Path=Name} give the
    // same path, and a Path among the named ones replaces it. So the path is parsed after the
    // loop.
    std::u16string path = extension.argument;
    for (const auto& [name, text] : extension.named) {
        if (name == u"Path") {
            path = text;
        } else if (name == u"ElementName") {
            read.elementName = text;
        } else if (name == u"RelativeSource") {
            read.relativeSource = text;
        } else if (name == u"Mode") {
            settings.mode = Parse(text, base::TypeOf<BindingMode>(), offset).As<BindingMode>();
        } else if (name == u"UpdateSourceTrigger") {
            settings.updateSourceTrigger =
                Parse(text, base::TypeOf<UpdateSourceTrigger>(), offset).As<UpdateSourceTrigger>();
        } else if (!ReadConversion(settings, name, text, offset)) {
            Fail(u"A {Binding} has no \"" + name + u"\".", offset);
        }
    }
    settings.path = Guarded(offset, [&] { return PropertyPath(path); });
    return read;
}

Value MarkupReader::ReadBindingValue(const MarkupExtension& extension, size_t offset) {
    auto [settings, elementName, relativeSource] = ReadBindingText(extension, offset);
    // The caller gets a bare Binding and no step, so there is no build context in which a name or
    // a templated parent could be found.
    if (extension.name != u"Binding" || !elementName.empty() || !relativeSource.empty())
        Fail(u"Here, a {Binding} begins at each item.", offset);
    return Make<Binding>(settings);
}

ObjectPlan::Step MarkupReader::ReadBinding(const MarkupExtension& extension, const DependencyProperty& target,
                                           size_t offset) {
    auto [settings, elementName, relativeSource] = ReadBindingText(extension, offset);
    if (!elementName.empty()) {
        return [settings = settings, elementName = elementName, &target](const Ref<Object>& object, BuildContext& context) {
            // The name may belong to an element further down in the markup, so the search waits
            // until the tree is built. The context is held by reference and has to live until
            // then, while its current element is taken now. Settings are copied for each object,
            // so a source found for one does not reach the next.
            context.WhenBuilt([settings, elementName, &target, object, &context, element = context.Element()]() mutable {
                settings.source = context.Names().Find(elementName);
                // Three outcomes: a found element becomes the source; in an item, a name not found
                // stays with the binding; anywhere else it is an error.
                if (!settings.source && context.IsForItem()) settings.elementName = elementName;
                if (!settings.source && settings.elementName.empty())
                    throw base::InvalidOperationException(u"There is no element \"" + elementName + u"\".");
                TargetOf(object).SetBinding(target, Make<Binding>(settings), element);
            });
        };
    }
    if (relativeSource == u"Self") {
        settings.startsAtOwner = true;
        // No other element is passed, so the owner where the path starts is the object itself.
        return [binding = Make<Binding>(settings), &target](const Ref<Object>& object, BuildContext&) {
            TargetOf(object).SetBinding(target, binding);
        };
    }
    if (relativeSource == u"TemplatedParent") {
        if (!templatedType) Fail(u"A templated parent exists in the template of a control only.", offset);
        settings.startsAtOwner = true;
        return [binding = Make<Binding>(settings), &target](const Ref<Object>& object, BuildContext& context) {
            // Here the control is passed along as the owner, so the same setting makes the path
            // start there.
            TargetOf(object).SetBinding(target, binding, &context.Template()->Control());
        };
    }
    if (!relativeSource.empty())
        Fail(u"\"" + relativeSource + u"\" is no source: Self or TemplatedParent was expected.", offset);
    return [binding = Make<Binding>(settings), &target](const Ref<Object>& object, BuildContext& context) {
        // The object may merely belong to an element, so the element goes along with it.
        TargetOf(object).SetBinding(target, binding, context.Element());
    };
}

// The resource itself serves as the converter: the binding watches the element's actual theme, and
// each change of it runs the converter again for a new value. The resource therefore has to be an
// IValueConverter.
ObjectPlan::Step MarkupReader::FollowTheme(Ref<Object> resource, const DependencyProperty& target) {
    auto binding = Make<Binding>(Binding::Settings{
        .path = FrameworkElement::ActualThemeProperty(), .startsAtOwner = true, .converter = As<IValueConverter>(resource)});
    return [binding, &target](const Ref<Object>& object, BuildContext& context) {
        // The path is a property of FrameworkElement, so without an element there is no theme to
        // read.
        if (!context.Element())
            throw base::InvalidOperationException(u"Only elements, and what belongs to them, follow the theme.");
        TargetOf(object).SetBinding(target, binding, context.Element());
    };
}

}  // namespace veltramond::platform
