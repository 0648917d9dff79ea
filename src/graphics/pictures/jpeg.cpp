#include <csetjmp>
#include <cstdio>
#include <optional>

// It needs cstdio before it.
#include <jpeglib.h>

#include "core/kernel_lock.h"
#include "graphics/pictures/picture.h"
#include "graphics/skin_files.h"
#include "kernel/host_wait.h"

namespace {

// A file may describe a picture in thousands of passes over the same few bytes.
constexpr int kMostPasses = 100;
// Pictures in passes are held whole while they are read.
constexpr std::int64_t kMostPixels = 50'000'000;

/** The library reports errors by a call that must not return. */
struct tJpegErrors : jpeg_error_mgr {
  std::jmp_buf leave;

  tJpegErrors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr jpeg) {
      std::longjmp(static_cast<tJpegErrors*>(jpeg->err)->leave, 1);
    };
    output_message = [](j_common_ptr) {};
  }
};

/** The library calls it for each row of each pass. */
struct tPassLimit : jpeg_progress_mgr {
  tPassLimit() {
    progress_monitor = [](j_common_ptr jpeg) {
      KernelSafePoint();
      const auto* reader = reinterpret_cast<j_decompress_ptr>(jpeg);
      if (reader->input_scan_number > kMostPasses) jpeg->err->error_exit(jpeg);
    };
  }
};

/** The largest size within the room that keeps the proportions; never larger than the picture. */
tSize SizeWithin(tSize size, tSize room) {
  if (room.IsEmpty() || (size.width <= room.width && size.height <= room.height)) return size;
  const double scale = std::min(double(room.width) / size.width, double(room.height) / size.height);
  return {std::max(1, static_cast<int>(size.width * scale)),
          std::max(1, static_cast<int>(size.height * scale))};
}

/** Five bits a colour make blotches of a soft ground; a pattern too fine to be seen mixes them. */
tPixel DitheredPixel(tRgb colour, int x, int y) {
  constexpr int kPattern[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
  if (PicturePixel(colour) == kTransparentPixel) return kTransparentPixel;
  const auto mixed = [threshold = kPattern[y % 4][x % 4] / 2](int value) {
    return static_cast<std::uint8_t>(value - value / 32 + threshold);
  };
  return PackRgb({mixed(colour.red), mixed(colour.green), mixed(colour.blue)});
}

/** Takes the rows of a picture and writes a smaller one, each pixel the mean of those it stands
 *  for. */
class tShrinker {
 public:
  tShrinker(tSize from, const tPixmap& to)
      : from(from), to(to), sums(static_cast<std::size_t>(to.width) * 4) {}

  void Add(const std::uint8_t* rgb) {
    for (int x = 0; x < from.width; ++x, rgb += 3) {
      std::uint32_t* sum = &sums[static_cast<std::int64_t>(x) * to.width / from.width * 4];
      for (int i = 0; i < 3; ++i) sum[i] += rgb[i];
      ++sum[3];
    }
    const int row =
        static_cast<int>(static_cast<std::int64_t>(rowsTaken) * to.height / from.height);
    ++rowsTaken;
    if (static_cast<std::int64_t>(rowsTaken) * to.height / from.height == row) return;
    for (int x = 0; x < to.width; ++x) {
      std::uint32_t* sum = &sums[static_cast<std::size_t>(x) * 4];
      const auto mean = [&](int i) { return static_cast<std::uint8_t>(sum[i] / sum[3]); };
      to.Row(row)[x] = DitheredPixel({mean(0), mean(1), mean(2)}, x, row);
    }
    std::fill(sums.begin(), sums.end(), 0);
  }

 private:
  const tSize from;
  const tPixmap& to;
  std::vector<std::uint32_t> sums;  // red, green, blue and how many, for each column
  int rowsTaken = 0;
};

/** Everything that must outlive a jump out of the library lies here, beyond its reach. */
struct tJpegReader {
  tJpegErrors errors;
  tPassLimit passes;
  jpeg_decompress_struct jpeg{};
  std::vector<std::uint8_t> row;
  std::optional<tShrinker> shrinker;
  tPixmap picture;

  ~tJpegReader() {
    tHostWait wait;  // the PC takes a while to take back the room of millions of pixels
    jpeg_destroy_decompress(&jpeg);
  }

  bool Read(std::span<const std::uint8_t> file, tSize room) {
    jpeg.err = &errors;
    if (setjmp(errors.leave)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg.progress = &passes;
    jpeg_mem_src(&jpeg, file.data(), file.size());
    jpeg_read_header(&jpeg, TRUE);
    if (!Prepare(room)) return false;
    jpeg_start_decompress(&jpeg);
    Begin();
    while (jpeg.output_scanline < jpeg.output_height) {
      std::uint8_t* rows[] = {row.data()};
      jpeg_read_scanlines(&jpeg, rows, 1);
      shrinker->Add(row.data());
      KernelSafePoint();
    }
    return true;
  }

 private:
  bool Prepare(tSize room) {
    const tSize whole{static_cast<int>(jpeg.image_width), static_cast<int>(jpeg.image_height)};
    if (static_cast<std::int64_t>(whole.width) * whole.height > kMostPixels) return false;
    const tSize size = SizeWithin(whole, room);
    picture = tPixmap(size);
    jpeg.out_color_space = JCS_RGB;
    // The library halves a picture for next to nothing.
    jpeg.scale_num = 1;
    jpeg.scale_denom = 1;
    while (jpeg.scale_denom < 8 && whole.width / int(jpeg.scale_denom * 2) >= size.width &&
           whole.height / int(jpeg.scale_denom * 2) >= size.height) {
      jpeg.scale_denom *= 2;
    }
    return static_cast<bool>(picture);
  }
  void Begin() {
    row.resize(static_cast<std::size_t>(jpeg.output_width) * 3);
    shrinker.emplace(
        tSize{static_cast<int>(jpeg.output_width), static_cast<int>(jpeg.output_height)}, picture);
  }
};

}  // namespace

tPixmap DecodeJpegMemory(std::span<const std::uint8_t> file, tSize room) {
  if (file.empty()) return {};
  tJpegReader reader;
  return reader.Read(file, room) ? reader.picture : tPixmap();
}

tPixmap DecodeJpegFile(int fatHandle, tSize room) {
  const auto file = ReadOpenFile(fatHandle);
  return file ? DecodeJpegMemory(*file, room) : tPixmap();
}
