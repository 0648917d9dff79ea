#include "nav/nmea0183/send_sentences.h"

#include <mutex>

#include "nav/nmea0183/output_pace.h"
#include "nav/serial/serial_server.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "services/sensors/sonar_member.h"

namespace {

constexpr struct {
  std::size_t sensor;
  std::uint32_t sentences;
} kOfSonar[] = {{tWaterSensor::Sounder, kSendDpt | kSendDbt},
                {tWaterSensor::SpeedSensor, kSendVlw | kSendVhw},
                {tWaterSensor::Thermometer, kSendMtw}};

std::optional<double> Valid(const tDataValueList& values, int type, int modifier = 0) {
  tDataIdent ident;
  ident.datatype = type;
  ident.datamodifier = static_cast<std::uint8_t>(modifier);
  const tDataValue* found = values.Find(ident);
  return found && found->IsValid() ? std::optional(found->value) : std::nullopt;
}

void AddSonar(tNmeaOutput& news) {
  std::lock_guard guard(EventGenerator().mutex);
  const tSonarMember& sonar = SonarMember();
  const tOwnSensors& sensors = OwnSensors();
  if (sonar.depth.isValid) news.depth = sonar.depth.value;
  news.keelOffset = sonar.calibration.keelOffset;
  news.waterSpeed = Valid(sensors.sonar.values, kSpeedData, kThroughWater);
  news.waterDistance = sonar.distance;
  news.temperature = Valid(sensors.temperature.values, kTemperatureData);
}

}  // namespace

void SendSentences(tNmeaOutput news) {
  static tOutputPace pace;
  if (!pace.IsDue(kSerialPortSettings.Load())) return;
  AddSonar(news);
  std::uint32_t chosen = kBeaconSettings.Load().outputSentenceMask;
  for (const auto& [sensor, sentences] : kOfSonar) {
    if (!MayTellSonar(sensor)) chosen &= ~sentences;
  }
  for (const auto& sentence : BuildSentences(chosen, news)) {
    SerialServer().SendNmeaSentence(sentence);
  }
}
