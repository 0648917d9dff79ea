#pragma once

#include "core/date_time.h"
#include "core/text/date_text.h"
#include "ui/toolkit/text_entry.h"

/** A time of day, as the user's clock writes it, or an elapsed time. */
class tFormattedEntry : public tTextEntry {
 public:
  explicit tFormattedEntry(const tRect& place, int labelPercent = 0);
  tControlKind GetKind() const override { return tControlKind::FormattedEntry; }

  void SetFormat(tTimeFormat to);
  void SetTime(const tDateTime& time);
  /** Nothing when it is no time. */
  std::optional<tDateTime> GetTime() const;
  void ShowEmpty();

 protected:
  tString Shown() const override;
  tString Written() const override;

 private:
  tTimeFormat format = tTimeFormat::Hours24;
};
