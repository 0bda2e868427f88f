/*
 * Sends orbs to clan mates and takes in what they give, with the saved game as the ledger.
 * DonateOrbs takes the orbs and notes a gift, SendOrbs passes it on when no save is pending, and
 * Settle strikes it off after the server's answer. ExchangeOrbs queues gifts still in the ledger
 * again, so a lost answer or a restart is made good later, and it fetches donations newer than the
 * saved mark for Take to add.
 */
#include "rules/clans/ClanHelper.h"

#include "core/perks/PerksManager.h"
#include "core/trade/Offer.h"
#include "core/trade/OrbManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSoon.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/server/ChatRequests.h"
#include "services/Backend.h"
#include "services/Services.h"

Event<const OrbDonation&> ClanHelper::OnOrbsReceived;
Event<> ClanHelper::OnOrbsBack;

namespace {
// Lives in memory only; the gifts themselves are in the saved game, from which ExchangeOrbs fills
// this again.
std::map<std::string, Clan::Done> unsent;  // gifts by their ids

// Points into the vector of gifts and is void once that changes, so callbacks keep the id and
// search again.
ClanGift* FindGift(const std::string& id) {
  if (!CurrentGame::gameData) return nullptr;
  for (ClanGift& gift : CurrentGame::gameData->clanGifts)
    if (gift.id == id) return &gift;
  return nullptr;
}
}  // namespace

ResourceTypes ClanHelper::ResourceOf(OrbColor color) {
  switch (color) {
    case OrbColor::GREEN:
      return ResourceTypes::CLAN_GREEN_ORB;
    case OrbColor::ORANGE:
      return ResourceTypes::CLAN_ORANGE_ORB;
    case OrbColor::BLUE:
      return ResourceTypes::CLAN_BLUE_ORB;
    default:
      return ResourceTypes::CLAN_PINK_ORB;
  }
}

int ClanHelper::GetCalculatedMaxDonation() {
  return PerksManager::Raise(PerkType::MAX_DONATION_ORBS, OrbRequest::MAX_DONATIONS);
}
// A bonus of 0.25 leaves three quarters of HOURS_TO_REQUEST, rounded to the nearest whole hour.
int ClanHelper::GetHoursBetweenRequests() {
  return int(
      std::nearbyint((1 - PerksManager::GetBonus(PerkType::DONATION_ORBS_TIME)) * ::RequestOrbs::HOURS_TO_REQUEST));
}
int ClanHelper::GetHoursToNextRequest() {
  DateTime last = CurrentGame::gameData->orbsRequestDate;
  // The clan may know of one whose answer got lost.
  for (const OrbRequest& request : ClanChat::GetOrbRequests())
    if (request.playerId == CurrentGame::UserId()) last = std::max(last, request.time);
  return ::RequestOrbs::HoursLeft(last, CurrentGame::ServerTime(), GetHoursBetweenRequests());
}

void ClanHelper::RequestOrbs(int amount, const std::string& message, Clan::Done answer) {
  ::RequestOrbs request{amount, GetHoursBetweenRequests(), message};
  Services::Get().backend.Ask(request, [answer](const BackendResult<::RequestOrbs::Answer>& result) {
    if (result.IsSuccess() && CurrentGame::gameData) {
      CurrentGame::gameData->isOrbsRequestActive = true;
      CurrentGame::gameData->orbsRequestDate = CurrentGame::ServerTime();
      SaveSoon();
    }
    answer(result.IsSuccess(), Clan::HearRefusal(result.error));
  });
}

// Gifts without a settled answer, which the totals of the request may not show yet.
int ClanHelper::GetOnTheWay(const OrbRequest& request) {
  int sum = 0;
  if (CurrentGame::gameData)
    for (const ClanGift& gift : CurrentGame::gameData->clanGifts)
      sum += gift.request == request.messageId ? gift.amount : 0;
  return sum;
}

int ClanHelper::GetDonatedSoFar(const OrbRequest& request) {
  int given = GetOnTheWay(request);
  for (const auto& donation : request.donations)
    for (auto& [donor, amount] : donation)
      if (donor == CurrentGame::UserId()) given += amount;
  return given;
}

// Only who gives again is held by what is still wanted.
int ClanHelper::GetMaxDonations(const OrbRequest& request) {
  int given = GetDonatedSoFar(request), most = GetCalculatedMaxDonation();
  // Say the most is 10, he has given 3, and 36 of 40 are donated with nothing on the way: 4 are
  // wanted, so his limit is 3 + 4 = 7. Had he given nothing, it would be 10.
  int wanted = request.totalRequested - request.totalDonated - GetOnTheWay(request);
  return given > 0 ? std::min(most, given + std::max(0, wanted)) : most;
}

