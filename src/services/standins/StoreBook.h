#pragma once
#include "engine/base/type.h"

// What the store on this machine sells; its prices are in assets/backend/Store.csv.
struct StoreProduct {
  std::string product;
  double dollars = 0;
  int days = 0;  // that a subscription lasts
  DESCRIBED(StoreProduct)

  static const StoreProduct* Find(const std::string& product);
};

// What it has sold. The game asks the store, and the server asks it whether a receipt is genuine; for any thread.
struct StoreSale {
  std::string transaction, product, note;
  bool isConfirmed = false;
  DESCRIBED(StoreSale)

  using All = std::vector<StoreSale>;
  static All ReadAll();
  static bool WriteAll(const All& sales);
  static std::optional<StoreSale> Find(const std::string& transaction);
};
