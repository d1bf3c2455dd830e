#include "support.h"

#include <GL/gl.h>
#include <dlfcn.h>

#include <cstdlib>
#include <new>

#include "graphics/engine.h"

std::atomic<long> allocations;
std::atomic<long> drawCalls;

irr::IrrlichtDevice* benchWindow() {
    engine::maxAnisotropy = 1;
    static irr::IrrlichtDevice* const device = engine::openDevice({1280, 720}, false, 0);
    return device;  // open until the program ends
}

void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size ? size : 1);
}

void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

/// Stands before OpenGL's own function.
extern "C" void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    static const auto draw = reinterpret_cast<decltype(&glDrawElements)>(dlsym(RTLD_NEXT, "glDrawElements"));
    ++drawCalls;
    draw(mode, count, type, indices);
}
