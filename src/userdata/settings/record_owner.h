#pragma once

#include "core/news.h"

template <class T>
inline constinit tNews<const T&> gRecordSaved;

/** Who works with a settings record hears of every Save. Any number may, from their start on:
 *
 *      WhenSaved<tGpsAlarmSettings>([](const tGpsAlarmSettings& alarms) { ... });
 */
template <class T>
void WhenSaved(typename tNews<const T&>::tListener listener) {
  gRecordSaved<T>.Listen(std::move(listener));
}

/** For the records' `onSave`. */
template <class T>
void TellOwner(const T& value) {
  gRecordSaved<T>.Tell(value);
}
