// The player at a glance, with what he owns.
#include "core/CrashControl.h"
#include "core/trade/OrbManager.h"
#include "data/player/LiveData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/preferences.h"
#include "engine/input/keyboard.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "windows/common/news/RateWindow.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
int ReadWhole(const std::string& text) {
  int number;
  if (!ReadNumber(text, number)) throw Cheats::Fault{"\"" + text + "\" is no whole number"};
  return number;
}

Panel::Row Shows(const std::string& label, std::function<std::string()> value) { return {label, std::move(value)}; }

// Kept in the preferences, and taken up again by the next start.
Panel::Row SwitchRow(const std::string& label, const char* key, std::function<void(bool)> apply, bool atFirst = true) {
  Panel::Row row = Shows(label, [=] { return std::string(Preferences::GetInt(key, atFirst) ? "on" : "off"); });
  row.buttons = {{"Switch", [=] {
                    bool on = !Preferences::GetInt(key, atFirst);
                    Preferences::SetInt(key, on);
                    apply(on);
                  }}};
  return row;
}

// Of every gladiator, when it is next seen.
void TakePicturesAnew() {
  for (auto& fighter : ThePlayer::Game().fighters) CurrentGame::userSaveGame->OutdateFighterThumbnail(*fighter);
  ThumbnailManager::Instance().CacheSystem().CleanAllSlots();
}

// Who is it already stays it for as long as he was.
void BecomeVip(int minutes) {
  if (ThePlayer::Game().GetImVIP()) throw Cheats::Fault{"the player is VIP"};
  Cheats::Must("VIP", {std::to_string(minutes)});
}

PANEL("Player") {
  ThePlayer::Game();
  auto number = [](int (*get)()) { return [get] { return std::to_string(get()); }; };
  Place profile = Place::Of<UserInfo>(&CurrentGame::User);
  std::vector<Panel::Row> rows{
      {"City name",
       [] { return ThePlayer::User().GetUserName(); },
       {},
       [](const std::string& name) { Cheats::Must("City name", {name}); }},
      Shows("City level", number([] { return ThePlayer::User().GetLevel() + 1; })),
      {"City XP",
       number([] { return ThePlayer::User().GetXp(); }),
       {},
       [](const std::string& xp) { Cheats::Must("City XP", {xp}); }},
      Shows("Headquarters", number([] { return ThePlayer::Game().GetHqLevel(); })),
      Shows("Buildings", number([] { return int(ThePlayer::Game().buildings.size()); })),
      Shows("Gladiators", number([] { return int(ThePlayer::Game().fighters.size()); })),
      RecordForm::FieldRow(profile, "fame", "Fame"),
      RecordForm::FieldRow(profile, "prestige", "Prestige"),
      RecordForm::FieldRow(profile, "playerPower", "Power"),
      Shows("Loot level", number([] { return ThePlayer::Game().GetFightersAverageMetalevel(); })),
      Shows("Tweaked loot level", number([] { return ThePlayer::Game().GetFightersTweakedMetalevel(); })),
      {"VIP",
       [] { return std::string(ThePlayer::Game().GetImVIP() ? "yes" : "no"); },
       {{"Switch", [] { Cheats::Must("VIP"); }},
        {"A month", [] { BecomeVip(30 * 24 * 60); }},
        {"Five minutes", [] { BecomeVip(5); }}}},
      {"Player id", [] { return CurrentGame::UserId(); }, {{"Copy", [] { Clipboard::Set(CurrentGame::UserId()); }}}},
      Shows("Version", [] { return GameFSM::Instance->gameVersion; }),
      SwitchRow("Saving", "EnableSaveGame",
                [](bool on) { on ? SaveGameManager::Instance->Activate() : SaveGameManager::Instance->Deactivate(); }),
      SwitchRow("Tutorials", "EnableTutorial", [](bool on) { GameFSM::Instance->enableTutorial = on; }),
      SwitchRow("Requests wait for days", "RequestsWait", [](bool on) { Invitation::waitsForDays = on; }),
      SwitchRow(
          "A file for each fight", "CombatLog", [](bool) {}, false),
      {"Pictures kept on disk",
       [] { return std::string(ThumbnailManager::Instance().CacheSystem().CacheSystemEnabled() ? "on" : "off"); },
       {{"Switch",
         [] {
           ThumbnailsCache& cache = ThumbnailManager::Instance().CacheSystem();
           cache.SetCacheSystemEnabled(!cache.CacheSystemEnabled());
         }},
        {"Take anew", TakePicturesAnew}}},
  };
  if (CurrentGame::liveData && CurrentGame::liveData->quarantine)
    rows.insert(rows.begin(), {"<color=loss>Player is Quarantined!</color>"});
  return rows;
}

