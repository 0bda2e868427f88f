#pragma once
#include "data/items/ChestReward.h"
#include "data/resources/QevResourcesCollection.h"

class SpinConfigurator;

ENUM(CarnivalResources, int32_t, Ticket, NormalKey, SpecialKey)
ENUM(CarnivalTheme, int32_t, None, Halloween, Halloween2022, Christmas, ValentinsDay, HolyWeek, Weekend, Summer)

// The fair that comes with a live event, as the server brings it: themed chests that are opened with keys, and a game
// of chance that is paid with tickets.
struct SerializableCarnival {
  using Theme = CarnivalTheme;
  std::string id;
  std::string m_developerNotes;
  std::string m_windowItemsNameKey;
  Theme m_theme = Theme::None;
  ChestReward::ChestRewardInfo m_smallChestContent, m_specialChestContent;
  std::vector<QevResourcesCollection> m_smallChestOpenCost, m_specialChestOpenCost;
  // Packs of keys that the merchant sells; the first one's kind opens the chest.
  std::vector<QevResourcesCollection> m_smallChestResourcesToBuy, m_specialChestResourcesToBuy;
  QevResourcesCollection m_carnivalSpinCost;  // of one game
  std::vector<std::string> m_themeWeaponsPaths;
  std::string m_themeCityPrefabPath;
  std::string m_smallChestPrefabPath, m_specialChestPrefabPath;
  std::string m_spinConfiguratorPath;
  const SpinConfigurator* SpinConfiguratorSO = nullptr;  // none until the carnival is configured
  DESCRIBED(SerializableCarnival)
};
