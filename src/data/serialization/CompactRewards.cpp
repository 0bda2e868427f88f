/*
 * Writes and reads reward bundles, tints, achievements and some smaller records, each pair of
 * functions agreeing on one order of bytes. Names go out as codes where possible, and small
 * numbers take fewer bytes, with a flag or a reserved value telling the reader which form follows.
 * A bundle nests: its flags, then its types, then the keys and rewards of each type, where the
 * type decides how a key is written. What the stream lacks, such as a bundle's id, a tint's type
 * or the season pass's creation date, is set anew on reading.
 */
#include "data/player/CurrentGame.h"
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"

// Rewards that wait, tints, achievements, the profile in short, daily rewards and the season pass.

namespace {
constexpr int HAS_CHEST = 128, GIFT = 64;
constexpr int SMALL = 128, MEDIUM = 64;  // quantities
constexpr int LEFT_OUT = 255, WHOLE_PATH = 255;

// Writer and reader both ask this to choose the form of a key, so the type must be known before
// its keys are read. Keys of these two types are item paths; others go through the reward key
// codes.
bool IsItem(const std::string& rewardType) {
  return rewardType == "EquipableReward" || rewardType == "ConsumableReward";
}

// Tries three forms, shortest first: one nonzero byte for a unique item; 0, a length and the codes
// of the path; or 0, 255 and the path as text. A list of codes must be shorter than 255, or its
// length would read as the mark for text.
void SerializeItemKey(ByteWriter& out, const std::string& path) {
  uint8_t unique = ByteCodes::GetUniqueItemLookupId(path);
  out.Byte(unique);
  if (unique) return;
  if (auto codes = CompactSave::GetItemByteCodes(path)) {
    out.Byte(int(codes->size()));
    return out.Bytes(*codes);
  }
  Log::Warning("Unable to write byte codes for: {0}", path);
  out.Byte(WHOLE_PATH);
  out.Text(path);
}

std::string DeserializeItemKey(ByteReader& in) {
  if (uint8_t unique = in.Byte()) return ByteCodes::GetItemPath(unique);
  int count = in.Byte();
  if (count == WHOLE_PATH) return in.Text();
  std::string codes;
  // The codes were written without a length of their own, so exactly count bytes are taken, in
  // order.
  for (; count > 0; --count) codes += char(in.Byte());
  return CompactSave::GetItemPath(codes);
}

void SerializeReward(ByteWriter& out, const std::string& type, const std::string& key, const RewardCollection& reward) {
  if (IsItem(type))
    SerializeItemKey(out, key);
  else
    out.Coded(key, &ByteCodes::GetByteCodeForRewardKey);
  // As unsigned, a negative quantity becomes a large one and takes the widest form: -1 turns into
  // 4294967295, which the reader's Int brings back as -1.
  uint32_t quantity = uint32_t(reward.quantity);
  // 100 sets SMALL and MEDIUM and takes one byte, 300 sets only MEDIUM and takes two, 70000 sets
  // neither and takes four. The low four bits are left for the rarity.
  out.Byte((quantity < 256 ? SMALL : 0) | (quantity < 65536 ? MEDIUM : 0) | (int(reward.rarity) & 15));
  if (quantity < 256)
    out.Byte(quantity);
  else if (quantity < 65536)
    out.UShort(quantity);
  else
    out.Put(quantity);
}

// Starts at the flags: the key stands before them in the stream, and the caller must have read it
// already.
std::shared_ptr<RewardCollection> DeserializeReward(ByteReader& in) {
  auto reward = std::make_shared<RewardCollection>();
  int flags = in.Byte();
  // A number above NONE is lowered to NONE, so that no value past it gets into the enum.
  reward->rarity = Rarity(std::min(flags & 15, int(Rarity::NONE)));
  // SMALL has to be tested first, since a small quantity carries both bits.
  reward->quantity = flags & SMALL ? in.Byte() : flags & MEDIUM ? in.UShort() : in.Int();
  return reward;
}
}  // namespace

void CompactSave::SerializeGift(ByteWriter& out, const SaveableRegistry& bundle) {
  out.Byte((bundle.chestPath.empty() ? 0 : HAS_CHEST) | (bundle.isAGift ? GIFT : 0));
  if (!bundle.chestPath.empty()) out.Coded(bundle.chestPath, &ByteCodes::GetByteCodeForChestPath);
  size_t typesLeft = out.Count(bundle.saveableRewards.size());
  for (auto& [type, rewards] : bundle.saveableRewards) {
    if (typesLeft-- == 0) return;
    // Empty groups, and types whose code is 255, shrink to this single byte. They still use up one
    // of the counted types, so the reader must count them too.
    uint8_t code = rewards.empty() ? LEFT_OUT : ByteCodes::GetByteCodeForRewardType(type);
    out.Byte(code);
    if (code == LEFT_OUT) continue;
    size_t left = out.Count(rewards.size());
    for (auto& [key, reward] : rewards) {
      // Leaves only this type; the next one still has to be written.
      if (left-- == 0) break;
      SerializeReward(out, type, key, *reward);
    }
  }
}

