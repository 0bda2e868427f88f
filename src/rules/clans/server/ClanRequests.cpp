/*
 * Tells the engine which fields the clan requests and answers have, and fills a form from an
 * existing clan.
 */
#include "rules/clans/server/ClanRequests.h"

DESCRIBE(MyClanAnswer) { FIELDS(clan); }
DESCRIBE(GetMyClan) {}
DESCRIBE(FindClans) { FIELDS(name, language); }
DESCRIBE(FindClans::Answer) { FIELDS(clans); }
DESCRIBE(ClanRanking) { FIELDS(clans, seasonEnd, hasLastSeason); }
DESCRIBE(GetClanLeaderboard) { FIELDS(lastSeason); }
DESCRIBE(ClanForm) { FIELDS(teamName, description, bannerBase64, isOpen, minFame, language); }
DESCRIBE(CreateClan) { FIELDS(clan, requestId); }
DESCRIBE(ModifyClanData) { FIELDS(clan); }
DESCRIBE(JoinClan) { FIELDS(clanId, requestId); }
DESCRIBE(LeaveClan) { FIELDS(requestId); }
DESCRIBE(KickPlayerFromClan) { FIELDS(playerId, requestId); }
DESCRIBE(SetClanRole) { FIELDS(playerId, role, requestId); }
DESCRIBE(AnswerJoinRequest) { FIELDS(playerId, accept, requestId); }

// The values are matched by position, so their order must follow the fields of ClanForm. Name,
// description and banner are all strings: swapping them would still compile.
ClanForm ClanForm::Of(const ClanInfoData& clan) {
  return {clan.teamName, clan.description, clan.bannerBase64, clan.isOpen, clan.minFame, clan.language};
}
