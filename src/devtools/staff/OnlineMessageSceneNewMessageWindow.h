#pragma once
#include "data/resources/QevResourcesCollection.h"
#include "devtools/Panel.h"
#include "devtools/staff/OnlineMessagesSO.h"

// The form for a new template of messages. It is among the others until the game is closed.
class OnlineMessageSceneNewMessageWindow : public std::enable_shared_from_this<OnlineMessageSceneNewMessageWindow> {
 public:
  // `then` gets the name of what was made.
  static void Open(std::function<void(const std::string& name)> then);
  std::vector<Panel::Row> Rows();
  ChestReward::ChestRewardInfo GetGiftReward() const;
  void RestartMessage();
  void CreateAndSaveMessage(const std::string& name) const;

 private:
  std::vector<Panel::Row> GiftRows();
  Panel::Row CountRow(const std::string& label, const std::string& name);
  int Count(const std::string& name) const;

  struct Form {
    OnlineGiftMessageSO message;  // what any kind of template holds
    std::string url;
    std::map<std::string, int> counts;  // by the name of their fields
  };
  std::shared_ptr<Form> form_ = std::make_shared<Form>();
  std::function<void(const std::string&)> then_;
};