// Whether there is anything new for the server, and when it gets it.
std::string AboutUpload() {
  const SaveGameManager& saves = *SaveGameManager::Instance;
  if (saves.IsUploading()) return "UPLOADING....";
  if (!saves.uploads.IsStampModified()) return "nothing new";
  double seconds = saves.uploads.SecondsLeftToUpload();
  return seconds <= 0 ? "<color=gain>due</color>" : Log::Fill("in {0}s", {Decimal(seconds, 3)});
}

// And how often that was, and why.
PANEL("Saves") {
  ThePlayer::Game();
  std::vector<Panel::Row> rows{
      {"Next upload", AboutUpload, {{"Save", [] { SaveGameManager::Instance->SaveGame(false, true); }}}}};
  for (auto& [reason, count] : ThePlayer::Game().saveGameStats)
    rows.push_back(Shows(reason, [count = count] { return std::to_string(count); }));
  return rows;
}

// Every resource with what there is of it; written over, filled up or emptied.
PANEL("Resources") {
  std::vector<Panel::Row> rows;
  for (auto& [name, value] : TypeOf<ResourceTypes>().names) {
    auto type = ResourceTypes(value);
    auto set = [type](int quantity) { QevResourcesManager::Instance->SetResource(type, std::max(0, quantity)); };
    Panel::Row row{name,
                   [type] { return std::to_string(QevResourcesManager::Instance->GetResource(type)); },
                   {},
                   [set](const std::string& text) { set(ReadWhole(text)); }};
    int most = QevResourcesManager::Instance->GetMaxCapacity(type);
    if (most < std::numeric_limits<int>::max()) row.buttons.push_back({"Fill", [set, most] { set(most); }});
    row.buttons.push_back({"None", [set] { set(0); }});
    rows.push_back(row);
  }
  return rows;
}

PANEL("Orbs") {
  std::vector<Panel::Row> rows;
  for (OrbColor colour : {OrbColor::GREEN, OrbColor::ORANGE, OrbColor::BLUE, OrbColor::PINK})
    for (OrbSize size : {OrbSize::SMALL, OrbSize::MEDIUM, OrbSize::BIG}) {
      std::string key = OrbManager::GetKey(colour, size);
      rows.push_back({key,
                      [key] { return std::to_string(OrbManager::GetOrbQuantity(key)); },
                      {},
                      [key](const std::string& text) {
                        int more = ReadWhole(text) - OrbManager::GetOrbQuantity(key);
                        more < 0 ? void(OrbManager::Substract(key, -more)) : OrbManager::Add(key, more);
                      }});
    }
  return rows;
}

void AddConsumable(const std::string& path) {
  if (!ThePlayer::Game().AddConsumableItem(std::make_shared<ConsumableItemData>(path), true))
    throw Cheats::Fault{"the storehouse is full"};
}

PANEL("Consumables") {
  std::vector<Panel::Row> rows;
  for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList()) {
    const ConsumableItemDefinition& info = item->GetConsumableItemDefinition();
    std::string path = item->InfoPrefabPath(),
                about = EnumName(item->GetRarity()) + ", " + info.GetLocalizedDescription();
    bool isBooster = info.type == ConsumableType::BOOSTER;
    rows.push_back({item->name + (isBooster ? ", a booster" : ""), [about] { return about; }, {{"Add", [path] {
                                                                                                  AddConsumable(path);
                                                                                                }}}});
    rows.back().picture = [path](Thumbnail& place) { ItemThumbnailsDrawerHelper::DrawThumbnail(place, path); };
  }
  return rows;
}

PANEL("Chests") {
  return {Shows("Waiting chests", [] { return std::to_string(ThePlayer::Game().pendingRewards.size()); }),
          {"", {}, {{"Add 99", [] { Cheats::Must("Chests"); }}, {"None", [] { Cheats::Must("Chests", {"0"}); }}}},
          {"Savings",
           [] { return std::to_string(HardCoinsSavingsController::Instance->GetSavings()); },
           {{"Take as a present", [] {
               auto& savings = *HardCoinsSavingsController::Instance;
               if (savings.GetSavings() <= 0) throw Cheats::Fault{"nothing is saved"};
               savings.GetSavingsRegistry(true)->StoreInPendingRewards(true);
               savings.ConsumeTheHardCoinsSavings();
             }}}}};
}

// The running game goes on with what it holds and saves no more.
CHEAT("Delete local saves", "") {
  SaveGameManager::Instance->Deactivate();
  Preferences::DeleteAll();
  for (const char* record : {"GameData", "UserLocalData", "TaskManager", "Missions", "UserAnalyticsData"})
    SaveFiles::Delete(record, false);
}
CHEAT("Reset game", "") {
  Cheats::Must("Delete local saves");
  World::Get().Quit();
}
}  // namespace
