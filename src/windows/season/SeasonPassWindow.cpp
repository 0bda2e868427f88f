/*
 * Runs the season's window, its rules, and the notices for a completed mission and at the
 * building. Open and OpenFromStack share Show, which checks whether the season is open, opens the
 * window, fills it and starts a timer. Refresh draws everything from SeasonPassManager; purchases,
 * the closing shop, OnChanged and the timer all lead back to it. wasOver_ holds what the last
 * Refresh saw, so its parts agree and SetTimer notices a change.
 */
#include "windows/season/SeasonPassWindow.h"

#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/EquipableItemPrefab.h"
#include "rules/season/SeasonPass.h"
#include "rules/season/SeasonPassManager.h"
#include "rules/shop/ShopManager.h"
#include "windows/achievements/QevAchievementUnlocked.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/gladiators/skills/FighterDetailSkill.h"
#include "windows/season/SeasonPassGetPassWindow.h"

DESCRIBE(SeasonPassWindow) {
  type.Base<QevWindow>();
  FIELDS(m_regularState, m_endedState, m_timeLeft, track, m_endedText, m_endText, m_scoreCounter, m_finalRewardName,
         m_finalRewardText, m_missions, m_stageRewards, m_barSlider, m_scroll, m_premiumImage, m_finalRewardImage,
         m_finalRewardSkill, m_finalRewardClassImage, m_lockImage, m_finalRewardLock, m_premiumMultiplier,
         m_nextSeasonButton, m_infoButton, m_getPassButton, m_vipButton, m_vipImage, getAllRewards);
}
DESCRIBE(SeasonPassInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(m_duration);
}

DESCRIBE(SeasonPassMissionCompletedUiNotification) { type.Base<Component>(); }

void SeasonPassMissionCompletedUiNotification::OnCreate() {
  SeasonPassManager::MissionCompleted.Add(this, [this](const SeasonPassMission& mission) {
    // The banner is looked up for each mission; without one on the same object the event passes
    // unseen.
    if (auto* banner = Get<QevAchievementUnlocked>())
      banner->Show("crown", "SEASON_MISSION_DONE", mission.GetLocalizedText());
  });
}

DESCRIBE(SeasonPassBuildingNotification) { type.Base<QevUIFloat>(); }

void SeasonPassBuildingNotification::OnCreate() {
  QevUIFloat::OnCreate();
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<SeasonPassWindow>().Open(); });
  SeasonPass::OnNotification.Add(this, [this](SeasonPass& arch, bool waits) {
    // The offset belongs to the building that sent the event, so it is taken over before the
    // notice opens there.
    offset = arch.selectedButtonsTopOffset;
    waits ? Open(arch.object) : Close();
  });
}

void SeasonPassInfoWindow::Open() {
  QevWindow::Open();
  // Without a season the rules still open, and the text for the duration stays as it was.
  if (auto* season = SeasonPassManager::GetCurrentDefinition())
    m_duration->text = Words::Key("SEASON_RULE_END", {std::to_string(season->m_durationInDays)});
}

void SeasonPassWindow::OnCreate() {
  QevWindow::OnCreate();
  SeasonPassSignals::OnChanged.Add(this, [this] { Refresh(); });
  m_nextSeasonButton->OnClickEvent.Add(this, &SeasonPassWindow::OnNextSeasonClicked);
  m_getPassButton->OnClickEvent.Add(this, [](Object&) { Of<SeasonPassGetPassWindow>().Open(); });
  m_vipButton->OnClickEvent.Add(
      this, [](Object&) { ShopManager::OpenShopWindows(ShopOpenModes::VIP, "Season Pass Window"); });
  ShopManager::OnShopCloseEvent.Add(this, [this] { Refresh(); });
  ShopManager::OnStorePurchaseSuccesfull.Add(this,
                                             [this](const TarskShopItem&, bool, const std::string&) { Refresh(); });
  m_infoButton->OnClickEvent.Add(this, [](Object&) { Of<SeasonPassInfoWindow>().Open(); });
}

void SeasonPassWindow::Open() {
  // Only a fresh opening scrolls. Coming back from the stack leaves the track where the player had
  // it.
  if (Show()) ScrollToNext();
}
void SeasonPassWindow::OpenFromStack() { Show(); }

