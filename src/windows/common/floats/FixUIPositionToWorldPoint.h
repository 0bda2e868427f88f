#pragma once
#include "windows/common/floats/QevUIFloat.h"

// Keeps its rectangle over a place of the scene where nothing need stand.
class FixUIPositionToWorldPoint : public QevUIFloat {
 public:
  DESCRIBED_CLASS(FixUIPositionToWorldPoint)
  void SetWorldAnchorPoint(vec3 point);

 protected:
  void OnDestroy() override;

 private:
  Ref<Object> place_;
};
