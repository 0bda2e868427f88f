/*
 * Offers a choice beside a thing in the city: keep or drop a building being placed, or pay to
 * clear an obstacle. The first takes its answers as callbacks through Setup, the second finds its
 * obstacle on opening and passes the click on to the buy window. Both call IgnoreClicks on opening
 * and again on closing.
 */
#include "windows/city/PlaceBuildingsButtons.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/render/camera.h"
#include "engine/ui/words.h"
#include "rules/city/CityManager.h"
#include "rules/city/view/CameraBehaviour.h"
#include "windows/common/prices/QevBuySellWindow.h"

DESCRIBE(PlaceBuildingsButtons) {
  type.Base<QevUIFloat>();
  FIELDS(okButton, noButton);
}
DESCRIBE(ObstacleSelectedButtons) {
  type.Base<QevUIFloat>();
  FIELDS(buyTitleKey, buyMessageKey, removeButton);
}

void PlaceBuildingsButtons::OnCreate() {
  QevUIFloat::OnCreate();
  okButton->OnClickEvent.Add(this, &PlaceBuildingsButtons::OKButton);
  noButton->OnClickEvent.Add(this, &PlaceBuildingsButtons::NoButton);
}
void PlaceBuildingsButtons::Setup(Building& target, Action ok, Action no) {
  if (opened) return;
  opened = true;
  okAction = std::move(ok);
  noAction = std::move(no);
  offset = target.selectedButtonsBottomOffset;
  // An empty std::function is false, so without an ok callback only the other button is left.
  okButton->object->SetActive(bool(okAction));
  Open(target.object);
  IgnoreClicks();
  // Both move while the camera flies here: one comes to lie where the other was a moment ago.
  constexpr float FLIGHT = 0.6f;
  const CameraBehaviour* camera = CameraBehaviour::Instance;
  const CameraView* view = CameraView::Main();
  if (!view || !camera || !camera->RtsCamera || !camera->RtsCamera->IsTransitionActive) return;
  // A building at x 0.8 in a left-to-right language compares true with false, so okButton rests;
  // at 0.3 it is noButton. Right-to-left swaps the two.
  const bool goLeft = view->WorldToViewport(target.object->Position()).x > 0.5f;
  (goLeft == Language::IsRightToLeft() ? noButton : okButton)->Rest(FLIGHT);
}
void PlaceBuildingsButtons::Close() {
  IgnoreClicks();
  opened = false;
  QevUIFloat::Close();
}
void PlaceBuildingsButtons::OKButton(Object&) {
  // Copied, and closed before the call: the callback may run Setup again, which returns early
  // while opened is true and overwrites okAction.
  Action ok = okAction;
  Close();
  if (ok) ok();
}
void PlaceBuildingsButtons::NoButton(Object&) {
  Action no = noAction;
  Close();
  if (no) no();
}

void ObstacleSelectedButtons::OnCreate() {
  QevUIFloat::OnCreate();
  removeButton->object->Get<VeltrinButton>()->OnClickEvent.Add(this, &ObstacleSelectedButtons::RemoveObstacleHandler);
}
void ObstacleSelectedButtons::Open(Object* over) {
  IgnoreClicks();
  obstacle = over ? over->Get<CityObstacle>() : nullptr;
  if (!obstacle) return Close();
  removeButton->Get<PriceTag>()->Show({obstacle->cost});
  QevUIFloat::Open(over);
}
void ObstacleSelectedButtons::Close() {
  IgnoreClicks();
  QevUIFloat::Close();
}
void ObstacleSelectedButtons::RemoveObstacleHandler(Object&) {
  if (!obstacle) return Close();
  QevBuySellWindow::Instance().Open(VeltrinLocalization::Get(buyTitleKey), VeltrinLocalization::Get(buyMessageKey),
                                    CityConstruction::OfferClearing(*obstacle), [self = Ref(this), what = obstacle] {
                                      // The answer may come after the handler has returned, so
                                      // obstacle and buttons are each tested again.
                                      if (!what) return;
                                      CityManager::Instance->construction.RemoveObstacle(*what, 0, false);
                                      if (self) self->Close();
                                    });
}
