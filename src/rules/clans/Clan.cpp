/*
 * Holds the player's clan on the device and sends what he does with it to the server. Most deeds
 * go through AskAboutMine, whose answer carries the clan as it now is; SetCurrent takes it over,
 * copies what the city needs into the saved game and raises OnChanged, and only then does the
 * caller get his answer. Searches, the ranking and invitations leave the current clan as it is.
 * Failures reach the caller as a text key from HearRefusal where he gets a reason at all.
 */
#include "rules/clans/Clan.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/ui/words.h"
#include "online/PlayFabCore.h"
#include "rules/clans/ClanController.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/UnderWay.h"

Event<> Clan::OnChanged;

namespace {
const ExperienceModuleGeneric& ClanLevels() { return *ExperienceModuleGeneric::Clan(); }

// For whoever counts what goes wrong.
void TellFailure(const char* event, const BackendError& error) {
  // A copy, or an empty clan when there is none, so a failure to create or join one can be told as
  // well.
  const ClanInfoData clan = Clan::Current() ? *Clan::Current() : ClanInfoData();
  PlayFabCore::SendEvent(event, {{"Error", EnumName(error.code)},
                                 {"Message", error.message},
                                 {"Stack", EnumName(error.code)},
                                 {"ClanId", clan.teamId},
                                 {"Members", std::to_string(clan.members.size())},
                                 {"TeamName", clan.teamName},
                                 {"OwnerId", clan.ownerId}});
}

// Covers the deeds sent by AskAboutMine; merely fetching the clan, searching and inviting don't
// count as running.
UnderWay requestRunning;

std::string BannerInSave() { return CurrentGame::gameData ? CurrentGame::gameData->bannerBase64 : ""; }

// Sends what answers with the player's clan.
template <class Request>
void AskAboutMine(const Request& request, const Clan::Done& answer, const char* failure) {
  // Fetching the clan is no deed: it may change the current clan, but plays no sound, starts no
  // upload and doesn't show as running.
  constexpr bool IS_DEED = !std::is_same_v<Request, GetMyClan>;
  if (IS_DEED) requestRunning.Begin();
  Services::Get().backend.Ask(request, [answer, failure](const BackendResult<MyClanAnswer>& result) {
    if (IS_DEED) requestRunning.End();
    // Both are read before SetCurrent, which changes the banner in the save and the clan;
    // afterwards there would be nothing to compare with.
    const std::string banner = BannerInSave();
    const bool hadClan = Clan::HasClan();
    // A failure leaves the clan as it was. A success without a clan, as after leaving, clears it.
    if (result.IsSuccess()) Clan::SetCurrent(result.answer.clan);
    // Tells by the clan itself whether he is in: a request to join that still waits for an answer
    // leaves him without one and stays silent.
    if (IS_DEED && !hadClan && Clan::HasClan()) SoundManager::PlayUI("clan-join");
    if (IS_DEED && BannerInSave() != banner) SaveAndUploadSoon();  // visitors of his city see it, too
    if (result.error) TellFailure(failure, result.error);
    // Comes last, so the caller already finds the new clan in Current().
    answer(result.IsSuccess(), Clan::HearRefusal(result.error));
  });
}

void Search(const std::string& name, const Clan::Found& answer, const char* failure) {
  // The name may also carry a mark in front: FindClanById sends "#" with a clan's id and
  // FindClanOf "@" with a player's.
  FindClans request{name, ClanInfoData::LanguageOf(Language::Code())};
  Services::Get().backend.Ask(request, [answer, failure](const BackendResult<FindClans::Answer>& result) {
    if (result.error) TellFailure(failure, result.error);
    answer(result.IsSuccess(), result.answer.clans);
  });
}

// The saved game carries what the city shows of the clan, and its last level above the first, whose perks stay.
void KeepInSave(const ClanInfoData* clan) {
  GameData* game = CurrentGame::gameData.get();
  // Nothing is written while he looks on as a spectator.
  if (!game || CurrentGame::isSpectator) return;
  std::string banner = clan ? clan->bannerBase64 : "", name = clan ? clan->teamName : "";
  int xp = clan ? clan->xp : 0, level = clan ? Clan::CalculateLevel(xp) : 0;
  // Level 0 stands for no clan or one still at the start. Whoever leaves a clan of level 4 loses
  // banner, name and xp in the save but keeps the 4; joining one of level 2 then sets it to 2.
  if (level == 0) level = game->clanLevel;
  // SetCurrent comes here with each successful answer, mostly with nothing new; without this check
  // each of them would ask for a save.
  if (std::tie(game->bannerBase64, game->clanName, game->clanXP, game->clanLevel) == std::tie(banner, name, xp, level))
    return;
  std::tie(game->bannerBase64, game->clanName, game->clanXP, game->clanLevel) = std::tie(banner, name, xp, level);
  SaveSoon();  // no upload of its own: a device that only lies there would take the turn of the one he plays on
}
}  // namespace

