#include "windows/gladiators/fighter/MoreInfoView.h"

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
#include "windows/gladiators/growth/EvolutionTrack.h"
#include "windows/gladiators/widgets/FighterDetailRow.h"
#include "windows/gladiators/widgets/StatDetail.h"

DESCRIBE(MoreInfoView) {
  type.Base<Component>();
  FIELDS(fighterImg, fighterNameTxt, rankTxt, powerText, fighterDescriptionText, rarityStars, detailRowsList,
         evolutionBtn);
}

namespace {
// Shares read as such, whole numbers as they are, the rest with what counts of it.
std::string Written(StatType type, float value) {
  bool isShare = type == StatType::CRITICAL_CHANCES || EnumName(type).find("MULTIPLIER") != std::string::npos;
  if (isShare) return Percent(value);
  constexpr float EXACT_BELOW = 10;
  return value < EXACT_BELOW ? Decimal(value, 1) : Grouped(int(value));
}
}  // namespace

void MoreInfoView::OnCreate() {
  evolutionBtn->OnClickEvent.Add(this, [this](Object&) { parent->OpenEvolution(fighter, true); });
}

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
  evolutionBtn->object->SetActive(!EvolutionTrack::Of(*fighter).items.empty());
  auto stats = GladiatorStats::Of(*fighter);
  powerText->text = Grouped(stats->GetPower(false));
  stats->SetInitiative();
  detailRowsList.Clear();
  detailRowsList.Add().Initialize(fighter->rarity, false);
  auto bonus = FighterStatsSetUp::GetGlobalBonus(*stats);
  for (auto& base : stats->baseStats) {
    auto* entry = base.stat ? stats->GetStat(base.stat->statType) : nullptr;
    if (!entry) continue;
    StatType type = base.stat->statType;
    bool isShaded = detailRowsList.Count() % 2 == 1;
    FighterDetailRow& row = detailRowsList.Add();
    row.Initialize(StatDetail::NameKey(type), Written(type, entry->GetTotalValue()), isShaded);
    row.MarkBonus(bonus.contains(type));
  }
  object->GetInChildren<ScrollView>()->SetOffset(0);
}

void MoreInfoView::ShowGladiator() { parent->InstantiateAndRenderFighter(fighter, *fighterImg); }
