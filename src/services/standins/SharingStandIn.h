/*
 * Declares sharing that ends in an address to open; the constructor with its answer queue comes
 * from StandIn.
 */
#pragma once
#include "services/Sharing.h"
#include "services/standins/StandIn.h"

class SharingStandIn final : public Sharing, public StandIn {
 public:
  using StandIn::StandIn;
  void Share(std::string text, std::string picturePath, Reply<bool> shared) override;
  void Mail(std::string to, std::string subject, std::string body) override;
  bool OpenLink(std::string address) override;
};
