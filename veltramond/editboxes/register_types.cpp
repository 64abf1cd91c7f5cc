/*
 * Tells the type registry about the edit box library: its types, the commands and plain getters
 * that are listed by hand, the content properties for markup, the string table and the theme.
 * RegisterTypes is the way in, and the LinkedLibrary object at the end is given it while static
 * objects are being set up. The work itself is in RegisterAll, which runs the registration of the
 * ui library first and then the helpers for the groups that need more than a bare list of types. A
 * property name given to SetContentProperty has to match, letter for letter, the one under which
 * the property was described.
 */
#include "veltramond/editboxes/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"
#include "veltramond/editboxes/auto_complete/embedded_list_box.h"
#include "veltramond/editboxes/boxes/date_time_edit_box.h"
#include "veltramond/editboxes/boxes/guid_edit_box.h"
#include "veltramond/editboxes/boxes/number_edit_box.h"
#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/boxes/time_span_edit_box.h"
#include "veltramond/editboxes/brushes/brush_edit_box.h"
#include "veltramond/editboxes/brushes/brush_picker.h"
#include "veltramond/editboxes/brushes/gradient_stop_slider.h"
#include "veltramond/editboxes/calculator/calculator.h"
#include "veltramond/editboxes/calendar/month_calendar.h"
#include "veltramond/editboxes/colors/color_edit_box.h"
#include "veltramond/editboxes/colors/color_picker.h"
#include "veltramond/editboxes/colors/color_surfaces.h"
#include "veltramond/editboxes/colors/hue_picker.h"
#include "veltramond/editboxes/countries/country.h"
#include "veltramond/editboxes/enumerations/enum_edit_box.h"
#include "veltramond/editboxes/enumerations/enum_list_box.h"
#include "veltramond/editboxes/mask/masked_text_box.h"
#include "veltramond/editboxes/pickers/component_picker.h"
#include "veltramond/editboxes/pickers/date_time_picker.h"
#include "veltramond/editboxes/pickers/embedded_radial_slider.h"
#include "veltramond/editboxes/pickers/number_picker.h"
#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/rating/rating.h"
#include "veltramond/editboxes/string_resources.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/data/markup_list.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::editboxes {
namespace {

// The name under which the types and the string table are filed. The theme is added under the same
// name, but as a narrow literal of its own in RegisterAll, so a new name has to be written in both
// places.
constexpr std::u16string_view Library = u"editboxes";

void RegisterPartEditBoxes() {
    // Has no Maker, unlike PartEditBoxInline below. The commands are given as getters alone, so
    // this description offers no way to set them.
    base::Describe<PartEditBoxBase>(Library)
        .Property(u"ResetValueCommand", &PartEditBoxBase::ResetValueCommand)
        .Property(u"SmallDecrementValueCommand", &PartEditBoxBase::SmallDecrementValueCommand)
        .Property(u"SmallIncrementValueCommand", &PartEditBoxBase::SmallIncrementValueCommand);
    base::Describe<PartEditBoxInline>(Library)
        .Maker()
        .Property(u"ContentTemplate", &PartEditBoxInline::ContentTemplate, &PartEditBoxInline::SetContentTemplate)
        .Property(u"IsBeforeText", &PartEditBoxInline::IsBeforeText, &PartEditBoxInline::SetIsBeforeText);
    // A template written directly inside an inline, without naming a property, becomes its
    // ContentTemplate.
    platform::Markup::SetContentProperty<PartEditBoxInline>(u"ContentTemplate");
    base::DescribeAll<PartEditBoxInlineCollection, PartEditBoxInlinePanel>(Library);
    // The getter receives a const reference, but the list has to share ownership of the collection
    // and be able to add to it. So shared_from_this yields a pointer to const, and the const is
    // cast away. The object must already be owned by a shared pointer, or shared_from_this throws.
    // The static cast isn't checked: it holds because the property is registered for
    // PartEditBoxInlineCollection. A new MarkupList is made on each read, around the same
    // collection.
    auto listOf = [](const Object& object) {
        auto self = std::const_pointer_cast<Object>(object.shared_from_this());
        return Value(Make<ui::MarkupList>(std::static_pointer_cast<PartEditBoxInlineCollection>(self)));
    };
    // Goes to RegisterProperty directly because the value comes from a lambda that wraps the
    // collection itself, not from a member function that Property could take.
    base::RegisterProperty(PartEditBoxInlineCollection::StaticType(),
                           {u"Items", &ui::MarkupList::StaticType(), listOf, nullptr});
    // Lets inlines stand directly inside the collection element. It relies on the "Items" that was
    // registered just above.
    platform::Markup::SetContentProperty<PartEditBoxInlineCollection>(u"Items");
}

void RegisterDates() {
    base::Describe<DateTimeEditBox>(Library)
        .Maker()
        .Property(u"SetValueToNowCommand", &DateTimeEditBox::SetValueToNowCommand)
        .Property(u"SetValueToTodayCommand", &DateTimeEditBox::SetValueToTodayCommand);
    // These types need nothing added by hand here, so a bare list is enough. DateTimeEditBox and
    // MonthCalendar are described on their own because of their commands.
    base::DescribeAll<DateEditBox, DatePicker, DateTimePicker, DateTimePickerBase, MonthCalendarItem, TimeEditBox,
                      TimePicker, TimeSpanEditBox, TimeSpanPicker>(Library);
    base::Describe<MonthCalendar>(Library)
        .Maker()
        .Property(u"ClearSelectionCommand", &MonthCalendar::ClearSelectionCommand)
        .Property(u"GoToNextViewCommand", &MonthCalendar::GoToNextViewCommand)
        .Property(u"GoToPreviousViewCommand", &MonthCalendar::GoToPreviousViewCommand)
        .Property(u"SelectDateCommand", &MonthCalendar::SelectDateCommand)
        .Property(u"SelectDayOfWeekCommand", &MonthCalendar::SelectDayOfWeekCommand)
        .Property(u"SelectTodayCommand", &MonthCalendar::SelectTodayCommand)
        .Property(u"SelectWeekCommand", &MonthCalendar::SelectWeekCommand)
        .Property(u"ZoomInCommand", &MonthCalendar::ZoomInCommand)
        .Property(u"ZoomOutCommand", &MonthCalendar::ZoomOutCommand);
}

void RegisterCountries() {
    // Only the name can be set through the description. The codes are read-only, and
    // CountryCurrencyMapping below refers to countries and currencies by code, not by object.
    base::Describe<Country>(Library)
        .Property(u"Name", &Country::Name, &Country::SetName)
        .Property(u"Alpha2Code", &Country::Alpha2Code)
        .Property(u"Alpha3Code", &Country::Alpha3Code)
        .Property(u"Code", &Country::Code);
    base::Describe<Currency>(Library)
        .Property(u"Code", &Currency::Code)
        .Property(u"Name", &Currency::Name, &Currency::SetName)
        .Property(u"Symbol", &Currency::Symbol, &Currency::SetSymbol)
        .Property(u"Description", &Currency::Description);
    base::Describe<CountryCurrencyMapping>(Library)
        .Property(u"CountryCode", &CountryCurrencyMapping::CountryCode)
        .Property(u"CurrencyCode", &CountryCurrencyMapping::CurrencyCode);
    base::DescribeAll<CountryComboBox, CurrencyComboBox>(Library);
}

// The result carries no information: it is there so that the call can initialize the static in
// RegisterTypes.
bool RegisterAll() {
    // Comes first because the descriptions below build on that library: ui::MarkupList, for
    // example, is the type of the "Items" property of the inlines.
    ui::RegisterTypes();
    RegisterPartEditBoxes();
    RegisterDates();
    RegisterCountries();
    base::Describe<AutoCompleteBox>(Library)
        .Maker()
        .Property(u"ClearCommand", &AutoCompleteBox::ClearCommand)
        .Property(u"FilteredItemsSource", &AutoCompleteBox::FilteredItemsSource);
    base::DescribeAll<AutoCompleteBoxStringFilter, EmbeddedListBox, EmbeddedListBoxItem>(Library);
    base::DescribeAll<EnumEditBox, EnumListBox, EnumListBoxItem, EnumPicker, EnumValueNameSortComparer,
                      EnumValueToStringConverter>(Library);
    base::DescribeAll<CornerRadiusEditBox, DoubleEditBox, Int16EditBox, Int32EditBox, Int64EditBox, PointEditBox,
                      RectEditBox, SingleEditBox, SizeEditBox, ThicknessEditBox>(Library);
    base::Describe<GuidEditBox>(Library).Maker().Property(u"NewGuidCommand", &GuidEditBox::NewGuidCommand);
    base::DescribeAll<ColorComponentToPercentConverter, DateToDecadeStringConverter, EmptyAsZeroConverter, MaskedTextBox>(
        Library);
    base::DescribeAll<AlphaSlider, Calculator, Checkerboard, ColorEditBox, ColorPicker, HsbColorPicker, HueRing,
                      RadialHuePicker, SaturationBrightnessPicker, SaturationBrightnessSquare, SwatchEditBoxBase,
                      ThumbSurface>(Library);
    base::DescribeAll<CornerRadiusPicker, DoublePicker, EmbeddedRadialSlider, Int16Picker, Int32Picker, Int64Picker,
                      PickerBase, PointPicker, RadialSliderPickerBase, RectPicker, SinglePicker, SizePicker,
                      ThicknessPicker>(Library);
    base::DescribeAll<BrushEditBox, BrushPicker, GradientStopSliderPanel, GradientStopThumb>(Library);
    base::Describe<GradientStopSlider>(Library)
        .Maker()
        .Property(u"AddStopCommand", &GradientStopSlider::AddStopCommand)
        .Property(u"RemoveSelectedStopCommand", &GradientStopSlider::RemoveSelectedStopCommand)
        .Property(u"ReverseStopsCommand", &GradientStopSlider::ReverseStopsCommand);
    // Value, ItemCount and the like are declared with PROPERTY in the class and aren't repeated
    // here. ClearValueCommand is a plain getter, so it has to be listed.
    base::Describe<Rating>(Library).Maker().Property(u"ClearValueCommand", &Rating::ClearValueCommand);
    base::DescribeAll<RatingItem, RatingPanel>(Library);
    // Rating::Items returns a reference to a collection that is a member of the Rating, not a
    // shared object. It therefore goes through DescribeCollection instead of a lambda like the one
    // for the inlines.
    platform::DescribeCollection(u"Items", &Rating::Items);
    // Stars can be written directly inside a Rating in markup. By the declaration of the class,
    // ItemCount follows them.
    platform::Markup::SetContentProperty<Rating>(u"Items");
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("editboxes");
    return true;
}

}  // namespace

// The local static is initialized on the first call, and later calls return at once, also when
// several threads arrive together. If RegisterAll throws, the static stays uninitialized and the
// next call tries again. RegisterAll must not lead back here, since entering the initialization of
// a static again from within itself is undefined.
void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Its constructor runs with the other static objects of the program. Their order across source
// files isn't fixed, which is why RegisterAll asks for the ui registration itself and doesn't
// count on it having happened.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::editboxes
