#include "nav/serial/serial_bench.h"

#include "kernel/server.h"
#include "nav/serial/serial_server.h"
#include "services/eventgen/event_generator.h"
#include "services/services.h"

tHeard tSerialBench::heard;

void StartListener() {
  StartServer(tComponent::Gps, [](const tRef<tMessage>& message) {
    tHeard& heard = tSerialBench::heard;
    if (message->code == tSentenceMail::kCode) {
      const auto& mail = message->As<tSentenceMail>();
      heard.sentences.push_back(std::to_string(mail.port) + mail.sentence);
    } else if (message->code == tReceiverMail::kCode) {
      heard.messages.push_back(message->As<tReceiverMail>().message);
    } else if (message->code == tBeaconMail::kCode) {
      heard.beacons.push_back(message->As<tBeaconMail>().status);
    }
  });
}

namespace {

const bench::tServices started{{"EventGenerator", 140, tTaskRow::Task,
                                [] {
                                  StartServices();
                                  StartSerial();
                                  EventGeneratorMain();
                                }},
                               {"SerialServer", 100, tTaskRow::Server, StartSerialServer},
                               {"GPS", 100, tTaskRow::Server, StartListener}};

}  // namespace

void tSerialBench::SetUp() {
  bench::Wait(10);
  tSerialPorts::SetLineSource([this](int port) { return cables.at(port).Plug(); });
  heard = {};
}

void tSerialBench::TearDown() {
  tSerialPorts::CloseAll();
  tSerialPorts::SetLineSource(nullptr);
}

std::string tSerialBench::Written(int port) {
  std::string text = cables.at(port).TakeReceived();
  std::erase(text, '\0');
  return text;
}
