#pragma once
#include "engine/world/component.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/rewards/RewardsRegistry.h"
#include "services/Reply.h"

struct GameData;

// The live event that is on, or announced; one at a time. It is brought at the start and whenever the player enters the
// map, and its stages are made ready to play. What the player has done in it is LiveEventData, in the saved game.
class LiveEventManager : public Component {
 public:
  using EventPtr = std::shared_ptr<SerializableLiveEvent>;
  using Bundle = std::shared_ptr<RewardsRegistry>;
  using Recipe = ChestReward::ChestRewardInfo;
  static inline Ref<LiveEventManager> Instance;
  EventPtr currentEvent;                     // none before the first; empty when the server has none
  int heroTokensToHardCoinsConversion = 10;  // for each that no hero can use any more
  // Played instead of the calendar's, between these dates; in developers' builds alone.
  std::string liveEventIdDev;
  DateTime previewDateDev, startDateDev, endDateDev;
  DESCRIBED_CLASS(LiveEventManager)

  static Event<const EventPtr&> OnLiveEventConfigured;
  static Event<> OnSeasonEventDailyCombatReset;  // a new day has begun in the city or on the map

  void Initialize(Reply<bool> completion);
  void Renew();                         // asks the server for its calendar first
  void ConfigureEvent(EventPtr event);  // none: the present one again

  // What is on, for whoever asks; none and false without a manager.
  static EventPtr Current() { return Instance ? Instance->currentEvent : nullptr; }
  static bool ThereIsALiveEvent();
  static bool ThereIsAnActiveLiveEvent();
  static bool IsLiveEventComplete();  // no stage is left to this player
  std::string GetCombatDecorationPrefabPath() const;

  // What the stages give that the player has passed.
  std::vector<Recipe> GetInfoRewardsFromEventInCurrentStage() const;
  Bundle GetRewardsEventFromRewardsInfo(const std::vector<Recipe>& recipes) const;
  // Tokens that no hero can use any more become hard coins.
  Recipe FixRewardForHeroTokens(Recipe recipe) const;
  // Likewise those above what the call says can be used, of so many tokens of a kind.
  using CountUsable = std::function<int(const std::string& reward, int quantity)>;
  static Recipe ExchangeHeroTokens(Recipe recipe, int hardCoinsForEach, const CountUsable& countUsable);
  static bool CheckHeroTokenCanBeReceived(const std::string& reward);

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  bool ConfigureMatches(SerializableLiveEvent& event) const;
  void Take(EventPtr event);
  void AddRecord(GameData& game) const;  // of the player's run
  EventPtr BeginOwnEvent() const;        // of the game, when the server has none for this player
  bool IsFought() const;
  void CheckDay();
  Routine AskForCalendar();
  bool isAsking_ = false;
  bool goesToFight_ = false;
};
