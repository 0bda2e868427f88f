/*
 * Shows what a class of gladiators or a hero is like before the player has one. Each of the two
 * Open methods with an argument remembers what it shows, fills stats, head and skills, and draws a
 * picture of an example fighter built for the purpose. The Open without argument repeats the last
 * of them, which is how the window refreshes after an unlock. ShowHead has to run before the
 * skills are added, because it also empties their list.
 */
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"

#include "engine/base/figures.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/heroes/HeroUnlockButton.h"
#include "windows/gladiators/skills/FighterDetailSkill.h"
#include "windows/gladiators/widgets/PreviewStats.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

DESCRIBE(PreviewGladiatorWindow) {
  type.Base<QevWindow>();
  FIELDS(unlockHeroButton, unlockClassButton, heroResources, fighterImage, lockedImage, infoText, unlockText, strength,
         power, rank, lifeBar, speedBar, attackBar, defenseBar, bestStat, worstStat, gladiatorSkillsTemplates);
}

// The first look stands for the whole group. A group without looks gives null, which MakeExample
// hands on and Open checks for.
const CharacterInfo* PreviewGladiatorWindow::FindLook(const FighterTypeUnlockSO::Group& group) {
  auto looks = FighterTypeUnlockSO::Get().GetUnlockedFighters(group.unlockGroup);
  return looks.empty() ? nullptr : looks.front();
}

PreviewGladiatorWindow::Gladiator PreviewGladiatorWindow::MakeExample(const FighterTypeUnlockSO::Group& group) {
  const CharacterInfo* look = FindLook(group);
  if (!look) return nullptr;
  auto fighter = std::make_shared<FighterData>();
  // The id comes from the look alone, so each call for the same look leads DrawExample to the same
  // picture key.
  fighter->id = "Example_" + look->visualPrefab;
  fighter->InitializeInventory();
  fighter->type = look->gladiatorType;
  fighter->visualPrefab = look->visualPrefab;
  fighter->cityPrefab = look->cityPrefab;
  // A group with the value 0 gets seed 1, one with the value 4 gets seed 5. The seed depends on
  // nothing else, so two examples of a group are alike.
  fighter->skillGenerationSeed = 1 + int(group.unlockGroup);  // one face, wherever the class is shown
  return fighter;
}

PreviewGladiatorWindow::Gladiator PreviewGladiatorWindow::MakeExample(const HeroFigtherSO& hero) {
  auto fighter = hero.GetFighterData();
  fighter->id = "Example_" + hero.m_name;
  return fighter;
}

// The key of a picture is fighter id, configId and window name in a row: "Example_Bull" with
// "DEFAULT" in a window object named "Shop" becomes "Example_BullDEFAULTShop". A thumbnail outside
// of any window goes without the last part.
void PreviewGladiatorWindow::DrawExample(Thumbnail& thumbnail, const Gladiator& fighter, const std::string& configId) {
  std::string id = fighter->id + configId;
  // Pictures have the shape of their frame, which is another in each window.
  if (auto* window = thumbnail.object->GetInParents<QevWindow>()) id += window->object->name;
  // All is captured by copy, the shared pointer to the fighter included, since the model arrives
  // later than this call returns. A picture that is known already ends the work before any model
  // is asked for.
  thumbnail.DrawBy(id, [=](Thumbnail& place) {
    if (place.ShowKnown(id)) return;
    // By the time the model is there, the thumbnail may be gone or may await another picture. The
    // Ref answers the first question, Awaits the second.
    auto isWanted = [shown = Ref(place), id] { return shown && shown->Awaits(id); };
    auto ready = [shown = Ref(place), id, configId](Object& model, const Gladiator&) {
      shown->TakeSnapshot(id, model, configId);
    };
    FighterManager::Instance().models.InstantiateAsyncFighter(
        id, fighter, true, ready, {}, {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY}, isWanted);
  });
}

void PreviewGladiatorWindow::OnCreate() {
  QevWindow::OnCreate();
  // The group is looked up at the press, not when the handler is added: the window has shown
  // nothing yet at that time, and the group changes with each Open.
  unlockClassButton->OnClickEvent.Add(this, [this](Object&) {
    if (unlockGroupContent) Of<UnlockGladiatorClassWindow>().Open(*unlockGroupContent);
  });
  // The store may answer when the player has left its window.
  FighterTypeUnlockSO::OnUnlocked.Add(this, [this] {
    // Drawn anew through After with a delay of 0, not from within the OnUnlocked call itself.
    if (IsSeen()) After(0, [this] { Open(); });
  });
}

// The hero is asked first because Open for a hero leaves unlockGroupContent as it was, while Open
// for a group sets hero to null. Turned round, a hero seen after a class would bring the class
// back.
void PreviewGladiatorWindow::Open() {
  if (hero) return Open(*hero);
  if (unlockGroupContent) Open(*unlockGroupContent);
}

