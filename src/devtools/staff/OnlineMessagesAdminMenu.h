#pragma once
#include "devtools/Panel.h"
#include "devtools/staff/OnlineMessagingMenu.h"
#include "rules/shop/ShopOffersManager.h"

// Letters that the staff sends again and again, and offers as presents.
class OnlineMessagesAdminMenu : public std::enable_shared_from_this<OnlineMessagesAdminMenu> {
 public:
  static void Open(const std::string& playerIds);  // to them, or to whom the template is for

  // What "X" holds, "X_2" the second of an offer with several, or "X_TH_DUMB" with that statue. None: there is no such.
  static std::optional<ChestReward::ChestRewardInfo> GetOffer(const std::vector<ShopOfferRule>& offers,
                                                              const std::string& id);

 private:
  std::vector<Panel::Row> Rows();
  Panel::Row TemplateRow(const std::string& name, const OnlineMessage& message);
  void SendOffer(const std::string& playerIds);
  std::string playerIds_, messageOfferId_;
};
