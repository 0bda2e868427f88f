#pragma once
#include "rules/clans/Clan.h"
#include "rules/clans/ClanMessage.h"
#include "rules/clans/server/ChatRequests.h"

// The talk of the player's clan, as far as this device has heard it.
class ClanChat {
 public:
  static Event<> OnHistory;                       // something is new, or it is another clan's
  static Event<const ClanMessage&> OnNewMessage;  // told once each

  static const std::vector<ClanMessage>& GetMessages();  // oldest first
  static const std::vector<OrbRequest>& GetOrbRequests();
  static const std::vector<ClanMember>& GetJoinRequests();  // for officers
  static const OrbRequest* FindOrbRequest(const std::string& id);

  static void GetClanChat(Clan::Done answer = {});  // what is new
  static void Hear(const ::GetClanChat::Answer& answer);
  static void SendClanChat(const std::string& text, Clan::Done answer);
  static void AnswerJoinRequest(const ClanMember& applicant, bool accept, Clan::Done answer);

  // Since the player last looked: lines of others, and people whom he should answer.
  static int GetUnseenCount();
  static void UpdateChatLastSeenDate();
};
