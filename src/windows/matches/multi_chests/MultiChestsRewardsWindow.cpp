/*
 * Shows the picking that MultiChestsController runs: keys, rarity cards, rewards rising from
 * chests, and the ways out. Open lets the chests be opened once the last key has appeared, and
 * HandleOnChestOpened then updates the display for each opened chest. When the keys run out, the
 * offers of more keys and the exit buttons appear; bought keys, a watched video or a new VIP
 * status can continue the picking. The exit buttons go through Leave, which sets the reason before
 * Close claims the rewards and exits the combat.
 */
#include "windows/matches/multi_chests/MultiChestsRewardsWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/render/model_view.h"
#include "engine/ui/follow.h"
#include "engine/ui/motion.h"
#include "rules/analytics/EventTracker.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/events/LiveEventRun.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/shop/QevAdsManager.h"
#include "rules/shop/ShopManager.h"
#include "services/Adverts.h"
#include "services/Services.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/matches/multi_chests/MultiChestsRewardInfo.h"

DESCRIBE(MultiChestsRewardsWindow) {
  type.Base<QevWindow>();
  FIELDS(nextButton, backToMapButton, checkpointExitButton, giveUpButton, watchVideo, becomeVIPAdvertButton, upperTr,
         lowerTr, buyMoreKeysParent, hint, userIsVIPPlate, rewardPlace, availableKeysText, buyMoreKeys, hardCoinsBar,
         rewardInfos, keys, rarityCards);
}

namespace {
constexpr float SLIDE = 0.5f, FOOT = 108, OFFER_SLIDES = 0.3f, OFFER_COMES_FROM = 900;

bool IsVIP() { return CurrentGame::gameData && CurrentGame::gameData->GetImVIP(); }
}  // namespace

