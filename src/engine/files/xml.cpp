/*
 * Reads XML through pugixml into typed values, and turns a misfit into a FileFault with path, line
 * and element. The typed readers get their attribute through Value, which notes its address in the
 * file's read_. Once a whole file has been read, CheckAllWasRead walks the tree and throws for an
 * attribute that is not in that list. An element holds bare pointers to its node and its XmlFile,
 * so both must still be there when it is used.
 */
#include "engine/files/xml.h"

#include <pugixml.hpp>

#include "engine/base/numbers.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"

std::string_view XmlElement::Name() const { return pugi::xml_node(node_).name(); }

std::vector<XmlElement> XmlElement::Children() const {
  std::vector<XmlElement> children;
  for (pugi::xml_node child : pugi::xml_node(node_).children())
    if (child.type() == pugi::node_element) children.push_back({child.internal_object(), file_});
  return children;
}

const char* XmlElement::Value(const char* attribute) const {
  pugi::xml_attribute a = pugi::xml_node(node_).attribute(attribute);
  if (!a) return nullptr;
  // The address of the attribute inside the document identifies it; a second read adds it again,
  // which the search does not mind.
  file_->read_.push_back(a.internal_object());
  return a.value();
}

// Asks without marking, so an attribute tested here alone still counts as unread.
bool XmlElement::Has(const char* attribute) const { return bool(pugi::xml_node(node_).attribute(attribute)); }

std::vector<std::string> XmlElement::Attributes() const {
  std::vector<std::string> names;
  for (pugi::xml_attribute a : pugi::xml_node(node_).attributes()) names.emplace_back(a.name());
  return names;
}

std::string XmlElement::Text(const char* attribute, std::string_view otherwise) const {
  const char* value = Value(attribute);
  return value ? value : std::string(otherwise);
}

std::vector<std::string> XmlElement::Words(const char* attribute) const {
  std::vector<std::string> words;
  if (const char* value = Value(attribute))
    for (std::string_view word : SplitWords(value)) words.emplace_back(word);
  return words;
}

// An empty result means that the attribute is absent, since one that is there without numbers
// fails. Number, Pair and Triple rely on that to choose otherwise.
std::vector<float> XmlElement::Numbers(const char* attribute, size_t most) const {
  const char* value = Value(attribute);
  if (!value) return {};
  auto numbers = ReadNumbers(value);
  if (!numbers || numbers->empty()) Fail(std::string(attribute) + "=\"" + value + "\" is not made of numbers");
  if (numbers->size() > most) Fail(std::string(attribute) + " has more than " + std::to_string(most) + " numbers");
  for (float n : *numbers)
    if (std::abs(n) > 1e6f) Fail(std::string(attribute) + " has a number beyond a million");
  return *numbers;
}

float XmlElement::Number(const char* attribute, float otherwise, float least, float most) const {
  auto numbers = Numbers(attribute, 1);
  if (numbers.empty()) return otherwise;
  // Only a written number is checked, so otherwise may lie outside the range, as a sign that none
  // was given.
  if (numbers[0] < least || numbers[0] > most)
    Fail(std::string(attribute) + " must lie between " + WriteNumber(least) + " and " + WriteNumber(most));
  return numbers[0];
}

int XmlElement::Whole(const char* attribute, int otherwise, int least, int most) const {
  // float holds whole numbers exactly up to 16,777,216 and Numbers stops at a million, so a
  // written whole number loses nothing on the way.
  return int(Number(attribute, float(otherwise), float(least), float(most)));
}

bool XmlElement::Flag(const char* attribute, bool otherwise) const {
  const char* value = Value(attribute);
  if (!value) return otherwise;
  std::string_view text = value;
  if (text != "yes" && text != "no") Fail(std::string(attribute) + " is yes or no");
  return text == "yes";
}

vec2 XmlElement::Pair(const char* attribute, vec2 otherwise) const {
  auto n = Numbers(attribute, 2);
  return n.empty() ? otherwise : n.size() == 1 ? vec2(n[0]) : vec2(n[0], n[1]);
}

vec3 XmlElement::Triple(const char* attribute, vec3 otherwise) const {
  auto n = Numbers(attribute, 3);
  if (n.size() == 2) Fail(std::string(attribute) + " needs 1 or 3 numbers");
  return n.empty() ? otherwise : n.size() == 1 ? vec3(n[0]) : vec3(n[0], n[1], n[2]);
}

std::vector<vec2> XmlElement::Points(const char* attribute) const {
  auto n = Numbers(attribute);
  if (n.size() % 2) Fail(std::string(attribute) + " needs pairs of numbers");
  std::vector<vec2> points;
  // n[i + 1] is there because odd counts failed above: 0 0 5 2 gives (0, 0) and (5, 2).
  for (size_t i = 0; i < n.size(); i += 2) points.push_back({n[i], n[i + 1]});
  return points;
}

int XmlElement::Line() const { return file_->LineAt(pugi::xml_node(node_).offset_debug()); }
int XmlElement::Place() const { return int(pugi::xml_node(node_).offset_debug()); }

std::string XmlElement::Where() const {
  return file_->path_ + ":" + std::to_string(Line()) + ": " + std::string(Name());
}
void XmlElement::Fail(const std::string& what) const { throw FileFault(Where() + ": " + what); }

XmlFile::XmlFile(std::string path, std::string text)
    : path_(std::move(path)), text_(std::move(text)), document_(std::make_unique<pugi::xml_document>()) {
  // load_buffer parses a copy, so text_ keeps its line breaks for LineAt.
  auto result = document_->load_buffer(text_.data(), text_.size());
  if (!result) throw FileFault(path_ + ":" + std::to_string(LineAt(result.offset)) + ": " + result.description());
  if (!document_->document_element()) throw FileFault(path_ + ": nothing is in it");
}

XmlFile XmlFile::Load(const std::string& path) {
  auto text = Assets::ReadText(path);
  if (!text) throw FileFault(path + ": there is no such file");
  return XmlFile(path, std::move(*text));
}

// Defined here, where pugi::xml_document is a full type, as unique_ptr needs to delete it.
// Elements taken before a move still point to the old XmlFile, so call Root again after one.
XmlFile::~XmlFile() = default;
XmlFile::XmlFile(XmlFile&&) noexcept = default;

XmlElement XmlFile::Root() const { return {document_->document_element().internal_object(), this}; }

int XmlFile::LineAt(std::ptrdiff_t offset) const {
  size_t end = std::min(size_t(std::max<std::ptrdiff_t>(offset, 0)), text_.size());
  return 1 + int(std::count(text_.begin(), text_.begin() + std::ptrdiff_t(end), '\n'));
}

void XmlFile::CheckAllWasRead() const {
  // binary_search needs the addresses in order.
  std::sort(read_.begin(), read_.end());
  struct Walk : pugi::xml_tree_walker {
    const XmlFile* file;
    bool for_each(pugi::xml_node& node) override {
      for (pugi::xml_attribute a : node.attributes())
        if (!std::binary_search(file->read_.begin(), file->read_.end(), static_cast<const void*>(a.internal_object())))
          XmlElement(node.internal_object(), file).Fail("has no use for " + std::string(a.name()));
      return true;
    }
  } walk;
  walk.file = this;
  document_->traverse(walk);
}
