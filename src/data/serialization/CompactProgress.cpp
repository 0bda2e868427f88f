/*
 * Packs parts of a game into a byte stream and reads them back, through pairs of functions that
 * must touch the same fields in the same order, since nothing in the stream names a field. A
 * list's count goes ahead of its entries, and a writer stops at what Count returned, so that the
 * reader finds just as many. Spare bits of a leading byte say which optional parts follow. An
 * entry's bytes are consumed even when the entry is then dropped, which keeps the next one in
 * step.
 */
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"

// The campaign's stars and chests, unlocked kinds of gladiators, purchases and offers.

namespace {
using PathProgress = GameProgress::CampaignProgress::PathProgress;
constexpr int HAS_CHESTS = 128;

// The stream holds only numbers, so the reader rebuilds ids here: path 3 and number 7 give
// Campaign_DEFAULT-3_7. The number must stay behind the last underscore, where LastNumber looks
// for it.
std::string MissionId(int path, int number) {
  return "Campaign_DEFAULT-" + std::to_string(path) + "_" + std::to_string(number);
}

// With '_', Campaign_DEFAULT-3_12 gives 12. Where the character is missing, rfind gives npos and
// adding 1 wraps to 0, so the whole text is tried as a number.
std::optional<int> LastNumber(const std::string& text, char before) {
  int number = 0;
  return ReadNumber(std::string_view(text).substr(text.rfind(before) + 1), number) ? std::optional(number)
                                                                                   : std::nullopt;
}

void SerializePath(ByteWriter& out, const std::string& name, const PathProgress& path) {
  auto number = LastNumber(name, ' ');
  static const PathProgress none;
  // A path whose name yields no number still takes its place, as a head of 0 without chests or
  // missions, because the count of paths is already written.
  const PathProgress& kept = number ? path : none;
  std::vector<int> chests, stars;
  for (const std::string& id : kept.claimedMissionChests)
    if (auto chest = LastNumber(id, '_')) chests.push_back(*chest);
  // Mission ids are not written: a result's place in this list becomes its mission number when
  // read.
  for (auto& [mission, result] : kept.missionsData) stars.push_back(result.stars);
  // Cut before the count is written, so that the count and the packed bytes below rest on the same
  // size.
  stars.resize(std::min<size_t>(stars.size(), 255));
  // Bits 0 to 6 hold the path's number and bit 7 says that a chest list follows: path 3 with
  // chests gives 3 + 128 = 131.
  out.Byte((number.value_or(0) & 127) + (chests.empty() ? 0 : HAS_CHESTS));
  out.Count(stars.size());
  if (!chests.empty()) {
    size_t count = out.Count(chests.size());
    for (size_t i = 0; i < count; ++i) out.Byte(chests[i]);
  }
  for (size_t i = 0; i < stars.size(); i += 4) {
    int four = 0;
    // Two bits for each mission, the first one lowest: stars 3, 2, 1, 0 give 3 + 8 + 16 + 0 = 27.
    // Six missions take two bytes.
    for (size_t j = i; j < std::min(i + 4, stars.size()); ++j) four |= (stars[j] & 3) << 2 * (j - i);
    out.Byte(four);
  }
}

void DeserializePath(ByteReader& in, GameData& game) {
  // Declarators are evaluated from left to right, so the head is read before the mission count.
  int head = in.Byte(), missions = in.Byte(), number = head & 127;
  std::vector<int> chests(head & HAS_CHESTS ? in.Byte() : 0);
  for (int& chest : chests) chest = in.Byte();
  std::string path = "Path " + std::to_string(number);
  game.UnlockCampaignPathIfNeeded(GameData::CAMPAIGN_KEY, path);
  for (int i = 0, four = 0; i < missions; ++i) {
    if (i % 4 == 0) four = in.Byte();
    auto* result = game.progress.CreateOrGetCampaignResult(GameData::CAMPAIGN_KEY, path, MissionId(number, i));
    // From a byte of 27, mission 1 gets 27 >> 2 & 3 = 2. Stars that are already there and not 0
    // are kept.
    if (result && result->stars == 0) result->stars = four >> 2 * (i % 4) & 3;
  }
  // Chests come before the stars in the stream, but are claimed only after the loop above has
  // asked for the result of each mission.
  for (int chest : chests) game.CampaignProgressClaimChest(GameData::CAMPAIGN_KEY, path, MissionId(number, chest));
}
}  // namespace