bool ClanHelper::DonateOrbs(const OrbRequest& request, const std::vector<OrbCollection>& orbs, Clan::Done answer) {
  ClanGift gift{NewGuid(), request.messageId, 0, orbs};
  for (const OrbCollection& orb : orbs) gift.amount += orb.Weight();
  // The limit is for the sum, not for one gift: after 3 of at most 7, a gift of 4 passes and one
  // of 5 is refused. When false is returned, answer is not called.
  if (gift.amount < 1 || GetDonatedSoFar(request) + gift.amount > GetMaxDonations(request)) return false;
  if (!Offer{.orbs = orbs}.Take("Orbs Donated", [&] { CurrentGame::gameData->clanGifts.push_back(gift); }))
    return false;
  unsent[gift.id] = answer;
  return true;
}

// A gift is sent when the game without its orbs is saved, so that nobody has them twice.
void ClanHelper::SendOrbs() {
  const SaveGameManager* saves = SaveGameManager::Instance;
  if (unsent.empty() || (saves && (saves->IsSaving() || saves->IsSavingFailing()))) return;
  // The map is emptied before the loop, so a gift that is added during it waits for the next call
  // and does not disturb the loop.
  for (auto& [id, answer] : std::exchange(unsent, {})) Send(id, answer);
}

// The server counts each gift once, however often it is sent.
void ClanHelper::Send(const std::string& id, Clan::Done answer) {
  ClanGift* gift = FindGift(id);
  if (!gift) return;
  ::DonateOrbs request{gift->request, gift->orbs, id};
  Services::Get().backend.Ask(request, [id, answer](const BackendResult<::DonateOrbs::Answer>& result) {
    // Without an answer the gift stays in the ledger and the caller still hears true, as the orbs
    // are already paid and will be sent again. If the server answers but has not taken them,
    // Settle gives them back.
    if (result.IsSuccess()) Settle(id, result.answer.taken);
    answer(true, result.IsSuccess() ? "" : "CLAN_ORBS_LATER");
    if (!result.IsSuccess() || result.answer.taken) return;
    areUntoldBack = true;
    OnOrbsBack.Raise();
  });
}

void ClanHelper::Settle(const std::string& id, bool taken) {
  ClanGift* gift = FindGift(id);
  // Already settled by an earlier answer; stopping here keeps the orbs from being given back
  // twice.
  if (!gift) return;
  if (!taken)
    for (const OrbCollection& orb : gift->orbs) OrbManager::Add(orb);
  auto& gifts = CurrentGame::gameData->clanGifts;
  gifts.erase(gifts.begin() + (gift - gifts.data()));
  SaveSoon("Orbs Donated");
}

void ClanHelper::ExchangeOrbs() {
  if (!CurrentGame::gameData || CurrentGame::isSpectator) return;
  // A gift that is already queued keeps its callback; the others get an empty one.
  for (const ClanGift& gift : CurrentGame::gameData->clanGifts) unsent.try_emplace(gift.id);
  GetMyOrbDonations request{CurrentGame::gameData->clanOrbsTakenUntil};
  Services::Get().backend.Ask(request, [](const BackendResult<GetMyOrbDonations::Answer>& result) {
    if (result.IsSuccess() && CurrentGame::gameData && !CurrentGame::isSpectator) Take(result.answer.donations);
  });
}

void ClanHelper::Take(const std::vector<OrbDonation>& donations) {
  GameData& game = *CurrentGame::gameData;
  QevResourcesManager* resources = QevResourcesManager::Instance;
  std::vector<OrbDonation> taken;
  int& news = untold;
  for (const OrbDonation& donation : donations) {
    // The mark rises with each donation taken, so the list must come oldest first: with the mark
    // at 100, 105 and then 110 are both taken, but 105 after 110 would be passed over.
    if (!resources || donation.timestamp <= game.clanOrbsTakenUntil.ticks) continue;  // another answer brought it
    resources->TryAdd(ResourceOf(donation.orbColor), donation.amount, nullptr, true, true, true);
    game.clanOrbsTakenUntil = DateTime(donation.timestamp, DateKind::Utc);
    taken.push_back(donation);
    news += donation.amount;
  }
  if (!taken.empty()) SaveSoon("Orbs Received");
  // Told after the loop, when the orbs and the mark are up to date for whoever listens.
  for (const OrbDonation& donation : taken) OnOrbsReceived.Raise(donation);
}
