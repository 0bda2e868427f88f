#pragma once
#include "engine/ui/rows.h"
#include "windows/fight/playing/SkillCombatInfo.h"

class FightCard;
class Text;
class Thumbnail;

// One gladiator of the player in the foot of the fight: its face, its name and its skills.
class FighterSkillsInfo : public Component {
 public:
  static constexpr int MIN_SKILLS = 2;
  Thumbnail* portrait = nullptr;
  Text* fighterName = nullptr;
  RowList<SkillCombatInfo> skills;
  DESCRIBED_CLASS(FighterSkillsInfo)

  void Initialize(AbstractFighter& fighter);
  void StopAll();

 protected:
  void OnFrame() override;

 private:
  Ref<AbstractFighter> fighter_;
};
