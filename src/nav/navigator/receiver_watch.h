#pragma once

/** Says so when no receiver has been heard for a while though there should be one. */
class tReceiverWatch {
 public:
  void OnData();
  void OnSecond();

 private:
  static constexpr int kPatience = 20;  // seconds
  int secondsLeft = kPatience;
};
