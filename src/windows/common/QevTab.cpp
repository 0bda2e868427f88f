/*
 * Switches between two looks and keeps the chosen tab from being pressed.
 */
#include "windows/common/QevTab.h"

DESCRIBE(QevTab) {
  type.Base<Component>();
  FIELDS(onTab, offTab, btn);
}

void QevTab::Toggle(bool on) {
  btn->Button()->interactable = !on;  // without the grey look
  onTab->SetActive(on);
  offTab->SetActive(!on);
}
