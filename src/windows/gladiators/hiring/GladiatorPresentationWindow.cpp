/*
 * Holds what is shown of one gladiator, while a state machine decides which step comes when. Open
 * stores the gladiator and its statue, hides the parts of the last showing and hands control to
 * nextStateSelector; the states then call back into ShowFacts, ShowModel and MoveStage.
 * fighterData also tells whether a showing is under way, which is why Close empties it before
 * anything else. What follows after closing hangs on fighterSold and isKept, which the steps set
 * before they call Close.
 */
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/figures.h"
#include "engine/render/model_view.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/hiring/GladiatorsHiringWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"

DESCRIBE(GladiatorPresentationWindow) {
  type.Base<QevWindow>();
  FIELDS(openFighterWindowOnHire, renderTextureImage, stage, spotlight, darkBackground, nameParent, starsGroupParent,
         rightContent, buttons, fighterNameLabel, classNameLabel, rankAndLevelLabel, powerLabel, classIcon,
         fighterStatsDetails, skillsParent, skillsRevealController, hireFighterButton, retireFighterButton,
         evolutionButton, shareButton, exitButton, reopenButton);
}

namespace {
constexpr StatType SHOWN_STATS[] = {StatType::ATTACK, StatType::DAMAGE, StatType::DEFENSE, StatType::ARMOR,
                                    StatType::HEALTH};
}

GladiatorPresentationWindow::GladiatorPresentationWindow() { closeIfBackgroundIsClicked = false; }

void GladiatorPresentationWindow::OnCreate() {
  QevWindow::OnCreate();
  Fsm = FSM::CreateFSM(*this);
  Fsm->AddFSMState({&nextStateSelector, &openStatueState, &firstPartState, &selectSkillState, &addOrRetireState,
                    &selectNameState, &showOffState});
}

void GladiatorPresentationWindow::Open(const Gladiator& shown, bool showOffMode, const StatueSO* fighterStatue,
                                       bool consumeStatue, bool hiringHero) {
  QevWindow::Open();
  GameData& game = *CurrentGame::gameData;
  // A chest out of the shop takes the place of all windows: whoever went there to pay for another one still can.
  const bool isBack = statue && !fighterStatue && shown == game.GetPendingFighterToHire();
  fighterData = shown;
  // A recruit who still waits and is shown again without a statue keeps the one remembered from
  // before, so the offer to open another stays. In the other cases the argument replaces it, even
  // when it is null.
  if (!isBack) statue = fighterStatue;
  fighterSold = false;
  // These are owned already, so Close may lead on to FighterWindow without the step that keeps a
  // recruit.
  isKept = showOffMode || hiringHero;
  Hide({nameParent->object, starsGroupParent->object, rightContent->object, hireFighterButton->object,
        retireFighterButton->object, evolutionButton->object, reopenButton->object, shareButton->object,
        exitButton->object});
  MoveStage(0);
  if (hiringHero) return nextStateSelector.GoToFirstStep();
  if (showOffMode) return nextStateSelector.GoToShowOffState();
  // The statue is used up and the recruit noted as waiting before SaveSoon is asked for, so no
  // save requested here holds one change without the other.
  if (statue && consumeStatue) game.UseStatue(statue->id, 1);
  game.SetPendingFighterToHire(fighterData);
  SaveSoon();
  if (isBack) return nextStateSelector.GoToFirstStep();
  // The selector moves one on from the step it is given, so NONE starts with the first of them.
  nextStateSelector.GoAfter(PresentationProgress::NONE);
}

void GladiatorPresentationWindow::Open() {
  QevWindow::Open();
  // Close destroys nothing of the recruit here; with a gladiator still set the showing goes on,
  // and only its model is built anew.
  if (fighterData) ShowModel();
}

void GladiatorPresentationWindow::Close(bool withAnimation) {
  // Callbacks that come late, such as OnNameWritten, find null and stop. The local pointer keeps
  // the gladiator alive for the window that may open below.
  Gladiator shown = std::exchange(fighterData, nullptr);
  // No other state is entered, so Exit is called by hand to stop running timelines and remove the
  // statue's model.
  if (FSM::FSMState* state = Fsm->GetCurrentState()) state->Exit(nullptr);
  nextStateSelector.Reset();
  // The same key as in ShowModel: a gladiator still loading should not turn up after the window is
  // closed.
  FighterManager::Instance().models.RemoveAsyncRequest("PRESENTATION");
  ObjectRenderer::Instance().Close(true);
  cityFighter = nullptr;
  // The flag lasts for one showing. Forgetting the statue along with it keeps a later Open of the
  // same recruit from bringing the offer back.
  if (std::exchange(m_openAgainButtonDisabled, false)) statue = nullptr;
  QevWindow::Close(withAnimation);
  const bool isLesson = FighterSurroundings::IsTutorialActive();  // it has its own way on
  if (!openFighterWindowOnHire || isLesson || !shown) return;
  // Neither sold nor kept, as when another statue is opened in its place, leads to no further
  // window.
  if (fighterSold && GladiatorCity::Get().GetMaxGladiatorsAllowed() > 0)
    Of<GladiatorsHiringWindow>().Open();
  else if (isKept)
    Of<FighterWindow>().OpenWithOwnedFighter(shown);
}

