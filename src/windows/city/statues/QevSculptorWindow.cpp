/*
 * Lays out the statues on offer, a row for each orb colour and in it a card for each size, along
 * with the orbs held. A click on a card raises the shared OnChosen event; the window then checks
 * that the workshop is free and that the task can be created, closes, and hands the statue to the
 * deploy window, which starts the work. Rows are filled at each opening and cleared on closing.
 */
#include "windows/city/statues/QevSculptorWindow.h"

#include "core/trade/OrbManager.h"
#include "engine/paint/theme.h"
#include "engine/ui/surface.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "windows/city/statues/QevSculptorDeployWindow.h"
#include "windows/city/statues/StatueWords.h"
#include "windows/common/popups/ErrorMessageManager.h"

// One event for all cards, so the window subscribes once in OnCreate, however often the cards are
// made anew.
Event<SculptorStatue&> QevSculptorStatueInfo::OnChosen;

DESCRIBE(StatueBorder) { type.Base<Rect>(); }
DESCRIBE(QevSculptorStatueInfo) {
  type.Base<Component>();
  FIELDS(statueTitle, statueDescription, timeCost, statueImage, orbCost, border);
}
DESCRIBE(QevSculptorRow) {
  type.Base<Component>();
  FIELDS(rowTitle, rowDescription, rowCapacity, arrow, instancedStatuesInfo);
}
DESCRIBE(QevSculptorWindow) {
  type.Base<QevWindow>();
  FIELDS(instancedRows, orbIconPairs);
}

namespace {
// The order of the rows; together with SIZES it also sets the order of the held orbs, with all
// sizes of green first.
constexpr OrbColor COLOURS[] = {OrbColor::GREEN, OrbColor::ORANGE, OrbColor::BLUE, OrbColor::PINK};
constexpr OrbSize SIZES[] = {OrbSize::SMALL, OrbSize::MEDIUM, OrbSize::BIG};
}  // namespace

void StatueBorder::Draw(DrawContext& on) {
  const auto& sizes = Theme::Get().sizes;
  // Both fill colours have zero alpha, so only the outline is drawn and the card shows through.
  on.painter.Box(on.area, {.radius = sizes.buttonRadius,
                           .top = {0, 0, 0, 0},
                           .bottom = {0, 0, 0, 0},
                           .border = sizes.border,
                           .borderColour = colour});
}

void QevSculptorStatueInfo::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    // A card without a statue ignores the click.
    if (Statue) OnChosen.Raise(*Statue);
  });
}

void QevSculptorStatueInfo::Initialize(SculptorStatue& statue) {
  Statue = &statue;
  statueTitle->text =
      Words::Key("SCULPTOR_STATUE_" + EnumName(statue.orbSize) + "_" + EnumName(statue.orbColor) + "_NAME_SHORT");
  statueDescription->text = StatueWords::RangeOf(statue);
  statueImage->Show(statue, 1);
  orbCost->Set(statue.statueTaskProperty->orbCost);
  timeCost->text = Veltrin::TaskManaging::Task::GetFormatedDate(statue.statueTaskProperty->timeInSeconds);
  std::string reason;
  // The reason is dropped, as the answer only sets the looks here. A locked card can still be
  // clicked, and the window then tells why it is refused.
  bool canBeMade = statue.statueTaskProperty->CanCreateTask(statue, 0, reason);
  statueImage->grey = !canBeMade;
  orbCost->Grey(!canBeMade);
  border->object->SetActive(canBeMade);
  border->colour = OrbManager::GetColor(statue.orbColor);
  Get<SurfaceButton>()->look = canBeMade ? SurfaceLook::Card : SurfaceLook::Locked;
}

void QevSculptorRow::Initialize(const Sculptor& sculptor, OrbColor color) {
  rowTitle->text = OrbManager::GetLocalizedColor(color);
  rowDescription->text = OrbManager::GetLoclaizedDescription(color, true);
  int held = int(CityManager::Instance->statues.GetAllSculpturesOfType(color).size()),
      most = sculptor.GetMaxColorStatues();
  rowCapacity->text = std::to_string(held) + "/" + std::to_string(most);
  // The tone changes as soon as the limit is reached: 2/3 is plain, 3/3 is not.
  rowCapacity->tone = held < most ? Tone::Plain : Tone::Loss;
  arrow->icon = OrbManager::GetSprite(color, OrbSize::SMALL);
  // A size without a statue is left out, so a row can have fewer than three cards.
  std::vector<SculptorStatue*> statues;
  for (OrbSize size : SIZES)
    if (SculptorStatue* statue = Sculptor::GetStatue(color, size)) statues.push_back(statue);
  instancedStatuesInfo.Show(statues,
                            [](QevSculptorStatueInfo& card, SculptorStatue* statue) { card.Initialize(*statue); });
}

void QevSculptorWindow::OnCreate() {
  QevWindow::OnCreate();
  QevSculptorStatueInfo::OnChosen.Add(this, &QevSculptorWindow::NewStatueInfo_OnClickEvent);
}

void QevSculptorWindow::OpenFor(Building& building) {
  sculptorBuilding = dynamic_cast<Sculptor*>(&building);
  if (!sculptorBuilding) return;
  StatueWorkshop::ForgetLost();
  Open();
  instancedRows.Show(COLOURS,
                     [this](QevSculptorRow& row, OrbColor color) { row.Initialize(*sculptorBuilding, color); });
  // Four colours by three sizes make twelve entries, including orbs of which the player has none.
  std::vector<OrbCollection> held;
  for (OrbColor color : COLOURS)
    for (OrbSize size : SIZES) held.push_back({color, size, OrbManager::GetOrbQuantity(color, size)});
  orbIconPairs.Show(held, [](QevOrbIconPair& pair, const OrbCollection& orb) { pair.Set(orb); });
}

void QevSculptorWindow::NewStatueInfo_OnClickEvent(SculptorStatue& statue) {
  // The event is static and reaches this window even while it is closed.
  if (!IsOpened() || !sculptorBuilding) return;
  // Set beforehand for a busy workshop: the test below then stops before CanCreateTask, which
  // would otherwise supply the reason.
  std::string reason = "SCULPTOR_STATUE_TASK_IN_PROGRESS";
  bool isFree = !StatueWorkshop::GetTask() && !StatueWorkshop::GetSculptorStatue();
  if (!isFree || !statue.statueTaskProperty->CanCreateTask(statue, 0, reason))
    return ErrorMessageManager::Tell({reason});
  Ref<Sculptor> sculptor = sculptorBuilding;
  Close(false);
  // Close has cleared the cards by now, but the statue came from Sculptor::GetStatue and was only
  // shown by its card.
  QevWindow::Of<QevSculptorDeployWindow>().Open(*sculptor, &statue);
}

void QevSculptorWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  instancedRows.Clear();
  orbIconPairs.Clear();
}
