#pragma once

#include <functional>

#include "storage/file_info.h"
#include "ui/toolkit/window.h"

/** What the pages of "Transfer My Data" know from their screen. */
struct tTransferScreenState {
  static constexpr int kNoCard = -1;

  bool isLoading = false;
  bool isBusy = false;
  int drive = kNoCard;
};

/** A kind of data that goes to a card and back. Texts are English. */
struct tTransferKind {
  tWindowKey key;
  const char* title;
  const char* usualName;
  const char* extension;
  /** Of the files that are offered for loading. */
  std::array<int, 2> fileTypes;
  /** How it can be saved. */
  const char* optionsLabel;
  std::array<const char*, 2> options;
  int usualOption;
  const char *saveHelp, *loadHelp;
  /** False when the work could not be started; else its last event will come. */
  bool (*load)(std::int32_t fileId);
  bool (*save)(int drive, const tString& name, int option);
};

/** A file to load, or a name to save under. */
class tTransferPage : public tWindow {
 public:
  /** Runs the work that it is given, and shows its progress. */
  using tStart = std::function<void(const std::function<bool()>& work)>;

  /** The state is the parent's. */
  tTransferPage(tWindow& parent, const tTransferKind& kind, const tTransferScreenState& state,
                tStart start);

  void BuildControls() override;
  void Open() override;
  void OnDataChanged() override;
  void OnControlActivated(int id) override;

 private:
  void ListFiles();
  const tFileInfo& Chosen();
  void Save();

  const tTransferKind& kind;
  const tTransferScreenState& state;
  const tStart start;
  std::vector<tFileInfo> files;  // of the list
  bool wasBusy = false;
};
