/*
 * Sells the carnival's chests and the keys for them. The window fills both chests on opening and
 * checks every second whether its carnival still runs, which it recognizes by the end time. Each
 * chest builds a CarnivalChest from its type whenever it needs prices, contents or keys, and keeps
 * no copy. Buying keys leads through a question and back to the window, while opening a chest
 * leads to its rewards.
 */
#include "windows/events/carnival/SeasonEventMerchantWindow.h"

#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/events/LiveEventManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/rewards/GuaranteeRewardsModule.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"
#include "windows/rewards/merchant/MerchantWindow.h"

DESCRIBE(SeasonEventMerchantWindowChest) {
  type.Base<Component>();
  FIELDS(type, thumbnail, userResources, content, surprise, itemsText, buyResource, buyButton, openButton);
}
DESCRIBE(SeasonEventMerchantWindow) {
  type.Base<QevWindow>();
  FIELDS(time, weaponsRank, eventBackground, weapons, regularChest, specialChest);
}

void SeasonEventMerchantWindowChest::OnCreate() {
  buyButton->OnClickEvent.Add(this, &SeasonEventMerchantWindowChest::OnClickBuyButton);
}

void SeasonEventMerchantWindowChest::Initialize() {
  CarnivalChest chest(type);
  userResources->Show(chest.GetPrice().type);
  // What comes from loot tables is certain in its number, and in its rarity where the recipe says one.
  ChestRewardGenerator::Recipe recipe = chest.GetContent();
  int surprises = 0;
  // Sorts the random entries: those with a rarity join the guaranteed ones, the others are only
  // counted. Two without a rarity, of 3 and 2, make "x5".
  for (const auto& entry : recipe.ramdomContent)
    if (entry.rarity != Rarity::NONE)
      recipe.guaranteeEquipable.push_back(entry);
    else
      surprises += entry.quantityOrRolls;
  // Emptied, or the random entries would be listed again next to what was made of them.
  recipe.ramdomContent.clear();
  content->SetGuaranteeItems("", {recipe});
  surprise->SetActive(surprises > 0);
  itemsText->text = "x" + std::to_string(surprises);
  CreateRender(chest.GetPath());
  openButton->Initialize(chest.GetOffer(), "_GET_IT", [this] { OnClickOpenButton(); });
  buyResource->SetResource(chest.GetKeys());
}

// Whether he buys or not, the player comes back to the merchant.
void SeasonEventMerchantWindowChest::OnClickBuyButton(Object&) {
  auto [key, pack] = CarnivalChest(type).GetKeys();
  // Closed before the question opens; its answer opens the merchant again and so refreshes the
  // chests.
  QevWindow::Of<SeasonEventMerchantWindow>().Close(true);
  auto& question = QevBuyHardWindow::Instance();
  question.Open(
      "SPECIAL_SEASON_KEY_MESSAGE", [](bool) { QevWindow::Of<SeasonEventMerchantWindow>().Open(); },
      QevResourcesCollection{key, -pack});
  // Nobody pays for the keys of a carnival that ends meanwhile.
  question.Every(1, [&question, end = Carnival::Get().end] {
    if (Carnival::Get().end != end) question.Close(true);
  });
}

void SeasonEventMerchantWindowChest::CreateRender(const std::string& path) {
  // A picture already known is reused; only an unknown one costs building the model.
  if (thumbnail->ShowKnown(path)) return;
  const Object* model = Assets::Template(path);
  if (!model) return Log::Error("[ERROR] Model not found {0} ", path);
  thumbnail->TakeSnapshot(path, World::Get().Instantiate(*model), "DEFAULT");
}

void SeasonEventMerchantWindowChest::OnClickOpenButton() {
  auto rewards = CarnivalChest(type).Open();
  // Without rewards the chest wasn't opened, and the merchant stays as it is.
  if (!rewards) return;
  QevWindow::Of<MerchantRewardsWindow>().Open(rewards, rewards->chestPath);
}

void SeasonEventMerchantWindow::Open() {
  Carnival carnival = Carnival::Get();
  // Has to come before the current event is dereferenced further down.
  if (!carnival) {
    Log::Error("[ERROR] You can't open this window without seasonEvent Active");
    return ErrorMessageManager::Tell({"CARNIVAL_IS_OVER"});
  }
  // Kept for UpdateTimer, which takes a different end for a different carnival.
  end_ = carnival.end;
  QevWindow::Open();
  for (auto& chest : Chests()) chest->Initialize();
  weaponsRank->text = Words::Key("SEASON_WEAPONS_RANK",
                                 {CarnivalChest::GetRankText(CurrentGame::Roster().GetFightersTweakedMetalevel())});
  weapons->Show(carnival.record.get());
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  eventBackground->Show(event);
  object->GetInChildren<ResourcePurse>()->types = {
      event.GetResourceTypeForCarnivalResource(CarnivalResources::NormalKey),
      event.GetResourceTypeForCarnivalResource(CarnivalResources::SpecialKey)};
  // UpdateTimer itself calls Open when the next carnival begins, and the player may come back
  // often. Without the stop, a further timer would run after each opening.
  timer_.Stop();
  timer_ = Every(1, [this] { UpdateTimer(); });
}

void SeasonEventMerchantWindow::UpdateTimer() {
  Carnival carnival = Carnival::Get();
  if (carnival && carnival.end != end_) return Open();  // the next one has begun
  if (carnival) {
    time->text = Words::Key("CARNIVAL_ENDS_IN", {Countdown::Until(carnival.end)});
  } else if (IsOpened()) {
    Close(true);
    ErrorMessageManager::Tell({"CARNIVAL_IS_OVER"});
  }
}
