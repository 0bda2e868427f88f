#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/image.h"
#include "engine/world/component.h"
#include "engine/world/tween.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"

class AbstractFighter;
class Bar;
class Chip;
class FighterStatusUI;
class QevBuyHardButton;
class Text;
class Thumbnail;
class VeltrinButton;
struct FighterData;

// What a gladiator's card says about its place in the coming fight.
ENUM(FighterCardState, int, NON_PLACED, WAITING_TO_BE_PLACED, BEING_PLACED, ALREADY_PLACED, NOT_AVAILABLE,
     MAXIMUM_REACHED, DEAD)

// One of the player's gladiators before a fight. A press picks it for the next cell that is pressed, and takes it back
// when it stands in the arena already; a card can also be drawn onto its cell. Who is busy or fallen can be had at once
// for hard coins.
class CombatFighterInfo : public Component, public PointerHandler {
 public:
  using STATE = FighterCardState;
  using Fighter = std::shared_ptr<FighterData>;
  static inline Ref<CombatFighterInfo> CurrentSelected;  // the one that waits for its cell
  DESCRIBED_CLASS(CombatFighterInfo)

  void Initialize(Fighter fighter);
  void Refresh(bool healthModified);
  void HandleOnClickEvent(Object& source);

  void WaitingTobePlaced();
  void PlacingCancelled();
  void BeingPlaced() { SetState(STATE::BEING_PLACED); }
  void AlreadyPlaced(AbstractFighter& fighter);
  void RemoveFighter();
  void OnQuantityRestrictionRefresh();
  void StandUp();  // a fallen gladiator, healed

  STATE GetState() const { return state; }
  const Fighter& GetFighter() const { return fighterData; }

  bool TakesDrag(const PointerEvent& e) override;
  void OnDragBegin(const PointerEvent& e) override;
  void OnDragEnd(const PointerEvent& e) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void SetState(STATE now);
  void ShowState();
  void OnFighterPlaced(const FighterData& fighter, bool isPlayer);
  void OnFighterAdded(AbstractFighter& fighter, bool isPlayer);
  void OnFighterClicked(AbstractFighter& fighter);
  void OnTaskDone();
  void CheckLife();
  void ShowLife(float health);
  void ShowSkills();
  void UpdateToolTip();
  std::string WhyFull() const;
  bool IsConfiguringDefence() const;

  Ref<Image> classIcon;
  Ref<Text> fighterName, power;
  Ref<Thumbnail> fighterThumbnail;
  Ref<Bar> life;
  Ref<Chip> skillPreviewSlot1, skillPreviewSlot2;
  Ref<FighterStatusUI> status;
  Ref<QevBuyHardButton> hardButton;
  Ref<Object> alreadyPlacedMarker, lockIcon, deadIcon, guestSign, healthAndPower;

  Fighter fighterData;
  STATE state = STATE::NON_PLACED;
  Tween raising_;
  Ref<AbstractFighter> alreadyAddedFighter;
  Ref<FighterClassRestrictionsSV> quantityRestriction, generalQuantityRestriction;
  Colour maxCapacityColor{1, 0, 0};  // of the class's icon while there is no room for it
};
