#pragma once
#include "data/shop/GameOfferContent.h"
#include "devtools/Panel.h"
#include "devtools/staff/OnlineMessagingMenu.h"

// Letters that the staff sends again and again, and offers as presents.
class OnlineMessagesAdminMenu : public std::enable_shared_from_this<OnlineMessagesAdminMenu> {
 public:
  static void Open(const std::string& playerIds);  // to them, or to whom the template is for

  // What "X" holds, "X_2" the second of an offer with several, or "X_TH_DUMB" with that statue. None: there is no such.
  static std::optional<ChestReward::ChestRewardInfo> GetOffer(const std::vector<GameOfferContent>& offers,
                                                              const std::string& id);

 private:
  std::vector<Panel::Row> Rows();
  // A template or an offer: whichever is chosen, the other is not any more.
  void SelectMessage(const std::string& name);
  void SetOfferId(const std::string& id);
  void AddSelected(std::vector<Panel::Row>& rows);
  OnlineMessage CreateSelectedMessage(const std::string& playersIds) const;
  void SendOffer(const std::string& playerIds);

  std::string given_;  // whom it was opened for
  std::string playerIds_, selectedMessage_, messageOfferId_;
  std::weak_ptr<bool> onItsWay_;  // an offer as a present
};
