#pragma once
#include "data/clan_wars/ClanWarHistory.h"
#include "data/clans/ClanInfoData.h"

// The rules of a war, as functions over its record. It is kept as nobody's: team 0 is the clan that began the search,
// and places are counted from its base. Who asks sees it through SeenBy.
namespace ClanWarRules {
ClanWarDetails Begin(const ClanInfoData& first, const ClanInfoData& second, DateTime now);
DateTime FightsBegin(const ClanWarDetails& war);
DateTime EndOf(const ClanWarDetails& war);
int TeamOf(const ClanWarDetails& war, const std::string& clan);  // -1: neither
Participant* FindParticipant(ClanWarDetails& war, const std::string& player);

int HolderOf(const ClanWarDetails::WarArenaData& place);                // -1: nobody
bool HasWonAllOf(const ClanWarDetails::WarArenaData& place, int team);  // further fights there bring nothing
int PointsOf(const ClanWarDetails& war, int team, DateTime now);

// The key of the text that says why not; empty when it may be done.
std::string WhyNotAttack(const ClanWarDetails& war, int team, int place, DateTime now);
// A fight begins: nobody else of the team attacks there for some minutes.
void StartAttack(ClanWarDetails& war, int team, int place, DateTime now);
// The same for a person, who fights there until he tells how it ended.
void EnterArena(ClanWarDetails& war, const Participant& who, int place, DateTime now);
bool IsInArena(const ClanWarDetails& war, const Participant& who, int place);
// A fight has ended, with 0 to 3 points. Answers what the place's score has moved by.
int EndAttack(ClanWarDetails& war, Participant& who, int place, int points, DateTime now);

std::string WhyNotOrder(const ClanWarDetails& war, int team, const std::string& player, int place, DateTime now);
void GiveOrder(ClanWarDetails& war, int team, const std::string& player, int place, DateTime now);
void CancelOrder(ClanWarDetails& war, int team, const std::string& player);
DateTime NextOrderOf(const ClanWarDetails& war, int team, const std::string& player);

// What stands at the end: the points of all places that are still held.
void Finish(ClanWarDetails& war);
int WinnerOf(const ClanWarDetails& war);  // of a finished one; -1: a draw
struct Gains {
  int xp = 0, fame = 0;                // with what the war's end has added
  int battles = 0, fameOfBattles = 0;  // that the fights have brought, XP and fame
};
Gains GainsOf(const ClanWarDetails& war, int team);
ClanRankEntryPoints PrizeOf(const ClanWarDetails& war, const Participant& who);

ClanWarDetails SeenBy(ClanWarDetails war, const std::string& clan, const std::string& player, DateTime now);
ClanWarHistory ToHistory(const ClanWarDetails& war, const std::string& clan, const std::string& player);
}  // namespace ClanWarRules
