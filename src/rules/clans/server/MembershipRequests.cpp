/*
 * Answers the players' requests about clans: founding, changing, finding, joining and leaving
 * them, removing members, giving roles and deciding on applicants. The rows at the end tie request
 * types to handlers. A handler checks the caller's clan and role through ClanBook, refuses by
 * throwing, makes its change, and mostly ends in Mine, which sends back the caller's clan as it is
 * after the change. Changes to membership and roles are also told in the clan's chat, and members
 * who are removed or get another role receive a letter.
 */
#include "core/names/CityNameUtils.h"
#include "engine/base/letters.h"
#include "engine/files/json.h"
#include "rules/clans/server/ClanApplications.h"
#include "rules/clans/server/ClanBook.h"
#include "rules/clans/server/ClanLetters.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/clans/server/ClanTalk.h"
#include "services/backend/BackendServer.h"
#include "services/backend/Statistics.h"

namespace {
// A longer banner is emptied by Clean, not cut.
constexpr size_t LONGEST_BANNER = 12;
constexpr int CLANS_OF_LIKE_STRENGTH = 20;
constexpr size_t CLANS_ADVISED = 10;

// Throws, so the code after a call may rely on the refused condition being false. It also leaves
// from inside a query's callback, as in CheckName.
[[noreturn]] void Refuse(const char* reason) { throw BackendFailure{BackendErrorCode::FunctionFailed, reason}; }

// An empty answer means that the caller is in no clan; that is no failure.
MyClanAnswer Mine(BackendCall& call) {
  ClanBook book(call);
  std::string clan = book.ClanOf(call.playerId);
  if (clan.empty()) return {};
  book.UpdateClanParameters(clan);  // the ranking tells of the same fame
  return {book.Read(clan, call.playerId)};
}

// The caller's clan, in which he has at least that role.
std::string MyClan(const ClanBook& book, BackendCall& call, ClanRole least) {
  // The comparison of roles relies on their values rising with rank, so that a master passes where
  // a general is enough.
  std::string clan = book.ClanOf(call.playerId);
  if (clan.empty()) Refuse(ClanRefusals::NO_CLAN);
  if (book.RoleOf(call.playerId) < least) Refuse(ClanRefusals::NOT_ALLOWED);
  return clan;
}

// Of a member whom the caller's role must outrank.
void CheckRank(const ClanBook& book, BackendCall& call, const std::string& player) {
  // Equal rank is refused too: a general can't act on another general, and nobody on himself.
  if (book.RoleOf(player) >= book.RoleOf(call.playerId)) Refuse(ClanRefusals::NOT_ALLOWED);
}

// Create and Modify both pass their form through here before checking or storing it, so the name
// that is checked is the name that is stored. A negative minimum of fame becomes 0.
ClanForm Clean(const ClanForm& given) {
  ClanForm form = given;
  form.teamName = CleanLine(ClanBook::WithoutMarks(form.teamName), ClanForm::LONGEST_NAME);
  form.description = CleanLine(form.description, ClanForm::LONGEST_DESCRIPTION);
  if (form.bannerBase64.size() > LONGEST_BANNER) form.bannerBase64.clear();
  form.minFame = std::max(0, form.minFame);
  form.language = CleanLine(form.language, 2);
  return form;
}

// Compares in lower case with the sought column, so "Lions" and "LIONS" are the same name. The
// excepted clan lets a master change just the case of his own clan's name without colliding with
// himself.
void CheckName(BackendCall& call, const std::string& name, const std::string& exceptClan) {
  if (!CityNameUtils::IsLongEnough(name)) Refuse(ClanRefusals::NAME_TOO_SHORT);
  call.data.Each("SELECT 1 FROM clans WHERE sought = ? AND id != ?", {ToLowerCase(name), exceptClan},
                 [](const Database::Row&) { Refuse(ClanRefusals::NAME_TAKEN); });
}

// All refusals come before the first write. The clan's row is stored before its founder is added
// as master, and Mine then reads both back.
MyClanAnswer Create(BackendCall& call, const CreateClan& request) {
  ClanBook book(call);
  if (!book.ClanOf(call.playerId).empty()) Refuse(ClanRefusals::HAS_CLAN);
  ClanForm form = Clean(request.clan);
  CheckName(call, form.teamName, "");
  std::string id = NewGuid().substr(0, 8);
  call.data.Run(
      "INSERT INTO clans (id, name, sought, banner, description, language, isOpen, minFame, founded) "
      "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
      {id, form.teamName, ToLowerCase(form.teamName), form.bannerBase64, form.description, form.language,
       int64_t(form.isOpen), int64_t(form.minFame), call.server.Now().ticks});
  book.Add(id, call.playerId, ClanRole::ClanMaster);
  return Mine(call);
}

// For the master alone. The name is checked just when it differs from the stored one, and the
// sought column must be written together with it, or Find and CheckName would go on using the old
// name.
MyClanAnswer Modify(BackendCall& call, const ModifyClanData& request) {
  ClanBook book(call);
  std::string clan = MyClan(book, call, ClanRole::ClanMaster);
  ClanForm form = Clean(request.clan);
  if (form.teamName != book.Read(clan, "", false)->teamName) CheckName(call, form.teamName, clan);
  call.data.Run(
      "UPDATE clans SET name = ?, sought = ?, banner = ?, description = ?, language = ?, isOpen = ?, minFame = ? "
      "WHERE id = ?",
      {form.teamName, ToLowerCase(form.teamName), form.bannerBase64, form.description, form.language,
       int64_t(form.isOpen), int64_t(form.minFame), clan});
  return Mine(call);
}

// An unknown id gives an empty list and no refusal.
FindClans::Answer FindById(BackendCall& call, const std::string& id) {
  FindClans::Answer answer;
  if (auto clan = ClanBook(call).Read(id, call.playerId)) answer.clans.push_back(*clan);
  return answer;
}

// Whom the staff wants to be found, as they are by now.
std::vector<ClanInfoData> ClansToShow(BackendCall& call) {
  std::vector<ClanInfoData> written, clans;
  // Without such an entry the list stays empty, and Suggest goes on to choose clans itself.
  call.data.Each("SELECT value FROM titleData WHERE key = ?", {FindClans::TO_SHOW},
                 [&](const Database::Row& row) { FromJson(row.Text(0), written); });
  // Just the ids of the stored entries are used; the rest is read anew, and clans that no longer
  // exist are left out.
  for (const ClanInfoData& one : written)
    if (auto clan = ClanBook(call).Read(one.teamId, call.playerId, false)) clans.push_back(*clan);
  return clans;
}

// First those that take the caller, then those of his language or else English ones, then those of his strength.
std::vector<ClanInfoData> Suggest(BackendCall& call, const std::string& language) {
  std::vector<ClanInfoData> clans = ClansToShow(call);
  if (!clans.empty()) return clans;
  Statistics numbers(call.data, call.server.Now());
  int64_t fame = numbers.Get(call.playerId, "Fame"), power = std::max<int64_t>(1, numbers.Get(call.playerId, "Power"));
  ClanBook book(call);
  // Takes the 20 clans whose average power is nearest to the caller's. The lower bound of 1 also
  // keeps the division from meeting a clan without members, and the upper bound leaves out full
  // ones.
  call.data.Each("SELECT id FROM clans WHERE members BETWEEN 1 AND ? ORDER BY abs(totalPower / members - ?) LIMIT ?",
                 {int64_t(ClanInfoData::MAX_MEMBERS - 1), power, int64_t(CLANS_OF_LIKE_STRENGTH)},
                 [&](const Database::Row& row) {
                   if (auto clan = book.Read(row.Text(0), call.playerId, false)) clans.push_back(*clan);
                 });
  // False sorts before true, and earlier entries weigh more. For a caller with 500 fame and
  // language "DE", an open German clan gives (0,0,0,1), an open English one (0,0,1,0), a closed
  // German one (0,1,0,1), and one that asks for 600 fame begins with 1 and comes last.
  auto order = [&](const ClanInfoData& clan) {
    return std::tuple(clan.minFame > fame, !clan.isOpen, clan.language != language, clan.language != "EN");
  };
  // Must be stable: clans with equal keys keep the query's order, nearest in strength first.
  // Cutting to ten before this would lose clans that suit better.
  std::stable_sort(clans.begin(), clans.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
  clans.resize(std::min(clans.size(), CLANS_ADVISED));
  return clans;
}

// A leading # looks for a clan's id, a leading @ for the clan of a player's id. When no player
// with a name is found for the latter, the text is searched as an ordinary clan name, @ included.
// An empty text asks for suggestions.
FindClans::Answer Find(BackendCall& call, const FindClans& request) {
  if (request.name.starts_with('#')) return FindById(call, CleanLine(request.name.substr(1), 40));
  std::string name = CleanLine(request.name, 40);
  if (name.starts_with('@') && !ClanBook(call).NameOf(name.substr(1)).empty())
    return FindById(call, ClanBook(call).ClanOf(name.substr(1)));
  FindClans::Answer answer;
  if (name.empty()) {
    answer.clans = Suggest(call, request.language);
  } else {
    ClanBook book(call);
    // Matches the whole name apart from case; parts of a name find nothing.
    call.data.Each("SELECT id FROM clans WHERE sought = ?", {ToLowerCase(name)}, [&](const Database::Row& row) {
      if (auto clan = book.Read(row.Text(0), call.playerId, false)) answer.clans.push_back(*clan);
    });
  }
  return answer;
}

// Checks in turn for a clan of his own, an unknown clan, a full one and too little fame. Only then
// does it matter whether the clan lets him in directly.
MyClanAnswer Join(BackendCall& call, const JoinClan& request) {
  ClanBook book(call);
  if (std::string own = book.ClanOf(call.playerId); !own.empty()) {
    // A repeated request for the clan he is already in succeeds without a second message.
    if (own == request.clanId) return Mine(call);  // the first answer got lost
    Refuse(ClanRefusals::HAS_CLAN);
  }
  auto clan = book.Read(request.clanId, call.playerId, false);
  if (!clan) Refuse(ClanRefusals::UNKNOWN);
  if (book.CountMembers(clan->teamId) >= ClanInfoData::MAX_MEMBERS) Refuse(ClanRefusals::FULL);
  if (clan->minFame > Statistics(call.data, call.server.Now()).Get(call.playerId, "Fame"))
    Refuse(ClanRefusals::FAME_TOO_LOW);
  if (!clan->LetsIn()) {
    // Leaves an application, and the empty answer shows that he is in no clan yet.
    ClanApplications(call.data, call.server.Now()).Ask(clan->teamId, call.playerId);
    return {};
  }
  // He is added before the news and the welcome, so neither speaks of somebody who isn't a member.
  book.Add(clan->teamId, call.playerId);
  book.Tell(clan->teamId, ClanMessageSubType::Joined, "JOINED", {book.NameOf(call.playerId)});
  ClanTalk(call.data, call.server.Now()).Say(clan->teamId, "welcome", 5);
  return Mine(call);
}

MyClanAnswer Leave(BackendCall& call, const LeaveClan&) {
  ClanBook book(call);
  // Both are read before Remove, since the message needs the clan he was in.
  std::string clan = book.ClanOf(call.playerId), name = book.NameOf(call.playerId);
  book.Remove(call.playerId);
  // The clan may be gone along with its last member, and then there is no chat to write to.
  if (book.Exists(clan)) book.Tell(clan, ClanMessageSubType::Left, "LEFT", {name});
  return {};
}

// Needs at least a general, and one who outranks the member. If the member is no longer in this
// clan, nothing is changed or told, and the caller simply gets the current state.
MyClanAnswer Kick(BackendCall& call, const KickPlayerFromClan& request) {
  ClanBook book(call);
  std::string clan = MyClan(book, call, ClanRole::General);
  if (book.ClanOf(request.playerId) == clan) {  // else he has gone already
    CheckRank(book, call, request.playerId);
    std::string name = book.NameOf(request.playerId), officer = book.NameOf(call.playerId);
    book.Remove(request.playerId);
    book.Tell(clan, ClanMessageSubType::Kicked, "KICKED", {name, officer});
    ClanLetters(call.data, call.server.Now()).Write(request.playerId, ClanActionType::KICK, clan, officer);
  }
  return Mine(call);
}

// For the master alone, who can't change his own role because CheckRank refuses equal rank.
MyClanAnswer SetRole(BackendCall& call, const SetClanRole& request) {
  ClanBook book(call);
  std::string clan = MyClan(book, call, ClanRole::ClanMaster);
  if (book.ClanOf(request.playerId) != clan) return Mine(call);  // he has gone already
  CheckRank(book, call, request.playerId);
  if (request.role != ClanRole::None && request.role != ClanRole::General)  // the master's passes on when he leaves
    throw BackendFailure{BackendErrorCode::InvalidRequest, "There is no such role"};
  // Kept from before the change, because it decides between promotion and demotion below. Asking
  // for the role he already has ends here without a letter or a message.
  ClanRole before = book.RoleOf(request.playerId);
  if (request.role == before) return Mine(call);
  book.SetRole(request.playerId, request.role);
  std::string name = book.NameOf(request.playerId), master = book.NameOf(call.playerId);
  ClanLetters(call.data, call.server.Now())
      .Write(request.playerId, request.role > before ? ClanActionType::PROMOTE : ClanActionType::DEMOTE, clan, master);
  if (request.role > before)
    book.Tell(clan, ClanMessageSubType::Promoted, "PROMOTED", {name, EnumName(request.role)});
  else
    book.Tell(clan, ClanMessageSubType::Demoted, "DEMOTED", {name, master});
  return Mine(call);
}

// Two officers may answer the same applicant. The later answer finds no application and just
// returns the clan, unless it accepts somebody who has meanwhile joined another clan, which is
// refused.
MyClanAnswer AnswerRequest(BackendCall& call, const AnswerJoinRequest& request) {
  ClanBook book(call);
  std::string clan = MyClan(book, call, ClanRole::General);
  ClanApplications asked(call.data, call.server.Now());
  if (!asked.Has(clan, request.playerId)) {  // somebody else has answered him, or taken him in
    std::string found = book.ClanOf(request.playerId);
    if (request.accept && !found.empty() && found != clan) Refuse(ClanRefusals::PLAYER_HAS_CLAN);
    return Mine(call);
  }
  if (!request.accept) {
    asked.Reject(clan, request.playerId);
  } else {
    // Checked for acceptance alone, so a full clan can still reject applicants.
    if (book.CountMembers(clan) >= ClanInfoData::MAX_MEMBERS) Refuse(ClanRefusals::OWN_FULL);
    asked.Accept(clan, request.playerId);
  }
  return Mine(call);
}

const BackendRow<GetMyClan> getMine([](BackendCall& call, const GetMyClan&) {
  // Decided before the clan is read, so a caller who is taken in by this very decision sees his
  // clan in the same answer.
  ClanApplications(call.data, call.server.Now()).Decide();
  return Mine(call);
});
// Constructing these objects at the program's start registers the handlers; nothing else here
// calls them. A new request needs a row of its own.
const BackendRow<FindClans> find(Find);
const BackendRow<CreateClan> create(Create);
const BackendRow<ModifyClanData> modify(Modify);
const BackendRow<JoinClan> join(Join);
const BackendRow<LeaveClan> leave(Leave);
const BackendRow<KickPlayerFromClan> kick(Kick);
const BackendRow<SetClanRole> setRole(SetRole);
const BackendRow<AnswerJoinRequest> answerRequest(AnswerRequest);
}  // namespace
