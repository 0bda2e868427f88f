#pragma once
#include "tutorials/TutorialStep.h"

// A line of a lesson while it is played, made anew whenever the lesson comes to it. Each kind knows how it begins, how
// it goes on and when it ends.
class PlayedStep : public Mortal {
 public:
  enum Turn {
    Stays,
    Next,
    Lacks,  // what it needs isn't there, but may still come
    Later,  // the lesson begins anew when its moment comes again
    Free    // it can't go on: the player is let go
  };
  static constexpr int MOST_TRIES = 5;  // without getting any further
  static bool Knows(const std::string& word);
  static std::shared_ptr<PlayedStep> Of(const TutorialStep& step, const std::string& lesson);

  virtual void Begin() {}
  Turn Play(float seconds);
  void Touch(vec2 pixel);              // by the player, wherever it was
  bool EndsBy(Object& pressed) const;  // what the arrow points at

  // What the player has chosen by himself would lie under the words, or take the press that he is asked for.
  static void LetGoOfChosen();

 protected:
  virtual Turn GoOn() = 0;
  TutorialStep step;
  std::string lesson;
  float age = 0;    // seconds
  float lacks = 0;  // seconds without what it needs to go on
  int presses = 0;  // of the player on what it points at
};
