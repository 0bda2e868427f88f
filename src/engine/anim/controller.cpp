/*
 * Builds a state machine from XML and prepares it so that a player needs no search by name to
 * leave a state. Read gathers parameters, clips, states and transitions, on top of a copy of
 * another controller if one is named. FindWays then runs last, turning names into indexes and
 * listing for each state the transitions that may leave it. Indexes are used throughout because
 * the vectors grow while reading.
 */
#include "engine/anim/controller.h"

#include "engine/files/from_files.h"

const Controller* Controller::Load(std::string_view path) {
  static FileShelf<Controller> all;
  return all.Get(path, [](const XmlFile& file, Controller& c, const std::string& name) {
    c.Read(file.Root(), name);
    // With a clip as root only its path is used here, so the rest of its content would count as
    // unread.
    if (file.Root().Name() == "controller") file.CheckAllWasRead();
  });
}

const Controller::State* Controller::Find(std::string_view name) const {
  for (const State& s : states)
    if (s.name == name) return &s;
  return nullptr;
}

int Controller::FindParameter(std::string_view name) const {
  for (size_t i = 0; i < parameters.size(); ++i)
    if (parameters[i].name == name) return int(i);
  return -1;
}

// The first mention of a name, even in a condition, creates the parameter with value 0. Parameters
// are only appended, so indexes given out earlier stay right, also those copied from another
// controller.
int Controller::NeedParameter(const std::string& name) {
  int known = FindParameter(name);
  if (known >= 0) return known;
  parameters.push_back({name});
  return int(parameters.size()) - 1;
}

void Controller::Read(const XmlElement& root, const std::string& path) {
  if (root.Name() == "clip") {
    states.push_back({path.substr(path.rfind('/') + 1), path});
    return;
  }
  if (root.Name() != "controller") root.Fail("not a controller");
  if (root.Has("like")) {
    // A file that names itself is refused before Load could enter it again.
    const Controller* other = root.Text("like") == path ? nullptr : Load(root.Text("like"));
    if (!other) root.Fail("like no controller");
    *this = *other;
  }
  if (root.Has("guard")) guard = root.Text("guard");
  std::vector<Transition> own;
  for (const XmlElement& e : root.Children()) {
    if (e.Name() == "triggers")
      for (auto& word : e.Words("names")) parameters[size_t(NeedParameter(word))].isTrigger = true;
    else if (e.Name() == "number")
      parameters[size_t(NeedParameter(e.Text("name")))].value = e.Number("value", 0);
    else if (e.Name() == "clip")
      clips[e.Text("name")] = e.Text("file");
    else if (e.Name() == "state")
      ReadState(e);
    else if (e.Name() == "transition")
      own.push_back(ReadTransition(e));
    else
      e.Fail("unknown in a controller");
  }
  // Own transitions go in front in the order of the file, so they are tried before the copied
  // ones.
  transitions.insert(transitions.begin(), own.begin(), own.end());
  if (states.empty()) root.Fail("no state");
  FindWays(root);
}

// Needs the finished lists: a transition may name a state that stands further down, and the
// indexes count on nothing moving afterwards.
void Controller::FindWays(const XmlElement& root) {
  for (Transition& t : transitions) {
    const State* to = Find(t.to);
    if (!to) root.Fail("a transition leads to no state: " + t.to);
    t.target = int(to - states.data());
    for (const Condition& c : t.conditions) parameters[size_t(c.parameter)].isAsked = true;
    bool fromMany = t.from == "*" || t.from.starts_with('@');
    if (!fromMany && !Find(t.from)) root.Fail("a transition comes from no state: " + t.from);
  }
  for (State& s : states) {
    s.ways.clear();
    for (bool anywhere : {true, false}) {
      // Set at the start of both passes, so the second value stays. With two ways from anywhere
      // and three others it is first 0, then 2.
      s.fromAnywhere = s.ways.size();
      for (size_t i = 0; i < transitions.size(); ++i) {
        const Transition& t = transitions[i];
        // A transition into the state itself is left out unless it repeats, also when it comes
        // from a group.
        if ((t.from == "*") != anywhere || (t.to == s.name && !t.repeats)) continue;
        if (anywhere || t.from == s.name || (t.from[0] == '@' && t.from.substr(1) == s.group)) s.ways.push_back(int(i));
      }
    }
  }
}

void Controller::ReadState(const XmlElement& e) {
  State state{e.Text("name"), e.Text("clip"), e.Text("tag"), e.Text("group"), e.Number("speed", 1, 0, 100)};
  if (e.Has("speedBy")) state.speedBy = NeedParameter(e.Text("speedBy"));
  // A state of the same name is replaced as a whole, so attributes left out fall back to defaults,
  // not to the copied ones. It keeps its place, and with it the role of first state.
  auto same = std::find_if(states.begin(), states.end(), [&](auto& s) { return s.name == state.name; });
  if (same == states.end())
    states.push_back(std::move(state));
  else
    *same = std::move(state);
}

Controller::Transition Controller::ReadTransition(const XmlElement& e) {
  Transition t;
  t.from = e.Text("from");
  t.to = e.Text("to");
  t.blend = e.Number("blend", 0.15f, 0, 10);
  t.exit = e.Number("exit", -1, 0, 100);
  t.repeats = e.Flag("repeats");
  for (auto& word : e.Words("when")) t.conditions.push_back(ReadCondition(word, e));
  if (t.conditions.empty() && t.exit < 0) e.Fail("has neither a condition nor an exit");
  return t;
}

Controller::Condition Controller::ReadCondition(const std::string& word, const XmlElement& e) {
  // "pace>2" gives pace, '>' and 2. A word without a sign asks for a flag: "!hit" gives hit with
  // '-', as substr(isNot) drops one character.
  size_t sign = word.find_first_of("=<>");
  if (sign == std::string::npos) {
    bool isNot = word[0] == '!';
    return {NeedParameter(word.substr(isNot)), isNot ? '-' : '+', 0};
  }
  Condition condition{NeedParameter(word.substr(0, sign)), word[sign], 0};
  if (!ValueFromText(condition.value, word.substr(sign + 1))) e.Fail(word + " is no condition");
  return condition;
}
