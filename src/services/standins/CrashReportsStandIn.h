/*
 * Hands crash texts and the player's id to WriteDown, each under the name of its call.
 */
#pragma once
#include "services/CrashReports.h"
#include "services/standins/StandIn.h"

class CrashReportsStandIn final : public CrashReports, public StandIn {
 public:
  using StandIn::StandIn;
  void Report(std::string what) override { WriteDown("Report", std::move(what)); }
  void SetPlayer(std::string id) override { WriteDown("SetPlayer", std::move(id)); }
};
