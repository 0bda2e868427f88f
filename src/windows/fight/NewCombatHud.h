#pragma once
#include "engine/paint/painter.h"
#include "engine/ui/words.h"
#include "engine/world/component.h"
#include "windows/fight/HudState.h"

class AbstractFighter;
class ArenaTaps;
class BossPresentation;
class CombatManager;
class CombatModeInfo;
class Counter;
class CombatStartAnimation;
class OpponentPanel;
class QevMultiResourceButton;
class NextRoundAnimatedUI;
class QevResourcesBar;
class ReplayPanel;
class SelectPowerUpWindow;
class SurrenderButton;
class TacticTextController;
class VeltrinButton;
enum class ResourceTypes : int32_t;
enum class EXIT_REASON : int;

// The screen over a fight. It follows the director's states with its own (see HudStates.cpp), and asks the director for
// whatever the player wants; it never changes the rules.
class NewCombatHud : public Component {
 public:
  static inline Ref<NewCombatHud> Instance;
  DESCRIBED_CLASS(NewCombatHud)
  NewCombatHud();
  ~NewCombatHud() override;

  // Of the layout: a panel for each part of a match, then what they share.
  Ref<Object> placing, fight, results;
  Ref<ReplayPanel> replayPanel;
  Ref<SurrenderButton> surrenderButton;
  Ref<VeltrinButton> speedButton, autoButton;
  Ref<CombatStartAnimation> startAnimation;
  Ref<NextRoundAnimatedUI> nextRoundAnimatedUI;
  Ref<CombatModeInfo> combatModeInfo;
  Ref<BossPresentation> bossPresentation;
  Ref<SelectPowerUpWindow> selectPowerUpWindow;
  Ref<TacticTextController> tacticViewText;
  Ref<OpponentPanel> multiplayerParent;
  Ref<QevMultiResourceButton> toCombatButtonWithCosts;
  Ref<FSM> Fsm;

  // The state of that class; the HUD has one of each.
  template <class S>
  S& State() const {
    for (auto& state : states_)
      if (typeid(*state) == typeid(S)) return static_cast<S&>(*state);
    throw std::logic_error("the HUD has no such state");
  }
  template <class S>
  bool IsIn() const {
    return Fsm && Fsm->GetCurrentState() == &State<S>();
  }
  template <class S>
  void GoTo() {
    Fsm->ChangeState(&State<S>());
  }

  CombatManager& Combat() const;
  ArenaTaps& Taps() const;
  Words GetMatchTitle() const;
  bool HasMatchBegun() const;  // whoever leaves it now gives up
  // What it tells over the arena while gladiators are placed: at the upper edge, and all that comes and goes.
  std::vector<Area> TakenAbove() const;
  std::vector<Area> Taken() const;
  // The first round of a match begins with a flourish; whoever asks again meanwhile is not heard.
  void StartCombat();
  void StartCombatReplay();
  BossPresentation& OpenBossPresentation(const std::string& bossName);

  void OpenErrorWindow(const std::string& localizedTitle, const std::string& localizedBody,
                       std::function<void()> whenClosed);

  void ToggleAutoButton(bool toggle);
  void DisableAutoButton();             // for the rest of the match
  void ToggleSpeedButton(bool toggle);  // only where the match lets the player change the speed
  void ToggleCombatPanel(bool toggle);
  void ToggleSkillPoints(bool toggle);  // between rounds
  void ToggleHardCoins(bool toggle);
  void ToggleSurrenderButton(bool toggle, const std::string& labelKey = "_SURRENDER");
  void ToogleTacticView(bool option);
  void DisableAll();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void AddStates();
  void Prepare(const CombatManager& combat);
  void ListenCombatStateChanges(FSM::FSMState* before, FSM::FSMState* now);
  void BeginFight();
  void HandleOnGameFinishes();
  void HandleOnReplayVerificationFailed();
  void HandleOnCombatExit(EXIT_REASON reason);
  void SurrenderButtonCliked(Object& source);
  void SpeedButtonClicked(Object& source);
  void StartReplayClicked(Object&) { StartCombatReplay(); }
  void OpenBuyDiamondsWindow(Object& source);
  void OnResourcesModified(ResourceTypes type, int before, int now, Object* source);
  std::vector<Area> TakenByMode() const;  // such as which round it is
  void OnPointsModified(int now, int before, bool silently);
  Ref<QevResourcesBar> hardCoinsBar;
  Ref<Counter> skillPointsCounter;
  bool hasAutoButton_ = true;
  std::vector<std::unique_ptr<HudState>> states_;
};
