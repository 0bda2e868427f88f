// How many errors the game has met that it does not tell of itself: a badge in the corner, for some seconds after each.
#include <deque>

#include "devtools/DeveloperMenu.h"
#include "devtools/Panel.h"
#include "engine/base/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/display.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"

class DebugErrorController : public Component {
 public:
  static constexpr float timeVisible = 10;  // seconds
  static constexpr int ORDER = 960;
  static constexpr size_t KEPT = 300;  // lines of the log
  static inline std::deque<Log::Capture::Line> lines;
  DESCRIBED_CLASS(DebugErrorController)

 protected:
  void OnFrame() override;
  void OnDestroy() override { badge_->GetCanvas()->object->Destroy(); }
  void OnCreate() override;

 private:
  static bool Counts(const Log::Capture::Line& line);
  void OnCapturedLog();
  void DoAnim();  // the badge pops, stays for a while and forgets
  std::unique_ptr<Log::Capture> log_;
  Ref<Badge> badge_;
  int numberOfErrors_ = 0;
  float shownFor_ = 0;
};
DESCRIBE(DebugErrorController) { type.Base<Component>(); }

void DebugErrorController::OnCreate() {
  Canvas& canvas = Canvas::Make("Errors", ORDER);
  Scenes::Keep(*canvas.object);
  badge_ = World::Get().Create("badge", canvas.object).Add<Badge>();
  badge_->anchor = {vec2(0, 1), vec2(0, 1), vec2(0, 1)};
  badge_->at = {16, -16};
  badge_->object->SetActive(false);
  log_ = std::make_unique<Log::Capture>();
}

// What the game itself reports is marked; an exception that somebody caught on its way is not the game's report.
bool DebugErrorController::Counts(const Log::Capture::Line& line) {
  return line.level == LogLevel::Error &&
         (line.text.find("[ERROR]") == std::string::npos || line.text.find(" failed: ") != std::string::npos);
}

void DebugErrorController::OnCapturedLog() {
  int errors = 0;
  for (auto& line : log_->Take()) {
    errors += Counts(line);
    lines.push_back(std::move(line));
  }
  while (lines.size() > KEPT) lines.pop_front();
  if (!errors || DeveloperMenu::VideoMode) return;
  numberOfErrors_ += errors;
  shownFor_ = 0;
  badge_->text = std::to_string(numberOfErrors_);
  badge_->object->SetActive(true);
  badge_->object->SetLocalScale(vec3(2));
}

void DebugErrorController::DoAnim() {
  if (!numberOfErrors_) return;
  float step = World::Get().screen.step;
  float scale = badge_->object->LocalScale().x;
  constexpr float SPEED = 1.732f;  // on each axis: 3 along all of them
  badge_->object->SetLocalScale(vec3(std::max(1.0f, scale - SPEED * step)));
  if ((shownFor_ += step) < timeVisible) return;
  badge_->object->SetActive(false);
  numberOfErrors_ = 0;
}

void DebugErrorController::OnFrame() {
  OnCapturedLog();
  DoAnim();
}

namespace {
// Without the colours that consoles may show.
std::string Plain(std::string text) {
  for (size_t at = 0; (at = text.find('<', at)) != std::string::npos;) {
    size_t end = text.find('>', at);
    bool isMark =
        end != std::string::npos && (text.compare(at, 7, "<color=") == 0 || text.compare(at, 8, "</color>") == 0);
    isMark ? void(text.erase(at, end + 1 - at)) : void(++at);
  }
  return text;
}

// The last lines, the newest first.
PANEL("Log") {
  std::vector<Panel::Row> rows;
  for (auto line = DebugErrorController::lines.rbegin(); line != DebugErrorController::lines.rend(); ++line)
    rows.push_back({(line->level == LogLevel::Error ? "! " : "") + Plain(line->text)});
  return rows;
}
}  // namespace
