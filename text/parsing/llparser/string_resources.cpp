#include "text/parsing/llparser/string_resources.h"

namespace veltramond::text::parsing {

namespace {

constexpr base::StringEntry Entries[] = {
#define STRING(name, text) {u"" #name, text},
    PARSING_STRINGS(STRING)
#undef STRING
};

std::u16string_view KeyOf(SRName name) {
    return Entries[static_cast<int>(name)].key;
}

}  // namespace

base::StringTable& SR::Table() {
    static base::StringTable table(Entries);
    return table;
}

std::u16string SR::GetString(SRName name) {
    return Table().GetString(KeyOf(name));
}

std::u16string SR::GetString(SRName name, std::initializer_list<std::u16string_view> arguments) {
    return Table().GetString(KeyOf(name), arguments);
}

}  // namespace veltramond::text::parsing
