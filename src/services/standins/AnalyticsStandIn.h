/*
 * Joins an event's values into one text, such as "level=3, place=city", and hands it to WriteDown
 * under the event's name.
 */
#pragma once
#include "services/Analytics.h"
#include "services/standins/StandIn.h"

class AnalyticsStandIn final : public Analytics, public StandIn {
 public:
  using StandIn::StandIn;
  void Send(std::string event, Values values) override {
    std::string text;
    for (auto& [name, value] : values) text += (text.empty() ? "" : ", ") + name + "=" + value;
    WriteDown(std::move(event), std::move(text));
  }
};
