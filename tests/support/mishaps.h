#pragma once
#include "services/standins/StandIn.h"

// What may befall an answer on a road that is walked again and again.
struct KindOfMishap {
  const char* name;
  // For the answer of that number; none where it can't happen. `asked`: the operations when that one got lost.
  std::vector<Mishap> (*of)(size_t answer, const std::vector<std::string>& asked);

  static constexpr double LATE = 25;  // seconds; nobody waits so long
  static const KindOfMishap ALL[5];
};

inline const KindOfMishap KindOfMishap::ALL[] = {
    {"lost", [](size_t answer, auto&) { return std::vector{Mishap{answer}}; }},
    {"late",
     [](size_t answer, auto&) {
       return std::vector{Mishap{answer, Mishap::Late, LATE}};
     }},
    {"unheard",
     [](size_t answer, auto&) {
       return std::vector{Mishap{answer, Mishap::Unheard}};
     }},
    {"lost with the next",
     [](size_t answer, auto&) {
       return std::vector{Mishap{answer}, Mishap{answer + 1}};
     }},
    {"lost with its repeat",
     [](size_t answer, auto& asked) -> std::vector<Mishap> {
       auto later = asked.begin() + std::ptrdiff_t(std::min(answer, asked.size()));
       auto repeat = std::find(later, asked.end(), asked[answer - 1]);
       if (repeat == asked.end() || repeat == later) return {};  // there is none, or it is the next one
       return {Mishap{answer}, Mishap{size_t(repeat - asked.begin()) + 1}};
     }},
};
