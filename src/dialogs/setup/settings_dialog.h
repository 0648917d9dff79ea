#pragma once

#include <initializer_list>

#include "ui/toolkit/window.h"

/** A dialog for one settings record. What the user changes applies at once, and there is nothing to
 *  cancel: closing the dialog, in whatever way, makes the record last. */
class tSettingsDialog : public tWindow {
 public:
  tSettingsDialog(const tWindowOrder& order, tSize size, int record)
      : tWindow(order, size), record(record) {}
  /** One that another dialog opens. */
  tSettingsDialog(const tRef<tWindow>& parent, const tWindowKey& key, const tRect& place,
                  int record)
      : tWindow(parent, key, place), record(record) {}

  /** On a slider, which the arrows work as it stands, there is nothing to accept. */
  void OnEnt(bool pressed) override;
  void TakeEntries() override;

 protected:
  /** What applies only now; before the record is made to last. */
  virtual void TakeChoices() {}
  /** Fills a drop-down list with these English names in the user's language. */
  void Offer(int list, std::initializer_list<const char*> names);

 private:
  const int record;
};
