#pragma once
#include "rules/fight/SoftOrderSystem.h"
#include "windows/fight/playing/SkillLineController.h"

// Shows the orders that have been given: a burst when one is, then small pearls from the gladiator to its enemy for as
// long as it holds.
class OrderSystemLinesController : public Component {
 public:
  bool persistentLine = true;  // or for a while at the start of each of the gladiator's steps
  float timeToHideLine = 3;
  float othersAlpha = 0.25f;  // of lines whose gladiator waits for its turn
  std::string m_orderRegisteredTargetParticles = "dust";
  std::string m_orderRegisteredExecuterParticles = "sparks";
  std::string m_orderRegisteredSound = "skill-shout";
  DESCRIBED_CLASS(OrderSystemLinesController)

 protected:
  void OnCreate() override;

 private:
  struct Line {
    Ref<AbstractFighter> fighter;
    Ref<SkillLineController> line;
  };
  void SoftOrderSystemRegisterNewOrder(AbstractFighter& fighter, const OrderPtr& order);
  void SoftOrderSystem_OrderRemoved(const OrderPtr& order, bool otherOrderAdded);
  void TurnsManager_OnTurnStepStarts(ITurnTarget* target);
  void CreateLine(AbstractFighter& fighter, const OrderData& order);
  void RemoveLine(const AbstractFighter* fighter);
  std::vector<Line> existingLines_;
};
