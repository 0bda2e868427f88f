#pragma once
#include "core/sound/SoundManager.h"
#include "engine/ui/rows.h"
#include "windows/city/BuildingActions.h"
#include "windows/gladiators/houses/QevGladiatorActionInfo.h"
#include "windows/gladiators/roster/QevGladiatorsActionWindow.h"

// The list of a house that works on gladiators. Whose work ends while it is open needs not be fetched.
class QevHouseWindow : public QevGladiatorsActionWindow, public OpensForBuilding {
 public:
  Event<> OnInitialize;  // the rows are there
  int minSlots = 9;      // with fewer gladiators the rest tells to hire more
  DESCRIBED_CLASS(QevHouseWindow)
  void OpenFor(Building& building) override;
  void OpenFromStack() override;
  QevGladiatorActionInfo* FindGladiator(const CityFighter& fighter) const;  // its row, or none
  void PointOut(const CityFighter& fighter);                                // who the player came for

 protected:
  using Task = Veltrin::TaskManaging::Task;
  void OnEnable() override;
  void OnDisable() override;
  virtual std::vector<CityFighter*> GetShown() const = 0;
  virtual void TaskStatusChanged() {}
  Ref<ActionBuilding> myBuilding;

 private:
  void TakeFinished();
  void ShowRows(const std::vector<CityFighter*>& listed);
  void RefreshRows();
  void SetBonusText();
  void HandleOnTaskAdded(Task& task);
  void HandleOnTask(Task& task);
  void HandleOnManual(Task& task);
  RowList<QevGladiatorActionInfo> gladiatorListInfo;
  Ref<Rows> emptyInfo;
  Ref<Text> bonusText;
  AssetRef<SoundClip> startSound;  // of the house's work on a gladiator
};

class QevTrainingWindow : public QevHouseWindow {
 public:
  DESCRIBED_CLASS(QevTrainingWindow)

 protected:
  std::vector<CityFighter*> GetShown() const override;
};

class QevInfirmaryWindow : public QevHouseWindow {
 public:
  DESCRIBED_CLASS(QevInfirmaryWindow)

 protected:
  std::vector<CityFighter*> GetShown() const override;
  void TaskStatusChanged() override;  // counts the beds

 private:
  Ref<Text> capacityText;
};
