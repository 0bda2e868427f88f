/*
 * Feeds short XML texts and a few asset names to the readers of models, clips, grounds, sceneries
 * and effects. Build turns elements into a measured Mesh, by which the first tests check the
 * geometry and the wording of faults. The others cover what happens around the readers: faults
 * that are remembered, sceneries that are dropped when unused, and damaged text, which may end in
 * a FileFault but in nothing worse.
 */
#include "engine/render/model_file.h"

#include "engine/anim/pose_track.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/render/effect.h"
#include "engine/render/ground.h"
#include "engine/render/model_builder.h"
#include "engine/render/scenery.h"
#include "support/fuzz.h"

namespace {
// Goes from text to elements to mesh. CheckAllWasRead has to follow the loop, since an attribute
// counts as unused only after every element has had its turn. Measure comes last because it fills
// in the bounds of the finished mesh.
Mesh Build(const std::string& elements) {
  XmlFile file("models/test.xml", "<model>" + elements + "</model>");
  Mesh mesh;
  ModelBuilder builder(mesh);
  for (const XmlElement& e : file.Root().Children()) builder.Add(ModelElement::Read(e), {});
  file.CheckAllWasRead();
  mesh.Measure();
  return mesh;
}

// A box stands on its place: centred in x and z, with its base at y. With at='5 1 0' and scale='2'
// the 2 by 1 by 2 box reaches from 5 - 2 to 5 + 2 and from 1 to 1 + 2. A beam between two points
// is centred on its line instead. In the nested groups the inner half turn puts the box below 0,
// at -1 to 0, and the outer group then lifts it to 1 to 2.
TEST(ModelFileTest, ElementsStandWhereTheyAreTold) {
  struct Case {
    const char* element;
    vec3 low, high;
  };
  for (const Case& c : std::vector<Case>{
           {"<box size='2 1 2'/>", {-1, 0, -1}, {1, 1, 1}},
           {"<box size='2 1 2' at='5 1 0' scale='2'/>", {3, 1, -2}, {7, 3, 2}},
           {"<box size='2 1 4' turn='90'/>", {-2, 0, -1}, {2, 1, 1}},
           {"<box size='1 1 1' n='3' step='2 0 0'/>", {-0.5f, 0, -0.5f}, {4.5f, 1, 0.5f}},
           {"<box size='1 1 1' at='3 0 0' mirror='x'/>", {-3.5f, 0, -0.5f}, {3.5f, 1, 0.5f}},
           {"<box size='.2 .2' from='0 0 0' to='4 0 0'/>", {0, -0.1f, -0.1f}, {4, 0.1f, 0.1f}},
           {"<box size='1 1 1' ring='4 3'/>", {-3.5f, 0, -3.5f}, {3.5f, 1, 3.5f}},
           {"<group at='0 2 0'><group turn='0 0 180'><box size='1 1 1'/></group></group>",
            {-0.5f, 1, -0.5f},
            {0.5f, 2, 0.5f}},
       }) {
    // Both corner distances are added, so the two together must stay under 0.01.
    Bounds b = Build(c.element).bounds;
    EXPECT_LT(glm::distance(b.low, c.low) + glm::distance(b.high, c.high), 0.01f) << c.element;
  }
}

TEST(ModelFileTest, SlipsAreNamedWithTheirPlace) {
  struct Case {
    const char *element, *fault;
  };
  for (const Case& c : std::vector<Case>{
           {"\n<boks/>", "models/test.xml:2: boks: models are made of"},
           {"<box size='1 0 1'/>", "size must be above 0"},
           {"<box colour='marbel'/>", "the palette has no colour marbel"},
           {"<box colour='marble+x'/>", "the palette has no colour marble+x"},
           {"<box from='0 0 0'/>", "a beam needs from and to"},
           {"<cyl from='1 1 1' to='1 1 1'/>", "the same place"},
           {"<cyl sides='1000'/>", "sides must lie between 3 and 64"},
           {"<lathe profile='1 0'/>", "profile needs 2 to 200 points"},
           {"<lathe profile='1 0 1 0'/>", "profile is a single point"},
           {"<ball cut='.7 .2'/>", "cut runs from 0 to 1"},
           {"<slab outline='0 0 1 1'/>", "outline needs 3 to 200 points"},
           {"<roof tile='.01' size='900'/>", "tile is too small"},
           {"<use part='parts/dor'/>", "parts/dor cannot be used"},
           {"<use part='parts/door' swap='wood:'/>", "swap \"wood:\""},
           {"<use part='parts/door' swap='wood:gold|wod'/>", "swap \"wood:gold|wod\""},
           {"<group bone='Tail'/>", "gladiators have no bone Tail"},
           {"<group name='Lid' n='2'/>", "has no copies"},
           {"<box n='100000'/>", "n must lie between 1 and 2000"},
           {"<box wide='3'/>", "has no use for wide"},
           {"<group n='2000'><group n='2000'><box/></group></group>", "more than a million corners"},
       }) {
    Log::Capture quiet;
    Log::Silence silence;
    try {
      Build(c.element);
      // Reached only when Build raised nothing.
      ADD_FAILURE() << c.element;
    } catch (const FileFault& fault) {
      EXPECT_NE(std::string(fault.what()).find(c.fault), std::string::npos) << fault.what();
    }
  }
}

// A missing mesh comes back as an empty one, never as null, while a scenery or effect comes back
// as nothing. Nine loads may log only three errors, one for each name, so a failure has to be
// remembered.
TEST(ModelFileTest, AFaultyFileReadsAsNoneAndIsLoggedOnce) {
  Log::Silence silence;
  Log::Capture log;
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(LoadMesh("parts/nothing")->IsEmpty());
    EXPECT_FALSE(Scenery::Load("nowhere"));
    EXPECT_FALSE(Effect::Load("nothing"));
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 3);
}

