#include <array>
#include <cstring>
#include <optional>

#include "core/kernel_lock.h"
#include "graphics/pictures/picture.h"

namespace {

// All frames together: as much as fits beside everything else on the device heap.
constexpr int kMostPixels = 6'000'000;

/** Reads on up to the end of the file; what lies behind it is 0 and `ended` tells. */
class tGifBytes {
 public:
  explicit tGifBytes(std::span<const std::uint8_t> file) : rest(file) {}

  std::uint8_t Byte() {
    const auto one = Take(1);
    return one.empty() ? 0 : one[0];
  }
  int Word() {
    const int low = Byte();
    return low | Byte() << 8;
  }
  std::span<const std::uint8_t> Take(std::size_t n) {
    if (n > rest.size()) {
      ended = true;
      rest = {};
      return {};
    }
    const auto taken = rest.first(n);
    rest = rest.subspan(n);
    return taken;
  }
  /** The next part of a chain of blocks; empty after the last. */
  std::span<const std::uint8_t> Block() { return Take(Byte()); }
  void SkipBlocks() {
    while (!Block().empty()) {
    }
  }

  bool ended = false;

 private:
  std::span<const std::uint8_t> rest;
};

/** The packed pixels of one image: codes of growing width, each a string that was seen before. */
class tLzwReader {
 public:
  tLzwReader(tGifBytes& bytes, int rootBits) : bytes(bytes), rootBits(rootBits) { Reset(); }

  /** False when they end early or make no sense. */
  bool Read(std::span<std::uint8_t> out) {
    std::size_t done = 0;
    int last = -1;
    while (done < out.size()) {
      const int code = Code();
      if (code < 0 || code == clear + 1) return false;
      if (code == clear) {
        Reset();
        last = -1;
        continue;
      }
      if (code > next || (code == next && last < 0)) return false;
      // A code just about to be made is the last string followed by its own first pixel.
      int at = code == next ? last : code;
      std::size_t depth = 0;
      if (code == next) stack[depth++] = 0;
      for (; at > clear; at = prefix[at]) stack[depth++] = suffix[at];
      const auto first = static_cast<std::uint8_t>(at);
      stack[depth++] = first;
      if (code == next) stack[0] = first;
      if (last >= 0 && next < kCodes) {
        prefix[next] = static_cast<std::uint16_t>(last);
        suffix[next] = first;
        if (++next == 1 << bits && bits < 12) ++bits;
      }
      last = code;
      while (depth > 0 && done < out.size()) out[done++] = stack[--depth];
    }
    return true;
  }

 private:
  static constexpr int kCodes = 4096;

  void Reset() {
    clear = 1 << rootBits;
    next = clear + 2;
    bits = rootBits + 1;
  }

  int Code() {
    while (held < bits) {
      if (block.empty()) block = bytes.Block();
      if (block.empty()) return -1;
      window |= static_cast<std::uint32_t>(block[0]) << held;
      block = block.subspan(1);
      held += 8;
    }
    const int code = static_cast<int>(window & ((1u << bits) - 1));
    window >>= bits;
    held -= bits;
    return code;
  }

  tGifBytes& bytes;
  const int rootBits;
  int clear = 0;
  int next = 0;
  int bits = 0;
  int held = 0;
  std::uint32_t window = 0;
  std::span<const std::uint8_t> block;
  std::array<std::uint16_t, kCodes> prefix{};
  std::array<std::uint8_t, kCodes> suffix{};
  std::array<std::uint8_t, kCodes + 1> stack{};
};

using tColours = std::array<tPixel, 256>;

void ReadColours(tGifBytes& bytes, int flags, tColours& colours) {
  const auto table = bytes.Take(3 * (std::size_t{2} << (flags & 7)));
  for (std::size_t i = 0; i + 2 < table.size(); i += 3) {
    colours[i / 3] = PicturePixel({table[i], table[i + 1], table[i + 2]});
  }
}

/** What the block before an image says about it. */
struct tControl {
  enum { Keep = 1, Clear = 2, Restore = 3 };
  int disposal = 0;
  int delayMs = 0;
  int clearIndex = -1;

