#include "veltramond/base/arena.h"

#include <new>
#include <sys/mman.h>

namespace veltramond::base {

namespace {

// Blocks come from the system and return to it at once. A heap would keep them as long as anything stands behind them, and
// each change of a large text would leave the memory of another tree behind.
#ifdef __SANITIZE_ADDRESS__
// Leaks are sought in the heap only.
void* AllocateBlock(size_t size, size_t alignment) {
    return ::operator new(size, std::align_val_t(alignment));
}
void FreeBlock(void* block, size_t, size_t alignment) {
    ::operator delete(block, std::align_val_t(alignment));
}
#else
void* AllocateBlock(size_t size, size_t alignment) {
    void* mapping = mmap(nullptr, size + alignment, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (mapping == MAP_FAILED) throw std::bad_alloc();
    auto start = reinterpret_cast<uintptr_t>(mapping), end = start + size + alignment;
    uintptr_t block = (start + alignment - 1) & ~uintptr_t(alignment - 1);
    if (block > start) munmap(mapping, block - start);
    if (end > block + size) munmap(reinterpret_cast<void*>(block + size), end - block - size);
    return reinterpret_cast<void*>(block);
}
void FreeBlock(void* block, size_t size, size_t) {
    munmap(block, size);
}
#endif

constexpr size_t PageSize = 1 << 12;

}  // namespace

Arena::~Arena() {
    for (; lastEnding; lastEnding = lastEnding->previous) lastEnding->destroy(lastEnding + 1);
    while (lastBlock) {
        Block block = *lastBlock;
        FreeBlock(lastBlock, block.size, BlockSize);
        lastBlock = block.previous;
    }
}

void* Arena::AddBlock(size_t blockSize) {
    lastBlock = new (AllocateBlock(blockSize, BlockSize)) Block{this, lastBlock, blockSize};
    size += blockSize;
    return lastBlock + 1;
}

void* Arena::AllocateInNewBlock(size_t bytes, size_t alignment) {
    size_t neededSize = sizeof(Block) + bytes + alignment;
    if (neededSize > BlockSize) {
        // It has a block of its own, and the present one is filled further.
        auto start = reinterpret_cast<uintptr_t>(AddBlock((neededSize + PageSize - 1) & ~(PageSize - 1)));
        return reinterpret_cast<void*>((start + alignment - 1) & ~uintptr_t(alignment - 1));
    }
    next = reinterpret_cast<uintptr_t>(AddBlock(BlockSize));
    end = next - sizeof(Block) + BlockSize;
    return Allocate(bytes, alignment);
}

}  // namespace veltramond::base
