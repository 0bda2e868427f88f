#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "rules/messages/OnlineMessagesController.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevResourceIconPair.h"

// One message in the list.
class OnlineMessageRow : public Component {
 public:
  static Event<const std::string&> OnChosen;
  DESCRIBED_CLASS(OnlineMessageRow)
  void Initialize(const OnlineMessage& message, bool isChosen);

 protected:
  void OnCreate() override;

 private:
  Ref<Image> icon;
  Ref<Text> title, date;
  Ref<Sign> isNew;
  std::string id_;
};

// The player's letters, and the presents that came with them.
class OnlineMessagesAndSocialWindow : public QevWindow {
 public:
  using Message = OnlineMessagesController::Message;
  static Event<const std::string&> WantsClan;  // the clan's id
  DESCRIBED_CLASS(OnlineMessagesAndSocialWindow)
  void Open() override;
  void OpenFromStack() override;            // with the letter that was read
  void Show(Message letter);                // alone, whoever it is for; nothing can be taken from it
  static bool OpenAutomaticallyIfNeeded();  // whether a letter wanted to be seen at once
  static std::string ClanActionText(const OnlineMessage& message);  // what somebody in the clan has done; else empty

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Choose(const std::string& id);
  void Refresh();
  void ShowLetter(const OnlineMessage* message);
  void ShowTimeLeft();  // of its gift
  void OnOpenPressed(Object&);
  RowList<OnlineMessageRow> messages;
  Ref<Rect> letter, nothing, presentsParent, expiry;
  Ref<Text> letterTitle, body, expires;
  RowList<QevResourceIconPair> presents;
  Ref<VeltrinButton> openGift, openLink;
  Message chosen_, shown_;
  bool isAlone_ = false;
};

// The door to them, with how many are new; it is there once somebody has written.
class OnlineMessagesAtHome : public Component {
 public:
  DESCRIBED_CLASS(OnlineMessagesAtHome)

 protected:
  void OnStart() override;
  void OnEnable() override;

 private:
  void Refresh();
  std::optional<int> shown_;
};
