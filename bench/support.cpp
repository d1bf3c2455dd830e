/*
 * Opens the window that the benchmarks share and counts allocations, draw calls and opened files,
 * those of the libraries included. It does so by defining operator new, glDrawElements(), fopen()
 * and open() in the program itself, where the linker finds them first. Each of these adds to a
 * counter of its own thread and then passes the call on. The counters only grow, so a user has to
 * compare two readings.
 */
#include "support.h"

#include <GL/gl.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>

#include <algorithm>
#include <cstdarg>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <new>
#include <span>
#include <string_view>

#include "graphics/engine.h"

thread_local long allocations;
thread_local long irrlichtAllocations;
thread_local long drawCalls;
thread_local long openedFiles;

irr::IrrlichtDevice* benchWindow() {
    // With GALLIUM_NOOP, Mesa's driver thread takes vertex arrays for buffers of its own and writes into
    // them.
    setenv("GALLIUM_THREAD", "0", 0);
    // The device is opened at the first call, after the environment is set. A null result is kept
    // too, so a failure is not tried again.
    static irr::IrrlichtDevice* const device = engine::openDevice({1280, 720}, false, 16);
    return device;  // open until the program ends
}

/// Where the library's code lies in memory.
struct Irrlicht {
    Irrlicht() {
        dl_iterate_phdr(
            [](dl_phdr_info* library, std::size_t, void* irrlicht) {
                // Zero lets the search go on to the next library; the 1 below ends it at the first
                // match.
                if (!std::strstr(library->dlpi_name, "libIrrlicht")) return 0;
                // The binding refers to the members themselves, so the lines below write into the
                // object. It needs exactly two data members in this order.
                auto& [begin, end] = *static_cast<Irrlicht*>(irrlicht);
                begin = library->dlpi_addr;
                // The end is that of the highest loaded segment: with begin 0x10000, an address of
                // 0x2000 and a size of 0x500 it is 0x12500.
                for (const auto& part : std::span(library->dlpi_phdr, library->dlpi_phnum))
                    if (part.p_type == PT_LOAD) end = std::max(end, begin + part.p_vaddr + part.p_memsz);
                return 1;
            },
            this);
    }
    // When no such library is loaded, both stay 0, the range is empty and no allocation is put
    // down to Irrlicht.
    std::uintptr_t begin = 0, end = 0;
};

static void* allocate(std::size_t size, void* caller) {
    // The search runs at the first allocation. It must not use operator new itself, or it would
    // enter this function again while the static is still being initialized.
    static const Irrlicht irrlicht;
    const auto place = reinterpret_cast<std::uintptr_t>(caller);
    if (place >= irrlicht.begin && place < irrlicht.end) ++irrlichtAllocations;
    ++allocations;
    // malloc(0) may return null, which the callers would take for a lack of memory.
    return std::malloc(size ? size : 1);
}

void* operator new(std::size_t size) {
    // The return address has to be read here: inside allocate() it would point into this operator
    // and not to the code that asked for memory.
    if (void* memory = allocate(size, __builtin_return_address(0))) return memory;
    throw std::bad_alloc();
}

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    return allocate(size, __builtin_return_address(0));
}

// The memory comes from malloc() in allocate(), so it has to go back through free().
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

// These stand before the libraries' own functions.

template <class Function>
static Function* findNext(const char* name, Function&) {
    // RTLD_NEXT skips this program's own definition, which would otherwise call itself without
    // end. The second parameter only tells the compiler the function's type.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

extern "C" void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    static const auto draw = findNext("glDrawElements", glDrawElements);
    ++drawCalls;
    draw(mode, count, type, indices);
}

static void countFile(const char* path) {
    if (!std::string_view(path).starts_with("/sys/")) ++openedFiles;
}

// Both by their names for the linker: on 32-bit boards the headers call the second one fopen, too.
extern "C" FILE* openFile(const char* path, const char* mode) __asm__("fopen");
extern "C" FILE* openLargeFile(const char* path, const char* mode) __asm__("fopen64");

FILE* openFile(const char* path, const char* mode) {
    static const auto next = findNext("fopen", openFile);
    // Counted before the call, so an attempt that fails counts too.
    countFile(path);
    return next(path, mode);
}

FILE* openLargeFile(const char* path, const char* mode) {
    static const auto next = findNext("fopen64", openLargeFile);
    countFile(path);
    return next(path, mode);
}

extern "C" int open(const char* path, int flags, ...) {
    static const auto next = reinterpret_cast<int (*)(const char*, int, mode_t)>(dlsym(RTLD_NEXT, "open"));
    std::va_list rest;
    va_start(rest, flags);
    const mode_t mode = va_arg(rest, mode_t);
    va_end(rest);
    countFile(path);
    return next(path, flags, mode);
}
