// Hasty hands at the whole game: see README.md beside this file.
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <iostream>
#include <set>

#include "Family.h"
#include "HastyFight.h"
#include "Lives.h"
#include "Newcomer.h"
#include "data/shop/Campaign.h"
#include "data/shop/GameOfferContent.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/json.h"
#include "rules/shop/ShopOffersManager.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/TitleRequests.h"
#include "support/grown_city.h"
#include "tutorials/TutorialConsumableStage.h"
#include "windows/common/QevWindow.h"

namespace {
namespace fs = std::filesystem;
struct City {
  int level = 0;              // 0: a new player
  const char* has = nullptr;  // besides what all cities have
};
// MakeCity and TrialOf compare these by address, not by their letters. CITIES must therefore point
// at these very arrays; the same words written out again might not match.
constexpr char WAR[] = "war", OFFERS[] = "offers of all looks", LESSONS[] = "lessons";
constexpr City CITIES[] = {{8}, {15, OFFERS}, {3, LESSONS}, {25},
                           {},  {15, WAR},    {15, LESSONS}};  // by turns, a seed each
constexpr double LONGEST_REDUCTION = 90, OF_A_FAMILY = 300;    // seconds

struct Wish {
  std::string mode;  // "fights", "family" or "newcomer"
  uint32_t seed = 1;
  double seconds = 120;
  std::string steps;  // a file with steps to do again
  std::string city;   // a folder with somebody's save; else a city of the seed's
};

// None when something is wrong.
std::optional<Wish> Read(int count, char** words) {
  Wish wish;
  for (const char* mode : {"fights", "family", "newcomer"})
    if (count > 1 && std::string_view(words[1]) == mode) wish.mode = mode;
  // Options come in pairs of name and value, from the first word on if no mode was named, else
  // from the second. An empty mode is valid and stands for lives in the whole game.
  for (int i = wish.mode.empty() ? 1 : 2; i < count; i += 2) {
    std::string name = words[i];
    // A name without its value.
    if (i + 1 == count) return {};
    if (name == "--seed")
      wish.seed = uint32_t(std::strtoul(words[i + 1], nullptr, 10));
    else if (name == "--seconds")
      wish.seconds = std::strtod(words[i + 1], nullptr);
    else if (name == "--play")
      wish.steps = words[i + 1];
    else if (name == "--city")
      wish.city = words[i + 1];
    else
      return {};
  }
  return wish;
}

// The staff sells all that stands on the server's list of offers.
void SellAllOffers(const std::string& city) {
  using enum GameOffersWindowLayout;
  // Works directly on the city's own database: it reads the campaigns that are there, adds one
  // with a rule for each offer, and writes the list back whole. Sending only the new campaign
  // would drop the others.
  BackendServer server(city + "/backend.db");
  std::string staff = server.Serve("", "LoginWithCustomID", ToJson(LoginWithCustomID{"staff"})).signedInAs;
  server.Employ(staff);
  std::vector<GameOfferContent> contents;
  CampaignCollection all;
  GetTitleData::Answer lists;
  FromJson(server.Serve(staff, "GetTitleData", ToJson(GetTitleData{{"shopOffers", "Campaigns"}})).answer, lists);
  FromJson(lists.data["shopOffers"], contents);
  FromJson(lists.data["Campaigns"], all);
  std::vector<ShopOfferRule> offers;
  for (const GameOfferContent& content : contents) {
    ShopOfferRule rule{.id = content.id, .products = {"specialOfferAfterPack1"}, .hours = 2, .offer = content.id};
    if (content.HasThree())
      rule.products = {"specialOfferAfterPack1", "specialOfferAfterPack2", "specialOfferAfterPack3"};
    // Comes after the choice between one and three products, so this layout wins over both.
    if (content.windowLayout == UNLOCKCLASS) rule.products = {"UnlockNewClass"};
    rule.pauseDays = 0;
    offers.push_back(rule);
  }
  Campaign campaign = Campaign::Make(DateTime(Fate().now, DateKind::Utc));
  campaign.m_type = CampaignTypes::Offer;
  campaign.m_isRunning = true;
  campaign.m_groups = {{.m_name = "All", .m_chance = 1, .m_contentJson = ToJson(offers)}};
  all.m_campaigns.push_back(campaign);
  server.Serve(staff, "SetTitleData", ToJson(SetTitleData{"Campaigns", ToJson(all)}));
}

// Made anew in each run, so that it is always one of today's game.
std::string MakeCity(const City& wanted, const std::string& folder) {
  std::string city = folder + "/city " + std::to_string(wanted.level) + " " + (wanted.has ? wanted.has : "");
  if (wanted.level == 0) return "";
  // Seeds that want the same kind of city share one, such as "city 15 war". Since main empties the
  // folder first, it can only stem from this run.
  if (fs::exists(city)) return city;
  // Made in a child because the clock, the silenced log and whatever else the making changes are
  // then gone with it. The trials that follow start from an untouched process.
  pid_t child = fork();
  if (child == 0) {
    Log::Silence silence;
    bool isAtWar = wanted.has == WAR;
    if (isAtWar)  // the fights go on when he begins
      DeviceClock::Set(DateTime(Fate().now, DateKind::Utc) - TimeSpan::Days(DAYS_TO_WAR) - TimeSpan::Hours(1));
    bool isMade = MakeGrownCity(wanted.level, city, isAtWar);
    if (isMade && wanted.has == OFFERS) SellAllOffers(city);
    // Leaves without the parent's exit handlers and without writing out buffered text that was
    // copied in the fork.
    _exit(isMade ? 0 : 1);
  }
  // Begins as a failure: if there was no child to wait for, the status stays 1 and the error below
  // is thrown.
  int status = 1;
  waitpid(child, &status, 0);
  if (status != 0) throw std::runtime_error("no city of level " + std::to_string(wanted.level) + " could be made");
  return city;
}

std::unique_ptr<Trial> TrialOf(uint32_t seed, const Wish& wish, const std::string& folder) {
  if (wish.mode == "fights") return std::make_unique<HastyFight>(seed, folder + "/fight");
  if (wish.mode == "family") return std::make_unique<Family>(seed, folder + "/family");
  using enum Lives::Whose;
  // Each life has a folder of its own, so that TellUnseen can gather what all of them have seen.
  // Fights and families use one folder again and again.
  std::string run = folder + "/run-" + std::to_string(seed);
  if (wish.mode == "newcomer") return std::make_unique<Lives>("", run, Newcomer, seed);
  if (!wish.city.empty()) return std::make_unique<Lives>(wish.city, run, Experienced, seed);
  // Seed 1 gets the city of level 8, seed 5 a new player, and seed 8 begins the round again.
  const City& wanted = CITIES[(seed - 1) % std::size(CITIES)];
  // A new player has no city: MakeCity gives an empty path for level 0, just as the newcomer mode
  // passes one.
  bool isTaught = wanted.level == 0 || wanted.has == LESSONS;
  return std::make_unique<Lives>(MakeCity(wanted, folder), run, isTaught ? Taught : Experienced, seed);
}

// What he never met in any of his lives: where he may have to be shown the way.
void TellUnseen(const std::string& folder, bool tellsWindows) {
  // Folders without such a list, as those of the made cities, add nothing, because a file that
  // can't be opened reads as no steps.
  std::set<std::string> seen;
  for (auto& run : fs::directory_iterator(folder))
    for (const std::string& name : Trial::ReadSteps(run.path().string() + "/seen")) seen.insert(name);
  Log::Silence silence;
  std::cout << "Never seen:";
  auto tell = [&](const std::string& name) { seen.contains(name) || std::cout << " " << name; };
  if (tellsWindows)
    for (auto& file : fs::directory_iterator(fs::path(Assets::Root()) / "layouts")) {
      // Many layouts are mere parts; only those with a window at their root are asked for.
      Object* layout = Assets::Template("layouts/" + file.path().stem().string());
      if (layout && layout->Get<QevWindow>()) tell(layout->name);
    }
  for (auto* lesson : TutorialConsumableStage::All()) tell(fs::path(lesson->path).filename());
  std::cout << std::endl;
}

// What lives beside the newcomer's own have met.
void TellFound(const std::string& folder, Steps& faults) {
  // Kept between calls, so each line is told once although the whole file is read every time. This
  // relies on the file only growing at its end.
  static size_t told = 0;
  const Steps all = Trial::ReadSteps(Newcomer::FoundIn(folder));
  for (; told < all.size(); ++told) {
    // Indented lines are printed as well but are not counted as faults of their own.
    if (!all[told].starts_with(' ')) faults.push_back(all[told]);
    std::cout << "  " << all[told] << "\n";
  }
}

void Tell(const Steps& steps) {
  for (const std::string& step : steps) std::cout << "    " << step << "\n";
  std::cout << std::flush;
}
}  // namespace

