#include "data/player/CurrentGame.h"
#include "engine/ui/text.h"
#include "engine/world/component.h"

// Shows on its text which build this is, for whoever reports a fault.
class AutoVersionNumberSetter : public Component {
 public:
  static constexpr int CLAN_WARS_COMPAT_VERSION = 8;  // grows with what wars tell each other
  DESCRIBED_CLASS(AutoVersionNumberSetter)

 protected:
  void OnCreate() override {
    auto* label = Get<Text>();
    if (label && !CurrentGame::gameVersion.empty())
      label->text = CurrentGame::gameVersion + "#" + std::to_string(CurrentGame::compatibilityVersion) + "." +
                    std::to_string(CLAN_WARS_COMPAT_VERSION);
  }
};
DESCRIBE(AutoVersionNumberSetter) { type.Base<Component>(); }
