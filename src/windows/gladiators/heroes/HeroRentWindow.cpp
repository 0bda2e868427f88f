/*
 * Shows the heroes on loan: a window with the whole row of them, a button with the current one,
 * and a closing window once the loans are over. HeroRentController holds the state, and its
 * OnDemoHeroChange makes the window and the button draw themselves again. In between, a tick each
 * second renews the time that is left. When no hero is on offer any more, the rent window closes
 * and lets the finish window open if that is due.
 */
#include "windows/gladiators/heroes/HeroRentWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/letters.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "windows/common/news/RateWindow.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"

DESCRIBE(HeroRentWindowButton) {
  type.Base<Component>();
  FIELDS(m_heroImage, m_checkGameObject, m_questionGameObject);
}
DESCRIBE(HeroRentWindow) {
  type.Base<QevWindow>();
  FIELDS(m_currentHeroImage, m_currentHeroName, m_heroDescription, m_howToFight, m_next, m_timeRemaining,
         m_heroesButtons);
}
DESCRIBE(HeroRentButton) {
  type.Base<Component>();
  FIELDS(m_heroImage, m_timeRemaining);
}
DESCRIBE(HeroRentFinishWindow) {
  type.Base<QevWindow>();
  FIELDS(m_images);
}

namespace {
// One test for both that there is a controller and that it has a hero to try; null covers either
// lack.
HeroRentController* Offering() {
  HeroRentController* rent = HeroRentController::Instance;
  return rent && rent->HasAHeroToTest() ? rent : nullptr;
}

std::string TimeLeft(const HeroRentController& rent) {
  return CurrentGame::TimeLeft(rent.GetTimeRemainingInCurrentHero().TotalSeconds());
}

// Pictures that are taken at the same time need names of their own.
void Draw(Thumbnail& picture, const HeroFigtherSO& hero, const char* place) {
  auto example = PreviewGladiatorWindow::MakeExample(hero);
  // The current hero can be in the large picture and on its button at once, so the place becomes
  // part of the id.
  example->id += place;
  PreviewGladiatorWindow::DrawExample(picture, example, "HERO");
}
}  // namespace

const HeroFigtherSO* HeroRent::Find(const std::string& preset) {
  for (auto* hero : HeroFightersUnlocks::Get().heroes)
    if (hero->heroPreset.Path() == preset) return hero;
  return nullptr;
}

// Presets without a matching hero are left out, so the list can be shorter than HeroesToRent.
std::vector<const HeroFigtherSO*> HeroRent::GetHeroes() {
  std::vector<const HeroFigtherSO*> heroes;
  if (const HeroRentController* rent = HeroRentController::Instance)
    for (const std::string& preset : rent->HeroesToRent)
      if (auto* hero = Find(preset)) heroes.push_back(hero);
  return heroes;
}

// With current at 2, places 0 and 1 are Enjoyed, 2 is Current, 3 is Next and the rest are Hidden.
HeroRentWindowButton::State HeroRentWindowButton::StateOf(int index, int current) {
  return index < current        ? State::Enjoyed
         : index == current     ? State::Current
         : index == current + 1 ? State::Next
                                : State::Hidden;
}

void HeroRentWindowButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    if (m_currentHero) OnButtonClicked.Raise(*m_currentHero);
  });
}

void HeroRentWindowButton::Initialize(const HeroFigtherSO& hero, State state) {
  bool isHidden = state == State::Hidden;
  // A hidden hero is not even remembered, so a click has nothing to give away.
  m_currentHero = isHidden ? nullptr : &hero;
  m_heroImage->object->SetActive(!isHidden);
  m_questionGameObject->SetActive(isHidden);
  m_checkGameObject->SetActive(state == State::Enjoyed);
  // Next and Hidden share the locked look. What tells them apart is the grey picture in place of
  // the question mark, and that the next one can still be pressed.
  Get<SurfaceButton>()->look = state == State::Current   ? SurfaceLook::Chosen
                               : state == State::Enjoyed ? SurfaceLook::Card
                                                         : SurfaceLook::Locked;
  Get<VeltrinButton>()->SetInteractable(!isHidden);
  m_heroImage->grey = state == State::Next ? 1 : 0;
  if (!isHidden) Draw(*m_heroImage, hero, "Button");
}

void HeroRentWindow::OnCreate() {
  QevWindow::OnCreate();
  if (HeroRentController* rent = HeroRentController::Instance)
    rent->OnDemoHeroChange.Add(this, &HeroRentWindow::OnHeroToRentChange);
}

