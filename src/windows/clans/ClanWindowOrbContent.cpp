/*
 * Turns the player's orbs into timed bonuses, one at a time, and lets him ask his clan for more
 * orbs. ClanBonusOffer::Of works out from the hall and the orbs held what one kind of orb could
 * bring and what it brings now; a bar draws that and raises an event with its orb when pressed.
 * The page answers by checking the state afresh, acting and calling Show. OnEnable sets up a
 * repeated redraw of the bars alone, while the foot changes with Show. Without a hall there are
 * neither bars nor foot.
 */
#include "windows/clans/ClanWindowOrbContent.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/Offer.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/base/plain_text.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/clans/ClanHelper.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/popups/WhyNot.h"

DESCRIBE(ClanWindowOrbContentOrbsBonusBar) {
  type.Base<Component>();
  FIELDS(orb, quantity, bonusValue, bonusName, description, levelSliders, running, bonusReaminingValue);
  FIELDS(activateButton, deactivateButton, lasts);
}
DESCRIBE(ClanWindowOrbContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(noHall, bonusBars);
}

namespace {
struct OrbLook {
  ResourceTypes orb;
  const char *icon, *nameKey, *descKey;
  const char *share, *count;  // where the window's foot shows how many there are
};
// The order here is the order of the bars: bar i stands for ORBS[i].
constexpr OrbLook ORBS[] = {{ResourceTypes::CLAN_BLUE_ORB, "orb-blue-big", "CLAN_BONUS_PRODUCTION",
                             "CLAN_BONUS_PRODUCTION_DESCRIPTION", "blueOrbs", "blueText"},
                            {ResourceTypes::CLAN_PINK_ORB, "orb-pink-big", "CLAN_BONUS_TIME",
                             "CLAN_BONUS_TIME_DESCRIPTION", "pinkOrbs", "pinkText"},
                            {ResourceTypes::CLAN_ORANGE_ORB, "orb-orange-big", "CLAN_BONUS_ATTACK",
                             "CLAN_BONUS_ATTACK_DESCRIPTION", "orangeOrbs", "orangeText"},
                            {ResourceTypes::CLAN_GREEN_ORB, "orb-green-big", "CLAN_BONUS_DEFENCE",
                             "CLAN_BONUS_DEFENCE_DESCRIPTION", "greenOrbs", "greenText"}};

// The orb has to be one of ORBS, as there is no entry to return for another.
const OrbLook& LookOf(ResourceTypes orb) {
  return *std::find_if(std::begin(ORBS), std::end(ORBS), [orb](const OrbLook& look) { return look.orb == orb; });
}

int Held(ResourceTypes orb) {
  return QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResource(orb) : 0;
}
int HeldOrbs() {
  int sum = 0;
  for (const OrbLook& look : ORBS) sum += Held(look.orb);
  return sum;
}

// One that has run out counts until the city is entered again, or another takes its place.
bool SomeBonusRuns() {
  for (const OrbLook& look : ORBS) {
    double left = 0;
    ClanBuilding::Bonus bonus;
    if (!ClanBuilding::IsDonationActive(look.orb, left, bonus)) continue;
    if (left > 0) return true;
    // So the question also clears away what has run out. The id is copied into a string of its
    // own, which does not depend on the entry being removed.
    ClanBuilding::RemoveDonation(std::string(bonus->bonusId));
  }
  return false;
}

// Null without a city, without the building, or while it is still at level 0; the callers take all
// three as having no hall.
ClanBuilding* FindHall() {
  CityManager* city = CityManager::Instance;
  auto* hall = city ? dynamic_cast<ClanBuilding*>(city->entities.FindBuilding(UniqueBuildingTypes::CLAN)) : nullptr;
  return hall && hall->GetLevel() > 0 ? hall : nullptr;
}
}  // namespace

