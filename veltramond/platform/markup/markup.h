#pragma once

#include "veltramond/platform/markup/name_scope.h"
#include "veltramond/platform/markup/resource_dictionary.h"

#include <string>
#include <string_view>

namespace veltramond::platform {

/// The files that describe looks: templates, styles, resources and pages.
///
/// The namespace of an element is the library that registered its class; "markup" holds `x:Name`, `x:Key` and plain values
/// such as `x:Double`. Attributes set properties, also attached ones; what stands between the tags goes to the content
/// property, or into `<Owner.Property>`. Values in braces:
///
///     {TemplateBinding Padding}                        the control's own property, inside its template
///     {Binding Path, Mode=TwoWay, Converter={…}}       the data context, or
///       … ElementName=Name, RelativeSource=Self, RelativeSource=TemplatedParent
///                                                    Commas inside a ConverterParameter belong to it, and so do quotes: as
///                                                    the attribute stands in quotes itself, write &quot; or &apos; for them
///     {StaticResource Key}                             looked up once
///     {ThemeResource Key}                              follows the theme of the element
///     {x:Null}, {x:Type Button}
///     {x:String ui:UICommandCopyText}                  from the library's string table
///
/// A value that is written as text is made once and shared; one that is written as an element is made for each new object.
///
/// All errors are MarkupExceptions, which name the file and the line. Texts must outlive what is read from them.
class Markup {
public:
    /// Adds the entries of a `<ResourceDictionary>`. Each one is read when it is first looked up.
    static void ReadResources(std::string_view text, std::u16string file, ResourceDictionary& into);
    /// A new tree as the text describes it.
    static Ref<Object> Build(std::string_view text, std::u16string file = {});
    /// The same where its class is known. Another one is an invalid cast.
    template <class T>
    static Ref<T> Build(std::string_view text, std::u16string file = {}) {
        return Value(Build(text, std::move(file))).As<Ref<T>>();
    }

    /// What the page calls so that the element stands in, or is the root of; also before anything was laid out. Null when
    /// nothing there has that name and that class.
    template <class T>
    static Ref<T> FindName(UIElement& element, std::u16string_view name) {
        return std::dynamic_pointer_cast<T>(KnownNames::FindAround(element, name));
    }

    /// Says which property takes what stands between the tags of a class. For RegisterTypes.
    template <class T>
    static void SetContentProperty(std::u16string_view name) {
        SetContentProperty(base::TypeOf<T>(), name);
    }
    static void SetContentProperty(const Type& type, std::u16string_view name);
    /// Empty when there is none.
    static std::u16string_view ContentProperty(const Type& type);
};

}  // namespace veltramond::platform
