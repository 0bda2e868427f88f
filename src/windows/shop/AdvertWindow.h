#pragma once
#include "windows/common/QevWindow.h"

class Text;

// Stands where a video would run, as long as there is none on this machine. Who leaves early has not seen it.
class AdvertWindow : public QevWindow {
 public:
  static constexpr int SECONDS = 5;
  using Answer = std::function<void(bool isWatched)>;
  DESCRIBED_CLASS(AdvertWindow)
  AdvertWindow();
  void Open(Answer answer);
  using QevWindow::Open;
  void Close(bool withAnimation) override;

 protected:
  void OnDestroy() override;

 private:
  void Tick();
  Ref<Text> seconds;
  int left_ = 0;
  Answer answer_;
};