// Whoever is looked at next is shown from the first skill on.
void PreviewGladiatorWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  object->GetInChildren<ScrollView>(true)->SetOffset(0);
}

void PreviewGladiatorWindow::ShowHead(const Words& name, FighterTypes type, const std::string& descriptionKey) {
  Panel& panel = *Get<Panel>();
  panel.title = name;
  panel.icon = FighterClasses::GetClassSprite(type);
  infoText->text = Words::Key(descriptionKey);
  // Takes away the skills of whoever was shown before; ShowSkill only adds.
  gladiatorSkillsTemplates.Clear();
}

// Groups and heroes are both taken as they are: they need no common base, just fields of the same
// names. A field renamed in one of them must be renamed in the other.
template <class Kind>
void PreviewGladiatorWindow::ShowStats(const Kind& kind) {
  lifeBar->SetData(kind.previewLifeStat);
  speedBar->SetData(kind.previewAgility);
  attackBar->SetData(kind.previewOffensive);
  defenseBar->SetData(kind.previewDefensive);
  bestStat->Show(kind.bestStatSprite, kind.bestStatKey);
  worstStat->Show(kind.worstStatSprite, kind.worstStatKey);
}

void PreviewGladiatorWindow::ShowSkill(const std::string& name, bool passive) {
  // A name that no skill is found for is left out without a gap in the list.
  if (auto* skill = FighterSkills::LoadSkill(name, passive))
    gladiatorSkillsTemplates.Add().Initialize(*skill, SKILL_LEVEL);
}

void PreviewGladiatorWindow::ShowPicture(const Gladiator& example, const std::string& configId, bool isLocked,
                                         bool isForSale) {
  lockedImage->SetActive(isLocked);
  // Three looks come out of this: unlocked is coloured without the lock, locked but for sale is
  // coloured with the lock, and locked and not for sale is grey with the lock.
  fighterImage->grey = isLocked && !isForSale ? 1 : 0;
  DrawExample(*fighterImage, example, configId);
}

void PreviewGladiatorWindow::Open(const FighterTypeUnlockSO::Group& group) {
  // The base is named on purpose. A bare Open() would pick the override of this class, which comes
  // back here once a group is remembered.
  QevWindow::Open();
  unlockGroupContent = &group;
  hero = nullptr;
  ShowStats(group);
  unlockHeroButton->object->SetActive(false);
  heroResources->object->SetActive(false);
  const bool isForSale = UnlockGladiatorClassWindow::IsForSale(group);
  unlockClassButton->object->SetActive(isForSale);
  strength->SetActive(false);
  ClassOffer offer = ClassOffer::Of(group);
  unlockText->object->SetActive(offer.state == ClassOffer::State::Locked);
  unlockText->text = Words::Key("UNLOCK_NEW_FIGHTER_CLASS_MIN_HQ", {std::to_string(offer.hqLevel)});
  const CharacterInfo* look = FindLook(group);
  ShowHead(Words::Key(EnumName(group.unlockGroup)), group.fighterType, look ? look->descriptionKey : "");
  // The head is right and the old skills are gone by now. Without a look there are no skills to
  // list, and MakeExample would give null, whose id DrawExample reads.
  if (!look) return;
  for (const std::string& name : look->availableActiveSkills) ShowSkill(name, false);
  for (const std::string& name : look->availablePassiveSkills) ShowSkill(name, true);
  ShowPicture(MakeExample(group), "DEFAULT", offer.state != ClassOffer::State::Unlocked, isForSale);
}

void PreviewGladiatorWindow::Open(const HeroFigtherSO& shown) {
  QevWindow::Open();
  // unlockGroupContent may keep an earlier class. That does no harm to the refresh, which prefers
  // the hero, and the button that reads it is hidden below.
  hero = &shown;
  ShowStats(shown);
  unlockHeroButton->Show(shown);
  heroResources->Show(shown);
  unlockClassButton->object->SetActive(false);
  ShowHead(Words::Name(Words::Key(shown.m_name)), FighterTypes::HERO, shown.desc_key);
  // Made once, then used for power, rank, skills and picture, so that they all tell of the same
  // fighter.
  auto example = MakeExample(shown);
  strength->SetActive(!shown.isUnlocked());
  power->text = Grouped(GladiatorStats::Of(*example)->GetPower(false));
  rank->text = GladiatorWords::RankAndLevel(example->lvlData.metaLvl);
  unlockText->object->SetActive(false);
  // Active skills first, then passive ones, as for a class. The level he has them at is not used:
  // ShowSkill explains each at SKILL_LEVEL.
  for (bool passive : {false, true})
    for (auto& [name, level] : example->GetSkillList(passive)) ShowSkill(name, passive);
  ShowPicture(example, "HERO", !shown.isUnlocked(), false);
}
