/*
 * Fills a row with pictures of the carnival's weapons: the row hands each path to one of its
 * entries, which draws it on the thumbnail found among its children.
 */
#include "windows/events/carnival/SeasonEventMerchantWindowWeapons.h"

#include "rules/events/SerializableCarnival.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(SeasonEventMerchantWindowWeapons) { type.Base<Component>(); }
DESCRIBE(CarnivalWeapons) {
  type.Base<Component>();
  FIELDS(weapons);
}

void SeasonEventMerchantWindowWeapons::Initialize(const std::string& weaponPath) {
  ItemThumbnailsDrawerHelper::DrawThumbnail(*object->GetInChildren<Thumbnail>(true), weaponPath);
}

void CarnivalWeapons::Show(const SerializableCarnival* carnival) {
  object->SetActive(carnival && !carnival->m_themeWeaponsPaths.empty());
  // The entries of an earlier carnival stay in the row, hidden with the object.
  if (!carnival) return;
  weapons.Show(carnival->m_themeWeaponsPaths,
               [](SeasonEventMerchantWindowWeapons& weapon, const std::string& path) { weapon.Initialize(path); });
}
