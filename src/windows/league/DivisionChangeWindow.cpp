/*
 * Tells the player that fame has moved him to another division. OpenIfDivisionHasChanged detects
 * the move, Open sets texts, colours and sound, and Celebrate plays a timeline in which the old
 * medal fades out and the new one lands. Until that timeline ends, neither a click on the
 * background nor the claim button can close the window. Reset brings the moving parts back to
 * rest, both before a new celebration and after closing.
 */
#include "windows/league/DivisionChangeWindow.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/UserInfo.h"
#include "engine/ui/motion.h"
#include "online/PlayFabCore.h"
#include "rules/league/Divisions.h"
#include "rules/league/LeagueEvent.h"
#include "windows/city/CityHud.h"
#include "windows/common/displays/DivisionLogo.h"

DESCRIBE(DivisionChangeWindow) {
  type.Base<QevWindow>();
  FIELDS(gainDivisionJingle, loseDivisionJingle, punchClipPromote, punchClipDemote, promoteRaysColor, demoteRaysColor,
         medalAndTitle, glow, yellowRays, divisionImage, mainTitle, leagueLevelTitle, msg, defenceNeeded, touchToClaim);
}

namespace {
constexpr float RAYS = 0.7f;  // how strong they are but for their one flash
}

DivisionChangeWindow::DivisionChangeWindow() {
  // Celebrate allows this at the end of its timeline, and Reset takes it away again.
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void DivisionChangeWindow::OnCreate() {
  QevWindow::OnCreate();
  touchToClaim->OnClickEvent.Add(this, [this](Object&) { Close(false); });
}

bool DivisionChangeWindow::OpenIfDivisionHasChanged() {
  static PlayersOwn<int> looked = -1;  // at that fame
  // The same fame is looked at only once, so repeated calls return early. The starting value of -1
  // lets the first look through.
  if (looked == CurrentGame::User()->GetFame()) return false;
  looked = CurrentGame::User()->GetFame();
  // The order matters: CheckDivisionChange returns the division from before, and the user's
  // division is read after it. The two initializers run from left to right.
  int before = Divisions::CheckDivisionChange(), now = CurrentGame::User()->GetDivision();
  if (before == now) return false;
  QevWindow::Of<DivisionChangeWindow>().Open(before, now);
  return true;
}

void DivisionChangeWindow::Open(int currentDivision, int newDivision) {
  if (currentDivision == newDivision) return;
  // The other windows are closed first; in the opposite order this one could be closed along with
  // them.
  CloseAll();
  QevWindow::Open();
  const LeagueEvent& league = LeagueEvent::Get();
  bool promoting = currentDivision < newDivision, isTop = newDivision == league.GetMaxDivisions(false);
  std::string name = DivisionLogo::GetDivisionName(newDivision, league);
  mainTitle->text = Words::Key(promoting ? "PROMOTED_TITLE" : "DEMOTED_TITLE");
  leagueLevelTitle->text = Words::Key("LEAGUE_LEVEL", {name});
  msg->text = Words::Key(!promoting ? "DIVISION_DEMOTED_MSG"
                         : isTop    ? "DIVISION_PROMOTED_MAX_MSG"
                                    : "DIVISION_PROMOTED_MSG",
                         {name});
  auto defence = CurrentGame::Multiplayer().SearchMultiplayerEvent(league.GetName());
  defenceNeeded->object->SetActive(defence && !defence->fightersConfig.empty());
  yellowRays->tint = glow->colour = promoting ? promoteRaysColor : demoteRaysColor;
  // The medal begins as that of the old division. Celebrate puts in the new one halfway.
  divisionImage->Get<DivisionLogo>()->Initialize(league, currentDivision);
  SoundManager::Instance()->Play2DSound(promoting ? gainDivisionJingle : loseDivisionJingle,
                                        SoundMangerAudiomixers::JINGLE);
  PlayFabCore::SendEvent(promoting ? "DivisionUp" : "DivisionDown", {{"name", name}});
  Celebrate(promoting, newDivision);
  if (CityHud* hud = CityHud::Instance) hud->RefreshFame();
}

void DivisionChangeWindow::Celebrate(bool promoting, int newDivision) {
  constexpr float TURN_UP = 20, TURN_DOWN = 50;  // seconds
  // Stops whatever an earlier celebration left running, so that it cannot overwrite the starting
  // values set below.
  Reset();
  Object& medal = *divisionImage->object;
  medalAndTitle->alpha = 0;
  medal.SetLocalScale(vec3(2));
  mainTitle->object->SetLocalScale(vec3(2));
  touchToClaim->object->SetActive(false);
  // Each loop adds half a turn at an even speed, without end: 180 degrees in 10 seconds when
  // promoted, in 25 when demoted. This runs outside the timeline, so Reset has to stop it
  // separately.
  Tweens::RotateLocal(*yellowRays->object, vec3(0, 0, 180), (promoting ? TURN_UP : TURN_DOWN) / 2)
      .By()
      .Easing(Ease::Linear)
      .Loops(-1);
  // The times depend on each other. The old medal shrinks into place until 0.8 and is gone at 1.3,
  // the new one appears and lands from 1.4 with its punch sound, and the rays flash from 1.95.
  Timeline line(*this);
  line.Insert(0, Motion::Fade(*medalAndTitle, 1, 0.8f));
  line.Insert(0, Tweens::Scale(medal, vec3(1), 0.8f).Easing(Ease::OutCubic));
  line.Insert(0, Tweens::Scale(*mainTitle->object, vec3(1), 0.8f).Easing(Ease::OutCubic));
  line.Insert(0.8f, Motion::Fade(*divisionImage, 0, 0.5f));
  // The fade that began at 0.8 takes 0.5 seconds, so the logo changes just when it cannot be seen.
  // Moving one of these times without the other would make the swap visible.
  line.CallAt(1.3f, [this, newDivision] {
    divisionImage->Get<DivisionLogo>()->Initialize(LeagueEvent::Get(), newDivision);
    divisionImage->object->SetLocalScale(vec3(2));
  });
  line.Insert(1.3f, Motion::Fade(*divisionImage, 1, 0.2f).Easing(Ease::OutExpo));
  line.CallAt(1.4f, [this, promoting] { SoundManager::PlayUI(promoting ? punchClipPromote : punchClipDemote); });
  line.Insert(1.4f, Motion::Fade(*glow, 1, 0.2f));
  line.Insert(1.4f, Tweens::Scale(medal, vec3(1), 0.65f).Easing(promoting ? Ease::OutElastic : Ease::OutExpo));
  line.Insert(1.95f, Motion::Fade(*yellowRays, 1, 0.325f));
  line.Insert(2.275f, Motion::Fade(*yellowRays, RAYS, 0.325f));
  // The flash ends at 2.275 + 0.325 = 2.6, and only now may the player close the window.
  line.CallAt(2.6f, [this] {
    ToggleCloseIfBackgroundClicked(true);
    touchToClaim->object->SetActive(true);
    touchToClaim->object->Get<Rect>()->alpha = 0;
    touchToClaim->object->SetLocalScale(vec3(2));
    Motion::Fade(*touchToClaim->object->Get<Rect>(), 1, 0.3f);
    Tweens::Scale(*touchToClaim->object, vec3(1), 0.3f);
  });
  // Kept so that Reset can kill the timeline if the window closes before its end.
  mySequence = line;
}

void DivisionChangeWindow::Reset() {
  if (mySequence) mySequence->Kill();
  mySequence.reset();
  Tweens::Kill(*yellowRays->object);
  ToggleCloseIfBackgroundClicked(false);
  divisionImage->alpha = 1;
  yellowRays->alpha = RAYS;
  glow->alpha = 0;
  // Tweens are killed before the scale is set, or a running one would change it again.
  for (Object* moved : {divisionImage->object, mainTitle->object, touchToClaim->object}) {
    Tweens::Kill(*moved);
    moved->SetLocalScale(vec3(1));
  }
}

void DivisionChangeWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  Reset();
}
