#pragma once
#include "data/enums/MatchDifficulties.h"
#include "engine/base/date.h"

// What the command line asks for. Players need none of it.
struct Options {
  std::string remind;      // a folder with reminders
  std::string dataFolder;  // none: the user's own
  int width = 1280, height = 720;
  bool hasSize = false;  // it was asked for
  float speed = 1;
  bool headless = false;
  std::string script;            // a file, or - for the standard input
  bool experienced = false;      // nobody takes a new player by the hand
  std::optional<DateTime> date;  // on which it begins
  bool draws = false;            // a headless run that will take pictures: models in windows are drawn from the start
  std::string show;              // an asset to show alone
  std::string picture;           // where it is written, then the program ends
  std::string fight;             // a mission that the computer fights for both sides
  std::string arena;             // a mission before whose fight the game begins
  int times = 0;                 // so often, by an ordinary player, and only the wins are counted
  int teamFights = 0;            // so many between random teams with all skills
  std::string from;              // a recorded fight to play again
  std::string record;            // where a fight is recorded
  uint32_t seed = 1;             // of that fight
  MatchDifficulties difficulty = MatchDifficulties::NORMAL;
  std::string log;  // what happened in it, a line each
  bool help = false;

  bool Plays() const { return show.empty() && fight.empty() && from.empty(); }  // with the player's own city
  bool IsForAPerson() const { return Plays() && !headless && script.empty(); }  // who may be reminded of it
  // None when something is wrong; the fault says what.
  static std::optional<Options> Read(const std::vector<std::string>& arguments, std::string& fault);
  static const char* Help();
};
