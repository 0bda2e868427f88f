#include "services/standins/PurchasesStandIn.h"

#include <random>

#include "engine/files/files.h"
#include "engine/files/json.h"

namespace {
constexpr const char* FILE_NAME = "purchases.json";  // transaction to product

using Paid = std::map<std::string, std::string>;

std::string Path() { return Files::DataFolder() + "/" + FILE_NAME; }

Paid ReadPaid() {
  Paid paid;
  if (auto text = Files::Read(Path())) FromJson(*text, paid);
  return paid;
}

std::string NewTransaction() {
  std::random_device chance;
  return "T" + std::to_string(uint64_t(chance()) << 32 | chance());
}
}  // namespace

void PurchasesStandIn::GetProducts(std::vector<std::string> ids, Reply<const std::vector<Product>&> known) {
  WriteDown("GetProducts", std::to_string(ids.size()));
  Answer([this, ids = std::move(ids), known](bool works) {
    std::vector<Product> products;
    for (const std::string& id : ids) {
      if (!works || !network_.IsUp()) break;
      auto price = prices.find(id);
      double amount = price == prices.end() ? 0.99 : price->second;
      char text[32];
      std::snprintf(text, sizeof text, "%.2f EUR", amount);
      products.push_back({id, text, amount, "EUR"});
    }
    known(products);
  });
}

void PurchasesStandIn::Buy(std::string product, Reply<const Purchase&> done) {
  WriteDown("Buy", product);
  Answer([this, product = std::move(product), done](bool works) {
    Purchase purchase{Purchase::Outcome::Failed, product, ""};
    if (works && isCancelled) purchase.outcome = Purchase::Outcome::Cancelled;
    if (works && !isCancelled && network_.IsUp()) {
      Paid paid = ReadPaid();
      std::string transaction = NewTransaction();
      paid[transaction] = product;
      if (Files::Write(Path(), ToJson(paid))) purchase = {Purchase::Outcome::Bought, product, transaction};
    }
    done(purchase);
  });
}

void PurchasesStandIn::GetUnconfirmed(Reply<const std::vector<Purchase>&> paid) {
  WriteDown("GetUnconfirmed");
  Answer([paid](bool works) {
    std::vector<Purchase> all;
    if (works)
      for (auto& [transaction, product] : ReadPaid()) all.push_back({Purchase::Outcome::Bought, product, transaction});
    paid(all);
  });
}

void PurchasesStandIn::Confirm(const std::string& transaction) {
  WriteDown("Confirm", transaction);
  Paid paid = ReadPaid();
  if (paid.erase(transaction)) Files::Write(Path(), ToJson(paid));
}
