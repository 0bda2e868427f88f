#pragma once
#include "data/player/PlayersOwn.h"
#include "engine/base/error_reports.h"
#include "engine/world/component.h"
#include "online/AuthenticateRequest.h"

class Rect;
struct NewsItem;

// What the server may switch for all players alike, with how it stands until the server has been asked; and who is
// signed in. It outlives a new start of the game.
class PlayFabCore : public Component {
 public:
  static inline Ref<PlayFabCore> Instance;

  bool enableLocalNotifications = false;  // reminders while the game is closed
  bool christmasSkinEnabled = false, summerSkinEnabled = false, halloweenSkinEnabled = false;  // of all cities
  bool lastsNewsEnabled = true;
  // Whoever has one of these on from the start keeps it.
  bool clanWarsActive = false, enableChat = false;
  bool enableEventTracker = false;                                       // what players do is told at all
  bool enableAnalyticsPlayFab = false, enableAnalyticsFirebase = false;  // to the server, and to who counts it
  bool enableExceptionLog = false;                                       // errors of the game are told as well
  bool enableAndroidPushNotifications = false;                           // the server's messages reach devices
  std::optional<bool> corvessaAvailable, securityOffer;                  // in all cities; none until it has said so
  bool forceUpdateAndroid = false;
  std::string minVersionAndroid;         // whoever is older then can't play
  std::string unlockGroup;               // of the offers that open a single class
  double timeBetweenSaveStatistics = 0;  // days before a new player's numbers are told
  double timeBetweenSaveInPlayFab = 24;  // minutes between uploads that nobody forces
  double LocalSaveGameElapsedTime = 60;  // seconds until the clan is asked for again
  std::shared_ptr<NewsItem> news;        // none when there are none

  PlayersOwn<AuthenticateRequest> authRequest;
  SignInKind newestAccount = SignInKind::Identity;  // goes before another that is signed in too
  // That he is signing in with or out of at this moment: it does not lead to his city yet, or no longer.
  PlayersOwn<std::optional<SignInKind>> accountPassedOver;

  // For WhoPlays.h: which city goes on has been settled since the last sign-in began,
  bool _alreadyChecked = false;
  // and whose it was the last time, with what the server kept of him then.
  struct KnownCity {
    std::string player, uploader;
    DateTime written;
    bool operator==(const KnownCity&) const = default;
  } lastCity;
  bool simulateFirstTime = false;  // for developers: ask which of the two it is
  bool useCustomID = false;        // for developers, too: the player is whoever has this id, not the device's own
  std::string customId;
  Ref<Rect> loadingThumbnail;  // seen while the city is sent to the server
  DESCRIBED_CLASS(PlayFabCore)

  // The one way for events: they go where the switches say, and nobody waits for them.
  static void SendEvent(const std::string& eventName, std::map<std::string, std::string> body = {});

 protected:
  void OnCreate() override { Instance = this; }
  void OnFrame() override;

 private:
  void ShowUpload();
  std::unique_ptr<ErrorReports> errors_;
  double uploadShownUntil_ = 0;
};
