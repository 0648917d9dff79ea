#pragma once

#include "core/text/string.h"
#include "graphics/canvas.h"
#include "ui/toolkit/control_kind.h"
#include "ui/toolkit/fitted_text.h"

/** How a control stands in its window. */
enum class tFocus {
  None,
  Behind,  // has the focus of a window that is not in front
  Front,   // the user works here
};

/** The keys that a control can answer to. */
enum class tKey { Up, Down, Left, Right, Ent, Exit };

/** What a control made of a key, and so what its window does next. */
enum class tAnswer {
  NotMine,    // the window moves the focus, or closes
  Taken,      // nothing to tell
  Refused,    // at an end: the window beeps
  Changed,    // tWindow::OnControlChanged
  Accepted,   // the same, and OnControlActivated: ENT ended the edit of an entry
  Activated,  // tWindow::OnControlActivated: a button was pressed
  Chosen,     // tWindow::OnItemChosen: ENT on a row of a list
};

/** One field, button or list of a window. Whoever holds a control draws it and hands it keys;
 *  normally that is its window (tWindow::CreateControls), but a control also works alone: the shell
 *  draws a percent bar and the menus their check marks.
 *
 *  Coordinates are the surface's. The label never leaves the control: the font steps down first,
 * then the text is cut and ends in "..".
 *
 *  Setting values calls nobody back. A control belongs to its window's lock. */
class tControl : public tObject {
 public:
  explicit tControl(const tRect& place) : place(place) {}

  virtual tControlKind GetKind() const = 0;
  virtual void Draw(tCanvas& canvas, tFocus focus = tFocus::None) = 0;
  /** False for what only shows something. */
  virtual bool TakesFocus() const { return true; }
  /** Its value applies while it moves, and the arrows work it as soon as the focus is there: a
   * list, a level bar. EXIT has nothing to give up. */
  virtual bool IsLive() const { return false; }
  /** A key that goes down (also at each repeat) or up. Only a control that has the focus and is
   *  enabled gets any. */
  virtual tAnswer OnKey(tKey, bool /*pressed*/) { return tAnswer::NotMine; }

  const tRect& GetRect() const { return place; }
  void SetRect(const tRect& rect);
  void MoveBy(int dx, int dy);

  const tString& GetLabel() const { return label; }
  void SetLabel(const tString& text);
  void SetFont(int number);
  int Font() const { return font; }

  /** Hidden controls keep their place. The focus passes over hidden and disabled ones. */
  bool IsVisible() const { return visible; }
  void SetVisible(bool on) { visible = on; }
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool on) { enabled = on; }
  /** Off for one that only shows its value: it looks as ever, and the focus passes over it. */
  bool IsFocusable() const { return focusable; }
  void SetFocusable(bool on) { focusable = on; }

  /** Editing: the control keeps the arrows for itself, until ENT accepts or EXIT gives up. */
  bool IsEditing() const { return editing; }
  virtual void BeginEdit() { editing = true; }
  /** Leaves the value as it stands. */
  virtual void EndEdit() { editing = false; }

 protected:
  /** The place or the font is another one: lay out again. */
  virtual void OnResize() {}
  /** The room for the label; the whole control unless a kind knows better. */
  virtual tSize LabelRoom() const { return {place.Width(), place.Height()}; }
  /** The label as it fits, in slot 1 unless greyed. */
  void DrawLabel(tCanvas& canvas, int x, int y, int flags) const;
  tSize LabelSize() const { return fitted.size; }

  tRect place;
  bool editing = false;

 private:
  void FitLabel();

  tString label;
  int font = 12;
  bool visible = true;
  bool enabled = true;
  bool focusable = true;
  tFittedText fitted;
};
