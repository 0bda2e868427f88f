/*
 * Fills one gladiator's panel with portrait, name and skill rows, then each frame marks the card
 * as chosen while one of its rows is selected, and greys the face and dims the name once the
 * fighter is dead.
 */
#include "windows/fight/playing/FighterSkillsInfo.h"

#include "engine/ui/fight.h"
#include "engine/ui/text.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(FighterSkillsInfo) {
  type.Base<Component>();
  FIELDS(portrait, fighterName, skills);
}

namespace {
constexpr float FALLEN_ALPHA = 0.5f;
}

void FighterSkillsInfo::Initialize(AbstractFighter& fighter) {
  fighter_ = fighter;
  std::vector<ActiveSkillSO*> known;
  // Empty slots are left out here, so an index into known is also the index of the row below.
  for (auto& skill : fighter.activeSkills)
    if (skill) known.push_back(skill);
  fighterName->text = fighter.GetFighterName();
  if (fighter.Data)
    FighterThumbnailsDrawerHelper::DrawThumbnail(*portrait, fighter.Data, "skills " + fighter.GetFighterId());
  // With one known skill there are still two rows, the second set up with the fighter alone; three
  // skills give three rows.
  skills.Resize(std::max(int(known.size()), MIN_SKILLS));
  for (int i = 0; i < skills.Count(); ++i)
    if (i < int(known.size()))
      skills[i].Initialize(*known[size_t(i)], fighter);
    else
      skills[i].Initialize(fighter);
}

void FighterSkillsInfo::StopAll() {
  for (int i = 0; i < skills.Count(); ++i) skills[i].StopAll();
}

void FighterSkillsInfo::OnFrame() {
  bool isChosen = false;
  for (int i = 0; i < skills.Count(); ++i) isChosen = isChosen || skills[i].IsSelected();
  Get<FightCard>()->chosen = isChosen;
  bool hasFallen = fighter_ && fighter_->IsDead();
  portrait->grey = hasFallen ? 1 : 0;
  portrait->alpha = fighterName->alpha = hasFallen ? FALLEN_ALPHA : 1;
}