bool SeasonPassWindow::Show() {
  SeasonPassManager* manager = SeasonPassManager::Instance;
  // A refusal has words for the player; a manager that is absent or can't initialize just keeps
  // the window shut.
  if (Refusal refusal = SeasonPassManager::WhyClosed()) {
    ErrorMessageManager::Tell(refusal);
    return false;
  }
  if (!manager || !manager->Initialize()) return false;
  QevWindow::Open();
  // Must follow Open, since Refresh does nothing while the window is closed.
  Refresh();
  // Each opening comes through here, so the timer of the last one is stopped before its handle is
  // overwritten.
  timer_.Stop();
  timer_ = Every(1, [this] { SetTimer(); });
  return true;
}

void SeasonPassWindow::Refresh() {
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  // The events from OnCreate also arrive while the window is closed. The Show methods below use
  // the season without asking again, so they rely on this check.
  if (!season || !IsOpened()) return;
  Get<Panel>()->title = Words::Key(season->m_seasonPassNameKey);
  Get<Panel>()->icon = SeasonPassManager::UserHasAccessToPremiumContent() ? "crown" : "gift";
  // Set before the parts are drawn, as missions, final reward and foot all read it.
  wasOver_ = SeasonPassManager::IsOver();
  ShowMissions();
  ShowStages();
  ShowFinalReward();
  ShowFoot();
}

void SeasonPassWindow::ShowMissions() {
  m_regularState->object->SetActive(!wasOver_);
  m_endedState->object->SetActive(wasOver_);
  m_timeLeft->object->SetActive(!wasOver_);
  // Over without having ended means that the player has completed the season before its time.
  m_endedText->text = Words::Key(SeasonPassManager::HasEnded() ? "SEASON_OVER" : "SEASON_COMPLETE");
  // Counts the empty places too, because the row hands this number back to the manager to complete
  // or skip its mission.
  int slot = 0;
  m_missions.Show(SeasonPassManager::GetActiveMissions(),
                  [&](SeasonPassMissionUI& row, const SeasonPassMission* mission) { row.Initialize(mission, slot++); });
}

// The bar ends in the middle of the stage that was reached last, and as far beyond as its points go.
void SeasonPassWindow::ShowStages() {
  const auto& stages = SeasonPassManager::GetCurrentDefinition()->m_seasonPassStages;
  constexpr float MARGIN = 8;
  // Each stage adds the way from the last middle to its own, times its progress. Columns of 124
  // and 232 have their middles at 70 and 248; with progress 1 and 0.5 the bar reaches 70 + 89 =
  // 159 of a track of 372, a value of about 0.43.
  float start = MARGIN, middle = 0, reached = 0;
  int index = 0;
  m_stageRewards.Show(stages, [&](SeasonPassStageRewardsUI& column, const SeasonPassStage& stage) {
    float width = column.Initialize(stage, index), next = start + width / 2;
    reached += (next - middle) * SeasonPassManager::GetStageProgress(index++);
    middle = next;
    start += width;
  });
  // The sum can't get past the middle of the last column, so a completed season is set to the full
  // track, which gives exactly 1.
  if (SeasonPassManager::GetTotalProgress() >= 1) reached = start + MARGIN;
  track->size.x = start + MARGIN;
  m_barSlider->value = reached / track->size.x;
}

void SeasonPassWindow::ShowFinalReward() {
  const SeasonPassDefinitionSO& season = *SeasonPassManager::GetCurrentDefinition();
  bool hasPass = SeasonPassManager::UserHasAccessToPremiumContent();
  m_premiumImage->alpha = hasPass ? 1 : 0.3f;
  m_lockImage->SetActive(!hasPass);
  m_premiumMultiplier->text = hasPass ? "x" + std::to_string(SeasonPassManager::GetScoreMultiplier(false)) : "";
  m_finalRewardLock->SetActive(!hasPass);
  m_finalRewardImage->icon = season.seasonPassSpecialWeaponIconPath;
  // If the weapon can't be loaded, its name, class and skill stay as they were; the picture above
  // needs only the path.
  if (auto* weapon = Assets::Load<EquipableItemPrefab>(season.seasonPassSpecialWeaponPrefabPath)) {
    m_finalRewardName->text = Words::Key(weapon->equipmentInfo.itemKey);
    m_finalRewardClassImage->icon = FighterClasses::GetClassSprite(weapon->equipmentInfo.canBeUsedBy);
    const auto& skills = weapon->equipmentInfo.m_passiveSkills;
    // A weapon without passive skills hides the display, and front() is never called on an empty
    // list.
    m_finalRewardSkill->object->SetActive(!skills.empty());
    if (!skills.empty()) m_finalRewardSkill->Initialize(*skills.front(), 0);
  }
  // Once the season is over, whoever has the pass gets no text here: there is nothing left to urge
  // him to.
  m_finalRewardText->text =
      hasPass && wasOver_ ? Words()
                          : Words::Key(hasPass ? "SEASON_PASS_FINAL_REWARD_COMPLETE" : "SEASON_PASS_FINAL_REWARD_FREE");
}

