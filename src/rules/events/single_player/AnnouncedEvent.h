#pragma once
#include "engine/base/date.h"

// An event whose authors write down when it is announced, begins and ends, in UTC: "2026-12-24T08:00:00Z".
struct AnnouncedEvent {
  static constexpr double EXPIRES_AFTER = 15;  // days
  std::string id;
  std::string developerNotes;
  std::string previewDateString, startDateString, endDateString;
  int64_t previewDate = 0, expiredDate = 0;  // in milliseconds since 1970
  std::string titleKey, descriptionKey;
  int fixedSeed = 0;
  std::string imgUrl;

  DateTime PreviewDateTime, StartDateTime, EndDateTime, ExpireDateTime;  // once they are read
  bool ConfigureDates();  // false when one can't be read: that one stays as it was
  bool CanBePreviewed() const;
  bool HasStarted() const;
  bool HasFinished() const;
  bool HasExpired() const;
  static int64_t ToEpoch(DateTime date);
};
