#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <type_traits>
#include <utility>

namespace veltramond::base {

/// Memory for many objects that end together, such as the nodes of a tree: they may point at each other freely, and
/// releasing them never recurses. Only objects that have something to free cost time when the arena ends.
class Arena {
public:
    Arena() = default;
    Arena(const Arena&) = delete;
    Arena& operator=(const Arena&) = delete;
    ~Arena();

    template <class T, class... Arguments>
    T& Make(Arguments&&... arguments) {
        if constexpr (std::is_trivially_destructible_v<T>) {
            return *new (Allocate(sizeof(T), alignof(T))) T(std::forward<Arguments>(arguments)...);
        } else {
            static_assert(alignof(T) <= sizeof(Ending) && sizeof(Ending) % alignof(T) == 0);
            constexpr size_t alignment = alignof(T) > alignof(Ending) ? alignof(T) : alignof(Ending);
            auto* ending = static_cast<Ending*>(Allocate(sizeof(Ending) + sizeof(T), alignment));
            T& object = *new (ending + 1) T(std::forward<Arguments>(arguments)...);
            lastEnding = new (ending) Ending{lastEnding, [](void* memory) { std::destroy_at(static_cast<T*>(memory)); }};
            return object;
        }
    }

    void* Allocate(size_t size, size_t alignment) {
        auto start = (next + alignment - 1) & ~uintptr_t(alignment - 1);
        if (start + size > end) return AllocateInNewBlock(size, alignment);
        next = start + size;
        return reinterpret_cast<void*>(start);
    }

    /// Makes the piece of memory that was allocated last, and that ends there, so much longer. Answers false when something
    /// came after it.
    bool Extend(void* pieceEnd, size_t bytes) {
        if (reinterpret_cast<uintptr_t>(pieceEnd) != next || next + bytes > end) return false;
        next += bytes;
        return true;
    }

    /// The arena that an object was made in.
    static Arena& Of(const void* object) {
        return *reinterpret_cast<const Block*>(reinterpret_cast<uintptr_t>(object) & ~uintptr_t(BlockSize - 1))->arena;
    }

    /// The memory taken from the system, of which only what was used counts there.
    size_t Size() const { return size; }

private:
    /// Blocks begin at multiples of their size, so that each object finds its own.
    static constexpr size_t BlockSize = 1 << 20;
    struct Block {
        Arena* arena;
        Block* previous;
        size_t size;
    };
    /// Stands before each object that has a destructor to run.
    struct Ending {
        Ending* previous;
        void (*destroy)(void*);
    };

    void* AllocateInNewBlock(size_t size, size_t alignment);
    void* AddBlock(size_t blockSize);

    uintptr_t next = 0;
    uintptr_t end = 0;
    Block* lastBlock = nullptr;
    Ending* lastEnding = nullptr;
    size_t size = 0;
};

}  // namespace veltramond::base
