#include "bench/boat/bus_boat.h"
#include "dialogs/service/workshop.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/reprogramming.h"

namespace {

using bench::Press;
using testing::AllOf;
using testing::HasSubstr;

constexpr std::uint16_t kSpeedSensor = 0x0180;

class BusUpdate : public tWorkshop {
 protected:
  BusUpdate() {
    bench::Run([] { *BusData() = {}; });
    file.replace(12, 2, "\x80\x01");
  }

  void AddSensor(std::uint8_t address, std::uint16_t model = kSpeedSensor) {
    boat.Add({.address = address,
              .name = {.uniqueNumber = address + 1000U},
              .modelNumber = model,
              .hear = [this](tBoatDevice& device, const tN2kMessage& message) {
                if (message.pgn != kImagePacketPgn) return;
                packets[device.address][*message.Raw<std::uint16_t>(4)].assign(
                    message.Bytes().begin() + 6, message.Bytes().end());
              }});
  }
  void Say(std::uint8_t address, std::uint32_t value, bool isPacketRequest = false) {
    boat.Send(address, tImageStatus{isPacketRequest, value}.Message());
    bench::Wait(1000);
  }
  void Begin() {
    Browse({{"Speed.vup", file}});
    Press("ENT DOWN ENT LEFT ENT");
  }
  std::string Rebuilt(std::uint8_t address) {
    std::string image;
    for (const auto& [number, bytes] : packets[address]) image += bytes;
    return image;
  }

