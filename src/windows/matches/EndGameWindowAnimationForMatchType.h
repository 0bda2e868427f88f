#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"

struct MatchResult;

// What one kind of match adds to its end, such as the points of an event. It is hidden until its match has ended.
class EndGameWindowAnimationForMatchType : public Component {
 public:
  std::vector<std::string> matches;  // classes of definitions
  // None when there is nothing to show.
  virtual std::optional<Timeline> CustomAnimation(const MatchResult& result) = 0;
  static const Type& StaticType();
  static void Describe(TypeBuilder<EndGameWindowAnimationForMatchType>& type);

 protected:
  void OnCreate() override { object->SetActive(false); }
  // It is read large, and then goes to its place at the edge.
  Timeline Appear();
  void Settle(Timeline& line);
  // An icon lands, then its value.
  static void AnimateScore(Rect& icon, Rect& value, Timeline& line);
};

// The points that a match against another player has brought.
class EndGameScoredEventsAnimation : public EndGameWindowAnimationForMatchType {
 public:
  DESCRIBED_CLASS(EndGameScoredEventsAnimation)
  std::optional<Timeline> CustomAnimation(const MatchResult& result) override;

 private:
  Ref<Image> cupImage;
  Ref<Text> scoresLabel;
};
