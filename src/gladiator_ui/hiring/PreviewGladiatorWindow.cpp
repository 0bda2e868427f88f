/*
 * Shows a class of gladiators before the player owns one: its strengths, its skills, the level
 * that unlocks it and a picture. The class has no gladiator to photograph, so an example is built
 * from the first look of its group. Its model is loaded later than the window opens, and the
 * finished picture is kept under an id that the next opening finds again.
 */
#include "gladiator_ui/hiring/PreviewGladiatorWindow.h"

#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "gladiator_ui/skills/FighterDetailSkill.h"
#include "gladiator_ui/widgets/PreviewStats.h"
#include "gladiators/FighterManager.h"
#include "ui/thumbnails/Thumbnail.h"

DESCRIBE(PreviewGladiatorWindow) {
  type.Base<QevWindow>();
  FIELDS(fighterImage, infoText, unlockText, lifeBar, speedBar, attackBar, defenseBar, bestStat, worstStat,
         gladiatorSkillsTemplates);
}

const CharacterInfo* PreviewGladiatorWindow::FindLook(const FighterTypeUnlockSO::Group& group) {
  auto looks = FighterTypeUnlockSO::Get().GetUnlockedFighters(group.unlockGroup);
  return looks.empty() ? nullptr : looks.front();
}

// The example stays out of the saved game. Its id depends on the look alone, so each example of
// one look shares the same picture. None when the group has no look.
PreviewGladiatorWindow::Gladiator PreviewGladiatorWindow::MakeExample(const FighterTypeUnlockSO::Group& group) {
  const CharacterInfo* look = FindLook(group);
  if (!look) return nullptr;
  auto fighter = std::make_shared<FighterData>();
  fighter->id = "Example_" + look->visualPrefab;
  fighter->InitializeInventory();
  fighter->type = look->gladiatorType;
  fighter->visualPrefab = look->visualPrefab;
  fighter->cityPrefab = look->cityPrefab;
  return fighter;
}

void PreviewGladiatorWindow::DrawExample(Thumbnail& thumbnail, const Gladiator& fighter, const std::string& configId) {
  std::string id = fighter->id + configId;
  // A known picture saves loading the model. The id joins both parts: "Example_A" with "DEFAULT"
  // gives "Example_ADEFAULT".
  if (auto known = ThumbnailManager::Instance().Find(id)) return thumbnail.SetTexture(known);
  auto ready = [shown = Ref(thumbnail), id, configId](Object& model, const Gladiator&) {
    // The window may be closed or gone by the time the model arrives; then nobody takes the model
    // over, and it has to be destroyed here.
    if (!shown || !shown->IsActiveAndEnabled()) return model.Destroy();
    shown->TakeSnapshot(id, model, configId);
  };
  FighterManager::Instance().InstantiateAsyncFighter(id, fighter, true, ready, {},
                                                     {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
}

void PreviewGladiatorWindow::Open() {
  // Opens again with the group shown last, and does nothing before there was one.
  if (unlockGroupContent) Open(*unlockGroupContent);
}

void PreviewGladiatorWindow::Open(const FighterTypeUnlockSO::Group& group) {
  QevWindow::Open();
  // Only the address is kept, so the group has to outlive its use by this window.
  unlockGroupContent = &group;
  Panel& panel = *Get<Panel>();
  panel.title = Words::Key(EnumName(group.unlockGroup));
  panel.icon = FighterManager::GetClassSprite(group.fighterType);
  lifeBar->SetData(group.previewLifeStat);
  speedBar->SetData(group.previewAgility);
  attackBar->SetData(group.previewOffensive);
  defenseBar->SetData(group.previewDefensive);
  bestStat->Show(group.bestStatSprite, group.bestStatKey);
  worstStat->Show(group.worstStatSprite, group.worstStatKey);
  ClassOffer offer = ClassOffer::Of(group);
  unlockText->object->SetActive(offer.state == ClassOffer::State::Locked);
  unlockText->text = Words::Key("UNLOCK_NEW_FIGHTER_CLASS_MIN_HQ", {std::to_string(offer.hqLevel)});
  const CharacterInfo* look = FindLook(group);
  // Cleared before the way out below, or a group without a look would show the skills of the one
  // before it.
  gladiatorSkillsTemplates.Clear();
  if (!look) return;
  infoText->text = Words::Key(look->descriptionKey);
  ShowSkills(*look);
  DrawExample(*fighterImage, MakeExample(group), "DEFAULT");
}

void PreviewGladiatorWindow::ShowSkills(const CharacterInfo& look) {
  // Active skills come first, then passive ones; a name for which no skill loads is left out.
  for (bool passive : {false, true})
    for (const std::string& name : passive ? look.availablePassiveSkills : look.availableActiveSkills)
      if (auto* skill = FighterManager::LoadSkill(name, passive))
        gladiatorSkillsTemplates.Add().Initialize(*skill, SKILL_LEVEL);
}
