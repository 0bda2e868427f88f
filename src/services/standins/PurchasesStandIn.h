#pragma once
#include "services/Network.h"
#include "services/Purchases.h"
#include "services/standins/StandIn.h"

// Sells what stands in its price list (StoreBook.h), and takes no money. What is not confirmed outlives the run.
class PurchasesStandIn final : public Purchases, public StandIn {
 public:
  PurchasesStandIn(AnswerQueue& queue, Network& network) : StandIn(queue), network_(network) {}
  void GetProducts(std::vector<std::string> ids, Reply<const std::vector<Product>&> known) override;
  void Buy(std::string product, std::string note, Reply<const Purchase&> done) override;
  void GetUnconfirmed(Reply<bool, const std::vector<Purchase>&> paid) override;
  void Confirm(const std::string& transaction) override;

  // Shows the player what it costs and answers whether he agrees. Without it he always does.
  std::function<void(const Product&, std::function<void(bool agrees)>)> askPlayer;

 private:
  bool CanSell(const std::string& product) const;
  void Finish(bool agrees, bool tells, std::string product, std::string note, Reply<const Purchase&> done);
  Network& network_;
};
