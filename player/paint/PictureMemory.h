#pragma once

#include <cstddef>

namespace dawn {

// Large pieces of memory, which pictures take and leave again in each frame. What is left is kept for the next ones,
// and new memory comes in huge pages: one that is touched for the first time costs more than to draw what it holds.
class PictureMemory {
public:
    static void* Take(size_t bytes);
    static void Leave(void* memory, size_t bytes);
};

// For the vectors that pictures are made of.
template <class T>
struct InPictureMemory {
    using value_type = T;
    T* allocate(size_t count) { return static_cast<T*>(PictureMemory::Take(count * sizeof(T))); }
    // Pixels that are only made room for may hold anything: to clear them would cost time.
    template <class U>
    void construct(U* place) noexcept {
        ::new (static_cast<void*>(place)) U;
    }
    template <class U, class... Values>
    void construct(U* place, Values&&... values) {
        ::new (static_cast<void*>(place)) U(std::forward<Values>(values)...);
    }
    void deallocate(T* memory, size_t count) { PictureMemory::Leave(memory, count * sizeof(T)); }
    bool operator==(const InPictureMemory&) const = default;
};

}  // namespace dawn
