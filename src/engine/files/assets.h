#pragma once
#include "engine/base/type.h"

// What a designer makes, loaded by its path below assets/, without the ending. The same path always gives the same
// object; what is missing is logged once and reads as none.

// A definition: one entry a file, described by its class:
//
//   { "type": "WeaponItem", "like": "Items/Sword Wood", "damage": 12, "costs": "GOLD 20; WOOD 5", "skill":
//   "Skills/Stab" }
//
// "type" names the class ("$type" where the class has a field called type). "like" starts from a copy of another entry;
// what is then given replaces the copied value, in records member by member. Other assets are named by their path.
class DataAsset : public Described, public Mortal {
 public:
  std::string path;  // "Skills/Active/Whirlwind"
  std::string name;  // its last part
  static const Type& StaticType();
  static void Describe(TypeBuilder<DataAsset>& type);

 protected:
  friend class AssetStore;
  virtual void OnLoaded() {}
};

namespace Assets {
void SetRoot(std::string folder);  // by default assets/ beside the program or above it
const std::string& Root();

DataAsset* LoadData(std::string_view path, const Type& type);
std::vector<DataAsset*> LoadAllData(std::string_view folder, const Type& type);  // sorted by path
bool Exists(std::string_view path);

template <class T>
T* Load(std::string_view path) {
  return dynamic_cast<T*>(LoadData(path, TypeOf<T>()));
}
template <class T>
std::vector<T*> LoadAll(std::string_view folder) {
  std::vector<T*> all;
  for (DataAsset* a : LoadAllData(folder, TypeOf<T>()))
    if (T* t = dynamic_cast<T*>(a)) all.push_back(t);
  return all;
}

// A tree of objects from a template file: readable as it is, copied into the world by World::Instantiate.
// In the file, attributes are fields, and an element is
//   <Object>                         an object below the one around it,
//   a component that makesObject     the same, carrying that component: <Text>, <Button>,
//   any other component              a part of the object around it: <Animator>,
//   any other word                   a copy of the template "tags/WORD" with the attributes set on its root and the
//                                    element's children added to it: <Window>, <PrimaryButton>.
// name, tag, layer and active belong to the object; class="T" adds the component T and binds it
// (engine/world/binding.h). like="PATH" puts in all that the other template has, before what is given here.
Object* Template(std::string_view path);
template <class T>
T* Template(std::string_view path);

// The rows of a table, "Balance/Mine" for Balance/Mine.csv; see CsvTable::Read for how columns find their fields.
template <class T>
std::vector<T> LoadTable(std::string_view path);

std::optional<std::string> ReadText(std::string_view pathWithEnding);
// Sorted paths below a folder, without endings.
std::vector<std::string> List(std::string_view folder, std::string_view ending);
// Forgets what was loaded, for tests and for files changed while the game runs. References load anew; whoever still
// holds an old entry may go on reading it.
void Forget();
int Generation();  // grows with every Forget, for other stores of what came from files
}  // namespace Assets

// A definition named by its path in files, loaded when first asked for.
template <class T>
class AssetRef {
 public:
  AssetRef() = default;
  AssetRef(std::string path) : path_(std::move(path)) {}
  AssetRef(T* asset) : path_(asset ? asset->path : ""), asset_(asset) {}
  const std::string& Path() const { return path_; }
  T* Get() const {
    if (!asset_ && !path_.empty()) asset_ = Assets::Load<T>(path_);
    return asset_.Get();
  }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  operator T*() const { return Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const AssetRef& other) const { return path_ == other.path_; }

 private:
  std::string path_;
  mutable Ref<T> asset_;
};

namespace type_detail {
template <class T>
struct TextForm<AssetRef<T>> {
  static constexpr const char* Name = "asset";
  static std::string To(const AssetRef<T>& a) { return a.Path(); }
  static bool From(AssetRef<T>& a, std::string_view text) {
    a = AssetRef<T>(std::string(text));
    return true;
  }
};
}  // namespace type_detail

#include "engine/files/csv.h"
template <class T>
std::vector<T> Assets::LoadTable(std::string_view path) {
  std::vector<T> rows;
  CsvTable::Load(path).ReadAll(TypeOf<std::vector<T>>(), &rows);
  return rows;
}

#include "engine/world/object.h"
template <class T>
T* Assets::Template(std::string_view path) {
  Object* tree = Template(path);
  return tree ? tree->Get<T>() : nullptr;
}
