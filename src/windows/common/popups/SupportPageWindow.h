#pragma once
#include "windows/common/QevWindow.h"

class ScrollView;
class Text;

// A page of the support service, such as "QUESTIONS", as long as it has no place of its own to show them.
class SupportPageWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(SupportPageWindow)
  void Open(const std::string& page);  // its texts are SUPPORT_QUESTIONS_TITLE and SUPPORT_QUESTIONS
  using QevWindow::Open;

 private:
  Ref<Text> body;
  Ref<ScrollView> view;
};
