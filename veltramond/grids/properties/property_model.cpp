/*
 * Models the rows of a property grid: one property of one object, a list with its items, or the
 * same property of several objects at once. Edits come in through setters that catch exceptions,
 * go through SetValue, which asks the host, and end in the WriteValue of the kind of model.
 * Afterwards the model tells of its value, renews its children and tells the host. Changes made to
 * the object elsewhere arrive through subscriptions that start when the value is first read. While
 * a model writes, isUpdatingValue keeps its own change from coming back as news.
 */
#include "veltramond/grids/properties/property_model.h"

#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/grids/properties/data_errors.h"
#include "veltramond/grids/properties/property_attributes.h"
#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/grids/properties/value_text.h"
#include "veltramond/platform/properties/property_path.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>

namespace veltramond::grids {

// The name of the member hides the class.
using AnyValue = base::Value;

DEFINE_PROPERTY(PropertyModelBase, StandardValuesDisplayMemberPath, {}, platform::Affects::Nothing,
                &PropertyModelBase::OnStandardValuesPathChanged)
DEFINE_PROPERTY(PropertyModelBase, StandardValuesSelectedValuePath, {}, platform::Affects::Nothing,
                &PropertyModelBase::OnStandardValuesPathChanged)
DEFINE_PROPERTY(PropertyModelBase, ValuePropertyEditor, nullptr, platform::Affects::Nothing,
                &PropertyModelBase::OnPropertyEditorChanged)
DEFINE_PROPERTY(PropertyModelBase, NamePropertyEditor, nullptr, platform::Affects::Nothing,
                &PropertyModelBase::OnPropertyEditorChanged)

// --- The value

void PropertyModelBase::SetValue(const AnyValue& value) {
    // An item that has left its list has no place to write to any more.
    auto isGone = [this] { return HasLeft() && IsItem(); };
    auto values = Values();
    // All values have to be equal already: with 3 and 5 in two objects, setting 3 still goes
    // ahead.
    if (isGone() || std::ranges::all_of(values, [&](const AnyValue& each) { return each == value; })) return;
    // Handlers of the host may let go of the model; this reference keeps it until the end.
    auto self = RefTo(this);
    auto host = Host();
    PropertyModelValueChangeEventArgs arguments(self, value);
    if (host) host->RaisePropertyValueChangingEvent(arguments);
    if (arguments.cancel) return NotifyValueChanged();  // the editor shows the old one again
    // Asked again, because a handler may have removed the item meanwhile.
    if (isGone()) return;
    // Handlers may have put another value into the arguments, so theirs is written and not the
    // parameter. The host hears of it last, when the model and its children are up to date.
    WriteValue(arguments.value);
    NotifyValueChanged();
    RefreshChildren();
    TellValueChanged();
}

void PropertyModelBase::TellValueChanged() {
    // Carries the value as read back, which may differ from the one that was asked for.
    PropertyModelValueChangeEventArgs arguments(RefTo(this), Value());
    if (auto host = Host()) host->RaisePropertyValueChangedEvent(arguments);
}

std::optional<std::u16string> PropertyModelBase::ValueAsString() const {
    auto value = Value();
    if (value.IsNull()) {
        auto all = Values();
        // Null may also mean that several objects differ. One value that is not null proves it,
        // and then there is no text at all, rather than the text for null.
        bool doTheyDiffer = std::ranges::any_of(all, [](const AnyValue& each) { return !each.IsNull(); });
        if (doTheyDiffer) return std::nullopt;
    }
    return Converter()->ConvertToString(Described(), value);
}

void PropertyModelBase::SetValueAsString(const std::optional<std::u16string>& text) {
    // Text that nobody has edited may say less than the value: it must not replace it.
    if (text.value_or(u"") == ValueAsString().value_or(u"")) return;
    // Conversion comes first, so empty text becomes null only where the converter makes nothing of
    // it.
    auto value = Converter()->ConvertFromString(Described(), text.value_or(u""));
    if (value) {
        *value = ValueText::WithHidden(*value, text.value_or(u""), Value());
        // Set only during this write: MergedPropertyModel::WriteValue reads it to convert the text
        // once more for further objects.
        base::Temporarily writing(writtenText, Typed{text.value_or(u""), *value});
        return SetValue(*value);
    }
    bool isEmpty = base::Trim(text.value_or(u"")).empty();
    // Text that cannot be read changes nothing; the notice makes the editor fetch the present text
    // again.
    if (!isEmpty || !IsNullable()) return NotifyPropertyChanged(u"ValueAsString");
    SetValue(nullptr);
}

void PropertyModelBase::SetEditedValue(AnyValue value) {
    try {
        // The property's setter may throw. That is logged and must not reach the binding, and the
        // notice below brings the editor back to the value that holds.
        if (!IsReadOnly()) SetValue(value);
    } catch (const std::exception&) {
        base::Log(u"Changing " + Name(), std::current_exception());
        NotifyValueChanged();
    }
}

void PropertyModelBase::SetEditedText(std::optional<std::u16string> value) {
    try {
        // Guarded like SetEditedValue, for editors that deliver text.
        if (!IsReadOnly()) SetValueAsString(value);
    } catch (const std::exception&) {
        base::Log(u"Changing " + Name(), std::current_exception());
        NotifyValueChanged();
    }
}

std::optional<std::u16string> PropertyModelBase::TypedText() const {
    // What was typed is shown as long as the value is still the one stored with it. Typed "1.50"
    // stays as it is although the value reads "1.5"; once the value becomes 2 elsewhere, "2" is
    // shown.
    return typed && typed->value == Value() ? typed->text : ValueAsString();
}

void PropertyModelBase::SetTypedText(std::optional<std::u16string> value) {
    typed = {value.value_or(u""), Value()};
    SetEditedText(std::move(value));
    // The write may have changed the value, so it is stored anew; after unreadable text it is
    // still the old one, and the typed text stays visible. Typing may also have ended during the
    // write, hence the question.
    if (typed) typed->value = Value();
}

void PropertyModelBase::EndTyping() {
    // Tells only if something had been typed, so that losing the focus costs nothing otherwise.
    if (std::exchange(typed, std::nullopt)) NotifyPropertyChanged(u"TypedText");
}

// --- Usual values

std::vector<AnyValue> PropertyModelBase::StandardValues() const {
    // These are the converter's values as they come; the two paths are applied in Choices.
    return Converter()->GetStandardValues(Described());
}

bool PropertyModelBase::IsLimitedToStandardValues() const {
    return Converter()->GetStandardValuesExclusive(Described());
}

std::vector<PropertyModelBase::Choice> PropertyModelBase::Choices() const {
    std::vector<Choice> choices;
    platform::PropertyPath shownPath(StandardValuesDisplayMemberPath());
    platform::PropertyPath valuePath(StandardValuesSelectedValuePath());
    for (const auto& standard : StandardValues()) {
        // One standard value gives two things: what is set when it is chosen and what the list
        // shows.
        auto value = valuePath.Read(standard);
        auto shown = shownPath.Read(standard);
        // Without a display path the property's own converter writes the value. With one, the
        // shown part may be of quite another type and is written by the default converter.
        auto text = shownPath.Steps().empty() ? Converter()->ConvertToString(Described(), value)
                    : shown.IsNull()          ? std::nullopt
                                              : TypeConverter::Default()->ConvertToString(*shown.Type(), shown);
        // Entries without a text are left out, so a position here need not be the same as in
        // StandardValues.
        if (text) choices.push_back({*text, value});
    }
    return choices;
}

std::vector<std::u16string> PropertyModelBase::StandardValuesAsStrings() const {
    std::vector<std::u16string> texts;
    for (auto& choice : Choices()) texts.push_back(std::move(choice.text));
    return texts;
}

std::optional<std::u16string> PropertyModelBase::ChosenText() const {
    if (!StandardValuesDisplayMemberPath().empty()) {
        auto choices = Choices();
        // With a display path, the value's own text would not be found in the list, so the text of
        // its choice is looked up. A value outside the list falls back to its own text.
        auto chosen = std::ranges::find(choices, Value(), &Choice::value);
        if (chosen != choices.end()) return chosen->text;
    }
    return ValueAsString();
}

void PropertyModelBase::SetChosenText(std::optional<std::u16string> value) {
    // A list without a choice says nothing about the value.
    if (!value || value == ChosenText()) return;
    auto choices = Choices();
    // Of two choices with the same text the first is taken. Text that belongs to no choice changes
    // nothing.
    auto chosen = std::ranges::find(choices, *value, &Choice::text);
    if (chosen != choices.end()) SetEditedValue(chosen->value);
}

void PropertyModelBase::OnStandardValuesPathChanged(const platform::PropertyChange& change) {
    // The paths decide the texts of the choices, so the lists have to be read again as well.
    NotifyPropertyChanged(change.property.Name());
    Refresh(PropertyRefreshReason::StandardValuesChanged);
}

Ref<Object> PropertyModelBase::StandardTexts() const {
    return Make<base::ObservableCollection<std::u16string>>(StandardValuesAsStrings());
}

Ref<platform::Brush> PropertyModelBase::Swatch() const {
    auto value = Value();
    // A colour gets a new brush, a brush is given as it is, and anything else gives null.
    if (auto* color = value.TryGet<Color>()) return Make<platform::SolidColorBrush>(*color);
    return base::As<platform::Brush>(value.Object());
}

/// Objects that somebody could type are the same when they read the same: each of several has its own.
bool PropertyModelBase::HasDifferentValues() const {
    auto values = Values();
    std::optional<std::u16string> text;
    auto isSame = [&](const AnyValue& value) {
        if (value == values.front()) return true;
        // Only objects are compared by text; plain values that are not equal do differ.
        if (!value.Object() || !values.front().Object()) return false;
        // Made once, and only when two objects are not equal.
        if (!text) {
            text = Converter()->ConvertToString(Described(), values.front()).value_or(u"");
            // Text that cannot be read back, such as a mere class name, does not show that two
            // objects are alike. Emptied, it makes them count as different.
            if (!Converter()->ConvertFromString(Described(), *text)) text = u"";
        }
        return !text->empty() && Converter()->ConvertToString(Described(), value) == text;
    };
    return !std::ranges::all_of(values, isSame);
}

bool PropertyModelBase::CycleToNextStandardValue() {
    auto values = StandardValues();
    if (IsReadOnly() || values.empty()) return false;
    platform::PropertyPath path(StandardValuesSelectedValuePath());
    // Value holds what the path selects, so the list must be brought to the same form before the
    // search.
    for (auto& value : values) value = path.Read(value);
    auto present = std::ranges::find(values, Value());
    // From A, B, C the value B leads to C, and C leads back to A. A value that is not in the list
    // starts at A; the test for the end comes first, since nothing may be added to that position.
    bool isLast = present == values.end() || present + 1 == values.end();
    SetValue(isLast ? values.front() : *(present + 1));
    return true;
}

// --- What can be done

bool PropertyModelBase::IsReadOnly() const {
    for (const auto& editor : {ValuePropertyEditor(), NamePropertyEditor()}) {
        // The value's editor is asked before the name's. The first that decides is final, even
        // against the host and the property itself.
        if (auto decided = editor ? editor->GetIsReadOnly(*this) : std::nullopt) return *decided;
    }
    if (isHostReadOnly || IsValueReadOnly()) return true;
    for (auto above = Parent(); above; above = above->Parent()) {
        auto property = base::As<PropertyModelBase>(above);
        // Parts of an immutable value cannot be changed in place, however deep they lie below it.
        if (property && property->IsImmutable()) return true;
    }
    return false;
}

void PropertyModelBase::SetIsHostReadOnly(bool value) {
    if (!SetProperty(isHostReadOnly, value, u"IsHostReadOnly")) return;
    // These answers depend on the host's setting and have no notice of their own.
    for (auto* name : {u"IsReadOnly", u"CanAddChild", u"CanRemove"}) NotifyPropertyChanged(name);
}

void PropertyModelBase::SetIsValueReadOnly(bool value) {
    if (SetProperty(givenIsValueReadOnly, value, u"IsValueReadOnly")) NotifyPropertyChanged(u"IsReadOnly");
}

void PropertyModelBase::OnPropertyEditorChanged(const platform::PropertyChange& change) {
    TellOfChange(change);
    // An editor may decide whether the property is read-only, so another editor can change that
    // answer.
    NotifyPropertyChanged(u"IsReadOnly");
}

const Ref<ui::DelegateCommand>& PropertyModelBase::ResetValueCommand() {
    // Made at the first request and then kept; NotifyPropertyChanged tells a command only if
    // somebody has asked for it.
    if (!resetValueCommand) {
        resetValueCommand = Make<ui::DelegateCommand>(
            RefTo(this), [this](auto&) { ResetValue(); }, [this](auto&) { return !IsReadOnly() && CanResetValue(); });
    }
    return resetValueCommand;
}

const Ref<ui::DelegateCommand>& PropertyModelBase::AddChildCommand() {
    if (!addChildCommand) {
        addChildCommand = Make<ui::DelegateCommand>(
            RefTo(this), [this](auto&) { AddChild(); }, [this](auto&) { return CanAddChild(); });
    }
    return addChildCommand;
}

const Ref<ui::DelegateCommand>& PropertyModelBase::RemoveCommand() {
    if (!removeCommand) {
        removeCommand = Make<ui::DelegateCommand>(
            RefTo(this), [this](auto&) { Remove(); }, [this](auto&) { return CanRemove(); });
    }
    return removeCommand;
}

// --- Changes

void PropertyModelBase::NotifyPropertyChanged(std::u16string_view name) {
    DataModelBase::NotifyPropertyChanged(name);
    bool isReadOnly = name == u"IsReadOnly";
    for (auto* follows : {u"IsEditable", u"IsTextEditable"}) {
        // Both answers follow from IsReadOnly. The base class is called directly, as nothing
        // further depends on them.
        if (isReadOnly) DataModelBase::NotifyPropertyChanged(follows);
    }
    // Buttons ask a command again only when told to, so each notice that bears on its condition is
    // passed on.
    if (resetValueCommand && (isReadOnly || name == u"CanResetValue")) resetValueCommand->RaiseCanExecuteChanged();
    if (addChildCommand && name == u"CanAddChild") addChildCommand->RaiseCanExecuteChanged();
    if (removeCommand && name == u"CanRemove") removeCommand->RaiseCanExecuteChanged();
}

void PropertyModelBase::NotifyErrorsChanged() {
    for (auto* name : {u"Error", u"HasErrors"}) NotifyPropertyChanged(name);
}

std::optional<std::u16string> PropertyModelBase::Error() const {
    auto messages = GetErrorMessages();
    return messages.empty() ? std::nullopt : std::optional(messages.front());
}

void PropertyModelBase::NotifyValueChanged() {
    // Everything that is worked out from the value; a new property of that sort has to be added
    // here, or its bindings keep the old answer.
    for (auto* name : {u"Value", u"ValueAsString", u"TypedText", u"ChosenText", u"Values", u"HasDifferentValues",
                       u"IsModified", u"CanResetValue", u"Swatch"})
        NotifyPropertyChanged(name);
    NotifyErrorsChanged();
    auto above = ShouldNotifyParentOnValueChange() ? base::As<PropertyModelBase>(Parent()) : nullptr;
    // The parent tells of its own value in turn and asks its own parent, so the news climbs as
    // long as each level wants it.
    if (above) above->Refresh(PropertyRefreshReason::ChildPropertyValueChanged);
}

void PropertyModelBase::RefreshChildren() {
    // Children that were never made need no renewal; they will read the present value when they
    // are.
    if (!IsInitialized()) return;
    SetIsInitialized(false);
    if (auto host = Host()) host->InitializeChildren(*this);
}

void PropertyModelBase::Refresh(PropertyRefreshReason reason) {
    // Other choices do not change the value, so neither it nor the children are told.
    if (reason == PropertyRefreshReason::StandardValuesChanged) {
        for (auto* name : {u"StandardValues", u"StandardValuesAsStrings", u"StandardTexts", u"ChosenText"})
            NotifyPropertyChanged(name);
        return;
    }
    NotifyValueChanged();
    // When the news comes from a child, the children stay: making them anew would throw away the
    // row that is being edited.
    if (reason != PropertyRefreshReason::ChildPropertyValueChanged) RefreshChildren();
}

// --- One object

PropertyDescriptorPropertyModel::PropertyDescriptorPropertyModel(Ref<Object> target,
                                                                 Ref<const ui::PropertyDescriptor> propertyDescriptor)
    : target(std::move(target)), descriptor(std::move(propertyDescriptor)) {
    // Asks the member, because the parameter of the same name has been moved from.
    if (!this->target) throw base::ArgumentNullException(u"target");
    if (!descriptor) throw base::ArgumentNullException(u"propertyDescriptor");
}

namespace {

/// Null when the class does not say.
template <class T>
const T* FindAttribute(const ui::PropertyDescriptor& descriptor) {
    // The first attribute of the type counts, later ones are not looked at.
    for (const auto& attribute : descriptor.Attributes()) {
        if (auto* found = attribute.TryGet<T>()) return found;
    }
    return nullptr;
}

}  // namespace

void PropertyDescriptorPropertyModel::OnConstructed() {
    PropertyModelBase::OnConstructed();
    // One attribute may serve both cells, depending on which templates it can match.
    auto editor = descriptor->FindAttribute<PropertyEditor>();
    if (editor && editor->CanMatchValueTemplate()) SetValuePropertyEditor(editor);
    if (editor && editor->CanMatchNameTemplate()) SetNamePropertyEditor(editor);
}

std::u16string PropertyDescriptorPropertyModel::DisplayName() const {
    auto* display = FindAttribute<DisplayAttribute>(*descriptor);
    // The short name goes before the name, and both before the property's own name; empty ones
    // count as not given.
    if (display && !display->shortName.empty()) return display->shortName;
    return display && !display->name.empty() ? display->name : Name();
}

std::u16string PropertyDescriptorPropertyModel::Description() const {
    auto* display = FindAttribute<DisplayAttribute>(*descriptor);
    return display ? display->description : u"";
}

std::u16string PropertyDescriptorPropertyModel::Category() const {
    auto* display = FindAttribute<DisplayAttribute>(*descriptor);
    // Properties without a group are gathered under this one.
    return display && !display->groupName.empty() ? display->groupName : u"Misc";
}

int PropertyDescriptorPropertyModel::SortOrder() const {
    auto* display = FindAttribute<DisplayAttribute>(*descriptor);
    return display ? display->order : 0;
}

Ref<TypeConverter> PropertyDescriptorPropertyModel::Converter() const {
    if (auto own = descriptor->FindAttribute<TypeConverter>()) return own;
    // Where anything may stand, what stands there decides.
    const Type* held = ValueType() == Object::StaticType() ? Value().Type() : nullptr;
    // A property declared as Object that holds a colour gets the converter for colours. With
    // nothing in it, the declared type decides.
    return TypeConverter::Find(held ? *held : ValueType());
}

bool PropertyDescriptorPropertyModel::IsValueReadOnly() const {
    // A setting given to the model outweighs the descriptor and the attribute, in both directions.
    if (auto given = GivenIsValueReadOnly()) return *given;
    auto* editable = FindAttribute<EditableAttribute>(*descriptor);
    return descriptor->IsReadOnly() || (editable && !editable->allowEdit);
}

bool PropertyDescriptorPropertyModel::IsMergeable() const {
    auto* mergeable = FindAttribute<MergablePropertyAttribute>(*descriptor);
    // Without the attribute, merging is allowed.
    return !mergeable || mergeable->allowMerge;
}

bool PropertyDescriptorPropertyModel::IsNullable() const {
    // A value that is null now shows that null is possible, even if nothing declares it.
    return descriptor->IsOptional() || FindAttribute<NullableAttribute>(*descriptor) || Value().IsNull();
}

std::vector<std::u16string> PropertyDescriptorPropertyModel::GetErrors(std::u16string_view of) const {
    auto* teller = base::As<INotifyDataErrorInfo>(target.get());
    try {
        // The object's own code runs here; if it throws, that is logged and counts as no errors.
        if (teller) return teller->GetErrors(of);
    } catch (const std::exception&) {
        base::Log(u"Errors of " + Name(), std::current_exception());
    }
    return {};
}

std::vector<std::u16string> PropertyDescriptorPropertyModel::GetObjectErrorMessages() const {
    auto messages = GetErrors({});
    if (messages.empty()) return messages;
    // Some objects answer with those of all their properties, which other rows show.
    for (const auto* property : base::PropertiesOf(target->GetType())) {
        // If the object answers "No name" and "Too old", and its property Name answers "No name",
        // only "Too old" is left for the object's row.
        for (const auto& own : GetErrors(property->name)) std::erase(messages, own);
    }
    return messages;
}

bool PropertyDescriptorPropertyModel::ShouldNotifyParentOnValueChange() const {
    auto* notifies = FindAttribute<NotifyParentPropertyAttribute>(*descriptor);
    return notifies && notifies->notifyParent;
}

AnyValue PropertyDescriptorPropertyModel::Value() const {
    // Listening starts with the first reading, so a model whose value nobody reads puts no
    // handlers on its object.
    FollowTarget();
    return descriptor->GetValue(*target);
}

/// An object may say by properties of its own what becomes of its rows: what changes there, or nothing.
static std::u16string_view NewsOfRow(std::u16string_view changed) {
    if (changed == u"PropertyType") return u"ValueType";
    if (changed == u"IsReadOnly") return u"IsValueReadOnly";
    for (std::u16string_view same :
         {u"Name", u"DisplayName", u"Description", u"Category", u"Converter", u"CanResetValue", u"CanRemove"}) {
        // These names mean the same for the object and its row; empty at the end stands for news
        // that does not concern the row.
        if (changed == same) return same;
    }
    return {};
}

void PropertyDescriptorPropertyModel::FollowTarget() const {
    // The flag is set before anything else, because Converter and StandardValuesAsStrings below
    // may read Value and so come back here; otherwise that would never end.
    if (std::exchange(isFollowing, true)) return;
    auto* self = const_cast<PropertyDescriptorPropertyModel*>(this);
    // Objects may change on any thread; rows only on their own.
    auto tellingRow = [weak = WeakRefTo(self)](auto news) {
        auto tell = [weak, news] {
            if (auto model = weak.lock()) std::invoke(news, *model);
        };
        // On a thread with a view the news is told at once. Elsewhere it goes through the
        // dispatcher, or is told directly if there is none.
        auto dispatcher = platform::ViewContext::Current() ? nullptr : platform::CoreDispatcher::Find();
        dispatcher ? dispatcher->RunAsync(platform::CoreDispatcherPriority::High, tell).Forget() : tell();
    };
    changed = descriptor->AddValueChanged(
        *target, [tellingRow](Object&) { tellingRow(&PropertyDescriptorPropertyModel::OnValueChangedOutside); });
    if (auto* teller = base::As<INotifyDataErrorInfo>(target.get())) {
        errorsChanged = teller->ErrorsChanged().Subscribe([tellingRow, name = Name()](Object&, const std::u16string& of) {
            // An empty name means the errors of the whole object, which may include this
            // property's.
            if (of == name || of.empty()) tellingRow(&PropertyDescriptorPropertyModel::NotifyErrorsChanged);
        });
    }
    if (auto* notifier = base::As<base::INotifyPropertyChanged>(target.get())) {
        // A converter of its own may offer values that depend on other properties, so then every
        // change of the object is looked at. With the default converter, only news of the row is.
        bool hasOwnConverter = Converter() != TypeConverter::Default();
        // The first list to compare with; OnTargetChanged replaces it each time.
        if (hasOwnConverter) offeredTexts = StandardValuesAsStrings();
        targetChanged = notifier->PropertyChanged().Subscribe([tellingRow, hasOwnConverter](Object&, const auto& change) {
            auto news = NewsOfRow(change.propertyName);
            if (hasOwnConverter || !news.empty()) tellingRow([news](auto& model) { model.OnTargetChanged(news); });
        });
    }
}

void PropertyDescriptorPropertyModel::OnTargetChanged(std::u16string_view news) {
    if (!news.empty()) NotifyPropertyChanged(news);
    // IsReadOnly includes this answer, so it has to be told as well.
    if (news == u"IsValueReadOnly") NotifyPropertyChanged(u"IsReadOnly");
    if (Converter() == TypeConverter::Default()) return;
    // One of its own may offer others now.
    auto former = std::exchange(offeredTexts, StandardValuesAsStrings());
    // Compared by text, so a change elsewhere in the object that leaves the choices alone does not
    // refresh them.
    if (offeredTexts != former) Refresh(PropertyRefreshReason::StandardValuesChanged);
}

void PropertyDescriptorPropertyModel::OnValueChangedOutside() {
    // The model is writing itself; SetValue and ResetValue tell of the change when they are done.
    if (isUpdatingValue) return;
    Refresh(PropertyRefreshReason::ValueChanged);
}

void PropertyDescriptorPropertyModel::WriteValue(const AnyValue& value) {
    base::Temporarily updating(isUpdatingValue, true);
    // A text may stand for the value.
    const auto* text = ValueType() == base::TypeOf<std::u16string>() ? nullptr : value.TryGet<std::u16string>();
    auto meant = text ? Converter()->ConvertFromString(Described(), *text) : std::nullopt;
    // Text that the converter cannot read is passed on as it is, and the descriptor has to deal
    // with it.
    descriptor->SetValue(*target, meant.value_or(value));
}

void PropertyDescriptorPropertyModel::ResetValue() {
    {
        // Holds for this block only. Refresh and the host's handlers run after it, so changes that
        // they make are noticed again.
        base::Temporarily updating(isUpdatingValue, true);
        descriptor->ResetValue(*target);
    }
    Refresh(PropertyRefreshReason::ValueChanged);
    TellValueChanged();
}

bool PropertyDescriptorPropertyModel::IsItem() const {
    // Known by its descriptor: one for an item of a collection rather than for a property with a
    // name.
    return base::As<const CollectionItemPropertyDescriptor>(descriptor) != nullptr;
}

bool PropertyDescriptorPropertyModel::CanRemove() const {
    auto item = base::As<const CollectionItemPropertyDescriptor>(descriptor);
    return item && !HasLeft() && !IsHostReadOnly() && item->CanRemove();
}

void PropertyDescriptorPropertyModel::Remove() {
    auto item = base::As<const CollectionItemPropertyDescriptor>(descriptor);
    // Parent and host are fetched before the item goes, since they are needed afterwards and the
    // model may have left by then.
    auto above = base::As<PropertyModelBase>(Parent());
    auto host = Host();
    if (!item || !CanRemove()) return;
    // The value is read while the item is still in the list; both events carry it.
    PropertyModelChildChangeEventArgs arguments(above, RefTo<PropertyModelBase>(this), Value());
    if (host) host->RaiseChildPropertyRemovingEvent(arguments);
    // The handler may have refused, or removed the item itself. Only a removal that took place
    // here is told below.
    if (arguments.cancel || HasLeft() || !item->Remove()) return;
    // Lists that tell of changes have led there already.
    bool hasTold = above && base::As<base::INotifyCollectionChanged>(above->Value().Object().get());
    if (above && !hasTold) above->Refresh(PropertyRefreshReason::CollectionItemRemoved);
    if (host) host->RaiseChildPropertyRemovedEvent(arguments);
}

// --- A list

CollectionPropertyDescriptorPropertyModel::CollectionPropertyDescriptorPropertyModel(
    Ref<Object> target, Ref<const ui::PropertyDescriptor> propertyDescriptor, bool isCollectionReadOnly,
    bool areItemsReadOnly)
    : PropertyDescriptorPropertyModel(std::move(target), std::move(propertyDescriptor)),
      converter(Make<ExpandableCollectionConverter>(isCollectionReadOnly, areItemsReadOnly)) {}

Ref<TypeConverter> CollectionPropertyDescriptorPropertyModel::Converter() const {
    // A converter declared by the property or found for its type goes first; only the default one
    // is replaced by the one for collections.
    auto own = PropertyDescriptorPropertyModel::Converter();
    return own == TypeConverter::Default() ? converter : own;
}

const ExpandableCollectionConverter& CollectionPropertyDescriptorPropertyModel::Items() const {
    auto own = base::As<ExpandableCollectionConverter>(Converter());
    return own ? *own : *converter;  // the property keeps both
}

AnyValue CollectionPropertyDescriptorPropertyModel::Value() const {
    auto list = PropertyDescriptorPropertyModel::Value();
    // Reading is the moment when another list shows up, so the subscription moves along with it
    // here.
    FollowItems(list);
    return list;
}

void CollectionPropertyDescriptorPropertyModel::FollowItems(const AnyValue& list) const {
    // The same list keeps its subscription; Value is read often, and each reading comes through
    // here.
    if (base::IsSame(followed, list.Object())) return;
    followed = list.Object();
    // The old list must not refresh this row any more, even if the new one sends no notices or
    // there is none.
    itemsChanged.End();
    auto* notifier = base::As<base::INotifyCollectionChanged>(list.Object().get());
    if (!notifier) return;
    auto* self = const_cast<CollectionPropertyDescriptorPropertyModel*>(this);
    itemsChanged = notifier->CollectionChanged().Subscribe([self](auto&, const auto& change) {
        // A replaced item leaves the number of rows as it is, so the children are not made anew
        // for it.
        if (change.action != base::CollectionChange::Replace) self->Refresh(PropertyRefreshReason::ValueChanged);
    });
}

bool CollectionPropertyDescriptorPropertyModel::CanAddChild() const {
    return !IsHostReadOnly() && Items().CanAddItem(Value());
}

void CollectionPropertyDescriptorPropertyModel::AddChild() {
    if (!CanAddChild()) return;
    auto host = Host();
    auto list = Value();
    // The new item exists before the host is asked, so a handler can inspect it or put another
    // into childValue, which is what gets added.
    PropertyModelChildChangeEventArgs arguments(RefTo<PropertyModelBase>(this), nullptr, Items().CreateItem(list));
    if (host) host->RaiseChildPropertyAddingEvent(arguments);
    list = Value();  // it may be another one by now
    if (arguments.cancel || !Items().AddItem(list, arguments.childValue)) return;
    // Lists that tell of changes have led here already.
    if (!base::As<base::INotifyCollectionChanged>(list.Object().get())) Refresh(PropertyRefreshReason::CollectionItemAdded);
    // Opened after the refresh, so that the new item's row can be seen; the host is told after
    // that.
    ChangeValue(IsExpandedProperty(), true);
    if (host) host->RaiseChildPropertyAddedEvent(arguments);
}

// --- Several objects

MergedPropertyModel::MergedPropertyModel(std::vector<Ref<PropertyModelBase>> propertyModels)
    : propertyModels(std::move(propertyModels)) {
    // First relies on there being one model, so an empty list is refused at once.
    if (this->propertyModels.empty()) {
        throw base::ArgumentException(u"propertyModels", u"There must be at least one property model.");
    }
    if (std::ranges::count(this->propertyModels, nullptr) > 0) throw base::ArgumentNullException(u"propertyModels");
}

void MergedPropertyModel::OnConstructed() {
    PropertyModelBase::OnConstructed();
    // The first model speaks for all in these four things; they are copied once and not followed
    // later.
    SetValuePropertyEditor(First().ValuePropertyEditor());
    SetNamePropertyEditor(First().NamePropertyEditor());
    SetStandardValuesDisplayMemberPath(First().StandardValuesDisplayMemberPath());
    SetStandardValuesSelectedValuePath(First().StandardValuesSelectedValuePath());
    for (const auto& model : propertyModels) {
        changed.push_back(model->PropertyChanged().Subscribe([this](Object&, const base::PropertyChangedEventArgs& change) {
            static const std::u16string followed[] = {u"Value",       u"Error",     u"StandardValues", u"DisplayName",
                                                      u"Description", u"ValueType", u"IsReadOnly"};
            if (isUpdatingValue) return;  // all of them are told at the end
            // Only names that the merged row has an answer for are passed on, and not at once, as
            // each of the models may send the same one.
            if (std::ranges::count(followed, change.propertyName)) TellLater(change.propertyName);
        }));
    }
}

void MergedPropertyModel::TellLater(const std::u16string& name) {
    // With 100 models that all change their value, "Value" is noted once and the row refreshes
    // once.
    if (std::ranges::count(untold, name)) return;
    untold.push_back(name);
    // The first name has already arranged the run; later ones only join the list.
    if (untold.size() > 1) return;
    auto tell = [this] {
        // The list is emptied before the telling, so names that come up meanwhile are noted for a
        // new run.
        for (const auto& each : std::exchange(untold, {})) Tell(each);
    };
    // The model is handed over with the task, which uses it after this method has returned.
    platform::CoreDispatcher::Find()->RunAsync(platform::CoreDispatcherPriority::High, tell, RefTo(this)).Forget();
}

void MergedPropertyModel::Tell(const std::u16string& name) {
    // These three need more than their own notice: the value also renews the children, and errors
    // have two names.
    if (name == u"Value") return Refresh(PropertyRefreshReason::ValueChanged);
    if (name == u"StandardValues") return Refresh(PropertyRefreshReason::StandardValuesChanged);
    if (name == u"Error") return NotifyErrorsChanged();
    NotifyPropertyChanged(name);
}

AnyValue MergedPropertyModel::Value() const {
    // Null stands for different values too; ValueAsString and HasDifferentValues tell the two
    // cases apart.
    return HasDifferentValues() ? AnyValue() : First().Value();
}

std::vector<AnyValue> MergedPropertyModel::Values() const {
    std::vector<AnyValue> values;
    for (const auto& model : propertyModels) values.push_back(model->Value());
    return values;
}

Ref<Object> MergedPropertyModel::Target() const {
    std::vector<AnyValue> targets;
    // One target for each model, in the order of the models.
    for (const auto& model : propertyModels) targets.push_back(model->Target());
    return Make<base::ObservableCollection<AnyValue>>(std::move(targets));
}

const Type& MergedPropertyModel::TargetType() const {
    const Type* type = &First().TargetType();
    auto fitsAll = [&] {
        return std::ranges::all_of(propertyModels,
                                   [&](const auto& model) { return type->IsAssignableFrom(model->TargetType()); });
    };
    while (type->BaseType() && !fitsAll()) type = type->BaseType();
    return *type;
}

bool MergedPropertyModel::Any(bool (PropertyModelBase::*question)() const) const {
    // One yes is enough here; CanResetValue asks for a yes from all, since ResetValue resets each
    // of them.
    return std::ranges::any_of(propertyModels, [&](const auto& model) { return (model.get()->*question)(); });
}

bool MergedPropertyModel::CanResetValue() const {
    return std::ranges::all_of(propertyModels, [](const auto& model) { return model->CanResetValue(); });
}

std::vector<std::u16string> MergedPropertyModel::FirstErrors(std::vector<std::u16string> (PropertyModelBase::*getter)()
                                                                 const) const {
    for (const auto& model : propertyModels) {
        auto messages = (model.get()->*getter)();
        // Messages of different models are not mixed: the first one that has errors answers alone.
        if (!messages.empty()) return messages;
    }
    return {};
}

void MergedPropertyModel::WriteValue(const AnyValue& value) {
    // Each model tells of its own change; the caller tells once for all when the loop is done.
    base::Temporarily updating(isUpdatingValue, true);
    // A handler of the host may have put in another value. The typed text no longer belongs to it
    // then and must not be used.
    bool isTyped = writtenText && writtenText->value == value;
    for (const auto& model : propertyModels) {
        // What somebody types becomes an object for each: changing one later must not change the others.
        bool needsOwn = isTyped && value.Object() && model != propertyModels.front();
        auto own = needsOwn ? Converter()->ConvertFromString(*model, writtenText->text) : std::nullopt;
        // Text that was not converted anew is combined with each model's own present value, not
        // with that of the first.
        if (isTyped && !own) own = ValueText::WithHidden(value, writtenText->text, model->Value());
        // Goes through SetValue, so each model makes its own checks and renews its own children.
        // Values that did not come from typing are passed to all as they are.
        model->SetValue(own.value_or(value));
    }
}

void MergedPropertyModel::ResetValue() {
    {
        // Keeps the notices of the single models back; the one refresh below stands for all of
        // them, after the flag has ended.
        base::Temporarily updating(isUpdatingValue, true);
        for (const auto& model : propertyModels) model->ResetValue();
    }
    Refresh(PropertyRefreshReason::ValueChanged);
    TellValueChanged();
}

// --- Root

RootModel::RootModel(const Ref<PropertyModelHost>& host, std::vector<AnyValue> dataObjects)
    : host(host), dataObjects(std::move(dataObjects)) {
    if (!host) throw base::ArgumentNullException(u"propGrid");
}

void RootModel::Leave() {
    // The host goes first, so that nothing set off by clearing the children can reach it through
    // this member.
    host.reset();
    Children()->Clear();
}

namespace {

/// What a model makes when somebody asks for it.
template <class Model, class Part>
void DescribeLazily(std::u16string_view name, const Ref<Part>& (Model::*getter)()) {
    auto get = [getter](const Object& model) {
        // The getter makes its object when first asked and so is not const, while registered
        // readers get a const model; hence the cast. The null below means that there is no setter.
        return AnyValue((const_cast<Model&>(dynamic_cast<const Model&>(model)).*getter)());
    };
    base::RegisterProperty(Model::StaticType(), {std::u16string(name), &Part::StaticType(), get, nullptr});
}

}  // namespace

static void DescribeSwitch(std::u16string_view name, bool DataModelSortComparer::*canSort) {
    base::RegisterProperty(
        DataModelSortComparer::StaticType(),
        {std::u16string(name), &base::TypeOf<bool>(),
         [canSort](const Object& order) { return AnyValue(dynamic_cast<const DataModelSortComparer&>(order).*canSort); },
         [canSort](Object& order, const AnyValue& value) {
             // The switches are plain members, so setting one by name sends no notice.
             dynamic_cast<DataModelSortComparer&>(order).*canSort = value.As<bool>();
         }});
}

// Makes the members known by name, for those who reach them without the C++ type. A member that is
// not listed here cannot be found that way.
void DescribePropertyModels() {
    base::Describe<DataModelSortComparer>(u"grids").Maker();
    DescribeSwitch(u"CanCompareSortImportance", &DataModelSortComparer::canSortByImportance);
    DescribeSwitch(u"CanCompareSortOrder", &DataModelSortComparer::canSortByOrder);
    DescribeSwitch(u"CanCompareIndex", &DataModelSortComparer::canSortByIndex);
    DescribeSwitch(u"CanCompareDisplayName", &DataModelSortComparer::canSortByDisplayName);
    base::Describe<DataModelBase>(u"grids")
        .Property(u"Name", &DataModelBase::Name)
        .Property(u"DisplayName", &DataModelBase::DisplayName)
        .Property(u"Description", &DataModelBase::Description)
        .Property(u"IsModified", &DataModelBase::IsModified)
        .Property(u"Tag", &DataModelBase::Tag, &DataModelBase::SetTag);
    base::Describe<CategoryModel>(u"grids")
        .Property(u"DisplayName", &CategoryModel::DisplayName, &CategoryModel::SetDisplayName)
        .Property(u"Description", &CategoryModel::Description, &CategoryModel::SetDescription);
    // Value, ValueAsString and TypedText are set through the guarded setters, so an exception or a
    // read-only property does not trouble whoever sets them by name. StandardValuesAsStrings gives
    // the same collection as StandardTexts.
    base::Describe<PropertyModelBase>(u"grids")
        .Property(u"Category", &PropertyModelBase::Category)
        .Property(u"Target", &PropertyModelBase::Target)
        .Property(u"Value", &PropertyModelBase::Value, &PropertyModelBase::SetEditedValue)
        .Property(u"HasDifferentValues", &PropertyModelBase::HasDifferentValues)
        .Property(u"ValueAsString", &PropertyModelBase::ValueAsString, &PropertyModelBase::SetEditedText)
        .Property(u"IsReadOnly", &PropertyModelBase::IsReadOnly)
        .Property(u"IsHostReadOnly", &PropertyModelBase::IsHostReadOnly, &PropertyModelBase::SetIsHostReadOnly)
        .Property(u"IsValueReadOnly", &PropertyModelBase::IsValueReadOnly, &PropertyModelBase::SetIsValueReadOnly)
        .Property(u"IsEditable", &PropertyModelBase::IsEditable)
        .Property(u"IsTextEditable", &PropertyModelBase::IsTextEditable)
        .Property(u"TypedText", &PropertyModelBase::TypedText, &PropertyModelBase::SetTypedText)
        .Property(u"StandardTexts", &PropertyModelBase::StandardTexts)
        .Property(u"StandardValuesAsStrings", &PropertyModelBase::StandardTexts)
        .Property(u"ChosenText", &PropertyModelBase::ChosenText, &PropertyModelBase::SetChosenText)
        .Property(u"Swatch", &PropertyModelBase::Swatch)
        .Property(u"Error", &PropertyModelBase::Error)
        .Property(u"HasErrors", &PropertyModelBase::HasErrors)
        .Property(u"CanResetValue", &PropertyModelBase::CanResetValue)
        .Property(u"CanAddChild", &PropertyModelBase::CanAddChild)
        .Property(u"CanRemove", &PropertyModelBase::CanRemove);
    // For answers that need another form first: the type is given as a pointer, the standard
    // values as a new collection at each reading. Neither can be set.
    auto describe = [](std::u16string_view name, const Type& type, AnyValue (*read)(const PropertyModelBase&)) {
        auto get = [read](const Object& model) { return read(dynamic_cast<const PropertyModelBase&>(model)); };
        base::RegisterProperty(PropertyModelBase::StaticType(), {std::u16string(name), &type, get, nullptr});
    };
    describe(u"ValueType", base::TypeOf<const Type*>(), [](const auto& model) { return AnyValue(&model.ValueType()); });
    describe(u"StandardValues", Object::StaticType(),
             [](const auto& model) { return AnyValue(Make<base::ObservableCollection<AnyValue>>(model.StandardValues())); });
    // Registered with the class that has the getter, so categories answer for Children too, while
    // the commands belong to properties alone.
    DescribeLazily(u"Children", &DataModelBase::Children);
    DescribeLazily(u"AddChildCommand", &PropertyModelBase::AddChildCommand);
    DescribeLazily(u"RemoveCommand", &PropertyModelBase::RemoveCommand);
    DescribeLazily(u"ResetValueCommand", &PropertyModelBase::ResetValueCommand);
}

}  // namespace veltramond::grids