// Gives the level as a fraction. The costs are totals, not steps, and have to rise from a first
// one above zero. With costs 10, 30 and 60, 5 orbs give 0.5, 10 give 1, 20 give 1 + 10/20 = 1.5,
// and 60 or more give 3.
float ClanBonusOffer::GetLevelCanBeCompletedWithOrbs(const std::vector<int>& costs, int orbs) {
  if (costs.empty()) return 0;
  if (orbs <= costs[0]) return float(orbs) / float(costs[0]);
  for (size_t i = 1; i < costs.size(); ++i)
    if (orbs < costs[i]) return float(i) + float(orbs - costs[i - 1]) / float(costs[i] - costs[i - 1]);
  return float(costs.size());
}

ClanBonusOffer ClanBonusOffer::Of(const ClanBuilding& hall, ResourceTypes orb) {
  ClanBonusOffer offer;
  std::vector<int> costs = BuildingSheet::Of(hall.GetOriginalPrefabName()).Column("orbsActivationCostByLevel");
  offer.held = Held(orb);
  offer.openLevels = hall.GetLevel();
  offer.most = hall.GetMaxOfferAllowed();
  offer.levels = GetLevelCanBeCompletedWithOrbs(costs, std::min(offer.held, offer.most));
  // Level() counts from 1 with 0 for none, while the hall's costs and the bonus values count from
  // 0. Level() 2 therefore reads index 1; at 0 no cost is set, and the value is that of the first
  // level.
  if (offer.Level() > 0) offer.cost = hall.GetActivationCost(offer.Level() - 1);
  offer.value = ClanBuilding::GetDonationBonusValue(orb, std::max(0, offer.Level() - 1));
  for (int i = 0; i < LEVELS; ++i) offer.values[size_t(i)] = ClanBuilding::GetDonationBonusValue(orb, i);
  ClanBuilding::Bonus running;
  // A donation can still be active with no time left, so the seconds decide. While one runs, its
  // own stored value replaces what the orbs held now would bring.
  if (ClanBuilding::IsDonationActive(orb, offer.secondsLeft, running) && offer.secondsLeft > 0)
    offer.value = running->cachedValue;
  if (auto* kind = ClanBuilding::SearchDonationParameters(orb)) offer.seconds = kind->bonusDurationInHours * 3600.0;
  return offer;
}

void ClanWindowOrbContentOrbsBonusBar::OnCreate() {
  activateButton->Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { OnClickActivate.Raise(orbsType); });
  deactivateButton->OnClickEvent.Add(this, [this](Object&) { OnClickDeactivate.Raise(orbsType); });
}

void ClanWindowOrbContentOrbsBonusBar::Initialize(ResourceTypes type, const ClanBonusOffer& offer, bool anotherRuns) {
  orbsType = type;
  const OrbLook& look = LookOf(type);
  bool runs = offer.secondsLeft > 0;
  orb->icon = look.icon;
  // Orbs beyond what one offer may take are not counted: 80 held with at most 50 allowed reads
  // 50/50.
  quantity->text = std::to_string(std::min(offer.held, offer.most)) + "/" + std::to_string(offer.most);
  bonusValue->text = "+" + Percent(offer.value);
  bonusValue->object->SetActive(runs);
  bonusName->text = Words::Key(look.nameKey);
  description->text = Words::Key(look.descKey);
  lasts->text = Hours(offer.seconds / 3600);
  levelSliders.Resize(ClanBonusOffer::LEVELS);
  for (int i = 0; i < ClanBonusOffer::LEVELS; ++i) {
    // Passed levels are those below the one that can be reached. With Level() at 3, the first two
    // are passed and hide their percentage, and the third and later open ones show theirs.
    bool isOpen = i < offer.openLevels, isPassed = i + 1 < offer.Level();
    Bar& slider = *levelSliders[i].object->Find("slider")->Get<Bar>();
    // Each slider takes its own part of the fraction: levels of 1.5 fill the first, half fill the
    // second and leave the third empty. A closed level is drawn full in stone, which is why the
    // glow asks for isOpen as well.
    slider.value = isOpen ? std::clamp(offer.levels - float(i), 0.0f, 1.0f) : 1;
    slider.fill = !isOpen ? "stone" : slider.value < 1 ? "next" : "saffron";
    levelSliders[i].object->Find("glow")->SetActive(isOpen && slider.value == 1);
    slider.text = isOpen ? "" : std::to_string(i + 1);  // the hall's level that opens it
    Text& percentage = *levelSliders[i].object->Find("percentageText")->Get<Text>();
    percentage.text = Percent(offer.values[size_t(i)]);
    percentage.alpha = isOpen && !isPassed ? 1 : 0;
  }
  running->object->SetActive(runs);
  activateButton->object->SetActive(!runs);
  activateButton->label =
      offer.Level() > 0 ? Words::Key("CLAN_BONUS_USE", {std::to_string(offer.cost)}) : Words::Key("CLAN_BONUS_TOO_FEW");
  activateButton->icon = offer.Level() > 0 ? look.icon : "";
  // anotherRuns is also true for this orb's own bonus, which makes no difference here, as the
  // button is hidden while that runs.
  activateButton->Get<VeltrinButton>()->SetInteractable(offer.Level() > 0 && !anotherRuns);
  WhyNot::Say(*activateButton, offer.Level() > 0 ? VeltrinLocalization::Get("CLAN_BONUS_ONE_AT_A_TIME") : "");
  if (runs) {
    // The lower bound of one second keeps the division valid if no duration was found for the orb.
    bonusReaminingValue->value = float(offer.secondsLeft / std::max(1.0, offer.seconds));
    bonusReaminingValue->text = Veltrin::TaskManaging::Task::GetSpecialFormatedTime(float(offer.secondsLeft));
  }
  Get<Surface>()->look = runs ? SurfaceLook::New : SurfaceLook::Card;
}

