#include "codec/jpeg2000/pictures.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

namespace {

/** A folder that goes with the test program. */
const std::string& Folder() {
  static const struct tFolder {
    std::string path = (std::filesystem::temp_directory_path() / "picturesXXXXXX").string();
    tFolder() {
      if (!mkdtemp(path.data())) std::abort();
    }
    ~tFolder() { std::filesystem::remove_all(path); }
  } folder;
  return folder.path;
}

tBytes Load(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

void Store(const std::string& path, const tBytes& bytes) {
  std::ofstream(path, std::ios::binary)
      .write(reinterpret_cast<const char*>(bytes.data()),
             static_cast<std::streamsize>(bytes.size()));
}

void Run(const std::string& command) {
  ASSERT_EQ(std::system((command + " >/dev/null 2>&1").c_str()), 0) << command;
}

uint32_t ReadFile(void* destination, uint32_t offset, uint32_t length, void* argument) {
  const auto& file = *static_cast<const tBytes*>(argument);
  if (offset >= file.size()) return 0;
  const uint32_t count = std::min(length, static_cast<uint32_t>(file.size()) - offset);
  std::memcpy(destination, file.data() + offset, count);
  return count;
}

struct tCollector {
  tDecoded* decoded;
  std::vector<uint32_t> sizes;
  std::vector<bool> isSigned;
};

int32_t TakeRow(const void* samples, int32_t channel, int32_t row, int32_t column, int32_t count,
                void* argument) {
  const auto& collector = *static_cast<tCollector*>(argument);
  const auto index = static_cast<uint32_t>(channel);
  tDecoded::tChannel& to = collector.decoded->channels.at(index);
  EXPECT_LE(static_cast<uint32_t>(column + count), to.width);
  EXPECT_LT(static_cast<uint32_t>(row), to.height);
  for (int32_t i = 0; i < count; ++i) {
    const uint32_t size = collector.sizes[index];
    uint32_t value = 0;
    std::memcpy(&value, static_cast<const uint8_t*>(samples) + i * static_cast<int32_t>(size),
                size);
    if (collector.isSigned[index]) {
      value =
          static_cast<uint32_t>(static_cast<int32_t>(value << (32 - 8 * size)) >> (32 - 8 * size));
    }
    const auto at = static_cast<std::size_t>(row) * to.width + static_cast<std::size_t>(column + i);
    to.values.at(at) = static_cast<int32_t>(value);
    to.isThere.at(at) = true;
  }
  return 0;
}

}  // namespace

tBytes MakeSamples(uint32_t width, uint32_t height, uint32_t components, uint32_t depth) {
  tBytes samples;
  uint32_t noise = 1;
  const uint32_t top = (1u << depth) - 1;
  for (uint32_t c = 0; c < components; ++c) {
    for (uint32_t y = 0; y < height; ++y) {
      for (uint32_t x = 0; x < width; ++x) {
        noise = noise * 1664525 + 1013904223;
        uint32_t value = (x * 3 + y * (c + 2)) % 512 * top / 511;
        if ((x / 23 + y / 17) % 5 == c) value = top - value / 3;
        if ((x / 40 + y / 30) % 3 == 0) value = (value + (noise >> 20) % (top / 4 + 1)) & top;
        if (x > width / 2 && y > height / 2) value = c * top / 4;
        if (depth > 8) samples.push_back(static_cast<uint8_t>(value >> 8));
        samples.push_back(static_cast<uint8_t>(value));
      }
    }
  }
  return samples;
}

tBytes Encode(uint32_t width, uint32_t height, const std::string& format,
              const std::string& options, const std::string& type) {
  const auto components = static_cast<uint32_t>(std::stoul(format));
  const auto depth = static_cast<uint32_t>(std::stoul(format.substr(format.find(',') + 1)));
  tBytes samples = MakeSamples(width, height, components, depth);
  const std::string size = std::to_string(width) + "," + std::to_string(height) + "," + format;
  std::string input = Folder() + "/in.raw", description = " -F " + size;
  if (components == 1) {
    // Only this format takes every depth.
    const bool isSigned = format.find('s') != std::string::npos;
    const std::string header = std::string("PG ML ") + (isSigned ? "-" : "+") + " " +
                               std::to_string(depth) + " " + std::to_string(width) + " " +
                               std::to_string(height) + "\n";
    samples.insert(samples.begin(), header.begin(), header.end());
    input = Folder() + "/in.pgx";
    description.clear();
  }
  Store(input, samples);
  Run("opj_compress -i " + input + " -o " + Folder() + "/coded." + type + description + " " +
      options);
  return Load(Folder() + "/coded." + type);
}

std::vector<int32_t> Expected(const tBytes& file, const std::string& options,
                              const std::string& type) {
  Store(Folder() + "/expected." + type, file);
  const auto component = [](uint32_t index) {
    return Folder() + "/out_" + std::to_string(index) + ".pgx";
  };
  for (uint32_t old = 0; std::filesystem::remove(component(old)); ++old) {
  }
  Run("opj_decompress -i " + Folder() + "/expected." + type + " -o " + Folder() + "/out.pgx " +
      options);
  std::vector<int32_t> values;
  for (uint32_t index = 0;; ++index) {
    std::ifstream in(component(index), std::ios::binary);
    std::string word, order, sign;
    uint32_t depth = 0, width = 0, height = 0;
    if (!(in >> word >> order >> sign >> depth >> width >> height)) return values;
    in.get();
    for (uint32_t i = 0; i < width * height; ++i) {
      const int high = depth > 8 ? in.get() : 0;
      const int value = high << 8 | in.get();
      values.push_back(sign == "+" ? value
                       : depth > 8 ? static_cast<int16_t>(value)
                                   : static_cast<int8_t>(value));
    }
  }
}

std::vector<int32_t> tDecoded::Values() const {
  std::vector<int32_t> all;
  for (const tChannel& c : channels) all.insert(all.end(), c.values.begin(), c.values.end());
  return all;
}

bool tDecoded::IsWhole() const {
  return std::all_of(channels.begin(), channels.end(), [](const tChannel& c) {
    return std::find(c.isThere.begin(), c.isThere.end(), false) == c.isThere.end();
  });
}

tOpened::tOpened(const tBytes& file, tJ2kAllocateFunction allocate, tJ2kFreeFunction free,
                 void* argument)
    : file(file) {
  result = J2kCreate(
      &decoder, {allocate, argument, free, argument, ReadFile, const_cast<tBytes*>(&this->file)});
}

int64_t tOpened::Get(int32_t code, int32_t tile, int32_t channel) {
  tJ2kValue value;
  EXPECT_EQ(J2kGetParameter(decoder, code, &value, tile, channel), kJ2kOk) << code;
  return value.number;
}

tDecoded Decode(const tBytes& file, const std::vector<tSetting>& settings, tRegion region) {
  tOpened decoder(file);
  tDecoded decoded;
  decoded.result = decoder.result;
  if (decoded.result) return decoded;
  for (const tSetting& setting : settings) {
    EXPECT_EQ(J2kSetParameter(decoder, setting.code, setting.value), kJ2kOk) << setting.code;
  }
  tCollector collector{&decoded, {}, {}};
  const auto count = static_cast<int32_t>(decoder.Get(kJ2kComponentCount));
  for (int32_t c = 0; c < count; ++c) {
    tDecoded::tChannel& channel = decoded.channels.emplace_back();
    channel.width = static_cast<uint32_t>(decoder.Get(kJ2kWidth, 0, c));
    channel.height = static_cast<uint32_t>(decoder.Get(kJ2kHeight, 0, c));
    if (region.x1) {
      // Windows of subsampled channels are no larger than this.
      channel.width = std::min(channel.width, region.x1 - region.x0);
      channel.height = std::min(channel.height, region.y1 - region.y0);
    }
    channel.values.resize(std::size_t{channel.width} * channel.height);
    channel.isThere.resize(channel.values.size());
    const int64_t depth = decoder.Get(kJ2kDepth, 0, c);
    collector.sizes.push_back(depth <= 8 ? 1 : depth <= 16 ? 2 : 4);
    collector.isSigned.push_back(decoder.Get(kJ2kSigned, 0, c));
  }
  J2kSetParameter(decoder, kJ2kRowFunction, TakeRow);
  J2kSetParameter(decoder, kJ2kRowArgument, static_cast<void*>(&collector));
  decoded.result = J2kDecodeRegion(decoder, region.x0, region.x1, region.y0, region.y1);
  return decoded;
}
