// What only a developer changes about his own clan on the server. Players' servers know none of these requests.
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/base/plain_text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "rules/clans/server/ChestRequests.h"
#include "rules/clans/server/ClanBook.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"

// The caller's last one: nobody gives to it any more, and he may ask again at once. What he was given stays his.
struct DeleteOrbRequest {
  struct Answer {
    // False if he had no request. That is an answer like any other and not a failure.
    bool found = false;
    DESCRIBED(Answer)
  };
  DESCRIBED(DeleteOrbRequest)
};
// Goes before the one of the week until its end.
struct CreateClanChest {
  std::vector<int> goals;
  DateTime ends;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(CreateClanChest)
};
// The caller's clan has rested enough.
struct EndRestAfterWar {
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(EndRestAfterWar)
};
DESCRIBE(DeleteOrbRequest) {}
DESCRIBE(DeleteOrbRequest::Answer) { FIELDS(found); }
DESCRIBE(CreateClanChest) { FIELDS(goals, ends); }
DESCRIBE(CreateClanChest::Answer) {}
DESCRIBE(EndRestAfterWar) {}
DESCRIBE(EndRestAfterWar::Answer) {}

namespace {
// The clan comes from the caller's own id and not from the request, so nobody can name another
// clan. Having none ends the call with a failure, and the callers below use the result without a
// check.
std::string ClanOfCaller(BackendCall& call) {
  std::string clan = ClanBook(call).ClanOf(call.playerId);
  if (clan.empty()) throw BackendFailure{BackendErrorCode::FunctionFailed, "the player has no clan"};
  return clan;
}

const BackendRow<DeleteOrbRequest> deletesOrbRequest([](BackendCall& call, const DeleteOrbRequest&) {
  // The newest request comes first and the limit leaves just that one. If there is none, the row
  // function does not run, the id stays empty and the answer says that nothing was found.
  std::string id;
  call.data.Each("SELECT id FROM clanOrbRequests WHERE player = ? ORDER BY time DESC LIMIT 1", {call.playerId},
                 [&](const Database::Row& row) { id = row.Text(0); });
  // Gifts dated later than now go with the request, while those whose time has come stay. With the
  // clock at 500, a gift of 400 is kept and one of 600 is deleted.
  call.data.Run("DELETE FROM clanOrbGifts WHERE request = ? AND time > ?", {id, call.server.Now().ticks});
  call.data.Run("DELETE FROM clanOrbRequests WHERE id = ?", {id});
  return DeleteOrbRequest::Answer{!id.empty()};
});

const BackendRow<CreateClanChest> createsClanChest([](BackendCall& call, const CreateClanChest& request) {
  std::string clan = ClanOfCaller(call);
  // The members are counted before anything is written, so a clan that is too small leaves no row
  // behind.
  if (ClanBook(call).CountMembers(clan) < GetClanChestChallengeData::LEAST_MEMBERS)
    throw BackendFailure{BackendErrorCode::FunctionFailed, "the clan has too few members for a chest"};
  DateTime now = call.server.Now();
  // An end equal to now is refused too, as such a chest would be over at its beginning.
  if (request.ends <= now) throw BackendFailure{BackendErrorCode::InvalidRequest, "its end is over already"};
  // The number of members is stored as it is at this moment, and the goals go into one column as
  // JSON, such as [10,20,30].
  call.data.Run("INSERT INTO clanChests (id, clan, week, members, begun, ends, goals) VALUES (?, ?, 0, ?, ?, ?, ?)",
                {NewGuid(), clan, int64_t(ClanBook(call).CountMembers(clan)), now.ticks, request.ends.ticks,
                 ToJson(request.goals)});
  return CreateClanChest::Answer{};
});

const BackendRow<EndRestAfterWar> endsRest([](BackendCall& call, const EndRestAfterWar&) {
  // The rest ends now, not in the past or at nought, so the column still holds a real time. A
  // caller without a clan fails in ClanOfCaller before the update runs.
  call.data.Run("UPDATE clans SET nextWar = ? WHERE id = ?", {call.server.Now().ticks, ClanOfCaller(call)});
  return EndRestAfterWar::Answer{};
});

// Spares a request that cannot succeed. The chest and the war are checked for a clan again on the
// server.
void NeedClan() {
  if (!Clan::HasClan()) throw Cheats::Fault{"the player has no clan"};
}

CHEAT("Delete orb request", "") {
  NeedClan();
  Services::Get().backend.Ask(DeleteOrbRequest{}, [](const BackendResult<DeleteOrbRequest::Answer>& result) {
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    // The player's own game changes after the server has agreed, so a failed request leaves both
    // sides as they were. It is also done when nothing was found, which clears a mark that the
    // server knows nothing of. The chat is fetched once the game is saved.
    ThePlayer::Game().isOrbsRequestActive = false;
    ThePlayer::Game().orbsRequestDate = DateTime();
    ThePlayer::Save();
    ClanChat::GetClanChat();
    Panel::Tell(result.answer.found ? "Reset Orb Requests: Success!" : "The player has asked for nothing");
  });
}

// With three goals of its own, in place of this week's. Without a date it ends in seven days.
CHEAT("Create clan chest", "GOAL GOAL GOAL [yyyy-MM-dd HH:mm]") {
  NeedClan();
  const auto& own = ThePlayer::Game().m_currentClanChestChallenge;
  // Checked before the request, because its success throws the player's own record of the chest
  // away. A record without points may go.
  if (own && own->m_score > 0)
    throw Cheats::Fault{"the player has won points for a chest that he would lose: end it first"};
  CreateClanChest wanted;
  // Each goal is the lower bound of the next, so they cannot fall: after 10 and 20 the third may
  // be from 20 up to MOST. The first has to be at least 1.
  for (const char* tier : {"first goal", "second goal", "third goal"})
    wanted.goals.push_back(words.Number(tier, wanted.goals.empty() ? 1 : wanted.goals.back(), ThePlayer::MOST));
  wanted.ends = CurrentGame::ServerTime().AddDays(7);
  if (words.Any()) {
    // A written command brings date and time as two words, which are joined again with a space.
    // The panel hands both over as one word, and then there is no second to add.
    std::string text = words.Text("end");
    if (words.Any()) text += " " + words.Text("end");
    auto end = DateTime::Parse(text, "yyyy-MM-dd HH:mm");
    if (!end) throw Cheats::Fault{"\"" + text + "\" is no date like 2030-12-31 20:00"};
    // The ticks stay as they were read and are marked as UTC, so 20:00 means 20:00 UTC whatever
    // the device's own zone is.
    wanted.ends = DateTime(end->ticks, DateKind::Utc);
  }
  Services::Get().backend.Ask(wanted, [](const BackendResult<CreateClanChest::Answer>& result) {
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    // The old record goes before the controller is initialized, which would otherwise start with
    // the former chest still in the player's game.
    ThePlayer::Game().m_currentClanChestChallenge.reset();
    ThePlayer::Save();
    ClanChestChallengeController::Instance->Initialize();
    Panel::Tell("The clan has a chest of its own");
  });
}

// The clan may look for the next one at once.
CHEAT("Next war now", "") {
  NeedClan();
  Services::Get().backend.Ask(EndRestAfterWar{}, [](const BackendResult<EndRestAfterWar::Answer>& result) {
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    // The manager need not exist, and the rest has ended on the server all the same. Where it
    // does, it asks for the details again, since those it has are from before the change.
    if (ClanWarsManager::Instance) ClanWarsManager::Instance->GetClanWarsDetails();
    Panel::Tell("The clan may go to war");
  });
}
}  // namespace
