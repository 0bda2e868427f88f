/*
 * Shows one clan's data in whatever named parts the layout offers, so the same code serves large
 * cards and small ranking rows. OnCreate connects the buttons once; RefreshContent copies the clan
 * into clanData and fills the parts, and the share and row buttons later read that copy. With
 * useCurrentClan set, the card fills itself from the player's clan when enabled and again at each
 * change of it.
 */
#include "windows/clans/UIClanOverview.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/input/keyboard.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClan.h"
#include "windows/clans/UIClanMember.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/displays/UIClanBanner.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(UIClanOverview) {
  type.Base<Component>();
  FIELDS(useCurrentClan, noFame);
}

void UIClanOverview::OnCreate() {
  // A layout may lack any of these buttons, so a null one is passed over.
  auto listen = [this](VeltrinButton* button, auto handler) {
    if (button) button->OnClickEvent.Add(this, handler);
  };
  listen(Get<VeltrinButton>(), [this](Object&) { OnRowButton(); });
  listen(Part<VeltrinButton>("shareButton"), [this](Object&) { Share(clanData.teamId); });
  listen(Part<VeltrinButton>("refreshButton"), [](Object& pressed) { Clan::GetMyClan(AwaitedAnswer::To(pressed)); });
  listen(Part<VeltrinButton>("expandButton"), [this](Object&) {
    Object& block = *object->Find("expandedBlock");
    block.SetActive(!block.IsActiveSelf());
  });
  if (useCurrentClan) Clan::OnChanged.Add(this, &UIClanOverview::OnEnable);
}

void UIClanOverview::OnEnable() {
  // Without a clan nothing is refreshed, and the card keeps what it showed last.
  if (useCurrentClan && Clan::HasClan()) RefreshContent(ClanInfoData(*Clan::Current()));
}

void UIClanOverview::RefreshContent(const ClanInfoData& clan) {
  clanData = clan;
  // Gives back the text so that the caller can set its tone, or null where the layout has none.
  auto say = [this](const char* name, Words words, bool isThere = true) {
    Text* text = Part<Text>(name);
    if (!text) return text;
    text->text = std::move(words);
    text->object->SetActive(isThere);
    return text;
  };
  std::string fame = clan.totalFame > 0 ? Grouped(clan.totalFame) : noFame;
  say("clanName", clan.teamName);
  say("clanMasterName", clan.ownerName);
  say("clanFame", fame);
  // A total of 500 with 40 from wars gets the bonus tone; a total of 0 shows noFame and stays
  // plain.
  if (Text* current = say("clanCurrentFame", fame))  // some may be from wars
    current->tone = clan.totalFame > 0 && clan.clanWarFame > 0 ? Tone::Bonus : Tone::Plain;
  say("clanPower", Grouped(clan.totalPower));
  say("clanBattleWins", Grouped(clan.clanBattlesWins));
  say("clanMembers", std::to_string(clan.memberCount) + " / " + std::to_string(ClanInfoData::MAX_MEMBERS));
  say("clanPrestige", Grouped(clan.totalPrestige));
  say("description", clan.description, !clan.description.empty());
  say("language", clan.language.empty() ? Words::Key("CLAN_LANGUAGE_ANY") : Words(clan.language));
  auto* idField = Part<TextField>("idInputField");
  // Where the layout has a field for the id, the plain text is hidden in its favour.
  say("clanId", "#" + clan.teamId, !idField);
  if (idField) {  // to be copied, not changed
    // The filter ignores what it is given and answers with the id, so typing cannot alter it.
    idField->filter = [id = "#" + clan.teamId](const std::string&) { return id; };
    idField->Set("");
  }
  say("clanMinimumFame", Grouped(std::max(0, clan.minFame)));
  say("kindOfClan", Words::Key(clan.isOpen ? "_CLAN_PERMISSION_ANYONE" : "_CLAN_PERMISSION_REQUIRED"));
  auto* join = Part<ClanJoinButton>("joinButton");
  if (join) join->Initialize(clan);
  // Hidden when no fame is asked for. The tone of loss needs a join button as well: a card that
  // offers no joining does not warn.
  if (Text* least = say("minFameText", Words::Key("CLAN_MIN_FAME_IS", {Grouped(clan.minFame)}), clan.minFame > 0))
    least->tone = join && ClanJoinButton::WantsMoreFame(clan) ? Tone::Loss : Tone::Second;
  if (auto* lock = Part<Image>("permissionImage")) lock->object->SetActive(!clan.isOpen);
  if (auto* level = Part<PearlRing>("clanLevel")) UIClan::ShowLevel(*level, clan.xp);
  if (auto* rank = Part<Chip>("clanRanking")) {
    // The rank counts from 0 and is negative for none: 0 is shown as "1", and -1 hides the chip.
    rank->object->SetActive(clan.leaderboardRank >= 0);
    rank->text = std::to_string(clan.leaderboardRank + 1);
  }
  // Used without a check, unlike the other parts: each layout needs a clanBanner.
  Part<UIClanBanner>("clanBanner")->RefreshContent(clan.bannerBase64);
  if (RowList<UIClanMember> members = Part<Rows>("members"))
    members.Show(clan.members, [](UIClanMember& row, const ClanMember& member) { row.RefreshContent(member); });
  // Only a ranked card is marked as the player's own, so his clan looks ordinary outside a
  // ranking.
  bool isOwn = clan.leaderboardRank >= 0 && Clan::IsCurrent(clan.teamId);
  if (auto* row = Get<SurfaceButton>()) row->look = isOwn ? SurfaceLook::Placed : SurfaceLook::Row;
}

void UIClanOverview::OnRowButton() {
  // The player's own clan is not opened as a visitor's.
  if (!Clan::IsCurrent(clanData.teamId)) QevWindow::Of<ClanWindow>().ClanWarsVisitor(clanData);
}

void UIClanOverview::Share(const std::string& clanId) {
  // The '#' before the id is what UIJoinClan's search takes as the sign of an id.
  std::string text = VeltrinLocalization::Get("JOIN_MY_CLAN") + "\n#" + clanId;
  Clipboard::Set(text);
  Services::Get().sharing.Share(text, "", {});
  ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("CLAN_INVITE_COPIED"));
}
