/*
 * Plays the days of one simulated player by moving the device clock through four fixed hours a
 * day. Between sittings the clock jumps; within one it is spent frame by frame or skipped while a
 * loop alternates city work, school work and fights. A sitting ends when its time runs out or
 * nothing will be ready in time, and then the longer orders are placed for the hours away.
 */
#include "FreePlayer.h"

#include "Presents.h"
#include "windows/common/QevWindow.h"

FreePlayer::FreePlayer(uint32_t seed, std::string folder, bool leadsFights)
    : chance_(seed), game_(std::move(folder)), school_(diary_, seed), fights_(game_, diary_, leadsFights) {
  DeviceClock::Set(BEGINS);
  Random::General().Seed(seed);
}

void FreePlayer::Play(int days) {
  constexpr double HOURS[] = {7.5, 12.5, 18, 21.5};
  constexpr double MINUTE = 60, FIRST = 20 * MINUTE, SHORTEST = 5 * MINUTE, LONGEST = 10 * MINUTE;
  for (int day = 0; day < days; ++day) {
    for (double hour : HOURS) {
      DateTime when = BEGINS.Date() + TimeSpan::Days(day) + TimeSpan::Hours(hour);
      // Measured before GoTo moves the clock, since afterwards the difference would be gone.
      if (game_.IsOpen()) diary_.GoAway((when - PlayedGame::Now()).TotalSeconds());
      game_.GoTo(when);
      bool isMorning = hour == HOURS[0], isLast = hour == std::end(HOURS)[-1];
      if (isMorning) game_.Open();
      double seconds = day == 0 && isMorning ? FIRST : double(chance_.Range(float(SHORTEST), float(LONGEST)));
      Sit(seconds, (isLast ? 9 : 4.5) * 60 * MINUTE);
    }
    diary_.WriteDay(day + 1);
  }
  diary_.WriteAll(days);
}

void FreePlayer::Sit(double seconds, double away) {
  constexpr double LOOKING = 4, TOO_LATE = 45;  // for a fight
  Sitting sitting{PlayedGame::Now().AddSeconds(seconds), away};
  Presents::TakeAll(game_, diary_, school_);
  while (sitting.Left() > 0) {
    QevWindow::CloseAll();
    // The single | makes all six calls, where || would stop at the first success. C++ leaves their
    // order open, so none may count on another.
    bool acted =
        city_.Harvest() | city_.Finish() | city_.Build(sitting) | school_.Recruit() | school_.Grow() | school_.Heal();
    school_.Dress();
    if (sitting.Left() > TOO_LATE && fights_.FightOne()) {
      Presents::TakeAll(game_, diary_, school_);
    } else if (acted) {
      game_.Pass(LOOKING);
    } else {
      // With 200 seconds left and work ready in 90, he waits 90 and looks again; ready in 300, he
      // leaves early. At least one second passes, or the loop could stand still.
      double left = std::max(0.0, sitting.Left()), ready = std::max(1.0, CityWork::SecondsToReady());
      if (left > TOO_LATE) diary_.AddWait(fights_.WhyNot(), std::min(left, ready));
      if (ready > left) break;
      game_.Pass(ready);
    }
  }
  Leave(sitting);
}

void FreePlayer::Leave(Sitting& sitting) {
  sitting.isLeaving = true;
  game_.GoHome();
  city_.Trade();
  city_.Harvest();
  city_.Finish();
  city_.Build(sitting);
  school_.Train(sitting.away);
  school_.Heal();
  Presents::TakeAll(game_, diary_, school_);
  diary_.EndSitting();
  game_.Pass(1);
}
