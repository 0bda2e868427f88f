/*
 * Shows the statue that StatueWorkshop holds and offers what its state allows: cancelling or quick
 * completion while it is in work, placing or claiming once it is ready. The state lives in the
 * workshop and is asked for again at each step. Refresh sets up the whole window and notes the
 * readiness in wasReady_; OnFrame compares that with the present state, and refreshes on a change
 * or else only updates the time.
 */
#include "windows/city/statues/QevSculptorDeployWindow.h"

#include "rules/city/CityManager.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "windows/city/BuildingPictures.h"
#include "windows/city/statues/ClaimStatueWindow.h"
#include "windows/city/statues/StatueWords.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(QevSculptorDeployWindow) {
  type.Base<QevWindow>();
  FIELDS(m_timeText, m_statueTitle, m_statueDescription, m_statueBonus, m_specialPropertyText, m_compatibleBuildings,
         m_buildingImg, m_specialPropertyIcon, m_compatibleGroup, m_infoGroup, m_buildButton, m_cancelButton,
         m_claimButton, m_quickBuildButton);
}

void QevSculptorDeployWindow::OnCreate() {
  QevWindow::OnCreate();
  m_buildButton->OnClickEvent.Add(this, &QevSculptorDeployWindow::PlaceStatue);
  m_cancelButton->OnClickEvent.Add(this, &QevSculptorDeployWindow::HandleOnCancelClicked);
  m_claimButton->OnClickEvent.Add(this, &QevSculptorDeployWindow::ClaimButtonOnOnClickEvent);
}

void QevSculptorDeployWindow::OpenFor(Building& building) {
  if (auto* sculptor = dynamic_cast<Sculptor*>(&building)) Open(*sculptor, nullptr);
}
void QevSculptorDeployWindow::Open(Sculptor& sculptor, SculptorStatue* statue) {
  QevWindow::Open();
  m_sculptor = sculptor;
  StatueWorkshop::ForgetLost();
  // Work starts only for a statue that was just chosen. OpenFor and OpenFromStack pass none, so
  // looking in again doesn't start anything.
  if (statue) StatueWorkshop::Build(sculptor, *statue);
  Refresh();
}

void QevSculptorDeployWindow::Refresh() {
  SculptorStatue* statue = StatueWorkshop::GetSculptorStatue();
  bool isReady = wasReady_ = StatueWorkshop::IsStatueReady();
  m_infoGroup->SetActive(statue != nullptr);
  m_buildButton->object->SetActive(isReady);
  m_claimButton->object->SetActive(isReady);
  m_cancelButton->object->SetActive(statue && !isReady);
  auto task = StatueWorkshop::GetTask();
  // A statue that is neither ready nor has a task gets no quick completion, but it can still be
  // cancelled.
  bool isRunning = statue && !isReady && task;
  m_quickBuildButton->object->SetActive(isRunning);
  if (isRunning)
    m_quickBuildButton->Initialize(task, statue->nameKey, "Building Selected Quick Complete", [this] { Refresh(); });
  if (statue) SetStaticInfo(*statue);
  ShowTime();
}

void QevSculptorDeployWindow::SetStaticInfo(const SculptorStatue& statue) {
  auto drawn = StatueWorkshop::GetBonus();
  StatueWords words = StatueWords::Of(statue, drawn.get());
  m_statueTitle->text = Words::Key(statue.nameKey);
  m_statueDescription->text = Words::Key(statue.descriptionKey);
  m_statueBonus->text = words.bonus;
  m_specialPropertyText->text = words.property;
  m_specialPropertyIcon->object->SetActive(!words.icon.empty());
  m_specialPropertyIcon->icon = words.icon;
  // The whole group goes when the statue helps no building, so no heading is left over an empty
  // list.
  m_compatibleGroup->SetActive(!words.helps.empty());
  m_compatibleBuildings->text = words.ListHelped();
  BuildingThumbnail::Open(*m_buildingImg, statue, 1);
}

void QevSculptorDeployWindow::ShowTime() {
  auto task = StatueWorkshop::GetTask();
  if (!StatueWorkshop::GetSculptorStatue())
    m_timeText->text = Words::Key("WORKSHOP_KEY");
  else if (wasReady_ || !task)
    m_timeText->text = Words::Key("WAITING_MANUAL_COMPLETE");
  else
    m_timeText->text = Veltrin::TaskManaging::Task::GetFormatedDate(float(task->GetRemainingSeconds()));
}

void QevSculptorDeployWindow::OnFrame() {
  if (!IsOpened() || !m_sculptor) return;
  // Refresh ends by showing the time, so nothing more is needed in this frame.
  if (StatueWorkshop::IsStatueReady() != wasReady_) return Refresh();
  ShowTime();
}

// It stays in the workshop until it stands in the city.
void QevSculptorDeployWindow::PlaceStatue(Object&) {
  SculptorStatue* statue = StatueWorkshop::GetSculptorStatue();
  if (!statue) return;
  // An empty reason means that it may be placed. Otherwise the player is told why not and the
  // window stays open.
  const std::string reason = StatueWorkshop::WhyNotPlace();
  if (!reason.empty()) return ErrorMessageManager::Tell({reason});
  QevWindow::CloseAll();
  CityManager::Instance->construction.PlaceTempBuilding(*statue);
}

void QevSculptorDeployWindow::HandleOnCancelClicked(Object&) {
  SculptorStatue* statue = StatueWorkshop::GetSculptorStatue();
  if (!statue) return;
  // The orbs shown are those that the statue cost.
  QevWindow::Of<ClaimStatueWindow>().Open(statue->statueTaskProperty->orbCost, "ARE_YOU_SURE", [this](bool yes) {
    // The work may finish while the question is still open; a yes then cancels nothing, and the
    // finished statue stays.
    if (!yes || StatueWorkshop::IsStatueReady()) return;
    StatueWorkshop::Cancel();
    Close(true);
  });
}
void QevSculptorDeployWindow::ClaimButtonOnOnClickEvent(Object&) {
  // No callback is needed here, unlike for cancelling: OpenFor carries out the answer by itself.
  if (SculptorStatue* statue = StatueWorkshop::GetSculptorStatue()) QevWindow::Of<ClaimStatueWindow>().OpenFor(*statue);
}

void QevSculptorDeployWindow::Close(bool withAnimation) {
  // A window that isn't open is left alone, so CloseIn below runs only for a real closing.
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  ObjectRenderer::Instance().CloseIn(*object);
}
