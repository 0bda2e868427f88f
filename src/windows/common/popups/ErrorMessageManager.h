#pragma once
#include "core/trade/Refusal.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/display.h"

// Short messages over all windows, such as what is lacking for what the player wants. They rise, push older ones up and
// go by themselves; presses reach what lies below.
class ErrorMessageManager : public Component {
 public:
  static ErrorMessageManager& Instance();
  DESCRIBED_CLASS(ErrorMessageManager)

  // Why the player can't have or do something; nothing when nothing is against it.
  static void Tell(const Refusal& why, bool playSound = true);
  // Of an answer that says whether something worked, else by the key of a text why not.
  static void ShowRefusal(bool works, const std::string& why);
  void ShowError(const std::string& message, bool playSound = true);  // in the player's language
  void ShowSuccess(const std::string& message) { Show(message, "check"); }
  bool IsShowing() const;
  void RemoveAll();

  AssetRef<SoundClip> errorClip = AssetRef<SoundClip>(std::string("sounds/error"));
  int maxInstances = 10;
  float windowHeightPercentPosY = 0.35f;  // from the top
  Ref<Rect> ground;                       // while it can be seen, they stand on it instead
  float animTime = 0.2f;
  float lifeTime = 5;

 private:
  void Show(const std::string& message, const char* icon);
  Notice& TakeBanner();
  std::vector<Ref<Notice>> errorList;  // the oldest first
};
