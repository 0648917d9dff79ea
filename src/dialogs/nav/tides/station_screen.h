#pragma once

#include "dialogs/nav/common/date_lists.h"
#include "dialogs/nav/tides/day_graph.h"
#include "ui/toolkit/window.h"

/** What the screens of tide and current stations share: the user picks a day, the search service is
 *  asked, and until it answers the graph says so. */
class tStationScreen : public tWindow {
 public:
  void Open() override;
  void OnDataChanged() override { Predict(); }
  void OnControlChanged(int) override;
  void OnTimer(int event) override;
  void Draw() override;

 protected:
  /** The labels of a screen take the ids from kFirstLabel on, without a gap. */
  enum { kMonth, kDay, kYear, kTitle, kUpperBox, kLowerBox, kFirstLabel };

  tStationScreen(const tWindowOrder& order, tScreenPoint graphPlace);

  /** For the day of this noon, in local time. False when no answer will come. */
  virtual bool Ask(const tDateTime& noon) = 0;
  /** The answer is here. A graph without bars is a station without data for the day. */
  void ShowAnswer(const tString& name, tDayGraph day);
  /** The curves of charts go on for an hour after midnight. */
  static void CutToOneDay(auto& samples) {
    if (samples.empty()) return;
    std::erase_if(samples, [end = samples.front().time + kSecondsPerDay](const auto& sample) {
      return sample.time >= end;
    });
  }

  const tSharedHandle station;

 private:
  void Predict();

  const tScreenPoint graphPlace;
  tDateLists date{*this, kMonth, kDay, kYear};
  tDayGraph graph;
  bool isWaiting = false;
};
