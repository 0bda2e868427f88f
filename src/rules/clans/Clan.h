#pragma once
#include "data/clans/ClanInfoData.h"
#include "data/player/PlayersOwn.h"
#include "engine/base/event.h"
#include "services/Reply.h"

struct BackendError;
struct ClanRanking;
struct ClanForm;

// The player's own clan, and what he may do about clans. The server decides: every operation asks it, and what it tells
// of the player's clan is the current one from then on. A refusal is told by the key of a text.
class Clan {
 public:
  using Done = Reply<bool, const std::string&>;  // whether it worked, else why not
  using Found = Reply<bool, const std::vector<ClanInfoData>&>;

  static const ClanInfoData* Current() { return current ? &*current : nullptr; }  // none without a clan
  static const ClanMember* CurrentMember();                                       // the player himself
  static bool HasClan() { return current.has_value(); }
  static bool IsCurrent(const std::string& teamId) { return current && current->teamId == teamId; }
  static bool IsOfficer();
  static bool IsMaster();
  static void SetCurrent(std::optional<ClanInfoData> clan);  // its name and banner go into the saved game
  static bool IsRequestRunning();                            // what he wants of a clan is with the server
  static Event<> OnChanged;                                  // it is another one, or no longer the same

  // Levels count from 0.
  static int CalculateLevel(int xp);
  static int GetLevel() { return current ? CalculateLevel(current->xp) : 0; }
  static int GetNextLevelExp(int xp);     // that lie between this level and the next
  static int GetCurrentLevelExp(int xp);  // since this level began
  static float PercentageOfExpOfLevel(int xp);

  static void GetMyClan(Done answer = {});
  static void FindClans(const std::string& name, Found answer);  // none: those that suit the player
  static void FindClanById(const std::string& id, Found answer);
  static void FindClanOf(const std::string& playerId, Found answer);
  static void GetClanLeaderboard(bool lastSeason, Reply<bool, const ClanRanking&> answer);
  static void CreateClan(const ClanForm& clan, Done answer);
  static void ModifyClanData(const ClanForm& clan, Done answer);
  // Joins an open clan, and asks a closed one.
  static void JoinClan(const ClanInfoData& clan, Done answer);
  static void LeaveClan(Done answer);
  static void KickClanMember(const ClanMember& member, Done answer);
  static void PromoteClanMember(const ClanMember& member, Done answer);
  static void DemoteClanMember(const ClanMember& member, Done answer);
  static void InviteUser(const std::string& playerId, Done answer);  // who is in no clan
  static void AnswerJoinRequest(const ClanMember& applicant, bool accept, Done answer);

  // Answers the key of the text that says why not; none: empty. Whoever is refused has not seen yet what others have
  // changed, or what an answer said that got lost: he is shown it.
  static std::string HearRefusal(const BackendError& error);

 private:
  static inline PlayersOwn<std::optional<ClanInfoData>> current;
};
