#pragma once

class tWindow;

/** An arrow that moves something the faster the longer it is held. */
class tHeldKey {
 public:
  void Repeat() { ++repeats; }
  void Release() { repeats = 0; }

  int Repeats() const { return repeats; }
  int Step() const { return repeats < 5 ? 1 : repeats < 10 ? 2 : 5; }

 private:
  int repeats = 0;
};

/** For RegisterKeyRepeat. */
void RepeatArrowsQuickly(const tWindow& window);
