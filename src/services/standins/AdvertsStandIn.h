#pragma once
#include "services/Adverts.h"
#include "services/Network.h"
#include "services/standins/StandIn.h"

// Has a video whenever there is a connection; it is over at once.
class AdvertsStandIn final : public Adverts, public StandIn {
 public:
  AdvertsStandIn(AnswerQueue& queue, Network& network) : StandIn(queue), network_(network) {
    network.onChange.Add(&scope_, [this](bool up) { onReady.Raise(up); });
  }
  bool IsReady() const override { return network_.IsUp() && !fails; }
  void Show(std::string place, Reply<bool> watchedToTheEnd) override {
    WriteDown("Show", place);
    Answer([this, watchedToTheEnd](bool works) {
      if (!works || !network_.IsUp() || !play) return watchedToTheEnd(works && network_.IsUp() && !isClosedEarly);
      play([watchedToTheEnd](bool isWatched) { watchedToTheEnd(isWatched); });
    });
  }

  bool isClosedEarly = false;
  std::function<void(std::function<void(bool isWatched)>)> play;  // shows the player something; without it, at once

 private:
  Network& network_;
  Scope scope_;
};
