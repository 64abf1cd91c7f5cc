/*
 * Holds settings as a tree of named values in memory and keeps it in step with an XML file that
 * others may change too. The text last read or written stays in `written`; it shows whether a save
 * is needed and is the common base when the changes of others are merged into the tree. A save has
 * three steps: BeginSave makes the text, Run puts it on the disk, and EndSave records it as the
 * new base. Read and Run touch nothing of the store, so they can work on another thread while the
 * rest stays on one.
 */
#include "veltramond/base/settings_store.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/xml_element.h"
#include "veltramond/base/xml_writer.h"

#include <algorithm>
#include <system_error>
#include <utility>

namespace veltramond::base {

// --- Containers

Value SettingsContainer::Find(std::u16string_view key) const {
    auto place = std::ranges::find(values, key, &NamedValue::name);
    return place == values.end() ? Value() : place->value;
}

// Overwriting keeps the value's place and a new key goes to the end, so the order in the file
// stays steady from save to save.
void SettingsContainer::Set(std::u16string_view key, Value value) {
    auto place = std::ranges::find(values, key, &NamedValue::name);
    if (place == values.end()) {
        values.push_back({std::u16string(key), std::move(value)});
    } else {
        place->value = std::move(value);
    }
}

void SettingsContainer::Remove(std::u16string_view key) {
    std::erase_if(values, [&](const NamedValue& item) { return item.name == key; });
}

SettingsContainer* SettingsContainer::FindContainer(std::u16string_view containerName) const {
    auto place =
        std::ranges::find(containers, containerName, [](const auto& item) { return std::u16string_view(item->name); });
    return place == containers.end() ? nullptr : place->get();
}

SettingsContainer& SettingsContainer::Container(std::u16string_view containerName) {
    if (auto* existing = FindContainer(containerName)) return *existing;
    // Containers are held by pointer, so a reference handed out earlier survives when the list
    // grows; it ends with RemoveContainer or Clear.
    return *containers.emplace_back(std::make_unique<SettingsContainer>(std::u16string(containerName)));
}

void SettingsContainer::RemoveContainer(std::u16string_view containerName) {
    std::erase_if(containers, [&](const auto& item) { return item->name == containerName; });
}

void SettingsContainer::Clear() {
    values.clear();
    containers.clear();
}

// --- The file

namespace {

const Culture& Invariant() {
    return Culture::Invariant();
}

/// XML has no place for control characters and for halves of pairs, but somebody may have searched for one.
std::u16string Escape(std::u16string_view text) {
    std::u16string result;
    for (size_t i = 0; i < text.size(); ++i) {
        char16_t unit = text[i];
        // A high half directly followed by a low half is one valid character and passes unchanged.
        // A half on its own is escaped, so 0xD800 alone becomes \D800. The backslash is escaped as
        // well, as \005C, or Unescape would take it for the start of a code.
        bool isPair =
            unit >= 0xD800 && unit < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000;
        if (isPair) {
            result += unit;
            result += text[++i];
        } else if (unit == u'\\' || unit < 0x20 || (unit >= 0xD800 && unit < 0xE000) || unit >= 0xFFFE) {
            result += u'\\';
            result += FormatNumber(static_cast<int32_t>(unit), u"X4", Invariant());
        } else {
            result += unit;
        }
    }
    return result;
}

std::u16string Unescape(std::u16string_view text) {
    std::u16string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != u'\\') {
            result += text[i];
            continue;
        }
        auto unit = ParseInteger<int32_t>(text.substr(i + 1, 4), NumberStyles::Hexadecimal, Invariant());
        // The length is checked too, because substr shortens at the end of the text: in "\41" it
        // yields "41", which parses, but only 3 characters are left where 5 are needed.
        if (!unit || text.size() - i < 5) throw FormatException(u"A \\ is followed by four hexadecimal digits.");
        result += static_cast<char16_t>(*unit);
        i += 4;
    }
    return result;
}

