#pragma once
#include "data/social/OnlineMessage.h"
#include "engine/world/component.h"
#include "rules/rewards/RewardsRegistry.h"
#include "services/Reply.h"

// The player's messages: fetched while he plays, kept in his game until they have expired and he has acted on them.
class OnlineMessagesController : public Component {
 public:
  using Message = std::shared_ptr<OnlineMessage>;
  using Bundle = std::shared_ptr<RewardsRegistry>;
  static Ref<OnlineMessagesController> Instance;
  static Event<> OnMessagesChanged;
  static Event<const OnlineMessage&> OnMessageArrived;  // for the first time on this device
  DESCRIBED_CLASS(OnlineMessagesController)

  void ForceCheckForNewOnlineMessages();
  static std::vector<Message> GetMessages();  // newest first
  static int CountNew();                      // not seen yet, or with a present inside
  static void MarkSeen(OnlineMessage& message);

  static bool HasGift(const OnlineMessage& message);  // still inside
  static Bundle ReadGift(const OnlineMessage& message);
  // The present waits among the player's rewards from then on, and the message has given it. None: it could not be had.
  static void TakeGift(const std::string& messageId, Reply<Bundle> answer);

  // A letter of the staff with an earlier state of the player's city, which can take the place of the present one.
  static bool HasCity(const OnlineMessage& message);
  static bool BeginsAnew(const OnlineMessage& message);  // that city is a new one
  static bool RestoreCity(OnlineMessage& message);       // false, and nothing has changed, when it can't be read
  static Event<> OnCityRestored;                         // the game starts anew

 protected:
  void OnCreate() override;

 private:
  void Register(const std::vector<OnlineMessage>& messages);
};
