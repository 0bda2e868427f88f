/*
 * Fills a gladiator's active and passive skill places and sells, for hard coins, a look at the
 * pair that an active place will offer. ConfigSkills draws the plain places and switches the
 * reveals off, so Initialize has to follow it to lay revealed pairs and the buy button over them.
 * Both keep the gladiator in m_fighterData, which the button and the VIP listener read later. A
 * click takes the payment, records the reveal, runs Initialize again and opens the preview window.
 */
#include "windows/gladiators/skills/SkillsRevealController.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/gladiators/skills/SkillSelectionWindow.h"

DESCRIBE(SkillsRevealController) {
  type.Base<Component>();
  FIELDS(m_activeSkillSlots, m_passiveSkillSlots, m_revealHardButton, revealButtonsParent);
}

bool SkillsRevealController::SkillRevealFeatureAvailable(const FighterData& fighter) {
  GameData* game = CurrentGame::gameData.get();
  return game && game->GetHqLevel() >= MIN_HQ_LEVEL_TO_REVEAL_SKILLS && fighter.type != FighterTypes::HERO &&
         !CurrentGame::isSpectator;
}

// Skips a place that skillRevealIndex has reached or that already holds an active skill. With
// skillRevealIndex 0 and no second skill, 0 < 0 fails and 0 < 1 holds, so the answer is 1.
std::optional<int> SkillsRevealController::GetNextRevealIndex(const FighterData& fighter) {
  for (int i = 0; i < int(std::size(SKILLS_IN_REVEAL_ORDER)); ++i)
    if (fighter.skillRevealIndex < i && !fighter.GetSkillAtIndex(i, false)) return i;
  return {};
}

// revealIndex has to be 0 or 1, the two entries of each table. Without game data the normal price
// applies.
int SkillsRevealController::GetRevealCost(int revealIndex) {
  bool isVip = CurrentGame::gameData && CurrentGame::gameData->GetImVIP();
  return (isVip ? COSTS_TO_REVEAL_SKILLS_VIP_USER : COSTS_TO_REVEAL_SKILLS_NORMAL_USER)[revealIndex];
}

// Reveals add up: skillRevealIndex 1 covers places 0 and 1. The index alone would not do, since 0
// >= 0 holds for place 0 even when HasRevealedSkills is false.
bool SkillsRevealController::IsRevealed(const FighterData& fighter, int revealIndex) {
  return fighter.HasRevealedSkills() && fighter.skillRevealIndex >= revealIndex;
}

std::optional<int> SkillsRevealController::IsSkillUnlockRevealeded(const FighterData& fighter, UnlockTypes type) {
  for (int i = 0; i < int(std::size(SKILLS_IN_REVEAL_ORDER)); ++i)
    if (SKILLS_IN_REVEAL_ORDER[i] == type && !fighter.HasUnlock(type) && IsRevealed(fighter, i)) return i;
  return {};
}

// The first entry of that type in the table of the initial rank wins, and its value is the skill
// level. No table or no entry gives the defaults, -1 and 0.
SkillsRevealController::Opening SkillsRevealController::GetOpening(const FighterData& fighter, UnlockTypes type) {
  if (auto* table = FighterLevels::GetUnlocksTable(fighter.initialRank, false))
    for (auto& info : *table)
      for (auto& entry : info.unlockEntries)
        if (entry.unlockType == type) return {info.metaLevel, entry.value};
  return {};
}

// May generate the fixed skills on the way, so a call can change the fighter. They are counted in
// pairs: index 1 needs 2 * (1 + 1) = 4 of them. With fewer the list is empty, which has to be
// ruled out before pair[0] and pair[1] are read.
FighterSkills::Skills SkillsRevealController::GetPair(FighterData& fighter, int revealIndex) {
  if (fighter.HasToGenerateFixedSkills()) FighterManager::Instance().skills.GenerateFighterFixedSkills(fighter);
  bool isSettled = int(fighter.fixedActiveSkills.size()) >= 2 * (revealIndex + 1);
  return isSettled ? FighterSkills::GetFixedSkills(fighter, revealIndex, true) : FighterSkills::Skills();
}

void SkillsRevealController::OnCreate() {
  // VIP status decides the price, so a change while the button is on sets up the reveals again.
  GameData::OnVIPSuscriptionChange.Add(this, [this](bool) {
    if (m_fighterData && revealButtonsParent->IsActiveSelf()) Initialize(m_fighterData);  // the shop may cover it
  });
  m_activeSkillSlots.Resize(ACTIVE_PLACES);
  m_passiveSkillSlots.Resize(PASSIVE_PLACES);
}

