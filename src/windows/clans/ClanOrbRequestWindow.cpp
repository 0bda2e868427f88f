/*
 * Asks the clan for orbs of one colour, with a message. Open sets the amount and clears the
 * message but keeps the colour chosen last; Choose marks a colour, and OnSend hands all three to
 * ClanHelper. CLAN_ORBS_FOR drives both the click handlers and the marking, so the two cover the
 * same colours.
 */
#include "windows/clans/ClanOrbRequestWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/clans/ClanHelper.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanOrbRequestWindow) {
  type.Base<QevWindow>();
  FIELDS(blue, pink, orange, green, whatFor, quantity, message, sendButton, cancelButton);
}

namespace {
constexpr std::pair<OrbColor, const char*> CLAN_ORBS_FOR[] = {{OrbColor::BLUE, "CLAN_BONUS_PRODUCTION"},
                                                              {OrbColor::PINK, "CLAN_BONUS_TIME"},
                                                              {OrbColor::ORANGE, "CLAN_BONUS_ATTACK"},
                                                              {OrbColor::GREEN, "CLAN_BONUS_DEFENCE"}};
}  // namespace

SurfaceButton* ClanOrbRequestWindow::ButtonOf(OrbColor color) const {
  // Green is what is left over, so a colour added to the table without a case here would share its
  // button.
  return color == OrbColor::BLUE ? blue : color == OrbColor::PINK ? pink : color == OrbColor::ORANGE ? orange : green;
}

void ClanOrbRequestWindow::OnCreate() {
  QevWindow::OnCreate();
  // Each handler takes a copy of its colour, which is what tells the four buttons apart.
  for (auto& [color, key] : CLAN_ORBS_FOR)
    ButtonOf(color)->Get<VeltrinButton>()->OnClickEvent.Add(this, [this, color](Object&) { Choose(color); });
  sendButton->OnClickEvent.Add(this, &ClanOrbRequestWindow::OnSend);
  cancelButton->OnClickEvent.Add(this, [this](Object&) { Close(true); });
  Clan::OnChanged.Add(this, [this] {
    if (IsOpened() && !Clan::HasClan()) Close(true);
  });
}

void ClanOrbRequestWindow::Open(int amount) {
  QevWindow::Open();
  amount_ = amount;
  quantity->text = Words::Key("CLAN_ASK_FOR", {std::to_string(amount)});
  message->SetQuietly("");
  // Marks and text are set anew at each opening, so that they agree with color_.
  Choose(color_);
}

void ClanOrbRequestWindow::Choose(OrbColor chosen) {
  color_ = chosen;
  for (auto& [color, key] : CLAN_ORBS_FOR) {
    ButtonOf(color)->look = color == chosen ? SurfaceLook::Picked : SurfaceLook::Card;
    if (color == chosen) whatFor->text = Words::Key(key);
  }
}

void ClanOrbRequestWindow::OnSend(Object& pressed) {
  ClanHelper::RequestOrbs(color_, amount_, message->Get(), AwaitedAnswer::To(pressed, [this] {
                            ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("CLAN_ASKED"));
                            Close(true);
                          }));
}