// A null value writes nothing, which reads back as absent. A composite calls this again for its
// parts, so composites may be nested. A type without a branch here throws while the text is still
// in memory, before the file is touched.
void Write(XmlWriter& writer, const NamedValue& item) {
    const Value& value = item.value;
    auto write = [&](std::u16string_view type, std::u16string_view text) {
        writer.StartElement({u"", std::u16string(type)});
        writer.WriteAttribute(u"Name", Escape(item.name));
        writer.WriteAttribute(u"Value", text);
        writer.EndElement();
    };
    if (const auto* parts = value.TryGet<CompositeValue>()) {
        writer.StartElement({u"", u"Composite"});
        writer.WriteAttribute(u"Name", Escape(item.name));
        for (const auto& part : *parts) Write(writer, part);
        writer.EndElement();
    } else if (const auto* text = value.TryGet<std::u16string>()) {
        write(u"Text", Escape(*text));
    } else if (const auto* flag = value.TryGet<bool>()) {
        write(u"Boolean", *flag ? u"true" : u"false");
    } else if (const auto* small = value.TryGet<int32_t>()) {
        write(u"Int32", FormatNumber(*small, u"", Invariant()));
    } else if (const auto* large = value.TryGet<int64_t>()) {
        write(u"Int64", FormatNumber(*large, u"", Invariant()));
    } else if (const auto* real = value.TryGet<double>()) {
        write(u"Double", FormatNumber(*real, u"R", Invariant()));
    } else if (!value.IsNull()) {
        throw ArgumentException(u"value", u"A setting cannot hold a " + std::u16string(value.Type()->Name()) + u".");
    }
}

void Write(XmlWriter& writer, const SettingsContainer& container) {
    for (const auto& item : container.Values()) Write(writer, item);
    for (const auto& inner : container.Containers()) {
        writer.StartElement({u"", u"Container"});
        writer.WriteAttribute(u"Name", Escape(inner->Name()));
        Write(writer, *inner);
        writer.EndElement();
    }
}

std::u16string NameOf(const XmlElement& element) {
    return Unescape(element.Attribute(u"Name").value_or(u""));
}

// An unknown element or a number that does not parse gives null instead of an exception, so one
// bad entry does not cost the user the others. Only broken XML or a bad escape makes the whole
// read fail.
Value ReadValue(const XmlElement& element) {
    const std::u16string& type = element.name.localName;
    std::u16string text = element.Attribute(u"Value").value_or(u"");
    Value value;
    if (type == u"Composite") {
        CompositeValue parts;
        for (const auto& part : element.children) parts.push_back({NameOf(part), ReadValue(part)});
        value = std::move(parts);
    } else if (type == u"Text") {
        value = Unescape(text);
    } else if (type == u"Boolean") {
        value = text == u"true";
    } else if (type == u"Int32") {
        if (auto number = ParseInteger<int32_t>(text, NumberStyles::Integer, Invariant())) value = *number;
    } else if (type == u"Int64") {
        if (auto number = ParseInteger<int64_t>(text, NumberStyles::Integer, Invariant())) value = *number;
    } else if (type == u"Double") {
        if (auto number = ParseDouble(text, NumberStyles::Float, Invariant())) value = *number;
    }
    return value;
}

// When a name occurs twice, containers are merged and the later value replaces the earlier one.
void ReadInto(SettingsContainer& container, const XmlElement& element) {
    for (const auto& child : element.children) {
        if (child.name.localName == u"Container") {
            ReadInto(container.Container(NameOf(child)), child);
        } else if (Value value = ReadValue(child); !value.IsNull()) {
            container.Set(NameOf(child), std::move(value));
        }
    }
}

}  // namespace

// Moves the file aside by adding to its full name, so "a.xml" becomes "a.xml.broken". An earlier
// file of that name is replaced. The error code keeps a failed rename from throwing.
static void KeepBroken(const std::filesystem::path& file) {
    std::error_code error;
    for (const char* ending : {".broken", ".broken2"}) {
        auto kept = file;
        kept += ending;
        std::filesystem::rename(file, kept, error);
        if (!error) return;  // else a folder of that name is in the way
    }
}

// The path is made absolute at once, so a later change of the working directory does not lead to
// another file.
SettingsStore::SettingsStore(std::filesystem::path givenFile) : file(std::filesystem::absolute(givenFile)) {
    std::error_code error;
    if (!std::filesystem::exists(file, error)) return;
    try {
        written = ReadFile(file);
        ReadInto(root, XmlElement::Read(written, FromPath(file)));
    } catch (const Exception& exception) {
        // Reading may have filled part of the tree before it failed. With `written` empty as well,
        // the next BeginSave finds a difference even if nobody sets a value, since its text has at
        // least the declaration.
        root.Clear();
        written.clear();
        KeepBroken(file);
        problem = exception.Message();
    }
}

