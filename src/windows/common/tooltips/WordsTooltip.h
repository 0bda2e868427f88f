#pragma once
#include "engine/ui/rows.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/common/tooltips/TooltipWords.h"

class Image;
class Text;

// An icon with a word, what it means, or a number; what is empty is not there.
class TooltipFact : public Component {
 public:
  DESCRIBED_CLASS(TooltipFact)
  void Show(const TooltipWords::Fact& fact);

 private:
  Ref<Image> icon;
  Ref<Text> text, more, value;
};

// The box of all tooltips that consist of words.
class WordsTooltip : public QevTooltip {
 public:
  const TooltipContent* content = nullptr;
  DESCRIBED_CLASS(WordsTooltip)
  bool Fill(Object& target) override;
  void Hide(bool withAnimation) override;

 protected:
  void OnFrame() override;

 private:
  Ref<Image> icon;
  Ref<Text> title, descr;
  RowList<TooltipFact> facts;
  Ref<Object> told_;  // what it tells of
};
