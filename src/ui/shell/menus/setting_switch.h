#pragma once

class tMenuItemWindow;

/** For check items that stand for one switch of a settings record:
 *
 *      {.id = kTrackSmoothingItem, .title = "Track Smoothing", ..., .kind = tMenuItemKind::Check,
 *       .run = ToggleSetting<kTrackSmoothing, &tTrackSmoothing::on>,
 *       .isChecked = IsSettingOn<kTrackSmoothing, &tTrackSmoothing::on>} */
template <const auto& record, auto field>
bool IsSettingOn() {
  return record.Load().*field;
}

template <const auto& record, auto field>
void ToggleSetting(tMenuItemWindow&) {
  auto settings = record.Load();
  settings.*field = !(settings.*field);
  record.Save(settings);
  record.Commit();
}