std::shared_ptr<SaveableRegistry> CompactSave::DeserializeGift(ByteReader& in) {
  auto bundle = std::make_shared<SaveableRegistry>();
  int flags = in.Byte();
  // The id is not in the stream, so reading the same text twice gives bundles with different ids.
  bundle->id = NewGuid();
  bundle->isAGift = flags & GIFT;
  if (flags & HAS_CHEST) bundle->chestPath = in.Coded(&ByteCodes::GetChestPathForByteCode, true);
  for (int types = in.Byte(); types > 0; --types) {
    int code = in.Byte();
    if (code == LEFT_OUT) continue;
    std::string type = ByteCodes::GetRewardTypeForByteCode(uint8_t(code));
    OrderedMap<std::string, std::shared_ptr<RewardCollection>> rewards;
    for (int left = in.Byte(); left > 0; --left) {
      std::string key = IsItem(type) ? DeserializeItemKey(in) : in.Coded(&ByteCodes::GetRewardKeyForByteCode);
      auto reward = DeserializeReward(in);
      // Key and reward are both read by now, so leaving out an unknown or repeated key does not
      // shift what follows.
      if (!key.empty() && !rewards.contains(key)) rewards[key] = reward;
    }
    // Rewards of a type that has no name here were read into a local map and are dropped with it.
    // Of two groups of the same type the first stays.
    if (!type.empty() && !bundle->saveableRewards.contains(type)) bundle->saveableRewards[type] = std::move(rewards);
  }
  return bundle;
}

namespace {
using Bundles = std::vector<std::shared_ptr<SaveableRegistry>>;

void SerializeRewardList(ByteWriter& out, const Bundles& bundles) {
  size_t count = out.Count(bundles.size(), CompactSave::MAX_PENDING_REWARDS_SNAPSHOT);
  // Starts late enough to keep the end of the list: of 30 bundles, 25 are written, from index 5 to
  // 29.
  for (size_t i = bundles.size() - count; i < bundles.size(); ++i) CompactSave::SerializeGift(out, *bundles[i]);
}

Bundles DeserializeRewardList(ByteReader& in) {
  // Makes that many null pointers, each of which the loop replaces with a bundle.
  Bundles bundles(in.Byte());
  for (auto& bundle : bundles) bundle = CompactSave::DeserializeGift(in);
  return bundles;
}
}  // namespace

void CompactSave::SerializePendingRewards(ByteWriter& out, const GameData& game) {
  SerializeRewardList(out, game.pendingRewards);
  SerializeRewardList(out, game.pendingRewardsFromGifts);
}

void CompactSave::DeserializePendingRewards(ByteReader& in, GameData& game) {
  game.pendingRewards = DeserializeRewardList(in);
  game.pendingRewardsFromGifts = DeserializeRewardList(in);
}

void CompactSave::SerializeCustomization(ByteWriter& out, const GameData& game) {
  size_t count = out.Count(game.inventoryOfTints.size());
  for (size_t i = 0; i < count; ++i) {
    const TintInventoryItem& tint = game.inventoryOfTints[i];
    out.Coded(tint.key, &ByteCodes::GetByteCodeForTint);
    // 255 itself counts as large, because that byte announces an Int: 254 uses take one byte, 255
    // uses take the mark and the Int.
    bool isSmall = tint.uses >= 0 && tint.uses < 255;
    out.Byte(isSmall ? tint.uses : 255);
    if (!isSmall) out.Int(tint.uses);
  }
}

void CompactSave::DeserializeCustomization(ByteReader& in, GameData& game) {
  game.inventoryOfTints.clear();
  for (int left = in.Byte(); left > 0; --left) {
    std::string key = in.Coded(&ByteCodes::GetTintForByteCode);
    int uses = in.Byte();
    // The type of a tint is not written, so each comes back as Basic. Repeated keys are kept as
    // separate entries, unlike in the maps of this section's neighbours.
    game.inventoryOfTints.push_back({key, uses == 255 ? in.Int() : uses, TintType::Basic});
  }
}

void CompactSave::SerializeAchievements(ByteWriter& out, const GameData& game) {
  const AchievementsDataModel& data = game.achievementsData;
  size_t left = out.Count(data.achievements.size());
  for (auto& [id, achievement] : data.achievements) {
    if (left-- == 0) break;
    out.Coded(id, &ByteCodes::GetByteCodeForAchievement);
    out.Float(achievement.currentValue);
    out.Int(achievement.lockedLevel);
    out.Int(achievement.timesAssigned);
    out.Int(achievement.retroActiveLevels);
  }
  // Set afresh, because a break above leaves the counter wrapped around below zero.
  left = out.Count(data.pendingRewards.size());
  for (auto& [id, level] : data.pendingRewards) {
    if (left-- == 0) break;
    out.Coded(id, &ByteCodes::GetByteCodeForAchievement);
    out.Int(level);
  }
  // An absent list and an empty one are both written as a count of 0; the reader makes an empty
  // list of either.
  auto assigned = data.assignedAchievements.value_or(std::vector<std::string>());
  size_t count = out.Count(assigned.size());
  for (size_t i = 0; i < count; ++i) out.Coded(assigned[i], &ByteCodes::GetByteCodeForAchievement);
}

