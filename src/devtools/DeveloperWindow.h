#pragma once
#include "devtools/Panel.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/common/QevWindow.h"
#include "windows/common/thumbnails/Thumbnail.h"

// One row of a panel.
class DeveloperRow : public Component {
 public:
  DESCRIBED_CLASS(DeveloperRow)
  void Show(const Panel::Row& row);
  void Refresh();  // the value; not while somebody writes there
  const std::string& Name() const { return row_.name.empty() ? row_.label : row_.name; }
  bool IsWritten() const { return field->HasFocus(); }  // somebody writes there
  std::string Written() const { return field->Get(); }
  void HandWriting(DeveloperRow& to, const std::string& text);  // whoever writes here goes on there

 protected:
  void OnCreate() override;

 private:
  std::string Value() const;  // or why there is none
  bool HoldsWords() const { return !row_.value || row_.takesWords; }
  Ref<Text> label, value;
  Ref<TextField> field;
  RowList<Button> buttons;
  Ref<Thumbnail> picture;
  Ref<Image> icon;
  Ref<Mark> mark;
  Ref<Bar> progress;
  Ref<Slider> slider;
  Ref<Object> dark;
  Panel::Row row_;
  double changedAt_ = 0;  // when something else came under the finger
};

// Shows panels, one on top of the other, and does what is pressed in them.
class DeveloperWindow : public QevWindow {
 public:
  static constexpr float BETWEEN_LOOKS = 0.25f;  // seconds until values are read again
  static constexpr float ANSWERS_COME = 5;       // seconds after a deed, in which its rows may still change
  static constexpr double PRESSED_TWICE = 0.3;   // seconds: the second press was meant for what stood there before
  DESCRIBED_CLASS(DeveloperWindow)
  void Open() override;  // at the first page
  void Show(const Panel& panel);
  void Back();
  const Panel* Current() const { return pages_.empty() ? nullptr : &pages_.back(); }
  int Turns() const { return turns_; }  // how often another page came, or none
  bool HasJustTurned() const;
  static bool IsPressedTwice(double changed);
  void Forget() { pages_.clear(), offsets_.clear(); }  // which pages were open
  // Whatever it was: its fault or its result is told, and the rows are made anew.
  void Do(const std::string& what, const std::function<void()>& deed);
  static int Deeds() { return deeds_; }  // that were done so far
  void Tell(const std::string& words);
  void Refresh() { isStale_ = true; }

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  using RowName = std::pair<std::string, int>;  // and how many of that name stand above it
  void Fill();
  void ShowRows(const std::vector<Panel::Row>& all);
  void Turn();
  RowName NameOf(int row) const;
  void ShowBeside();
  void Pin();  // the page stays in sight, in small
  Ref<Text> path, message;
  Ref<Button> back, pin;
  Ref<TextField> search;
  Ref<ScrollView> scroll;
  Ref<Object> stage;
  Ref<Image> beside;
  RowList<DeveloperRow> rows;
  std::vector<Panel> pages_;
  std::vector<float> offsets_;  // of those below
  std::string lost_;            // what he has been told that he would lose
  bool showsBeside_ = false;    // as things are now
  float untilLook_ = 0, sinceDeed_ = ANSWERS_COME;
  bool isStale_ = false;
  static inline int turns_ = 0;  // in all scenes
  double turnedAt_ = 0;
  static inline int deeds_ = 0;
};
