#include "nav/serial/receiver_link.h"

#include <gmock/gmock.h>

#include "nav/serial/serial_bench.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/** Message 1000 with the words 1 and 2. */
const std::string kMessage("\xFF\x81\xE8\x03\x02\x00\x00\x00\x17\x7A\x01\x00\x02\x00\xFD\xFF", 16);

class ReceiverLink : public tSerialBench {
 protected:
  tReceiverLink receiver;

  void SetUp() override {
    tSerialBench::SetUp();
    receiver.Open(9600);
  }
  void TearDown() override {
    receiver.Close();
    tSerialBench::TearDown();
  }
  void Hear(const std::string& bytes) {
    cables[0].Send(bytes);
    bench::Wait(100);
  }
};

TEST_F(ReceiverLink, FollowsTheReceiverBetweenItsProtocols) {
  Hear("$GPGLL,1*00\r\n");
  EXPECT_TRUE(receiver.IsNmea());
  Hear(kMessage);
  EXPECT_FALSE(receiver.IsNmea());
  ASSERT_EQ(heard.messages.size(), 1u);
  EXPECT_EQ(heard.messages[0].id, 1000);
  EXPECT_THAT(heard.messages[0].words, ElementsAre(1, 2));

  Hear("$GPGLL,2*00\r\n");
  bench::Wait(2900);
  EXPECT_TRUE(receiver.IsNmea());
  Hear("$GPGLL,3*00\r\n");
  EXPECT_THAT(heard.sentences, ElementsAre("0$GPGLL,1*00", "0$GPGLL,3*00"));
}

TEST_F(ReceiverLink, IsNotLostToNoise) {
  Hear("\xFF\x81\xFF\x81$GPGLL,1*00\r\n");
  Hear("\xFF\x81 at the wrong speed \xFF\x81\r\n");
  Hear("$GPGLL,2*00\r\n");
  EXPECT_THAT(heard.sentences, ElementsAre("0$GPGLL,1*00", "0$GPGLL,2*00"));
}

TEST_F(ReceiverLink, SpeaksBothProtocols) {
  receiver.Send("$PRWIIPRO,,RBIN");
  receiver.Send(tReceiverMessage{1000, {1, 2}, 0});
  bench::Wait(100);
  cables[0].Send(cables[0].TakeReceived().substr(1));
  bench::Wait(100);
  EXPECT_EQ(heard.messages.size(), 1u);
  EXPECT_THAT(heard.sentences, ElementsAre("0$PRWIIPRO,,RBIN*0F"));
}

TEST_F(ReceiverLink, KeepsItsSpeedWhileSomebodyElseTalksToTheReceiver) {
  receiver.LockBaud(true);
  receiver.SetBaud(4800);
  receiver.LockBaud(false);
  receiver.Bridge(1);
  receiver.SetBaud(4800);
  bench::Wait(100);
  EXPECT_THAT(cables[0].Rates(), ElementsAre(9600));
  receiver.Bridge({});
  receiver.SetBaud(4800);
  bench::Wait(100);
  EXPECT_THAT(cables[0].Rates(), ElementsAre(9600, 4800));
}

}  // namespace
