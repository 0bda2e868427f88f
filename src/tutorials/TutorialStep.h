#pragma once
#include "engine/standard.h"

// One line of a lesson:
//
//   say KEY                                      the trainer speaks until the player goes on
//   say KEY if wonFight                          only when that is so; every line may end like this,
//                                                and with several that are joined by "and"
//   point buildButton                            the arrow, until that is pressed
//   point buildButton beside @BARRACKS say KEY   the one in whose row these words stand, with words of the trainer
//   point Infirmary from 0.5 2                   the camera flies there for 2 seconds and stops at that zoom
//   maybe exitButton                             the same, if that appears at all
//   point okButton freely                        the arrow, while everything else can be pressed as well
//   point okButton in the light                  the arrow alone: nothing is dimmed, and nothing else can be pressed
//   point [inventory]                            whatever can be pressed in that place
//   point *cell until sees toCombatButton        until that is so, where a press alone tells little
//   wait sees ManualTaskIcon say KEY             the player is free until this is so
//   wait heard say KEY                           the same, for words that he may follow at once
//   until built Infirmary say KEY                the same; what comes before it is never asked for again
//   hold sees ManualTaskIcon                     until this is so, nothing can be pressed
//   give GOLD 100                                what is missing to that amount, once
//   fund Infirmary                               what building the first one costs, once, as far as there is room
//   afford actionButton beside #wounded          whatever is missing to its price
//   heal                                         every gladiator
//   achieve FIRST_TRAINING                       with the platform's games service
//   film IntroMultiplayer                        see TutorialFilm
//   sink trainingSlider say KEY                  shows on that bar how training fades
//   noAuto                                       the computer does not fight in the player's place
//   open HeroesTutorialWindow                    that window
//   name city                                    asks what it is called
//   dress                                        the first gladiator gets a look for nothing
//   recruit Fighter_Statue_Wood                  somebody steps out of one that costs nothing, unless somebody waits
//   statue                                       among the statues, one that he has is shown
//   unbar Merchant                               his stall, and who has kept it leaves
//   close                                        every window
//   fly                                          the camera shows him his city; nothing can be pressed
struct TutorialStep {
  std::string word;    // the first of the line: its kind
  std::string what;    // a name or @KEY of what is pointed at; a condition; a resource
  std::string beside;  // a name or @KEY in the same row
  std::string until;   // a condition that ends it, instead of a press
  std::string onlyIf;  // a condition without which it is left out
  std::string key;     // of what the trainer says
  int quantity = 0;
  float zoom = 0.2f, flight = 1;  // of the camera, which takes so many seconds
  bool isFree = false;            // the player may do as he likes
  bool isLit = false;             // he sees the rest as it is

  // None for a line that makes no sense; the fault says why.
  static std::optional<TutorialStep> Read(std::string_view line, std::string& fault);
};
