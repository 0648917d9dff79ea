#pragma once

#include "ui/toolkit/window.h"

/** A dialog of the radar. Changes apply at once, so that the picture beside it follows; closing it,
 *  in whatever way, makes them last. */
class tRadarDialog : public tWindow {
 public:
  using tWindow::tWindow;

 protected:
  static constexpr int kTitleAlongLeftEdge = 1;

  /** Halfway down, where it hides least of the picture. */
  static tRect AtLeftEdge(tSize size);

  /** For Open: a box comes in place of the dialog, which closes with it. */
  void TellThatNoRadarIsFound();
  /** For Open: the dialog only shows when the user has read this and wants to go on. */
  void WarnFirst(const char* title, const char* warning);
};

// Each adds its windows to the factory.
void AddRadarInfoDialogs();
void AddRadarInstallationDialogs();
void AddRadarLevelDialogs();
void AddRadarListDialogs();
void AddRadarPowerNotice();
void AddRadarRecordingDialogs();
void AddRadarSetupDialog();
