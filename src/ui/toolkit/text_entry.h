#pragma once

#include <optional>
#include <vector>

#include "core/text/entry_characters.h"
#include "ui/toolkit/field.h"

/** A field in which the user writes with the arrows: Left and Right move between the places, Up and
 *  Down go through the characters that a place can hold. ENT begins and accepts, EXIT gives up and
 *  brings back what stood there; so does ENT when no character was turned. The window hears of each
 *  change (IsEditing tells that it is not the last), and once more when an edit that had any has
 *  ended. After ENT, and only then, OnControlActivated follows.
 *
 *  The kinds of entries differ in their places only. */
class tTextEntry : public tField {
 public:
  using tField::tField;
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;
  void BeginEdit() override;
  void EndEdit() override;

  /** What the user wrote, without blanks at the end. */
  virtual tString GetText() const;
  /** Shown whole. An edit keeps as much of it as there are places. */
  void SetText(const tString& text);
  /** Another one stands there than when the last edit began. */
  bool HasNewText() const;

  /** The place that the user is at. */
  int GetCursor() const { return cursor; }
  void SetCursor(int place);
  /** The letters of a language of their own, whatever the unit's is. */
  void SetLanguage(tLanguage to) { language = to; }

 protected:
  /** A place holds one character of a set, or one that is fixed. */
  struct tPlace {
    std::optional<tCharacterSet> set;
    tUnit fixed = ' ';
  };
  void SetPlaces(std::vector<tPlace> to);
  /** What stands in the box while nobody writes in it. */
  virtual tString Shown() const { return GetText(); }
  /** What stands there while he writes. "AM" and "PM" are one place, however long they are. */
  virtual tString Written() const { return content; }
  /** The next character at the cursor; false when there is none. */
  bool SpinAt(bool up);
  /** The user accepts: put right what he wrote. */
  virtual void Accept() {}

  /** The whole content, fixed characters included. */
  tString content;
  std::vector<tPlace> places;
  int cursor = 0;
  tLanguage language = gLanguage;

 private:
  int FindPlace(int from, int direction) const;
  void FillPlaces();

  tString before;
  bool isTurned = false;  // some character, since the edit began
};
