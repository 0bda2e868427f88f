#pragma once
#include "rules/matches/CombatManager.h"

class CombatDebugCamera;
class MatchIntro;

// Leads camera, sounds and effects of an arena through the stages of a match, and plays what the rules ask to be seen
// and heard. Fights without a window have none of this.
class ArenaStage : public Component {
 public:
  std::string set = "templates/stage";  // what is put up where somebody looks
  std::string fighterPositionLeftAnchorTag = "ShowingResultsFighterPositionLeft";
  std::string fighterPositionRightAnchorTag = "ShowingResultsFighterPositionRight";
  DESCRIBED_CLASS(ArenaStage)

  static ArenaStage* Instance();                // none where nobody looks
  MatchIntro* Intro() const { return intro_; }  // of the match, while it runs

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void FollowTheMatch(CombatManager& combat);
  void PlayWhatTheRulesAskFor();
  void PlayEffect(const std::string& name, vec3 at);
  void Decorate(const MatchSnapshot& match);
  float StartIntro();
  void ShowResults();
  // The player's own stand side by side before the camera, those who fell too.
  void LineUp(CombatManager& combat);
  void LookAtTheKneeling();
  void ClearTheArena(CombatManager& combat);

  Ref<CombatDebugCamera> camera_;
  Ref<MatchIntro> intro_;
  std::map<std::string, std::pair<uint64_t, std::vector<vec3>>> effectsPlayed_;  // in which step last, and where
};
