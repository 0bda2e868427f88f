#pragma once
#include <stdexcept>

#include "engine/standard.h"

namespace pugi {
struct xml_node_struct;
class xml_document;
}  // namespace pugi

// A fault in a file that a designer wrote: "models/parts/door.xml:4: box: size needs 3 numbers".
class FileFault : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class XmlFile;

// One element of an XML file. Attributes are read by their kind; whatever does not fit throws a FileFault.
class XmlElement {
 public:
  std::string_view Name() const;
  std::vector<XmlElement> Children() const;

  bool Has(const char* attribute) const;
  std::vector<std::string> Attributes() const;  // their names
  std::string Text(const char* attribute, std::string_view otherwise = "") const;
  std::vector<std::string> Words(const char* attribute) const;
  float Number(const char* attribute, float otherwise, float least = -1e6f, float most = 1e6f) const;
  int Whole(const char* attribute, int otherwise, int least, int most) const;
  bool Flag(const char* attribute, bool otherwise = false) const;
  // Up to so many numbers.
  std::vector<float> Numbers(const char* attribute, size_t most = 4096) const;
  vec2 Pair(const char* attribute, vec2 otherwise) const;    // one number stands for both
  vec3 Triple(const char* attribute, vec3 otherwise) const;  // one number stands for all
  std::vector<vec2> Points(const char* attribute) const;     // "x y x y …"

  int Line() const;
  int Place() const;          // grows through the file; differs for each element
  std::string Where() const;  // "layouts/options.xml:4: Toggle"
  [[noreturn]] void Fail(const std::string& what) const;

 private:
  friend class XmlFile;
  XmlElement(pugi::xml_node_struct* node, const XmlFile* file) : node_(node), file_(file) {}
  const char* Value(const char* attribute) const;  // marks it as understood
  pugi::xml_node_struct* node_;
  const XmlFile* file_;
};

// Lives as long as its elements are read.
class XmlFile {
 public:
  // From a text, or from the file of that path below assets/. Throws a FileFault.
  XmlFile(std::string path, std::string text);
  static XmlFile Load(const std::string& path);
  ~XmlFile();
  XmlFile(XmlFile&&) noexcept;

  XmlElement Root() const;
  // Throws for the first attribute that nobody has read: most are slips of the pen.
  void CheckAllWasRead() const;

 private:
  friend class XmlElement;
  int LineAt(std::ptrdiff_t offset) const;
  std::string path_, text_;
  std::unique_ptr<pugi::xml_document> document_;
  mutable std::vector<const void*> read_;
};
