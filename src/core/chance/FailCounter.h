#pragma once
#include "engine/world/component.h"

namespace Zuv {
// How often each outcome was missed since it last came, by key. It belongs to the scene: the next one starts anew, but
// for what was stored.
class FailCounter : public Component {
 public:
  static FailCounter* Instance();

  // Zeros for a key that is new or had another number of outcomes.
  std::vector<int>& GetFailData(const std::string& key, int length);
  // The outcome that came (none: -1) counts from 0 again, the others one up.
  static void UpdateFailData(std::vector<int>& fails, int procId);
  void Serialize() const;
  void Restore();
  DESCRIBED_CLASS(FailCounter)

 protected:
  void OnCreate() override;

 private:
  OrderedMap<std::string, std::vector<int>> failData_;
};
}  // namespace Zuv
