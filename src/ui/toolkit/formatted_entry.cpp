#include "ui/toolkit/formatted_entry.h"

#include "core/text/translate.h"

tFormattedEntry::tFormattedEntry(const tRect& place, int labelPercent) : tTextEntry(place) {
  if (labelPercent > 0) SetLabelColumn(labelPercent);
  SetFormat(tTimeFormat::Hours24);
}

void tFormattedEntry::SetFormat(tTimeFormat to) {
  format = to;
  const tPlace digit{tCharacterSet::Digits, '0'};
  const tPlace colon{std::nullopt, ':'};
  std::vector<tPlace> text = {digit, digit, colon, digit, digit, colon, digit, digit};
  if (format == tTimeFormat::Hours12) {
    text.push_back({std::nullopt, ' '});
    text.push_back({tCharacterSet::AmPm, 'A'});
    text.push_back({std::nullopt, 'M'});
  }
  SetPlaces(std::move(text));
}

void tFormattedEntry::SetTime(const tDateTime& time) {
  tString text = FormatTime(time, format, true, tUnit('0'));
  if (format == tTimeFormat::Hours12) {
    // The marker is written in one language and shown in the user's.
    text.Truncate(8);
    text += time.hour < 12 ? " AM" : " PM";
  }
  SetText(text);
}

tString tFormattedEntry::Shown() const {
  const auto time = GetTime();
  return time ? FormatTime(*time, format, true) : GetText();
}

tString tFormattedEntry::Written() const {
  constexpr int kMarker = 9;
  if (format != tTimeFormat::Hours12) return content;
  return content.Mid(0, kMarker - 1) + Tr(content[kMarker] == 'P' ? "PM" : "AM");
}

std::optional<tDateTime> tFormattedEntry::GetTime() const {
  tDateTime time;
  if (format != tTimeFormat::Elapsed) {
    if (!time.ParseTime(content, format == tTimeFormat::Hours12)) return std::nullopt;
    return time;
  }
  if (content.Length() < 8) return std::nullopt;
  time.hour = content.Mid(0, 1).ToInt();
  time.minute = content.Mid(3, 4).ToInt();
  time.second = content.Mid(6, 7).ToInt();
  return time.minute < 60 && time.second < 60 ? std::optional(time) : std::nullopt;
}

void tFormattedEntry::ShowEmpty() { SetText({}); }
