/*
 * Checks the arithmetic of the hex grid without any world: conversions between cells and points,
 * rings, lines, rectangles, rays and searches. Expected values are either cells written out by
 * hand or a second, slower way to the same answer, such as atan2 for sectors and a test of each
 * cell for rectangles. Where cells are compared as vectors, their order counts too.
 */
#include <gtest/gtest.h>

#include <set>

#include "rules/fight/hex/HexKit.h"
#include "rules/fight/hex/HexSearch.h"

namespace {
using Cells = std::vector<HexCoord>;

TEST(HexTest, EveryPointOfThePlaneHasTheCellOfItsCentre) {
  for (HexCoord c : HexKit::WithinRange({2, -1}, 4, false)) {
    EXPECT_EQ(HexCoord::AtPosition(c.Position()), c);
    EXPECT_EQ(HexCoord::AtPosition(vec3(c.Position().x, 7, c.Position().y)), c);
    EXPECT_EQ(HexCoord::AtOffset(c.O(), c.r), c);
  }
  EXPECT_NEAR(glm::distance(HexCoord(0, 0).Position(), HexCoord(0, 1).Position()), 3.8624732f, 1e-5);
}

TEST(HexTest, SectorsAndRingsAgreeWithTheAnglesOfThePlane) {
  for (int R = 1; R <= 4; ++R) {
    Cells ring = HexKit::Ring({}, R, 0);
    ASSERT_EQ(int(ring.size()), 6 * R);
    for (int i = 0; i < 6 * R; ++i) {
      HexCoord c = ring[i];
      // A place on the ring is also the polar index, so the cell at i has its neighbours at i + 1
      // and i - 1, wrapping at 6 * R. Adding 6 * R before subtracting keeps the remainder from
      // going negative.
      EXPECT_EQ(c, HexCoord::AtPolar(R, i));
      EXPECT_EQ(c.PolarNeighbor(true), ring[(i + 1) % (6 * R)]);
      EXPECT_EQ(c.PolarNeighbor(false), ring[(i + 6 * R - 1) % (6 * R)]);
      double degrees = std::atan2(c.Position().y, c.Position().x) * 180 / M_PI;
      // atan2 gives -180 to 180. For (2, -1) it gives -30, which becomes 330 and so half sextant
      // 11. The small margins keep an angle right on a border from slipping into the sector before
      // it.
      if (degrees < -1e-4) degrees += 360;
      EXPECT_EQ(c.HalfSextant(), int((degrees + 1e-3) / 30) % 12) << c.ToString();
      // A sixth of a turn is R places on a ring of 6 * R. In the last sixth i + R passes the end,
      // so AtPolar has to wrap around.
      EXPECT_EQ(c.SextantRotation(1), HexCoord::AtPolar(R, i + R));
    }
  }
  EXPECT_EQ(HexCoord(1, 1).HalfSextant(), 1);
  EXPECT_EQ(HexCoord(2, -1).HalfSextant(), 11);
}

TEST(HexTest, LinesRectanglesAndRanges) {
  EXPECT_TRUE(HexKit::Line({1, 1}, {1, 2}, false).empty());
  EXPECT_EQ(HexKit::Line({0, 0}, {4, 2}, false), (Cells{{1, 0}, {1, 1}, {2, 1}, {3, 1}, {3, 2}}));
  // The second of four steps falls on (1.5, 0.5), midway between (1, 1) and (2, 0). With the flag
  // set both are listed, giving four cells instead of three.
  EXPECT_EQ(HexKit::Line({0, 0}, {3, 1}, true), (Cells{{1, 0}, {1, 1}, {2, 0}, {2, 1}}));
  EXPECT_EQ(HexKit::WithinRect({0, 0}, {2, 2}, false),
            (Cells{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 1}, {1, 1}, {2, 1}, {-1, 2}, {0, 2}, {1, 2}, {2, 2}}));
  EXPECT_EQ(HexKit::WithinRect({2, 2}, {0, 0}, false),
            (Cells{{2, 2}, {1, 2}, {0, 2}, {-1, 2}, {2, 1}, {1, 1}, {0, 1}, {3, 0}, {2, 0}, {1, 0}, {0, 0}}));
  // Whatever the corners, a rectangle holds exactly the cells that lie within it.
  for (HexCoord a : HexKit::WithinRange({}, 3, false))
    for (HexCoord b : HexKit::WithinRange({}, 3, false)) {
      Cells found = HexKit::WithinRect(a, b, false);
      std::set<HexCoord> set(found.begin(), found.end()), expected;
      // Range 9 reaches beyond any rectangle whose corners lie within 3 of the origin, so no
      // expected cell is missed.
      for (HexCoord c : HexKit::WithinRange({}, 9, false))
        if (c.IsWithinRectangle(a, b)) expected.insert(c);
      // The set drops duplicates, so a difference in size means that a cell was listed twice.
      ASSERT_EQ(set.size(), found.size()) << a.ToString() << b.ToString();
      ASSERT_EQ(set, expected) << a.ToString() << b.ToString();
    }
}