// Points into the current clan, so it must not be held beyond the next SetCurrent. Null without a
// clan, or if he isn't among its members.
const ClanMember* Clan::CurrentMember() { return current ? current->FindMember(CurrentGame::UserId()) : nullptr; }
bool Clan::IsRequestRunning() { return bool(requestRunning); }
bool Clan::IsOfficer() {
  const ClanMember* me = CurrentMember();
  return me && me->role >= ClanRole::General;
}
bool Clan::IsMaster() {
  const ClanMember* me = CurrentMember();
  return me && me->role == ClanRole::ClanMaster;
}

void Clan::SetCurrent(std::optional<ClanInfoData> clan) {
  current = std::move(clan);
  // The save is brought up to date before the event, so listeners who read the banner or level
  // there find the new ones.
  KeepInSave(Current());
  OnChanged.Raise();
}

int Clan::CalculateLevel(int xp) { return ClanLevels().GetLevel(float(xp), false); }
// Asks with the level after the present one: at level 3 it passes 4.
int Clan::GetNextLevelExp(int xp) { return int(ClanLevels().GetNeededExpToLevelUp(CalculateLevel(xp) + 1)); }
int Clan::GetCurrentLevelExp(int xp) { return int(ClanLevels().GetCurrentLevelExp(float(xp))); }
float Clan::PercentageOfExpOfLevel(int xp) { return ClanLevels().GetLevelProgress(float(xp)); }

// The leading :: names the request; inside Clan the bare name would mean this method.
void Clan::GetMyClan(Done answer) { AskAboutMine(::GetMyClan{}, answer, "GetClanDataFromAzureFailed"); }
void Clan::FindClans(const std::string& name, Found answer) {
  // An empty name is sent like any other; it only changes under which event a failure is counted.
  Search(name, answer, name.empty() ? "GetClanListFailed" : "SearchClanByNameError");
}
void Clan::FindClanById(const std::string& id, Found answer) { Search("#" + id, answer, "GetClanInfoError"); }
void Clan::FindClanOf(const std::string& playerId, Found answer) {
  Search("@" + playerId, answer, "CheckIfExistByIdError");
}
void Clan::GetClanLeaderboard(bool lastSeason, Reply<bool, const ClanRanking&> answer) {
  Services::Get().backend.Ask(::GetClanLeaderboard{lastSeason}, [answer](const BackendResult<ClanRanking>& result) {
    answer(result.IsSuccess(), result.answer);
  });
}
void Clan::CreateClan(const ClanForm& clan, Done answer) {
  AskAboutMine(::CreateClan{clan}, answer, "CreateClanFailed");
}
void Clan::ModifyClanData(const ClanForm& clan, Done answer) {
  AskAboutMine(::ModifyClanData{clan}, answer, "SetOrUpdateClanDataFailed");
}
void Clan::JoinClan(const ClanInfoData& clan, Done answer) {
  // Open and closed clans get the same request, and the server's answer shows whether he is in.
  // isOpen only picks the name of the failure.
  AskAboutMine(::JoinClan{clan.teamId}, answer, clan.isOpen ? "JoinFailed" : "SendJoinRequestFailed");
}
void Clan::LeaveClan(Done answer) { AskAboutMine(::LeaveClan{}, answer, "LeaveClanFailed"); }
void Clan::KickClanMember(const ClanMember& member, Done answer) {
  AskAboutMine(KickPlayerFromClan{member.playFabPlayerId}, answer, "RemoveClanMemberFailed");
}
void Clan::PromoteClanMember(const ClanMember& member, Done answer) {
  // Promoting and demoting set a fixed role, General or None, rather than moving one step from the
  // role he has.
  AskAboutMine(SetClanRole{member.playFabPlayerId, ClanRole::General}, answer, "UpdateRoleMemberFailed");
}
void Clan::DemoteClanMember(const ClanMember& member, Done answer) {
  AskAboutMine(SetClanRole{member.playFabPlayerId, ClanRole::None}, answer, "UpdateRoleMemberFailed");
}
void Clan::InviteUser(const std::string& playerId, Done answer) {
  // Doesn't go through AskAboutMine, since that expects an answer with the player's clan to take
  // over.
  Services::Get().backend.Ask(::InviteUser{playerId}, [answer](const BackendResult<::InviteUser::Answer>& result) {
    if (result.error) TellFailure("InviteUserFailed", result.error);
    answer(result.IsSuccess(), HearRefusal(result.error));
  });
}
void Clan::AnswerJoinRequest(const ClanMember& applicant, bool accept, Done answer) {
  AskAboutMine(::AnswerJoinRequest{applicant.playFabPlayerId, accept}, answer,
               accept ? "AcceptUserJoinRequestFailed" : "DeclineUserJoinRequestFailed");
}

// Gives the key of the text to show, empty when nothing went wrong. Only FunctionFailed carries a
// reason meant for the player; any other error becomes the general connection text.
std::string Clan::HearRefusal(const BackendError& error) {
  if (!error) return "";
  if (error.code != BackendErrorCode::FunctionFailed) return "GENERAL_CONNECTION_ERROR";
  // A refusal may mean that the clan has changed on the server since the device last heard of it,
  // so the controller is refreshed if there is one.
  if (ClanController::Instance) ClanController::Instance->Refresh();
  return error.message;
}
