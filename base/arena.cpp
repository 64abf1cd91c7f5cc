#include "base/arena.h"

#include <algorithm>
#include <new>

namespace veltramond::base {

namespace {

constexpr size_t SmallestBlock = 1 << 12;
constexpr size_t LargestBlock = 1 << 18;

}  // namespace

Arena::~Arena() {
    for (; lastEnding; lastEnding = lastEnding->previous) lastEnding->destroy(lastEnding + 1);
    while (lastBlock) ::operator delete(std::exchange(lastBlock, lastBlock->previous));
}

void* Arena::AllocateInNewBlock(size_t bytes, size_t alignment) {
    // Blocks grow with the arena, so that small trees stay small and large ones take few blocks.
    size_t blockSize = std::max(std::clamp(size, SmallestBlock, LargestBlock), sizeof(Block) + bytes + alignment);
    lastBlock = new (::operator new(blockSize)) Block{lastBlock};
    size += blockSize;
    next = reinterpret_cast<uintptr_t>(lastBlock + 1);
    end = reinterpret_cast<uintptr_t>(lastBlock) + blockSize;
    return Allocate(bytes, alignment);
}

}  // namespace veltramond::base
