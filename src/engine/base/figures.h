#pragma once
#include "engine/standard.h"

// Figures as the player's language writes them. Whoever loads a language sets its style.
struct FigureStyle {
  std::string group = ",", point = ".";
  std::string percent = "[VALUE]%", money = "$[VALUE]";
  std::string list = ", ";  // between names
  static FigureStyle current;
};

std::string Grouped(int64_t number);                   // 12,480: as counters and prices show amounts
std::string Signed(int64_t number);                    // +1,250, -12, 0
std::string Money(double dollars);                     // $4.90
std::string Decimal(double number, int places);        // 1,250.5, without zeros at its end
std::string Percent(double fraction, int places = 0);  // 64%, halves to the even neighbour
std::string SignedPercent(double fraction);            // +8%, -22%
std::string Hours(double hours);                       // 24h: what always lasts as long
std::string Listed(const std::vector<std::string>& names);
