#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include "core/checksum.h"
#include "dialogs/service/updates/packet_job.h"
#include "dialogs/service/updates/serial_update_screen.h"
#include "dialogs/service/workshop.h"
#include "graphics/graphics.h"
#include "nav/serial/serial_server.h"
#include "services/pclink/pc_link.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using bench::Press;
using testing::HasSubstr;
using namespace std::string_literals;

std::span<const std::uint8_t> Bytes(const std::string& text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

std::string WithCrc16(const std::string& bytes) {
  const int crc = Crc16(Bytes(bytes));
  return bytes + static_cast<char>(crc >> 8) + static_cast<char>(crc);
}

std::string WithCrc8(const std::string& bytes) {
  return bytes + static_cast<char>(Crc8(Bytes(bytes)));
}

class SerialUpdate : public tWorkshop {
 protected:
  SerialUpdate() {
    bench::Run([] { kSerialPortSettings.Save({.port1 = {.baudIndex = 2, .nmeaOut = true}}); });
  }

  /** Sentences go out again, at their own speed. */
  static void ExpectPortAtWork() {
    Cable().TakeReceived();
    bench::Run([] { SerialServer().SendNmeaSentence("$PTEST"); });
    bench::Wait(2000);
    EXPECT_THAT(Cable().TakeReceived(), HasSubstr("$PTEST*"));
    EXPECT_EQ(Cable().Rates().back(), 4800);
  }
};

TEST_F(SerialUpdate, OfADisplayGoesOverARealLineInCheckedPackets) {
  const std::string image = Noise(2049);
  Browse({{"Display.cuf", image}});
  const int peer = posix_openpt(O_RDWR | O_NOCTTY);
  ASSERT_EQ(grantpt(peer) | unlockpt(peer), 0);
  Press("WPT*4 DOWN WPT");
  EXPECT_THAT(Screen(), HasSubstr("Browse Files"));
  UseDevice(ptsname(peer));
  Press("WPT*4");
  UseDevice({});
  Press("EXIT ENT MENU PAGES");
  EXPECT_THAT(Screen(), HasSubstr("A software update is in progress..."));

  std::string wanted = "\0"s + WithCrc8("\xAA\x55\x09\x05\x00\x03\x02\x97"s);
  const std::string padded = image + std::string(1023, '\xFF');
  for (const char n : {0, 1, 2}) wanted += WithCrc16("\0"s + n + padded.substr(n * 1024, 1024));
  std::string got;
  const auto read = [&](int waitMs) {
    char bytes[4096];
    pollfd line{peer, POLLIN, 0};
    const auto count = poll(&line, 1, waitMs) > 0 ? ::read(peer, bytes, sizeof bytes) : 0;
    got.append(bytes, std::max<ssize_t>(count, 0));
    return count > 0;
  };
  // What a pseudo terminal still holds is lost when it is closed, so the peer keeps it open.
  const int held = open(ptsname(peer), O_RDWR | O_NOCTTY);
  bench::Wait(6000);
  read(0);
  EXPECT_LE(got.size(), 10);  // it is erasing its flash
  bench::Wait(6000);
  while (got.size() < wanted.size() && read(5000)) continue;
  close(held), close(peer);
  EXPECT_EQ(got, wanted);
  EXPECT_THAT(Screen(), HasSubstr("Done sending image"));
  ExpectPortAtWork();
}

TEST_F(SerialUpdate, NamedAfterAModelFollowsInOnePiece) {
  const std::string image = Noise(300);
  Browse({{"Mareva-10D.cuf", image}});
  Press("WPT*5");
  bench::Wait(13000);
  EXPECT_THAT(
      Cable().TakeReceived(),
      testing::AllOf(HasSubstr(WithCrc8("\xAA\x55\x09\x05\x00\x01\x02\x97"s)),
                     HasSubstr(WithCrc8("\xAA\x55\x02\x00\x01\x2C\x02\x7A"s) + WithCrc16(image))));
  ExpectPortAtWork();
}

TEST_F(SerialUpdate, OverALineThatTakesNothingIsNoSuccess) {
  Browse({{"Display.cuf", Noise(10)}});
  Cable().SetRoom(0);
  Press("WPT*5");
  bench::Wait(32000);
  Cable().SetRoom(-1);
  EXPECT_THAT(Screen(), HasSubstr("The data could not be sent."));
  ExpectPortAtWork();
}

TEST_F(SerialUpdate, OfAGpsModuleGoesOutOfItsOwnPort) {
  const std::string image = Noise(1024);
  bench::Run([&] {
    const auto canvas = MakeRef<tCanvas>();
    canvas->Attach(tGraphics::CreateSurface({800, 600}));
    const tWindowHandle opener = MakeWindow({.key = kFreeStorageDialog, .canvas = canvas});
    Shell().OpenPopup(opener);
    RunSerialUpdate(*opener.Get(),
                    std::make_unique<tPacketJob>(tPacketJob::kGpsModule,
                                                 tByteArray(image.begin(), image.end())));
  });
  bench::Wait(4000);
  EXPECT_EQ(ReceiverCable().Rates().back(), 57600);
  EXPECT_THAT(ReceiverCable().TakeReceived(),
              testing::EndsWith(WithCrc8("\xAA\x55\x09\x03\x00\x01\x02\x97"s) +
                                WithCrc16("\0\0"s + image)));
  EXPECT_EQ(ShownGroup().front, kMessageBoxDialog);
}

TEST_F(SerialUpdate, OfAGpsChipGoesByItsAnswers) {
  const std::string downloader = Noise(100), firmware = Noise(65536 + 10);
  const auto block = [&](std::size_t at) {
    const std::string bytes = firmware.substr(at, 65536);
    const int sum = ByteSum16(Bytes(bytes));
    return "$$$$?" + bytes + static_cast<char>(sum) + static_cast<char>(sum >> 8);
  };
  const struct {
    std::string answers;
    const char* told;
  } chips[] = {{"NYY", "Done sending image"},
               {"YNNNNNNNNNN", "The device refuses the data."},
               {"Y", "Timeout sending packet"}};
  for (const auto& [answers, told] : chips) {
    SCOPED_TRACE(answers);
    Browse({{"GpsFlash.vup", firmware}, {"Sirfdl.bin", downloader}});
    Press("WPT*5");
    bench::Wait(1200);
    std::string got = Cable().TakeReceived();
    EXPECT_THAT(got, HasSubstr("S\0\0\0\0\x64"s + downloader + "\0\0\0\0"s));
    EXPECT_THAT(got, HasSubstr("$$$$?\x0A\x00\x01\x00"s));
    std::size_t at = 0;
    for (const char answer : answers) {
      bench::Wait(at == 0 ? 6000 : 200);
      got += Cable().TakeReceived();
      ASSERT_NE(got.find(block(at)), std::string::npos);
      got.clear();
      Cable().Send({answer});
      if (answer == 'Y') at += 65536;
    }
    bench::Wait(answers == "Y" ? 21000 : 1000);
    EXPECT_THAT(Screen(), HasSubstr(told));
    ExpectPortAtWork();
  }

  Browse({{"GpsFlash.vup", firmware}});
  Press("WPT*5");
  EXPECT_THAT(Screen(), HasSubstr("Sirfdl.bin not found"));
}

TEST_F(SerialUpdate, ForThisUnitIsShownAsItComes) {
  bench::Run([] { PcLink().Open(1); });
  Cable().Send(WithCrc8("\xAA\x55\x02\x00\x00\x10\x02\x07"s));
  EXPECT_THAT(Screen(), testing::AllOf(HasSubstr("Wrong product (2,7 != 2,122)"),
                                       testing::Not(HasSubstr("in progress"))));

  const std::string payload = WithCrc16(Noise(1022));
  Cable().Send(WithCrc8("\xAA\x55\x02\x00\x03\xFE\x02\x7A"s) + payload.substr(0, 512));
  EXPECT_THAT(Screen(), testing::AllOf(HasSubstr("512/1024"), HasSubstr("50%")));
  Cable().Send(payload.substr(512));
  bench::Wait(200);
  EXPECT_THAT(Screen(), HasSubstr("Success!"));

  Cable().TakeReceived();
  Press("ENT");
  EXPECT_EQ(Cable().TakeReceived(), WithCrc8("\xAA\x55\x07\0\0\0\0\0"s));
  bench::Wait(4000);
  Press("EXIT");
  EXPECT_THAT(Screen(), testing::Not(HasSubstr("Software Update")));
  bench::Run([] { PcLink().Close(); });
}

}  // namespace