// The smaller of the free room and the most one request may ask for: 35 orbs held of 40 with a
// limit of 10 gives 5. It can fall below zero when more is held than fits, so callers test for
// less than 1.
int ClanWindowOrbContent::GetQuantityToAskToClan() {
  const ClanBuilding* hall = FindHall();
  return hall ? std::min(hall->GetMaxCapacity() - HeldOrbs(), ClanBuilding::GetCalculatedMaxRequestOrbs()) : 0;
}

void ClanWindowOrbContent::OnCreate() {
  ClanHelper::OnOrbsReceived.Add(this, [this](const OrbDonation&) {
    if (object->IsActive()) Show();
  });
}
// Times run.
void ClanWindowOrbContent::OnEnable() {
  Every(1, [this] { ShowBonuses(FindHall()); });
}

void ClanWindowOrbContent::Initialize(ClanWindow& window) {
  ClanWindowBaseContent::Initialize(window);
  storage = window.object->Find("storage")->Get<Text>();
  storageBar = window.object->Find("storageBar")->Get<Rect>();
  askClanButton = window.object->Find("askClanButton")->Get<VeltrinButton>();
  askClanButton->OnClickEvent.Add(this, &ClanWindowOrbContent::OnAskClanButtonClicked);
}

void ClanWindowOrbContent::Show() {
  ClanBuilding* hall = FindHall();
  ShowBonuses(hall);
  noHall->SetActive(!hall);
  mainWindow->object->Find("orbsFoot")->SetActive(hall);
  if (hall) ShowFoot(*hall);
}

void ClanWindowOrbContent::ShowBonuses(const ClanBuilding* hall) {
  bonusBars.Resize(hall ? int(std::size(ORBS)) : 0);
  bool someRuns = false;
  // A pass of its own, since each bar has to know whether any bonus runs, including those of bars
  // after it.
  for (const OrbLook& look : ORBS) someRuns |= hall && ClanBonusOffer::Of(*hall, look.orb).secondsLeft > 0;
  for (int i = 0; i < bonusBars.Count(); ++i) {
    ClanWindowOrbContentOrbsBonusBar& bar = bonusBars[i];
    // There are bars only with a hall, so hall is not null inside this loop.
    bar.Initialize(ORBS[i].orb, ClanBonusOffer::Of(*hall, ORBS[i].orb), someRuns);
    // Bars are kept between redraws. Without this check each redraw would add the handlers again,
    // and one press would be handled many times.
    if (bar.OnClickActivate.HasHandlers()) continue;
    bar.OnClickActivate.Add(this, &ClanWindowOrbContent::OnClickActivateBonus);
    bar.OnClickDeactivate.Add(this, &ClanWindowOrbContent::OnClickDeactivate);
  }
}

