#include "nav/gps_bench.h"

#include <cstdio>

#include "kernel/host/serial_ports.h"
#include "kernel/server.h"
#include "kernel/start.h"
#include "nav/gps/gps.h"
#include "nav/navigation/navigation.h"
#include "nav/navigator/navigator.h"
#include "nav/serial/serial_server.h"
#include "services/eventgen/event_generator.h"
#include "services/services.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/recordings.h"

tGpsBench::tHeard tGpsBench::heard;

namespace {

constexpr auto Server = tTaskRow::Server;
/** A service that this program does not have lends its name. */
constexpr tComponent kListener = tComponent::Sonar;

const bench::tServices started{
    {"DataStorage", 160, Server, [] { StartServerWithoutAddress(tComponent::DataStorage); }},
    {"EventGenerator", 140, tTaskRow::Task,
     [] {
       StartServices();
       StartSerial();
       StartGps();
       StartNavigator();
       EventGeneratorMain();
     }},
    {"SerialServer", 100, Server, StartSerialServer},
    {"GPS", 100, Server, StartGpsServer},
    {"Navigation", 100, Server, StartNavigationServer},
    {"Listener", 100, Server, [] { tGpsBench::StartListener(); }}};

}  // namespace

void tGpsBench::StartListener() {
  static tServiceMail mail;
  mail.Handle<tGpsTimeMessage>([](auto& time) { heard.times.push_back(time.news); });
  mail.Handle<tGpsFixMessage>([](auto& message) { heard.fixes.push_back(message.fix); });
  mail.Handle<tSatelliteMessage>([](auto& sky) { heard.satellites.push_back(sky.news); });
  mail.Handle<tCorrectionMessage>([](auto& state) { heard.corrections.push_back(state.news); });
  StartServer(kListener, [](const tRef<tMessage>& message) { mail.Give(*message); });
  using enum tGpsNews;
  for (const tGpsNews news : {Time, Fix, Satellites, Corrections}) {
    GPS().Subscribe(news, 0, tComponentServer::Lookup(kListener).address);
  }
}

void tGpsBench::SetUp() {
  SetProgramPath("Mareva-10D");  // has a receiver inside
  tDataStorageProxy::SetStore(nullptr);
  tSerialPorts::SetLineSource([this](int port) { return cables.at(port).Plug(); });
  SerialServer().receiver.Close();  // opened again with the cable in it
  UsePorts({});
  bench::Run([] {
    kSonarSimulator.Save({});
    kRadarSimulator.Save({});
    kGpsSimulator.Save({});
  });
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
