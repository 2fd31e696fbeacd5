#include "support/memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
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
    constexpr int kUsualStep = 128 << 10;
    if (bytes < kWorthIt) return;
    ::mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());  // keep it, also for the next time
    ::mallopt(M_TOP_PAD, static_cast<int>(std::min<std::size_t>(bytes, 1 << 30)));
    auto* const before = static_cast<char*>(::sbrk(0));
    void* volatile more = std::malloc(::mallinfo2().keepcost + 1);  // than is left at the end of the heap
    std::free(more);
    useLargePages(before, static_cast<char*>(::sbrk(0)));
    ::mallopt(M_TOP_PAD, kUsualStep);
}

}  // namespace support
