/*
 * Expands the shared markup name test for the taskboard library.
 */
#include "platform/tests/markup_names.h"

#include "taskboard/register_types.h"

TEST_MARKUP_NAMES(taskboard)
