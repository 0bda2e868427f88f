/*
 * Finds the figures that go with a power or a city level by linear interpolation in a table that
 * is loaded at first use. Both questions go through Between, which searches by the field it is
 * given and blends all fields with the same share.
 */
#include "services/backend/RivalGrowth.h"

#include "engine/files/assets.h"

DESCRIBE(RivalGrowth) { FIELDS(Power, Fame, CityLevel, HqLevel, Division, metaLevel, Team); }

namespace {
using Field = double RivalGrowth::*;
constexpr Field FIELDS_OF_ROW[] = {&RivalGrowth::Power,   &RivalGrowth::Fame,     &RivalGrowth::CityLevel,
                                   &RivalGrowth::HqLevel, &RivalGrowth::Division, &RivalGrowth::metaLevel,
                                   &RivalGrowth::Team};

const std::vector<RivalGrowth>& Rows() {
  static const std::vector<RivalGrowth> rows = [] {
    auto all = Assets::LoadTable<RivalGrowth>("backend/RivalLevels");
    for (RivalGrowth& row : all) row.CityLevel -= 1;  // designers count from 1
    // Between falls back on rows.back(), so there must be at least one row.
    if (all.empty()) all.push_back({80, 0, 0, 1, 0, 0, 80});
    return all;
  }();
  return rows;
}

RivalGrowth Between(Field field, double value) {
  const auto& rows = Rows();
  // Rows have to ascend in the searched field. Between powers 100 and 200, a power of 150 gives a
  // share of 0.5; values outside the table get its first or last row.
  size_t next = 1;
  while (next < rows.size() && rows[next].*field < value) ++next;
  if (next >= rows.size()) return rows.back();
  const RivalGrowth &low = rows[next - 1], &high = rows[next];
  double step = high.*field - low.*field;
  double share = step > 0 ? std::clamp((value - low.*field) / step, 0.0, 1.0) : 0;
  RivalGrowth result;
  for (Field f : FIELDS_OF_ROW) result.*f = low.*f + (high.*f - low.*f) * share;
  return result;
}
}  // namespace

RivalGrowth RivalGrowth::OfPower(double power) { return Between(&RivalGrowth::Power, power); }
RivalGrowth RivalGrowth::OfCityLevel(double level) { return Between(&RivalGrowth::CityLevel, level); }
int RivalGrowth::TeamOfPower(double power) { return int(std::lround(OfPower(power).Team)); }
