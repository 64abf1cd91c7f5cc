/*
 * Runs the shared markup name tests for the ui library.
 */
#include "platform/tests/markup_names.h"

#include "ui/register_types.h"

TEST_MARKUP_NAMES(ui, "ValueConverter")
