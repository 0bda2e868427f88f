#pragma once
#include "engine/base/event.h"
#include "services/Reply.h"

// Videos that a player watches for a reward.
class Adverts {
 public:
  virtual ~Adverts() = default;
  virtual bool IsReady() const = 0;
  virtual void Show(std::string place, Reply<bool> watchedToTheEnd) = 0;
  Event<bool> onReady;
};