  explicit tControl(std::span<const std::uint8_t> block = {}) {
    if (block.size() < 4) return;
    disposal = block[0] >> 2 & 7;
    delayMs = (block[1] | block[2] << 8) * 10;
    if (block[0] & 1) clearIndex = block[3];
  }
};

void Copy(const tPixmap& to, const tPixmap& from) {
  for (int y = 0; y < from.height; ++y) {
    std::memcpy(to.Row(y), from.Row(y), from.width * sizeof(tPixel));
  }
}

/** Rows of an interlaced image come in four passes. */
int RowOf(int i, int height, bool interlaced) {
  if (!interlaced) return i;
  constexpr struct { int first, step; } passes[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
  for (const auto& pass : passes) {
    const int rows = (height - pass.first + pass.step - 1) / pass.step;
    if (i < rows) return pass.first + i * pass.step;
    i -= rows;
  }
  return height - 1;
}

/** Draws the next image of the file over what stands. */
bool DrawImage(tGifBytes& bytes, const tColours& common, const tControl& control,
               const tPixmap& picture, tRect& place) {
  const int left = bytes.Word(), top = bytes.Word();
  const int width = bytes.Word(), height = bytes.Word();
  const int flags = bytes.Byte();
  tColours colours = common;
  if (flags & 0x80) ReadColours(bytes, flags, colours);
  const int rootBits = bytes.Byte();
  if (bytes.ended || rootBits < 2 || rootBits > 8 || width == 0 || height == 0 ||
      width * static_cast<std::int64_t>(height) > kMostPixels) {
    return false;
  }
  std::vector<std::uint8_t> indexes(static_cast<std::size_t>(width) * height);
  if (!tLzwReader(bytes, rootBits).Read(indexes)) return false;

  place = tRect{left, top, left + width - 1, top + height - 1}.And(
      {0, 0, picture.width - 1, picture.height - 1});
  for (int i = 0; i < height; ++i) {
    const int y = top + RowOf(i, height, flags & 0x40);
    if (y < place.top || y > place.bottom) continue;
    const std::uint8_t* from = &indexes[static_cast<std::size_t>(i) * width];
    for (int x = place.left; x <= place.right; ++x) {
      const int index = from[x - left];
      if (index != control.clearIndex) picture.Row(y)[x] = colours[index];
    }
  }
  return true;
}

}  // namespace

std::vector<tPictureFrame> ReadGif(std::span<const std::uint8_t> file) {
  tGifBytes bytes(file);
  const auto mark = bytes.Take(6);
  if (mark.empty() || std::memcmp(mark.data(), "GIF8", 4) != 0) return {};
  const tSize size{bytes.Word(), bytes.Word()};
  const int flags = bytes.Byte();
  bytes.Take(2);
  tColours colours{};
  if (flags & 0x80) ReadColours(bytes, flags, colours);
  if (bytes.ended || size.IsEmpty()) return {};

  std::vector<tPictureFrame> frames;
  const std::int64_t pixels = static_cast<std::int64_t>(size.width) * size.height;
  if (pixels > kMostPixels) return {};
  tPixmap picture(size);
  if (!picture) return {};
  picture.Fill(kTransparentPixel);
  tControl control;
  while (!bytes.ended && pixels * (static_cast<std::int64_t>(frames.size()) + 1) <= kMostPixels) {
    KernelSafePoint();
    const int kind = bytes.Byte();
    if (kind == 0x21) {
      const int label = bytes.Byte();
      if (label == 0xF9) control = tControl(bytes.Block());
      bytes.SkipBlocks();
    } else if (kind == 0x2C) {
      const tPixmap before(control.disposal == tControl::Restore ? size : tSize{});
      if (before) Copy(before, picture);
      tRect place;
      if (!DrawImage(bytes, colours, control, picture, place)) break;
      bytes.SkipBlocks();
      const tPixmap shown(size);
      if (!shown) break;
      Copy(shown, picture);
      frames.push_back({shown, control.delayMs});
      if (before) Copy(picture, before);
      if (control.disposal == tControl::Clear) {
        for (int y = place.top; y <= place.bottom; ++y) {
          std::fill_n(picture.Row(y) + place.left, place.Width(), kTransparentPixel);
        }
      }
      control = tControl();
    } else {
      break;
    }
  }
  return frames;
}