void CompactSave::DeserializeAchievements(ByteReader& in, GameData& game) {
  // Filled apart from the game and moved in at the end, so nothing of the former achievements is
  // mixed with those read.
  AchievementsDataModel data;
  for (int left = in.Byte(); left > 0; --left) {
    std::string id = in.Coded(&ByteCodes::GetAchievementForByteCode);
    AchievementsDataModel::AchievementData achievement;
    achievement.currentValue = in.Float();
    achievement.lockedLevel = in.Int();
    achievement.timesAssigned = in.Int();
    achievement.retroActiveLevels = in.Int();
    if (!data.achievements.contains(id)) data.achievements[id] = achievement;
  }
  for (int left = in.Byte(); left > 0; --left) {
    std::string id = in.Coded(&ByteCodes::GetAchievementForByteCode);
    int level = in.Int();
    if (!data.pendingRewards.contains(id)) data.pendingRewards[id] = level;
  }
  data.assignedAchievements.emplace(in.Byte());
  for (std::string& id : *data.assignedAchievements) id = in.Coded(&ByteCodes::GetAchievementForByteCode);
  game.achievementsData = std::move(data);
}

void CompactSave::SerializeExtraData(ByteWriter& out, const GameData& game) {
  out.Bool(game.m_extraData.has_value());
  if (!game.m_extraData) return;
  const GameData::ExtraData& extra = *game.m_extraData;
  out.Text(extra.cityName);
  out.Byte(extra.cityLevel);
  // The order in these braces is the order in the stream, and the reader's list of pointers must
  // match it.
  for (int number : {extra.fame, extra.prestige, extra.power, extra.xp}) out.Int(number);
}

void CompactSave::DeserializeExtraData(ByteReader& in, GameData& game) {
  // Cleared before the flag is read, so a text without extra data removes what the game had.
  game.m_extraData.reset();
  if (!in.Bool()) return;
  GameData::ExtraData& extra = game.m_extraData.emplace(GameData::ExtraData());
  extra.cityName = in.Text();
  extra.cityLevel = in.Byte();
  for (int* number : {&extra.fame, &extra.prestige, &extra.power, &extra.xp}) *number = in.Int();
}

void CompactSave::SerializeDailyRewardsInfo(ByteWriter& out, const GameData& game) {
  out.Date(game.lastDailyCollectDay);
  out.Int(game.lastDailyCollectIndex);
  out.Int(game.dailyConsecutiveDaysAccumulated);
}

void CompactSave::DeserializeDailyRewardsInfo(ByteReader& in, GameData& game) {
  game.lastDailyCollectDay = in.Date();
  game.lastDailyCollectIndex = in.Int();
  game.dailyConsecutiveDaysAccumulated = in.Int();
}

namespace {
void SerializeFlags(ByteWriter& out, const std::vector<Flag>& flags) {
  size_t count = out.Count(flags.size());
  for (size_t i = 0; i < count; ++i) out.Bool(flags[i]);
}
std::vector<Flag> DeserializeFlags(ByteReader& in) {
  std::vector<Flag> flags(in.Byte());
  for (Flag& flag : flags) flag = in.Bool();
  return flags;
}
}  // namespace

void CompactSave::SerializeSeasonPass(ByteWriter& out, const GameData& game) {
  const SeasonPassData& pass = game.m_seasonPassData;
  out.Byte(int(pass.m_seasonPassId));
  out.Byte(pass.m_stage);
  out.Bool(pass.m_purchased);
  out.Int(pass.m_score);
  SerializeFlags(out, pass.m_regularRewardsClaimed);
  SerializeFlags(out, pass.m_premiumRewardsClaimed);
}

void CompactSave::DeserializeSeasonPass(ByteReader& in, GameData& game) {
  SeasonPassIds season = SeasonPassIds(in.SByte());  // 255 is none
  // A cast accepts any number, so the range is checked by hand. The exception ends in
  // CompactSave::Deserialize, which then refuses the whole text.
  if (season < SeasonPassIds::None || season > SeasonPassIds::BattlePass10)
    throw std::runtime_error("there is no such season");
  SeasonPassData pass(season, 0, CurrentGame::ServerTime());
  if (season == SeasonPassIds::None) pass.m_creationDate = {};
  pass.m_stage = in.Byte();
  pass.m_purchased = in.Bool();
  // An empty std::function throws when called, hence the test. The score is read in either case,
  // as the claimed flags come after it.
  int score = in.Int(), total = totalScoreOf ? totalScoreOf(season) : 0;
  if (total > 0)
    pass.IncreaseScore(score, total);
  else
    pass.m_score = std::max(0, score);
  pass.m_regularRewardsClaimed = DeserializeFlags(in);
  pass.m_premiumRewardsClaimed = DeserializeFlags(in);
  game.m_seasonPassData = std::move(pass);
}
