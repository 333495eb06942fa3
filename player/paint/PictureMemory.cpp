#include "player/paint/PictureMemory.h"

#include <sys/mman.h>

#include <algorithm>
#include <bit>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <new>
#include <thread>
#include <utility>

#include "engine/workers/Workers.h"

namespace dawn {

namespace {

constexpr size_t Smallest = 32 << 10, Block = 4 << 20;
constexpr size_t Own = 2 << 20;  // from this size on each piece has memory of its own
// So much may be left unused, then the system gets the oldest back: one after the other, because each time all
// processors stop for a moment. Large ones, such as a picture of the window, it gets when nobody has needed them for a
// while.
using Clock = std::chrono::steady_clock;
constexpr size_t MostLeft = 8 << 20;
constexpr std::chrono::milliseconds BetweenGifts{20}, LargeWait{2000};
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

// To give memory back to the system may take longer than a frame, so a thread of its own does it.
class Pieces {
public:
    // Never destroyed: pictures are still being drawn while the program ends.
    static Pieces& All() {
        static Pieces& all = *new Pieces;
        return all;
    }

    void* Take(size_t size) {
        void* piece;
        {
            const std::lock_guard lock(mutex);
            piece = size < Own ? FilledSmall(size) : FilledLarge(size);
            if (piece) return piece;
            piece = size < Own ? EmptySmall(size) : NewBlock(size);
        }
        GetPages(piece, size);
        return piece;
    }
    void Leave(void* piece, size_t size) {
        const std::lock_guard lock(mutex);
        if (size < Own) {
            leftOnes[size].filled.push_back(piece);
            filledBytes += size;
        } else {
            largeOnes.push_back({piece, size, Clock::now()});
        }
        if (isIdle && GiftIsDueAt() != Never) news.notify_one();
    }

private:
    struct Left {
        std::deque<void*> filled, empty;  // the system has the memory of the empty ones back
    };
    struct Large {
        void* place;
        size_t size;
        Clock::time_point left;
    };
    static constexpr Clock::time_point Never = Clock::time_point::max();

    Pieces() {
        std::thread([this] { Work(); }).detach();
    }

    static void* Last(std::deque<void*>& pieces) {
        void* piece = pieces.back();
        pieces.pop_back();
        return piece;
    }

    void* FilledSmall(size_t size) {
        Left& left = leftOnes[size];
        if (left.filled.empty()) return nullptr;
        filledBytes -= size;
        return Last(left.filled);
    }
    void* EmptySmall(size_t size) {
        Left& left = leftOnes[size];
        if (!left.empty.empty()) return Last(left.empty);
        if (size > room) next = NewBlock(room = Block);
        room -= size;
        return std::exchange(next, next + size);
    }
    void* FilledLarge(size_t size) {
        const auto left = std::ranges::find(largeOnes, size, &Large::size);
        if (left == largeOnes.end()) return nullptr;
        void* piece = left->place;
        largeOnes.erase(left);
        return piece;
    }

    static char* NewBlock(size_t size) {
        void* block = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (block == MAP_FAILED) throw std::bad_alloc();
        return static_cast<char*>(block);
    }

    Clock::time_point GiftIsDueAt() const {
        if (filledBytes > MostLeft) return lastGift + BetweenGifts;
        return largeOnes.empty() ? Never : std::max(lastGift + BetweenGifts, largeOnes.front().left + LargeWait);
    }

    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            const Clock::time_point due = GiftIsDueAt();
            if (due == Never) {
                isIdle = true;
                news.wait(lock);
                isIdle = false;
            } else if (Clock::now() < due) {
                news.wait_until(lock, due);
            } else {
                lastGift = Clock::now();
                if (filledBytes > MostLeft) GiveBackSmall(lock);
                else GiveBackLarge(lock);
            }
        }
    }
    void GiveBackLarge(std::unique_lock<std::mutex>& lock) {
        const Large oldest = largeOnes.front();
        largeOnes.pop_front();
        lock.unlock();
        munmap(oldest.place, oldest.size);
        lock.lock();
    }
    // Of the size that has most of it.
    void GiveBackSmall(std::unique_lock<std::mutex>& lock) {
        auto& [size, left] = *std::ranges::max_element(
            leftOnes, {}, [](const auto& entry) { return entry.first * entry.second.filled.size(); });
        void* oldest = left.filled.front();
        left.filled.pop_front();
        filledBytes -= size;
        lock.unlock();
        madvise(oldest, size, MADV_DONTNEED);
        lock.lock();
        left.empty.push_back(oldest);
    }

    std::mutex mutex;
    std::condition_variable news;  // for that thread
    std::map<size_t, Left> leftOnes;
    size_t filledBytes = 0;       // of them
    std::deque<Large> largeOnes;  // left ones, the oldest first
    Clock::time_point lastGift;
    bool isIdle = false;  // it
    char* next = nullptr;
    size_t room = 0;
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
