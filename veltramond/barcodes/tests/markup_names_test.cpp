#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/barcodes/register_types.h"

TEST_MARKUP_NAMES(barcodes)
