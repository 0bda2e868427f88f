#pragma once
#include "core/downloads/ImageDownloader.h"
#include "rules/events/single_player/SeasonEventConfigurator.h"
#include "rules/rewards/RewardsRegistry.h"

// The single-player events that the player can see: announced, on, or over. They move on by themselves as time passes.
class SinglePlayerEventsManager : public Component {
 public:
  using EventPtr = std::shared_ptr<SerializableSinglePlayerEvent>;
  using Events = std::vector<EventPtr>;
  using Bundle = std::shared_ptr<RewardsRegistry>;
  using Recipe = ChestReward::ChestRewardInfo;
  static inline Ref<SinglePlayerEventsManager> Instance;
  static constexpr float TIME_TO_CHECK_DATES = 1;  // seconds
  static constexpr const char* DOWNLOAD_SERVER_URL = "Carvalon/";
  static Event<> OnAllSinglePlayerEventRegister;

  int heroTokensToHardCoinsConversion = 10;                              // for each that the hero doesn't need
  AssetRef<SinglePlayerEventConfigurator> developmentSinglePlayerEvent;  // on in builds for developers
  AssetRef<SeasonEventConfigurator> ownEvents;                           // that the game puts up by itself, one a day
  Events previewEvents, activeEvents, finishedEvents;
  DESCRIBED_CLASS(SinglePlayerEventsManager)

  void RegisterEvent(EventPtr event, bool configurationNeeded);
  void RegisterAllEvent(EventPtr event);
  void ManuallyRegisterConfiguredEvent(EventPtr event);  // stays when a list is cleared
  void ClearEventsCollection(Events& events) const;
  static void UpdateOrAdd(EventPtr event, Events& events);  // by its id

  static EventPtr SearchEvent(const std::string& id, const Events& events, bool showError);
  EventPtr SearchActiveEvent(const std::string& id) const { return SearchEvent(id, activeEvents, true); }
  EventPtr SearchEventInAllLists(const std::string& id) const;
  EventPtr GetEventFromId(const std::string& id) const;
  Events GetAllEvents() const;
  Events GetAllServerEvents() const { return allEvents; }
  bool ThereIsAnActiveSinglePlayerEvent() const { return !activeEvents.empty(); }
  bool ThereIsAPreviewSinglePlayerEvent() const { return !previewEvents.empty(); }
  EventPtr GetNewEvent() const;  // that the player hasn't seen yet
  static bool IsSinglePlayerEventCompleted(const SerializableSinglePlayerEvent& event, int stageIndex);
  static void SetSinglePlayerEventStage(int stage);

  // For days on which the server has nothing to play, or can't be reached; registered when it is first asked for.
  std::shared_ptr<SerializableLiveEvent> BeginOwnEventOfToday();
  static void GetEventImage(const SerializableSinglePlayerEvent& event, Reply<const ImageDownloader::Image&> completed);

  // What the stages up to the present one give. Claimed, it waits among the pending rewards in the same step.
  Bundle GetCurrentRewardFromEvent(const std::string& eventId, bool claimReward);
  std::vector<Recipe> GetInfoRewardsFromEventInCurrentStage(const SerializableSinglePlayerEvent& event,
                                                            int currentStage) const;

  struct HeroTokens {  // that are counted already
    int astoran = 0, vizudazod = 0;
  };
  Recipe FixRewardForHeroTokens(Recipe recipe, HeroTokens& counted) const;
  static int CountTokensReceived(const std::string& hero, int quantity, int counted);

 protected:
  void OnCreate() override { Instance = this; }
  void OnStart() override;

 private:
  bool ConfigureEventAndSave(SerializableSinglePlayerEvent& event, bool configure) const;
  void CheckDates();
  void AddDevelopmentEvent();
  Events manuallyRegisteredEvents, allEvents;
};
