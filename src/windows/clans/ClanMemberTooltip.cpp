/*
 * Shows a box beside a member's row with who he is and what the player may order about him.
 * Initialize copies the member, keeps hold of the row and switches on just the buttons that
 * UIClanMember allows. Act hides the box and gives the order, for some of them after a question;
 * the answer goes to the row, so no order is given once the row is gone. OnFrame closes the box at
 * a press outside it and notes the time, by which Initialize knows a press that was meant to
 * close.
 */
#include "windows/clans/ClanMemberTooltip.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/input/input.h"
#include "engine/ui/ui.h"
#include "windows/clans/UIClan.h"
#include "windows/clans/UIClanMember.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/common/visits/VisitCityManager.h"

DESCRIBE(ClanMemberTooltip) {
  type.Base<Component>();
  FIELDS(roleImage, playerName, roleText, viewCity, promoteButton, demoteButton, kickButton, leaveButton);
}

void ClanMemberTooltip::OnCreate() {
  viewCity->OnClickEvent.Add(this, &ClanMemberTooltip::OnViewCity);
  promoteButton->OnClickEvent.Add(this, [this](Object&) { Act(Clan::PromoteClanMember); });
  demoteButton->OnClickEvent.Add(this,
                                 [this](Object&) { Act(Clan::DemoteClanMember, "_CLAN_WINDOW_DEMOTE_QUESTION"); });
  kickButton->OnClickEvent.Add(this, [this](Object&) { Act(Clan::KickClanMember, "_CLAN_WINDOW_KICK_QUESTION"); });
  leaveButton->OnClickEvent.Add(this, [this](Object&) {
    Hide();
    if (row_) UIClanMember::AskToLeave(*row_);
  });
}

void ClanMemberTooltip::Initialize(const ClanMember& member, Object& row, ClanWindow& window) {
  UIClanMember::Actions can = UIClanMember::ActionsFor(member, Clan::CurrentMember(), window.ShowsOwnPage());
  constexpr double ONE_TOUCH = 0.6;
  // A press on the row of an open box lies outside the box, so OnFrame hides it before the click
  // gets here. Closed at 10.0, a click on the same row at 10.3 leaves it shut, and one at 10.8
  // opens it again.
  bool closedIt = row_ == &row && World::Get().screen.time - closed_ < ONE_TOUCH;  // the press that came before
  if (closedIt) return Hide();
  closed_ = -1;
  clanMember = member;
  mainWindow = window;
  row_ = row;
  UIClan::RoleLook role = UIClan::GetRole(member.role);
  roleImage->icon = role.icon;
  roleImage->object->SetActive(*role.icon != 0);
  playerName->text = member.name;
  std::string seen =
      member.online ? VeltrinLocalization::Get("CLAN_HERE_NOW")
                    : VeltrinLocalization::Get(
                          "CLAN_SEEN_AGO", {Veltrin::TaskManaging::Task::GetFormatedDate(member.inactivity * 86400)});
  roleText->text = Listed({VeltrinLocalization::Get(role.nameKey), seen});
  viewCity->object->SetActive(can.view);
  promoteButton->object->SetActive(can.promote);
  demoteButton->object->SetActive(can.demote);
  kickButton->object->SetActive(can.kick);
  leaveButton->object->SetActive(can.leave);
  object->SetActive(true);
  // Comes last, since Place measures the box with the texts and buttons set above.
  Place(*row.Get<Rect>());
}

// Over the end of the row, wherever it fits on the screen.
void ClanMemberTooltip::Place(const Rect& row) {
  Rect& box = *Get<Rect>();
  // Laid out without an offset first, so that origin is where the box stands by itself and box.at
  // becomes the way from there to the wanted place.
  box.at = {};
  box.LayOut();
  const Area origin = box.OnCanvas(), over = row.OnCanvas(), &safe = Ui::Get().Screen().safe;
  bool mirrored = Language::IsRightToLeft();
  // The right edges meet: for a row that ends at 500 and a box 120 wide standing at 0, x is 380.
  // Mirrored, the left edges meet and the difference is taken the other way round.
  float x = mirrored ? origin.Right() - over.x - origin.w : over.Right() - origin.w - origin.x;
  float y = over.y + (over.h - origin.h) / 2;
  // A box taller than the safe area would put the upper bound below the lower one; the inner max
  // prevents that, and the box then starts at the safe top.
  box.at = {x, std::clamp(y, safe.y, std::max(safe.y, safe.Bottom() - origin.h)) - origin.y};
}

void ClanMemberTooltip::OnFrame() {
  bool pressed = Input::Get().WasPressed(GetClock());
  if (!pressed || Get<Rect>()->OnCanvas().Contains(Ui::Get().ToCanvas(Input::Get().Position()))) return;
  closed_ = GetClock().time;
  Hide();
}

void ClanMemberTooltip::Act(Order order, const char* question) {
  Hide();
  // Member and row are copied, because the box may be shown for someone else while the question is
  // open.
  auto act = [order, member = clanMember, row = row_] {
    if (row) order(member, AwaitedAnswer::To(*row));
  };
  if (!question) return act();
  QevWindow::Of<YesNoWindow>().Open([act](bool yes) { return yes ? act() : void(); }, "",
                                    VeltrinLocalization::Get(question, {clanMember.name}), true,
                                    YesNoWindow::Yes::Ends);
}

void ClanMemberTooltip::OnViewCity(Object&) {
  Hide();
  VisitCityManager::VisitCity(clanMember.playFabPlayerId, "ClanDetail", row_.Get());
}
