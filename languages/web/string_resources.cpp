#include "languages/web/string_resources.h"

namespace veltramond::languages {

DEFINE_STRINGS(WEB_STRINGS)

}  // namespace veltramond::languages