void ClanWindowOrbContent::ShowFoot(const ClanBuilding& hall) {
  int held = HeldOrbs(), capacity = hall.GetMaxCapacity();
  storage->text = std::to_string(held) + "/" + std::to_string(capacity);
  for (const OrbLook& look : ORBS) {
    // Dividing by the largest of the three keeps the shares together within the bar even when more
    // is held than fits: 30 of 120 held with room for 100 takes a quarter. The 1 prevents a
    // division by zero.
    float share = float(Held(look.orb)) / float(std::max({1, held, capacity}));
    storageBar->object->Find(look.share)->Get<Rect>()->size.x = storageBar->size.x * share;
    mainWindow->object->Find(look.count)->Get<Text>()->text = std::to_string(Held(look.orb));
  }
  askClanButton->SetInteractable(Clan::HasClan());
  WhyNot::Say(*askClanButton, Refusal{ClanRefusals::NO_CLAN}.Text());
}

void ClanWindowOrbContent::OnClickActivateBonus(ResourceTypes orb) {
  ClanBuilding* hall = FindHall();
  // Asked again at the press, because the bar shows the state of its last redraw. SomeBonusRuns
  // also removes bonuses that have run out before a new one is registered.
  if (!hall || SomeBonusRuns()) return;
  ClanBonusOffer bonus = ClanBonusOffer::Of(*hall, orb);
  if (bonus.Level() < 1) return;
  // The donation is registered under the same index, counted from 0, that its cost was read with.
  Offer{.cost = {{orb, bonus.cost}}}.Take("Clan Bonus",
                                          [&] { ClanBuilding::RegisterDonation(orb, bonus.Level() - 1); });
  Show();
}

void ClanWindowOrbContent::OnClickDeactivate(ResourceTypes orb) {
  double left = 0;
  ClanBuilding::Bonus bonus;
  if (!ClanBuilding::IsDonationActive(orb, left, bonus)) return;
  ClanBuilding::RemoveDonation(std::string(bonus->bonusId));
  SaveSoon();
  Show();
}

void ClanWindowOrbContent::OnAskClanButtonClicked(Object&) {
  if (GetQuantityToAskToClan() < 1) return ErrorMessageManager::Tell({"ERROR_ORB_STORAGE_FULL"});
  // The message may be finished after this page is gone, so the lambda holds a Ref and checks it
  // before sending.
  QevWindow::Of<InputMessageWindow>().Open([self = Ref(this)](bool isSent, const std::string& message) {
    if (isSent && self) self->SendClanOrbRequest(message);
  });
}

void ClanWindowOrbContent::SendClanOrbRequest(const std::string& message) {
  auto wait = [](int hours) { return Refusal{"CLAN_REQUEST_ORBS_ERROR", {std::to_string(hours)}}; };
  // A negative number means that there is nothing to wait for; 0 still counts as waiting.
  if (int hours = ClanHelper::GetHoursToNextRequest(); hours >= 0) return ErrorMessageManager::Tell(wait(hours));
  auto hear = [this, wait](bool works, const std::string& why) {
    // An answer whose text is a number gives the hours still to wait, told as at least 1. It is
    // read before works is looked at, so that the bare number is not passed on as a refusal's
    // text.
    if (int hours = 0; ReadNumber(why, hours)) return ErrorMessageManager::Tell(wait(std::max(1, hours)));
    ErrorMessageManager::ShowRefusal(works, why);
    if (!works) return;
    ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("CLAN_ASKED"));
    // Lasts until ShowFoot sets the button again; from then on the check of the hours at the top
    // of this method holds back a second request.
    askClanButton->SetInteractable(false);
    WhyNot::Say(*askClanButton, wait(ClanHelper::GetHoursToNextRequest()).Text());
  };
  ClanHelper::RequestOrbs(GetQuantityToAskToClan(), message, AwaitedAnswer::To(*askClanButton->object, hear));
}
