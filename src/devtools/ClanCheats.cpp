// Cheats for clans and their wars. What they ask of the server has happened some frames later.
#include "devtools/Cheats.h"
#include "engine/base/log.h"
#include "engine/ui/words.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "rules/clans/server/ClanRequests.h"

namespace {
// Receives the server's answer. By then the cheat has returned, so a refusal can no longer be
// thrown as a Fault and goes to the log.
void Tell(bool works, const std::string& why) {
  if (!works) Log::Error("[ERROR] The server refuses: {0}", why);
}

const Cheats::Entry clan{"Clan", "[NAME]", [](Cheats::Words& words) {
                           std::string name = words.Text("name", "Friends of Carvalon");
                           // Refuses here, before anything is sent, so the developer gets the
                           // reason at once instead of in the log.
                           if (Clan::HasClan()) throw Cheats::Fault{"the player has a clan"};
                           Clan::CreateClan({.teamName = name, .bannerBase64 = "AwYPAAQBAwAD"}, Tell);
                         }};

const Cheats::Entry chest{
    "Clan chest points", "NUMBER", [](Cheats::Words& words) {
      int points = words.Number("number", 1, 1'000'000);
      auto* chest = ClanChestChallengeController::Instance.Get();
      // Covers two cases, which the message tells apart: without a controller it says "NoClan",
      // and with one that has no challenge it names the controller's state.
      if (!chest || !chest->GetChallenge())
        throw Cheats::Fault{"there is no chest: " + (chest ? EnumName(chest->GetState()) : std::string("NoClan"))};
      chest->PostClanChestScore(points);
    }};

// Found after half a minute; the fights begin a day later, and end after another.
const Cheats::Entry war{"War", "", [](Cheats::Words&) {
                          ClanWarsManager* wars = ClanWarsManager::Instance;
                          // An empty reason means that the war can start. A missing manager gives
                          // a reason too, so the call below is reached only with a valid pointer.
                          std::string why = wars ? wars->WhyNotStart() : "there are no wars";
                          if (!why.empty()) throw Cheats::Fault{Words::Key(why).Get()};
                          wars->TryToStartClanWars(Tell);
                        }};

const Cheats::Entry attack{
    "Attack", "PLACE", [](Cheats::Words& words) {
      ClanWarsManager* wars = ClanWarsManager::Instance;
      // Places count from 0, so 12 capture points allow 0 to 11. Without a manager only 0 passes,
      // and the cheat then ends at "there is no war".
      int place = words.Number("place", 0, wars ? wars->ClanWarGraph().CapturePointsCount() - 1 : 0);
      ClanWarsCapturePoint* point = wars ? wars->ClanWarGraph().GetCapturePointSeenAt(place) : nullptr;
      // A point exists only if the manager does, so testing the point is enough to use wars here
      // and in the last call.
      std::string why = point ? wars->WhyNotAttack(*point) : "there is no war";
      if (!why.empty()) throw Cheats::Fault{Words::Key(why).Get()};
      wars->StartClanWarMultiplayerMatch(*point);
    }};
}  // namespace
