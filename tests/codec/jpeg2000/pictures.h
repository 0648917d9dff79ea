#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "codec/jpeg2000/jpeg2000.h"

using tBytes = std::vector<uint8_t>;

/** Pictures for the tests, made and coded while they run. */

/** The samples of a picture with gradients, shapes and noise, component after component, of two
 * bytes each above 8 bits. */
tBytes MakeSamples(uint32_t width, uint32_t height, uint32_t components, uint32_t depth);

/** Codes such a picture with opj_compress. `format` is what follows the size in its option -F, for
 * example "3,8,u"; `options` are more of its options. `type` is j2k or jp2. */
tBytes Encode(uint32_t width, uint32_t height, const std::string& format,
              const std::string& options, const std::string& type = "j2k");

/** What opj_decompress makes of a picture: the values of one component after the other. */
std::vector<int32_t> Expected(const tBytes& file, const std::string& options = "",
                              const std::string& type = "j2k");

/** What a decoder hands out, put together again. */
struct tDecoded {
  struct tChannel {
    uint32_t width = 0, height = 0;
    std::vector<int32_t> values;
    std::vector<bool> isThere;
  };
  int32_t result = 0;
  std::vector<tChannel> channels;

  std::vector<int32_t> Values() const;
  bool IsWhole() const;
};

struct tSetting {
  int32_t code;
  tJ2kValue value;
};
struct tRegion {
  uint32_t x0 = 0, x1 = 0, y0 = 0, y1 = 0;
};

tDecoded Decode(const tBytes& file, const std::vector<tSetting>& settings = {},
                tRegion region = {});

/** A decoder over a file in memory, with the result of making it. */
class tOpened {
 public:
  explicit tOpened(const tBytes& file, tJ2kAllocateFunction allocate = nullptr,
                   tJ2kFreeFunction free = nullptr, void* argument = nullptr);
  ~tOpened() { J2kClose(decoder); }
  tOpened(const tOpened&) = delete;
  tOpened& operator=(const tOpened&) = delete;

  operator tJ2kDecoder*() { return decoder; }
  int64_t Get(int32_t code, int32_t tile = 0, int32_t channel = 0);

  int32_t result;

 private:
  const tBytes file;
  tJ2kDecoder* decoder = nullptr;
};
