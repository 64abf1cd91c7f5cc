#include "platform/register_types.h"
#include "platform/tests/markup_names.h"

TEST_MARKUP_NAMES(platform)
