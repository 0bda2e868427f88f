#pragma once
#include "core/quality/QualitySettingsConfigurator.h"

// Counts the pictures that the device manages to draw of a test scene, and chooses a quality that it can bear.
class FPSQualityAutoSetting : public Component {
 public:
  struct Choice {
    QualitySelector quality;
    float resolutionMultiplier;
  };
  static Choice Choose(float rate);  // pictures a second

  void Initialize();
  bool HasFinished() const { return hasFinished_; }
  QualitySelector GetQuality() const { return choice_.quality; }
  float GetResolutionMulitplier() const { return choice_.resolutionMultiplier; }

  float timeToGatherPerformanceInfo = 4;  // seconds
  DESCRIBED_CLASS(FPSQualityAutoSetting)

 protected:
  void OnFrame() override;

 private:
  void FinishTest();
  float frameCount_ = 0;
  double startedAt_ = 0;
  bool enableQualityCheck_ = false;
  bool hasFinished_ = false;
  Choice choice_{QualitySelector::QualityAndroidBase, 1};
};
