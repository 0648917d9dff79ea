#pragma once

/** The controls of a window. The numbers stand in tables that outlive the code. */
enum class tControlKind : int {
  GroupBox = 0,
  Label = 1,
  PercentBar = 2,
  PushButton = 4,
  CheckBox = 5,
  RadioButton = 6,
  DropDownList = 7,
  ListBox = 8,
  ColumnList = 9,
  Slider = 10,
  ChoiceSpinner = 11,
  TextView = 12,
  LevelBar = 13,
  NumberSpinner = 14,
  CodeEntry = 15,
  NumberEntry = 16,
  CoordinateEntry = 17,
  FormattedEntry = 18,
  NameEntry = 19,
  Title = 20,  // no control: names the window
  DialGauge = 21,
  ItemList = 22,
};
