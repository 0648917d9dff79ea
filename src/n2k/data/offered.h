#pragma once

#include "userdata/data_ident.h"

/** Where the user is choosing a reading for. */
struct tDataChoice {
  enum tPurpose : int { DataBox = 1, DataPage = 3 };

  tPurpose purpose = DataBox;
  /** Of the page that is shown. */
  int mode = 0;
  int group = 0;
  /** A data page gets the date only when the unit knows it. */
  bool isTimeSet = false;
};

/** Whether this model, with its sensors and the user's kind of pages, has a use for it there. */
bool IsDataTypeOffered(const tDeviceDataIdent& item, const tDataChoice& choice);
