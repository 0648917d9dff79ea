#include "bench/task_bench.h"
#include "services/alarms/alarm_manager.h"
#include "services/audio/audio.h"
#include "services/eventgen/event_generator.h"
#include "services/services.h"

namespace {

/** The services that the tests of this folder run on: bench::Run and bench::Wait start them. */
const bench::tServices started{{"Audio", 210, tTaskRow::Task, AudioMain},
                               {"Alarms", 130, tTaskRow::Server, StartAlarmsServer},
                               {"EventGenerator", 140, tTaskRow::Task, [] {
                                  StartServices();
                                  EventGeneratorMain();
                                }}};

}  // namespace
