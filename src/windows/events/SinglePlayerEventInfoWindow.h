#pragma once
#include "windows/common/QevWindow.h"
#include "windows/events/EventPicture.h"

class Chip;
class Text;

// Tells in the city of the live event, and leads to it.
class SinglePlayerEventInfoWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(SinglePlayerEventInfoWindow)
  void Open() override;
  static bool OpenAutomaticallyIfNeeded();  // once for each event in every run of the game
  static bool CanShowEvents();              // there is one for this player

 protected:
  void OnCreate() override;

 private:
  void SetTimer();
  Ref<EventPicture> eventBackground;
  Ref<Text> descriptionText, timeTitle, eventLiveDateValue;
  Ref<VeltrinButton> nextButton;
  std::string shownEvent_;
};

// The way to it in the city: there while an event is on or announced, and tells when it begins or ends. A badge hangs
// on it while there is something to do.
class LiveEventDoor : public Component {
 public:
  DESCRIBED_CLASS(LiveEventDoor)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  void ShowOwnLook(const std::string& path);
  Ref<Object> waits, locked, shineBg, ownLook_;
  Ref<Text> caption;
  Ref<Chip> timeLeft;
  std::string ownLookPath_;
};
