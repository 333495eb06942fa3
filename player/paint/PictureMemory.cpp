#include "player/paint/PictureMemory.h"

#include <sys/mman.h>

#include <algorithm>
#include <bit>
#include <chrono>
#include <deque>
#include <future>
#include <map>
#include <mutex>
#include <new>
#include <utility>
#include <vector>

namespace dawn {

namespace {

constexpr size_t Smallest = 32 << 10, HugePage = 2 << 20, Block = 8 << 20;
// From this size on each piece has memory of its own. So much of it may be left unused, then the system gets the oldest
// back.
constexpr size_t Own = 2 << 20, MostLeft = 16 << 20;
#if __has_feature(address_sanitizer)
constexpr bool IsChecked = true;  // which only works with the usual memory
#else
constexpr bool IsChecked = false;
#endif

bool IsLarge(size_t bytes) { return bytes >= Smallest && !IsChecked; }

// Few sizes, so that pieces fit again: four from one power of two to the next.
size_t Rounded(size_t bytes) {
    const size_t step = std::bit_floor(bytes) / 4;
    return (bytes + step - 1) / step * step;
}

class Pieces {
public:
    // Never destroyed: pictures are still being drawn while the program ends.
    static Pieces& All() {
        static Pieces& all = *new Pieces;
        return all;
    }

    void* Take(size_t size) {
        const std::lock_guard lock(mutex);
        if (size >= Own) return TakeLarge(size);
        if (std::vector<Left>& left = leftOnes[size]; !left.empty()) {
            const Left last = left.back();
            left.pop_back();
            if (last.isFilled) filledBytes -= size;
            return last.piece;
        }
        if (size > room) Begin();
        room -= size;
        return std::exchange(next, next + size);
    }
    void Leave(void* piece, size_t size) {
        std::vector<Large> tooMany;
        {
            const std::lock_guard lock(mutex);
            if (size < Own) {
                const bool staysFilled = filledBytes + size <= MostLeft;
                if (staysFilled) filledBytes += size;
                else madvise(piece, size, MADV_DONTNEED);
                return leftOnes[size].push_back({piece, staysFilled});
            }
            largeOnes.push_back({piece, size});
            largeBytes += size;
            while (largeBytes > MostLeft) {
                tooMany.push_back(largeOnes.front());
                largeBytes -= largeOnes.front().size;
                largeOnes.pop_front();
            }
        }
        for (const Large& one : tooMany) munmap(one.place, one.size);
    }

private:
    struct Left {
        void* piece;
        bool isFilled;  // else the system has its memory back
    };
    struct Large {
        void* place;
        size_t size;
    };

    void* TakeLarge(size_t size) {
        const auto left = std::ranges::find(largeOnes, size, &Large::size);
        if (left == largeOnes.end()) return NewBlock(size);
        void* piece = left->place;
        largeBytes -= size;
        largeOnes.erase(left);
        return piece;
    }

    static char* NewBlock(size_t size) {
        void* block =
            mmap(nullptr, size + HugePage, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (block == MAP_FAILED) throw std::bad_alloc();
        char *from = static_cast<char*>(block), *to = from + size + HugePage;
        char* first =
            reinterpret_cast<char*>((reinterpret_cast<uintptr_t>(block) + HugePage - 1) / HugePage * HugePage);
        if (first > from) munmap(from, static_cast<size_t>(first - from));
        if (first + size < to) munmap(first + size, static_cast<size_t>(to - first) - size);
        madvise(first, size, MADV_HUGEPAGE);
        return first;
    }
    void Begin() {
        room = Block;
        const bool isReady =
            following.valid() && following.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        next = isReady ? following.get() : NewBlock(room);
        if (following.valid()) return;
        following = std::async(std::launch::async, [] {
            char* block = NewBlock(Block);
            for (size_t at = 0; at < Block; at += 4096) block[at] = 0;
            return block;
        });
    }

    std::mutex mutex;
    std::map<size_t, std::vector<Left>> leftOnes;
    size_t filledBytes = 0;       // of them
    std::deque<Large> largeOnes;  // left ones, the oldest first
    size_t largeBytes = 0;
    char* next = nullptr;
    size_t room = 0;
    std::future<char*> following;  // touched beside the game, by a thread of its own: whoever draws may need it
};

}  // namespace

void* PictureMemory::Take(size_t bytes) {
    return IsLarge(bytes) ? Pieces::All().Take(Rounded(bytes)) : ::operator new(bytes);
}

void PictureMemory::Leave(void* memory, size_t bytes) {
    if (IsLarge(bytes)) Pieces::All().Leave(memory, Rounded(bytes));
    else ::operator delete(memory);
}

}  // namespace dawn
