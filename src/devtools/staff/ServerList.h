#pragma once
#include "devtools/RecordForm.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/plain_text.h"
#include "services/backend/TitleRequests.h"

// Content that the server has for everybody, as the staff edits it: a copy, whose changes are listed and sent at once.
template <class T>
class ServerList : public std::enable_shared_from_this<ServerList<T>> {
 public:
  using Check = std::function<void(T& now, const T& before)>;  // puts versions right; throws what is wrong
  ServerList(std::string title, std::string key, Check check, T own = {})
      : title_(std::move(title)), key_(std::move(key)), check_(std::move(check)), own_(std::move(own)) {}

  std::shared_ptr<T> now = std::make_shared<T>();

  // Fetches it; then it can be shown.
  void Load(std::function<void()> then) {
    StaffDesk::Get().Ask(GetTitleData{{key_}},
                         [list = this->shared_from_this(), then](const GetTitleData::Answer& answer) {
                           std::string fault;
                           T found;
                           CopyFields(TypeOf<T>(), &found, &list->own_);
                           if (answer.data.contains(list->key_) && !FromJson(answer.data.at(list->key_), found, &fault))
                             throw Cheats::Fault{"the server's list can't be read: " + fault};
                           list->known_ = {answer.data.contains(list->key_) ? answer.data.at(list->key_) : ""};
                           *list->now = std::move(found);
                           list->before_ = list->sent_ = list->CopyOfNow();
                           then();
                         });
  }
  void Open() {
    Load([list = this->shared_from_this()] {
      Panel panel{list->title_, [list] { return list->Rows(); }};
      panel.unsent = [list] { return list->Unsent(); };
      StaffDesk::Open(panel);
    });
  }
  // One change to the list as the server has it by now, sent at once.
  void Put(std::function<void(T&)> change, std::function<void()> then) {
    if (!onItsWay_.expired()) return StaffDesk::Tell("The last change is still on its way");
    auto way = std::make_shared<bool>();  // goes with the last answer
    onItsWay_ = way;
    Load([=, list = this->shared_from_this()] {
      std::shared_ptr<T> next = list->CopyOfNow();
      change(*next);
      if (RecordForm::Changes(*list->before_, *next).empty()) return then();  // it is so already
      list->check_(*next, *list->sent_);
      list->Send(next, [=, way = way] {
        *list->now = *next;
        then();
      });
    });
  }
  std::string Unsent() const {
    std::string changes = StaffDesk::Unsent(CountChanges());
    return changes.empty() ? "" : title_ + ": " + changes;
  }
  // What is other than on the server, and the way there.
  Panel::Row SendRow() {
    auto list = this->shared_from_this();
    Panel::Row row{title_ + ", not sent yet",
                   [count = CountChanges()] { return Counted(count, "change"); },
                   {{"List",
                     [list] {
                       Panel::Open({"Changes", [list] {
                                      std::vector<Panel::Row> rows;
                                      for (auto& line : RecordForm::Changes(*list->before_, *list->now))
                                        rows.push_back({line});
                                      return rows;
                                    }});
                     }},
                    {"Send",
                     [list] {
                       if (list->CountChanges() == 0) throw Cheats::Fault{"nothing has been changed"};
                       list->check_(*list->now, *list->sent_);
                       list->Send(list->CopyOfNow());  // what is changed until the answer comes is not
                     }},
                    {"The game's own", [list] {
                       Panel::Confirm("All of it goes: players have only what came with the game",
                                      [list] { list->Clear(); });
                     }}}};
    row.isForAll = true;
    return row;
  }

 private:
  std::vector<Panel::Row> Rows() {
    std::vector<Panel::Row> rows{SendRow()};
    for (Panel::Row& row : RecordForm::Page(title_, Place::Of(now)).rows()) rows.push_back(std::move(row));
    return rows;
  }
  std::shared_ptr<T> CopyOfNow() const {
    auto copy = std::make_shared<T>();
    CopyFields(TypeOf<T>(), &*copy, &*now);
    return copy;
  }
  void Clear() {
    StaffDesk::Get().Change(SetTitleData{key_, "", known_},
                            [list = this->shared_from_this()](const SetTitleData::Answer&) { list->Load([] {}); });
  }
  void Send(std::shared_ptr<T> next, std::function<void()> then = nullptr) {
    std::string text = ToJson(*next);
    auto list = this->shared_from_this();
    auto sent = [=](const auto&) {
      list->before_ = next;
      if (list->known_.back() == text) list->known_ = {text};
      StaffDesk::Tell("Sent. Players have it after their next start");
      if (then) then();
    };
    StaffDesk::Get().Change(SetTitleData{key_, text, known_}, sent);
    known_.push_back(text);
    sent_ = next;
  }
  // What is not answered may not have arrived.
  size_t CountChanges() const {
    return std::max(RecordForm::Changes(*before_, *now).size(), size_t(known_.size() > 1));
  }

  std::string title_, key_;
  Check check_;
  T own_;                             // what the game has without the server's
  std::shared_ptr<T> before_, sent_;  // as the server has it for sure, and as it was sent last
  std::vector<std::string> known_;    // what the server may have, letter by letter: more than one until it answers
  std::weak_ptr<bool> onItsWay_;
};
