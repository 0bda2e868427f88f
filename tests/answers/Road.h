#pragma once
#include "PatientPlayer.h"

// A way to something in which the server has a say.
struct Road {
  using Part = std::function<void(PatientPlayer&)>;
  enum City { GROWN, AT_WAR };
  // `walk`: whoever died on the way goes it again from the beginning, so it does nothing twice that has happened.
  // `prepare`: before answers go wrong.
  Road(std::string name, City city, Part walk, Part prepare = nullptr)
      : name(std::move(name)), city(city), walk(std::move(walk)), prepare(std::move(prepare)) {
    All().push_back(this);
  }
  static std::vector<const Road*>& All() {
    static std::vector<const Road*> all;
    return all;
  }

  const std::string name;
  const City city;
  const Part walk, prepare;
};
