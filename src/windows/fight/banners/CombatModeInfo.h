#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"

class ChainedModule;
struct MatchSnapshot;

// What kind of match it is, with the round where there are several: first large, then small at its place.
class CombatModeInfo : public Component {
 public:
  static constexpr const char* ROUND_KEY = "_ROUND";
  static constexpr float ENTER_TIME = 2.25f, OUT_TIME = 0.2f;
  DESCRIBED_CLASS(CombatModeInfo)

  static bool HasRounds(const MatchSnapshot& match);
  static bool CanBeToggled(const MatchSnapshot& match);
  static std::string GetLabel(const MatchSnapshot& match, int roundIndex);
  void Initialize(const MatchSnapshot& match, int roundIndex, bool withAnimation);
  void PlaceInMiddle();
  void PlaceLogoInFinalPosition();  // small, above the arena
  void GiveWay(bool toSign);        // that hangs from the title
  bool IsInPlace() const { return isInPlace_; }
  void InAnimation();
  void OutAnimation();

 private:
  bool isInPlace_ = false, givesWay_ = false;
  Ref<Image> matchModeLogo;
  Ref<Text> matchModeLabel;
  Ref<ChainedModule> chainedMatchProgress;  // of a live event with several fights
};
