#pragma once
#include "windows/common/VeltrinButton.h"

// Stands beside a button that tells what patrons have here, and leads to the shop. Patrons don't see it.
class VipAdvert : public Component {
 public:
  std::string source;         // where it stands, for the statistics
  bool closesWindow = false;  // the one that it stands in
  DESCRIBED_CLASS(VipAdvert)

 protected:
  void OnCreate() override;

 private:
  void OnClick(Object&);
  void Toggle(bool isVip) { object->SetActive(!isVip); }
};

// Stands beside what only patrons see.
class VipMark : public Component {
 public:
  DESCRIBED_CLASS(VipMark)

 protected:
  void OnCreate() override;

 private:
  void Toggle(bool isVip) { object->SetActive(isVip); }
};
