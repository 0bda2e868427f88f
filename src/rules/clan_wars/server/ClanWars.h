#pragma once
#include "engine/files/database.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "rules/clans/server/ClanBook.h"

struct BackendCall;

// The server's wars, and the clans that look for one; see the tables in ClanWars.cpp. A war is lived through up to now
// whenever somebody looks at it.
class ClanWars {
 public:
  ClanWars(Database& data, DateTime now) : data_(data), now_(now), book_(data, now) {}
  explicit ClanWars(BackendCall& call);

  struct War {
    int64_t id = 0;
    double lead = 0;  // in strength, of team 0
    DateTime lived;   // up to then
    ClanWarDetails details;
  };
  std::optional<War> Running(const std::string& clan);
  void Keep(const War& war);
  std::vector<ClanWarDetails> Past(const std::string& clan, int count) const;  // the newest first
  DateTime NextWar(const std::string& clan) const;

  void TellOrder(const ClanWarDetails& war, int team, const ClanWarDetails::WarOrder& order);  // in the clan's chat

  DateTime SearchingSince(const std::string& clan) const;  // unset: it doesn't
  void Search(const std::string& clan);
  void CancelSearch(const std::string& clan);
  bool HasCancelledSearch(const std::string& clan) const;  // since its last war

  void DoWhatIsDue();  // searches that find somebody, and wars that end
  // Clans with persons, but none who could start a war, and ready for one.
  std::vector<std::string> LedByMates() const;

 private:
  void StopSearch(const std::string& clan);
  DateTime NextLook() const;                // of a search for somebody who is free
  bool FindEnemy(const std::string& clan);  // or ends the search; false when nobody is free
  struct Enemy {
    std::string clan;
    int tier = 0;
    double power = 1;  // of an average member
    bool isSearching = false;
  };
  std::vector<Enemy> FindFree(const std::string& clan) const;
  std::string ChooseEnemy(const ClanInfoData& clan) const;  // none: empty
  void DropOrders(ClanWarDetails& war) const;
  void Begin(const ClanInfoData& first, const ClanInfoData& second);
  bool Live(War& war);  // whether it goes on
  void End(War& war);
  std::vector<std::string> PersonsIn(const ClanWarDetails& war) const;
  std::vector<std::string> OfficersIn(const ClanWarDetails& war) const;
  Database& data_;
  DateTime now_;
  ClanBook book_;
};
