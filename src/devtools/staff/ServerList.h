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
                           list->read_ = answer.data.contains(list->key_) ? answer.data.at(list->key_) : "";
                           *list->now = std::move(found);
                           list->before_ = std::move(*list->CopyOfNow());
                           list->unanswered_ = {};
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
      if (RecordForm::Changes(list->before_, *next).empty()) return then();  // it is so already
      list->CheckChanges(*next);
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
                                      for (auto& line : RecordForm::Changes(list->before_, *list->now))
                                        rows.push_back({line});
                                      return rows;
                                    }});
                     }},
                    {"Send",
                     [list] {
                       list->Settle([list] {
                         list->CheckChanges(*list->now);
                         list->Send(list->CopyOfNow());  // what is changed until the answer comes is not
                       });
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
    StaffDesk::Get().Change(SetTitleData{key_, "", read_},
                            [list = this->shared_from_this()](const SetTitleData::Answer&) { list->Load([] {}); });
  }
  void CheckChanges(T& next) {
    if (RecordForm::Changes(before_, next).empty()) throw Cheats::Fault{"nothing has been changed"};
    check_(next, before_);
  }
  void Send(std::shared_ptr<T> next, std::function<void()> then = nullptr) {
    std::string text = ToJson(*next);
    auto list = this->shared_from_this();
    auto sent = [=](const auto&) {
      list->Know(text, *next);
      if (then) then();
    };
    StaffDesk::Get().Change(SetTitleData{key_, text, read_}, sent);
    unanswered_ = {text, next};
  }
  void Know(const std::string& text, const T& record) {
    if (unanswered_.first == text) unanswered_ = {};
    read_ = text;
    CopyFields(TypeOf<T>(), &before_, &record);
    StaffDesk::Tell("Sent. Players have it after their next start");
  }
  // From all that players may have.
  size_t CountChanges() const {
    size_t count = RecordForm::Changes(before_, *now).size();
    return unanswered_.second ? std::max(count, RecordForm::Changes(*unanswered_.second, *now).size()) : count;
  }
  // Players may have what was sent, though its answer got lost or is still to come.
  void Settle(std::function<void()> then) {
    auto [text, record] = unanswered_;
    if (!record) return then();
    StaffDesk::Get().Ask(GetTitleData{{key_}}, [=, list = this->shared_from_this()](GetTitleData::Answer answer) {
      list->unanswered_ = {};
      bool hasArrived = answer.data[list->key_] == text;
      if (hasArrived) list->Know(text, *record);
      if (!hasArrived || list->CountChanges() > 0) then();
    });
  }

  std::string title_, key_;
  Check check_;
  T own_;  // what the game has without the server's
  T before_;
  std::string read_;  // letter by letter
  std::pair<std::string, std::shared_ptr<T>> unanswered_;
  std::weak_ptr<bool> onItsWay_;
};
