#pragma once
#include "devtools/RecordForm.h"
#include "devtools/staff/OnServer.h"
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
  std::string versionKey;  // under which devices learn that there is another one, and keep theirs until then

  // Fetches it; then it can be shown.
  void Load(std::function<void()> then) {
    auto take = [list = this->shared_from_this(), then](const GetTitleData::Answer& answer) {
      std::string text = answer.data.contains(list->key_) ? answer.data.at(list->key_) : "";
      *list->now = list->Read(text);
      list->onServer_ = OnServer(text);
      then();
    };
    StaffDesk::Get().Ask(GetTitleData{{key_}}, take);
  }
  // As a form for any record, or in rows of its own.
  void Open(std::function<std::vector<Panel::Row>()> rows = nullptr) {
    Load([list = this->shared_from_this(), rows] {
      StaffDesk::Open({.title = list->title_,
                       .rows = rows ? rows : [list] { return list->Rows(); },
                       .unsent = [list] { return list->Unsent(); }});
    });
  }
  // One change to the list as the server has it by now, sent at once.
  void Put(
      std::function<void(T&)> change, std::function<void()> then = [] {}) {
    if (!onItsWay_.expired()) throw Cheats::Fault{"Request in progress. You have to wait"};
    auto way = std::make_shared<bool>();  // goes with the last answer
    onItsWay_ = way;
    Load([=, list = this->shared_from_this()] {
      T next = list->Read(list->onServer_.Last());
      change(next);
      if (RecordForm::Changes(*list->now, next).empty()) return then();  // it is so already
      list->Send(next, [=, way = way] {
        *list->now = next;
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
                                      for (auto& line : list->Changes()) rows.push_back({line});
                                      return rows;
                                    }});
                     }},
                    {"Send",
                     [list] {
                       if (list->CountChanges() == 0) throw Cheats::Fault{"nothing has been changed"};
                       list->Send(*list->now);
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
  T Read(const std::string& text) const {
    T read;
    std::string fault;
    CopyFields(TypeOf<T>(), &read, &own_);
    if (!text.empty() && !FromJson(text, read, &fault))
      throw Cheats::Fault{"the server's list can't be read: " + fault};
    return read;
  }
  void Clear() {
    StaffDesk::Get().Change(SetTitleData{key_, versionKey.empty() ? "" : ToJson(own_), onServer_.All(), versionKey},
                            [list = this->shared_from_this()](const SetTitleData::Answer&) { list->Load([] {}); });
  }
  void Send(T& next, std::function<void()> then = nullptr) {
    check_(next, Read(onServer_.Last()));
    std::string text = ToJson(next);
    auto sent = [=, list = this->shared_from_this()](const auto&) {
      list->onServer_.HasArrived(text);
      StaffDesk::Tell("Sent. Players have it after their next start");
      if (then) then();
    };
    StaffDesk::Get().Change(SetTitleData{key_, text, onServer_.All(), versionKey}, sent);
    onServer_.HasSent(text);
  }
  // As players will read it: what is never written is no change.
  std::vector<std::string> Changes() const { return RecordForm::Changes(Read(onServer_.First()), Read(ToJson(*now))); }
  // What is not answered may not have arrived.
  size_t CountChanges() const { return std::max(Changes().size(), size_t(!onServer_.IsCertain())); }

  std::string title_, key_;
  Check check_;
  T own_;  // what the game has without the server's
  OnServer onServer_;
  std::weak_ptr<bool> onItsWay_;
};
