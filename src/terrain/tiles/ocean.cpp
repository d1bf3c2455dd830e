#include "terrain/tiles/ocean.h"

#include <cstdint>

// One bit for each node, the lowest of a byte first. A leaf's is set when the land of Natural Earth (1:10
// million, public domain, without its fictitious island at 0°, 0°) doesn't touch it or it lies south of 60°
// south, a parent's when those of all its children are. The build hands in the table's path, the assembler
// copies it into the program.
asm(R"(
    .pushsection .rodata
isOcean:
    .incbin ")" OCEAN_BITS_FILE R"("
    .popsection
)");

constexpr unsigned oceanBytes = 16644;
extern "C" const std::uint8_t isOcean[oceanBytes] __attribute__((visibility("hidden")));

bool isAllOcean(unsigned id) { return id / 8 >= oceanBytes || (isOcean[id / 8] >> id % 8 & 1) != 0; }