// Also runs while the window is open, when the hero changes, so whatever it sets up must bear
// being set up again.
void HeroRentWindow::Open() {
  QevWindow::Open();
  HeroRentController* rent = Offering();
  if (!rent) return Close(true);
  auto heroes = HeroRent::GetHeroes();
  int current = rent->CurrentHeroIndex();
  m_heroesButtons.Show(heroes, [&, i = 0](HeroRentWindowButton& button, const HeroFigtherSO* hero) mutable {
    button.Initialize(*hero, HeroRentWindowButton::StateOf(i++, current));
    // A button that was filled before would otherwise call Show() twice for one click.
    button.OnButtonClicked.RemoveAll(this);
    button.OnButtonClicked.Add(this, &HeroRentWindow::Show);
  });
  // The index comes from the controller and may lie beyond the heroes that were found.
  if (current < int(heroes.size())) Show(*heroes[size_t(current)]);
  // Without this, each further Open() would add another tick.
  ticks_.Stop();
  ticks_ = Every(1, [this] { SetTimer(); });
}

void HeroRentWindow::Show(const HeroFigtherSO& hero) {
  m_currentHeroName->text = ToUpperCase(Words::Key(hero.m_name).Get());
  m_heroDescription->text = Words::Key(hero.desc_key);
  const HeroRentController* rent = Offering();
  // Comparing addresses works because the heroes on the buttons come from the same list that
  // Find() searches.
  m_howToFight->SetActive(rent && &hero == HeroRent::Find(rent->GetCurrentHero()));
  // Depends on the hero who is here, not on the one being looked at: with three presets it shows
  // for indexes 0 and 1, but not for 2.
  m_next->object->SetActive(rent && rent->CurrentHeroIndex() + 1 < int(rent->HeroesToRent.size()));
  Draw(*m_currentHeroImage, hero, "");
}

void HeroRentWindow::SetTimer() {
  if (HeroRentController* rent = Offering()) m_timeRemaining->text = TimeLeft(*rent);
}

// Opens again to redraw all for the new hero. After the last one this window closes before the
// finish window may open.
void HeroRentWindow::OnHeroToRentChange() {
  if (!IsOpened()) return;
  if (Offering()) return Open();
  Close(true);
  HeroRentFinishWindow::OpenAutomaticallyIfNeeded();
}

void HeroRentButton::OnCreate() {
  if (HeroRentController* rent = HeroRentController::Instance)
    rent->OnDemoHeroChange.Add(this, [this] {
      SetTimer();
      ShowHero();
    });
  SetTimer();
}

void HeroRentButton::OnEnable() {
  ShowHero();
  Every(1, [this] { SetTimer(); });
}

void HeroRentButton::ShowHero() {
  HeroRentController* rent = Offering();
  if (const HeroFigtherSO* hero = rent ? HeroRent::Find(rent->GetCurrentHero()) : nullptr)
    FighterThumbnailsDrawerHelper::DrawThumbnail(*m_heroImage, PreviewGladiatorWindow::MakeExample(*hero), "HeroRent");
}

// Besides the time, this decides whether the button is there at all. OnDemoHeroChange calls it
// too, so the button follows the controller without waiting for a tick.
void HeroRentButton::SetTimer() {
  HeroRentController* rent = Offering();
  object->SetActive(rent != nullptr);
  if (rent) m_timeRemaining->text = TimeLeft(*rent);
}

// Needs a loaded game, a finished rent, the wish to show the window, and that it has not been
// seen.
bool HeroRentFinishWindow::IsDue() {
  const GameData* game = CurrentGame::gameData.get();
  const HeroRentController* rent = HeroRentController::Instance;
  return game && rent && rent->HeroRentFinish() && game->needToShowHeroRentFinishWindow &&
         !game->sawHeroRentFinishWindow;
}

bool HeroRentFinishWindow::OpenAutomaticallyIfNeeded() {
  if (!IsDue()) return false;
  QevWindow::Of<HeroRentFinishWindow>().Open();
  return true;
}

void HeroRentFinishWindow::Open() {
  QevWindow::Open();
  SlideUp(*this);
  m_images.Show(HeroRent::GetHeroes(),
                [](Thumbnail& picture, const HeroFigtherSO* hero) { Draw(picture, *hero, "End"); });
}

void HeroRentFinishWindow::Close(bool withAnimation) {
  // Has to be read before the base class closes the window. Closing one that was not open must not
  // count as having seen it.
  bool wasOpened = IsOpened();
  QevWindow::Close(withAnimation);
  if (!wasOpened || !CurrentGame::gameData) return;
  // From here on IsDue() is false for this game, so the flag is saved along with it.
  CurrentGame::gameData->sawHeroRentFinishWindow = true;
  SaveSoon();
}
