#pragma once

#include "instruments/overlays/data_boxes.h"
#include "services/sensors/reading.h"
#include "sonar/pages/depth_scale.h"
#include "sonar/sonar_settings.h"
#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/window.h"

/** What chart and flasher have in common: the title that tells what is played or recorded, the menu,
 *  the data boxes, and the places of one or two panels. */
class tSonarPage : public tWindow {
 public:
  struct tKind {
    const char* title;  // English
    const char* stoppedTitle;
    bool isChart;
    bool showsBothFrequencies;
  };

  tSonarPage(const tWindowOrder& order, const tKind& kind);

  void HandleKey(int code) override;
  void OnDataChanged() override;
  void OnTimer(int event) override;
  void BuildPageMenu() override;
  void Draw() final;

 protected:
  /** The frame is drawn, and the members below are as the sonar has them now. */
  virtual void DrawPanels() = 0;
  /** The service department has pressed its keys. */
  virtual void OnServiceKeys() = 0;

  tRect WholePanel() const;
  tRect LeftPanel() const;
  tRect RightPanel() const;
  void DrawSeparator();
  /** The depth goes to the high frequency, all else to the low one. */
  void DrawBoxesOf(tFrequency frequency, const tRect& panel);

  /** The arrows move the edge between two pages. */
  bool IsBeingResized() const;
  /** Periods in ms; the zoom keys repeat slowly. */
  void RepeatKeys(int upAndDown, int leftAndRight);
  /** In a model with two frequencies, else empty. */
  static tString FrequencyLabel(tFrequency frequency);
  static bool BlinkPhase();

  const tKind kind;
  tDataBoxes boxes{*this};

  tSonarRange range;
  tFrequency selected = k200kHz;
  tDepthScale scale;
  tReading depth;  // on the scale
  tSonarSimulator simulator;

 private:
  void ReadSonar();
  void ShowTitle();
  int StatusIcon() const;

  tSonarLogSettings log;
  tKeySequence serviceKeys;
};

// Each adds its pages to the factory.
void AddSonarChartPages();
void AddFlasherPages();
