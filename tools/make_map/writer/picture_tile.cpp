#include <openjpeg.h>

#include <memory>
#include <stdexcept>

#include "make_map/writer/tile_coding.h"

namespace mapmaker {
namespace {

constexpr int kChannels = 3;

template <class T>
auto Owned(T* made, void (*destroy)(T*)) {
  if (!made) throw std::bad_alloc();
  return std::unique_ptr<T, void (*)(T*)>(made, destroy);
}

/** The coder goes back to fill in lengths. */
struct tOutput {
  std::vector<uint8_t> bytes;
  size_t at = 0;

  static OPJ_SIZE_T Write(void* from, OPJ_SIZE_T count, void* self) {
    auto& out = *static_cast<tOutput*>(self);
    out.bytes.resize(std::max(out.bytes.size(), out.at + count));
    std::copy_n(static_cast<uint8_t*>(from), count, out.bytes.begin() + out.at);
    out.at += count;
    return count;
  }
  static OPJ_OFF_T Skip(OPJ_OFF_T count, void* self) {
    static_cast<tOutput*>(self)->at += count;
    return count;
  }
  static OPJ_BOOL Seek(OPJ_OFF_T to, void* self) {
    static_cast<tOutput*>(self)->at = to;
    return OPJ_TRUE;
  }
};

auto Image(int width, int height, std::span<const uint8_t> rgb) {
  opj_image_cmptparm_t channels[kChannels]{};
  for (auto& channel : channels) {
    channel.dx = channel.dy = 1;
    channel.w = width;
    channel.h = height;
    channel.prec = 8;
  }
  auto image = Owned(opj_image_create(kChannels, channels, OPJ_CLRSPC_SRGB), opj_image_destroy);
  image->x1 = width;
  image->y1 = height;
  for (int i = 0; i < width * height * kChannels; ++i) {
    image->comps[i % kChannels].data[i / kChannels] = rgb[i];
  }
  return image;
}

}  // namespace

tTileRecord PictureTile(int width, int height, std::span<const uint8_t> rgb, float ratio) {
  opj_cparameters_t how;
  opj_set_default_encoder_parameters(&how);
  how.tcp_numlayers = 1;
  how.tcp_rates[0] = ratio;
  how.cp_disto_alloc = 1;
  how.tcp_mct = 1;
  while (std::min(width, height) >> (how.numresolution - 1) == 0) --how.numresolution;

  const auto image = Image(width, height, rgb);
  const auto codec = Owned(opj_create_compress(OPJ_CODEC_JP2), opj_destroy_codec);
  const auto stream = Owned(opj_stream_default_create(OPJ_FALSE), opj_stream_destroy);
  tOutput out;
  opj_stream_set_user_data(stream.get(), &out, nullptr);
  opj_stream_set_write_function(stream.get(), tOutput::Write);
  opj_stream_set_skip_function(stream.get(), tOutput::Skip);
  opj_stream_set_seek_function(stream.get(), tOutput::Seek);
  if (!opj_setup_encoder(codec.get(), &how, image.get()) ||
      !opj_start_compress(codec.get(), image.get(), stream.get()) ||
      !opj_encode(codec.get(), stream.get()) || !opj_end_compress(codec.get(), stream.get())) {
    throw std::runtime_error("a picture tile cannot be coded");
  }
  return {.coding = tTileCoding::Jpeg2000, .width = width, .height = height, .data = out.bytes};
}

}  // namespace mapmaker
