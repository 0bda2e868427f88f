/*
 * Lists the carnival's described fields: its theme, the contents and costs of a small and a
 * special chest, and various paths.
 */
#include "rules/events/SerializableCarnival.h"

DESCRIBE(SerializableCarnival) {
  FIELDS(id, m_developerNotes, m_windowItemsNameKey, m_theme, m_smallChestContent, m_specialChestContent,
         m_smallChestOpenCost, m_specialChestOpenCost, m_smallChestResourcesToBuy, m_specialChestResourcesToBuy,
         m_carnivalSpinCost, m_themeWeaponsPaths, m_themeCityPrefabPath, m_smallChestPrefabPath,
         m_specialChestPrefabPath, m_spinConfiguratorPath);
}
