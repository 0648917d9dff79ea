#include "bench/helm/proofreader.h"

#include <algorithm>
#include <cctype>
#include <functional>
#include <mutex>
#include <vector>

#include "bench/helm/helm.h"
#include "core/text/built_in_texts.h"
#include "graphics/text_news.h"
#include "ui/toolkit/choice_spinner.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/page_container.h"
#include "ui/toolkit/row_list.h"

namespace {

constexpr int kMostControls = 100;  // no window has a higher id
constexpr int kMostItems = 250;     // of a list
constexpr int kOverhang = 3;        // of letters like J

using tTexts = std::vector<tDrawnText>;

std::set<std::string> faults;
std::set<std::string> maimed;
/** While a window draws for the proofreader. */
const tCanvas* watched = nullptr;
tTexts drawn;

std::string Quoted(std::string text) {
  std::ranges::replace(text, '\n', '|');
  return '"' + text + '"';
}

/** Numbers and abbreviations such as "GLL" are the same everywhere. */
bool HasWords(std::string_view text) {
  return std::ranges::any_of(text, [](unsigned char c) { return std::islower(c); });
}

[[maybe_unused]] const bool kListens = [] {
  TranslationMissed().Listen([](std::string_view english) {
    if (HasWords(english)) faults.insert("no translation: " + Quoted(std::string(english)));
  });
  TextMaimed().Listen([](const tString& text) { maimed.insert(text.ToUtf8()); });
  TextDrawn().Listen([](const tDrawnText& text) {
    if (text.canvas == watched && !text.ink.IsEmpty()) drawn.push_back(text);
  });
  return true;
}();

void Note(const tWindow& window, const tDrawnText& text, const std::string& fault) {
  faults.insert("window " + std::to_string(window.Key().kind) + " " +
                std::to_string(window.Key().id) + ": " + Quoted(text.text.ToUtf8()) + " " + fault);
}

tTexts TextsOf(tWindow& window, const std::function<void()>& draw) {
  drawn.clear();
  watched = &window.Canvas();
  draw();
  watched = nullptr;
  return std::move(drawn);
}

/** The outermost pixels of a letter are faint: they may touch. */
bool Meet(const tRect& a, const tRect& b) { return !a.Shrunk(1).And(b).IsEmpty(); }

bool IsClipped(const tWindow& window, const tDrawnText& text) {
  tRect room = text.clip;
  // A list shows a part of the row that is to come.
  if (room.bottom < window.Place().bottom) room.bottom = std::max(room.bottom, text.ink.bottom);
  return !text.ink.And(text.clip).IsEmpty() && !room.Contains(text.ink.Shrunk(1));
}

void CheckWhole(const tWindow& window, const tTexts& texts) {
  for (const tDrawnText& text : texts) {
    if (maimed.contains(text.text.ToUtf8())) Note(window, text, "has too little room");
    if (IsClipped(window, text)) Note(window, text, "is clipped");
  }
}

void CheckApart(const tWindow& window, const tTexts& texts) {
  for (auto one = texts.begin(); one != texts.end(); ++one) {
    for (auto other = texts.begin(); other != one; ++other) {
      if (!Meet(one->ink.And(one->clip), other->ink.And(other->clip))) continue;
      Note(window, *one, "runs into " + Quoted(other->text.ToUtf8()));
    }
  }
}

std::vector<tControl*> ControlsOf(const tWindow& window) {
  std::vector<tControl*> controls;
  for (int id = 0; id < kMostControls; ++id) {
    tControl* control = window.FindControl(id);
    if (control && control->IsVisible()) controls.push_back(control);
  }
  return controls;
}

/** Each text stands inside a control or outside, not across its edge. */
void CheckEdges(const tWindow& window, const tTexts& texts) {
  for (const tControl* control : ControlsOf(window)) {
    using enum tControlKind;
    const tControlKind kind = control->GetKind();
    if (kind == Label || kind == CheckBox || kind == RadioButton) continue;  // they have no edge
    const tRect& place = control->GetRect();
    for (const tDrawnText& text : texts) {
      if (text.clip != window.Place()) continue;  // kept in a list, or in the box of a hint
      const tRect& ink = text.ink;
      const bool isAcross =
          ink.left < place.left - kOverhang || ink.right > place.right + kOverhang;
      if (isAcross && Meet(ink, place)) Note(window, text, "crosses the edge of a control");
    }
  }
}

template <class T>
void ReadChoices(tWindow& window, T& list) {
  const int chosen = list.GetSelection();
  for (int item = 0; item < std::min(list.GetCount(), kMostItems); ++item) {
    list.SetSelection(item);
    CheckWhole(window, TextsOf(window, [&] { list.Draw(window.Canvas()); }));
  }
  list.SetSelection(chosen);
}

void ReadRows(tWindow& window, tRowList& list) {
  const int top = list.TopRow();
  const int rows = std::max(list.VisibleRows(), 1);
  for (int row = 0; row < std::min(list.Count(), kMostItems); row += rows) {
    list.SetTopRow(row);
    CheckWhole(window, TextsOf(window, [&] { list.Draw(window.Canvas()); }));
  }
  list.SetTopRow(top);
}

void ReadLists(tWindow& window) {
  for (tControl* control : ControlsOf(window)) {
    window.Canvas().SetClipRect(window.Place());
    if (auto* list = dynamic_cast<tDropDownList*>(control)) ReadChoices(window, *list);
    if (auto* list = dynamic_cast<tChoiceSpinner*>(control)) ReadChoices(window, *list);
    if (auto* list = dynamic_cast<tRowList*>(control)) ReadRows(window, *list);
  }
}

/** `page` is the one that a container shows, or the window itself. */
void ReadPage(tWindow& window, tWindow& page) {
  const tTexts texts = TextsOf(window, [&] { window.SendCode(kShowInFront); });
  CheckWhole(window, texts);
  if (dynamic_cast<tDropDownList*>(page.FindControl(page.Focus())) && page.IsEditing()) {
    return;  // it lies over the others
  }
  CheckApart(window, texts);
  CheckEdges(page, texts);
  ReadLists(page);
}

}  // namespace

void proofreader::Read(tWindow& window) {
  std::lock_guard guard(window.Mutex());
  auto* container = dynamic_cast<tPageContainer*>(&window);
  if (!container) return ReadPage(window, window);
  const int shown = container->SelectedPage();
  for (int index = 0; const tRef<tWindow>& page : container->Pages()) {
    container->SelectPage(index++);
    ReadPage(window, *page);
  }
  container->SelectPage(shown);
  ReadLists(window);
}

void proofreader::ReadHelp(tWindow& window, const tString& help) {
  const tTexts texts = TextsOf(window, [&] { window.SendCode(kShowHelp); });
  CheckWhole(window, texts);
  const tWords words = SplitWords(help.ToUtf8());
  const auto isHelp = [&](const tDrawnText& text) {
    return SplitWords(text.text.ToUtf8()) == words;
  };
  if (!words.empty() && std::ranges::none_of(texts, isHelp)) {
    faults.insert("help that is not shown: " + Quoted(help.ToUtf8()));
  }
}

const std::set<std::string>& proofreader::Faults() { return faults; }
