// links: codec_jpeg2000 openjp2
#include "codec/jpeg2000/jpeg2000.h"

#include <benchmark/benchmark.h>
#include <openjpeg-2.5/openjpeg.h>

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <memory>

#include "pairs.h"

namespace {

struct tFile {
  std::vector<uint8_t> bytes;
  std::size_t at = 0;
};

// The library reads and writes through these.
OPJ_SIZE_T ReadFile(void* to, OPJ_SIZE_T count, void* argument) {
  auto& file = *static_cast<tFile*>(argument);
  count = std::min(count, file.bytes.size() - file.at);
  if (count == 0) return static_cast<OPJ_SIZE_T>(-1);
  std::memcpy(to, file.bytes.data() + file.at, count);
  file.at += count;
  return count;
}
OPJ_BOOL Seek(OPJ_OFF_T to, void* argument) {
  static_cast<tFile*>(argument)->at = static_cast<std::size_t>(to);
  return OPJ_TRUE;
}
OPJ_OFF_T Skip(OPJ_OFF_T count, void* argument) {
  static_cast<tFile*>(argument)->at += static_cast<std::size_t>(count);
  return count;
}
OPJ_SIZE_T WriteFile(void* from, OPJ_SIZE_T count, void* argument) {
  auto& file = *static_cast<tFile*>(argument);
  file.bytes.resize(std::max(file.bytes.size(), file.at + count));
  std::memcpy(file.bytes.data() + file.at, from, count);
  file.at += count;
  return count;
}

std::unique_ptr<opj_stream_t, void (*)(opj_stream_t*)> Stream(tFile& file, bool reads) {
  opj_stream_t* stream = opj_stream_default_create(reads);
  opj_stream_set_user_data(stream, &file, nullptr);
  opj_stream_set_user_data_length(stream, file.bytes.size());
  opj_stream_set_read_function(stream, ReadFile);
  opj_stream_set_write_function(stream, WriteFile);
  opj_stream_set_seek_function(stream, Seek);
  opj_stream_set_skip_function(stream, Skip);
  return {stream, opj_stream_destroy};
}

float Noise(int32_t x, int32_t y) {
  uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u;
  h = (h ^ h >> 15) * 0x2C1B3C6Du;
  return static_cast<float>((h ^ h >> 13) & 0xFFFF) / 65535.0f;
}

/** Land and sea as a satellite sees them: detail at every scale. */
float Ground(uint32_t x, uint32_t y) {
  float sum = 0, weight = 0.5f;
  for (uint32_t cell = 256; cell; cell /= 2, weight *= 0.55f) {
    const auto cx = static_cast<int32_t>(x / cell), cy = static_cast<int32_t>(y / cell);
    const float fx = static_cast<float>(x % cell) / static_cast<float>(cell);
    const float fy = static_cast<float>(y % cell) / static_cast<float>(cell);
    const float top = std::lerp(Noise(cx, cy), Noise(cx + 1, cy), fx);
    sum += weight * std::lerp(top, std::lerp(Noise(cx, cy + 1), Noise(cx + 1, cy + 1), fx), fy);
  }
  return sum;
}

/** `isChart`: flat colours with lines and soundings instead. */
uint8_t Sample(uint32_t x, uint32_t y, uint32_t component, bool isChart) {
  const float ground = Ground(x, y);
  const float depth = ground * 6;
  if (!isChart) {
    const bool isSea = ground < 0.5f;
    const float tint[2][3] = {{0.9f, 0.85f, 0.6f}, {0.3f, 0.6f, 0.8f}};
    return static_cast<uint8_t>(std::min(255.0f, ground * 255 * tint[isSea][component]));
  }
  const uint32_t colours[7] = {0x60A0D0, 0x80B8E0, 0xA0D0F0, 0xD0E8FF,
                               0xF0E0A0, 0xE0C880, 0xC0B070};
  const bool isLine = x % 128 == 0 || y % 128 == 0 || ((x / 4) % 13 == 0 && (y / 6) % 9 == 0);
  const uint32_t colour = isLine ? 0x303030 : colours[std::min(6, static_cast<int>(depth))];
  return static_cast<uint8_t>(colour >> (16 - 8 * component));
}

tFile Encode(uint32_t width, uint32_t height, bool isChart, bool isLossless) {
  opj_image_cmptparm_t component{};
  component.dx = component.dy = 1;
  component.w = width;
  component.h = height;
  component.prec = 8;
  opj_image_cmptparm_t all[3] = {component, component, component};
  const std::unique_ptr<opj_image_t, void (*)(opj_image_t*)> image(
      opj_image_create(3, all, OPJ_CLRSPC_SRGB), opj_image_destroy);
  image->x1 = width;
  image->y1 = height;
  for (uint32_t c = 0; c < 3; ++c) {
    for (uint32_t i = 0; i < width * height; ++i) {
      image->comps[c].data[i] = Sample(i % width, i / width, c, isChart);
    }
  }
  opj_cparameters_t parameters;
  opj_set_default_encoder_parameters(&parameters);
  parameters.tcp_mct = 1;
  parameters.tcp_numlayers = 1;
  parameters.cp_disto_alloc = 1;
  parameters.tcp_rates[0] = isLossless ? 0 : 10;
  parameters.irreversible = !isLossless;
  const std::unique_ptr<opj_codec_t, void (*)(opj_codec_t*)> codec(
      opj_create_compress(OPJ_CODEC_J2K), opj_destroy_codec);
  tFile file;
  opj_setup_encoder(codec.get(), &parameters, image.get());
  opj_codec_set_threads(codec.get(), 4);
  const auto stream = Stream(file, false);
  if (!opj_start_compress(codec.get(), image.get(), stream.get()) ||
      !opj_encode(codec.get(), stream.get()) || !opj_end_compress(codec.get(), stream.get())) {
    std::abort();
  }
  return file;
}

struct tSet {
  uint32_t width, height;
  std::vector<tFile> files;
};

const tSet& Tiles() {
  static const tSet set{512,
                        512,
                        {Encode(512, 512, true, true), Encode(512, 512, false, true),
                         Encode(512, 512, true, false), Encode(512, 512, false, false)}};
  return set;
}
const tSet& LossyPicture() {
  static const tSet set{4000, 3000, {Encode(4000, 3000, false, false)}};
  return set;
}
const tSet& LosslessPicture() {
  static const tSet set{4000, 3000, {Encode(4000, 3000, false, true)}};
  return set;
}

struct tPlanes {
  uint32_t width;
  std::vector<uint8_t> samples[3];
};

void Ours(benchmark::State& state, const tSet& (*set)(), uint32_t halvings) {
  tPlanes planes{set().width, {}};
  for (auto& plane : planes.samples) plane.resize(std::size_t{set().width} * set().height);
  const tJ2kRowFunction take = [](const void* samples, int32_t channel, int32_t row, int32_t column,
                                  int32_t count, void* argument) {
    auto& to = *static_cast<tPlanes*>(argument);
    std::memcpy(to.samples[channel].data() + static_cast<std::size_t>(row) * to.width + column,
                samples, static_cast<std::size_t>(count));
    return int32_t{0};
  };
  const tJ2kReadFunction read = [](void* to, uint32_t offset, uint32_t length, void* argument) {
    const auto& bytes = static_cast<const tFile*>(argument)->bytes;
    if (offset >= bytes.size()) return uint32_t{0};
    length = std::min(length, static_cast<uint32_t>(bytes.size()) - offset);
    std::memcpy(to, bytes.data() + offset, length);
    return length;
  };
  for (auto _ : state) {
    for (const tFile& file : set().files) {
      tJ2kDecoder* decoder = nullptr;
      tJ2kCallbacks callbacks;
      callbacks.read = read;
      callbacks.readArgument = const_cast<tFile*>(&file);
      if (J2kCreate(&decoder, callbacks)) std::abort();
      J2kSetParameter(decoder, kJ2kReduction, int64_t{1} << halvings);
      J2kSetParameter(decoder, kJ2kRowFunction, take);
      J2kSetParameter(decoder, kJ2kRowArgument, static_cast<void*>(&planes));
      if (J2kDecode(decoder)) std::abort();
      J2kClose(decoder);
    }
  }
}

void Yardstick(benchmark::State& state, const tSet& (*set)(), uint32_t halvings) {
  std::vector<tFile> files = set().files;
  for (auto _ : state) {
    for (tFile& file : files) {
      const std::unique_ptr<opj_codec_t, void (*)(opj_codec_t*)> codec(
          opj_create_decompress(OPJ_CODEC_J2K), opj_destroy_codec);
      opj_dparameters_t parameters;
      opj_set_default_decoder_parameters(&parameters);
      parameters.cp_reduce = halvings;
      opj_setup_decoder(codec.get(), &parameters);
      file.at = 0;
      const auto stream = Stream(file, true);
      opj_image_t* image = nullptr;
      if (!opj_read_header(stream.get(), codec.get(), &image) ||
          !opj_decode(codec.get(), stream.get(), image)) {
        std::abort();
      }
      opj_image_destroy(image);
    }
  }
}

void Pair(const char* name, const tSet& (*set)(), uint32_t halvings = 0) {
  const std::string pair = name;
  benchmark::RegisterBenchmark((pair + "/ours").c_str(), Ours, set, halvings)
      ->Unit(benchmark::kMillisecond);
  benchmark::RegisterBenchmark((pair + "/yardstick").c_str(), Yardstick, set, halvings)
      ->Unit(benchmark::kMillisecond);
}

}  // namespace

int main(int argc, char** argv) {
  Pair("tile", Tiles);
  Pair("picture", LossyPicture);
  Pair("lossless", LosslessPicture);
  Pair("quarter", LossyPicture, 2);
  return RunPairs(argc, argv);
}
