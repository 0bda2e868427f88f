/*
 * Keeps one conversation for each player id in a JSON file and answers letters with text keys. No
 * timer runs: whoever reads or writes goes through Current, which loads the file at the first call
 * and adds an answer once it is due. Changes are made in memory and then saved whole by Keep,
 * which needs all_ to be loaded and so may only follow Current.
 */
#include "services/standins/SupportStandIn.h"

#include "engine/files/files.h"
#include "engine/files/json.h"

DESCRIBE(Support::Letter) {
  type.Name("SupportLetter");
  FIELDS(at, text, isAnswer);
}
DESCRIBE(SupportStandIn::Conversation) {
  type.Name("SupportConversation");
  FIELDS(letters, unread);
}

namespace {
std::string LettersPath() { return Files::DataFolder() + "/support.json"; }
}  // namespace

void SupportStandIn::Show(const std::string& page) {
  WriteDown("Show", page);
  onPage.Raise(page);
}

void SupportStandIn::ShowConversation() {
  // The exchange clears the count and gives the old one, so the file is written only if something
  // was unread.
  if (std::exchange(Current().unread, 0)) Keep();
  Show("CONVERSATION");
}

void SupportStandIn::Write(std::string letter, Reply<bool> sent) {
  WriteDown("Write", letter);
  Answer([this, letter = std::move(letter), sent](bool works) {
    if (!works || !network_.IsUp()) return sent(false);
    auto& letters = Current().letters;
    // The copy undoes both the new letter and the trimming if saving fails, so that he doesn't see
    // a letter which was reported as not sent.
    auto before = letters;
    letters.push_back({DeviceClock::UtcNow(), letter});
    // Answers have come since the last one.
    if (letters.size() > MOST_KEPT) letters.erase(letters.begin(), letters.end() - MOST_KEPT);
    bool isKept = Keep();
    if (!isKept) letters = std::move(before);
    sent(isKept);
  });
}

std::vector<Support::Letter> SupportStandIn::GetConversation() { return Current().letters; }

int SupportStandIn::CountUnread() { return Current().unread; }

SupportStandIn::Conversation& SupportStandIn::Current() {
  if (!all_) {
    all_.emplace();
    if (auto text = Files::Read(LettersPath())) FromJson(*text, *all_);
  }
  const std::string& id = player["Player"];
  Conversation& conversation = (*all_)[id];
  auto& letters = conversation.letters;
  // What he wrote before the server knew him is his as well.
  if (auto nameless = id.empty() ? all_->end() : all_->find(""); nameless != all_->end()) {
    // An empty id skips this, or the entry would be merged into itself. Erasing it afterwards
    // keeps the letters from being added again at the next call; the reference to the other entry
    // survives that, as a map doesn't move its elements.
    letters.insert(letters.end(), nameless->second.letters.begin(), nameless->second.letters.end());
    conversation.unread += nameless->second.unread;
    all_->erase(nameless);
  }
  // Only a letter of his at the end calls for an answer, so several in a row get a single one,
  // counted from the last.
  if (letters.empty() || letters.back().isAnswer || !network_.IsUp()) return conversation;
  // A letter of 12:00 is due at 12:15, and its answer bears that time even if he first looks at
  // 13:00.
  DateTime written = letters.back().at, due = written.AddSeconds(ANSWERED_AFTER), now = DeviceClock::UtcNow();
  if (now < due && now >= written) return conversation;  // before that, the clock has been put right
  bool isFirst = std::ranges::none_of(letters, &Letter::isAnswer);
  letters.push_back({due, isFirst ? "SUPPORT_ANSWER" : "SUPPORT_ANSWER_AGAIN", true});
  ++conversation.unread;
  Keep();
  return conversation;
}

bool SupportStandIn::Keep() const { return Files::Write(LettersPath(), ToJson(*all_)); }
