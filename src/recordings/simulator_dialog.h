#pragma once

#include <vector>

#include "ui/toolkit/window.h"
#include "userdata/settings/recordings.h"

/** Chooses a recording that plays in place of what an instrument measures; also as a page of the
 *  dialog of all simulators. The sonar's and the radar's derive from it. */
class tSimulatorDialog : public tWindow {
 public:
  /** In English. */
  struct tTexts {
    const char* title;
    const char *on, *onHelp;
    const char *file, *fileHelp;
    const char* positionHelp;
  };

  /** Lists the files of these types (storage/file_type.h). */
  tSimulatorDialog(const tWindowOrder& order, const tTexts& texts, std::vector<int> fileTypes);

  void BuildControls() override;
  void OnDataChanged() override;
  void OnControlChanged(int id) override;
  void OnTimer(int) override { OnDataChanged(); }

 protected:
  virtual tPlayedRecording Load() const = 0;
  virtual void Save(const tPlayedRecording& played) = 0;

 private:
  void ListFiles(std::int32_t chosen);

  const tTexts texts;
  const std::vector<int> fileTypes;
  std::vector<std::int32_t> files;  // ids, as listed
};
