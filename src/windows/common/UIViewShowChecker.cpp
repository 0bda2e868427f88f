/*
 * Listens from its creation on, not from being enabled, because the signal has to reach it while
 * its object is inactive.
 */
#include "windows/common/UIViewShowChecker.h"

#include "windows/common/UISignals.h"

DESCRIBE(UIViewShowChecker) {
  type.Base<Component>();
  FIELDS(StreamCategory, StreamName);
}

void UIViewShowChecker::OnCreate() {
  UISignals::OnSignal.Add(this, [this](const std::string& category, const std::string& name, const std::string&) {
    if (category == StreamCategory && name == StreamName) object->SetActive(true);
  });
}
