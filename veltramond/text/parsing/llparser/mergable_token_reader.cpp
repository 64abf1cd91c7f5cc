/*
 * Passes Push and Pop to the base reader first, then the coordinator, so both nest alike.
 */
#include "veltramond/text/parsing/llparser/mergable_token_reader.h"

namespace veltramond::text::parsing {

void MergableTokenReader::Push() {
    TokenReaderBase::Push();
    coordinator.Push();
}

void MergableTokenReader::Pop() {
    TokenReaderBase::Pop();
    coordinator.Pop();
}

}  // namespace veltramond::text::parsing