// Ends with 2 when the words can't be understood, 1 when a fault was found and 0 otherwise,
// whether it plays by chance or repeats given steps.
int main(int count, char** words) {
  std::optional<Wish> wish = Read(count, words);
  // A seed that is no number is read as 0 and so ends here too.
  if (!wish || wish->seed == 0) {
    std::cerr << "carvalon_hasty [fights|family|newcomer] [--seed N] [--seconds N] [--play FILE] [--city FOLDER]\n";
    return 2;
  }
  const std::string folder = fs::absolute("build/hasty/" + std::to_string(wish->seed));
  // Otherwise MakeCity would take cities of an earlier run for today's, and TellUnseen would count
  // what was seen back then.
  fs::remove_all(folder);
  if (!wish->steps.empty()) {
    std::string fault = TrialOf(wish->seed, *wish, folder)->PlayAgain(Trial::ReadSteps(wish->steps));
    std::cout << (fault.empty() ? "Nothing went wrong." : fault) << std::endl;
    return !fault.empty();
  }
  auto begin = std::chrono::steady_clock::now();
  // In the other modes the end stays at its far maximum, so SecondsLeft never runs out there and
  // every new fault is reduced.
  if (wish->mode == "newcomer") Trial::ends = begin + std::chrono::milliseconds(int64_t(wish->seconds * 1000));
  auto spent = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count(); };
  size_t done = 0;
  Steps faults;
  // Time is looked at between trials only; one that has begun, and its reduction, may run past the
  // limit.
  for (uint32_t seed = wish->seed; spent() < wish->seconds; ++seed) {
    auto trial = TrialOf(seed, *wish, folder);
    std::string fault = trial->Play();
    Steps all = trial->Done();
    done += all.size();
    if (wish->mode == "newcomer") TellFound(folder, faults);
    std::cout << "seed " << seed << ": " << all.size() << " steps, " << done << " in all, " << int(spent()) << " s"
              << std::endl;
    if (fault.empty()) continue;
    std::cout << "  " << fault << std::endl;
    // Asked before the fault joins the list, or it would always find itself. What TellFound has
    // just added counts as known too.
    const bool isKnown = std::ranges::any_of(faults, [&](auto& other) { return Trial::AreAlike(fault, other); });
    faults.push_back(fault);
    // Reducing takes many replays, so it is spent on the first fault of a kind and only while time
    // is left. A repeated one still makes the run fail.
    if (isKnown || Trial::SecondsLeft() < 0) continue;
    Steps few = trial->Reduce(all, fault, wish->mode == "family" ? OF_A_FAMILY : LONGEST_REDUCTION);
    // Reduce may give back the list it was given without ever having played it whole, so one last
    // replay shows whether these steps are enough.
    bool comesAgain = Trial::AreAlike(trial->PlayAgain(few), fault);
    std::cout << (comesAgain ? "  comes again with:" : "  does not come again; last tried:") << std::endl;
    Tell(few);
  }
  if (wish->mode.empty() || wish->mode == "newcomer") TellUnseen(folder, wish->mode.empty());
  return !faults.empty();
}
