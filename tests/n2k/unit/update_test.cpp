#include <gmock/gmock.h>

#include "core/checksum.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/software_updates.h"
#include "n2k/unit/unit_on_bus.h"

namespace {

using tState = tImageReceiver::tState;
constexpr std::uint8_t kOther = 60;

tImage Image(std::size_t size) {
  std::vector<std::uint8_t> bytes(size);
  for (std::size_t i = 0; i < size; ++i) bytes[i] = static_cast<std::uint8_t>(i * i >> 3);
  return std::make_shared<const std::vector<std::uint8_t>>(std::move(bytes));
}

tImageOffer OfferOf(const tImage& image) {
  return {.checksum = ByteSum16(Tail(*image, 256)),
          .size = static_cast<std::uint32_t>(image->size())};
}

/** A second unit at the other end of the bus, which loses every 199th frame either way. */
class tSecondUnit : host::CanLine {
 public:
  explicit tSecondUnit(tCanBus& bus) : bus(bus) {
    bus.Listen([this](const tCanFrame& frame) {
      if (!IsLost()) waiting.push_back(frame);
    });
    stack.Open(*this, {.name = tNameFields{.uniqueNumber = 9}.ToWire()}, kOther, 0);
    Run(500);
  }
  ~tSecondUnit() override { bus.Listen({}); }

  void Run(
      int ms, const std::function<bool()>& isDone = [] { return false; }) {
    for (const int end = nowMs + ms; nowMs < end && !isDone(); nowMs += 5) {
      stack.Poll(nowMs, [this](const tN2kMessage& message) {
        if (message.pgn == kImageOfferPgn) receiver.OnOffer(message, nowMs);
        if (message.pgn == kImagePacketPgn) receiver.OnPacket(message, nowMs);
        if (message.pgn == kImageStatusPgn) onStatus(tImageStatus::Read(message).value());
      });
      if (nowMs % 100 == 0) sender.Step(), receiver.Step(nowMs);
      bench::Wait(5);
    }
  }

  tN2kStack stack;
  tImageSender sender{stack};
  tImageReceiver receiver{stack};
  std::function<void(const tImageStatus&)> onStatus;

 private:
  bool IsLost() { return ++frames % 199 == 0; }
  bool Read(tCanFrame& frame) override {
    if (waiting.empty()) return false;
    frame = waiting.front();
    waiting.pop_front();
    return true;
  }
  bool Write(const tCanFrame& frame) override {
    if (!IsLost()) bus.Send(frame);
    return true;
  }

