#pragma once
#include "windows/common/AwaitedAnswer.h"
#include "windows/fight/placing/BasePlaceFightersState.h"

namespace HudStates {

// The player places those who defend the city in an event, and keeps that line-up.
class MultiplayerEventConfigState : public BasePlaceFightersState {
 public:
  static constexpr const char* CONFIGURE_EVENT_TITLE_KEY = "CONFIGURE_EVENT_TITLE_KEY";
  Event<> OnSaveButtonActive;
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  void OnFrame() override;
  static bool IsTeamWhole();  // three, or all of the player's that may come

 protected:
  void OnFighterAdded(AbstractFighter&, bool) override { LineUpChanged(); }
  void OnFighterRemoved(AbstractFighter&, bool) override { LineUpChanged(); }

 private:
  void LineUpChanged();
  bool MaySave() const;
  void SaveClicked(Object& source);
  void AwaitsServer(bool on);
  Ref<AwaitedAnswer> awaited_;
};

}  // namespace HudStates
