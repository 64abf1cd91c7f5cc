/*
 * Runs the shared markup name test for the editor library.
 */
#include "platform/tests/markup_names.h"

#include "editor/register_types.h"

TEST_MARKUP_NAMES(editor)
