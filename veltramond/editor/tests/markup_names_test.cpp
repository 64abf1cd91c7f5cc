/*
 * Expands the shared markup name test for the editor module.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/editor/register_types.h"

TEST_MARKUP_NAMES(editor)
