#pragma once
#include "data/resources/QevResourcesManager.h"
#include "engine/ui/button.h"

// Follows what the player holds for as long as it is seen; the counters over a window are those of its followers.
class ResourceFollower : public Component {
 public:
  using Cost = QevResourcesCollection;
  using CostList = std::vector<QevResourcesCollection>;
  DESCRIBED_CLASS(ResourceFollower)

  static std::string IconOf(ResourceTypes type);
  // What all that are seen in windows ask the player for.
  static std::vector<ResourceTypes> GetSeenCurrencies();

 protected:
  void OnEnable() override;
  void OnDisable() override;
  virtual void OnResources(ResourceTypes) {}
  virtual std::vector<ResourceTypes> Currencies() const { return {}; }  // that it asks for
  static std::vector<ResourceTypes> TypesOf(const CostList& costs);
  // As buttons show it; lacking when the player holds less.
  static PriceLabel PriceOf(const Cost& cost);
  // Whoever sells says so whenever that may have changed, and once it is sold. A price that falls is no change.
  void Sells(const std::string& what, int hardCoins);
  void Sells(const std::string& what, const CostList& costs);
  void HasSold() { Rest(); }

 private:
  // A button that has just appeared for hard coins, or sells something else than before, takes no press yet: the finger
  // meant what stood there, and a quick second tap pays for nothing.
  void Rest();
  std::string sold_;
  int hardCoins_ = 0;
  static inline std::vector<ResourceFollower*> seen_;
  void OnModified(ResourceTypes type, int, int, Object*) { OnResources(type); }
};

// Beside a button whose owner does all the rest: its price.
class PriceTag : public ResourceFollower {
 public:
  DESCRIBED_CLASS(PriceTag)
  void Show(CostList costs, bool isPaid = true);  // no: the player gets it

 protected:
  void OnResources(ResourceTypes) override { Show(std::move(costs_), isPaid_); }

 private:
  CostList costs_;
  bool isPaid_ = true;
};

// Stands in the layout of a window whose price buttons don't say all about its counters.
class ResourcePurse : public ResourceFollower {
 public:
  std::vector<ResourceTypes> types;  // what else is spent there
  bool inHeader = false;             // the window reaches so high that they stand beside its cross
  std::string shopSource;            // the window's name where "+" leads to the shop's first page
  DESCRIBED_CLASS(ResourcePurse)

  static bool IsInHeader() { return highWindows_ > 0; }
  static const std::string& GetShopSource() { return shownSource_; }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  std::vector<ResourceTypes> Currencies() const override { return types; }

 private:
  static inline int highWindows_ = 0;
  static inline std::string shownSource_;
};
