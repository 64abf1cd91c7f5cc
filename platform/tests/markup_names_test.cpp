/*
 * Expands the shared markup name test for the platform library.
 */
#include "platform/tests/markup_names.h"

#include "platform/register_types.h"

TEST_MARKUP_NAMES(platform)
