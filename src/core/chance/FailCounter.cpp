/*
 * Holds a list of miss counts for each key and moves them all to and from a single text in the
 * preferences. Instance finds or makes the component, and OnCreate restores what was stored.
 * Callers change a list in place through the reference that GetFailData returns, and the change is
 * stored only when Serialize is called.
 */
#include "core/chance/FailCounter.h"

#include "core/Singleton.h"
#include "engine/base/plain_text.h"
#include "engine/files/preferences.h"

namespace Zuv {
DESCRIBE(FailCounter) { type.Base<Component>(); }

namespace {
constexpr const char* SERIALIZE_KEY = "Zuv.FailCounterData";  // a=0/b=2;0;5
Ref<FailCounter> instance;

template <class Visit>
void EachPart(std::string_view text, char separator, Visit visit) {
  while (!text.empty()) {
    size_t end = std::min(text.find(separator), text.size());
    visit(text.substr(0, end));
    // Steps over the separator, or to the end where none is left, so a separator at the very end
    // adds no empty part.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}
}  // namespace

FailCounter* FailCounter::Instance() { return FindOrMake(instance, "_Zuv.FailCounter"); }

void FailCounter::OnCreate() { Restore(); }

std::vector<int>& FailCounter::GetFailData(const std::string& key, int length) {
  std::vector<int>& counts = failData_[key];
  if (int(counts.size()) != length) counts.assign(size_t(length), 0);
  return counts;
}

void FailCounter::UpdateFailData(std::vector<int>& fails, int procId) {
  // Counts of 2, 0 and 5 become 3, 0 and 6 when outcome 1 came, and 3, 1 and 6 for -1.
  for (int i = 0; i < int(fails.size()); ++i) fails[size_t(i)] = i == procId ? 0 : fails[size_t(i)] + 1;
}

void FailCounter::Serialize() const {
  std::string text;
  for (auto& [key, counts] : failData_) {
    // Nothing is escaped here, so a key must hold neither "/" nor "=" to be read back as it was.
    text += (text.empty() ? "" : "/") + key + "=";
    for (size_t i = 0; i < counts.size(); ++i) text += (i ? ";" : "") + std::to_string(counts[i]);
  }
  Preferences::SetText(SERIALIZE_KEY, text);
}

// Entries that cannot be read are forgotten.
void FailCounter::Restore() {
  failData_.clear();
  EachPart(Preferences::GetText(SERIALIZE_KEY), '/', [this](std::string_view entry) {
    size_t equals = entry.find('=');
    if (equals == std::string_view::npos) return;
    std::vector<int> counts;
    bool sound = true;
    EachPart(entry.substr(equals + 1), ';',
             [&](std::string_view count) { sound &= ReadNumber(count, counts.emplace_back()); });
    // One bad count drops the whole key, since counts belong to outcomes by their position.
    if (sound && !counts.empty()) failData_[std::string(entry.substr(0, equals))] = std::move(counts);
  });
}
}  // namespace Zuv
