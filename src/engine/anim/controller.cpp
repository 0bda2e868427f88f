#include "engine/anim/controller.h"

#include "engine/files/from_files.h"

// Throws a FileFault at whatever does not fit.
class ControllerReader {
 public:
  explicit ControllerReader(Controller& c) : c_(c) {}

  void Read(const XmlElement& root) {
    if (root.Name() != "controller") root.Fail("not a controller");
    if (root.Has("like")) {
      const Controller* other = Controller::Load(root.Text("like"));
      if (!other) root.Fail("like no controller");
      c_ = *other;
    }
    if (root.Has("guard")) c_.guard = root.Text("guard");
    std::vector<Controller::Transition> own;
    for (const XmlElement& e : root.Children()) {
      if (e.Name() == "triggers")
        for (auto& word : e.Words("names")) c_.triggers.insert(word);
      else if (e.Name() == "clip")
        c_.clips[e.Text("name")] = e.Text("file");
      else if (e.Name() == "state")
        ReadState(e);
      else if (e.Name() == "transition")
        own.push_back(ReadTransition(e));
      else
        e.Fail("unknown in a controller");
    }
    c_.transitions.insert(c_.transitions.begin(), own.begin(), own.end());
    if (c_.states.empty()) root.Fail("no state");
    for (auto& t : c_.transitions) {
      if (!c_.Find(t.to)) root.Fail("a transition leads to no state: " + t.to);
      bool fromMany = t.from.starts_with('*') || t.from.starts_with('@');
      if (!fromMany && !c_.Find(t.from)) root.Fail("a transition comes from no state: " + t.from);
    }
  }

 private:
  void ReadState(const XmlElement& e) {
    Controller::State state;
    state.name = e.Text("name");
    state.clip = e.Text("clip");
    state.tag = e.Text("tag");
    state.group = e.Text("group");
    state.speedBy = e.Text("speedBy");
    state.speed = e.Number("speed", 1);
    auto same = std::find_if(c_.states.begin(), c_.states.end(), [&](auto& s) { return s.name == state.name; });
    if (same == c_.states.end())
      c_.states.push_back(std::move(state));
    else
      *same = std::move(state);
  }

  static Controller::Transition ReadTransition(const XmlElement& e) {
    Controller::Transition t;
    t.from = e.Text("from");
    t.to = e.Text("to");
    t.name = e.Text("name");
    t.blend = e.Number("blend", 0.15f, 0, 10);
    t.exit = e.Number("exit", -1);
    t.repeats = e.Flag("repeats");
    for (auto& word : e.Words("when")) t.conditions.push_back(ReadCondition(word, e));
    return t;
  }

  static Controller::Condition ReadCondition(const std::string& word, const XmlElement& e) {
    size_t sign = word.find_first_of("=<>");
    if (sign == std::string::npos)
      return word[0] == '!' ? Controller::Condition{word.substr(1), '-'} : Controller::Condition{word, '+'};
    Controller::Condition condition{word.substr(0, sign), word[sign], 0};
    if (!ValueFromText(condition.value, word.substr(sign + 1))) e.Fail(word + " is no condition");
    return condition;
  }

  Controller& c_;
};

const Controller::State* Controller::Find(std::string_view name) const {
  for (const State& s : states)
    if (s.name == name) return &s;
  return nullptr;
}

const Controller* Controller::Load(std::string_view path) {
  static FileShelf<Controller> all;
  return all.Get(path,
                 [](const XmlFile& file, Controller& c, const std::string&) { ControllerReader(c).Read(file.Root()); });
}
