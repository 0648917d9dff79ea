#include <algorithm>

#include "bench/helm/helm.h"
#include "graphics/pixel.h"
#include "kernel/host/frame_buffer.h"

namespace {

void ExpectEchoes(const tWords& words) {
  const tFrame frame = ShownFrame();
  const auto pixels = std::ranges::count(frame, PackRgb({255, 0, 0}));
  if (pixels < Number(words[0])) throw tScriptError("only " + std::to_string(pixels) + " pixels");
}

const tCommands kCommands{{"echoes", "PIXELS",
                           "fails unless so many show a strong radar echo in full colour",
                           ExpectEchoes}};

}  // namespace
