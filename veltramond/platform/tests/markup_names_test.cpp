/*
 * Runs the markup name test for platform, with DependencyObject as its only root.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/platform/register_types.h"

TEST_MARKUP_NAMES(platform)
