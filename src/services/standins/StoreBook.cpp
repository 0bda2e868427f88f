/*
 * Looks products up in a table and keeps the sales as one JSON file in the data folder. No sales
 * stay in memory: ReadAll parses the whole file and WriteAll replaces it, so a new sale has to be
 * added to the list that ReadAll gives and written back with it.
 */
#include "services/standins/StoreBook.h"

#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "engine/files/json.h"

DESCRIBE(StoreProduct) { FIELDS(product, dollars, days); }
DESCRIBE(StoreSale) { FIELDS(transaction, product, note, isConfirmed); }

namespace {
std::string BookPath() { return Files::DataFolder() + "/store.json"; }
}  // namespace

const StoreProduct* StoreProduct::Find(const std::string& product) {
  // Loaded at the first call and kept until the program ends, so the pointer that is returned
  // stays valid.
  static const auto all = Assets::LoadTable<StoreProduct>("backend/Store");
  auto found = std::find_if(all.begin(), all.end(), [&](const StoreProduct& p) { return p.product == product; });
  return found == all.end() ? nullptr : &*found;
}

StoreSale::All StoreSale::ReadAll() {
  All sales;
  // When nothing can be read, as before the first sale, the list stays empty.
  if (auto text = Files::Read(BookPath())) FromJson(*text, sales);
  return sales;
}

bool StoreSale::WriteAll(const All& sales) { return Files::Write(BookPath(), ToJson(sales)); }

std::optional<StoreSale> StoreSale::Find(const std::string& transaction) {
  for (StoreSale& sale : ReadAll())
    if (sale.transaction == transaction) return std::move(sale);
  return std::nullopt;
}
