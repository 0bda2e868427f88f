#pragma once
#include "engine/input/key.h"
#include "engine/world/world.h"

struct InputEvent {
  enum What { Press, Move, Release, Cancel, Wheel, KeyDown, KeyUp, Text } what;
  vec2 at{0};
  int finger = 0;
  Key key = Key::None;
  float turns = 0;
  std::string text = {};
  bool control = false, shift = false;  // held with the key
  mutable bool used = false;            // by a control: wheels and keys that are used are not seen by those who poll
};

// What the player's hands do: fed by the window, by tests and by scripts, read in two ways. Controls get events (see
// pointer.h); whoever follows a finger or a key from frame to frame polls it here.
//
// Polled changes are seen in exactly one step of the asker's clock: on the stage not twice in a picture of two steps,
// and not never in a picture of none. A press and its release come in different steps, however short it was.
// Positions are in pixels of the screen, from its upper left corner.
class Input : public Mortal {
 public:
  static Input& Get();  // of the running world
  explicit Input(World& world);
  ~Input() override;

  // Finger 0 is the first one or the mouse's button.
  static constexpr int SecondButton = -1;
  bool IsHeld(const Clock& clock, int finger = 0) const;
  bool WasPressed(const Clock& clock, int finger = 0) const;
  bool WasReleased(const Clock& clock, int finger = 0) const;
  int FingerCount(const Clock& clock) const;  // that are held
  vec2 Position(int finger = 0) const;
  vec2 Moved(const Clock& clock, int finger = 0) const;  // since the clock's last step
  float Wheel(const Clock& clock) const;                 // the same; positive away from the player

  bool IsHeld(const Clock& clock, Key key) const;
  bool WasPressed(const Clock& clock, Key key) const;
  // For keys that only one may answer, such as Back: true for the first that asks in the step of the press.
  bool Take(const Clock& clock, Key key);

  // Feeding. What arrives between two frames takes effect in the next one, in order.
  void Press(vec2 at, int finger = 0);
  void Move(vec2 to, int finger = 0);
  void Release(vec2 at, int finger = 0);
  void Cancel(int finger = 0);  // the system takes the touch away
  void Turn(float wheel);
  void KeyDown(Key key);
  void KeyUp(Key key);
  void Type(std::string text);  // as the keyboard's language makes it
  void ReleaseAll();            // the window has lost the player
  void SetMouse(bool present) { hasMouse_ = present; }
  bool HasMouse() const { return hasMouse_; }  // a pointer that is somewhere without a press

  // In the input phase of the frame, before those who poll see it.
  Event<const InputEvent&> onEvent;

 private:
  struct Inner;
  void Take();
  std::unique_ptr<Inner> inner_;
  bool hasMouse_ = false;
};
