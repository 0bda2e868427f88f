#pragma once
#include "services/Reply.h"

struct Product {
  std::string id;
  std::string price;  // as the store writes it: "$4.99"
  double amount = 0;
  std::string currency;
  int days = 0;  // that a subscription lasts
};

struct Purchase {
  enum class Outcome { Bought, Cancelled, Failed };
  Outcome outcome = Outcome::Failed;
  std::string product;
  std::string transaction;  // what the store knows it by
  std::string note;         // what the game wrote on the order
  bool IsBought() const { return outcome == Outcome::Bought; }
};

// The store, for real money. What was paid is handed out again at every start until the game confirms that the player
// has it.
class Purchases {
 public:
  virtual ~Purchases() = default;
  // Those that it sells.
  virtual void GetProducts(std::vector<std::string> ids, Reply<const std::vector<Product>&> known) = 0;
  // It asks the player itself. The note comes back with the purchase, also after a new start.
  virtual void Buy(std::string product, std::string note, Reply<const Purchase&> done) = 0;
  // What is paid and not confirmed, if it answers at all.
  virtual void GetUnconfirmed(Reply<bool, const std::vector<Purchase>&> paid) = 0;
  virtual void Confirm(const std::string& transaction) = 0;
};