  tBusBoat boat{Bus()};
  std::string file = Noise(5000);
  std::map<int, std::map<int, std::string>> packets;  // by address and number
};

TEST_F(BusUpdate, GoesOutWhenAllThatNeedItAreReady) {
  for (const std::uint8_t address : {40, 41, 42}) AddSensor(address);
  Begin();
  EXPECT_THAT(Screen(), AllOf(HasSubstr("Updating VS-100 Speed"), HasSubstr("41/1041 Ready")));
  const auto offers = boat.TakeHeard(kImageOfferPgn);
  ASSERT_EQ(offers.size(), 1);
  EXPECT_EQ(tImageOffer::Read(offers[0])->size, 5000);

  Say(42, tImageStatus::NotNewer);
  EXPECT_THAT(Screen(), HasSubstr("is not newer"));
  Press("EXIT");
  for (const std::size_t sent : {0, 32}) {
    Say(40, tImageStatus::Ready);
    EXPECT_EQ(packets[40].size(), sent);
    Say(41, tImageStatus::Ready);
    bench::Wait(2000);
  }
  EXPECT_EQ(Rebuilt(40), file + std::string(64 * 128 - 5000, '\xFF'));

  Say(40, tImageStatus::Complete);
  EXPECT_THAT(Screen(), HasSubstr("100% 40/1040 Complete"));
  boat.TakeHeard(kRequestPgn);
  Say(41, tImageStatus::Complete);
  EXPECT_THAT(Screen(), AllOf(HasSubstr("Reprogram successful!"), HasSubstr("File Information")));

  constexpr std::uint32_t kPositionPgn = 129029;
  std::vector<std::uint32_t> asked;
  for (const tN2kMessage& request : boat.TakeHeard(kRequestPgn)) {
    asked.push_back(*request.Raw<std::uint16_t>(0) | *request.Raw<std::uint8_t>(2) << 16);
  }
  EXPECT_THAT(asked, testing::Contains(kPositionPgn));
}

TEST_F(BusUpdate, GoesOnBehindWhatADeviceHasFetchedWhileItWaited) {
  file = Noise(20000);
  file.replace(12, 2, "\x80\x01");
  for (const std::uint8_t address : {40, 41}) AddSensor(address);
  Begin();
  for (int block = 0; block < 2; ++block) {
    for (const std::uint8_t address : {40, 41}) Say(address, tImageStatus::Ready);
    bench::Wait(2000);
  }
  boat.At(41).isOn = false;
  for (int packet = 64; packet < 96; ++packet) Say(40, packet, true);
  packets.clear();
  Say(40, tImageStatus::Ready);
  bench::Wait(2000);
  ASSERT_EQ(packets[40].size(), 32);
  EXPECT_EQ(packets[40].begin()->first, 96);
}

TEST_F(BusUpdate, OfGaugesWaitsForNoneOfThem) {
  file.replace(12, 2, "\x59\x02");
  for (const std::uint8_t address : {40, 41}) AddSensor(address, 601);
  Begin();
  Say(40, tImageStatus::Ready);
  bench::Wait(2000);
  EXPECT_EQ(packets[40].size(), 32);
  Say(40, tImageStatus::Complete);
  EXPECT_THAT(Screen(), HasSubstr("Reprogram successful!"));
}

TEST_F(BusUpdate, KnowsADeviceAgainAtAnotherAddress) {
  AddSensor(40);
  Begin();
  boat.At(40).isOn = false;
  boat.Add({.address = 50, .name = boat.At(40).name});
  bench::Wait(500);
  Say(50, tImageStatus::Ready);
  EXPECT_THAT(Screen(), AllOf(HasSubstr("50/1040"), testing::Not(HasSubstr("40/1040"))));
}

TEST_F(BusUpdate, IsNotPiledUpByADeviceThatStartsOverAndOver) {
  AddSensor(40);
  Begin();
  for (int i = 0; i < 10; ++i) {
    for (const std::uint32_t code : {tImageStatus::WantsOffer, tImageStatus::Ready}) {
      boat.Send(40, tImageStatus{false, code}.Message());
    }
  }
  bench::Wait(20000);
  EXPECT_LT(boat.TakeHeard(kImagePacketPgn).size(), 3 * 32);
}

TEST_F(BusUpdate, SendsNothingThatTheFileHasNoPlaceFor) {
  constexpr int kLimit = 5000 / 128 + 32;
  AddSensor(40);
  Begin();
  Say(40, tImageStatus::Ready | 6 << 8);
  for (const int packet : {kLimit, -1, kLimit - 1}) Say(40, packet, true);
  EXPECT_EQ(packets[40].size(), 1);
  for (int i = 0; i < 5; ++i) Say(40, tImageStatus::Ready), bench::Wait(1500);
  EXPECT_EQ(packets[40].size(), kLimit);

  Browse({{"Short.vup", file.substr(0, 13)}});
  Press("ENT DOWN ENT");
  EXPECT_THAT(Screen(), HasSubstr("Error loading file."));
}

TEST_F(BusUpdate, ThatFailsEndsInABox) {
  AddSensor(40);
  Begin();
  Say(40, tImageStatus::Failed);
  EXPECT_THAT(Screen(), HasSubstr("Some devices had checksum errors"));
  Press("EXIT");
  EXPECT_THAT(Screen(), HasSubstr("File Information"));

  Begin();
  Say(40, tImageStatus::Ready);
  bench::Wait(51000);
  EXPECT_THAT(Screen(), HasSubstr("Some devices timed out"));
  Press("ENT");
  EXPECT_THAT(Screen(), HasSubstr("File Information"));
}

TEST_F(BusUpdate, MayBeTriedOnADeviceThatHasNoName) {
  Begin();
  EXPECT_THAT(Screen(), HasSubstr("Do you want to try anyway?"));
  Press("LEFT ENT");
  EXPECT_THAT(Screen(), HasSubstr("A software update is in progress..."));
  Say(77, tImageStatus::Ready);
  EXPECT_THAT(Screen(), HasSubstr("81%"));
  Say(77, tImageStatus::Complete);
  EXPECT_THAT(Screen(), HasSubstr("Reprogram successful!"));
}

TEST_F(BusUpdate, ForThisUnitIsShownAndItsFailureTold) {
  const std::vector<std::uint8_t> image(8000);
  for (int attempt = 0; attempt < 2; ++attempt) {
    boat.Send(40, tImageOffer{.checksum = 1, .size = 8000}.Message());
    for (int packet = 0; packet < 64; ++packet) {
      bench::Wait(50);
      if (packet == 32) {
        EXPECT_THAT(Screen(), AllOf(HasSubstr("Software Update"), HasSubstr("51%")));
      }
      boat.Send(40, ImagePacketMessage(kUnitProductCode, packet, image));
    }
    EXPECT_THAT(Screen(), HasSubstr("Checksum error in data transfer."));
    Press("ENT");
    EXPECT_THAT(Screen(), Not(HasSubstr("Software Update")));
  }
}

}  // namespace
