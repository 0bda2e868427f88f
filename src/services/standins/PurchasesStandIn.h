#pragma once
#include "services/Network.h"
#include "services/Purchases.h"
#include "services/standins/StandIn.h"

// Sells everything that it is asked for, and takes no money. What is not confirmed outlives the run.
class PurchasesStandIn final : public Purchases, public StandIn {
 public:
  PurchasesStandIn(AnswerQueue& queue, Network& network) : StandIn(queue), network_(network) {}
  void GetProducts(std::vector<std::string> ids, Reply<const std::vector<Product>&> known) override;
  void Buy(std::string product, Reply<const Purchase&> done) override;
  void GetUnconfirmed(Reply<const std::vector<Purchase>&> paid) override;
  void Confirm(const std::string& transaction) override;

  bool isCancelled = false;              // the player steps back
  std::map<std::string, double> prices;  // others cost 0.99

 private:
  Network& network_;
};