void SeasonPassWindow::ShowFoot() {
  SeasonPassManager& manager = *SeasonPassManager::Instance;
  m_scoreCounter->text = Grouped(SeasonPassManager::GetTotalScore()) + "/" +
                         Grouped(SeasonPassManager::GetCurrentDefinition()->GetTotalScore());
  bool isPatron = CurrentGame::gameData->GetImVIP();
  m_getPassButton->object->SetActive(SeasonPassManager::DoesPassBringMore());
  // Patrons see their picture in place of this button, and nobody sees it once the season is over.
  m_vipButton->object->SetActive(!isPatron && !wasOver_);
  m_vipImage->SetActive(isPatron);
  Offer offer = manager.OfferAllStages();
  // A refused offer hides the button. One that stands is not handed over itself: the button gets a
  // function that asks for it again.
  getAllRewards->object->SetActive(!offer.refusal);
  if (!offer.refusal)
    getAllRewards->Initialize(
        "SeasonPassGetAllRewards", [] { return SeasonPassManager::Instance->OfferAllStages(); },
        [this] {
          // The offer may have lapsed while the player was asked, so success is checked once more.
          // This window redraws itself directly, without raising OnChanged.
          if (SeasonPassManager::Instance->CompleteAllStages()) return Refresh();
          SeasonPassSignals::TellTooLate();
        });
}

// To the stage that comes next.
void SeasonPassWindow::ScrollToNext() {
  // Stops at the last column even if that is completed too: with 5 stages of which 3 are completed
  // it goes to index 3, with all 5 to index 4. Without columns it doesn't scroll.
  int next = 0, count = m_stageRewards.Count();
  while (next < count - 1 && SeasonPassManager::IsStageCompleted(next)) ++next;
  if (next < count) m_scroll->Show(*m_stageRewards[next].Get<Rect>(), 0);
}

void SeasonPassWindow::SetTimer() {
  m_endText->text = Countdown::Until(SeasonPassManager::GetEndDateUtc());
  // The time is written each second, but the whole window is drawn again only when the season
  // turns out to be over, or no longer is.
  if (SeasonPassManager::IsOver() != wasOver_) Refresh();
}

// Does more than answer: when it returns true, the player has already been told that a purchase
// waits.
bool SeasonPassWindow::IsPassOnItsWay() {
  const ShopManager* shop = ShopManager::Instance;
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  const TarskShopItem* pass = season ? TarskShopItem::Find(season->m_seasonPassPremiumItem) : nullptr;
  // Any pending transaction counts, whatever it is for; a paid one counts only if it is this
  // season's pass. Without a shop nothing can be on its way.
  if (!shop || !(shop->PendingTransactions() || (pass && shop->IsPaid(*pass)))) return false;
  ErrorMessageManager::Tell({"SHOP_PURCHASE_WAITS"});
  return true;
}

// A pass that is being paid for belongs to this one.
void SeasonPassWindow::OnNextSeasonClicked(Object&) {
  // The order matters: GoToNextSeason changes the season, so it is called last, once no purchase
  // waits and the season is over. If it fails, the window stays as it is.
  if (IsPassOnItsWay() || !SeasonPassManager::IsOver() || !SeasonPassManager::Instance->GoToNextSeason(true)) return;
  Refresh();
  // Shows the new end at once, not a second later. The scrolling comes after Refresh, because it
  // goes by the columns made there.
  SetTimer();
  ScrollToNext();
}
