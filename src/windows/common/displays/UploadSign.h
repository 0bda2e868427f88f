#pragma once
#include "engine/world/component.h"

// On an icon that is seen while the city goes to the server, where that takes a moment.
class UploadSign : public Component {
 public:
  DESCRIBED_CLASS(UploadSign)

 protected:
  void OnFrame() override;

 private:
  float seconds_ = 0;  // that it has taken
};
