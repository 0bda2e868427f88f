/*
 * Plays through the life of a clan on the screen: coming and going, leading one's own, and dealing
 * with mates. Each road tests its outcome against the clan's data or what the screen shows. Open
 * and OpenChat bring the player to a page from wherever he is. Found and Join set the scene for
 * other roads, the first with an own clan and three mates, the second as a member of somebody
 * else's; Mate then picks the same person each time. Where others have to act first, the device
 * clock is moved ahead.
 */
#include "Road.h"
#include "core/trade/OrbManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanHelper.h"
#include "rules/clans/server/ClanRequests.h"

namespace {
using Player = PatientPlayer;

// Closes what is open first, so it can be called again from any page. Without a page it stops at
// the clan window itself.
void Open(Player& player, const char* page = nullptr) {
  player.Close();
  player.Press("clan");
  player.Pass(2);
  if (!page) return;
  player.Press(page);
  player.Pass(2);
}
void OpenChat(Player& player, const char* page) {
  player.Close();
  player.Press("clanChat");
  player.Press(page);
  player.Pass(1);
}

// ---- Coming and going

const Road founding("founds a clan", Road::GROWN, [](Player& player) {
  player.Ask("createClanButton", Clan::HasClan, [&] {
    Open(player, "createButton");
    player.Write("nameInput", "The Third Legion");
    player.Write("descriptionInput", "For friends");
  });
});

// Searches for a clan by name and waits for its entry. Once the player has asked to be let in,
// "Pending..." may stand there instead of the button, so either ends the wait.
void LookFor(Player& player, const char* clan, const char* button) {
  Open(player);
  player.Write("searchField", clan);
  player.Press("searchButton");
  player.Need("that clan", [&] { return Player::Sees(button) || Player::Sees("Pending..."); });
}
// Serves as a road of its own and as the preparation of others that need a clan with strangers in
// it.
void Join(Player& player) {
  player.Ask("Join", Clan::HasClan, [&] { LookFor(player, "Silver Nets", "Join"); });
}
const Road joining("joins a clan", Road::GROWN, Join);

const Road asking("asks to be let into a clan", Road::GROWN, [](Player& player) {
  // Being a member already counts too, since the clan may have answered in the meantime.
  auto isAsked = [] { return Clan::HasClan() || Player::Sees("Pending..."); };
  player.Ask("Ask", isAsked, [&] { LookFor(player, "Under the Arch", "Ask"); });  // it lets nobody in unasked
  DeviceClock::Advance(TimeSpan::Minutes(30));
  player.Need("the clan's answer", Clan::HasClan, 400);
});

const Road leaving(
    "leaves his clan", Road::GROWN,
    [](Player& player) {
      // This test also acts: if a yesButton is on the screen it is pressed, and only then is
      // membership looked at. Without that the question would stay unanswered and he would remain
      // in the clan.
      auto hasLeft = [&] {
        if (Player::Sees("yesButton")) player.Press("yesButton");
        return !Clan::HasClan();
      };
      player.Ask("leaveButton", hasLeft, [&] { Open(player, "myClanButton"); });
    },
    Join);

// ---- An own one

void Found(Player& player) {
  // The clan comes from a cheat, not through the founding page, so roads that start here do not
  // depend on that page.
  player.Cheat("Clan");
  player.Need("a clan", Clan::HasClan);
  player.Cheat("Clan mates", {"3"});
  player.Pass(3);
}
// Of the mates the one with that number.
ClanMember Mate(size_t number) {
  // Works on a copy, so the clan's own list keeps its order. Without the player himself and sorted
  // by name, number 0 is the same mate however the list was ordered; a number past the end gives
  // an empty ClanMember.
  std::vector<ClanMember> mates = Clan::Current()->members;
  std::erase_if(mates, [](const ClanMember& m) { return m.playFabPlayerId == CurrentGame::UserId(); });
  std::ranges::sort(mates, {}, &ClanMember::name);
  return number < mates.size() ? mates[number] : ClanMember();
}

// The first mate's row, which begins with his place.
void PressMate(Player& player) {
  // A row reads like "2 . NAME", so it is found by its ending " . NAME" and pressed by its full
  // words. If no row matches, the bare name is pressed.
  std::string row = Mate(0).name;
  for (const Seen& seen : ScreenReader::Read())
    if (seen.words.ends_with(" . " + Mate(0).name)) row = seen.words;
  player.Press(row);
}

const Road promoting(
    "promotes a mate", Road::GROWN,
    [](Player& player) {
      player.Ask(
          "promoteButton", [] { return Mate(0).role == ClanRole::General; },
          [&] {
            Open(player, "myClanButton");
            PressMate(player);
          });
    },
    Found);

const Road sendingAway(
    "sends a mate away", Road::GROWN,
    [](Player& player) {
      auto isGone = [&] {
        if (Player::Sees("yesButton")) player.Press("yesButton");
        // Found leaves four members, the player and three mates, so three remain after one has
        // gone. Mate(0) would not do as a test: once the first is away, it means the next one.
        return Clan::Current()->members.size() == 3;
      };
      player.Ask("kickButton", isGone, [&] {
        Open(player, "myClanButton");
        PressMate(player);
      });
    },
    Found);

const Road changing(
    "changes what his clan says", Road::GROWN,
    [](Player& player) {
      // The button has the same name as the one that founds a clan, but here it is reached through
      // editClanButton.
      player.Ask(
          "createClanButton", [] { return Clan::Current()->description == "For friends"; },
          [&] {
            Open(player, "myClanButton");
            player.Press("editClanButton");
            player.Write("descriptionInput", "For friends");
          });
    },
    Found);

const Road takingIn(
    "takes somebody into his clan", Road::GROWN,
    [](Player& player) {
      size_t before = Clan::Current()->members.size();
      // With no request open there is nobody to take in, and the road ends without pressing
      // anything.
      if (ClanChat::GetJoinRequests().empty()) return;
      player.Ask(
          "acceptButton", [&] { return Clan::Current()->members.size() > before; },
          [&] { OpenChat(player, "requestsTab"); });
    },
    [](Player& player) {
      Found(player);
      // The clan is closed to free entry, so that newcomers have to send a request.
      Clan::ModifyClanData({.teamName = "Friends of Carvalon", .isOpen = false, .language = "EN"}, {});
      // Goes ahead hour by hour, at most 200, and stops at the first request. Each round fetches
      // the chat and passes a little time for the answer to arrive; if none has come by the end,
      // Need below has the last word.
      for (int hours = 0; hours < 200 && ClanChat::GetJoinRequests().empty(); ++hours) {
        DeviceClock::Advance(TimeSpan::Hours(1));
        ClanChat::GetClanChat();
        player.Pass(0.5);
      }
      player.Need("somebody who wants to come", [] { return !ClanChat::GetJoinRequests().empty(); });
    });

const Road inviting(
    "invites somebody into his clan", Road::GROWN,
    [](Player& player) {
      constexpr const char* SOMEBODY = "Nova Ursina";
      // The outcome is judged by the message on the screen, as the clan's own members do not
      // change by an invitation.
      player.Ask(
          "invite", [] { return Player::Find("The invitation is on its way.").has_value(); },
          [&] {
            player.Close();
            player.Press("rankings");
            player.Need("the ranking", [] { return Player::Sees(SOMEBODY); });
            player.Press(SOMEBODY);
          });
    },
    Found);

const Road comparing(
    "looks at the best clans", Road::GROWN,
    [](Player& player) {
      // Nothing is changed here that could be tested afterwards, so Go gets only the way, with the
      // awaited sight at its end.
      player.Go([&] {
        Open(player, "myClanButton");
        player.Press("goToRankingButton");
        player.Need("the best clan", [] { return Player::Sees("clanMasterName"); });
      });
    },
    Join);

const Road visiting("looks at another clan", Road::GROWN, [](Player& player) {
  player.Go([&] {
    Open(player);
    // A "Join" on the screen shows that the list has been filled; only then is there a clan to
    // press.
    player.Need("clans", [] { return Player::Sees("Join"); });
    player.Press("clanMasterName");
    player.Need("its members", [] { return Player::Sees("roleText"); });
  });
});

// ---- Among mates

int CountSaid(const std::string& line) {
  // Counts only messages equal to the whole line, so other talk does not disturb the number.
  return int(std::ranges::count(ClanChat::GetMessages(), line, &ClanMessage::message));
}
const Road talking(
    "talks to his mates", Road::GROWN,
    [](Player& player) {
      player.Ask(
          "sendButton", [] { return CountSaid("Hail friends") > 0; },
          [&] {
            OpenChat(player, "messagesTab");
            player.Write("chatInput", "Hail friends");
          });
      // The test above is met by one message or more; after this pause a repeated one would show
      // as a count of 2.
      player.Pass(5);
      if (CountSaid("Hail friends") != 1) throw Player::Stuck("he has said it twice");
    },
    Found);

// Adds up every resource whose name begins with "CLAN_", whatever its colour or size.
int CountClanOrbs() {
  int all = 0;
  for (auto& [name, amount] : CurrentGame::gameData->resources)
    if (name.starts_with("CLAN_")) all += amount;
  return all;
}
const Road gettingOrbs(
    "asks for orbs and gets them", Road::GROWN,
    [](Player& player) {
      player.Ask(
          "sendButton",
          [] { return CurrentGame::gameData->orbsRequestDate.IsSet() || ClanHelper::GetHoursToNextRequest() >= 0; },
          [&] {
            Open(player, "orbsButton");
            player.Press("askClanButton");
            player.Pass(1);
          });
      player.Close();
      // The request must be made before the clock moves, so that the ten hours count for it and
      // mates can give.
      DeviceClock::Advance(TimeSpan::Hours(10));
      player.Need(
          "orbs", [] { return CountClanOrbs() > 0; }, 200);
      player.Pass(130);  // others may come
    },
    Join);

// The first request in the chat that is not the player's own, or null while there is none.
const OrbRequest* WantedOrbs() {
  for (const OrbRequest& request : ClanChat::GetOrbRequests())
    if (request.playerId != CurrentGame::UserId()) return &request;
  return nullptr;
}
// Sums the same four colours that the preparation of givingOrbs hands out.
int CountSmallOrbs() {
  int all = 0;
  for (OrbColor color : {OrbColor::GREEN, OrbColor::ORANGE, OrbColor::BLUE, OrbColor::PINK})
    all += OrbManager::GetOrbQuantity(color, OrbSize::SMALL);
  return all;
}
const Road givingOrbs(
    "gives orbs", Road::GROWN,
    [](Player& player) {
      int before = CountSmallOrbs();
      auto isGiven = [&] { return CountSmallOrbs() < before; };
      // The preparation gives 10 small orbs in each of four colours, 40 in all, so fewer than 40
      // means that some have already gone.
      if (before < 40) return;  // he has given before he died
      player.Ask("donateButton", isGiven, [&] {
        OpenChat(player, "requestsTab");
        player.Press("donateButton");
        player.Pass(1);
        player.Press("x10");
        player.Press("x9");
      });
      player.Pass(60);
    },
    [](Player& player) {
      Join(player);
      for (const char* color : {"BLUE", "PINK", "ORANGE", "GREEN"}) player.Cheat("Orbs", {color, "SMALL", "10"});
      // Waits hour by hour, at most 60, until a mate asks for orbs; the chat is fetched each time,
      // since WantedOrbs looks only at what has arrived.
      for (int hours = 0; hours < 60 && !WantedOrbs(); ++hours) {
        DeviceClock::Advance(TimeSpan::Hours(1));
        ClanChat::GetClanChat();
        player.Pass(0.5);
      }
      player.Need("somebody who asks for orbs", WantedOrbs);
    });
}  // namespace
