#include "support/memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <limits>

namespace support {

namespace {

constexpr std::size_t kWorthIt = 4 << 20;

void useLargePages(char* begin, const char* end) {
    const auto page = static_cast<std::uintptr_t>(::sysconf(_SC_PAGESIZE));
    begin += (page - reinterpret_cast<std::uintptr_t>(begin) % page) % page;
    if (begin < end) ::madvise(begin, static_cast<std::size_t>(end - begin), MADV_HUGEPAGE);  // it may refuse
}

}  // namespace

void reserveLarge(std::string& text, std::size_t size) {
    text.reserve(size);
    if (size >= kWorthIt) useLargePages(text.data(), text.data() + size);
}

void prepareHeap(std::size_t bytes) {
    constexpr int kLargestInHeap = 32 << 20, kUsualMappings = 65536;
    if (bytes < kWorthIt) return;
    ::mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());  // keep it, also for the next time
    // The allocator comes to this threshold by itself, but not once it was told anything.
    ::mallopt(M_MMAP_THRESHOLD, kLargestInHeap);
    ::mallopt(M_MMAP_MAX, 0);
    auto* const before = static_cast<char*>(::sbrk(0));
    void* volatile whole = std::malloc(bytes);  // lengthens the heap, unless it has such a gap
    std::free(whole);
    useLargePages(before, static_cast<char*>(::sbrk(0)));
    ::mallopt(M_MMAP_MAX, kUsualMappings);
}

}  // namespace support