void SkillsRevealController::ShowPlaces(RowList<FighterDetailSkill>& places, bool passive, int count) {
  FighterData& fighter = *m_fighterData;
  auto& known = fighter.GetSkillList(passive);
  if (int(known.size()) > count)
    Log::Error(
        "[ERROR] Not enough {2} skills slots. Needed: {0} Max: {1}. Consider adding more skills slots in this window",
        known.size(), count, passive ? "passive" : "active");
  // The casts below count on from this value, so the unlock types of one kind must follow each
  // other without gaps.
  int first = int(passive ? UnlockTypes::PassiveSkill1 : UnlockTypes::ActiveSkill1);
  for (int i = 0; i < count; ++i) {
    FighterDetailSkill& place = places[i];
    place.Toggle(true);
    place.ToggleRevealIcon(false);
    place.Reveal().ToggleOff();
    auto name = fighter.GetSkillAtIndex(i, passive);
    SkillScriptableObject* skill = name ? FighterSkills::LoadSkill(*name, passive) : nullptr;
    if (skill) {
      place.Initialize(*skill, fighter.GetSkillLevel(*name, passive, false));
    } else {
      bool isOpen = fighter.type == FighterTypes::HERO || fighter.HasUnlock(UnlockTypes(first + i));
      // -1 stands for an open place and also for one that the unlock table lacks; either way no
      // rank is written on it.
      int level = isOpen ? -1 : GetOpening(fighter, UnlockTypes(first + i)).metaLevel;
      place.EmptySkill(level < 0 ? "" : FighterLevels::GetReadableRankAndMetaLevel(level),
                       isOpen && fighter.type != FighterTypes::HERO);
    }
  }
}

void SkillsRevealController::ConfigSkills(const Gladiator& fighter) {
  m_fighterData = fighter;
  ShowPlaces(m_activeSkillSlots, false, ACTIVE_PLACES);
  ShowPlaces(m_passiveSkillSlots, true, PASSIVE_PLACES);
}

void SkillsRevealController::Initialize(const Gladiator& fighter) {
  m_fighterData = fighter;
  ResetSkillReveals();
  bool isAvailable = SkillRevealFeatureAvailable(*fighter);
  int next = isAvailable ? GetNextRevealIndex(*fighter).value_or(-1) : -1;
  bool isForSale = next >= 0 && !GetPair(*fighter, next).empty();  // nothing is sold that could not be shown
  ToggleRevealButtons(isForSale);
  if (isForSale) {
    m_activeSkillSlots[next].ToggleRevealIcon(true);
    m_revealHardButton->Initialize(
        "SKILL_REVEAL", [next] { return OfferReveal(next); }, [this] { RevealButtonClicked(); });
  }
  // Pairs already revealed are shown even when nothing is left to sell.
  if (isAvailable) ConfigureSkillRevealSlots();
}

void SkillsRevealController::ConfigureSkillRevealSlots() {
  FighterData& fighter = *m_fighterData;
  for (int i = 0; i < int(std::size(SKILLS_IN_REVEAL_ORDER)); ++i) {
    // Once a place has its skill, that skill is shown and the pair no longer covers it.
    if (!IsRevealed(fighter, i) || fighter.GetSkillAtIndex(i, false)) continue;
    FighterSkills::Skills pair = GetPair(fighter, i);
    if (pair.empty()) continue;
    m_activeSkillSlots[i].Toggle(false);
    m_activeSkillSlots[i].Reveal().Initalize(*pair[0], *pair[1],
                                             GetOpening(fighter, SKILLS_IN_REVEAL_ORDER[i]).skillLevel);
  }
}

void SkillsRevealController::ResetSkillReveals() {
  for (int i = 0; i < m_activeSkillSlots.Count(); ++i) {
    m_activeSkillSlots[i].Reveal().ToggleOff();
    m_activeSkillSlots[i].ToggleRevealIcon(false);
    m_activeSkillSlots[i].Toggle(true);
  }
}
void SkillsRevealController::ToggleRevealButtons(bool on) { revealButtonsParent->SetActive(on); }

Offer SkillsRevealController::OfferReveal(int revealIndex) {
  return {.cost = {{ResourceTypes::HARD_COIN, GetRevealCost(revealIndex)}}};
}
void SkillsRevealController::RevealButtonClicked() {
  auto next = m_fighterData ? GetNextRevealIndex(*m_fighterData) : std::nullopt;
  if (!next || !OfferReveal(*next).Take("Skill Revealed", [&] { m_fighterData->RevealSkill(*next); })) return;
  // Level and pair belong to the place found before the payment; asking GetNextRevealIndex again
  // after RevealSkill could name another.
  int level = GetOpening(*m_fighterData, SKILLS_IN_REVEAL_ORDER[*next]).skillLevel;
  FighterSkills::Skills pair = GetPair(*m_fighterData, *next);
  Initialize(m_fighterData);
  QevWindow::Of<SkillSelectionWindow>().OpenForPreview(level, pair);
}
