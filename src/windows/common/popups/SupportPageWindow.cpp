/*
 * Shows either a support page as cards, one for each paragraph, or the conversation with a field
 * to write in. Open chooses by the page's name and switches the parts of both on or off.
 * ShowLetters fills the rows from the service's whole conversation, on opening and after a letter
 * was sent. While the conversation is visible, a check each second asks the service to show it
 * again when there are unread letters.
 */
#include "windows/common/popups/SupportPageWindow.h"

#include "core/texts/MomentText.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/plain_text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "services/Services.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(SupportLetterRow) {
  type.Base<Component>();
  FIELDS(who, date, words);
}
DESCRIBE(SupportPageWindow) {
  type.Base<QevWindow>();
  FIELDS(body, view, topics, letters, writing, foot, letter, sendButton);
}

// The text of an answer goes through the localization, while the player's own words are shown as
// typed. Without a user, both kinds of letter get the same sender.
void SupportLetterRow::Initialize(const Support::Letter& letter) {
  const UserInfo* user = CurrentGame::User();
  who->text = letter.isAnswer || !user ? "Carvalon" : user->GetUserName();
  date->text = MomentText(letter.at);
  words->text = letter.isAnswer ? VeltrinLocalization::Get(letter.text) : letter.text;
  Get<Surface>()->look = letter.isAnswer ? SurfaceLook::Card : SurfaceLook::Placed;
}

void SupportPageWindow::OnCreate() {
  QevWindow::OnCreate();
  sendButton->OnClickEvent.Add(this, [this](Object&) { Send(); });
}

void SupportPageWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] {
    if (writing->IsActive() && Services::Get().support.CountUnread()) Services::Get().support.ShowConversation();
  });
}

void SupportPageWindow::Open(const std::string& page) {
  QevWindow::Open();
  bool isConversation = page == "CONVERSATION";
  Get<Panel>()->title = Words::Key(isConversation ? "WRITE_TO_US" : "SUPPORT_" + page + "_TITLE");
  body->object->SetActive(isConversation);
  ShowTopics(isConversation ? "" : VeltrinLocalization::Get("SUPPORT_" + page));
  writing->SetActive(isConversation);
  foot->SetActive(!isConversation);
  view->SetOffset(0);
  // Cleared for other pages too, so that no letters from an earlier conversation stay below the
  // cards.
  letters.Clear();
  if (isConversation) ShowLetters();
}

void SupportPageWindow::ShowTopics(const std::string& text) {
  constexpr std::string_view BETWEEN = "\n\n";
  std::vector<std::string> paragraphs;
  // Cuts at blank lines: in "A\n\nB" the first cut is at 1 and "B" begins at 3. No further break
  // is found there, so min takes the end, 4, and from becomes 6, which ends the loop. An empty
  // text gives no cards.
  for (size_t from = 0; from < text.size();) {
    size_t to = std::min(text.find(BETWEEN, from), text.size());
    paragraphs.push_back(text.substr(from, to - from));
    from = to + BETWEEN.size();
  }
  topics.Show(paragraphs,
              [](Surface& card, const std::string& words) { card.object->GetInChildren<Text>()->text = words; });
}

void SupportPageWindow::ShowLetters() {
  constexpr float MEASURED = 0.05f;
  auto all = Services::Get().support.GetConversation();
  letters.Show(all, [](SupportLetterRow& row, const Support::Letter& one) { row.Initialize(one); });
  bool isSeen = object->IsActive();  // it may have been closed before the letter was sent
  // The scroll to the end waits a moment, until the new rows have been measured.
  if (isSeen) After(MEASURED, [this] { view->SetShare(1); });
}

void SupportPageWindow::Send() {
  std::string text(Trim(letter->Get()));
  // Blanks alone count as nothing: the field gets the focus and no letter is sent.
  if (text.empty()) return letter->Focus();
  letter->SetQuietly("");  // the next one may be begun, and none goes twice
  Ref<AwaitedAnswer> awaited = AwaitedAnswer::LieOver(*sendButton->object);
  Services::Get().support.Write(text, {this, [this, text, awaited](bool isSent) {
                                         if (awaited) awaited->End();
                                         // IsActiveSelf asks which page is chosen, not whether the
                                         // window is open, so the letters are renewed behind a
                                         // closed window too; ShowLetters then leaves out the
                                         // scroll.
                                         if (isSent) return writing->IsActiveSelf() ? ShowLetters() : void();
                                         // After a failure the text returns to the field, unless
                                         // the player has begun another there, which is kept.
                                         if (letter->Get().empty()) letter->SetQuietly(text);
                                         ErrorMessageManager::Tell({"GENERAL_CONNECTION_ERROR"});
                                       }});
}
