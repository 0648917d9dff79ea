#pragma once

#include <vector>

#include "recordings/log_path.h"
#include "ui/toolkit/window.h"

/** Starts and stops a recording: on which card, under what name, and for how long there is room.
 *  The sonar's and the radar's dialog derive from it, lay out the controls with these ids, and say
 *  where their settings are kept. */
class tLogDialog : public tWindow {
 public:
  enum { kStart, kBrowse, kName, kCard, kTimeLeft, kFirstOwnControl };

  tLogDialog(const tWindowOrder& order, tSize size, const tLogKind& kind);

  void Open() override;
  void OnDataChanged() override;
  void OnControlChanged(int id) override;
  void OnControlActivated(int id) override;
  void OnTimer(int event) override;
  void TakeEntries() override;

 protected:
  struct tLog {
    bool on;
    tString path;
  };

  virtual tLog LoadLog() const = 0;
  /** With what the dialog's own controls say. `now` is seconds since 2000, 0 without a date. */
  virtual void SaveLog(const tLog& log, std::int32_t now) = 0;
  /** 0 when it is not known. */
  virtual std::int64_t BytesPerSecond() const = 0;

 private:
  void ListCards(const tLog& log);
  int ChosenDrive() const;
  tString ChosenPath() const;
  void ShowTimeLeft();
  void Save(bool on, const tString& path);
  void Switch(bool on, const tString& path);

  const tLogKind kind;
  std::vector<int> drives;  // as listed
};
