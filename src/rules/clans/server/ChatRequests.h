#pragma once
#include "data/clans/ClanMember.h"
#include "data/clans/ClanMessageTypes.h"
#include "data/clans/OrbRequest.h"
#include "data/items/OrbCollection.h"
#include "engine/base/guid.h"

// The talk of the caller's clan.

// One line as the server keeps it. What somebody wrote is plain text; the others are in ClanMessage's form.
struct MessageBody {
  std::string ID;
  std::string Body;
  std::string SenderID, SenderName;
  DateTime TimeStamp;
  ClanMessageType MessageType = ClanMessageType::Default;
  ClanMessageSubType MessageSubType = ClanMessageSubType::None;
  DESCRIBED(MessageBody)
};

// Lines from that moment on, which may come twice; without one, the newest. Of older ones those that were written down
// after that number: what happens in a war is, when somebody looks at it. Requests and applicants are all that are open
// now; only officers hear of applicants.
struct GetClanChat {
  static constexpr int MOST = 100;
  DateTime since;
  int64_t writtenAfter = 0;
  struct Answer {
    std::vector<MessageBody> messages;  // oldest first
    std::vector<OrbRequest> requests;
    std::vector<ClanMember> applicants;
    DateTime until;
    int64_t lastWritten = 0;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetClanChat)
};

struct SendClanChat {
  static constexpr int LONGEST = 256;
  std::string text;
  std::string requestId = NewGuid();
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(SendClanChat)
};

// Asks the clan for orbs. Whoever asked lately is refused with the hours that he must wait.
struct RequestOrbs {
  static constexpr int MOST = 24;              // with the best perk
  static constexpr int HOURS_TO_REQUEST = 11;  // without one
  int amount = OrbRequest::MAX_REQUEST_ORB;
  int hours = HOURS_TO_REQUEST;  // until he may ask again
  std::string message;
  std::string requestId = NewGuid();
  // More whole hours than that must have passed. Below 0: he may ask.
  static int HoursLeft(DateTime last, DateTime now, int hours) { return hours - int((now - last).TotalHours()); }
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(RequestOrbs)
};

// Gives orbs of any colour to somebody's request: all of them, or none when fewer are wanted.
struct DonateOrbs {
  static constexpr int MOST = 8;  // with the best perk
  std::string request;
  std::vector<OrbCollection> orbs;
  std::string requestId = NewGuid();
  struct Answer {
    bool taken = false;
    DESCRIBED(Answer)
  };
  DESCRIBED(DonateOrbs)
};

// What the caller was given after that moment.
struct GetMyOrbDonations {
  DateTime after;
  struct Answer {
    std::vector<OrbDonation> donations;  // oldest first
    DESCRIBED(Answer)
  };
  DESCRIBED(GetMyOrbDonations)
};
