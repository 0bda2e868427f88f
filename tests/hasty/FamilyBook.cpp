/*
 * Keeps account of deeds: where they are on the server, whose they are, and which may be missing
 * because somebody chose so or a device couldn't save. Choose and Lose fill the lists of what may
 * be missing, and have to be called while the device's view still shows the state before the step.
 * CheckServer renews the cities that OnServer looks up, so Check relies on it having run before.
 * Both checks give the first fault as text, or nothing.
 */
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
  // Static, since a reference to it is handed out for players without a city on the server.
  static const Deeds none;
  auto city = cities_.find(player);
  return city == cities_.end() ? none : city->second;
}

bool FamilyBook::HasMore(const DeviceView& device) const {
  return !Without(OnServer(device.guest), device.Deeds()).empty();
}

void FamilyBook::Choose(const FamilyDevice& device, bool takesOther) {
  const DeviceView& view = device.view;
  // Another device has given his account to that city. This one is still signing in, and can't tell the server more.
  if (view.asks == DeviceView::ACCOUNT && takesOther && !view.isOnline) return Lose(device);
  if (view.asks != DeviceView::CITY) return;
  // With {1, 2} here and {2, 3} there, taking the other city gives up 1 on this device, and
  // keeping this one gives up 3 for everybody.
  const Deeds here = view.Deeds(), there = OnServer(view.guest);
  if (takesOther) return givenUp_[&device].merge(Without(here, there));
  givenUpByServer_.merge(Without(there, here));
  if (view.player != view.guest)
    for (const std::string& deed : here) owners_[deed] = ANYBODY;
}

void FamilyBook::Lose(const FamilyDevice& device) {
  // What the server has already is not lost with the device, and is still expected.
  givenUp_[&device].merge(Without(device.view.Deeds(), OnServer(device.view.player)));
}

std::string FamilyBook::Check(const DeviceView& before, const FamilyDevice& device) const {
  const DeviceView& now = device.view;
  if (!before.hasCity || !now.hasCity) return "";
  auto own = givenUp_.find(&device);
  const Deeds missing = Without(Without(before.Deeds(), now.Deeds()), givenUpByServer_);
  // After a change of player a deed may be missing here, as long as the server keeps it in the
  // former player's city.
  for (const std::string& deed : own == givenUp_.end() ? missing : Without(missing, own->second))
    if (now.player == before.player || !OnServer(before.player).contains(deed)) return "has lost deed " + deed;
  return "";
}

std::string FamilyBook::CheckServer() {
  std::map<std::string, Deeds> now;
  // Until the database has been made there is nothing to compare.
  if (!std::filesystem::exists(server_)) return "";
  // Reading draws ids. Drawn here, the devices, which are forks, would all go on with the same ones.
  std::thread([&] {
    Database(server_).Each("SELECT player, value FROM userData WHERE key = 'NGD'", {}, [&](const Database::Row& row) {
      auto& [packed, deeds] = read_[row.Text(0)];
      // A city is unpacked again just when its packed text has changed.
      if (packed != row.Text(1)) {  // reading takes long
        packed = row.Text(1);
        auto city = QevSerializator<GameData>::Deserialize(PackedSave::Unpack(packed));
        deeds = city ? FamilyDevice::DeedsIn(*city) : Deeds();
      }
      now[row.Text(0)] = deeds;
    });
  }).join();
  // From here on now holds the former cities and cities_ the new ones. A player whose row is gone
  // has an empty city, so all his deeds count as missing unless given up.
  std::swap(cities_, now);
  for (auto& [player, deeds] : now)
    for (const std::string& deed : Without(Without(deeds, OnServer(player)), givenUpByServer_))
      return "the server has lost deed " + deed;
  for (auto& [player, deeds] : cities_)
    for (const std::string& deed : deeds) {
      if (!IsEarned(deed)) continue;  // whoever begins anew takes along what he has bought
      std::string& owner = owners_[deed];
      // Whoever is first seen with a deed owns it. ANYBODY marks deeds that were carried into
      // another player's city by choice.
      if (owner.empty()) owner = player;
      if (owner != player && owner != ANYBODY) return "deed " + deed + " has come into somebody else's city";
    }
  return "";
}
