/*
 * A purchase passes from Buy through the queue, to the player if askPlayer is set, and on to
 * Finish, which writes the sale into the stored book before it reports success. GetUnconfirmed
 * lists the sales in that book that Confirm has not marked yet, so a purchase whose answer was
 * lost can still be found.
 */
#include "services/standins/PurchasesStandIn.h"

#include <random>

#include "engine/base/figures.h"
#include "services/standins/StoreBook.h"

namespace {
std::string NewTransaction() {
  std::random_device chance;
  // The cast widens the first number before the shift, as a 32-bit value must not be shifted by
  // 32.
  return "T" + std::to_string(uint64_t(chance()) << 32 | chance());
}

Product Describe(const StoreProduct& sold) {
  return {sold.product, Money(sold.dollars), sold.dollars, "USD", sold.days};
}
}  // namespace

bool PurchasesStandIn::CanSell(const std::string& product) const {
  return network_.IsUp() && StoreProduct::Find(product);
}

void PurchasesStandIn::GetProducts(std::vector<std::string> ids, Reply<const std::vector<Product>&> known) {
  WriteDown("GetProducts", std::to_string(ids.size()));
  Answer([this, ids = std::move(ids), known](bool works) {
    std::vector<Product> products;
    for (const std::string& id : ids)
      if (works && CanSell(id)) products.push_back(Describe(*StoreProduct::Find(id)));
    known(products);
  });
}

void PurchasesStandIn::Buy(std::string product, std::string note, Reply<const Purchase&> done) {
  WriteDown("Buy", product);
  // IsHeard is asked now, while the queue's next mishap is still the one for this answer; when the
  // answer runs, the count may have moved on.
  Answer([this, product = std::move(product), note = std::move(note), done, isHeard = IsHeard()](bool works) {
    if (!isHeard || !CanSell(product)) return done({Purchase::Outcome::Failed, product, "", note});
    auto finish = [=, this](bool agrees) { Finish(agrees, works, product, note, done); };
    askPlayer ? askPlayer(Describe(*StoreProduct::Find(product)), finish) : finish(true);
  });
}

void PurchasesStandIn::Finish(bool agrees, bool tells, std::string product, std::string note,
                              Reply<const Purchase&> done) {
  Purchase purchase{agrees ? Purchase::Outcome::Failed : Purchase::Outcome::Cancelled, product, "", note};
  // The network is looked at again, since it may have gone down while the player was deciding.
  if (agrees && !fails && network_.IsUp()) {
    auto sales = StoreSale::ReadAll();
    sales.push_back({NewTransaction(), product, note});
    // With `tells` false the sale is in the book, yet the outcome stays Failed and the transaction
    // empty.
    if (StoreSale::WriteAll(sales) && tells) {
      purchase.outcome = Purchase::Outcome::Bought;
      purchase.transaction = sales.back().transaction;
    }
  }
  done(purchase);
}

void PurchasesStandIn::GetUnconfirmed(Reply<bool, const std::vector<Purchase>&> paid) {
  WriteDown("GetUnconfirmed");
  Answer([paid](bool works) {
    std::vector<Purchase> all;
    if (works)
      for (const StoreSale& sale : StoreSale::ReadAll())
        if (!sale.isConfirmed) all.push_back({Purchase::Outcome::Bought, sale.product, sale.transaction, sale.note});
    paid(works, all);
  });
}

void PurchasesStandIn::Confirm(const std::string& transaction) {
  WriteDown("Confirm", transaction);
  auto sales = StoreSale::ReadAll();
  // An unknown or already confirmed transaction leaves the book unwritten.
  for (StoreSale& sale : sales)
    if (sale.transaction == transaction && !std::exchange(sale.isConfirmed, true)) StoreSale::WriteAll(sales);
}