/// What differs between two states of a container goes into another one that has not changed it itself.
static void TakeChanges(SettingsContainer& into, const SettingsContainer& before, const SettingsContainer& after) {
    // A value that others removed goes here only if ours still equals the former one.
    for (const auto& [name, formerValue] : before.Values()) {
        if (after.Find(name).IsNull() && into.Find(name) == formerValue) into.Remove(name);
    }
    for (const auto& [name, value] : after.Values()) {
        Value formerValue = before.Find(name);
        // With 1 before and 2 in the file, our 1 becomes 2, but our own 3 stays. For a key that is
        // new in the file, the former value is null, so it is added only where we have none.
        if (value != formerValue && into.Find(name) == formerValue) into.Set(name, value);
    }
    static const SettingsContainer none(u"");
    for (const auto& former : before.Containers()) {
        auto* ours = into.FindContainer(former->Name());
        if (!ours || after.FindContainer(former->Name())) continue;
        // Others removed this container. Comparing with an empty one removes the values we left
        // alone; the container itself goes only if nothing of ours remains in it.
        TakeChanges(*ours, *former, none);
        if (ours->Values().empty() && ours->Containers().empty()) into.RemoveContainer(former->Name());
    }
    for (const auto& present : after.Containers()) {
        const auto* former = before.FindContainer(present->Name());
        // A container that we removed stays removed, even if others changed something inside it.
        // One that is new in the file has no former state and is merged against an empty one.
        bool isRemovedHere = former && !into.FindContainer(present->Name());
        if (!isRemovedHere) TakeChanges(into.Container(present->Name()), former ? *former : none, *present);
    }
}

SettingsStore::Present SettingsStore::Read(const std::filesystem::path& file) {
    std::error_code error;
    if (!std::filesystem::exists(file, error)) return {};
    try {
        return {true, ReadFile(file)};
    } catch (const InputOutputException&) {
        return {true, std::nullopt};
    }
}

bool SettingsStore::TakeOthersChanges() {
    return TakeOthersChanges(Read(file));
}

// Both texts are parsed into containers of their own before the merge begins, so a text that
// cannot be parsed leaves the tree as it was.
bool SettingsStore::TakeOthersChanges(Present present) {
    if (!present.isThere) return false;
    isFileBroken = !present.text;
    if (isFileBroken || *present.text == written) return false;
    try {
        SettingsContainer before(u"");
        SettingsContainer after(u"");
        ReadInto(after, XmlElement::Read(*present.text, FromPath(file)));
        // Without an earlier text the base is empty: everything in the file counts as new, and
        // where both sides have a value, ours wins.
        if (!written.empty()) ReadInto(before, XmlElement::Read(written, FromPath(file)));
        TakeChanges(root, before, after);
        // Their text becomes the new base even where our values won. BeginSave then sees the
        // difference and writes ours.
        written = std::move(*present.text);
        return true;
    } catch (const Exception&) {
        isFileBroken = true;  // somebody may be in the middle of writing it by hand
        return false;
    }
}

void SettingsStore::Save() {
    auto writing = BeginSave();
    if (!writing) return;
    // If this throws, EndSave is not reached and `written` keeps the old text, so the next Save
    // tries again.
    writing->Run();
    EndSave(std::move(*writing));
}

std::optional<SettingsStore::Writing> SettingsStore::BeginSave() {
    std::string text;
    XmlWriter writer(text);
    writer.WriteDeclaration();
    writer.StartElement({u"", u"Settings"});
    Write(writer, root);
    writer.EndElement();
    // Compares whole texts, so a file with the same values but another layout is written anew.
    if (text == written && !isFileBroken) return std::nullopt;
    // The flag moves into the Writing, so a later save does not put a good file aside.
    return Writing{file, std::move(text), std::exchange(isFileBroken, false)};
}

void SettingsStore::Writing::Run() const {
    DiskWork work(file);
    // Must come before the write, which would otherwise replace what others put there.
    if (isFileBroken) KeepBroken(file);
    std::filesystem::create_directories(file.parent_path());
    WriteFileSafely(file, text);
}

}  // namespace veltramond::base
