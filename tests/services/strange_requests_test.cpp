/*
 * Sends the backend server extreme but well-formed requests for each operation open to players,
 * and checks that none ends in an unknown error and that the database stays small. Make builds a
 * request from its type description alone, has FillOddly fill its fields and turns it into JSON,
 * so a new operation is covered without a new test. One server and one player serve all the
 * rounds, so later requests meet whatever earlier ones have left behind.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files/files.h"
#include "engine/files/json.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"

namespace {
// What somebody sends who has changed his game to see what the server makes of it.
struct Oddity {
  const char* name;
  std::string text;
  int64_t number;
  size_t items;  // of each list
};

// Walks through a value by its type description and puts the odd text or number wherever it fits,
// going down into fields, list items, optionals and map values. Types may contain themselves, so
// the depth is limited; deeper parts keep what they were constructed with.
void FillOddly(const Type& type, void* value, const Oddity& odd, int depth = 0) {
  constexpr int DEEPEST = 4;
  if (depth > DEEPEST) return;
  if (type.kind == Kind::Text) *static_cast<std::string*>(value) = odd.text;
  if (type.kind == Kind::Float && type.size == sizeof(float)) *static_cast<float*>(value) = float(odd.number);
  if (type.kind == Kind::Float && type.size == sizeof(double)) *static_cast<double*>(value) = double(odd.number);
  if (type.kind == Kind::Integer || type.kind == Kind::Enum) {
    // Halved until the type can hold it: the largest 64-bit number becomes 127 for a signed byte,
    // and -1 becomes 0 where nothing negative fits.
    int64_t number = odd.number;
    while (!type.Holds(number)) number /= 2;
    type.SetInteger(value, number);
  }
  for (const Field& field : type.fields) FillOddly(field.type(), field.In(value), odd, depth + 1);
  for (size_t i = 0; i < odd.items; ++i) {
    if (type.kind == Kind::List || type.kind == Kind::Optional)
      if (void* item = type.append(value)) FillOddly(type.item(), item, odd, depth + 1);
    if (type.kind != Kind::Map) continue;
    MapKey key(type);
    // The index makes the keys differ; equal ones would leave a single entry in the map.
    if (type.key().kind == Kind::Text) *static_cast<std::string*>(key.Get()) = odd.text + std::to_string(i);
    FillOddly(type.item(), type.insert(value, key.Get()), odd, depth + 1);
  }
}

std::string Make(const Type& request, const Oddity& odd) {
  // Raw memory for a type known only at run time, in units that suit any ordinary alignment; the 1
  // added makes up for the division rounding down.
  auto room = std::make_unique<std::max_align_t[]>(request.size / sizeof(std::max_align_t) + 1);
  request.construct(room.get());
  FillOddly(request, room.get(), odd);
  std::string json = ToJson(request, room.get());
  request.destroy(room.get());
  return json;
}

TEST(StrangeRequestsTest, WhateverAPlayerSendsIsServedOrRefusedAndNothingSwells) {
  std::string path = Files::DataFolder() + "/strange.db";
  std::string player;
  {
    BackendServer server(path);
    auto ask = [&](const auto& request) {
      return server.Serve(player, TypeOf<std::decay_t<decltype(request)>>().name, ToJson(request));
    };
    // Until here the name is empty, so the login is served for nobody; what follows is served for
    // this player.
    player = ask(LoginWithCustomID{"player"}).signedInAs;
    CreateClan clan;
    clan.clan.teamName = "The Curious";
    ASSERT_EQ(ask(clan).error.code, BackendErrorCode::Success);
    constexpr int64_t LEAST = std::numeric_limits<int64_t>::min(), MOST = std::numeric_limits<int64_t>::max();
    for (const Oddity& odd :
         {Oddity{"nothing", "", 0, 0}, Oddity{"less", "-1", -1, 1}, Oddity{"least", "\xFF{0}%s'); --", LEAST, 3},
          Oddity{"most", std::string(5, '\0'), MOST, 3}, Oddity{"long", std::string(900'000, 'x'), 1, 1},
          Oddity{"many", "x", 1, 2000}})
      for (auto& [name, operation] : BackendServer::Operations()) {
        if (operation.needsStaff) continue;
        SCOPED_TRACE(name + ", " + odd.name);
        const Type* request = Type::Find(name);
        ASSERT_TRUE(request);
        // A refusal with a proper reason is fine. Unknown is the one answer that isn't.
        EXPECT_NE(server.Serve(player, name, Make(*request, odd)).error.code, BackendErrorCode::Unknown);
      }
    EXPECT_EQ(ask(GetUserData{}).error.code, BackendErrorCode::Success);
  }
  // Measured after the block has ended and the server is closed. The limit is 3,145,728 bytes,
  // which four of the 900,000-letter texts would exceed.
  EXPECT_LT(std::filesystem::file_size(path), 3u << 20) << "more than one such text was kept";
}
}  // namespace
