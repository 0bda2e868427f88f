#pragma once
#include "data/clans/ClanInfoData.h"
#include "engine/base/guid.h"

// What a game asks of the server about clans. A refusal (FunctionFailed) has the key of its reason's text as message.

namespace ClanRefusals {
constexpr const char* FULL = "_CLAN_MAX_MEMBERS_REACHED_ERROR";
constexpr const char* OWN_FULL = "CLAN_YOURS_IS_FULL";  // for whoever takes somebody in
constexpr const char* HAS_CLAN = "_CLAN_MAX_MEMBERSHIP_ERROR";
constexpr const char* PLAYER_HAS_CLAN = "_CLAN_MAX_MEMBERSHIP_TO_THE_MASTER_ERROR";
constexpr const char* UNKNOWN = "_CLAN_DOES_NOT_EXIST_ERROR";
constexpr const char* NAME_TAKEN = "CLAN_NAME_TAKEN";
constexpr const char* NAME_TOO_SHORT = "CLAN_NAME_TOO_SHORT";
constexpr const char* NOT_ALLOWED = "CLAN_NOT_ALLOWED";  // that takes a higher role
constexpr const char* FAME_TOO_LOW = "_CLAN_NOT_REQUIREMENTS_ERROR";
constexpr const char* PLAYERS_FAME_TOO_LOW = "CLAN_PLAYER_FAME_TOO_LOW";  // of whom the caller invites
constexpr const char* NO_CLAN = "CLAN_WARS_MUST_HAVE_CLAN_ERROR";
}  // namespace ClanRefusals

// The caller's clan after what he did; none when he has none.
struct MyClanAnswer {
  std::optional<ClanInfoData> clan;
  DESCRIBED(MyClanAnswer)
};

struct GetMyClan {
  using Answer = MyClanAnswer;
  DESCRIBED(GetMyClan)
};

// By their names, in large or small letters; "#" and an id finds that clan, whole, and "@" and a player's id the one
// that he is in. Without a name those that the staff has listed, or else those that suit the caller best.
struct FindClans {
  static constexpr const char* TO_SHOW = "ClanListToShow";  // in the title data: a list of clans
  std::string name;
  std::string language;  // two letters, of whom they should suit
  struct Answer {
    std::vector<ClanInfoData> clans;
    DESCRIBED(Answer)
  };
  DESCRIBED(FindClans)
};

// The clans with most fame, and their season, at whose end the members of the best ones get a prize.
struct ClanRanking {
  std::vector<ClanInfoData> clans;  // with their ranks; the caller's own is always among them
  DateTime seasonEnd;
  bool hasLastSeason = false;
  DESCRIBED(ClanRanking)
};
struct GetClanLeaderboard {
  static constexpr int MOST = 50;
  bool lastSeason = false;  // as it was when that ended
  using Answer = ClanRanking;
  DESCRIBED(GetClanLeaderboard)
};

// What its master decides about a clan.
struct ClanForm {
  static constexpr int LONGEST_NAME = 20, LONGEST_DESCRIPTION = 90;  // letters
  std::string teamName;
  std::string description;
  std::string bannerBase64;
  bool isOpen = true;
  int minFame = 0;
  std::string language = "EN";
  static ClanForm Of(const ClanInfoData& clan);
  DESCRIBED(ClanForm)
};

// The caller becomes its master.
struct CreateClan {
  ClanForm clan;
  std::string requestId = NewGuid();
  using Answer = MyClanAnswer;
  DESCRIBED(CreateClan)
};

struct ModifyClanData {
  ClanForm clan;
  using Answer = MyClanAnswer;
  DESCRIBED(ModifyClanData)
};

// Joins an open clan at once; asks a closed one, whose officers decide later.
struct JoinClan {
  std::string clanId;
  std::string requestId = NewGuid();
  using Answer = MyClanAnswer;  // none while they think about it
  DESCRIBED(JoinClan)
};

// A master hands his role on first; the last one to leave takes the clan along.
struct LeaveClan {
  std::string requestId = NewGuid();
  using Answer = MyClanAnswer;
  DESCRIBED(LeaveClan)
};

// An officer asks somebody who is in no clan to come.
struct InviteUser {
  std::string playerId;
  std::string requestId = NewGuid();
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(InviteUser)
};

struct KickPlayerFromClan {
  std::string playerId;
  std::string requestId = NewGuid();
  using Answer = MyClanAnswer;
  DESCRIBED(KickPlayerFromClan)
};

// Making somebody else master makes the caller a general.
struct SetClanRole {
  std::string playerId;
  ClanRole role = ClanRole::None;
  std::string requestId = NewGuid();
  using Answer = MyClanAnswer;
  DESCRIBED(SetClanRole)
};

// What an officer answers somebody who wants to join.
struct AnswerJoinRequest {
  std::string playerId;
  bool accept = false;
  std::string requestId = NewGuid();
  using Answer = MyClanAnswer;
  DESCRIBED(AnswerJoinRequest)
};
