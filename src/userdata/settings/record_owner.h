#pragma once

#include <functional>

/** The service that works with a settings record, and hears of every Save. It enters itself when it
 *  starts:
 *
 *      gRecordOwner<tGpsAlarmSettings> = [](const tGpsAlarmSettings& alarms) { ... };
 *
 *  Until then a Save only keeps the record. */
template <class T>
inline std::function<void(const T&)> gRecordOwner;

/** For the records' `onSave`. */
template <class T>
void TellOwner(const T& value) {
  if (gRecordOwner<T>) gRecordOwner<T>(value);
}
