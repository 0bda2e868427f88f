// What the server tells every player at his next start.
#include "data/migrations/VersionText.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameVars.h"
#include "devtools/staff/CorrectedTexts.h"
#include "devtools/staff/ServerList.h"
#include "online/RemoteConfiguration.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clans/server/ClanRequests.h"

namespace {
// For records that need no more than a title, a key and a check. The check gets the edited record
// first and refuses it by throwing a Fault; it may also change the record.
template <class Record>
void Open(const char* title, const char* key, typename ServerList<Record>::Check check) {
  std::make_shared<ServerList<Record>>(title, key, std::move(check))->Open();
}

// A version that does not exist yet would lock out everybody.
void SetForceUpdate() {
  Open<PlayFabRemoteConfigVersions>(
      "Oldest version that plays", PlayFabRemoteConfigVersions::KEY, [](auto& now, auto&) {
        const std::string& oldest = now.minPlayFabVersionAndroid;
        // Only a forced update is checked, against the version that this very game runs: with 2.4
        // running, 2.4 passes and 2.5 is refused. Whoever raises the limit therefore needs the new
        // version himself.
        if (now.forcedUpdateAndroid && VersionText::IsVersionGreater(oldest, CurrentGame::gameVersion))
          throw Cheats::Fault{"there is no version " + oldest + " yet: this is " + CurrentGame::gameVersion};
      });
}

void WriteNews() {
  // English is the one language that is asked for; the others may be left out.
  Open<NewsItem>("News", "News", [](NewsItem& now, auto&) {
    if (now.id.empty() || !now.title.contains("EN") || !now.body.contains("EN"))
      throw Cheats::Fault{"news have an id, and a title and a body in English (EN)"};
  });
}

using Switches = ServerList<PlayFabRemoteConfigV2>;
// These are both what is shown and what is compared when a choice comes back, so the three texts
// have to differ.
constexpr const char *ON = "On", *OFF = "Off", *AS_IT_COMES = "As it comes";

// What is left out stays as the game or the calendar has it.
Panel::Row SwitchRow(const std::shared_ptr<Switches>& list, const RemoteConfiguration::Switch& shown) {
  // The functions below copy the name and share the list, because they are called long after the
  // caller's loop has moved on from this switch.
  const std::string& name = shown.name;
  auto chosen = [list, name]() -> std::string {
    auto found = list->now->skins.find(name);
    // Three states come from one map: no entry is "As it comes", true is "On" and false is "Off".
    return found == list->now->skins.end() ? AS_IT_COMES : found->second ? ON : OFF;
  };
  return Panel::Choice(
      name, name, chosen,
      [canBeOff = shown.canBeTurnedOff] {
        // A switch that must not be turned off is offered without "Off"; it can still be left as
        // it comes.
        return canBeOff ? std::vector<std::string>{ON, OFF, AS_IT_COMES} : std::vector<std::string>{ON, AS_IT_COMES};
      },
      [list, name](const std::string& choice) {
        // Erasing is not the same as false: a false entry turns the thing off, while a missing one
        // leaves it alone. Only the record in memory changes.
        if (choice == AS_IT_COMES)
          list->now->skins.erase(name);
        else
          list->now->skins[name] = choice == ON;
      });
}

void SetSwitches() {
  auto list = std::make_shared<Switches>("Switches", PlayFabRemoteConfigV2::KEY, [](auto&, auto&) {});
  // Draws its own rows in place of the record's usual form, so the row for sending has to be put
  // in by hand. Three plain fields of the same record follow the switches and go out with them.
  list->Open([list] {
    std::vector<Panel::Row> rows{list->SendRow()};
    for (const auto& one : RemoteConfiguration::AllSwitches()) rows.push_back(SwitchRow(list, one));
    for (const char* field : {"corvessaAvailable", "timeBetweenBackup", "timeBetweenSaveInPlayFab"})
      rows.push_back(RecordForm::FieldRow(Place::Of(list->now), field));
    return rows;
  });
}

void SetWarRules() {
  auto check = [](ClanWarsRemoteProperties& now, auto&) {
    // The war's duration has to be longer than its preview: 48 hours with 24 of preview pass, 24
    // with 24 do not. A preview of 0 is allowed.
    if (now.clanWarPreviewDurationInHours < 0 || now.clanWarDurationInHours <= now.clanWarPreviewDurationInHours)
      throw Cheats::Fault{"a war goes on after its preview"};
  };
  std::make_shared<ServerList<ClanWarsRemoteProperties>>("Rules of clan wars", ClanWarsRemoteProperties::KEY, check,
                                                         ClanWarsRemoteProperties::Get())
      ->Open();
}

// Their ids are enough, also as players see them. A clan that is gone is passed over.
void AdviseClans() {
  Open<std::vector<ClanInfoData>>("Clans to be found", FindClans::TO_SHOW, [](auto& now, auto&) {
    for (ClanInfoData& clan : now) {
      // The check also mends the record: "#AB12" becomes "AB12". One sign is taken off before the
      // test for emptiness, so a lone "#" is refused as well.
      if (clan.teamId.starts_with('#')) clan.teamId.erase(0, 1);
      if (clan.teamId.empty()) throw Cheats::Fault{"each clan needs its teamId, which its page shows"};
    }
  });
}

// Each row only leads to a page of its own. The variables of the game are opened in place, as
// their check lets any values pass.
PANEL("For all players") {
  return {{"Switches", {}, {{"Open", SetSwitches}}},
          {"Rules of clan wars", {}, {{"Open", SetWarRules}}},
          {"Clans to be found", {}, {{"Open", AdviseClans}}},
          {"Oldest version that plays", {}, {{"Open", SetForceUpdate}}},
          {"News", {}, {{"Open", WriteNews}}},
          {"Variables of the game",
           {},
           {{"Open", [] { Open<GameVars>("Variables of the game", "GAMEVARS", [](auto&, auto&) {}); }}}},
          {"Corrected texts", {}, {{"Open", CorrectedTexts::Open}}}};
}
}  // namespace