  tCanBus& bus;
  std::deque<tCanFrame> waiting;
  int frames = 0;
  int nowMs = 0;
};

/** What the screen of the sending unit does. */
struct tCourier {
  void OnStatus(auto& sender, const tImageStatus& status) {
    if (status.isPacketRequest) {
      ++repeats;
      sender.SendPacket(static_cast<int>(status.value));
    } else if (status.Code() == tImageStatus::Ready) {
      sender.QueuePackets(std::exchange(next, next + status.Packets()), status.Packets());
    } else {
      result = status.Code();
    }
  }
  int next = 0;
  int repeats = 0;
  int result = 0;
};

class Update : public tUnitOnBus {
 protected:
  static tState State() {
    return Ask([] { return N2kSoftwareUpdates().Received().state; });
  }
};

TEST_F(Update, ReachesAnotherUnitThoughPacketsAreLost) {
  tSecondUnit other(bus);
  tCourier courier;
  const tImage image = Image(20000);
  tSoftwareUpdates& updates = N2kSoftwareUpdates();
  bench::Run([&] {
    updates.Watch([&](auto& status) { courier.OnStatus(updates, status); });
    updates.BeginSending(kUnitProductCode, image);
    N2kSend(OfferOf(image).Message());
  });
  other.Run(60000, [&] { return courier.result != 0; });
  bench::Run([&] { updates.EndSending(), updates.Watch({}); });
  EXPECT_EQ(courier.result, tImageStatus::Complete);
  EXPECT_EQ(other.receiver.Progress().state, tState::Verified);
  EXPECT_GT(courier.repeats, 10);
}

TEST_F(Update, ComesFromAnotherUnitAndIsChecked) {
  for (const bool isSound : {false, true}) {
    tSecondUnit other(bus);
    tCourier courier;
    other.onStatus = [&](auto& status) { courier.OnStatus(other.sender, status); };
    const tImage image = Image(4096);
    tImageOffer offer = OfferOf(image);
    offer.checksum ^= !isSound;
    other.sender.Begin(kUnitProductCode, image);
    other.stack.Send(offer.Message());
    other.Run(60000, [&] { return courier.result != 0; });
    EXPECT_EQ(courier.result, isSound ? tImageStatus::Complete : tImageStatus::Failed);
    EXPECT_EQ(courier.next, 64);  // a block more than it fills

    other.sender.QueuePackets(64, 32);
    other.Run(1000);
    EXPECT_EQ(State(), isSound ? tState::Verified : tState::Failed);
  }
}

TEST_F(Update, RefusesImpossibleSizesAndGivesUpOnASenderWhoHasGone) {
  tBusBoat boat(bus);
  boat.Add({kOther + 1}).report = [](auto&) { return std::vector{DepthMessage(20, 0)}; };
  const auto answerTo = [&](const tImageOffer& offer) {
    boat.Send(kOther, offer.Message());
    bench::Wait(50);
    const auto answers = boat.TakeHeard(kImageStatusPgn);
    return answers.empty() ? 0 : tImageStatus::Read(answers[0])->Code();
  };
  EXPECT_EQ(answerTo({.modelNumber = 82, .size = 300}), 0);
  EXPECT_EQ(answerTo({.size = 256}), tImageStatus::Failed);
  EXPECT_EQ(answerTo({.size = 0xFFFFF000}), tImageStatus::Failed);
  const tImage image = Image(300);
  EXPECT_EQ(answerTo(OfferOf(image)), tImageStatus::Ready);

  for (int packet = 0; packet < 32; ++packet) {
    boat.Send(kOther + 1, ImagePacketMessage(kUnitProductCode, packet, *image));
    bench::Wait(900);
  }
  EXPECT_EQ(State(), tState::Receiving);
  EXPECT_EQ(Shown({kDepthData}, kOther + 1), "--- ft");
  bench::Wait(2500);
  EXPECT_EQ(State(), tState::Failed);
  EXPECT_EQ(Shown({kDepthData}, kOther + 1), "20.0 ft");
}

TEST_F(Update, IsFoundOnACardForDevicesWithOlderSoftware) {
  constexpr std::uint16_t kGauge = 601;
  const auto found = [] { return Ask([] { return BusData()->updates; }); };
  tBusBoat boat(bus);
  boat.Add({.address = kOther, .modelNumber = kGauge});  // has 1.2.3
  for (const char build : {3, 4}) {
    std::string file = {1, 2, build};
    file.resize(300);
    file[12] = kGauge & 0xFF;
    file[13] = kGauge >> 8;
    ChangeCard("gauge.vup", file);
    bench::Run([] { N2kRequestDeviceInfo(kOther); });
    bench::Wait(1000);
    EXPECT_EQ(found().size(), build > 3 ? 1U : 0U);
    ChangeCard();
  }
  EXPECT_EQ(found().at(0).modelNumber, kGauge);
}

TEST_F(Update, OfAnotherDeviceIsToldOnce) {
  tBusBoat boat(bus);
  boat.Add({.address = kOther, .model = "Gauge"});
  bench::Wait(1000);
  for (const char* told : {"Gauge is being updated.", ""}) {
    boat.Send(kOther, tImageStatus{.value = tImageStatus::Ready}.Message());
    bench::Wait(50);
    EXPECT_EQ(TakeAlarm(), told);
  }
}

}  // namespace