TEST(HexTest, RaysWeakenWithDistanceAndCellsCastShadows) {
  auto open = [](const auto&) { return std::optional(1); };
  auto hits = HexKit::Radiate({5, 5}, 3, open);
  // Rings of 6, 12 and 18 cells; the source itself isn't among them.
  ASSERT_EQ(hits.size(), 36u);
  for (auto& h : hits) EXPECT_EQ(h.Intensity, 4 - HexCoord::Distance(h.Location, {5, 5}));
  auto walled = HexKit::Radiate(
      {}, 4, [](const auto& hit) { return hit.Location == HexCoord(1, 0) ? std::nullopt : std::optional(1); });
  // Without the wall there would be 6 + 12 + 18 + 24 = 60 cells.
  EXPECT_EQ(walled.size(), 45u);
  EXPECT_TRUE(HexKit::Radiate({}, 0, open).empty());
}

Cells Walk(HexCoord from, HexCoord to, const HexSearch::MoveCost& cost) {
  HexSearch search;
  Cells cells;
  auto path = search.Path(from, to, cost);
  // An impossible cell marks that there is no path, since an empty list already means that start
  // and goal are the same. The start isn't part of a path.
  if (!path) return {{-999, -999}};
  for (auto& node : *path) cells.push_back(node.Location);
  return cells;
}

TEST(HexTest, PathsAreCheapestThenStraightest) {
  // A cost of 0 closes a cell. The edge at 12 keeps the search finite when the goal is walled in,
  // as it is below.
  auto unit = [](const HexPathNode&, HexCoord c) { return uint32_t(c.AxialLength() < 12); };
  // The way over (1, 0) and (1, 1) is just as short but turns twice, this one once.
  EXPECT_EQ(Walk({0, 0}, {2, 1}, unit), (Cells{{1, 0}, {2, 0}, {2, 1}}));
  EXPECT_EQ(Walk({0, 0}, {-2, 3}, unit), (Cells{{-1, 1}, {-2, 2}, {-2, 3}}));
  EXPECT_TRUE(Walk({1, 1}, {1, 1}, unit).empty());
  auto walled = [&](const HexPathNode& n, HexCoord c) { return HexCoord::Distance(c, {4, 0}) == 1 ? 0 : unit(n, c); };
  EXPECT_EQ(Walk({0, 0}, {4, 0}, walled), (Cells{{-999, -999}}));
  // A swamp of three around the straight way is worth the detour of one.
  auto swamp = [&](const HexPathNode&, HexCoord c) {
    return c == HexCoord(1, 0) ? 3u : uint32_t(c.AxialLength() < 12);
  };
  // Straight on costs 3 + 1 = 4, around the swamp 1 + 1 + 1 = 3.
  EXPECT_EQ(Walk({0, 0}, {2, 0}, swamp).size(), 3u);
}

TEST(HexTest, TheReachableSetFollowsTheBudget) {
  HexSearch search;
  auto unit = [](const HexPathNode&, HexCoord) { return 1u; };
  struct Case {
    int range;
    bool permissive;
    size_t cells;
  };
  // At a cost of 1 per cell a strict budget of 3 reaches only what costs less than 3, so 6 + 12 =
  // 18 cells. The permissive one also takes what costs exactly 3, which adds 18. The start is
  // never counted.
  for (auto [range, permissive, cells] :
       {Case{3, false, 18}, Case{3, true, 36}, Case{0, true, 0}, Case{1, false, 0}, Case{1, true, 6}})
    EXPECT_EQ(search.Spread({}, range, unit, false, permissive).size(), cells) << range << permissive;
}
}  // namespace
