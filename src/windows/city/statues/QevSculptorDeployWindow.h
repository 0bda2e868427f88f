/*
 * Declares a window onto the workshop's current statue. Of the game's state it keeps just the
 * sculptor and the readiness last shown; the statue is asked of the workshop when needed, so the
 * window holds no pointer to it that could go stale.
 */
#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevBuyHardButton.h"

class Sculptor;
class SculptorStatue;

// The sculptor's workshop: the statue in work, what it has become, and where it goes.
class QevSculptorDeployWindow : public QevWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(QevSculptorDeployWindow)
  using QevWindow::Open;
  // A statue passed here is put to work at once.
  void Open(Sculptor& sculptor, SculptorStatue* statue);  // none: what is in the workshop
  void OpenFor(Building& building) override;
  // Does nothing until a sculptor has been shown once.
  void OpenFromStack() override {
    if (m_sculptor) Open(*m_sculptor, nullptr);
  }
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Refresh();
  void SetStaticInfo(const SculptorStatue& statue);
  void ShowTime();
  void PlaceStatue(Object&);
  void HandleOnCancelClicked(Object&);
  void ClaimButtonOnOnClickEvent(Object&);

  Ref<Sculptor> m_sculptor;
  // As the last Refresh found it; a difference makes OnFrame refresh.
  bool wasReady_ = false;
  Ref<Text> m_timeText, m_statueTitle, m_statueDescription, m_statueBonus, m_specialPropertyText, m_compatibleBuildings;
  Ref<Image> m_buildingImg, m_specialPropertyIcon;
  Ref<Object> m_compatibleGroup, m_infoGroup;
  Ref<VeltrinButton> m_buildButton, m_cancelButton, m_claimButton;
  Ref<QevBuyHardButton> m_quickBuildButton;
};
