#pragma once
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/surface.h"
#include "engine/ui/tab.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/clans/ClanChatEntry.h"
#include "windows/clans/UIClanMember.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/UIClanBanner.h"
#include "windows/common/lists/UIScrollRect.h"

// What a line stands on. Only every second one is seen.
class UIClanChatBackground : public Surface {
 public:
  bool isSeen = true;
  DESCRIBED_CLASS(UIClanChatBackground)
  const Fill* GetSurface() const override { return isSeen ? Surface::GetSurface() : nullptr; }

 protected:
  void Draw(DrawContext& on) override {
    if (isSeen) Surface::Draw(on);
  }
};

class UIClanChatTemplate : public UIScrollerItem {
 public:
  DESCRIBED_CLASS(UIClanChatTemplate)
  void OnIndexChanged(int index) override;

 protected:
  void OnCreate() override;

 private:
  void ShowOrbs(const OrbRequest& request);
  Ref<Text> note;
  Ref<Rect> others, own, orbRequest, clanWarStarted;
  Ref<UIClanChatBackground> background, ownBackground;
  Ref<UIClanMember> joinRequest;
  Ref<UIClanBanner> enemyBanner;
  Ref<Text> bodyText;
  Ref<Image> role, socialIcon, ownSocialIcon;
  Ref<Text> playerName, ownName, timer, message, ownMessage;
  Ref<Text> asks, userMessage;
  Ref<Bar> progressBar;
  Ref<VeltrinButton> donateButton, actionButton;
  ClanChatEntry entry_;
  OrbRequest pressed_;  // that the finger came down on
};

// A ready line that the player is about to send. Everybody reads it in his own language.
class ChatMessage : public Component {
 public:
  Event<> OnClean;  // the server has answered, or he thinks better of it
  DESCRIBED_CLASS(ChatMessage)
  void Initialize(const std::string& key);

 protected:
  void OnCreate() override;

 private:
  void CleanMessage();
  std::string messageKey;
  Ref<Image> socialIcon;
  Ref<Text> messageLocalization;
  Ref<VeltrinButton> accept, reject;
};

// The clan's talk beside the city or the map, which take no press while it is open.
class UIClanChat : public Component {
 public:
  static UIClanChat& Of();  // this scene's
  static bool IsRead();     // it is open
  DESCRIBED_CLASS(UIClanChat)
  void Open();
  void Close();
  bool IsOpen() const { return object->IsActiveSelf(); }
  const ClanChatEntry* GetEntry(int index) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnResize() override;

 private:
  static void LeaveCity();  // nothing there is chosen any more
  void SetTab(bool requests);
  void ShowArrows();
  int FindRequest(int from, int step) const;  // of others, from there on; -1: none
  void Rebuild();
  void SnapToBottom();
  void RefreshChat();
  void OnInputChanged(const std::string& text);
  void Send(const std::string& text);
  void ShowPhrases(bool on);
  void Preview(const std::string& phrase);  // none: back to writing
  Ref<Tab> messagesTab, requestsTab;
  Ref<Badge> requestsBadge;
  Ref<UIScrollRect> scrollRect;
  Ref<Text> empty;
  Ref<Rect> writing;
  Ref<TextField> chatInput;
  Ref<VeltrinButton> sendButton, closeButton, upButton, downButton, phrasesButton;
  Ref<Object> phrasesBox;
  RowList<Button> phrases;
  Ref<ChatMessage> preview;
  Ref<Object> landStays_;  // while a finger is down
  std::vector<ClanChatEntry> scrollerMessages;
  bool isRequests_ = false;
};
