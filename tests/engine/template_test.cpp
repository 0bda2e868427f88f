/*
 * Writes small XML files into a folder of its own, reads them as templates and looks at the trees
 * of objects that result. Blade, Ring and Smith are components made for this, with fields of the
 * kinds a file can fill: numbers, lists, text and references to other objects. Write stores a file
 * and makes Assets forget what it has read, so the next call of Template sees the new text. Faulty
 * files are judged by the messages in a captured log. The last test reads the game's real layouts.
 */
#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/world/world.h"

namespace {
struct Blade : Component {
  float length = 1;
  std::vector<int> notches;
  // Both this and twin are given in a file as the name of an object; for twin the Blade on that
  // object is taken.
  Ref<Object> hand;
  Blade* twin = nullptr;
  DESCRIBED_CLASS(Blade)
};
DESCRIBE(Blade) {
  type.Base<Component>();
  FIELDS(length, notches, hand, twin);
}
// Stands for an object of its own, as the widgets of windows do.
struct Ring : Component {
  int size = 1;
  std::string label;
  DESCRIBED_CLASS(Ring)
};
DESCRIBE(Ring) {
  type.Base<Component>();
  // A Ring tag inside an object therefore becomes a child and not one more component of its
  // parent.
  type.MakesObject();
  FIELDS(size, label);
}
// The file sets only the skill by attribute. The references are filled from objects below that
// bear the names of the fields.
struct Smith : Component {
  Ring* thumb = nullptr;
  Blade* knife = nullptr;
  Ref<Object> missing;
  int skill = 0;
  DESCRIBED_CLASS(Smith)
};
DESCRIBE(Smith) {
  type.Base<Component>();
  FIELDS(thumb, knife, missing, skill);
}

class TemplateTest : public testing::Test {
 protected:
  TemplateTest() {
    std::filesystem::create_directories(folder + "/tags");
    Assets::SetRoot(folder);
  }
  ~TemplateTest() override {
    // The root is shared by all tests, so it has to point at the real assets again before the
    // folder goes.
    Assets::SetRoot("assets");
    std::filesystem::remove_all(folder);
  }
  void Write(const std::string& path, const std::string& text) {
    // The stream is a temporary and closes at the end of this statement, so the text is on disk
    // before anything is read again.
    std::ofstream(folder + "/" + path) << text;
    Assets::Forget();
  }
  // The process number keeps test runs at the same time out of each other's folders.
  std::string folder = std::filesystem::temp_directory_path() / ("templates" + std::to_string(getpid()));
  World world;
};

TEST_F(TemplateTest, AFileBecomesATreeThatCanBeReadAndCopied) {
  // The file name becomes a tag. Where it is used, attributes and children are laid over what is
  // written here.
  Write("tags/GoldRing.xml", "<Ring label='gold'><Blade length='2'/><Object name='gem'/></Ring>");
  Write("smith.xml", R"(<Object class="Smith" skill="7" tag="Player" position="1 2 3">
    <Object name="body">
      <Object name="Hand" active="false"/>
      <Object name="knife"><Blade length="0.5" notches="1; 2" hand="Hand" twin="spare"/></Object>
      <Object name="spare"><Blade/></Object>
      <GoldRing name="thumb" size="9"><Blade notches="3"/><Ring name="inner"/></GoldRing>
    </Object>
    <Object name="missing"/>
  </Object>)");
  Object* original = Assets::Template("smith");
  ASSERT_TRUE(original);
  EXPECT_TRUE(original->IsTemplate());
  EXPECT_EQ(original->name, "smith");
  EXPECT_EQ(Assets::Template<Smith>("smith")->skill, 7);

  Object& copy = world.Instantiate(*original);
  Smith& smith = *copy.Get<Smith>();
  EXPECT_EQ(copy.Position(), vec3(1, 2, 3));
  EXPECT_EQ(smith.thumb->label, "gold");
  EXPECT_EQ(smith.thumb->size, 9);
  EXPECT_TRUE(smith.thumb->object->Find("gem") && smith.thumb->object->Find("inner"));
  ASSERT_EQ(smith.thumb->object->GetAllInChildren<Blade>().size(), 1u) << "the tag has brought it";
  // The Blade in the tag and the one at its use are merged: the length of 2 comes from the first,
  // the notches from the second.
  EXPECT_EQ(smith.thumb->object->Get<Blade>()->length, 2);
  EXPECT_EQ(smith.thumb->object->Get<Blade>()->notches, std::vector<int>{3});
  EXPECT_EQ(smith.knife->object, copy.Find("body/knife"));
  EXPECT_EQ(smith.knife->notches, (std::vector<int>{1, 2}));
  // The name is found although the hand is switched off and lies beside the knife, not below it.
  EXPECT_EQ(smith.knife->hand, copy.Find("Hand"));
  EXPECT_FALSE(smith.knife->hand->IsActive());
  EXPECT_EQ(smith.knife->twin->object->name, "spare");

  // The new file starts as a whole smith; its attribute replaces the skill, and its child joins
  // those already there.
  Write("apprentice.xml", "<Object like='smith' skill='1'><Object name='broom'/></Object>");
  Object* apprentice = Assets::Template("apprentice");
  ASSERT_TRUE(apprentice);
  EXPECT_EQ(apprentice->Get<Smith>()->skill, 1);
  EXPECT_TRUE(apprentice->Find("broom") && apprentice->Find("body/knife"));
}

TEST_F(TemplateTest, FaultsNameTheirPlaceAndSpareTheRest) {
  // Each row is a faulty file and a part of the message expected for it, with the line on which
  // the fault stands.
  struct {
    const char *text, *fault;
  } rows[] = {
      {"<Object>\n<Ring size='much'/></Object>", "it.xml:2: Ring: size=\"much\" is no integer"},
      {"<Object>\n\n<Ring weight='3'/></Object>", "it.xml:3: Ring has no weight=\"3\""},
      {"<Object><Rnig/></Object>", "it.xml:1: Rnig is neither a component nor a tag"},
      {"<Object>\n<Blade hand='nobody'/></Object>", "it.xml:2: Blade: hand=\"nobody\" leads nowhere"},
      {"<Object class='Smith'><Object name='thumb'/></Object>", "it.xml:1: Object: Smith.thumb: not a Ring"},
      {"<Object class='Smth'/>", "it.xml:1: Object: Smth is no component"},
      {"<Object>\n<Ring>\n</Object>", "it.xml:3: "},
      {"<Loop/>", "tags/Loop.xml:1: "},
      {"<Object like='it'/>", "it.xml:1: Object cannot be like it"},
      {"", "it.xml"},
  };
  // A tag that contains itself would unfold without end, so it has to be reported instead.
  Write("tags/Loop.xml", "<Object><Loop/></Object>");
  for (auto& row : rows) {
    Write("it.xml", row.text);
    // A new capture for each row, so that a message from an earlier one cannot satisfy the check.
    Log::Capture log;
    Assets::Template("it");
    EXPECT_TRUE(log.Has(row.fault)) << row.fault << " but " << (log.Lines().empty() ? "nothing" : log.Lines()[0].text);
    // Asking again for a faulty file must not repeat its messages; the limit leaves room for a
    // fault that takes several lines.
    Assets::Template("it");
    EXPECT_LE(log.Lines().size(), 4u) << "said once";
  }
  Log::Capture log;
  // A path that climbs out of the folder is answered like a missing file.
  EXPECT_FALSE(Assets::Template("../secret"));
  EXPECT_TRUE(log.Has("there is no such file"));
}

TEST(LayoutFilesTest, AllAreReadWithoutAFault) {
  World world;
  Log::Capture log;
  for (const std::string& path : Assets::List("layouts", "xml")) EXPECT_TRUE(Assets::Template(path)) << path;
  // A template can be returned in spite of faults, so the log is checked as well.
  for (auto& line : log.Lines()) ADD_FAILURE() << line.text;
}
}  // namespace