void GladiatorPresentationWindow::Hide(std::initializer_list<Object*> parts) {
  for (Object* part : parts) part->SetActive(false);
}

// Slides the anchors sideways without changing the width. A part 0.6 wide runs from 0 to 0.6 at
// share 0, from 0.1 to 0.7 at 0.5 and from 0.2 to 0.8 at 1.
void GladiatorPresentationWindow::MoveStage(float share) {
  for (Rect* part : {stage.Get(), spotlight.Get()}) {
    float width = part->anchor.max.x - part->anchor.min.x;
    part->anchor.min.x = (1 - width) / 2 * share;
    part->anchor.max.x = part->anchor.min.x + width;
  }
}

void GladiatorPresentationWindow::ShowFacts() {
  const FighterData& fighter = *fighterData;
  auto stats = GladiatorStats::Of(fighter);
  fighterNameLabel->text = Words::Name(GladiatorWords::GetGladiatorName(fighter));
  ConfigureStars();
  const CharacterInfo* look = FighterTypeUnlockSO::Get().SearchFighterUnlock(fighter.visualPrefab);
  // A look that no unlock group knows has no group name to show, so it takes the hero's; this also
  // guards the use of look below.
  bool isHero = fighter.type == FighterTypes::HERO || !look;
  classNameLabel->text = Words::Key(isHero ? "HERO_CLASS_NAME" : EnumName(look->unlockGroup));
  classIcon->icon = FighterClasses::GetClassSprite(fighter.type);
  rankAndLevelLabel->text = GladiatorWords::RankAndLevel(fighter.lvlData.metaLvl);
  powerLabel->text = Grouped(stats->GetPower(false));
  fighterStatsDetails.Show(SHOWN_STATS, [&](StatDetail& row, StatType type) {
    auto* entry = stats->GetStat(type);
    // A stat the gladiator lacks still gets its row, with 0 and no picture.
    row.Initialize(entry && entry->Stat ? entry->Stat->sprite : "", type, entry ? entry->GetTotalValue() : 0, false);
  });
  skillsRevealController->ConfigSkills(fighterData);
  skillsRevealController->ToggleRevealButtons(false);
  // Everything ends fully visible. A step that wants to fade the facts in must set alpha to 0
  // after this call, as the first part does.
  for (Rect* part : Facts()) {
    part->object->SetActive(true);
    part->alpha = 1;
  }
}

void GladiatorPresentationWindow::ConfigureStars() {
  Rows& stars = *starsGroupParent->Get<Rows>();
  stars.Resize(int(Rarity::R5) + 1);
  // Rarity counts from 0: with a value of 2, the stars 0, 1 and 2 are filled and the others stay
  // empty.
  for (int i = 0; i < stars.Count(); ++i) FilledStar(i).object->SetActive(i <= int(fighterData->rarity));
}
Rect& GladiatorPresentationWindow::FilledStar(int index) const {
  return *starsGroupParent->Get<Rows>()->At(index).Find("filled")->Get<Rect>();
}

std::vector<Rect*> GladiatorPresentationWindow::Facts() const {
  return {nameParent, starsGroupParent, rightContent, fighterStatsDetails, skillsParent};
}

void GladiatorPresentationWindow::PutOnStage(Object& model, const std::string& configId) {
  constexpr ObjectRenderer::Lens LENS{15, 10, 50};
  ObjectRenderer::Instance().OpenInstantiated(model, configId, *renderTextureImage, LENS);
}

// Returns before there is a model. What needs the model belongs in ready, which runs once it
// stands on the stage.
void GladiatorPresentationWindow::ShowModel(std::function<void(Object& model)> ready) {
  auto built = [self = Ref(this), ready](Object& model, const Gladiator&) {
    // By the time the model is built the window may be gone or covered. Nobody else would take the
    // model then, so it is destroyed here.
    if (!self || !self->IsSeen()) return model.Destroy();
    World::Get().Create("stand", &model).Add<ModelView>().model = "parts/dais";
    self->PutOnStage(model, FighterWindow::FIGHTER_THUMBNAIL_CONFIG_ID);
    auto& orbit = model.Add<OrbitalObject>();
    orbit.SetBtn(self->renderTextureImage->Get<DragButton>());
    // The show-off step looks at this to tell whether a model is there already.
    self->cityFighter = model;
    if (ready) ready(model);
  };
  FighterManager::Instance().models.InstantiateAsyncFighter("PRESENTATION", fighterData, true, built, {},
                                                            {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
}
