/*
 * Fills the missions, presents and stages of the season window and passes clicks on to
 * SeasonPassManager. Each Initialize sets its parts from the present state and may run again on
 * the same object. A mission that is completed or skipped raises OnChanged, on which the window
 * fills everything anew; a claimed stage opens the window of pending rewards instead.
 */
#include "windows/season/SeasonPassRows.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/base/letters.h"
#include "engine/ui/surface.h"
#include "rules/items/EquipableItemPrefab.h"
#include "rules/rewards/daily/DailyRewardManager.h"
#include "rules/season/SeasonPassManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/rewards/PendingRewardsWindow.h"
#include "windows/rewards/daily/PrizeSlot.h"
#include "windows/season/SeasonPassGetPassWindow.h"

Event<> SeasonPassSignals::OnChanged;

void SeasonPassSignals::TellTooLate() { ErrorMessageManager::Tell({"NO_LONGER_AVAILABLE"}); }

DESCRIBE(SeasonPassMissionUI) {
  type.Base<Component>();
  FIELDS(m_titleName, m_missionName, m_coinsValue, m_points, m_missionCounter, m_counter, m_check, m_completeButton,
         m_completeByHardCoinsButton, m_completeParticleSystem, completeSound);
}
DESCRIBE(SeasonPassRewardsSlotUI) {
  type.Base<Component>();
  FIELDS(m_icon, m_quantity, m_checker, m_lock);
}
DESCRIBE(SeasonPassStageRewardsUI) {
  type.Base<Component>();
  FIELDS(m_freeRewardsSlots, m_premiumRewardsSlots, m_check, m_counter, m_number, m_barStagesValue,
         m_claimRewardsButton);
}

// Added once for the life of the row. The handler reads slot_, so it follows whatever mission
// Initialize put there last.
void SeasonPassMissionUI::OnCreate() { m_completeButton->OnClickEvent.Add(this, &SeasonPassMissionUI::OnComplete); }

void SeasonPassMissionUI::Initialize(const SeasonPassMission* mission, int slot) {
  slot_ = slot;
  // A slot without a mission hides its row, and nothing below may touch the null pointer.
  object->SetActive(mission != nullptr);
  if (!mission) return;
  bool isDone = mission->IsCompleted();
  int quantity = mission->GetCurrentQuantity(), target = mission->GetTargetQuantity();
  m_titleName->text = ToUpperCase(VeltrinLocalization::Get("_MISSION", {std::to_string(slot + 1)}));
  m_missionName->text = mission->GetLocalizedText();
  // Divided as floats, since whole numbers would give 0 until the mission is done: 3 of 10 fills
  // 0.3 of the bar and reads "3/10".
  m_missionCounter->value = float(quantity) / float(target);
  m_missionCounter->text = std::to_string(quantity) + "/" + std::to_string(target);
  // Shows the points with the multiplier already in them: a score of 50 at a multiplier of 2 reads
  // "+100".
  m_coinsValue->text = "+" + std::to_string(mission->GetScore() * SeasonPassManager::GetScoreMultiplier(false));
  m_coinsValue->tone = SeasonPassManager::UserHasAccessToPremiumContent() ? Tone::Gain : Tone::Plain;
  m_points->text = m_coinsValue->text;
  m_counter->object->SetActive(!isDone);
  m_check->object->SetActive(isDone);
  m_completeButton->object->SetActive(isDone);
  m_completeByHardCoinsButton->object->SetActive(!isDone);
  // The offer is passed as a function, so the button can ask for it again later. It keeps the slot
  // by value, while OnSkipped reads slot_.
  m_completeByHardCoinsButton->Initialize(
      "FINISH_NOW", [slot] { return SeasonPassManager::Instance->OfferSkip(slot); }, [this] { OnSkipped(); },
      "Season Pass Skip Button");
  Get<Surface>()->look = isDone ? SurfaceLook::New : SurfaceLook::Card;
}

void SeasonPassMissionUI::OnComplete(Object&) {
  if (SeasonPassManager::Instance->CompleteMission(slot_)) OnPointsTaken();
}
// The mission may no longer be there to skip once the player has answered. He is told so, and
// OnChanged is not raised.
void SeasonPassMissionUI::OnSkipped() {
  if (SeasonPassManager::Instance->SkipMission(slot_)) return OnPointsTaken();
  SeasonPassSignals::TellTooLate();
}
void SeasonPassMissionUI::OnPointsTaken() {
  SoundManager::PlayUI(completeSound);
  m_completeParticleSystem->Play();
  // Comes last, because the open window answers by filling this very row again, with whatever
  // mission the slot then holds, or hiding it if there is none.
  SeasonPassSignals::OnChanged.Raise();
}

