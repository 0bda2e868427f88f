#pragma once
#include "data/shop/GameOfferContent.h"
#include "devtools/staff/ServerList.h"

// What offers hold, by the server's list for everybody. One of them is changed at a time, as a copy, and sent once it
// is found valid.
class OfferConfiguratorScene : public std::enable_shared_from_this<OfferConfiguratorScene> {
 public:
  using Offers = std::vector<GameOfferContent>;
  static void Open();
  static void GetAllOffers(std::function<void(const Offers&)> then);
  static std::string NameOf(const GameOfferContent& offer) { return offer.offerName + "#" + offer.id; }
  static std::vector<std::string> FindFaults(const GameOfferContent& offer);  // that keep it from being sent
  // A line for each part that is sold by itself.
  static std::string CreateCsv(const GameOfferContent& offer);

  OfferConfiguratorScene();
  std::vector<Panel::Row> Rows();
  std::string Unsent() const { return IsChanged() ? "The changes of this offer are" : ""; }

 private:
  Place Whole() const { return Place::Of(offer_); }
  bool IsChanged() const { return !onServer_->IsCertain() || !onServer_->MayBe(ToJson(*offer_)); }
  bool IsValidated() const { return ToJson(*offer_) == validated_; }  // and nothing has changed since
  const GameOfferContent* Find(const std::string& id) const;
  void SetAnOffer(const GameOfferContent& offer);
  void OnClickValidate();
  void UpdateAnOffer();
  void DeleteOffer();
  void AddDeeds(std::vector<Panel::Row>& rows);
  void AddLooks(std::vector<Panel::Row>& rows);
  void AddContents(std::vector<Panel::Row>& rows);
  std::shared_ptr<ServerList<Offers>> all_;
  std::shared_ptr<GameOfferContent> offer_ = std::make_shared<GameOfferContent>();
  std::string validated_;               // as it was then
  std::shared_ptr<OnServer> onServer_;  // another one when another offer is chosen
};
