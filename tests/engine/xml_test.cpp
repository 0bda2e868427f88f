/*
 * Reads small XML texts through XmlFile and XmlElement and checks the words of the FileFault they
 * throw. ReadBox asks the first child of the root for one attribute of each kind, then has the
 * file check for leftovers. Each row of the table spoils one thing, so its fault comes from one
 * reader, from the parser or from that last check.
 */
#include "engine/files/xml.h"

namespace {
void ReadBox(const std::string& text) {
  XmlFile file("models/box.xml", text);
  XmlElement box = file.Root().Children().at(0);
  box.Triple("size", vec3(1));
  box.Pair("top", vec2(1));
  box.Whole("sides", 8, 3, 64);
  box.Flag("open");
  box.Points("outline");
  // This must follow all the reads: szie is found out only because nobody has asked for it by now.
  file.CheckAllWasRead();
}

TEST(XmlTest, FaultsNameFileLineAndWhatIsWrong) {
  struct Case {
    const char *text, *fault;
  };
  for (const Case& c : std::vector<Case>{
           {"<model>\n <box size='1 2'/>\n</model>", "models/box.xml:2: box: size needs 1 or 3 numbers"},
           {"<model>\n\n <box size='1 2 3 4'/></model>", "box.xml:3: box: size has more than 3 numbers"},
           {"<model><box size='1 2 x'/></model>", "box.xml:1: box: size=\"1 2 x\" is not made of numbers"},
           {"<model><box size='1 2 1e30'/></model>", "beyond a million"},
           {"<model><box top=''/></model>", "top=\"\" is not made of numbers"},
           {"<model><box sides='2'/></model>", "sides must lie between 3 and 64"},
           {"<model><box open='maybe'/></model>", "open is yes or no"},
           {"<model><box outline='1 2 3'/></model>", "outline needs pairs of numbers"},
           {"<model>\n<box szie='1'/></model>", "models/box.xml:2: box: has no use for szie"},
           {"<model>\n<box", "models/box.xml:2: Error parsing start element tag"},
           {"", "models/box.xml:1: No document element found"},
       }) {
    try {
      ReadBox(c.text);
      // Reached only if nothing was thrown, so a bad text that is accepted fails too.
      ADD_FAILURE() << c.text;
    } catch (const FileFault& fault) {
      EXPECT_NE(std::string(fault.what()).find(c.fault), std::string::npos) << fault.what();
    }
  }
  // One number is enough for size, commas part numbers as well as spaces do, and the note must not
  // count as child 0.
  EXPECT_NO_THROW(
      ReadBox("<model><!-- a note --><box size='.5' top='1 2' sides='8' open='yes' outline='0,0 1,1'/></model>"));
}
}  // namespace
