// links: radar
#include "fuzz/fuzz.h"
#include "radar/link/radar_link.h"
#include "radar/logs/radar_player.h"
#include "radar/picture/echo_picture.h"

using namespace std::string_literals;

namespace {

std::string LogOf(int blockSize) {
  std::string log;
  for (const tByteArray& part :
       {tRadarLogHeader{0, blockSize}.Encode(), EncodeSpoke({1, 1, tByteArray(50, 192)}, blockSize),
        EncodeNavRecord({.depth = tReading()}, blockSize),
        EncodeSpoke({1.1F, 1, {64}}, blockSize)}) {
    log.append(part.begin(), part.end());
  }
  return log;
}

struct tNoPort : tScannerPort {
  void Send(scanner::tBytes) override {}
};

}  // namespace

/** Whatever plays gets into the picture. */
bool FuzzRadarLog(std::span<const std::uint8_t> bytes) {
  const tRefArray<std::uint8_t> file(static_cast<int>(bytes.size()));
  std::ranges::copy(bytes, file.Get());
  tRadarPlayer player;
  if (bytes.empty() || !player.Open(file)) return true;
  tEchoPicture picture;
  for (int i = 0; i < 5; ++i) {
    const auto record = player.Next();
    const auto* spoke = record ? std::get_if<tRadarSpoke>(&*record) : nullptr;
    if (!spoke) continue;
    if (spoke->samples.empty() || spoke->samples.size() > 1024) return false;
    picture.PaintSpoke(*spoke, {.offsetX = 46, .offsetY = -46});
  }
  return true;
}
FUZZ(FuzzRadarLog, {LogOf(100), LogOf(18)})

/** Whatever has come, the link hears the scanner again after a pause. */
bool FuzzRadarLine(std::span<const std::uint8_t> bytes) {
  tNoPort port;
  tRadarLink link(port);
  if (bytes.size() % 2 == 0) link.RequestPowerOn();  // unanswered: frames are square
  link.Tick(2000);
  link.Receive(bytes.first(bytes.size() / 3));
  link.Receive(bytes.subspan(bytes.size() / 3));
  link.Tick(1000);
  link.Receive(tByteArray{'#', 0x20, 7, 0x3C, '\r', '#', 't', 0x11, '\r'});
  return link.Image() != nullptr;
}
FUZZ(FuzzRadarLine,
     {"&p\x11\r#\xC4\1\2\3\r#\xC7"s + "build 12\r#r\x0A\r#N1234\r&a\x11\r#B3\r#\x20\7\x3B\r&eA\r",
      "#t\x11\r{{{{\0\0\0\0\xE0\x01\xE0\x01\2\0\1\3"s + std::string(11330, 'U') + "}}}}&",
      "#t\x11\r{{{{\0\0\0\0\xE0\x01\xE0\x01\2\0\1\2"s + std::string(14404, 'U') + "}}}}"})
