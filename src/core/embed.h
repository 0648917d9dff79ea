#pragma once

#include <cstdint>

/** Makes the bytes of a file, named by a string literal, part of the program under `symbol`. The
 *  assembler takes them as they are, so that megabytes cost the build no time. */
#define EMBED_FILE(symbol, path)                                        \
  extern "C" const uint8_t symbol[];                                    \
  asm(".pushsection .rodata\n.balign 64\n.global " #symbol "\n" #symbol \
      ":\n"                                                             \
      ".incbin \"" path "\"\n.byte 0\n.popsection\n")
