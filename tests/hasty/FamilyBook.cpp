#include "FamilyBook.h"

#include <filesystem>
#include <thread>

#include "data/player/GameData.h"
#include "data/serialization/QevSerializator.h"
#include "engine/files/database.h"
#include "online/PackedSave.h"

namespace {
constexpr char ANYBODY[] = "anybody";

std::set<std::string> Without(const std::set<std::string>& all, const std::set<std::string>& others) {
  std::set<std::string> rest;
  std::ranges::set_difference(all, others, std::inserter(rest, rest.end()));
  return rest;
}

bool IsEarned(const std::string& deed) { return isdigit(deed[0]); }  // not bought
}  // namespace

const FamilyBook::Deeds& FamilyBook::OnServer(const std::string& player) const {
  static const Deeds none;
  auto city = cities_.find(player);
  return city == cities_.end() ? none : city->second;
}

bool FamilyBook::HasMore(const DeviceView& device) const {
  return !Without(OnServer(device.guest), device.Deeds()).empty();
}

void FamilyBook::Choose(const DeviceView& device, bool takesOther) {
  // Another device has given his account to that city. This one is still signing in, and can't tell the server more.
  if (device.asks == DeviceView::ACCOUNT && takesOther && !device.isOnline) return Lose(device);
  if (device.asks != DeviceView::CITY) return;
  const Deeds here = device.Deeds(), there = OnServer(device.guest);
  givenUp_.merge(takesOther ? Without(here, there) : Without(there, here));
  if (!takesOther && device.player != device.guest)
    for (const std::string& deed : here) owners_[deed] = ANYBODY;
}

void FamilyBook::Lose(const DeviceView& device) { givenUp_.merge(Without(device.Deeds(), OnServer(device.player))); }

std::string FamilyBook::Check(const DeviceView& before, const DeviceView& now) const {
  if (!before.hasCity || !now.hasCity) return "";
  for (const std::string& deed : Without(Without(before.Deeds(), now.Deeds()), givenUp_))
    if (now.player == before.player || !OnServer(before.player).contains(deed)) return "has lost deed " + deed;
  return "";
}

std::string FamilyBook::CheckServer() {
  std::map<std::string, Deeds> now;
  if (!std::filesystem::exists(server_)) return "";
  // Reading draws ids. Drawn here, the devices, which are forks, would all go on with the same ones.
  std::thread([&] {
    Database(server_).Each("SELECT player, value FROM userData WHERE key = 'NGD'", {}, [&](const Database::Row& row) {
      auto& [packed, deeds] = read_[row.Text(0)];
      if (packed != row.Text(1)) {  // reading takes long
        packed = row.Text(1);
        auto city = QevSerializator<GameData>::Deserialize(PackedSave::Unpack(packed));
        deeds = city ? FamilyDevice::DeedsIn(*city) : Deeds();
      }
      now[row.Text(0)] = deeds;
    });
  }).join();
  std::swap(cities_, now);
  for (auto& [player, deeds] : now)
    for (const std::string& deed : Without(Without(deeds, OnServer(player)), givenUp_))
      return "the server has lost deed " + deed;
  for (auto& [player, deeds] : cities_)
    for (const std::string& deed : deeds) {
      if (!IsEarned(deed)) continue;  // whoever begins anew takes along what he has bought
      std::string& owner = owners_[deed];
      if (owner.empty()) owner = player;
      if (owner != player && owner != ANYBODY) return "deed " + deed + " has come into somebody else's city";
    }
  return "";
}