void CompactSave::SerializeProgress(ByteWriter& out, const GameData& game) {
  auto campaign = game.progress.campaignProgress.find(GameData::CAMPAIGN_KEY);
  // A missing campaign is written as zero paths, which the reader can't tell from an empty one.
  if (campaign == game.progress.campaignProgress.end()) return out.Byte(0);
  size_t left = out.Count(campaign->second.pathProgress.size());
  for (auto& [name, path] : campaign->second.pathProgress)
    if (left-- > 0)
      SerializePath(out, name, path);
    else
      return;
}

void CompactSave::DeserializeProgress(ByteReader& in, GameData& game) {
  // The index creates the campaign if there is none. Old paths have to go, because DeserializePath
  // fills in only stars that are 0.
  game.progress.campaignProgress[GameData::CAMPAIGN_KEY].pathProgress.clear();
  for (int left = in.Byte(); left > 0; --left) DeserializePath(in, game);
}

namespace {
void SerializeGroups(ByteWriter& out, const std::vector<int>& groups, size_t count) {
  for (size_t i = 0; i < count; ++i) out.Byte(groups[i]);
}
std::vector<int> DeserializeGroups(ByteReader& in, int count) {
  std::vector<int> groups(static_cast<size_t>(count));
  for (int& group : groups) group = in.Byte();
  return groups;
}
// Shares a byte with the count of unlockedFighters, which is why that count stops at 127: five
// fighters and a second list give 5 + 128 = 133.
constexpr int BY_IN_APP = 128;
}  // namespace

void CompactSave::SerializeUnlockedFighters(ByteWriter& out, const GameData& game) {
  size_t count = std::min<size_t>(game.unlockedFighters.size(), 127);
  bool hasBought = !game.unlockedFightersByInApp.empty();
  out.Byte(int(count) + (hasBought ? BY_IN_APP : 0));
  SerializeGroups(out, game.unlockedFighters, count);
  // The argument is evaluated before SerializeGroups runs, so the count lands ahead of the groups.
  if (hasBought) SerializeGroups(out, game.unlockedFightersByInApp, out.Count(game.unlockedFightersByInApp.size()));
  SerializeGroups(out, game.unlockedGladiatorsByInApp, out.Count(game.unlockedGladiatorsByInApp.size()));
}

void CompactSave::DeserializeUnlockedFighters(ByteReader& in, GameData& game) {
  int head = in.Byte();
  game.unlockedFighters = DeserializeGroups(in, head & 127);
  // Without the bit, the list that the game already holds stays; the list below is replaced even
  // by an empty one.
  if (head & BY_IN_APP) game.unlockedFightersByInApp = DeserializeGroups(in, in.Byte());
  game.unlockedGladiatorsByInApp = DeserializeGroups(in, in.Byte());
}

void CompactSave::SerializePurchases(ByteWriter& out, const GameData& game) {
  size_t left = out.Count(game.purchases.size());
  for (auto& [key, count] : game.purchases) {
    if (left-- == 0) return;
    // 255 means that the key follows as text. Any other code must lie below 127, as 128 is added
    // for a wide count and 127 + 128 would read as 255.
    uint8_t code = ByteCodes::GetByteCodeForPurchase(key);
    bool isSmall = count >= 0 && count < 256;
    out.Byte(code == 255 || isSmall ? code : code + 128);
    if (code == 255) out.Text(key);
    code != 255 && isSmall ? out.Byte(count) : out.Int(count);
  }
}

