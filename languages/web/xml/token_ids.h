#pragma once

#include <cstdint>

namespace veltramond::languages::xml {

/// Those tokens of xml.langdef that the services ask about.
namespace XmlTokenId {
enum : int32_t {
    Whitespace = 12003,
    StartTagText = 12006,
    StartTagStartDelimiter = 12007,
    StartTagEndDelimiter = 12008,
    StartTagName = 12009,
    EndTagText = 12015,
    EndTagStartDelimiter = 12016,
};
}

}  // namespace veltramond::languages::xml
