#include "rules/clans/server/ClanTalk.h"

#include "engine/base/letters.h"
#include "engine/files/csv.h"
#include "rules/clans/server/ClanMates.h"
#include "services/backend/BackendServer.h"

namespace {
// Lines by what they are about, what other mates say to some of them, and the words of all languages that bring
// somebody to it.
struct Talk {
  std::map<std::string, std::vector<std::string>> lines;
  std::map<std::string, std::string> replies;  // a topic for each line
  std::vector<std::pair<std::u32string, std::string>> words;
};

const Talk& AllTalk() {
  static const Talk talk = [] {
    Talk read;
    CsvTable lines = CsvTable::Load("backend/ClanTalk"), words = CsvTable::Load("backend/ClanTalkWords");
    for (size_t i = 0; i < lines.Rows(); ++i) {
      read.lines[lines.At(i, "topic")].push_back(lines.At(i, "key"));
      read.replies[lines.At(i, "key")] = lines.At(i, "reply");
    }
    for (size_t i = 0; i < words.Rows(); ++i)
      read.words.emplace_back(ToLetters(ToLowerCase(words.At(i, "word"))), words.At(i, "topic"));
    return read;
  }();
  return talk;
}

// The word must begin where a word begins, and a short one end there too; scripts without blanks have none between
// them.
std::string TopicOf(const std::string& text) {
  std::u32string said = ToLetters(ToLowerCase(text));
  for (auto& [word, topic] : AllTalk().words) {
    size_t at = said.find(word);
    if (at == std::u32string::npos) continue;
    constexpr char32_t WITHOUT_BLANKS = 0x2E80;
    constexpr size_t SHORT = 3;
    size_t end = at + word.size();
    bool begins = at == 0 || !IsWordLetter(said[at - 1]);
    bool ends = word.size() > SHORT || end == said.size() || !IsWordLetter(said[end]);
    if (word[0] > WITHOUT_BLANKS || (begins && ends)) return topic;
  }
  return "";
}

bool IsQuestion(const std::string& text) {
  constexpr const char* MARKS[] = {"?", "？", "؟"};
  return std::ranges::any_of(MARKS, [&](const char* mark) { return text.find(mark) != std::string::npos; });
}
}  // namespace

// What happens at one moment finds other words, and another speaker, after each line.
ClanTalk::ClanTalk(Database& data, DateTime now) : data_(data), now_(now), chance_(0) {
  int64_t lines = 0;
  data.Each("SELECT ifnull(max(number), 0) FROM clanChat", {},
            [&](const Database::Row& row) { lines = row.Integer(0); });
  chance_ = Random(uint32_t((now.ticks / 1000 ^ now.ticks >> 32) + lines));
}

void ClanTalk::Write(const std::string& clan, const std::string& player, const std::string& text, DateTime when,
                     ClanMessageType type) {
  data_.Run("INSERT INTO clanChat (clan, time, player, name, type, subType, text) VALUES (?, ?, ?, ?, ?, 0, ?)",
            {clan, when.ticks, player, ClanBook(data_, now_).NameOf(player), int64_t(type), text});
}

std::vector<std::string> ClanTalk::Mates(const std::string& clan) {
  const TimeSpan LATELY = TimeSpan::Days(1);
  std::vector<std::string> mates;
  data_.Each(
      "SELECT m.player, coalesce(mate.seed, rivals.seed, 0) FROM clanMembers AS m LEFT JOIN accounts AS a ON a.player "
      "= m.player LEFT JOIN clanMates AS mate ON mate.player = m.player LEFT JOIN rivals ON rivals.player = m.player "
      "WHERE m.clan = ? AND ifnull(a.kind, 'rival') = 'rival' ORDER BY m.player",
      {clan}, [&](const Database::Row& row) {
        if (ClanMate::AwayFor(row.Integer(1), now_) < LATELY) mates.push_back(row.Text(0));
      });
  for (size_t i = mates.size(); i > 1; --i) std::swap(mates[i - 1], mates[size_t(chance_.Range(0, int(i)))]);
  return mates;
}

void ClanTalk::Say(const std::string& clan, const std::string& topic, float seconds, const std::string& speaker) {
  auto lines = AllTalk().lines.find(topic);
  std::vector<std::string> mates = speaker.empty() ? Mates(clan) : std::vector{speaker};
  if (lines == AllTalk().lines.end() || mates.empty()) return;
  std::vector<std::string> choice = LongestUnsaid(clan, lines->second);
  std::string line = chance_.Pick(choice);
  if (!WasSaidLately(clan, line)) Write(clan, mates.front(), line, now_.AddSeconds(seconds));
}

// Half of them, so that nobody repeats word for word what another has just said.
std::vector<std::string> ClanTalk::LongestUnsaid(const std::string& clan, std::vector<std::string> lines) const {
  std::map<std::string, int64_t> said;  // when, of the last lines
  data_.Each("SELECT text, time FROM clanChat WHERE clan = ? ORDER BY time DESC LIMIT 30", {clan},
             [&](const Database::Row& row) { said.emplace(row.Text(0), row.Integer(1)); });
  std::ranges::stable_sort(lines, {}, [&](const std::string& line) { return said[line]; });
  lines.resize((lines.size() + 1) / 2);
  return lines;
}

bool ClanTalk::WasSaidLately(const std::string& clan, const std::string& line) const {
  constexpr double SECONDS = 60;
  bool was = false;
  data_.Each("SELECT 1 FROM clanChat WHERE clan = ? AND time > ? AND text = ? LIMIT 1",
             {clan, now_.AddSeconds(-SECONDS).ticks, line}, [&](const Database::Row&) { was = true; });
  return was;
}

void ClanTalk::Answer(const std::string& clan, const std::string& text) {
  std::string topic = TopicOf(text);
  // Whoever asks who has won has not told of a victory.
  const bool isTale = topic.empty() || topic == "won" || topic == "lost";
  if (isTale && IsQuestion(text)) topic = "answer";
  if (topic.empty()) topic = "reaction";
  if (topic == "reaction" && !chance_.Chance(0.6f)) return;
  float seconds = chance_.Range(4.0f, 15.0f);
  Say(clan, topic, seconds);
  if (topic == "hello" && chance_.Chance(0.6f)) Say(clan, topic, seconds + chance_.Range(3.0f, 20.0f));
}

// A remark that the clan has not heard for some days, nor from him for some weeks.
void ClanTalk::Chatter(const std::string& clan) {
  constexpr double DAYS = 3, HIS_OWN_DAYS = 30;
  auto lines = AllTalk().lines.find("chatter");
  std::vector<std::string> mates = Mates(clan);
  if (lines == AllTalk().lines.end() || mates.empty()) return;
  std::vector<std::string> news = lines->second;
  data_.Each("SELECT DISTINCT text FROM clanChat WHERE clan = ? AND time > ? AND (time > ? OR player = ?)",
             {clan, now_.AddDays(-HIS_OWN_DAYS).ticks, now_.AddDays(-DAYS).ticks, mates[0]},
             [&](const Database::Row& row) { std::erase(news, row.Text(0)); });
  if (news.empty()) return;
  const std::string line = chance_.Pick(news);
  Write(clan, mates[0], line, now_);
  if (mates.size() > 1 && chance_.Chance(0.4f))
    Say(clan, AllTalk().replies.at(line), chance_.Range(20.0f, 300.0f), mates[1]);
}
