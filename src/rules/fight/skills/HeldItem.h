#pragma once
#include "rules/fight/AbstractFighter.h"

class FigureView;

// What a fighter holds in one hand, put away while a skill needs the hand or throws it.
class HeldItem {
 public:
  void Hide(const AbstractFighter& who, bool inLeftHand, const std::string& instead = "");  // a model, or nothing
  void LetGo();                                                                             // of what is held instead
  void Show();
  // The thrown copy looks like the weapon itself, if there is one to be seen.
  void GiveLooksTo(Object& copy) const;

 private:
  std::string& Model() const;
  Ref<FigureView> figure_;
  bool isLeft_ = false;
  std::string model_, instead_;
};

// Where a raised hand is; the picture's own hand may differ a little.
vec3 RaisedHand(const AbstractFighter& who, bool isLeft);
