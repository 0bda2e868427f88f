#pragma once
#include "engine/ui/rows.h"
#include "services/Support.h"
#include "windows/common/QevWindow.h"

class ScrollView;
class Surface;
class Text;
class TextField;

// What the player wrote to the people behind the game, or their answer.
class SupportLetterRow : public Component {
 public:
  DESCRIBED_CLASS(SupportLetterRow)
  void Initialize(const Support::Letter& letter);

 private:
  Ref<Text> who, date, words;
};

// A page of the support service, such as "QUESTIONS", as long as it has no place of its own to show them. On the page
// "CONVERSATION" the player writes.
class SupportPageWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(SupportPageWindow)
  void Open(const std::string& page);  // its texts are SUPPORT_QUESTIONS_TITLE and SUPPORT_QUESTIONS
  using QevWindow::Open;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void ShowTopics(const std::string& text);
  void ShowLetters();
  void Send();
  Ref<Text> body;
  Ref<ScrollView> view;
  RowList<Surface> topics;  // a card for each paragraph
  RowList<SupportLetterRow> letters;
  Ref<Object> writing, foot;
  Ref<TextField> letter;
  Ref<VeltrinButton> sendButton;
};
