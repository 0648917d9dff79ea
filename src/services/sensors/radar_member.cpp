#include "services/sensors/radar_member.h"

#include "host/clock.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/log_recorder.h"
#include "services/sensors/radar_control.h"
#include "ui/shell/unit_steps.h"

void tRadarMember::OnSpoke(const tRadarSpokeEvent& event) {
  for (tLogRecorder* recorder : LogRecorders()) recorder->WriteSpoke(event.spoke);
}

void tRadarMember::OnNavData(const tRadarNavDataEvent& event) {
  const auto guard = Guard();
  log = event.log;
  logMs = host::TheClock().Milliseconds();
}

void tRadarMember::SetAlarmSettings(const tRadarAlarmSettings& settings) {
  const auto guard = Guard();
  alarms = settings;
  isFirstRaised &= alarms.firstOn;
  isSecondRaised &= alarms.secondOn;
}

tRadarMember& RadarMember() {
  static auto& member = *new tRadarMember;
  return member;
}

void StartRadarMember() {
  auto& mail = EventGenerator().mail;
  mail.Handle<tRadarSpokeEvent>([](auto& event) { RadarMember().OnSpoke(event); });
  mail.Handle<tRadarNavDataEvent>([](auto& event) { RadarMember().OnNavData(event); });
  WhenSaved<tRadarAlarmSettings>([](auto& alarms) { RadarMember().SetAlarmSettings(alarms); });
  AddUnitStep(tUnitMoment::DevicesOff, [] { RadarControl().PowerOff(); });
}
