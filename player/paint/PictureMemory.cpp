#include "player/paint/PictureMemory.h"

#include <sys/mman.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <new>
#include <set>
#include <thread>
#include <utility>

namespace dawn {

namespace {

constexpr size_t Smallest = 32 << 10, Page = 4 << 10, HugePage = 2 << 20;
constexpr size_t Block = 8 << 20;
constexpr size_t LeastLeft = 4 << 20, MostLeft = LeastLeft + Block;
// What nobody has needed for so long goes back to the system: one after the other, because each time all processors
// stop for a moment.
constexpr std::chrono::milliseconds Period{2000}, BetweenGifts{20};
#if __has_feature(address_sanitizer)
constexpr bool IsChecked = true;  // which only works with the usual memory
#else
constexpr bool IsChecked = false;
#endif

bool IsLarge(size_t bytes) { return bytes >= Smallest && !IsChecked; }

size_t RoundedUp(size_t bytes, size_t to) { return (bytes + to - 1) / to * to; }

// Huge pages, cut as needed and joined again: to get others from the system page by page may take longer than a frame.
// So a thread of its own gets them before they are needed, and gives back what has lain unused longest: also parts of a
// page, as a few pictures that stay would keep all that once was between them.
class Pieces {
public:
    // Never destroyed: pictures are still being drawn while the program ends.
    static Pieces& All() {
        static Pieces& all = *new Pieces;
        return all;
    }

    void* Take(size_t size) {
        std::unique_lock lock(mutex);
        auto smallest = bySize.lower_bound({size, nullptr});
        while (smallest == bySize.end()) {
            lock.unlock();
            const size_t more = std::max(Block, RoundedUp(size, HugePage));
            char* block = NewBlock(more);
            lock.lock();
            Add(block, more, ++now);
            smallest = bySize.lower_bound({size, nullptr});
        }
        const auto [room, piece] = *smallest;
        const uint64_t since = Remove(piece, room);
        if (room > size) Add(piece + size, room - size, since);
        leastLeft = std::min(leastLeft, left);
        if (left < LeastLeft) news.notify_one();
        return piece;
    }
    void Leave(void* piece, size_t size) {
        const std::lock_guard lock(mutex);
        Add(static_cast<char*>(piece), size, ++now);
    }

private:
    Pieces() {
        std::thread([this] { Work(); }).detach();
    }

    // Joined with what is left before and after it. All of it has been left since the last part was.
    void Add(char* piece, size_t size, uint64_t since) {
        const auto after = byPlace.find(piece + size);
        if (after != byPlace.end()) {
            const size_t more = after->second.size;
            since = std::max(since, Remove(piece + size, more));
            size += more;
        }
        const auto next = byPlace.lower_bound(piece);
        if (next != byPlace.begin()) {
            const auto [before, room] = *std::prev(next);
            if (before + room.size == piece) {
                since = std::max(since, Remove(before, room.size));
                piece = before;
                size += room.size;
            }
        }
        byPlace.emplace(piece, Room{size, since});
        bySize.emplace(size, piece);
        left += size;
    }
    // Takes a piece out of the lists. Gives since when it was there.
    uint64_t Remove(char* piece, size_t size) {
        const auto place = byPlace.find(piece);
        const uint64_t since = place->second.since;
        byPlace.erase(place);
        bySize.erase({size, piece});
        left -= size;
        return since;
    }

    static char* NewBlock(size_t size) {
        void* block =
            mmap(nullptr, size + HugePage, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (block == MAP_FAILED) throw std::bad_alloc();
        char *from = static_cast<char*>(block), *to = from + size + HugePage;
        char* first = FirstHugePage(from);
        if (first > from) munmap(from, static_cast<size_t>(first - from));
        if (first + size < to) munmap(first + size, static_cast<size_t>(to - first) - size);
        madvise(first, size, MADV_HUGEPAGE);
        return first;
    }
    static char* FirstHugePage(char* from) {
        return from + (HugePage - reinterpret_cast<uintptr_t>(from) % HugePage) % HugePage;
    }

    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            if (left < LeastLeft) {
                lock.unlock();
                char* block = NewBlock(Block);
                for (size_t at = 0; at < Block; at += Page) block[at] = 0;
                lock.lock();
                Add(block, Block, ++now);
            } else if (news.wait_for(lock, Period) == std::cv_status::timeout) {
                while (leastLeft > MostLeft) GiveBack(lock);
                leastLeft = left;
            }
        }
    }
    // The largest piece comes last: the next large picture needs it.
    void GiveBack(std::unique_lock<std::mutex>& lock) {
        char* const largest = bySize.rbegin()->second;
        const auto oldest = std::ranges::min_element(byPlace, {}, [largest](const auto& place) {
            return std::pair(place.first == largest, place.second.since);
        });
        const auto [piece, room] = *oldest;
        const size_t gift =
            std::min({room.size, leastLeft - MostLeft, static_cast<size_t>(FirstHugePage(piece + 1) - piece)});
        Remove(piece, room.size);
        if (room.size > gift) Add(piece + gift, room.size - gift, room.since);
        leastLeft -= gift;
        lock.unlock();
        munmap(piece, gift);
        std::this_thread::sleep_for(BetweenGifts);
        lock.lock();
    }

    struct Room {
        size_t size;
        uint64_t since;
    };
    std::mutex mutex;
    std::condition_variable news;  // there is little left
    std::map<char*, Room> byPlace;
    std::set<std::pair<size_t, char*>> bySize;
    size_t left = 0, leastLeft = 0;  // in this period
    uint64_t now = 0;                // counts what was left
};

}  // namespace

void* PictureMemory::Take(size_t bytes) {
    return IsLarge(bytes) ? Pieces::All().Take(RoundedUp(bytes, Page)) : ::operator new(bytes);
}

void PictureMemory::Leave(void* memory, size_t bytes) {
    if (IsLarge(bytes)) Pieces::All().Leave(memory, RoundedUp(bytes, Page));
    else ::operator delete(memory);
}

}  // namespace dawn