void CompactSave::DeserializePurchases(ByteReader& in, GameData& game) {
  game.purchases.clear();
  for (int left = in.Byte(); left > 0; --left) {
    int code = in.Byte();
    std::string key = code == 255 ? in.Text() : ByteCodes::GetPurchaseForByteCode(code & 127);
    // A count of 300 under code 5 was written as 133 and an Int. Code 255 has the upper bit too,
    // so a key in text has an Int as well.
    int count = code & 128 ? in.Int() : in.Byte();
    // Checked only after the count is read; of two equal keys the first wins.
    if (!key.empty() && !game.purchases.contains(key)) game.purchases[key] = count;
  }
}

void CompactSave::SerializeGrantedTransactions(ByteWriter& out, const GameData& game) {
  size_t count = out.Count(game.grantedTransactions.size());
  for (size_t i = 0; i < count; ++i) out.Text(game.grantedTransactions[i]);
}

void CompactSave::DeserializeGrantedTransactions(ByteReader& in, GameData& game) {
  game.grantedTransactions.assign(in.Byte(), "");
  for (std::string& transaction : game.grantedTransactions) transaction = in.Text();
}

namespace {
void SerializeGameOffer(ByteWriter& out, const GameOfferProperties& offer) {
  const std::string* products[]{&offer.inApp1Id, &offer.inApp2Id, &offer.inApp3Id};
  int flags = offer.allowMultiplePurchases | offer.showDuration << 1;
  // Bits 2 to 4 tell which products follow: the first and the third give 4 + 16 = 20.
  for (int i = 0; i < 3; ++i) flags |= !products[i]->empty() << (i + 2);
  out.Byte(flags);
  out.Date(offer.expireDate);
  for (const std::string* product : products)
    if (!product->empty()) out.Coded(*product, &ByteCodes::GetByteCodeForPurchaseID);
}

std::shared_ptr<GameOfferProperties> DeserializeGameOffer(ByteReader& in) {
  auto offer = std::make_shared<GameOfferProperties>();
  int flags = in.Byte();
  offer->allowMultiplePurchases = flags & 1;
  offer->showDuration = flags & 2;
  offer->expireDate = in.Date();
  // Not in the stream but derived from the date, so the date must be read first.
  offer->consumeId = "ID_" + offer->expireDate.Format(GameData::TIME_FORMAT);
  std::string* products[]{&offer->inApp1Id, &offer->inApp2Id, &offer->inApp3Id};
  for (int i = 0; i < 3; ++i)
    if (flags & 4 << i) *products[i] = in.Coded(&ByteCodes::GetPurchaseIDForByteCode);
  return offer;
}

// The marks beside the offers, from bit 2 on.
template <class Game>
auto Marks(Game& game) {
  // Writer and reader both walk this list, so its order is the order of the bits. Six marks from
  // bit 2 on fill the byte up to bit 7, which leaves no room for a seventh.
  return std::array{&game.isSpecialOfferSet,        &game.isStarterPackSet, &game.isStarterPackConsumed,
                    &game.isClaimedAttributionGift, &game.isSubscribed,     &game.isOrbsRequestActive};
}
}  // namespace

void CompactSave::SerializeSpecialOffers(ByteWriter& out, const GameData& game) {
  out.Int(game.hardCoinsSavings);
  // The reader expects an offer for each of bits 0 and 1, so these two calls must agree with the
  // pointers tested below.
  int flags = game.ThereIsASpecialOffer() | game.ThereIsAStaterPack() << 1, bit = 2;
  for (const bool* mark : Marks(game)) flags |= *mark << bit++;
  out.Byte(flags);
  if (game.specialOfferProperties) SerializeGameOffer(out, *game.specialOfferProperties);
  if (game.starterPackProperties) SerializeGameOffer(out, *game.starterPackProperties);
}

void CompactSave::DeserializeSpecialOffers(ByteReader& in, GameData& game) {
  game.hardCoinsSavings = in.Int();
  int flags = in.Byte(), bit = 2;
  for (bool* mark : Marks(game)) *mark = flags >> bit++ & 1;
  game.specialOfferProperties = flags & 1 ? DeserializeGameOffer(in) : nullptr;
  game.starterPackProperties = flags & 2 ? DeserializeGameOffer(in) : nullptr;
}
