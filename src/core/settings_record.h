#pragma once

#include <optional>

#include "core/settings_store.h"
#include "core/text/string.h"

/** One description makes a settings record: a struct whose initial values are the defaults and
 *  whose Fields() tells their order and widths in the stream, once for reading and writing.
 *
 *      struct tAudioSettings {
 *        bool keySounds = true;
 *        bool alarmSounds = true;
 *        int volume = 1024;
 *        tAlarmStyle style = tAlarmStyle::Beeps;
 *
 *        void Fields(auto& record) { record.Bool(keySounds, alarmSounds).Int16(volume, style); }
 *      };
 *      inline constexpr tSettingsRecord<tAudioSettings> kAudioSettings{.number = 3};
 *
 *      tAudioSettings audio = kAudioSettings.Load();
 *      audio.volume = 512;
 *      kAudioSettings.Save(audio);    // kept, and in the flash at power-off the latest
 *      kAudioSettings.Commit();       // in the flash now
 *
 *  A struct with a `void Mend()` has it called after each load: what a damaged record may have put
 *  out of range is put right there, before anyone uses it as an index. */
template <class T>
struct tSettingsRecord {
  enum tWhenMissing { Write, WriteAndCommit, Leave };

  int number;
  /** Where the initial values will not do, because the model or the maps decide. */
  T (*defaults)() = [] { return T(); };
  /** What Load does with a record that is not there or ends early. */
  tWhenMissing whenMissing = Write;
  /** Told after each Save. */
  void (*onSave)(const T&) = nullptr;

  /** Always complete: what the store lacks has its default. */
  T Load(int subRecord = 0) const;
  /** Nothing when the store has no such record, and nothing is written then. */
  std::optional<T> LoadStored(int subRecord = 0) const;
  /** False when the store refuses it. */
  bool Save(const T& value, int subRecord = 0) const;
  bool Commit(int subRecord = 0) const {
    return SettingsStore().SaveSetting(number, subRecord) == 0;
  }

 private:
  bool Decode(T& value, int subRecord, bool& complete) const;
  bool Store(T value, int subRecord) const;
};

/** What Fields() is given. Each call names the width in the stream and takes any number of fields,
 *  whole arrays among them, of any integer, bool or enum type. */
template <bool kWriting>
class tRecordFields {
 public:
  explicit tRecordFields(tStream& stream) : stream(stream) {}

  // clang-format off
  tRecordFields& Bool(auto&... v) { return Each<std::uint8_t>(v...); }
  tRecordFields& Int8(auto&... v) { return Each<std::int8_t>(v...); }
  tRecordFields& UInt8(auto&... v) { return Each<std::uint8_t>(v...); }
  tRecordFields& Int16(auto&... v) { return Each<std::int16_t>(v...); }
  tRecordFields& UInt16(auto&... v) { return Each<std::uint16_t>(v...); }
  tRecordFields& Int32(auto&... v) { return Each<std::int32_t>(v...); }
  tRecordFields& UInt32(auto&... v) { return Each<std::uint32_t>(v...); }
  tRecordFields& Float(auto&... v) { return Each<float>(v...); }
  tRecordFields& Double(auto&... v) { return Each<double>(v...); }
  tRecordFields& Text(auto&... v) { return Each<tString>(v...); }
  /** Fields with a Fields() of their own. */
  tRecordFields& Part(auto&... v) { (v.Fields(*this), ...); return *this; }
  // clang-format on

 private:
  template <class Wire>
  tRecordFields& Each(auto&... v) {
    (One<Wire>(v), ...);
    return *this;
  }
  template <class Wire, class T>
  void One(T& v) {
    if constexpr (std::is_same_v<T, tString>) {
      kWriting ? stream.WriteString(v) : stream.ReadString(v);
    } else if constexpr (requires { std::begin(v); }) {
      for (auto& element : v) One<Wire>(element);
    } else if constexpr (kWriting) {
      stream.Write(static_cast<Wire>(v));
    } else {
      stream.Read<Wire>(v);
    }
  }

  tStream& stream;
};

template <class T>
bool tSettingsRecord<T>::Decode(T& value, int subRecord, bool& complete) const {
  tMemoryStream stream;
  if (SettingsStore().ReadSetting(number, subRecord, stream) != 0) return false;
  tRecordFields<false> fields(stream);
  value.Fields(fields);
  if constexpr (requires { value.Mend(); }) value.Mend();
  complete = !stream.Underflow();
  return true;
}

template <class T>
bool tSettingsRecord<T>::Store(T value, int subRecord) const {
  tMemoryStream stream;
  tRecordFields<true> fields(stream);
  value.Fields(fields);
  return SettingsStore().WriteSetting(number, subRecord, stream) == 0;
}

template <class T>
T tSettingsRecord<T>::Load(int subRecord) const {
  T value = defaults();
  bool complete = false;
  Decode(value, subRecord, complete);
  if (!complete && whenMissing != Leave) {
    Store(value, subRecord);
    if (whenMissing == WriteAndCommit) Commit(subRecord);
  }
  return value;
}

template <class T>
std::optional<T> tSettingsRecord<T>::LoadStored(int subRecord) const {
  T value = defaults();
  bool complete = false;
  if (!Decode(value, subRecord, complete)) return std::nullopt;
  return value;
}

template <class T>
bool tSettingsRecord<T>::Save(const T& value, int subRecord) const {
  if (!Store(value, subRecord)) return false;
  if (onSave) onSave(value);
  return true;
}
