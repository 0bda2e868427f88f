#pragma once
#include "data/clans/OrbRequest.h"
#include "data/items/OrbCollection.h"
#include "data/player/PlayersOwn.h"
#include "rules/clans/Clan.h"

// The orbs that members of a clan ask each other for. Given ones leave the sculptor's orbs; what arrives are the clan's
// own, which the Clan Hall turns into bonuses.
class ClanHelper {
 public:
  static Event<const OrbDonation&> OnOrbsReceived;
  static inline PlayersOwn<int> untold;  // received ones that nobody has told the player of
  static Event<> OnOrbsBack;             // given ones that nobody wanted any more
  static inline PlayersOwn<bool> areUntoldBack;

  static ResourceTypes ResourceOf(OrbColor color);
  static int GetCalculatedMaxDonation();  // of one player to one request
  static int GetHoursBetweenRequests();
  static int GetHoursToNextRequest();  // below 0: now

  static void RequestOrbs(int amount, const std::string& message, Clan::Done answer);
  // Of the player's, that the server has not answered yet.
  static int GetOnTheWay(const OrbRequest& request);
  // Of the player's, those too.
  static int GetDonatedSoFar(const OrbRequest& request);
  static int GetMaxDonations(const OrbRequest& request);  // that this may become
  // They leave the player at once, whatever happens to the game before the answer, and come back when they are no
  // longer wanted. Without an answer they go out later, which is told by the key of a text.
  static bool DonateOrbs(const OrbRequest& request, const std::vector<OrbCollection>& orbs, Clan::Done answer);
  static void ExchangeOrbs();  // brings what others gave, and sends again what nobody has answered
  static void SendOrbs();      // that wait for it; asked every frame

 private:
  static void Send(const std::string& giftId, Clan::Done answer);
  static void Settle(const std::string& giftId, bool taken);
  static void Take(const std::vector<OrbDonation>& donations);
};
