/*
 * Defines the editors that a property grid uses for typed values. Each constructor tells the base
 * class which property type it serves and which template draws its box, and the SETTING lines add
 * the options with their defaults. Most classes come from two macros, one for the plain editor and
 * one for a nullable twin that differs only in a constructor argument. BuiltinPropertyEditors adds
 * a chosen set of them to a grid, and RegisterTypes has to run before markup can name them.
 */
#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/guid.h"
#include "veltramond/editboxes/boxes/number_edit_box.h"
#include "veltramond/editboxes/mask/masked_text_box.h"
#include "veltramond/editboxes/values/color_helper.h"
#include "veltramond/editboxes/values/enum_helper.h"
#include "veltramond/editboxes/values/time_span_helper.h"
#include "veltramond/gridboxes/property_editor_base.h"

namespace veltramond::gridboxes {

/// An editor serves the properties of its type. One that is made for nullable properties lets people empty the box, and
/// leaves the others to its plain twin. What follows the type sets up what differs from other boxes.
#define PROPERTY_EDITOR(Kind, T, ...)                                                                   \
    CLASS(Kind##PropertyEditor, PartEditBoxPropertyEditorBase)                                          \
public:                                                                                                 \
    explicit Kind##PropertyEditor(bool isNullable = false)                                              \
        : PartEditBoxPropertyEditorBase({.propertyType = &base::TypeOf<T>(), .isNullable = isNullable}, \
                                        u"" #Kind "ValueTemplate") {                                    \
        __VA_ARGS__;                                                                                    \
    }

// The twin only passes true to the plain constructor, so it shares the settings and the template:
// NullableDoublePropertyEditor also uses DoubleValueTemplate. The plain class needs a constructor
// that takes this flag, which the enumeration and brush editors lack.
#define NULLABLE_PROPERTY_EDITOR(Kind)                                   \
    class Nullable##Kind##PropertyEditor : public Kind##PropertyEditor { \
        CLASS(Nullable##Kind##PropertyEditor, Kind##PropertyEditor)      \
    public:                                                              \
        Nullable##Kind##PropertyEditor() : Kind##PropertyEditor(true) {} \
    };

// --- Numbers, and values of several numbers

#define NUMBER_SETTINGS(T)                                 \
    SETTING(T, DefaultValue, editboxes::Uniform<T>(0))     \
    SETTING(T, LargeChange, editboxes::Uniform<T>(5))      \
    SETTING(T, Maximum, editboxes::Components<T>::Maximum) \
    SETTING(T, Minimum, editboxes::Components<T>::Minimum) \
    SETTING(T, SmallChange, editboxes::Uniform<T>(1))

// PickerKind is part of this macro because each class that uses it edits a single number.
// DECIMAL_SETTINGS leaves it out.
#define INTEGER_SETTINGS(T)               \
    SETTING(std::u16string, Format, u"D") \
    NUMBER_SETTINGS(T)                    \
    SETTING(editboxes::NumberEditBoxPickerKind, PickerKind, editboxes::NumberEditBoxPickerKind::Default)

// Points, sizes and other values of several numbers use this too, so PickerKind is left to the
// double and float editors. Rounding to 8 places turns 1.5e-9 into 0, which is why a box must not
// write back a value that nobody edited.
#define DECIMAL_SETTINGS(T)               \
    SETTING(std::u16string, Format, u"G") \
    NUMBER_SETTINGS(T)                    \
    SETTING(std::optional<int>, RoundingDecimalPlace, 8)

// NaN and both infinities are refused until a program allows them, each by its own setting.
class DoublePropertyEditor : public PartEditBoxPropertyEditorBase {
    // The kind gives both names, DoublePropertyEditor and DoubleValueTemplate. The last argument
    // becomes the body of the constructor; a single number has no parts for the arrow keys to move
    // between.
    PROPERTY_EDITOR(Double, double, SetIsArrowKeyPartNavigationEnabled(false))
    DECIMAL_SETTINGS(double)
    SETTING(bool, IsNaNAllowed, false)
    SETTING(bool, IsNegativeInfinityAllowed, false)
    SETTING(bool, IsPositiveInfinityAllowed, false)
    SETTING(editboxes::NumberEditBoxPickerKind, PickerKind, editboxes::NumberEditBoxPickerKind::Default)
};
NULLABLE_PROPERTY_EDITOR(Double)

class SinglePropertyEditor : public PartEditBoxPropertyEditorBase {
    // The settings are floats as well, so a limit such as 0.1 is held with the precision of the
    // property and not that of a double.
    PROPERTY_EDITOR(Single, float, SetIsArrowKeyPartNavigationEnabled(false))
    DECIMAL_SETTINGS(float)
    SETTING(bool, IsNaNAllowed, false)
    SETTING(bool, IsNegativeInfinityAllowed, false)
    SETTING(bool, IsPositiveInfinityAllowed, false)
    SETTING(editboxes::NumberEditBoxPickerKind, PickerKind, editboxes::NumberEditBoxPickerKind::Default)
};
NULLABLE_PROPERTY_EDITOR(Single)

class Int16PropertyEditor : public PartEditBoxPropertyEditorBase {
    // The type is used for the limits too, so Maximum and Minimum cannot leave the range of the
    // property, -32768 to 32767.
    PROPERTY_EDITOR(Int16, int16_t, SetIsArrowKeyPartNavigationEnabled(false))
    INTEGER_SETTINGS(int16_t)
};
NULLABLE_PROPERTY_EDITOR(Int16)

class Int32PropertyEditor : public PartEditBoxPropertyEditorBase {
    PROPERTY_EDITOR(Int32, int32_t, SetIsArrowKeyPartNavigationEnabled(false))
    INTEGER_SETTINGS(int32_t)
};
NULLABLE_PROPERTY_EDITOR(Int32)

class Int64PropertyEditor : public PartEditBoxPropertyEditorBase {
    // Limits and steps stay in int64_t. A double could not hold every whole number above
    // 9007199254740992.
    PROPERTY_EDITOR(Int64, int64_t, SetIsArrowKeyPartNavigationEnabled(false))
    INTEGER_SETTINGS(int64_t)
};
NULLABLE_PROPERTY_EDITOR(Int64)

class PointPropertyEditor : public PartEditBoxPropertyEditorBase {
    // Without further arguments the constructor body is empty, and the arrow key navigation
    // between parts stays as the base class sets it.
    PROPERTY_EDITOR(Point, platform::Point)
    DECIMAL_SETTINGS(platform::Point)
    SETTING(bool, IsNaNAllowed, false)
    SETTING(bool, IsNegativeInfinityAllowed, false)
    SETTING(bool, IsPositiveInfinityAllowed, false)
};
NULLABLE_PROPERTY_EDITOR(Point)

class SizePropertyEditor : public PartEditBoxPropertyEditorBase {
    // There is no setting for negative infinity, as a width or height is not negative.
    PROPERTY_EDITOR(Size, platform::Size)
    DECIMAL_SETTINGS(platform::Size)
    SETTING(bool, IsNaNAllowed, false)
    SETTING(bool, IsPositiveInfinityAllowed, false)
};
NULLABLE_PROPERTY_EDITOR(Size)

class RectPropertyEditor : public PartEditBoxPropertyEditorBase {
    PROPERTY_EDITOR(Rect, platform::Rect)
    DECIMAL_SETTINGS(platform::Rect)
    SETTING(bool, IsNaNAllowed, false)
    SETTING(bool, IsNegativeInfinityAllowed, false)
    SETTING(bool, IsPositiveInfinityAllowed, false)
};
NULLABLE_PROPERTY_EDITOR(Rect)

class ThicknessPropertyEditor : public PartEditBoxPropertyEditorBase {
    // One box holds all four sides, for example "4, 8, 4, 8".
    PROPERTY_EDITOR(Thickness, platform::Thickness)
    DECIMAL_SETTINGS(platform::Thickness)
    SETTING(bool, IsNaNAllowed, false)
    SETTING(bool, IsNegativeInfinityAllowed, false)
    SETTING(bool, IsPositiveInfinityAllowed, false)
};
NULLABLE_PROPERTY_EDITOR(Thickness)

class CornerRadiusPropertyEditor : public PartEditBoxPropertyEditorBase {
    // Of the special values only positive infinity can be allowed here; NaN and negative infinity
    // have no setting.
    PROPERTY_EDITOR(CornerRadius, platform::CornerRadius)
    DECIMAL_SETTINGS(platform::CornerRadius)
    SETTING(bool, IsPositiveInfinityAllowed, false)
};
NULLABLE_PROPERTY_EDITOR(CornerRadius)

// --- Dates and times

class DateTimePropertyEditor : public PartEditBoxPropertyEditorBase {
    // This class is written out instead of using PROPERTY_EDITOR because the day and time editors
    // derive from it and must pass a template of their own.
    CLASS(DateTimePropertyEditor, PartEditBoxPropertyEditorBase)
public:
    explicit DateTimePropertyEditor(bool isNullable = false, std::u16string_view templateKey = u"DateTimeValueTemplate")
        : PartEditBoxPropertyEditorBase({.propertyType = &base::TypeOf<base::DateTime>(), .isNullable = isNullable},
                                        templateKey) {
        SetSpinWrapping(editboxes::SpinWrapping::Wrap);
    }
    // The general format shows the short date and the short time, without seconds. The limits
    // apply to what people enter: a date of 2021 is still shown unchanged when Maximum is set to
    // 2000.
    SETTING(std::u16string, Format, u"g")
    SETTING(base::DateTime, Maximum, base::DateTime(9998, 12, 31))
    SETTING(base::DateTime, Minimum, base::DateTime(1753, 1, 1))
};
NULLABLE_PROPERTY_EDITOR(DateTime)

/// Only the day.
class DatePropertyEditor : public DateTimePropertyEditor {
    CLASS(DatePropertyEditor, DateTimePropertyEditor)
public:
    // The property type is still DateTime, so this editor competes with DateTimePropertyEditor for
    // the same properties. It must be added later to be the one that is used.
    explicit DatePropertyEditor(bool isNullable = false) : DateTimePropertyEditor(isNullable, u"DateValueTemplate") {
        // The inherited Format is changed after the base constructor has set it to g. Declaring it
        // a second time would break the rule that settings are found by their place in the list.
        SetFormat(u"d");
    }
};
// The flag passes through DatePropertyEditor, so the twin keeps the day template and the short
// date format.
NULLABLE_PROPERTY_EDITOR(Date)

/// Only the time of day.
class TimePropertyEditor : public DateTimePropertyEditor {
    CLASS(TimePropertyEditor, DateTimePropertyEditor)
public:
    explicit TimePropertyEditor(bool isNullable = false) : DateTimePropertyEditor(isNullable, u"TimeValueTemplate") {
        // As with the day, only the format and the template change. The value behind the box
        // remains a full DateTime.
        SetFormat(u"t");
    }
};
NULLABLE_PROPERTY_EDITOR(Time)

class TimeSpanPropertyEditor : public PartEditBoxPropertyEditorBase {
    // The limits default to the whole range of the type. The format c does not depend on the
    // culture: 90 minutes read 01:30:00.
    PROPERTY_EDITOR(TimeSpan, base::TimeSpan, SetSpinWrapping(editboxes::SpinWrapping::Wrap))
    SETTING(base::TimeSpan, DefaultValue, 0)
    SETTING(std::u16string, Format, u"c")
    SETTING(base::TimeSpan, LargeChange, editboxes::TimeSpanHelper::DefaultLargeChange)
    SETTING(base::TimeSpan, Maximum, base::TimeSpan::max())
    SETTING(base::TimeSpan, Minimum, base::TimeSpan::min())
    SETTING(base::TimeSpan, SmallChange, editboxes::TimeSpanHelper::DefaultSmallChange)
};
NULLABLE_PROPERTY_EDITOR(TimeSpan)

// --- Others

class GuidPropertyEditor : public PartEditBoxPropertyEditorBase {
    // The two calls arrive as one macro argument list and are joined by the comma operator, so
    // both run, in this order. The format D means hyphenated groups here, not decimal digits as
    // for integers.
    PROPERTY_EDITOR(Guid, base::Guid, SetHasPopup(false), SetIsArrowKeyPartNavigationEnabled(false))
    SETTING(std::u16string, Format, u"D")
};
NULLABLE_PROPERTY_EDITOR(Guid)

/// For every enumeration.
class EnumPropertyEditor : public PartEditBoxPropertyEditorBase {
    CLASS(EnumPropertyEditor, PartEditBoxPropertyEditorBase)
public:
    // AnyEnumeration stands in for a single type, so one editor serves them all. The constructor
    // takes no flag, hence there is no nullable twin.
    EnumPropertyEditor()
        : PartEditBoxPropertyEditorBase({.propertyType = &grids::PropertyMatch::AnyEnumeration(), .isNullable = false},
                                        u"EnumValueTemplate") {
        SetIsArrowKeyPartNavigationEnabled(false);
        // Values are picked or stepped through, not typed.
        SetIsEditable(false);
        SetSpinWrapping(editboxes::SpinWrapping::SimpleWrap);
    }
    SETTING(Ref<editboxes::IEnumValueComparer>, EnumSortComparer, nullptr)
    SETTING(bool, UseDisplayAttributes, false)
};

class ColorPropertyEditor : public PartEditBoxPropertyEditorBase {
    PROPERTY_EDITOR(Color, platform::Color, SetIsArrowKeyPartNavigationEnabled(false))
    SETTING(platform::Color, DefaultValue, editboxes::ColorHelper::DefaultColor)
    SETTING(bool, HasSwatch, true)
    SETTING(bool, IsAlphaEnabled, true)
};
NULLABLE_PROPERTY_EDITOR(Color)

/// A brush may always be missing.
class BrushPropertyEditor : public PartEditBoxPropertyEditorBase {
    CLASS(BrushPropertyEditor, PartEditBoxPropertyEditorBase)
public:
    // A reference to a brush can itself be null, so no optional type and no twin are needed;
    // allowing null is enough. Matching on the Brush base class leaves the kind of brush open.
    BrushPropertyEditor()
        : PartEditBoxPropertyEditorBase({.propertyType = &platform::Brush::StaticType()}, u"BrushValueTemplate") {
        SetIsArrowKeyPartNavigationEnabled(false);
        SetIsNullAllowed(true);
    }
    SETTING(bool, HasSwatch, true)
    SETTING(bool, IsAlphaEnabled, true)
    SETTING(bool, IsGradientAllowed, true)
};

/// For texts that must fit a mask.
class MaskedStringPropertyEditor : public PropertyEditorBase {
    // It derives from PropertyEditorBase directly, so the options for parts, spinning and popups
    // that the other editors set are not used here.
    CLASS(MaskedStringPropertyEditor, PropertyEditorBase)
public:
    // It matches every string property, whatever the mask. Set the mask, then add the editor to
    // the grids that need it; AddTo does not.
    MaskedStringPropertyEditor()
        : PropertyEditorBase({.propertyType = &base::TypeOf<std::u16string>()}, u"MaskedStringValueTemplate") {}
    // A mask is read as a regular expression unless MaskKind says otherwise: \d\d-\d takes 98-7.
    SETTING(bool, IsCaseAutoCorrected, false)
    SETTING(bool, IsCaseSensitive, false)
    SETTING(std::u16string, Mask, u"")
    SETTING(editboxes::MaskKind, MaskKind, editboxes::MaskKind::Regex)
    SETTING(std::u16string, PromptChar, u"\u2022")
    SETTING(editboxes::MaskPromptVisibility, PromptVisibility, editboxes::MaskPromptVisibility::FocusedOnly)
};

/// Gives a property grid edit boxes for numbers, dates, colours, enumerations and the like, in place of plain text:
///
///     <PropertyGrid xmlns="grids" xmlns:boxes="gridboxes" boxes:BuiltinPropertyEditors.IsEnabled="True"/>
///
/// Set on a PropertyGridPropertyEditorsModifier, it serves all grids. Switched off again, it takes nothing back.
class BuiltinPropertyEditors : public base::Object {
    CLASS(BuiltinPropertyEditors, base::Object)
public:
    // Setting this on anything but a property grid or a PropertyGridPropertyEditorsModifier throws
    // an InvalidCastException.
    ATTACHED_PROPERTY(bool, IsEnabled)
    /// An editor that is added later, or fits a property better, comes first.
    static void AddTo(grids::PropertyEditorCollection& editors);
};

/// Makes all of this known to markup.
void RegisterTypes();

}  // namespace veltramond::gridboxes
