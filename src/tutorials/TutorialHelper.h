#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/pressable.h"
#include "engine/ui/reader.h"

class Text;
class Thumbnail;
class VeltrinButton;
struct TutorialStep;

// The trainer with his words, the arrow, and the one gate for presses: while he asks for one, everything is dimmed and
// takes none but what the arrow points at. Made anew in each scene; whatever it holds back is free when it goes.
class TutorialHelper : public Component {
 public:
  static TutorialHelper& Instance();  // of the scene that runs
  DESCRIBED_CLASS(TutorialHelper)

  void ShowTutorialDialog(const std::string& key);  // until the player goes on
  // Beside a game that goes on, and beside what it is about; a press on him or his words ends them.
  void ShowTutorialText(const std::string& key, const Object* about = nullptr);
  void ShowArrow(Object& target, const TutorialStep& step);
  void BlockAllButtons();  // for the moment between two steps
  void RestoreButtons();   // the player is free, and nobody speaks
  bool IsSpeaking() const;
  float SecondsToRead() const;  // for which he stands before a game that goes on
  Object* Target() const { return target_; }
  bool PointsAt(vec2 pixel) const;
  // What has to be pressed to go on, in canvas units; none while the player is free.
  std::optional<vec2> WhereToPress() const;

  // Shows the screen to those who look for something as if nothing were held back.
  class Lifted {
   public:
    Lifted();
    ~Lifted();

   private:
    Ref<Object> onlyTarget_;
  };

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  void Show(const std::string& key, bool hasButton, bool endsByPress = false);
  void FollowTarget();
  enum class Side { Above, Below, Left, Right };
  static Area ArrowAt(Side side, const Area& at, float away);
  std::vector<Seen> ReadOthers() const;
  Side FindSide(const std::vector<Seen>& others, const Area& at, bool stands) const;
  bool FindSpeakersSide(const std::vector<Seen>& others, const Area& at, bool speaks) const;
  void LookAround(Area at);
  void PlaceArrow(const Area& at);
  void PlaceSpeaker(const Area* target);

  static inline Ref<TutorialHelper> current_;
  Ref<Pressable> listener, reader;
  Ref<Rect> veil, block, gate, spotlight, arrow, speaker, panel, buttons, tail, nameOfSpeaker;
  Ref<Thumbnail> character;
  Ref<Text> text;
  Ref<VeltrinButton> nextButton;
  Ref<Object> target_;
  std::optional<Area> lit_;       // the bright place, on its way to the target's
  std::optional<Area> speaksOf_;  // without an arrow
  Side side_ = Side::Above;       // on which the arrow stands
  bool speaksAtStart_ = true;
  Area lookedFor_;  // where the target was when that was decided
  Area free_;       // what of a thing of the scene lies beside all controls
  float sinceLook_ = 0;
  float age_ = 0;
};
