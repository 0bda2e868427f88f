#pragma once
#include "engine/ui/image.h"

// Shows a picture that comes late, such as that of a model on the stage; something turns until it is there.
class RenderTextureImage : public Image {
 public:
  bool showLoading = true;
  DESCRIBED_CLASS(RenderTextureImage)

  bool IsBusy() const { return isLoading_; }
  void ShowLoading();
  void Hide();
  void Remove(bool reset);  // with a reset it waits for the next one

 protected:
  void OnEnable() override { ShowLoading(); }
  void OnFrame() override;
  void OnDisable() override { Hide(); }
  void Draw(DrawContext& on) override;
  void EndLoading() { isLoading_ = false; }

 private:
  bool isLoading_ = false;
  double loadsSince_ = 0;
};
