#pragma once

#include "veltramond/base/string_table.h"

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

namespace veltramond::base {

/// Looks up the texts of one library. Each library lists its texts once, in its header:
///
///     #define GRIDS_STRINGS(STRING) STRING(UICommandExpand, u"Expand") STRING(ExNoColumn, u"There is no column {0}.")
///     DECLARE_STRINGS(GRIDS_STRINGS)
///
/// in its own namespace. That makes its `SRName` and its `SR`: `SR::GetString(SRName::ExNoColumn, {name})`.
template <class SRName>
class SRBase {
public:
    static std::u16string GetString(SRName name) { return Table().GetString(KeyOf(name)); }
    /// The text with {0}, {1}, ... replaced by the arguments.
    static std::u16string GetString(SRName name, std::initializer_list<std::u16string_view> arguments) {
        return Table().GetString(KeyOf(name), arguments);
    }

    /// The texts by the names of their keys, for programs that replace some of them.
    static StringTable& Table() {
        static StringTable table(EntriesOf(SRName()));
        return table;
    }

private:
    static std::u16string_view KeyOf(SRName name) { return EntriesOf(name)[static_cast<size_t>(name)].key; }
};

#define DECLARE_STRINGS(LIST)                                                                 \
    enum class SRName { LIST(NAME_OF_STRING) };                                               \
    /* Of the whole library, whichever name asks. */                                          \
    inline std::span<const ::veltramond::base::StringEntry> EntriesOf(SRName) {               \
        static constexpr ::veltramond::base::StringEntry entries[] = {LIST(ENTRY_OF_STRING)}; \
        return entries;                                                                       \
    }                                                                                         \
    using SR = ::veltramond::base::SRBase<SRName>;

#define NAME_OF_STRING(name, text) name,
#define ENTRY_OF_STRING(name, text) {u"" #name, text},

}  // namespace veltramond::base
