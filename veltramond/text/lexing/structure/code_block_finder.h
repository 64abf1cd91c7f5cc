#pragma once

#include "veltramond/text/parsing/code_block_finder.h"
