#include "nav/gps_bench.h"

#include <cstdio>

#include "kernel/host/serial_ports.h"
#include "kernel/server.h"
#include "nav/gps/gps.h"
#include "nav/serial/serial_server.h"
#include "services/eventgen/event_generator.h"
#include "services/services.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_receiver.h"

tGpsBench::tHeard tGpsBench::heard;

namespace {

constexpr auto Server = tTaskRow::Server;

const bench::tServices started{
    {"DataStorage", 160, Server, [] { StartServerWithoutAddress(tComponent::DataStorage); }},
    {"EventGenerator", 140, tTaskRow::Task,
     [] {
       StartServices();
       StartSerial();
       StartGps();
       EventGeneratorMain();
     }},
    {"SerialServer", 100, Server, StartSerialServer},
    {"GPS", 100, Server, StartGpsServer}};

template <class Message>
void Hear(tGpsNews news, auto take) {
  EventGenerator().mail.Handle<Message>(take);
  GPS().Subscribe(news, 0, EventGenerator().Address());
}

}  // namespace

void tGpsBench::SetUp() {
  static const bool isListening = [] {
    bench::Run([] {
      Hear<tGpsTimeMessage>(tGpsNews::Time, [](auto& m) { heard.times.push_back(m.news); });
      Hear<tGpsFixMessage>(tGpsNews::Fix, [](auto& m) { heard.fixes.push_back(m.fix); });
      Hear<tSatelliteMessage>(tGpsNews::Satellites,
                              [](auto& m) { heard.satellites.push_back(m.news); });
      Hear<tCorrectionMessage>(tGpsNews::Corrections,
                               [](auto& m) { heard.corrections.push_back(m.news); });
    });
    return true;
  }();
  ASSERT_TRUE(isListening);
  tDataStorageProxy::SetStore(nullptr);
  tSerialPorts::SetLineSource([this](int port) { return cables.at(port).Plug(); });
  UsePorts({});
  bench::Run([] { kGpsSimulator.Save({}); });
  bench::Wait(8000);
  heard = {};
}

void tGpsBench::TearDown() {
  tSerialPorts::CloseAll();
  tSerialPorts::SetLineSource(nullptr);
}

void tGpsBench::UsePorts(const tSerialPortSettings& ports) {
  bench::Run([&] { kSerialPortSettings.Save(ports); });
}

tSerialPortSettings tGpsBench::ReceiverOnPort1(int baudIndex) {
  tSerialPortSettings ports;
  ports.port1.baudIndex = baudIndex;
  ports.port1GpsIn = true;
  return ports;
}

std::string Wire(const std::string& fields) {
  unsigned sum = 0;
  for (const char c : fields) sum ^= static_cast<unsigned char>(c);
  char end[8];
  std::snprintf(end, sizeof end, "*%02X\r\n", sum);
  return '$' + fields + end;
}