// The pointers that Load returns die at the end of the statement, so from then on the weak ones
// depend on what Scenery keeps. A call of ForgetUnused spares what was asked for since the call
// before; between the two calls only the yard is.
TEST(ModelFileTest, ALandThatNobodyAsksForAnyMoreIsForgotten) {
  std::weak_ptr<const Scenery> left = Scenery::Load("gallery"), shown = Scenery::Load("yard");
  Scenery::ForgetUnused();
  EXPECT_FALSE(left.expired()) << "somebody has just asked for it";
  Scenery::Load("yard");
  Scenery::ForgetUnused();
  EXPECT_TRUE(left.expired());
  EXPECT_FALSE(shown.expired());
}

TEST(ModelFileTest, DamagedFilesNeverBreakAReader) {
  std::vector<std::string> samples = {
      R"(<model><group at="0 1 0" name="Lid" spin="0 20 0"><box size="2 1 3" top=".5 1" lean=".1 0" bevel=".1" colour="wood-1"/>
         <slab outline="0 0 1 0 1 2 .5 1" thick=".2" bevel=".1 .05" round=".1" both="yes"/></group>
         <lathe profile=".2 0 .5 1 0 2" sides="7" rough=".1"/><roof size="4 3" h="1" ridge=".4" rows="3"/></model>)",
      R"(<model><cyl from="0 0 0" to="1 2 1" r=".3" top=".5"/><ball size="1 2 1" cut=".2 .9" ring="5 2 10 200" vary=".1 20"/></model>)",
      R"(<clip><key at="0" pose="guard"/><key at=".4" ease="in" hip="0 -.1 .2 5 20 0" rhand="1 2 .3 0 1 0" grip=".6"/></clip>)",
      R"(<ground size="60" colour="grass" cell="2" water=".2"><hill at="0 0 4 5 9 2" r="5" h="2" smooth="yes"/>
         <paint colour="dust" at="0 0 9 9 4 1" r="1" fill="yes" ring="3"/></ground>)",
  };
  Log::Silence silence;
  // The root's name picks the reader, and a name that was itself damaged goes to the model
  // builder. Refusing a text with a FileFault is a good outcome, so the handler is empty; other
  // exceptions are not caught here.
  Fuzz(samples, [](const std::string& text) {
    try {
      XmlFile file("test.xml", text);
      if (file.Root().Name() == "clip") {
        PoseTrack::Read(file.Root()).At(0.2f);
      } else if (file.Root().Name() == "ground") {
        Ground(file.Root()).HeightAt({1, 2});
      } else {
        Mesh mesh;
        ModelBuilder builder(mesh);
        for (const XmlElement& e : file.Root().Children()) builder.Add(ModelElement::Read(e), {});
        // One NaN or infinity among the three makes the sum not finite, so a single check covers
        // the point. ASSERT_TRUE leaves only the lambda.
        for (const Vertex& v : mesh.vertices) ASSERT_TRUE(std::isfinite(v.at.x + v.at.y + v.at.z)) << text;
      }
    } catch (const FileFault&) {
    }
  });
}
}  // namespace
