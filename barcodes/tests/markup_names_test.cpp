/*
 * Runs the shared markup-names test of the platform on the barcodes library.
 */
#include "platform/tests/markup_names.h"

#include "barcodes/register_types.h"

TEST_MARKUP_NAMES(barcodes)