MultiChestsRewardsWindow::MultiChestsRewardsWindow() {
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void MultiChestsRewardsWindow::OnCreate() {
  QevWindow::OnCreate();
  instancedBackground->Destroy();  // the chests stay in view
  instancedBackground = nullptr;
  rewardPlace->SetActive(false);
  nextButton->OnClickEvent.Add(this, &MultiChestsRewardsWindow::OnClaimTouch);
  backToMapButton->OnClickEvent.Add(this, &MultiChestsRewardsWindow::BackToMapButton_OnClickEvent);
  checkpointExitButton->OnClickEvent.Add(this, &MultiChestsRewardsWindow::CheckpointExitButton_OnClickEvent);
  giveUpButton->OnClickEvent.Add(this, &MultiChestsRewardsWindow::GiveUpButton_OnClickEvent);
  watchVideo->OnClickEvent.Add(this, &MultiChestsRewardsWindow::WatchVideoHandler);
  // The video may become ready or be lost while the offer is visible, so the button is brought up
  // to date whenever the service reports it.
  if (Services::Exist()) Services::Get().adverts.onReady.Add(this, [this](bool) { ShowWhetherVideoWaits(); });
  becomeVIPAdvertButton->OnClickEvent.Add(this, &MultiChestsRewardsWindow::OnBecomVIPButtonClicked);
  hardCoinsBar->Get<VeltrinButton>()->OnClickEvent.Add(this, &MultiChestsRewardsWindow::BuyMoreClickHandler);
}

// What is connected here is disconnected in OnDisable, so changes are missed while the window is
// disabled. That is why the coin bar is set afresh here and OpenFromStack asks for the VIP status
// again.
void MultiChestsRewardsWindow::OnEnable() {
  QevWindow::OnEnable();
  GameData::OnVIPSuscriptionChange.Add(this, &MultiChestsRewardsWindow::OnVIPPurchaseSuccesfull);
  QevAdsManager::OnRewardedVideo.Add(this, &MultiChestsRewardsWindow::HandleOnRewardedVideo);
  QevResourcesManager* resources = QevResourcesManager::Instance;
  if (!resources) return;
  resources->OnResourcesModified.Add(this, &MultiChestsRewardsWindow::HandleOnResourcesModified);
  hardCoinsBar->ManualUpdate(resources->GetResource(ResourceTypes::HARD_COIN), true);
}

void MultiChestsRewardsWindow::OnDisable() {
  GameData::OnVIPSuscriptionChange.Remove(this, &MultiChestsRewardsWindow::OnVIPPurchaseSuccesfull);
  QevAdsManager::OnRewardedVideo.Remove(this, &MultiChestsRewardsWindow::HandleOnRewardedVideo);
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OnResourcesModified.Remove(this, &MultiChestsRewardsWindow::HandleOnResourcesModified);
  QevWindow::OnDisable();
}

void MultiChestsRewardsWindow::Open(MultiChestsController& controller) {
  QevWindow::Open();
  multiChestController = controller;
  controller.OnChestOpened.Add(this, &MultiChestsRewardsWindow::HandleOnChestOpened);
  ToggleMoreKeysGroup(false, false);
  ToggleExitButtons(false);
  ToggleVIPStatus(true);
  SetUpBuyMoreKeys();
  CreateRarityCards();
  Motion::SlideIn(*upperTr, {0, -FOOT}, SLIDE).Easing(Ease::OutCubic);
  Motion::SlideIn(*lowerTr, {0, FOOT}, SLIDE).Easing(Ease::OutCubic);
  hint->object->SetActive(false);
  // The callback belongs to the last key, so the chests stay shut until the row is complete. With
  // 4 keys that is 0.6 seconds after the call.
  CreateKeys(controller.AvailableKeys, controller.VIPKeyAdded, [this] {
    multiChestController->ToggleCanOpenChests(true);
    hint->object->SetActive(true);
  });
}

void MultiChestsRewardsWindow::CreateKeys(int quantity, bool vipKey, std::function<void()> callback) {
  for (int i = 0; i < quantity; ++i) {
    // The last key carries both the VIP mark and the callback. With a quantity of 0 no key is made
    // and the callback doesn't run.
    bool isLast = i == quantity - 1;
    keys.Add().Appear(i, isLast && vipKey, isLast ? callback : nullptr);
  }
}

void MultiChestsRewardsWindow::ConsumeKey() {
  int index = keys.Count() - 1;  // another chest may be opening, whose key is spent already
  if (index < 0) return Log::Error("[ERROR] Avoding crashes due to keys index out of range");
  keys[index].ConsumeKey();
  // Keys are spent from the end of the row, and the count shrinks by one at once, so the next
  // chest finds the right last key.
  keys.Resize(index);
}

void MultiChestsRewardsWindow::CreateRarityCards() {
  std::vector<RewardCollection> shown;
  // Sorts the cards from R5 down to R2. Rewards of another rarity get no card, and the upper bar
  // is hidden if none is left to show.
  for (Rarity rarity : {Rarity::R5, Rarity::R4, Rarity::R3, Rarity::R2})
    for (auto& drawn : multiChestController->GetRewards())
      if (drawn->reward.rarity == rarity) shown.push_back(drawn->reward);
  rarityCards.Show(shown, [](RarityCard& card, const RewardCollection& reward) { card.Initialize(reward); });
  upperTr->object->SetActive(!shown.empty());
}

void MultiChestsRewardsWindow::ConsumeRarityCard(const RewardCollection& found) {
  // Cards stand for a rarity, not for a certain reward: the first unused card of the same rarity
  // is crossed off. If there is none, as for a rarity without cards, nothing happens.
  for (int i = 0; i < rarityCards.Count(); ++i)
    if (RarityCard& card = rarityCards[i]; !card.IsConsumed() && card.Rarity() == found.rarity) return card.Consume();
}

void MultiChestsRewardsWindow::CreateRewardInfoCard(const RewardCollection& reward, Object& chest) {
  // A registry holding just this reward turns it into lines that a card can display. Only the
  // first line is shown, and a reward without content gets no card.
  RewardsRegistry alone;
  alone.RegisterReward(reward);
  if (!alone.HasRewards()) return;
  Object& place = World::Get().Instantiate(*rewardPlace, rewardPlace->Parent());
  // The template was switched off in OnCreate, so its copy has to be switched on.
  place.SetActive(true);
  // The place follows the chest, while the card inside it turns on its own.
  place.Get<Follow>()->target = chest;
  const RewardsRegistry::Line& line = alone.GetAllRewards().front();
  ChestRewardInfo& card = rewardInfos->Make(*line->kind, &place);
  card.Card().brief = true;
  // Anchors from corner to corner with a size of zero stretch the card over its place.
  card.Card().anchor = {vec2(0), vec2(1), vec2(0.5f)};
  card.Card().size = vec2(0);
  card.Initialize(line, true, true);
  place.Get<MultiChestsRewardInfo>()->FlipAnimation(card);
  if (card.HasRoom()) return;
  // Stays set for the rest of the picking, so the hint about waiting rewards remains visible after
  // later chests too.
  somethingWaits = true;
  hint->text = Words::Key("REWARDS_WAIT");
}

void MultiChestsRewardsWindow::HandleOnChestOpened(ChestController& chest, const RewardCollection& reward,
                                                   int keysLeft) {
  constexpr float SHRINKS_TO = 0.9f, SHRINKS = 0.15f;
  CreateRewardInfoCard(reward, *chest.object);
  hint->object->SetActive(somethingWaits);  // how to choose is known now
  ConsumeRarityCard(reward);
  ConsumeKey();
  // An opened chest shrinks to 90 percent of its present size, whatever that is, while its models
  // fade to grey in the same 0.15 seconds.
  Tweens::Scale(*chest.object, chest.object->LocalScale() * SHRINKS_TO, SHRINKS);
  for (ModelView* model : chest.object->GetAllInChildren<ModelView>())
    Tweens::To(
        *model, [model] { return model->grey; }, [model](float grey) { model->grey = grey; }, 1, SHRINKS);
  // While keys remain, the player can neither leave by the buttons nor buy more. After the last
  // one the VIP displays go, further keys are offered if closed chests remain, and the exits
  // appear.
  if (keysLeft > 0) return;
  ToggleVIPStatus(false);
  if (multiChestController->ThereAreMoreChests()) ToggleMoreKeysGroup(true, true);
  ToggleExitButtons(true);
}

void MultiChestsRewardsWindow::ToggleMoreKeysGroup(bool show, bool animated) {
  Object& panel = *buyMoreKeysParent->object;
  hardCoinsBar->object->SetActive(show);  // else it stands where a finger that goes on has opened the chest
  if (!animated) return panel.SetActive(show);
  if (!show) {
    Motion::SlideOut(*buyMoreKeysParent, {OFFER_COMES_FROM, 0}, OFFER_SLIDES).OnComplete([&panel] {
      panel.SetActive(false);
    });
    return;
  }
  // A panel that is already showing must not slide in a second time.
  if (panel.IsActiveSelf()) return;
  panel.SetActive(true);
  // Puts the panel back in its place first, since an earlier slide may have moved it aside.
  panel.SetLocalPosition(vec3(0));
  Motion::SlideIn(*buyMoreKeysParent, {OFFER_COMES_FROM, 0}, OFFER_SLIDES);
  int closed = multiChestController->ChestCount() - multiChestController->UsedKeys();
  // Shows what a pack would really bring, by the same limit as AddKeys: with 2 closed chests and a
  // pack of 3 it says x2.
  availableKeysText->text = "x" + std::to_string(std::min(closed, multiChestController->initialKeys));
  ShowWhetherVideoWaits();
}

void MultiChestsRewardsWindow::ShowWhetherVideoWaits() {
  const bool waits = QevAdsManager::IsVideoAvailable();
  watchVideo->SetInteractable(!VideoAlreadyWatched && waits);
  // The connection is given as the reason only if a video is missing. After one has been watched
  // the button is disabled without a reason.
  WhyNot::Say(*watchVideo, waits || VideoAlreadyWatched ? "" : VeltrinLocalization::Get("INTERNET_CONNECTION_ERROR"));
}

// In a live event whose next fight follows at once, the way on stands beside the way out: at a checkpoint what was won
// is safe, elsewhere it is given up.
void MultiChestsRewardsWindow::ToggleExitButtons(bool on) {
  CombatManager* combat = CombatManager::Instance;
  const MatchSnapshot* match = combat ? combat->Arena.MatchSnapshot.get() : nullptr;
  const bool isChained = match && !match->liveEventId.empty();
  // Worked out again at each call, because the event can end while the window is open.
  // OnClaimTouch relies on that.
  goesOn_ = isChained && LiveEventRun::ThereIsAnotherStage(match->stageIndex);
  auto* stage = goesOn_ ? LiveEventManager::Current()->GetStage(match->stageIndex) : nullptr;
  // Without a following stage there is no stage pointer, so this is false and neither the
  // checkpoint exit nor the give-up button shows.
  bool isSafe = stage && stage->isCheckpoint;
  // A clan war match has the multiplayer type too, but doesn't count as league here, so its way
  // back to the map stays open.
  bool isLeague =
      match && match->type == MatchTypes::MULTIPLAYER && !dynamic_cast<ClanWarMultiplayerEvent*>(combat->Match);
  nextButton->object->SetActive(on);
  nextButton->Get<Button>()->icon = goesOn_ ? "dual-swords" : "city";
  nextButton->Get<Button>()->label = Words::Key(goesOn_ ? "_NEXT" : "BUTTON_TO_CITY");
  // These two exclude each other: both need a following fight, and the checkpoint decides which
  // one stands beside the next button.
  checkpointExitButton->object->SetActive(on && isSafe);
  giveUpButton->object->SetActive(on && goesOn_ && !isSafe);
  backToMapButton->object->SetActive(on && !isChained && !isLeague && !FighterSurroundings::IsTutorialActive());
}

void MultiChestsRewardsWindow::ToggleVIPStatus(bool on) {
  // At most one of the two shows: the plate for a VIP, the advert for anyone else.
  userIsVIPPlate->SetActive(on && IsVIP());
  becomeVIPAdvertButton->object->SetActive(on && !IsVIP());
}

void MultiChestsRewardsWindow::SetUpBuyMoreKeys() {
  buyMoreKeys->Initialize(
      "GET_MORE_KEYS", [this] { return multiChestController->OfferKeys(); }, [this] { BuyMoreKeysHandler(); },
      "MultiChests Buy More Keys");
}

void MultiChestsRewardsWindow::ExtraKeysAdquired(int keysBefore) {
  ToggleExitButtons(false);
  ToggleVIPStatus(true);
  // Shows the number of keys really gained, which can be less than a pack. With no keys before and
  // 2 closed chests, two appear.
  CreateKeys(multiChestController->AvailableKeys - keysBefore, false, nullptr);
  ToggleMoreKeysGroup(false, true);
}

void MultiChestsRewardsWindow::TellOfMoreKeys(bool byVideo) {
  int cardsLeft = 0;
  // Counts the rarity cards still unclaimed, as a measure of what was left to win when the player
  // took more keys.
  for (int i = 0; i < rarityCards.Count(); ++i) cardsLeft += !rarityCards[i].IsConsumed();
  EventTracker::KeysPurchased(byVideo, !byVideo, cardsLeft, QevAdsManager::IsVideoAvailable());
}

void MultiChestsRewardsWindow::BuyMoreKeysHandler() {
  // Must be read before buying, since ExtraKeysAdquired works out the gain from the difference. A
  // refused purchase leaves the display as it was.
  int before = multiChestController->AvailableKeys;
  if (!multiChestController->BuyKeys()) return;
  TellOfMoreKeys(false);
  ExtraKeysAdquired(before);
  // Sets the button up again for the next pack, whose price may be higher.
  SetUpBuyMoreKeys();
}

void MultiChestsRewardsWindow::WatchVideoHandler(Object&) {
  // A second tap while a video is running, or after one was watched to the end, starts nothing.
  if (watchingVideo || VideoAlreadyWatched || !QevAdsManager::IsVideoAvailable()) return;
  watchingVideo = true;
  QevAdsManager::ShowVideo("MultiChests");
}

void MultiChestsRewardsWindow::HandleOnRewardedVideo(bool watched) {
  // The order of the checks matters. The first ignores videos started elsewhere and clears the
  // waiting flag whatever the outcome, so a video broken off can be tried again.
  // VideoAlreadyWatched is set only once one was watched, which limits the reward to a single
  // pack.
  if (!std::exchange(watchingVideo, false) || !watched || std::exchange(VideoAlreadyWatched, true)) return;
  TellOfMoreKeys(true);
  int before = multiChestController->AvailableKeys;
  multiChestController->AddKeysPack();
  ExtraKeysAdquired(before);
}

void MultiChestsRewardsWindow::HandleOnResourcesModified(ResourceTypes type, int, int now, Object*) {
  if (type == ResourceTypes::HARD_COIN) hardCoinsBar->ManualUpdate(now, false);
}

// The shop, where he becomes one, covers the window.
void MultiChestsRewardsWindow::OpenFromStack() {
  QevWindow::OpenFromStack();
  OnVIPPurchaseSuccesfull(IsVIP());
}
void MultiChestsRewardsWindow::OnVIPPurchaseSuccesfull(bool vip) {
  // The news can arrive twice, by the event and by OpenFromStack. The flag set below lets just the
  // first grant a key, and a player who was VIP at the start has his already.
  if (!vip || !multiChestController || multiChestController->VIPKeyAdded) return;
  ToggleVIPStatus(true);
  multiChestController->VIPKeyAdded = true;
  // False for a single key means that there is no closed chest left for it, so no key is shown.
  if (!multiChestController->AddKeys(1)) return;
  ToggleMoreKeysGroup(false, true);
  CreateKeys(1, true, [this] { multiChestController->ToggleCanOpenChests(true); });
}

void MultiChestsRewardsWindow::OnBecomVIPButtonClicked(Object&) {
  ShopManager::OpenShopWindows(ShopOpenModes::VIP, "Combat Extra Key");
}
void MultiChestsRewardsWindow::BuyMoreClickHandler(Object&) {
  ShopManager::OpenShopWindows(ShopOpenModes::GEMS, "MultiChests Window");
}

void MultiChestsRewardsWindow::OnClaimTouch(Object&) {
  // Remembers what the button promised before ToggleExitButtons works it out again. If a next
  // fight was promised and has gone, the player stays here and chooses from the updated buttons.
  bool meantNextFight = goesOn_;
  ToggleExitButtons(true);
  if (meantNextFight && !goesOn_)  // the event has ended meanwhile: the other ways lead on
    return ErrorMessageManager::Tell({"LIVE_EVENT_ENDED"});
  Leave(goesOn_ ? EXIT_REASON::CHAINED_MATCH_NEXT_COMBAT : EXIT_REASON::MATCH_ENDED);
}
void MultiChestsRewardsWindow::Leave(EXIT_REASON reason) {
  exitReason = reason;
  Close(true);
}

void MultiChestsRewardsWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  if (!multiChestController) return;
  // Empties the pointer before claiming, so a second Close stops at the check above and claims
  // nothing twice.
  MultiChestsController& controller = *std::exchange(multiChestController, nullptr);
  controller.OnChestOpened.Remove(this, &MultiChestsRewardsWindow::HandleOnChestOpened);
  EventTracker::MultiChestClosed(controller.UsedKeys(), VideoAlreadyWatched, QevAdsManager::IsVideoAvailable());
  // Claims before the combat is left; the exit comes last, with the reason chosen in Leave.
  controller.TryToClaimRewards();
  if (CombatManager* combat = CombatManager::Instance) combat->Exit(exitReason);
}