namespace {
using Info = DailyRewardManager::RewardInfo;

// The best thing of a present stands for it; the season's weapon has a picture of its own.
Info LookOf(const ChestReward::ChestRewardInfo& reward) {
  Info info;
  // Without fixed items the manager decides on the look; only the rarity is set here when
  // resources are guaranteed.
  if (reward.fixedItems.empty()) {
    info = DailyRewardManager::GetRewardInfo(reward);
    if (!reward.guaranteeResources.empty()) info.rarity = Rarity::R1;  // orbs too
    return info;
  }
  // Only the first fixed item is looked at. If its prefab can't be loaded, rarity and title keep
  // their defaults, and the picture is still set.
  const std::string& path = reward.fixedItems[0].itemOrPath;
  info.sprite = "sword", info.quantity = reward.fixedItems[0].quantityOrRolls;
  if (auto* item = Assets::Load<EquipableItemPrefab>(path))
    info.rarity = item->GetRarity(), info.titleKey = item->equipmentInfo.itemKey;
  // Goes through all seasons, not just the present one, and replaces the sword where the path is
  // that of a season's weapon.
  for (const SeasonPassDefinitionSO& season : SeasonPassDefinitionSO::GetAll())
    if (season.seasonPassSpecialWeaponPrefabPath == path) info.sprite = season.seasonPassSpecialWeaponIconPath;
  return info;
}
constexpr float FADED = 0.4f, FADED_WORDS = 0.7f;
}  // namespace

void SeasonPassRewardsSlotUI::Initialize(const ChestReward::ChestRewardInfo& reward, bool isReached, bool isPremium,
                                         bool isClaimed) {
  bool hasPass = SeasonPassManager::UserHasAccessToPremiumContent(), isOpen = hasPass || !isPremium;
  // Decides how pale the slot is. In a reached stage, a premium present without the pass is faded
  // and locked, while the free one beside it is bright. Whether it was claimed makes no difference
  // here.
  const bool canBeClaimed = isReached && isOpen;
  PrizeSlot::Show(*m_icon, LookOf(SeasonPassManager::GetRewardOfSpecialTokens(reward)));
  m_icon->alpha = canBeClaimed ? 1 : FADED;
  // Show has put the quantity into the slot's level. It is taken out and cleared there, so that it
  // appears once, in a chip with its own alpha.
  const std::string quantity = std::exchange(m_icon->level, "");  // not as pale as its picture
  m_quantity->object->SetActive(!quantity.empty());
  m_quantity->text = "x" + quantity;
  m_quantity->alpha = canBeClaimed ? 1 : FADED_WORDS;
  m_checker->object->SetActive(isClaimed && isOpen);
  m_lock->object->SetActive(!isOpen);
  // Each of a stage that is reached sells the pass to whoever lacks it.
  auto& press = m_icon->Get<VeltrinButton>()->OnClickEvent;
  // Initialize runs at every refresh. Without this a touch would open the window once for each
  // run, and a handler from before the purchase would still offer the pass.
  press.RemoveAll(this);
  if (!isReached || hasPass) return;
  press.Add(this, [](Object&) { QevWindow::Of<SeasonPassGetPassWindow>().Open(); });
}

void SeasonPassStageRewardsUI::OnCreate() {
  m_claimRewardsButton->OnClickEvent.Add(this, &SeasonPassStageRewardsUI::OnClaim);
}

float SeasonPassStageRewardsUI::Initialize(const SeasonPassStage& stage, int index) {
  m_stageIndex = index;
  bool isReached = SeasonPassManager::IsStageCompleted(index), canClaim = SeasonPassManager::CanClaim(index);
  // Fills either row of presents; claims are kept apart for the free and the premium one, so each
  // asks for its own.
  auto show = [&](RowList<SeasonPassRewardsSlotUI>& slots, const SeasonPassStage::Recipes& rewards, bool premium) {
    bool isClaimed = SeasonPassManager::IsRewardClaimed(premium, index);
    slots.Show(rewards, [&](SeasonPassRewardsSlotUI& slot, const ChestReward::ChestRewardInfo& reward) {
      slot.Initialize(reward, isReached, premium, isClaimed);
    });
  };
  show(m_freeRewardsSlots, stage.m_normalReward, false);
  show(m_premiumRewardsSlots, stage.m_premiumReward, true);
  constexpr float SLOT = 108, BESIDE = 16, ABOVE_BUTTON = -43;
  m_number->text = std::to_string(index + 1);
  // What must be scored before the next stage completes this one: the first column, index 0, shows
  // the number 1 and the score before index 1.
  m_barStagesValue->text = Grouped(SeasonPassManager::GetCurrentDefinition()->GetScoreBefore(index + 1));
  m_counter->object->SetActive(!isReached);
  m_check->object->SetActive(isReached);
  // The check moves up to make room for the claim button. It is set back to 0 as well, because the
  // same column is filled again after a claim.
  m_check->at.y = canClaim ? ABOVE_BUTTON : 0;
  m_claimRewardsButton->object->SetActive(canClaim);
  // The longer row decides: 1 free and 2 premium presents give 108 * 2 + 16 = 232. The window adds
  // up these widths to place its bar, so the value returned must be the size that was set.
  float width = SLOT * float(std::max(stage.m_normalReward.size(), stage.m_premiumReward.size())) + BESIDE;
  Get<Rect>()->size.x = width;
  return width;
}

void SeasonPassStageRewardsUI::OnClaim(Object&) {
  // Without a bundle there is nothing to show, and the click has no effect.
  if (auto bundle = SeasonPassManager::Instance->ClaimStage(m_stageIndex))
    QevWindow::Of<PendingRewardsWindow>().Open(bundle);
}
