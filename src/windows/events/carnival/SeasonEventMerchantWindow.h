#pragma once
#include "engine/ui/text.h"
#include "rules/events/carnival/CarnivalChest.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/prices/QevResourceIconPair.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/events/EventPicture.h"
#include "windows/events/carnival/SeasonEventMerchantWindowWeapons.h"

class GuaranteeRewardsModule;
class MerchantResourcesBarUpdate;

// One of the merchant's chests, with the keys that it takes.
class SeasonEventMerchantWindowChest : public Component {
 public:
  CarnivalChestType type = CarnivalChestType::REGULAR;
  DESCRIBED_CLASS(SeasonEventMerchantWindowChest)
  void Initialize();

 protected:
  void OnCreate() override;

 private:
  void CreateRender(const std::string& path);
  void OnClickBuyButton(Object&);
  void OnClickOpenButton();

  Ref<Thumbnail> thumbnail;
  Ref<MerchantResourcesBarUpdate> userResources;
  Ref<GuaranteeRewardsModule> content;
  Ref<Object> surprise;  // things of which nothing is known before
  Ref<Text> itemsText;
  Ref<QevResourceIconPair> buyResource;  // a pack of keys
  Ref<VeltrinButton> buyButton;
  Ref<QevMultiResourceButton> openButton;
};

// The carnival's merchant: chests for keys, and keys for hard coins, as long as the carnival lasts.
class SeasonEventMerchantWindow : public QevWindow {
 public:
  void Open() override;
  DESCRIBED_CLASS(SeasonEventMerchantWindow)

 private:
  void UpdateTimer();
  std::vector<Ref<SeasonEventMerchantWindowChest>> Chests() const { return {regularChest, specialChest}; }

  Ref<Text> time, weaponsRank;
  Ref<EventPicture> eventBackground;
  Ref<CarnivalWeapons> weapons;
  Ref<SeasonEventMerchantWindowChest> regularChest, specialChest;
  DateTime end_;  // of the carnival that is shown
  RoutineHandle timer_;
};
