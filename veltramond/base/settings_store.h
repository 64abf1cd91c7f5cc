#pragma once

#include "veltramond/base/value.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {

struct NamedValue;
/// Several values that belong together and are replaced together.
using CompositeValue = std::vector<NamedValue>;

struct NamedValue {
    std::u16string name;
    /// A bool, a number (int32_t, int64_t, double), a text, or a CompositeValue.
    Value value;

    bool operator==(const NamedValue&) const = default;
};

/// Named values, and further containers, in the order in which they were first written.
class SettingsContainer {
public:
    explicit SettingsContainer(std::u16string name) : name(std::move(name)) {}
    SettingsContainer(const SettingsContainer&) = delete;

    const std::u16string& Name() const { return name; }

    const std::vector<NamedValue>& Values() const { return values; }
    /// Null when there is none.
    Value Find(std::u16string_view key) const;
    /// The value if it is there and has this type, else the other one.
    template <class T>
    T Get(std::u16string_view key, T otherwise) const {
        Value value = Find(key);
        return value.Is<T>() && !value.IsNull() ? value.As<T>() : otherwise;
    }
    void Set(std::u16string_view key, Value value);
    void Remove(std::u16string_view key);

    const std::vector<std::unique_ptr<SettingsContainer>>& Containers() const { return containers; }
    /// Null when there is none.
    SettingsContainer* FindContainer(std::u16string_view containerName) const;
    /// Makes it when there is none.
    SettingsContainer& Container(std::u16string_view containerName);
    void RemoveContainer(std::u16string_view containerName);
    /// Values and containers.
    void Clear();

private:
    std::u16string name;
    std::vector<NamedValue> values;
    std::vector<std::unique_ptr<SettingsContainer>> containers;
};

/// What a program remembers from one run to the next, in one file. The file is replaced as a whole, so it always holds
/// either the old state or the new one.
class SettingsStore {
public:
    /// Reads the file if there is one. One that cannot be understood is kept under another name, and the store begins empty.
    explicit SettingsStore(std::filesystem::path file);

    SettingsContainer& Root() { return root; }
    const SettingsContainer& Root() const { return root; }
    /// What was wrong with the file, for the user; empty when nothing was.
    const std::u16string& Problem() const { return problem; }

    /// Takes over what others have written into the file since it was read or written, apart from what has changed here as
    /// well. Answers whether there was anything.
    bool TakeOthersChanges();
    /// Writes the file when something has changed since it was read or written. An InputOutputException when that fails.
    void Save();

    // The same for who must not wait for the disk: other threads read and write the file, and this one is told.
    struct Present {
        bool isThere = false;
        /// None when the file cannot be read.
        std::optional<std::string> text;
    };
    static Present Read(const std::filesystem::path& file);
    bool TakeOthersChanges(Present present);
    struct Writing {
        std::filesystem::path file;
        std::string text;
        bool isFileBroken;

        void Run() const;
    };
    /// None when nothing has changed.
    std::optional<Writing> BeginSave();
    void EndSave(Writing writing) { written = std::move(writing.text); }
    const std::filesystem::path& File() const { return file; }

private:
    std::filesystem::path file;
    std::string written;
    /// Others have written something into it that cannot be understood: the next save keeps that under another name.
    bool isFileBroken = false;
    SettingsContainer root{u""};
    std::u16string problem;
};

}  // namespace veltramond::base

VALUE_TYPE(veltramond::base::CompositeValue, u"CompositeValue")
