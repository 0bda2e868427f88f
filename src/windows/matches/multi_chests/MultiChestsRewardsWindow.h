/*
 * Declares a window that works beside a MultiChestsController and keeps its own rows of keys and
 * rarity cards. Opened chests come in through one handler, as the chest, its reward and the number
 * of keys left. More keys have two sources, a purchase and a video, each with its own handlers.
 * The three exit buttons share one path, Leave, and differ only in the reason they hand over.
 */
#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevResourcesBar.h"
#include "windows/matches/multi_chests/ChestKey.h"
#include "windows/matches/multi_chests/MultiChestsController.h"
#include "windows/matches/multi_chests/RarityCard.h"
#include "windows/rewards/RewardInfoTemplates.h"

// Over a field of chests: the keys that are left, the better things that are still hidden, what each opened chest gave,
// and more keys when they have run out. Closing it claims everything and leaves the arena.
class MultiChestsRewardsWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(MultiChestsRewardsWindow)
  MultiChestsRewardsWindow();
  // This overload would hide the Open methods of QevWindow by name, so the using line below brings
  // them back for callers that have no controller.
  void Open(MultiChestsController& controller);
  using QevWindow::Open;
  void OpenFromStack() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void CreateKeys(int quantity, bool vipKey, std::function<void()> callback);
  void ConsumeKey();
  void CreateRarityCards();
  void ConsumeRarityCard(const RewardCollection& found);
  void CreateRewardInfoCard(const RewardCollection& reward, Object& chest);
  void HandleOnChestOpened(ChestController& chest, const RewardCollection& reward, int keysLeft);
  void ToggleMoreKeysGroup(bool show, bool animated);
  void ShowWhetherVideoWaits();
  void ToggleExitButtons(bool on);
  void ToggleVIPStatus(bool on);
  void SetUpBuyMoreKeys();
  void TellOfMoreKeys(bool byVideo);
  void ExtraKeysAdquired(int keysBefore);
  void BuyMoreKeysHandler();
  void WatchVideoHandler(Object&);
  void HandleOnRewardedVideo(bool watched);
  void HandleOnResourcesModified(ResourceTypes type, int before, int now, Object* source);
  void OnVIPPurchaseSuccesfull(bool vip);
  void OnBecomVIPButtonClicked(Object&);
  void BuyMoreClickHandler(Object&);
  void OnClaimTouch(Object&);
  // The reason is all that tells the three exits apart: this one passes MATCH_ENDED_BACK_TO_MAP,
  // the next MATCH_ENDED and the last CHAINED_MATCH_GIVE_UP. Another way out needs its own reason
  // here, not its own way of leaving.
  void BackToMapButton_OnClickEvent(Object&) { Leave(EXIT_REASON::MATCH_ENDED_BACK_TO_MAP); }
  void CheckpointExitButton_OnClickEvent(Object&) { Leave(EXIT_REASON::MATCH_ENDED); }
  void GiveUpButton_OnClickEvent(Object&) { Leave(EXIT_REASON::CHAINED_MATCH_GIVE_UP); }
  void Leave(EXIT_REASON reason);

  Ref<VeltrinButton> nextButton, backToMapButton, checkpointExitButton, giveUpButton, watchVideo, becomeVIPAdvertButton;
  Ref<Rect> upperTr, lowerTr, buyMoreKeysParent;
  Ref<Object> userIsVIPPlate, rewardPlace;
  Ref<Text> availableKeysText, hint;
  Ref<QevBuyHardButton> buyMoreKeys;
  Ref<QevResourcesBar> hardCoinsBar;
  Ref<RewardInfoTemplates> rewardInfos;
  RowList<ChestKey> keys;
  RowList<RarityCard> rarityCards;

  Ref<MultiChestsController> multiChestController;
  bool goesOn_ = false;  // the next fight of a live event follows
  // Starts with the same reason that the checkpoint exit passes to Leave.
  EXIT_REASON exitReason = EXIT_REASON::MATCH_ENDED;
  bool somethingWaits = false;  // that had no room
  bool VideoAlreadyWatched = false, watchingVideo = false;
};
