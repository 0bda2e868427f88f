/*
 * Gathers requests for packs and answers them together on the main thread. While waitsForWifi is
 * set they stay pending; AskForMobileData lifts that wait if mayUseMobileData allows it.
 */
#include "services/AssetPacks.h"

#include "engine/files/assets.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/files/more_assets.h"

AssetPacks& AssetPacks::Get() {
  static AssetPacks packs;
  return packs;
}

void AssetPacks::Fetch(const std::string& pack, Reply<bool> done) {
  pending_.emplace_back(pack, std::move(done));
  Background::OnMainThread([this] { Answer(); });
}

void AssetPacks::AskForMobileData() {
  ++timesAsked_;
  Background::OnMainThread([this] {
    waitsForWifi &= !mayUseMobileData;
    Answer();
  });
}

void AssetPacks::Answer() {
  if (waitsForWifi) return;
  // The list is emptied first, so a reply may call Fetch without disturbing this loop.
  for (auto& [pack, done] : std::exchange(pending_, {})) {
    bool isThere = Files::Exists(Assets::Root() + "/../" + pack);
    if (isThere) Assets::AddBeside(pack);
    done(isThere);
  }
}
