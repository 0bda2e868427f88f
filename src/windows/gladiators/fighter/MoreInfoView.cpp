/*
 * Fills the page with a gladiator's name, rank, rarity, power, description and stats. Open builds
 * the stats and writes texts and rows from them, while the model is drawn by ReOpen through the
 * window. Open has to come first, as it stores the fighter that the drawing and the evolution
 * button use. The description key can be had without an open page, and the growth page takes it
 * from here too.
 */
#include "windows/gladiators/fighter/MoreInfoView.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "windows/common/displays/RarityStars.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/widgets/FighterDetailRow.h"
#include "windows/gladiators/widgets/StatDetail.h"

DESCRIBE(MoreInfoView) {
  type.Base<Component>();
  FIELDS(fighterImg, fighterNameTxt, rankTxt, powerText, fighterDescriptionText, rarityStars, mainStats, detailRowsList,
         evolutionBtn);
}

namespace {
constexpr int PLACES = 2;  // of the figures

std::string Written(StatType type, float value) {
  // Critical chances are kept as a share: 0.1234 becomes 12.34%.
  return type == StatType::CRITICAL_CHANCES ? Decimal(value * 100, PLACES) + "%" : Decimal(value, PLACES);
}
// Of the city's statues alone: what a clan gives is no part of the gladiator.
StatDetail::StatBonus StatueBonus(const FighterStats& stats) {
  StatDetail::StatBonus bonus;
  // Stats without a definition or with a bonus of 0 get no entry, so a missing key means no bonus.
  for (auto& base : stats.baseStats)
    if (float more = base.stat ? CurrentGame::ShownGame()->GetGlobalAccumulatedBonus(BonusTypes::FIGHTER_STATS, true,
                                                                                     base.stat->name)
                               : 0)
      bonus[base.stat->statType] = more;
  return bonus;
}
}  // namespace

void MoreInfoView::OnCreate() {
  // Reads the fighter at the time of the press, so one listener serves each gladiator opened
  // later.
  evolutionBtn->OnClickEvent.Add(this, [this](Object&) { parent->OpenEvolution(fighter); });
}

// Heroes are looked up by name, others by their look within their class. Where nothing is found
// the key is empty; for non-heroes the gap is also logged, once, as the second message needs a
// class that was found.
std::string MoreInfoView::GetDescriptionKey(const FighterData& fighter) {
  if (fighter.type == FighterTypes::HERO) {
    const HeroFigtherSO* hero = HeroFightersUnlocks::Get().GetHeroByName(fighter.name);
    return hero ? hero->desc_key : "";
  }
  const GladiatorClass* kind = FighterClasses::GetFighterClass(fighter.type);
  if (!kind) Log::Error("[ERROR] Fighter class can't be found: {0} ", EnumName(fighter.type));
  const CharacterInfo* look = kind ? kind->GetCharacterInfo(fighter.visualPrefab) : nullptr;
  if (kind && !look) Log::Error("[ERROR] CharacterInfo can't be found: {0} ", fighter.visualPrefab);
  return look ? look->descriptionKey : "";
}

void MoreInfoView::Open(const Gladiator& shown) {
  object->SetActive(true);
  fighter = shown;
  Panel& panel = *Get<Panel>();
  panel.title = Words::Key("MORE_INFO");
  fighterNameTxt->text = Words::Name(GladiatorWords::GetGladiatorName(*fighter));
  panel.icon = FighterClasses::GetClassSprite(fighter->type);
  rankTxt->text = GladiatorWords::RankAndLevel(fighter->lvlData.metaLvl);
  rarityStars->SetRarity(fighter->rarity);
  fighterDescriptionText->text = Words::Key(GetDescriptionKey(*fighter));
  auto stats = GladiatorStats::Of(*fighter);
  powerText->text = Grouped(stats->GetPower(false));
  // Stands after the power is read and before the rows are built, so whatever it changes can show
  // in the rows but not in the power figure.
  stats->SetInitiative();
  StatDetail::ShowMain(mainStats, *stats, StatueBonus(*stats));
  detailRowsList.Clear();
  detailRowsList.Add().Initialize(fighter->rarity, true);
  for (auto& base : stats->baseStats) {
    auto* entry = base.stat ? stats->GetStat(base.stat->statType) : nullptr;
    // The main stats already have their rows from ShowMain.
    if (!entry || StatDetail::IsMain(base.stat->statType)) continue;
    // The rarity row counts too: the first stat finds a count of 1 and stays plain, the second
    // finds 2 and is shaded.
    bool isShaded = detailRowsList.Count() % 2 == 0;
    detailRowsList.Add().Initialize(StatDetail::NameKey(base.stat->statType),
                                    Written(base.stat->statType, entry->GetTotalValue()), isShaded);
  }
  object->GetInChildren<ScrollView>()->SetOffset(0);
}

void MoreInfoView::ShowGladiator() { parent->InstantiateAndRenderFighter(fighter, *fighterImg); }
